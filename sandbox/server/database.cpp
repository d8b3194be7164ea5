/*
 * Keeps accounts, shared documents and recent replies in three SQLite tables, with each statement
 * going through `Run`, which turns an error code into an exception. A player is stored whole as
 * text in one column, with the two ids beside it for lookup. `Enrol` only fills in the ids, so a
 * new account exists once `Save` has written it.
 */
#include "sandbox/server/database.h"

#include <sqlite3.h>

#include "engine/platform/key_value_store.h"

namespace sandbox {
namespace {

std::optional<Player> Parsed(const std::optional<std::string>& state) {
    if (!state) return std::nullopt;
    auto player = record::FromJson<Player>(*state);
    // Early accounts may have line breaks in it, and others have to look at it.
    player.name = engine::WithoutControls(player.name);
    return player;
}

}  // namespace

Database::Database(const std::filesystem::path& folder) : database_(nullptr, sqlite3_close) {
    const auto file = folder / "sandbox.sqlite";
    if (!std::filesystem::exists(file)) engine::WriteFile(file, "");
    sqlite3* database = nullptr;
    const int code = sqlite3_open(file.c_str(), &database);
    // Taken over before the code is checked, because SQLite usually hands out a handle even when
    // opening fails, and that one must be closed too.
    database_.reset(database);
    if (code != SQLITE_OK)
        throw std::runtime_error(Format("cannot open {0}: {1}", file.native(), sqlite3_errstr(code)));

    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = NORMAL");
    Run("CREATE TABLE IF NOT EXISTS players (user_id PRIMARY KEY, invitation_id UNIQUE, state NOT NULL)");
    Run("CREATE TABLE IF NOT EXISTS documents (name PRIMARY KEY, content NOT NULL)");
    Run("CREATE TABLE IF NOT EXISTS latest_replies"
        " (serial INTEGER PRIMARY KEY, user_id NOT NULL, digest UNIQUE, reply NOT NULL)");
    Run("CREATE INDEX IF NOT EXISTS replies_by_user ON latest_replies (user_id)");
    Run("DROP TABLE IF EXISTS replies");  // an earlier form, in which one account's pushed out another's
}

void Database::Transaction(const std::function<void()>& work) {
    // Takes the write lock at once, so that `work` cannot read first and then fail to become a
    // writer.
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        // SQLite ends the transaction by itself after some errors. A `ROLLBACK` would then fail,
        // and its exception would replace the one that tells the cause.
        if (!sqlite3_get_autocommit(database_.get())) Run("ROLLBACK");
        throw;
    }
}

std::optional<Player> Database::PlayerById(std::string_view userId) {
    return Parsed(Run("SELECT state FROM players WHERE user_id = ?", {userId}));
}

std::optional<Player> Database::PlayerByInvitation(std::string_view invitationId) {
    return Parsed(Run("SELECT state FROM players WHERE invitation_id = ?", {invitationId}));
}

void Database::Enrol(Player& player) {
    // Numbers follow the count of saved rows, so rows must not be removed, and a new player must
    // be saved before the next is enrolled. With 41 players the next gets user id 100000000042 and
    // invitation id 100000042.
    const int number = std::stoi(*Run("SELECT count(*) + 1 FROM players"));
    player.userId = Format("1{0:D11}", number);
    player.invitationId = Format("1{0:D8}", number);
}

void Database::Save(Player& player) {
    Run("REPLACE INTO players VALUES (?, ?, ?)", {player.userId, player.invitationId, player.Save()});
}

std::optional<Bytes> Database::Document(std::string_view name) {
    return Run("SELECT content FROM documents WHERE name = ?", {name});
}

void Database::SaveDocument(std::string_view name, std::string_view content) {
    Run("REPLACE INTO documents VALUES (?, ?)", {name, content});
}

std::optional<Bytes> Database::RememberedReply(std::string_view requestDigest) {
    return Run("SELECT reply FROM latest_replies WHERE digest = ?", {requestDigest});
}

void Database::RememberReply(std::string_view userId, std::string_view requestDigest, std::string_view reply) {
    Run("INSERT INTO latest_replies (user_id, digest, reply) VALUES (?, ?, ?)", {userId, requestDigest, reply});
    // Keeps the account's 32 newest replies: the subquery skips those and finds the 33rd, which
    // goes with all older ones. With 32 or fewer it yields NULL, the comparison is never true, and
    // nothing is deleted.
    Run("DELETE FROM latest_replies WHERE user_id = ?1 AND serial <="
        " (SELECT serial FROM latest_replies WHERE user_id = ?1 ORDER BY serial DESC LIMIT 1 OFFSET 32)",
        {userId});
}

std::optional<std::string> Database::Run(const char* sql, std::initializer_list<std::string_view> arguments) {
    const auto result = engine::RunSql(database_.get(), sql, arguments);
    if (result.code != SQLITE_OK) throw std::runtime_error(Format("database: {0}", sqlite3_errstr(result.code)));
    return result.value;
}

}  // namespace sandbox
