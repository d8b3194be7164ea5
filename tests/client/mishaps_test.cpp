// What goes wrong around the game: its disk, its store, and downloads that fail at a bad moment.

#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "app/local_save_data.h"
#include "app/log_tracer.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "engine/platform/files.h"
#include "kp/asset_pack_manager.h"
#include "kp/debug.h"
#include "tests/support/game_test.h"
#include "tools/drive/battle.h"

namespace {

namespace fs = std::filesystem;
using engine::Folders;

/// No file can grow beyond a few bytes, and none can be written anew, for as long as it lives.
class FullDisk {
public:
    FullDisk() {
        // A write past RLIMIT_FSIZE raises SIGXFSZ, whose default action ends the process. With
        // the signal ignored the write fails with EFBIG instead, so the client gets an error it
        // can report.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before_);
        // Just the soft limit drops to 100 bytes. The hard limit keeps its old value, because an
        // ordinary process may not raise that one again and the destructor has to put the old
        // limits back.
        const rlimit full{100, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    // The limit holds for the whole process, test code included, so an instance should live no
    // longer than the step that is meant to fail.
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

private:
    rlimit before_;
};

// The tests break something on disk or on the way to the server between two Play calls, then check
// which notices the player gets and that the game can still be played.
class Mishaps : public GameTest {
protected:
    /// Permissions would not stop the superuser, but a file where a folder should be stops everyone.
    static void Block(const fs::path& folder) {
        // Whatever stands there goes first, since a file cannot be written over a folder. The
        // empty file that takes its place stays until a test removes it, so that folder cannot be
        // made again meanwhile.
        fs::remove_all(folder);
        engine::WriteFile(folder, "");
    }
    /// In place, so that an open store sees it.
    static void Garble(const fs::path& file) { std::fstream(file) << std::string(fs::file_size(file), 'x'); }
    static fs::path Store() { return Folders::Data() / "store.sqlite"; }

    // Ends with the tap on the confirming button and waits for no result, so that each test can
    // wait for its own outcome: a notice or the next step of the game.
    static constexpr auto kRegister = "tap nameInputOkButton\nwait-text \"でよろしいですか？\"\ntap \"はい\"";
    /// From the boot scene of an empty device to the moment before the name is registered.
    void EnterName() { Play("include include/new_player.steps\ntap soundOnButton\ntap inputField\ntype \"ハルカ\""); }

    // Waits for a notice with this text and closes it, so two calls in a row also check the order
    // of two notices. A line break within the text is passed as an escaped \\n, because a real one
    // would end the script command.
    void Acknowledge(std::string_view text) {
        Play(Format("wait-text \"{0}\"\nframes 10\nshot notice\ntap \"OK\"\nframes 15", text));
    }
};

// The damage yields two notices, first for the failed save and then for the failed read, and a new
// player can begin in spite of it. Once the file is gone, the next start shows no data error.
TEST_F(Mishaps, ADamagedStoreIsNamedAtTheStartAndMovingItAwayHelps) {
    Play("account fresh\nwait-scene TITLE\nexpect-error \"is damaged\"\nrestart");
    Garble(Store());
    Acknowledge("保存できませんでした。\\nstore.sqlite が壊れています");
    Acknowledge("読み込めませんでした。\\nstore.sqlite が壊れています");
    Play("include include/new_player.steps");

    fs::remove(Store());
    Play("restart\ninclude include/new_player.steps\nexpect-no-text \"データエラー\"");
}

// The folder is moved away whole and later put back, so the login at the end finds the old account
// only if the failed start did not replace it with a new one.
TEST_F(Mishaps, AnUnreadableStoreCostsNoAccount) {
    Play("account fresh\nexpect-error \"cannot\"");
    const auto data = Folders::Data(), aside = folder.Path() / "aside";
    fs::rename(data, aside);
    Block(data);
    Acknowledge("アクセス権");
    Acknowledge("読み込めませんでした");

    // The file that Block left must go before the rename, because a folder cannot be renamed onto
    // a regular file.
    fs::remove(data);
    fs::rename(aside, data);
    Play("restart\ninclude include/login.steps\nexpect-text \"ルーキー\"");
}

// A registration the device could not store would leave an account on the server that nobody can
// reach, so the request may go out only once saving works. Two attempts on a full disk send none,
// and the one after them sends exactly one.
TEST_F(Mishaps, NobodyRegistersOrTransfersWhileTheAccountCannotBeSaved) {
    const auto registrations = [this] { return std::ranges::count(driver.History(), "/register"); };
    EnterName();
    Play("expect-error \"full\"");
    for (int attempt = 0; attempt < 2; ++attempt) {
        {
            // The inner block lifts the limit before the notice is acknowledged, so just the
            // attempt itself meets the full disk. The second round shows that a refused attempt
            // can be repeated.
            const FullDisk full;
            Play(Format("{0}\nwait-text \"空き容量\"", kRegister));
        }
        Acknowledge("空き容量");
        EXPECT_EQ(registrations(), 0);
    }
    Play(kRegister);
    Play("wait-text \"スキップしますか？\"");
    EXPECT_EQ(registrations(), 1);
}

TEST_F(Mishaps, AWindowKeepsTheAccountThatAnotherHasMadeMeanwhile) {
    const auto account = driver.Server().TheGame().Seed(false);
    // Stands in for a second window: it changes the store through its own LocalSaveData, so the
    // running client learns of it only by reading the store again.
    const auto registerElsewhere = [&](const std::string& userId) {
        LocalSaveData other;
        // Reading first carries over what the store already holds, so that the write changes just
        // the two account fields.
        other.Read();
        other.UserID = userId;
        other.GUID = account.guid;
        ASSERT_TRUE(other.Write());
    };
    EnterName();
    // The account appears after the name is typed and before it is confirmed. The client has to
    // notice it at the confirmation and go back to the title instead of registering over it.
    registerElsewhere(account.userId);
    Play(kRegister);
    Play("wait-text \"別のウィンドウ\"\nframes 10\nshot other_window\ntap \"OK\"\nwait-scene TITLE");

    registerElsewhere("");
    Play("restart\nwait-scene TITLE\nframes 10");
    // The store changes while the title is already up, so the login has to take the account from
    // the store and not from what was read at the start.
    registerElsewhere(account.userId);
    Play("include include/login.steps\nexpect-text \"ルーキー\"");

    // Here the client is already logged in. It plays on with its own account, and the id written
    // by the other window must still be in the store afterwards.
    registerElsewhere("another");
    Play("goto HOME\nwait-text \"ルーキー\"\nframes 10");
    EXPECT_EQ(LocalDataManager::Load<LocalSaveData>()->UserID, "another");
}

TEST_F(Mishaps, AStoreDamagedInMidPlayIsReportedAndThePlayGoesOn) {
    Play("include include/veteran.steps\nexpect-error \"is damaged\"");
    // The store is already in use when its bytes change, so the damage shows at a later access,
    // here on the way to the quests. The battle that follows must still be playable to its end.
    Garble(Store());
    Play("tap AreaQuest\ntap CategoryMain");
    Acknowledge("store.sqlite が壊れています");
    Play("battle 15 2\ninclude include/win_battle.steps");
}

TEST_F(Mishaps, ACacheThatCannotBeMadeIsReportedOnce) {
    Play("account fresh");
    Block(Folders::Cache());
    Acknowledge("ダウンロードしたデータを保存できません");
    // With a file in place of the cache folder nothing can be cleared, so the message that the
    // data was deleted must not appear.
    Play("tap cacheClearButton\ntap DialogPositiveButton\nframes 20\nexpect-no-text \"削除しました\"");
    Play("include include/login.steps\nexpect-no-text \"データエラー\"");
}

TEST_F(Mishaps, ACacheThatStopsTakingPacksInMidPlayIsReportedOnce) {
    Play("include include/veteran.steps");
    // Just the packs folder is blocked, and only after the login, so the failure meets packs that
    // are fetched for the battle. A second notice would stand in the way of the steps that win it.
    Block(Folders::Cache() / "packs");
    Play("battle 15 2");
    Acknowledge("ダウンロードしたデータを保存できません");
    Play("include include/win_battle.steps");
}

TEST_F(Mishaps, ADownloadThatFailsInTwoScenesAsksOnceInEach) {
    constexpr auto kPack = "DvnScript/WebCommon";
    const auto packs = Kp::AssetPackManager::Instance();
    Play("wait-scene TITLE\nfail webcommon 503");
    packs->Load(kPack, nullptr, true);
    // The change of scene takes the first question away with it. The fault is then set again, so
    // that the second load of the same pack fails as well.
    Play("wait-text \"リトライ\"\ngoto TITLE\nframes 15\nexpect-no-text \"リトライ\"\nfail webcommon 503");
    packs->Load(kPack, nullptr, true);
    // The result is taken before the retry, so the wait below also proves that the retry completes
    // this very object, which earlier callers may hold, and not a new one.
    const auto pack = packs->GetResult(kPack);
    Play("wait-text \"リトライ\"\nframes 10\ntap \"リトライ\"\nframes 15\nexpect-no-text \"リトライ\"");
    ASSERT_TRUE(driver.WaitUntil([&] { return pack->IsDone; }));
    EXPECT_EQ(pack->Error, "");
}

TEST_F(Mishaps, ANoticeOutlastsASceneChange) {
    // The scene changes while the notice is up and must not take it away. Once acknowledged it
    // stays gone, which the second change of scene checks.
    Play("account fresh\ndamage userdata\nexpect-error \"userdata\"\nrestart\nwait-text \"データエラー\"\ngoto TITLE");
    Acknowledge("データエラー");
    Play("goto TITLE\nframes 15\nexpect-no-text \"データエラー\"");
}

TEST_F(Mishaps, ASceneCanBeLeftInAnyFrameOfItsLoading) {
    using enum Kp::SceneID;
    // Eight scenes with 0 to 15 frames each make 128 runs. With 0 frames a scene is left before a
    // single frame of its loading has run.
    constexpr int kFrames = 16;
    Play("include include/veteran.steps");
    for (const auto scene : {HOME, QUESTSELECT, RAIDSELECT, QUESTENDSELECT, STORY, DECKMAKE2, HELPERSETTING, BATTLE2})
        for (int frames = 0; frames < kFrames; ++frames) {
            SCOPED_TRACE(Format("{0} after {1} frames", scene, frames));
            // The battle scene needs a stage handed over by the server, and it is prepared anew
            // for each run because an earlier run may have used it up.
            if (scene == BATTLE2) driver.EditPlayer([](auto& player) { drive::HandOverStage(player, 1, 5); });
            SceneControlHelper::PushScene(scene);
            driver.Frames(frames);
            ASSERT_NO_THROW(Play("goto MENUOTHERS\nframes 10\nexpect-no-text ErrorDialogRoot/ConfirmDialog"));
            // A load that is broken off must also close the loading screen, or it would cover the
            // next scene for good.
            ASSERT_TRUE(driver.WaitUntil([] { return !NowLoading::Instance()->IsOpen(); }));
        }
}

using Secrets = GameTest;

TEST_F(Secrets, NoOutputOfClientOrServerHoldsOneDuringATransfer) {
    // Everything that can be logged is, on the console and in the file, and a bad reply gives it something to say.
    driver.afterFrame = [] {
        // Set again after each frame, so that a restart during the journey cannot leave the levels
        // lowered for long.
        Kp::Debug::SetEnable(true);
        LogTracer::Instance()->levels = {engine::LogLevel::Info, engine::LogLevel::Warning, engine::LogLevel::Error};
    };
    Log::SetConsoleLevel(engine::LogLevel::Info);
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    // A failure in here is recorded without leaving the test, so the captures below are still
    // ended and the console level is still put back.
    EXPECT_NO_THROW({
        driver.PlayFile("tests/journeys/transfer.journey");
        Play("fail /login garbage\nrestart\ntap goBackground\nwait-text \"リトライ\"\nrestart");
    });
    const std::string output = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
    Log::SetConsoleLevel(engine::LogLevel::Warning);

    driver.RequireNoSecret(output, "the output");
    // Proves that the logs had been written at all. Without this, silent output would pass the
    // search for secrets.
    EXPECT_THAT(output, testing::HasSubstr("Undecodable"));
    EXPECT_THAT(engine::ReadFile(Folders::Data() / "log.txt").value_or(""), testing::HasSubstr("Undecodable"));
    for (const auto& file : fs::recursive_directory_iterator(folder.Path())) {
        const bool holdsPassword = file.is_regular_file() && engine::Contains(*engine::ReadFile(file), "sunrise7");
        EXPECT_FALSE(holdsPassword) << file;
    }
    // Checks the check itself: given a text that does hold the account's GUID or the password,
    // RequireNoSecret must throw.
    for (const auto& secret : {LocalDataManager::Load<LocalSaveData>()->GUID, std::string("sunrise7")})
        EXPECT_THROW(driver.RequireNoSecret("it is " + secret, "a leak"), drive::Failure);
}

}  // namespace
