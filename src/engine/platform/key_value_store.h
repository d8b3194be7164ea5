#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

struct sqlite3;

namespace engine {

class StoreError : public std::runtime_error {
public:
    enum class Kind { Unreadable, Corrupt, Full };
    StoreError(Kind errorKind, const std::string& message) : std::runtime_error(message), kind(errorKind) {}
    Kind kind;
};

struct SqlResult {
    /// SQLite's result code; 0 for success.
    int code;
    /// The first column of the first row.
    std::optional<std::string> value;
};

/// Runs one statement, with its arguments bound as blobs.
SqlResult RunSql(sqlite3* database, const char* sql, std::initializer_list<std::string_view> arguments);

/// Texts by key in one owner-only file. Each change is atomic and on disk when the call returns.
/// Every operation throws `StoreError` on failure and leaves the file as it was.
class KeyValueStore {
public:
    explicit KeyValueStore(std::filesystem::path file);

    /// The store in `Folders::Data()`, opened on first use and closed by a reset.
    static KeyValueStore& Default();

    std::optional<std::string> Get(std::string_view key) const;
    bool Has(std::string_view key) const { return Get(key).has_value(); }
    void Set(std::string_view key, std::string_view value);
    void Erase(std::string_view key);
    void Clear();

private:
    std::optional<std::string> Run(const char* sql, std::initializer_list<std::string_view> arguments = {}) const;
    [[noreturn]] void Fail(int code) const;

    std::filesystem::path file_;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> database_;
};

}  // namespace engine
