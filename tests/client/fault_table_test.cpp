// Fails every call of two journeys in turn, and of the other areas' journeys each request that spends, destroys or
// grants something. The table is the history of a clean run; each test takes a share of it.

#include <mutex>
#include <ranges>

#include "app/local_save_data.h"
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "net/network_const.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/friends.h"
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

/// What the client fetches again to learn what a deal has changed.
constexpr std::array kRefreshes{API::GetCostumeList,   API::GetCharaList, API::GetItemList, API::GetDioramaItems,
                                API::GetMemberDetails, API::LotContents,  API::LotTop};

struct Call {
    std::string path;
    /// How many calls to the same path come before it.
    int repeat = 0;

    bool IsPack() const { return path.starts_with("/assets/"); }
    bool IsRequest() const { return path.rfind('/') == 0; }
    bool Is(API api) const { return path == NetworkConst::API_PATH(api); }
    bool IsRefresh() const { return std::ranges::any_of(kRefreshes, std::bind_front(&Call::Is, this)); }
    /// A failed post to the social network is only reported.
    bool OffersRetry() const { return !Is(API::TweetDiorama); }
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
        list += Format(", friends {0}", sandbox::FriendsOf(player).size());
        for (const Deed deed : engine::EnumValues<Deed>())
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

/// Fetching, storing and decoding the music is much of a play's cost, so only the plays that fail packs have it.
enum class Music { Served, Withheld };

/// One play of a journey, from empty folders, in which the given calls fail, one at a time.
class Play {
public:
    Play(std::vector<Call> calls, Fault fault, Music music) : waiting_(std::move(calls)), fault_(fault), music_(music) {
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
        if (music_ == Music::Withheld && engine::Contains(path, "/sound/bgm/")) return Fault{Kind::Unavailable};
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
    Music music_;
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
    driver.Play(fault.kind != Kind::Code && call.OffersRetry() ? "expect-text \"リトライ\""
                                                               : "expect-no-text \"リトライ\"");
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

/// Whichever request was refused, the client knows what has been paid and granted up to it.
void ExpectSessionInStep(Driver& driver, const Call& call) {
    SCOPED_TRACE(Describe(call, {Kind::Code}));
    driver.WaitUntil(IsAtRest);
    driver.Frames(30);
    // The login fetches everything again.
    if (drive::ActiveScene() == SceneID::TITLE) return;
    driver.EditPlayer([](sandbox::Player& player) {
        const auto& user = *GameData::userData;
        EXPECT_EQ(user.gold, player.gold);
        EXPECT_EQ(user.freeGem + user.paidGem, player.AllGems());
        EXPECT_EQ(user.friendPoint, player.friendPoints);
        for (const auto& item : player.items)
            EXPECT_EQ(ItemUtil::GetUserItemCount(item->itemId), item->count) << "item " << item->itemId;
    });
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

/// The calls of a journey that one test fails: a share of them all, or else the first of each of the `deals`, the
/// request after it and the refreshes that follow that one.
struct Rows {
    std::string journey;
    std::vector<API> deals;
    int share = 0;
    /// A new login then pays the day's bonus, which the clean run has not had by then.
    bool pastMidnight = false;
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
        {"deals/box_reset", {API::ResetBox}},
        {"deals/home_events", {API::GetHappyGift, API::BeginSuddenEvent, API::BeginEventStory}},
        {"bag_and_exchange", {API::ExchangeItem, API::ExchangeEventItem}},
        {"power_up", {API::PowerupCostume}},
        {"limit_break", {API::LimitbreakCostume}},
        {"sell_and_store", {API::SellCostumes, API::CreateWarehouse, API::MoveCostumes}},
        {.journey = "gifts", .deals = {API::SendSerialcode, API::GetGift}, .pastMidnight = true},
        {"shop", {API::ApRecovery, API::BpRecovery, API::BuyDeck, API::BuyCostumeBox}},
        {"member", {API::GetMemberPresent, API::GiveItem, API::LimitbreakMember}},
        {"challenges", {API::GetChallengeReward}},
        {"friends", {API::Friend, API::FriendInvite, API::GetTweetBonus}},
        {"vote", {API::SendVote}},
        {"room_shop", {API::BuyDioramaItems}},
        {"room_post", {API::SaveDiorama}},
        {"deals/room_like", {API::VisitDioramaRoom, API::Iine}},
        {"room_follow", {API::Follow, API::DeleteFollow}},
        {"battle_defeat", {API::BattleContinue, API::BattleRetire}},
        {"deals/raid_help", {API::BattleRescue, API::BattleCheer}},
        {"deals/map_ends", {API::MapMove, API::MapRetire}},
        {"map_clear",
         {API::MapBegin, API::MapMove, API::BattleCommandUseSkill, API::BattleCommandRush, API::BattleResult}},
        {"deals/panel_continue", {API::BattleCommandAttack, API::BattleTeamChange, API::BattleContinue}},
    };
}

class FaultTable : public testing::TestWithParam<Rows> {
protected:
    void PlayClean(Music music) {
        Play clean({}, {}, music);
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
        std::vector<Call> calls;
        const auto add = [&](const Call& call) {
            if (std::ranges::count(calls, call) == 0) calls.push_back(call);
        };
        for (const API api : GetParam().deals) {
            const auto deal = std::ranges::find(table, NetworkConst::API_PATH(api), &Call::path);
            if (deal == table.end()) throw Failure(Format("{0} makes no {1}", journey, api));
            add(*deal);
            auto later = std::ranges::subrange(deal + 1, table.end()) | std::views::filter(&Call::IsRequest);
            for (bool isNext = true; const Call& call : later) {
                if (!call.OffersRetry() || !(std::exchange(isNext, false) || call.IsRefresh())) break;
                add(call);
            }
        }
        return calls;
    }

    /// A retry puts the journey back on its way, so one play serves many calls; those that it misses get another.
    void RetryEach(std::vector<Call> calls, Fault fault, Music music) {
        while (!calls.empty()) {
            Play play(calls, fault, music);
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
        Play play({call}, fault, Music::Withheld);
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
    const Music music = GetParam().deals.empty() ? Music::Served : Music::Withheld;
    PlayClean(music);
    auto calls = Share(false);
    std::ranges::copy(Share(true), std::back_inserter(calls));
    for (const Kind kind : {Kind::Unavailable, Kind::Timeout, Kind::Garbage}) RetryEach(calls, {kind}, music);
}

TEST_P(FaultTable, ALostReplyCanBeLeftForTheTitle) {
    PlayClean(Music::Withheld);
    for (const Call& call : Share(false))
        GiveUp(call, {Kind::Timeout}, [&](Driver& driver) {
            driver.Play("tap \"タイトル画面へ\"");
            const std::string beforeLogin = Possessions(driver);
            LogInAgain(driver);
            EXPECT_THAT(possessions, testing::Contains(GetParam().pastMidnight ? beforeLogin : Possessions(driver)))
                << Describe(call, {Kind::Timeout});
        });
}

TEST_P(FaultTable, ARefusalIsNoDeadEnd) {
    PlayClean(Music::Withheld);
    for (const Call& call : Share(false))
        GiveUp(call, {Kind::Code, sandbox::kRefused}, [&](Driver& driver) {
            driver.Play("tap ErrorDialogRoot/DialogPositiveButton");
            if (!GetParam().deals.empty()) ExpectSessionInStep(driver, call);
            GoOnSomehow(driver, call);
        });
}

INSTANTIATE_TEST_SUITE_P(, FaultTable, testing::ValuesIn(EveryCall()),
                         [](const auto& test) { return Format("{0}_{1}", test.param.journey, test.param.share); });
INSTANTIATE_TEST_SUITE_P(Deals, FaultTable, testing::ValuesIn(Deals()),
                         [](const auto& test) { return engine::Split(test.param.journey, "/").back(); });

/// The places that share a picture. Sharing has no retry, so the player begins it again.
struct SharingPlace {
    const char *name, *arrive, *share;
    /// A room's post casts one, and its first share another.
    int votes;
};

class FailedShare : public GameTest, public testing::WithParamInterface<SharingPlace> {};

TEST_P(FailedShare, IsReportedAndCountsOnlyIfItWasCarriedOut) {
    const Call call{"/tweetDiorama"};
    Play("include include/veteran.steps");
    driver.Server().TheGame().Show("/twtrLink", [](const auto&) { return GameData::userData->invitationId; });
    Play(GetParam().arrive);
    for (const Fault fault :
         {Fault{Kind::Unavailable}, {Kind::Garbage}, {Kind::Code, sandbox::kRefused}, {Kind::Timeout}}) {
        SCOPED_TRACE(Describe(call, fault));
        driver.Server().FailNext(call.path, fault);
        Play(GetParam().share);
        ASSERT_TRUE(driver.WaitUntil([&] { return !driver.Server().HasFaultWaiting(); }));
        ExpectDialog(driver, call, fault);
        Play("expect-no-text \"ツイートしました\"\ntap ErrorDialogRoot/DialogPositiveButton");
        ASSERT_TRUE(driver.WaitUntil(IsAtRest));
    }
    Play(GetParam().share);
    Play("wait-text \"ツイートしました\"");
    driver.EditPlayer([](sandbox::Player& player) {
        EXPECT_EQ(sandbox::DeedsEver(player, Deed::Share), 2);
        EXPECT_EQ(sandbox::DeedsEver(player, Deed::Vote), GetParam().votes);
    });
}

constexpr SharingPlace kSharingPlaces[] = {
    {"gacha",
     "tap AreaGacha\ntap goDisplayGacha\ntap gachaButtons0\ntap \"OK\"\nuntil-scene GACHARESULT try 568 320\n"
     "until-text inputField try NewMemberClose \"閉じる\" \"OK\" twitterButton\ntap \"キャンセル\"",
     "tap twitterButton\ntap goButtonParent/DialogPositiveButton", 0},
    {"room", "include include/create_tab.steps\ninclude include/titled_room.steps\ninclude include/post_room.steps",
     "tap \"シェア\"", 1 + 1},
};
INSTANTIATE_TEST_SUITE_P(Deals, FailedShare, testing::ValuesIn(kSharingPlaces),
                         [](const auto& test) { return test.param.name; });

}  // namespace
