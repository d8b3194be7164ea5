// Fails every call of two journeys in turn, and of the other areas' journeys each request that spends, destroys or
// grants something. The table is the history of a clean run; each test takes a share of it.

#include <mutex>

#include "app/local_save_data.h"
#include "app/scene_control_helper.h"
#include "net/network_const.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/rewards.h"
#include "tests/support/game_test.h"
#include "tools/drive/random_player.h"

namespace {

using drive::Driver;
using drive::Failure;
using Kp::SceneID;
using NetworkConst::API;
using sandbox::Deed;
using sandbox::Fault;
using Kind = Fault::Kind;

constexpr int kShares = 8;
#ifdef __SANITIZE_ADDRESS__
constexpr int kSharesRun = 4;
#else
constexpr int kSharesRun = kShares;
#endif

/// The pictures and sounds that the game does without, silently.
constexpr std::array kOptionalPacks{"/sound/", "icon", "/banners/", "/battlemembers", "/tutorial/"};

struct Call {
    std::string path;
    /// How many calls to the same path come before it.
    int repeat = 0;

    bool IsPack() const { return path.starts_with("/assets/"); }
    bool IsRequest() const { return path.rfind('/') == 0; }
    bool IsOptional() const {
        return IsPack() && std::ranges::any_of(kOptionalPacks, [&](auto part) { return engine::Contains(path, part); });
    }
    bool operator==(const Call&) const = default;
};

std::string Describe(const Call& call, Fault fault) {
    constexpr std::array kNames{"503", "time-out", "garbage", "code"};
    return Format("{0} #{1} by {2}", call.path, call.repeat, kNames.at(static_cast<int>(fault.kind)));
}

/// All that a call can cost or give.
std::string Possessions(Driver& driver) {
    const std::string userId = LocalDataManager::Get<LocalSaveData>()->UserID;
    std::string list;
    if (userId.empty()) return list;
    driver.Server().TheGame().Edit(userId, [&](sandbox::Player& player) {
        using Pool = sandbox::Player::Pool;
        list = Format("gold {0}, gems {1}+{2}, friend points {3}, medals {4}, exp {5}, ap {6}, bp {7}", player.gold,
                      player.gems, player.paidGems, player.friendPoints, player.medals, player.rankExp,
                      player.Current(Pool::Ap), player.Current(Pool::Bp));
        list += Format(", box {0}, teams {1}, outfits {2}, room items {3}, gifts {4}", player.Capacity(),
                       player.decks.size(), player.outfits.size(), player.roomItems.size(),
                       sandbox::WaitingGifts(player).size());
        for (const Deed deed : {Deed::Vote, Deed::PostRoom, Deed::LikeRoom})
            list += Format(", {0} {1}", deed, sandbox::DeedsEver(player, deed));
        const auto add = [&](const char* kind, const auto& records) {
            for (const auto& one : records) list += Format(", {0} {1}", kind, record::ToJson(*one));
        };
        add("item", player.items);
        add("member", player.members);
        add("costume", player.costumes);
        add("stored", player.storedCostumes);
    });
    return list;
}

/// One play of a journey, from empty folders, in which the given calls fail, one at a time.
class Play {
public:
    Play(std::vector<Call> calls, Fault fault) : waiting_(std::move(calls)), fault_(fault) {
        driver.SetSaboteur([this](const std::string& path) { return Strike(path); });
    }
    ~Play() { driver.SetSaboteur(nullptr); }

    /// `react` takes over whenever a call has been made to fail, and says whether the journey is to go on.
    void Run(const std::string& journey, const std::function<bool(const Call&)>& react) {
        struct Over {};
        driver.interruption = [&] {
            const auto call = Struck();
            if (!call) return;
            story += "\nafter " + Describe(*call, fault_);
            if (!react(*call)) throw Over();
            const std::lock_guard lock(mutex_);
            struck_.reset();
        };
        try {
            driver.PlayFile(Format("tests/journeys/{0}.journey", journey));
        } catch (const Over&) {
        }
        driver.Finish();
    }

    /// The calls that did not come, or came while another was failing.
    std::vector<Call> Missed() const {
        const std::lock_guard lock(mutex_);
        return waiting_;
    }

    drive::ScratchFolder folder;
    Driver driver{folder.Path()};
    /// The faults so far.
    std::string story;

private:
    std::optional<Fault> Strike(const std::string& path) {
        const std::lock_guard lock(mutex_);
        const auto found = std::ranges::find(waiting_, Call{path, made_[path]++});
        if (found == waiting_.end() || struck_) return std::nullopt;
        struck_ = *found;
        waiting_.erase(found);
        // The player's retry is the same call again.
        --made_[path];
        return fault_;
    }

    std::optional<Call> Struck() const {
        const std::lock_guard lock(mutex_);
        return struck_;
    }

