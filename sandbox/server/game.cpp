/*
 * Turns one encoded request into one encoded reply against a shared database. Answer decodes the
 * body, takes the mutex, looks for a remembered reply, then runs the endpoint's handler in a
 * transaction and seals what the handler filled in. Show does the same for pages, which have no
 * player. Database, dice and waiting amendments are guarded by one mutex that is not recursive, so
 * a handler must not call back into Game.
 */
#include "sandbox/server/game.h"

#include <openssl/crypto.h>

#include "kp/crypt.h"
#include "net/network_manager.h"

namespace sandbox {
namespace {

/// The largest room that can be posted takes two thirds of it.
constexpr std::size_t kLargestRequest = 1 << 20;
/// Several times those of a request about every costume in a full box. Each may cost its handler a search.
constexpr std::size_t kMostValues = 5000;

// Writes the status last, over whatever the handler put there. Success goes out as code 0, that is
// "SB-0" with an empty message.
Bytes Seal(OrsolResponse& reply, int code, const std::string& message) {
    reply.status = MakeRef<R::Status>(R::Status{Format("SB-{0}", code), message});
    return NetworkManager::EncodeBody(record::WriteReply(reply));
}

}  // namespace

bool SameSecret(std::string_view a, std::string_view b) {
    // The comparison reads the same number of bytes from both, so the sizes have to be equal
    // before it runs.
    return !a.empty() && a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

Game::Game(const std::filesystem::path& dataFolder, std::uint32_t seed, std::function<std::int64_t()> clock)
    : database_(dataFolder), dice_(seed), clock_(std::move(clock)) {
    CheckDataFiles();
}

Bytes Game::Answer(const Endpoint& endpoint, std::string_view path, std::string_view body) {
    // Parsed before the lock and outside the try block: a bad body leaves as an exception instead
    // of a refusal, and other requests do not wait for the parsing.
    const auto params = Kp::Json::Parse(NetworkManager::DecodeBody(body, kLargestRequest), kMostValues);
    // Taken from the path and the body as received, so a repeat must match byte for byte.
    const auto digest = Kp::Crypt::CalculateMD5(Kp::Crypt::CalculateHashType::SHA256, std::string(path).append(body));
    const std::lock_guard lock(mutex_);
    if (auto first = database_.RememberedReply(digest)) return std::move(*first);

    Bytes answer;
    try {
        database_.Transaction([&] {
            OrsolResponse reply;
            Call call{params, Identify(endpoint, params), reply, database_, dice_};
            reply.extraData = MakeRef<R::ExtraData>();
            reply.extraData->serverTime = clock_();
            call.player.ComeBackAt(reply.extraData->serverTime);
            endpoint.handle(call);
            // A refusal left in the call ends the transaction normally but skips the save; a
            // thrown one leaves it as an exception.
            if (call.refusal) {
                answer = Refuse(*call.refusal);
                return;
            }

            if (!call.player.userId.empty()) {
                database_.Save(call.player);
                if (!reply.userData) reply.userData = call.player.Describe();
            }
            // Extracting makes the amendment work once. It sees the finished reply, userData
            // included, and goes into the remembered answer; a refused call returns earlier and
            // leaves it waiting.
            if (const auto amendment = amendments_.extract(&endpoint)) amendment.mapped()(reply);
            answer = Seal(reply, 0, "");
            // One without an account changes nothing; a registration belongs to the account that it made.
            if (endpoint.repeats == Endpoint::Repeats::GetFirstReply && !call.player.userId.empty())
                database_.RememberReply(call.player.userId, digest, answer);
        });
    } catch (const Refusal& refusal) {
        return Refuse(refusal);
    }
    return answer;
}

std::optional<Page::Content> Game::Show(std::string_view path, std::function<std::string(const std::string&)> query) {
    std::optional<Page::Content> content;
    if (const auto handler = Page::Find(path)) {
        const std::lock_guard lock(mutex_);
        database_.Transaction([&] { content = handler({path, std::move(query), database_}); });
    }
    return content;
}

Bytes Game::Refuse(const Refusal& refusal) {
    OrsolResponse reply;
    return Seal(reply, refusal.code, refusal.what());
}

Player Game::Identify(const Endpoint& endpoint, const Kp::Json& params) {
    if (endpoint.needs == Endpoint::Needs::Nothing) return {};
    auto player = database_.PlayerById(params["user_id"].AsString());
    if (!player || !SameSecret(player->guid, params["guid"].AsString()))
        throw Refusal(kNotLoggedIn, "アカウントを確認できませんでした。");
    // The guid has matched by now; endpoints that need a session must also present the one stored
    // with the account.
    if (endpoint.needs == Endpoint::Needs::Session && !SameSecret(player->sessionId, params["session_id"].AsString()))
        throw Refusal(kNotLoggedIn, "接続の有効期限が切れました。\nもう一度ログインしてください。");
    return std::move(*player);
}

Player Game::Seed(bool veteran) {
    const std::lock_guard lock(mutex_);
    Player player = NewPlayer(veteran ? "ベテラン" : "ルーキー", clock_());
    player.guid = Kp::ToHex(Kp::SecureRandomBytes(16));
    player.partner = Master::Get().rules.partners.front();
    // Done before the save, so that everything the veteran gains is stored with the account.
    if (veteran) MakeVeteran(player);
    database_.Enrol(player);
    database_.Save(player);
    return player;
}

void Game::AmendNext(NetworkConst::API api, std::function<void(OrsolResponse&)> amend) {
    const std::lock_guard lock(mutex_);
    // Keyed by the endpoint's address, the same that Answer receives. A second amendment for it
    // replaces one still waiting.
    amendments_[Endpoint::Find(NetworkConst::API_PATH(api))] = std::move(amend);
}

void Game::Edit(std::string_view userId, const std::function<void(Player&)>& edit) {
    const std::lock_guard lock(mutex_);
    // An unknown id throws std::bad_optional_access.
    Player player = database_.PlayerById(userId).value();
    player.ComeBackAt(clock_());
    edit(player);
    database_.Save(player);
}

}  // namespace sandbox
