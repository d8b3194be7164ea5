#pragma once

#include <random>

#include "kp/json.h"
#include "sandbox/server/player.h"

namespace sandbox {

class Database;

/// The client answers the first with an OK box and the second by going back to the title.
inline constexpr int kRefused = 430, kNotLoggedIn = 400;

/// Ends a request with a return code and a message for the player. Nothing that the request changed is saved.
class Refusal : public std::runtime_error {
public:
    Refusal(int returnCode, const std::string& message) : std::runtime_error(message), code(returnCode) {}
    int code;
};

/// Refuses the request with an OK box unless `holds`, which may be a record that must be present.
void Require(const auto& holds, const char* message) {
    if (!holds) throw Refusal(kRefused, message);
}

/// Whether a name that a player has chosen fits a line of so many characters, for others may have to look at it.
bool FitsLine(std::string_view name, int longest);

/// One request. Handlers run one at a time on the server's threads, so they may use the engine's text and record
/// helpers but none of its frame state: no handles, log, clock or random source.
struct Call {
    const Kp::Json& params;
    /// Saved when the handler returns, and sent as the reply's user data unless the handler sets that.
    Player player;
    OrsolResponse& reply;
    Database& database;
    std::mt19937& dice;
    /// Set in place of throwing, it refuses the request, but what has been saved through `database` stays.
    std::optional<Refusal> refusal = std::nullopt;

    /// A missing parameter reads as 0 or empty.
    int Int(std::string_view key) const { return params[key].AsInt(); }
    std::string Text(std::string_view key) const { return params[key].AsString(); }
    /// From 0 up to but not including `count`.
    int Random(int count) { return static_cast<int>(dice() % static_cast<unsigned>(std::max(count, 1))); }
};

/// Declared at namespace scope: `const Endpoint getDecks{"/getDeckList", [](Call& call) { … }};`
struct Endpoint {
    /// What the caller must prove. With `Nothing` the call's player is blank, and saved only if it is given an id.
    enum class Needs { Session, Account, Nothing };
    /// One that runs again must be harmless to repeat. It leaves no trace of a password in it, and its reply holds the
    /// time of the repetition.
    enum class Repeats { GetFirstReply, RunAgain };

    Endpoint(std::string_view path, void (*handler)(Call&), Needs needed = Needs::Session,
             Repeats repeated = Repeats::GetFirstReply);
    /// Null for an unknown path.
    static const Endpoint* Find(std::string_view path);

    void (*handle)(Call&);
    Needs needs;
    Repeats repeats;
};

/// Answers plain GET requests from what is saved. Declared at namespace scope: `const Page link{"/twtrLink", Link};`
struct Page {
    /// Anybody can make one: nothing in it has been checked.
    struct Visit {
        std::string_view path;
        /// A missing parameter reads as empty.
        std::function<std::string(const std::string& key)> query;
        Database& database;
    };
    struct Content {
        Bytes body;
        const char* type = "text/html; charset=utf-8";
    };
    /// Runs like a `Call`, alone and in one transaction. Without content, the path is looked up among the files.
    using Handler = std::optional<Content> (*)(const Visit&);

    /// A path that ends in "/" stands for everything below it.
    Page(std::string_view path, Handler handler);
    /// Null for an unknown path.
    static Handler Find(std::string_view path);
};

}  // namespace sandbox