    mutable std::mutex mutex_;
    std::vector<Call> waiting_;
    std::optional<Call> struck_;
    std::map<std::string, int> made_;
    Fault fault_;
};

/// Waits out the failure, and checks what the player is told and offered.
void ExpectDialog(Driver& driver, const Call& call, Fault fault) {
    const int attempts = call.IsPack() ? 1 : NetworkConst::RetryCount;
    if (fault.kind == Kind::Timeout)
        for (int attempt = 0; attempt < attempts; ++attempt) driver.RunFrame(NetworkConst::TimeoutSec + 1);
    if (call.IsOptional()) return driver.Play("frames 3\nexpect-no-text ErrorDialogRoot/ConfirmDialog");

    constexpr std::array kEndings{"(503)", "(-2)", "(-1)", "(SB-430)"};
    const auto text = call.IsPack() ? "通信状態をご確認の上" : kEndings.at(static_cast<int>(fault.kind));
    driver.Play(Format("wait-text \"{0}\"\nexpect-text \"通信エラー\"", text));
    driver.Play(fault.kind == Kind::Code ? "expect-no-text \"リトライ\"" : "expect-text \"リトライ\"");
}

bool IsAtRest() { return !SceneControlHelper::IsLoading() && !drive::IsVeiled(); }

/// Up to the home screen, or to the tutorial where that is unfinished.
void LogInAgain(Driver& driver) {
    driver.Play("wait-scene TITLE");
    if (!driver.WaitUntil(IsAtRest)) throw Failure("the title stays hidden");
    if (LocalDataManager::Get<LocalSaveData>()->UserID.empty()) return driver.Play("include include/new_player.steps");
    driver.Play("until-scene CHANGESCENELOADING try 568 200");
    const auto arrived = [] { return drive::ActiveScene() != SceneID::CHANGESCENELOADING && IsAtRest(); };
    if (!driver.WaitUntil(arrived)) throw Failure(drive::DumpScreen() + "the login does not end");
    if (drive::ActiveScene() == SceneID::TITLE) throw Failure("the login leads back to the title");
}

/// The player has got over a refusal on reaching another scene, or on making the call again.
void GoOnSomehow(Driver& driver, const Call& call) {
    const auto scene = drive::ActiveScene();
    const auto count = [&] { return std::ranges::count(driver.History(), call.path); };
    const auto before = count();
    const auto onward = [&] { return IsAtRest() && (drive::ActiveScene() != scene || count() > before); };
    if (!driver.WaitUntil(IsAtRest)) throw Failure(drive::DumpScreen() + "the screen stays hidden");
    if (!drive::RandomPlayer(driver, 1).Play(3 * Driver::kPatience, onward))
        throw Failure(drive::DumpScreen() + "the player cannot go on");
    if (drive::ActiveScene() == SceneID::TITLE) LogInAgain(driver);
}

/// The calls of a journey that one test fails: a share of them all, or else the first of each of the `deals` and the
/// request after it, which often refreshes what the deal changed.
struct Rows {
    std::string journey;
    std::vector<API> deals;
    int share = 0;
};

std::vector<Rows> EveryCall() {
    std::vector<Rows> rows;
    for (const char* journey : {"first_run", "quest"})
        for (int share = 0; share < kSharesRun; ++share) rows.push_back({journey, {}, share});
    return rows;
}

std::vector<Rows> Deals() {
    return {
        {"gacha", {API::PlayLot}},
        {"bag_and_exchange", {API::ExchangeItem, API::ExchangeEventItem}},
        {"power_up", {API::PowerupCostume}},
        {"limit_break", {API::LimitbreakCostume}},
        {"sell_and_store", {API::SellCostumes, API::CreateWarehouse, API::MoveCostumes}},
        {"gifts", {API::SendSerialcode, API::GetGift}},
        {"shop", {API::ApRecovery, API::BpRecovery, API::BuyDeck, API::BuyCostumeBox}},
        {"member", {API::GetMemberPresent, API::GiveItem, API::LimitbreakMember}},
        {"challenges", {API::GetChallengeReward}},
        {"friends", {API::FriendInvite, API::GetTweetBonus}},
        {"vote", {API::SendVote}},
        {"room_shop", {API::BuyDioramaItems}},
        {"room_post", {API::SaveDiorama}},
        {"map_clear",
         {API::MapBegin, API::MapMove, API::BattleCommandUseSkill, API::BattleCommandRush, API::BattleResult}},
        {"panel_defeat", {API::BattleCommandAttack, API::BattleTeamChange, API::BattleContinue}},
    };
}

class FaultTable : public testing::TestWithParam<Rows> {
protected:
    void SetUp() override {
        Play clean({}, {});
        std::size_t seen = 0;
        clean.driver.interruption = [&] {
            const std::size_t calls = clean.driver.History().size();
            if (std::exchange(seen, calls) != calls) possessions.push_back(Possessions(clean.driver));
        };
        clean.driver.PlayFile(Format("tests/journeys/{0}.journey", journey));

        std::map<std::string, int> made;
        for (const auto& path : clean.driver.History()) table.push_back({path, made[path]++});
    }

