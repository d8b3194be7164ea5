// Fails every call of two journeys in turn. The table is the history of a clean run; each test takes a share of it.

#include <mutex>

#include "app/local_save_data.h"
#include "app/scene_control_helper.h"
#include "net/network_const.h"
#include "tests/support/game_test.h"
#include "tools/drive/random_player.h"

namespace {

using drive::Driver;
using drive::Failure;
using Kp::SceneID;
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
        list = Format("gold {0}, gems {1}, friend points {2}, exp {3}, ap {4}, costumes {5}", player.gold, player.gems,
                      player.friendPoints, player.rankExp, player.Current(sandbox::Player::Pool::Ap),
                      player.costumes.size());
        for (const auto& item : player.items) list += Format(", item {0}", record::ToJson(*item));
        for (const auto& member : player.members) list += Format(", member {0} exp {1}", member->id, member->exp);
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

class FaultTable : public testing::TestWithParam<std::tuple<const char*, int>> {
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
        std::vector<Call> calls, share;
        std::ranges::copy_if(table, std::back_inserter(calls),
                             [&](const Call& call) { return packs ? call.IsPack() : call.path.rfind('/') == 0; });
        std::ranges::stable_sort(calls, {}, &Call::path);
        for (std::size_t i = std::get<1>(GetParam()); i < calls.size(); i += kShares) share.push_back(calls[i]);
        EXPECT_FALSE(share.empty());
        return share;
    }

    /// A retry puts the journey back on its way, so one play serves many calls; those that it misses get another.
    void RetryEach(std::vector<Call> calls, Fault fault) {
        while (!calls.empty()) {
            Play play(calls, fault);
            const auto retry = [&](const Call& call) {
                ExpectDialog(play.driver, call, fault);
                if (!call.IsOptional()) play.driver.Play("tap \"リトライ\"\nwait-no-text \"リトライ\"");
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

    const std::string journey = std::get<0>(GetParam());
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

INSTANTIATE_TEST_SUITE_P(, FaultTable,
                         testing::Combine(testing::Values("first_run", "quest"), testing::Range(0, kSharesRun)),
                         [](const auto& test) {
                             return Format("{0}_{1}", std::get<0>(test.param), std::get<1>(test.param));
                         });

}  // namespace
