/*
 * Handles the requests that create an account, open its session, end the tutorial, change its
 * settings, and move it to another device. Each handler works on `call.player`; `Register` and
 * `Link` put another player in its place, and so need no account beforehand. Registration and
 * login both open a session through `OpenSession`. `SetPassword` stores a salt and a hash, against
 * which `Link` later checks the password that is typed on the new device.
 */
#include "data/const.h"
#include "data/records/login.h"
#include "kp/crypt.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/friends.h"
#include "sandbox/server/game.h"
#include "sandbox/server/lotteries.h"
#include "sandbox/server/shop.h"
#include "sandbox/server/stages.h"
#include "sandbox/server/stories.h"

namespace sandbox {
namespace {

using Needs = Endpoint::Needs;
using Repeats = Endpoint::Repeats;

// clang-format off
/// For taking the account over. They are forgotten a minute after the latest.
struct WrongPasswords {
    static constexpr const char* kTopic = "wrong_passwords";
    RECORD_FIELDS(
        (int, count, "count")
        (std::int64_t, latest, "latest")
    )
};
// clang-format on

constexpr int kMostWrongPasswords = 5;

// The stored hashes do not note their rounds, so another number here would make every password
// that was set before fail in `Link`.
constexpr int kHashRounds = 20'000;
/// Twice that of the client's own.
constexpr std::size_t kLongestGuid = 64;

// 16 random bytes, written as 32 hex digits. It serves both as session id and as salt.
std::string NewSecret() { return Kp::ToHex(Kp::SecureRandomBytes(16)); }

std::string Hashed(std::string_view password, std::string_view salt) {
    return Kp::ToHex(Kp::Pbkdf2Sha1(password, salt, kHashRounds, 20));
}

// The reply and the player must get the same id. It replaces the one before, so an account has one
// session at a time.
void OpenSession(Call& call) { call.reply.extraData->sessionId = call.player.sessionId = NewSecret(); }

// Trimming only serves to refuse a blank name; the name is returned as it was typed, with its
// outer spaces.
std::string CheckedName(const Call& call) {
    const std::string name = call.Text("user_name");
    Require(!engine::Trim(name).empty() && FitsLine(name, Const::UserNameLength), "その名前は使えません。");
    return name;
}

const Endpoint status{"/statusCheck", [](Call&) {}, Needs::Nothing};

void Register(Call& call) {
    const std::string guid = call.Text("guid");
    if (guid.empty() || guid.size() > kLongestGuid) throw Refusal(kNotLoggedIn, "端末を確認できませんでした。");
    // The new player replaces the whole of `call.player`, so the clock is handed over and the guid
    // can only be set afterwards.
    call.player = NewPlayer(CheckedName(call), call.player.now);
    call.player.guid = guid;
    call.database.Enrol(call.player);
    OpenSession(call);
    // The choice of partners, from which `EndTutorial` accepts one.
    call.reply.characterIds = Master::Get().rules.partners;
}
const Endpoint registration{"/register", Register, Needs::Nothing};

// Skipping changes nothing that the sandbox keeps: the first battle gives no rewards.
const Endpoint tutorialSkip{"/tutorialSkip", [](Call&) {}};

void EndTutorial(Call& call) {
    if (!Master::Get().rules.partners.contains(call.Int("no"))) throw Refusal(kRefused, "そのメンバーは選べません。");
    // The partner is kept in either case; the return below only leaves out the bookmarks of the
    // prologue.
    call.player.partner = call.Int("no");
    // Whoever skips the prologue skips its battle too.
    if (!std::ranges::any_of(BattlesOf(call.player), [](const auto& battle) { return battle->isTutorial; })) return;
    for (const char* script : {"Story/Chapter0/scene1", "Story/Chapter0/scene2", "Story/TutorialTalk/talk"})
        Bookmark(call.player, script);
}
const Endpoint tutorialEnd{"/tutorialEnd", EndTutorial};

void LogIn(Call& call) {
    OpenSession(call);
    // Must exist before the calls below, which get it by reference.
    call.reply.loginData = MakeRef<R::LoginData>();
    call.reply.loginData->costumeLimitCount = Master::Get().rules.costumeBoxLimit;
    CatchUpWithFriends(call.player, *call.reply.loginData);
    AnnounceLotteries(call.player, *call.reply.loginData);
    RenewGems(call.player);
    RenewExtremeQuest(call.player);
}
const Endpoint login{"/login", LogIn, Needs::Account, Repeats::RunAgain};

void SetSettings(Call& call) {
    // Comes first, because a refused name throws and then leaves the lock setting as it was too.
    call.player.name = CheckedName(call);
    call.player.autoLock = std::clamp(call.Int("auto_lock"), 0, static_cast<int>(Const::CostumeAutoLock::NONE));
}
const Endpoint setSettings{"/setSettings", SetSettings};

void SetPassword(Call& call) {
    const int length = engine::CharacterCount(call.Text("password"));
    if (length < Const::LinkPassWordMinLength || length > Const::LinkPassWordMaxLength)
        throw Refusal(kRefused, "パスワードの長さが正しくありません。");
    // The salt has to be in place before the next line hashes with it.
    call.player.passwordSalt = NewSecret();
    call.player.passwordHash = Hashed(call.Text("password"), call.player.passwordSalt);
}
const Endpoint setPassword{"/setPassword", SetPassword, Needs::Session, Repeats::RunAgain};

void Link(Call& call) {
    // One refusal for an unknown id and for a wrong password, so that its text does not tell which
    // it was.
    const Refusal mismatch(kRefused, "招待IDまたはパスワードが違います。");
    auto player = call.database.PlayerByInvitation(call.Text("invitation_id"));
    if (!player) throw mismatch;
    player->ComeBackAt(call.player.now);
    auto& wrong = player->State<WrongPasswords>();
    // With the latest mistake at 1000, the count still holds at 1059 and is cleared at 1060. A
    // clock that was set back clears it as well.
    if (player->now < wrong.latest || player->now >= wrong.latest + 60) wrong = {};
    // The right one too, or a guesser would learn it.
    Require(wrong.count < kMostWrongPasswords,
            "パスワードの間違いが続きました。\n1分ほど待ってから、もう一度お試しください。");
    if (!SameSecret(player->passwordHash, Hashed(call.Text("password"), player->passwordSalt))) {
        // Five mistakes are counted, and the next try is refused above, without moving `latest`.
        // This account is not `call.player`, so it is saved here by hand, and the refusal is
        // passed on in the call instead of thrown.
        wrong = {wrong.count + 1, player->now};
        call.database.Save(*player);
        call.refusal = mismatch;
        return;
    }
    // Only an `is_confirm` of 0 ends the session of the old device; with another value its id
    // stays.
    if (call.Int("is_confirm") == 0) player->sessionId.clear();
    call.player = std::move(*player);
}
const Endpoint dataLink{"/dataLink", Link, Needs::Nothing, Repeats::RunAgain};

}  // namespace
}  // namespace sandbox