    /// This test's share. Calls that are under way together come in any order, so it is taken from the sorted table.
    std::vector<Call> Share(bool packs) const {
        if (!GetParam().deals.empty()) return packs ? std::vector<Call>() : DealsAndRefreshes();
        std::vector<Call> calls, share;
        std::ranges::copy_if(table, std::back_inserter(calls),
                             [&](const Call& call) { return packs ? call.IsPack() : call.IsRequest(); });
        std::ranges::stable_sort(calls, {}, &Call::path);
        for (std::size_t i = GetParam().share; i < calls.size(); i += kShares) share.push_back(calls[i]);
        EXPECT_FALSE(share.empty());
        return share;
    }

    std::vector<Call> DealsAndRefreshes() const {
        // A share that fails is only reported.
        const auto canBeRetried = [](const Call& call) { return call.IsRequest() && call.path != "/tweetDiorama"; };
        std::vector<Call> calls;
        for (const API api : GetParam().deals) {
            const auto deal = std::ranges::find(table, NetworkConst::API_PATH(api), &Call::path);
            if (deal == table.end()) throw Failure(Format("{0} makes no {1}", journey, api));
            for (const auto call : {deal, std::find_if(deal + 1, table.end(), canBeRetried)})
                if (call != table.end() && std::ranges::count(calls, *call) == 0) calls.push_back(*call);
        }
        return calls;
    }

    /// A retry puts the journey back on its way, so one play serves many calls; those that it misses get another.
    void RetryEach(std::vector<Call> calls, Fault fault) {
        while (!calls.empty()) {
            Play play(calls, fault);
            const auto retry = [&](const Call& call) {
                ExpectDialog(play.driver, call, fault);
                // The last frame lets the server answer before the journey can move the clock.
                if (!call.IsOptional()) play.driver.Play("tap \"リトライ\"\nwait-no-text \"リトライ\"\nframes 1");
                return true;
            };
            ASSERT_NO_THROW(play.Run(journey, retry)) << play.story;
            EXPECT_EQ(Possessions(play.driver), possessions.back()) << play.story;
            ASSERT_LT(play.Missed().size(), calls.size()) << Describe(calls.front(), fault) << " never comes";
            calls = play.Missed();
        }
    }

    /// The play ends as soon as `recover` has shown that the player is not stuck.
    void GiveUp(const Call& call, Fault fault, const std::function<void(Driver&)>& recover) {
        Play play({call}, fault);
        const auto giveUp = [&](const Call&) {
            ExpectDialog(play.driver, call, fault);
            recover(play.driver);
            return false;
        };
        EXPECT_NO_THROW(play.Run(journey, giveUp)) << play.story;
        EXPECT_TRUE(play.Missed().empty()) << Describe(call, fault) << " never comes";
    }

    const std::string journey = GetParam().journey;
    std::vector<Call> table;
    /// After each call of the clean run.
    std::vector<std::string> possessions;
};

TEST_P(FaultTable, ARetryGoesOnToTheSameEnd) {
    auto calls = Share(false);
    std::ranges::copy(Share(true), std::back_inserter(calls));
    for (const Kind kind : {Kind::Unavailable, Kind::Timeout, Kind::Garbage}) RetryEach(calls, {kind});
}

TEST_P(FaultTable, ALostReplyCanBeLeftForTheTitle) {
    for (const Call& call : Share(false))
        GiveUp(call, {Kind::Timeout}, [&](Driver& driver) {
            driver.Play("tap \"タイトル画面へ\"");
            LogInAgain(driver);
            EXPECT_THAT(possessions, testing::Contains(Possessions(driver))) << Describe(call, {Kind::Timeout});
        });
}

TEST_P(FaultTable, ARefusalIsNoDeadEnd) {
    for (const Call& call : Share(false))
        GiveUp(call, {Kind::Code, sandbox::kRefused}, [&](Driver& driver) {
            driver.Play("tap ErrorDialogRoot/DialogPositiveButton");
            GoOnSomehow(driver, call);
        });
}

INSTANTIATE_TEST_SUITE_P(, FaultTable, testing::ValuesIn(EveryCall()),
                         [](const auto& test) { return Format("{0}_{1}", test.param.journey, test.param.share); });
INSTANTIATE_TEST_SUITE_P(Deals, FaultTable, testing::ValuesIn(Deals()),
                         [](const auto& test) { return test.param.journey; });

}  // namespace
