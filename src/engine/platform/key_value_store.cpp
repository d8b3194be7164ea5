/*
 * Keeps texts by key in a one-table SQLite file. Each operation goes through Run, which executes
 * one statement with RunSql and hands a failure code to Fail, so a caller gets either a result or
 * a StoreError. The shared store is opened on first request and destroyed by a reset, which ends
 * references to it.
 */
#include "engine/platform/key_value_store.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/format.h"
#include "engine/core/reset.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

std::unique_ptr<KeyValueStore> defaultStore;
const OnReset reset{[] { defaultStore.reset(); }};

}  // namespace

SqlResult RunSql(sqlite3* database, const char* sql, std::initializer_list<std::string_view> arguments) {
    sqlite3_stmt* prepared = nullptr;
    int code = sqlite3_prepare_v2(database, sql, -1, &prepared, nullptr);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
    // Bound without a copy, since the statement is finalized before the caller's texts go. An
    // empty one needs a non-null pointer: a null one would bind NULL, which the value column
    // refuses.
    for (int index = 0; const auto argument : arguments)
        if (code == SQLITE_OK)
            code = sqlite3_bind_blob64(prepared, ++index, argument.empty() ? "" : argument.data(), argument.size(),
                                       nullptr);
    if (code == SQLITE_OK) code = sqlite3_step(prepared);

    // A read that finds no row also ends in SQLITE_DONE, so an absent key is a success without a
    // value.
    if (code != SQLITE_ROW) return {code == SQLITE_DONE ? SQLITE_OK : code, std::nullopt};
    // SQLite gives a null pointer for a blob of no bytes, so a stored empty text comes back empty,
    // not absent.
    const auto* value = static_cast<const char*>(sqlite3_column_blob(prepared, 0));
    return {SQLITE_OK, value ? std::string(value, sqlite3_column_bytes(prepared, 0)) : ""};
}

KeyValueStore::KeyValueStore(std::filesystem::path file) : file_(std::move(file)), database_(nullptr, sqlite3_close) {
    // Made here because SQLite would let everyone read it. Its journal takes the same permissions.
    if (const int made = open(file_.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR); made >= 0)
        close(made);

    sqlite3* database = nullptr;
    const int code = sqlite3_open_v2(file_.c_str(), &database, SQLITE_OPEN_READWRITE, nullptr);
    // Owned before the check, as SQLite can hand out a handle even when opening fails, and Fail
    // reads the error from it.
    database_.reset(database);
    if (code != SQLITE_OK) Fail(code);
    sqlite3_busy_timeout(database, 2000);
    Run("CREATE TABLE IF NOT EXISTS entries (key BLOB PRIMARY KEY, value BLOB NOT NULL) WITHOUT ROWID");
}

KeyValueStore& KeyValueStore::Default() {
    // A failed opening leaves defaultStore empty, so the next call tries again.
    try {
        if (!defaultStore) defaultStore = std::make_unique<KeyValueStore>(Folders::Data() / "store.sqlite");
    } catch (const FileError& failure) {
        throw StoreError(StoreError::Kind::Unreadable, failure.what());
    }
    return *defaultStore;
}

std::optional<std::string> KeyValueStore::Get(std::string_view key) const {
    return Run("SELECT value FROM entries WHERE key = ?", {key});
}

void KeyValueStore::Set(std::string_view key, std::string_view value) {
    // An equal text costs no write. An absent key differs even from an empty text.
    if (Get(key) != value) Run("REPLACE INTO entries VALUES (?, ?)", {key, value});
}

void KeyValueStore::Erase(std::string_view key) { Run("DELETE FROM entries WHERE key = ?", {key}); }
void KeyValueStore::Clear() { Run("DELETE FROM entries"); }

std::optional<std::string> KeyValueStore::Run(const char* sql,
                                              std::initializer_list<std::string_view> arguments) const {
    auto result = RunSql(database_.get(), sql, arguments);
    if (result.code != SQLITE_OK) Fail(result.code);
    return std::move(result.value);
}

void KeyValueStore::Fail(int code) const {
    using Kind = StoreError::Kind;
    // SQLITE_IOERR counts as Full only when the detail is SQLITE_IOERR_WRITE; a failed read is
    // Unreadable.
    const int detail = database_ ? sqlite3_extended_errcode(database_.get()) : code;
    const Kind kind = code == SQLITE_CORRUPT || code == SQLITE_NOTADB       ? Kind::Corrupt
                      : code == SQLITE_FULL || detail == SQLITE_IOERR_WRITE ? Kind::Full
                                                                            : Kind::Unreadable;
    const char* problem = kind == Kind::Corrupt ? "is damaged"
                          : kind == Kind::Full  ? "cannot be written; the disk may be full"
                                                : "cannot be opened or read";
    throw StoreError(kind, Format("The saved data in {0} {1} ({2}).", file_.native(), problem, sqlite3_errstr(code)));
}

}  // namespace engine
