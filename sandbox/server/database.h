#pragma once

#include "sandbox/server/player.h"

struct sqlite3;

namespace sandbox {

/// The accounts, what they share and their latest replies, in one SQLite file. Failures throw `std::runtime_error`.
class Database {
public:
    explicit Database(const std::filesystem::path& folder);

    /// Commits if `work` returns and rolls back if it throws.
    void Transaction(const std::function<void()>& work);

    std::optional<Player> PlayerById(std::string_view userId);
    std::optional<Player> PlayerByInvitation(std::string_view invitationId);
    /// Gives a new player the user id and the invitation id.
    void Enrol(Player& player);
    void Save(Player& player);

    /// What belongs to no one account, by a name of its topic's choosing.
    std::optional<Bytes> Document(std::string_view name);
    void SaveDocument(std::string_view name, std::string_view content);

    /// The latest replies are kept for each account on its own, so that nobody else's calls push them out.
    std::optional<Bytes> RememberedReply(std::string_view requestDigest);
    void RememberReply(std::string_view userId, std::string_view requestDigest, std::string_view reply);

private:
    std::optional<std::string> Run(const char* sql, std::initializer_list<std::string_view> arguments = {});

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> database_;
};

}  // namespace sandbox
