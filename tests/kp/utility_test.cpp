/*
 * Checks the Kp helpers against fixed answers, from formulas, JSON and dates to files, searches
 * and raycasts. What reaches the device is tested in two ways: a RecordingDevice notes the
 * requests and gives prepared answers, while the desktop device runs with a PATH that holds
 * nothing but shell scripts written by the test. Those scripts answer from another process, so
 * such tests step frames until a condition holds. The end covers how singletons are made, adopted
 * and dropped as duplicates.
 */
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/key_value_store.h"
#include "engine/render/texture.h"
#include "kp/device.h"
#include "kp/file_accesser.h"
#include "kp/json.h"
#include "kp/local_save.h"
#include "kp/plugin_manager.h"
#include "kp/push_manager.h"
#include "kp/scene_object_utility.h"
#include "kp/screen_utility.h"
#include "kp/singleton.h"
#include "kp/text_utility.h"
#include "kp/time_utility.h"
#include "kp/uri.h"
#include "kp/widgets.h"
#include "tests/engine/sample_picture.h"
#include "tests/kp/kp_test.h"

using Kp::FileAccesser;
using Kp::Json;
using Kp::Utility::LocalSave;
using Kp::Utility::SocialUtility;
using testing::ElementsAre;

namespace {

using UtilityTest = KpTest;

TEST_F(UtilityTest, Formulas) {
    // The operator comes first and may take more than two operands, worked from left to right: (-
    // 10 3 2) is 10 - 3 - 2 = 5. Whatever cannot be evaluated gives 0, be it an unknown operator,
    // trailing text, a missing bracket, no operands or a division by zero.
    const std::pair<const char*, float> cases[] = {{"(+ 1 (* 2 3))", 7},  {"(- 10 3 2)", 5},      {"12.5", 12.5f},
                                                   {"(+ 1 2) apples", 0}, {"(% 1 2)", 0},         {"(+ 1 2 -3)", 3},
                                                   {"(+ )", 0},           {"(+ 1 (- 2 5))", -2},  {"(/ 1 0)", 0},
                                                   {"(+ 1", 0},           {"(/ 1 3)", 0.3333333f}};
    // The comparison is exact. 0.3333333f is the float just below 1.f / 3, so the quotient has to
    // come out rounded to seven digits and not as the plain float division.
    for (const auto& [formula, value] : cases) EXPECT_EQ(StringFormula::CalculateString(formula), value) << formula;
}

TEST_F(UtilityTest, JsonIsReadWithinItsLimits) {
    const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    // Makes an array of count zeros: for 3, two commas become ",0,0" and the result is [0,0,0].
    const auto list = [](int count) { return "[0" + engine::Replace(std::string(count - 1, ','), ",", ",0") + "]"; };
    const auto json = Json::Parse(R"( {"a": [1, -2.5, true, null, "é"], "b": {"c": 1}, "b": 18446744073709551615} )");
    EXPECT_EQ(json["a"].Dump(), R"([1,-2.5,true,null,"é"])");
    // The number is 2^64 - 1, which a double cannot hold, so it is rounded to 2^64.
    EXPECT_EQ(json["b"].AsDouble(), 0x1p64) << "of equal keys the last one counts";
    // The limit on elements lies somewhere from 20,000 up to below 30,000, while the one on depth
    // is pinned exactly: 64 levels pass and 65 are refused.
    EXPECT_EQ(Json::Parse(list(20'000)).AsArray().size(), 20'000u);
    EXPECT_EQ(Json::Parse(nested(64)).AsArray().size(), 1u);

    // Byte positions count from 1, so in "[1,]" the closing bracket is byte 4 and in an empty text
    // the error is at byte 1.
    const std::pair<std::string, const char*> refused[] = {{nested(65), "nested"}, {list(30'000), "too many"},
                                                           {"[1,]", "byte 4"},     {"1e999", "range"},
                                                           {"", "byte 1"},         {"{} x", "byte 4"}};
    for (const auto& [text, reason] : refused)
        EXPECT_THAT([&] { Json::Parse(text); }, testing::ThrowsMessage<Kp::DataError>(testing::HasSubstr(reason)));
}

TEST_F(UtilityTest, TextsAreEscapedAndMeasuredByWholeCharacters) {
    // Each byte of the UTF-8 form is escaped by itself, so é gives two escapes and the emoji four.
    // The slash is escaped here, but EscapeUriString leaves the characters that divide an address
    // alone.
    EXPECT_EQ(RFC3986Uri::EscapeDataString("aZ0-._~/ é😀"), "aZ0-._~%2F%20%C3%A9%F0%9F%98%80");
    EXPECT_EQ(RFC3986Uri::EscapeUriString("a/b?c=d e"), "a/b?c=d%20e");
    EXPECT_EQ(RFC3986Uri::HexEscape(U'é'), "%C3%A9");
    // This is the width in half-width cells and not the UTF-8 length: 1 for a, 1 for the
    // half-width kana and 2 for the full-width one make 4, where UTF-8 would need 7 bytes.
    EXPECT_EQ(Kp::StringUtility::GetByteCount("aｱあ"), 4);
}

TEST_F(UtilityTest, ADateIsReadWithTheOffsetOfItsOwnDay) {
    engine::Clock::Inject(nullptr);
    // Central European time, one hour ahead of UTC in winter and two in summer. The C library
    // takes up the changed variable at tzset.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", true);
    tzset();
    // Both times are noon UTC, one in winter and one in summer, so the local hours are 13 and 14.
    // Using today's offset for both would get one of them wrong, whichever day the test runs.
    for (const auto& [noon, hour] : {std::pair(1'768'478'400, 13), {1'784'116'800, 14}}) {
        const auto date = Kp::UnixTime::FromUnixTime(noon);
        EXPECT_EQ(date.hour, hour);
        EXPECT_EQ(Kp::UnixTime::FromDateTime(date), noon);
    }
    // TZ belongs to the whole process and would otherwise shift the local time of later tests.
    unsetenv("TZ");
    tzset();
}

TEST_F(UtilityTest, TimersCountDownAndUp) {
    // 125 seconds are 2 minutes and 5 seconds, each padded to two digits.
    EXPECT_EQ(Kp::ElapsedTime(Kp::UnixTime::Now() + 125).MinutesAndSecond().ToString(), "02:05");
    const auto node = Node::Create();
    float passed = -1;
    Timer::CreateTimer(*node, 2, 3, {node, [&](float seconds) { passed = seconds; }});
    // The timer must still be silent after 28 frames, where passed keeps its -1, and must have
    // fired by frame 33. It then reports about one second and has taken itself off the node.
    Frames(28);
    EXPECT_EQ(passed, -1);
    Frames(5);
    EXPECT_NEAR(passed, 1.02f, 0.03f);
    EXPECT_FALSE(node->Get<Timer>());
}

TEST_F(UtilityTest, PreferencesAreEncryptedAndFallBackToTheDefault) {
    auto& store = engine::KeyValueStore::Default();
    LocalSave::SetString("key", "a^b");
    // The stored text is pinned, so a change to the encryption that would make existing
    // preferences unreadable fails here.
    EXPECT_EQ(store.Get("key"), "IusE+E7azta/Yc4znxR1Vg==");
    EXPECT_EQ(LocalSave::GetString("key"), "a^b");
    // The text "a^b" is no number, so the default is returned. "12" is one, although it was saved
    // with SetString.
    EXPECT_EQ(LocalSave::GetInt("key", 7), 7);
    LocalSave::SetString("key", "12");
    EXPECT_EQ(LocalSave::GetInt("key", 7), 12);
    // Stored text that cannot be turned back into a saved value has to give the default and not an
    // error or garbage.
    for (const auto* stored : {"", "?", "AAAAAAAAAAAAAAAAAAAAAA=="}) {
        store.Set("key", stored);
        EXPECT_EQ(LocalSave::GetString("key", "default"), "default");
    }
}

TEST_F(UtilityTest, PicturesStayInsideThePictureFolderAndNeverReplaceEachOther) {
    engine::RenderTexture texture(4, 2);
    const auto file = LocalSave::SaveToFile(texture, "movie/0.png").get();
    EXPECT_EQ(file, engine::Folders::Pictures() / "velnazelth/movie/0.png");
    EXPECT_EQ(LocalSave::ByteToTexture(engine::ReadFile(file).value())->Width(), 4);
    // An absolute name needs its own check besides the one with dots: with std::filesystem,
    // joining a folder and an absolute path gives the absolute path alone. The error comes out of
    // the future at get.
    for (const auto& name : {std::string("../out.png"), (folder / "out.png").string()})
        EXPECT_THROW(LocalSave::SaveToFile(texture, name).get(), engine::FileError);

    std::vector<std::future<std::string>> rooms, photos;
    // The saves are all started before one is waited for, so they compete for file names. The
    // lambda copies i because the loop goes on while the work runs in the background.
    for (int i = 0; i < 4; ++i) {
        rooms.push_back(LocalSave::SaveToByte(engine::InBackground([=] { return std::to_string(i); })));
        photos.push_back(LocalSave::SaveToNewFile(texture, "photo"));
    }
    // Each saved text must still be found under the path returned for it, so no two saves may
    // share a file.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(engine::ReadFile(rooms[i].get()), std::to_string(i));
    // Which photo gets which number is not fixed. The set sorts the names, and the full stop sorts
    // before the underscore, so photo.png comes first.
    std::set<std::string> names;
    for (auto& photo : photos) names.insert(std::filesystem::path(photo.get()).filename());
    EXPECT_THAT(names, ElementsAre("photo.png", "photo_2.png", "photo_3.png", "photo_4.png"));
}

TEST_F(UtilityTest, FilesKeepLinesAndRecordFailures) {
    const FileAccesser::Location file{FileAccesser::PathType::DOCUMENT, "a.txt"};
    EXPECT_THROW(FileAccesser::ReadByte(file), engine::FileError);
    FileAccesser::CreateText(file, "a\r\n\n");
    FileAccesser::Append(file, std::vector<std::string>{"b", "c\rd\n"});
    // Writes to this Linux device fail for lack of space. Append does not throw but leaves the
    // failure to IsError, and the successful read below clears it again.
    FileAccesser::Append(std::filesystem::path("/dev/full"), "x");
    EXPECT_TRUE(FileAccesser::IsError());
    // The appended strings are joined without a break, so "b" and "c" form one line. A carriage
    // return, a line feed and the pair of both each end a line, and the last break does not open
    // another empty line.
    EXPECT_THAT(FileAccesser::ReadLineText(file).value(), ElementsAre("a", "", "bc", "d"));
    EXPECT_FALSE(FileAccesser::IsError());
    // FF FE is the byte order mark of little-endian UTF-16, so 42 30 is read as U+3042.
    FileAccesser::Create(file, "\xFF\xFE\x42\x30");
    EXPECT_EQ(FileAccesser::ReadText(file), "あ");
}

TEST_F(UtilityTest, OnlyWebAndMailAddressesAreOpened) {
    const auto device = Kp::RecordingDevice::Install();
    // None of these may reach the device: a file address, something that a program would take for
    // an option, a bare path, a web address with a line break and an empty text.
    for (const auto* url : {"file:///etc/passwd", "--help", "/bin/sh", "https://a.example/\nx", ""})
        SocialUtility::OpenURL(url);
    // A space becomes a plus in the tweet's query but %20 in the mail address, so a real plus has
    // to be written as %2B in the former.
    SocialUtility::OpenTwitter("a b+");
    SocialUtility::OpenMail("x@game.example", "a b", "c&d");
    EXPECT_THAT(device->openedUrls, ElementsAre("https://social.example/intent/tweet?text=a+b%2B",
                                                "mailto:x@game.example?subject=a%20b&body=c%26d"));
}

TEST_F(UtilityTest, SearchesTreatTheStartAndInactiveNodesAsPromised) {
    using Kp::Utility::SceneObjectUtility;
    const auto root = Build(R"(<Image name="root"><Node name="off" active="false"><Node name="deep"/></Node></Image>)");
    EXPECT_EQ(SceneObjectUtility::SafeFindDeep(*root, "root"), root);
    // FindDeep does not look below an inactive node. SafeFindDeep does, and it also counts the
    // node it starts from.
    EXPECT_FALSE(SceneObjectUtility::FindDeep(*root, "deep"));
    const auto deep = SceneObjectUtility::SafeFindDeep(*root, "deep");
    // The search upwards passes through the inactive node to the root. Started at the root it
    // finds nothing, because the start's own component does not count.
    EXPECT_EQ(SceneObjectUtility::GetSafeComponentInParent<engine::Image>(*deep), root->Get<engine::Image>());
    EXPECT_FALSE(SceneObjectUtility::GetSafeComponentInParent<engine::Image>(*root));
}

TEST_F(UtilityTest, AScreenPointHitsTheNearestColliderFirst) {
    using Kp::Utility::ScreenUtility;
    const auto camera = Node::Create()->Add<engine::Camera>();
    // The farther box is made first, so hits in order of creation would put "9" in front and fail.
    for (const float distance : {9.f, 3.f}) {
        const auto box = Node::Create(Format("{0}", distance));
        box->SetLocalPosition({0, 0, distance});
        box->Add<engine::BoxCollider>();
    }
    const Vec2 centre = engine::kScreenSize / 2.f;
    const auto hits = ScreenUtility::RaycastAll(*camera, centre);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].collider->GetNode().Name(), "3");
    // A reach of 2 ends before the nearer box at 3, and the screen's corner looks past both.
    EXPECT_FALSE(ScreenUtility::RaycastHitCheck(*camera, centre, 2, engine::Physics::kDefaultLayers));
    EXPECT_FALSE(ScreenUtility::IsPosToCollider(*camera, {0, 0}));
}

TEST_F(UtilityTest, LayoutsCanListTemplatesAndHideAPictureUntilItComes) {
    const auto templates =
        Build(R"(<KpTemplatesManager keys="a, b" values="System/DialogRoots, System/LoadingIndicator"/>)")
            ->Get<KpTemplatesManager>();
    // Keys and values are matched by position, with the spaces after the commas ignored, so "b"
    // gives the second template, whose top node is called Indicator. An unknown key gives an empty
    // result.
    EXPECT_EQ(templates->CreateInstance("b")->Name(), "Indicator");
    EXPECT_FALSE(templates->CreateInstance("c"));

    const auto image = Build("<RawImage><Add.WaitLoadTexture/></RawImage>")->Get<engine::RawImage>();
    Frames();
    // While there is no texture the image stays disabled. Once one is set, the next frame enables
    // it and takes over the picture's size.
    EXPECT_FALSE(image->IsEnabled());
    image->texture = MakeRef<engine::Texture>(engine::Picture(6, 4));
    Frames();
    EXPECT_TRUE(image->IsEnabled());
    EXPECT_EQ(image->GetRect().SizeDelta(), Vec2(6, 4));
}

/// The desktop device, with no programs on the search path but those that the test makes.
class DesktopTest : public KpTest {
protected:
    DesktopTest() {
        setenv("PATH", folder.c_str(), true);
        Kp::Device::Use(Kp::MakeDesktopDevice());
    }
    ~DesktopTest() override { setenv("PATH", path_.c_str(), true); }

    // A newly written file is not executable, so the permission has to be set before the device
    // can start it.
    void Install(const std::string& program, const std::string& script) {
        engine::WriteFile(folder / program, "#!/bin/sh\n" + script);
        permissions(folder / program, std::filesystem::perms::owner_all);
    }
    void InstallRecorder(const std::string& program) {
        // A bar follows each argument, so "a b" as one argument gives "a b|" and as two "a|b|".
        // The text is renamed into place when complete, so the waiting test cannot read half of
        // it. mv needs its full path because PATH names the test's folder alone.
        Install(program, R"(printf '%s|' "$@" > "$PATH/tmp" && /bin/mv "$PATH/tmp" "$PATH/arguments")");
    }
    std::optional<Bytes> RecordedArguments() {
        Await([this] { return exists(folder / "arguments"); });
        return engine::ReadFile(folder / "arguments");
    }
    static void Await(const std::function<bool()>& condition) {
        // The short sleep at each check leaves the other process time to run. A wait that runs out
        // is noted as a failure, but the test goes on.
        EXPECT_TRUE(StepUntil([&] { return usleep(2000), condition(); }, 5000));
    }

private:
    // Initialised before the constructor's body replaces PATH, so the destructor can put the old
    // value back.
    const std::string path_ = std::getenv("PATH");
};

TEST_F(DesktopTest, TheOpenerGetsTheAddressAsOneArgument) {
    InstallRecorder("xdg-open");
    // A shell would act on the brackets, the space and the semicolon. The single bar at the end
    // shows that they arrived untouched in one argument.
    SocialUtility::OpenURL("https://a.example/?q=$(x) ;y");
    EXPECT_EQ(RecordedArguments(), "https://a.example/?q=$(x) ;y|");
}

TEST_F(DesktopTest, OnlyTheLatestReminderIsShownAndNotBeforeItsTime) {
    InstallRecorder("notify-send");
    PushManager::IsEnableLocalNotification = true;
    const auto now = Kp::UnixTime::Now();
    PushManager::SetStaminaRecoveryNotification(now + 1);
    PushManager::SetStaminaRecoveryNotification(now + 10);
    EXPECT_EQ(RecordedArguments(), "--|ヴェルナｘゼルス|スタミナが全回復しました！|");
    // Both reminders have the same text, so only the time tells them apart. Had the first one
    // still been shown, its arguments would have been found about nine seconds too early.
    EXPECT_GE(Kp::UnixTime::Now(), now + 10);
}

TEST_F(DesktopTest, APickEndsWithAnErrorWhenThereIsNoPicker) {
    using enum Kp::PluginManager::STATUS;
    const auto pick = [](Kp::PluginManager& picker) {
        auto outcome = NONE;
        // Owns the callback for this call. It is declared after outcome and so destroyed first,
        // and the callback never outlives the variable it writes to.
        const engine::Scope scope;
        picker.OpenGallery({scope, [&](auto status, auto) { outcome = status; }});
        Await([&] { return outcome != NONE; });
        return outcome;
    };
    auto& picker = Kp::PluginManager::Instance();
    bool told = false;
    Kp::Device::Use(Kp::MakeDesktopDevice({engine::Owner::Forever(), [&] { told = true; }}));
    EXPECT_EQ(pick(picker), ERROR);
    EXPECT_TRUE(told);
    // The dummy answers OK although no picker is installed.
    Kp::PluginManagerDummy dummy;
    EXPECT_EQ(pick(dummy), OK);

    // The scripts stay installed, so each new one must be preferred to those before it: kdialog
    // gives OK although yad would cancel, and zenity cancels although kdialog would pick a file.
    Install("yad", "exit 252");
    EXPECT_EQ(pick(picker), CANCEL);
    // The space in the name checks that the path is not split, and the line break that echo adds
    // must be dropped.
    engine::WriteFile(folder / "a b.png", engine::EncodePng({2, 2}));
    Install("kdialog", R"(echo "$PATH/a b.png")");
    EXPECT_EQ(pick(picker), OK);
    Install("zenity", "exit 1");
    EXPECT_EQ(pick(picker), CANCEL);
}

TEST_F(DesktopTest, AClickOnTheGameClosesThePickerThatItPutsBehind) {
    using enum Kp::PluginManager::STATUS;
    // With exec the sleep takes the place of the shell, so ending the process leaves no sleeping
    // child behind.
    Install("yad", "echo > \"$PATH/open\"; exec /bin/sleep 60");
    auto outcome = NONE;
    Kp::PluginManager::Instance().OpenGallery({engine::Owner::Forever(), [&](auto status, auto) { outcome = status; }});
    Await([this] { return exists(folder / "open"); });
    engine::Input::PostCancel();
    engine::Input::PostButton(engine::MouseButton::Left, true);
    // The script would sleep for 60 seconds, so the answer has to come from the click. Which
    // status it carries is left open.
    Await([&] { return outcome != NONE; });
}

TEST_F(DesktopTest, ADoubleClickOnThePickersOwnButtonPicks) {
    using enum Kp::PluginManager::STATUS;
    engine::WriteFile(folder / "a.png", engine::EncodePng({2, 2}));
    // Holds the answer back until the test writes "met". The loop uses shell built-ins because
    // PATH offers no programs.
    Install("yad", R"(echo > "$PATH/open"; until [ -e "$PATH/met" ]; do :; done; echo "$PATH/a.png")");
    auto outcome = NONE;
    Kp::PluginManager::Instance().OpenGallery({engine::Owner::Forever(), [&](auto status, auto) { outcome = status; }});
    Await([this] { return exists(folder / "open"); });
    // The second click meets the game before the picker has answered.
    engine::Input::PostCancel();
    engine::Input::PostButton(engine::MouseButton::Left, true);
    // The game handles the click while the picker is still running, and it must not take this for
    // a cancellation yet.
    Frames(2);
    engine::WriteFile(folder / "met", "");
    siginfo_t ended;
    // Waits for the script's end without a frame passing, so the answer is there before the game
    // looks again. WNOWAIT leaves the ended process to be collected by the code that started it.
    waitid(P_ALL, 0, &ended, WEXITED | WNOWAIT);
    Await([&] { return outcome != NONE; });
    EXPECT_EQ(outcome, OK);
}

TEST_F(UtilityTest, TheStaminaNotificationFollowsItsSwitch) {
    const auto device = Kp::RecordingDevice::Install();
    // There are two ways to withdraw a planned reminder: a time of 0 with the switch on, or the
    // switch off whatever the time.
    for (const auto& [enabled, time] : {std::pair{true, 0}, {false, 5}}) {
        PushManager::IsEnableLocalNotification = true;
        PushManager::SetStaminaRecoveryNotification(1'700'000'000);
        EXPECT_EQ(device->notifications.at(1).unixMilliseconds, 1'700'000'000'000);
        PushManager::IsEnableLocalNotification = enabled;
        PushManager::SetStaminaRecoveryNotification(time);
        EXPECT_TRUE(device->notifications.empty());
    }
}

TEST_F(UtilityTest, ThePickerReportsEachOutcomeOnce) {
    using enum Kp::PluginManager::STATUS;
    auto png = engine::EncodePng({2, 2});
    // Fills the picture up to exactly the largest size allowed, which must still be read in spite
    // of the extra bytes. One byte more is refused.
    png.resize(Kp::PluginManager::kMaxFileSize);
    engine::WriteFile(folder / "fits", png);
    engine::WriteFile(folder / "large", png + "x");
    engine::WriteFile(folder / "text", "no picture");
    // A photograph from a phone that stood upright.
    constexpr int kTurnedRight = 6;
    // Stored as 40 by 30, this stands upright as 30 by 40 once its orientation is applied.
    engine::WriteFile(folder / "photo", WithOrientation(engine::EncodeJpeg({40, 30}), kTurnedRight));
    engine::WriteFile(folder / "detailed", engine::EncodeJpeg({2400, 1350}));
    // Pictures come out in the ratio 16 to 9 with the height rounded: 30 wide gives 16.875 and so
    // 17, and 2 wide gives 1.125 and so 1. The picture of 2400 by 1350 already has the ratio and
    // is only made smaller. A file that is no picture gets the same status as a missing one.
    const std::tuple<std::string, Kp::PluginManager::STATUS, Vec2> cases[] = {
        {"cancel", CANCEL, Vec2(0)},
        {"error", ERROR, Vec2(0)},
        {folder / "absent", ERROR_PATH, Vec2(0)},
        {folder / "large", ERROR_SIZE_OVER, Vec2(0)},
        {folder / "text", ERROR_PATH, Vec2(0)},
        {folder / "fits", OK, Vec2(2, 1)},
        {folder / "photo", OK, Vec2(30, 17)},
        {folder / "detailed", OK, Vec2(2272, 1278)}};
    for (const auto& [answer, expected, size] : cases) {
        Kp::RecordingDevice::Install()->pickerAnswer = answer;
        std::vector<std::pair<Kp::PluginManager::STATUS, Vec2>> results;
        Kp::PluginManager::Instance().OpenGallery(
            {engine::Owner::Forever(),
             [&](auto status, auto picture) { results.emplace_back(status, picture ? picture->Size() : Vec2(0)); }});
        Frames(3);
        // The results are collected in a list, so a second report for the same request would fail.
        EXPECT_THAT(results, ElementsAre(std::pair(expected, size))) << answer;
    }
}

}  // namespace

namespace Sample {

struct Manager : SingletonBehaviour<Manager> {
    int setUps = 0;
    void OnSetUp() override { ++setUps; }
};
struct Root : SingletonSceneObject<Root> {};
/// Reaches for the manager before that one's own creation hook has run.
struct EarlyUser : Component {
    void OnCreate() override { Manager::Instance(); }
};
// These names are the tags with which the layouts below create the components.
ENGINE_COMPONENT_AS(Manager, "SampleManager");
ENGINE_COMPONENT_AS(Root, "SampleRoot");
ENGINE_COMPONENT(EarlyUser);

using SingletonTest = EngineTest;

TEST_F(SingletonTest, IsMadeOnFirstUseAndDuplicatesRemoveThemselves) {
    // Asking whether there is an instance does not make one, while Instance does and names its
    // node after the type.
    EXPECT_FALSE(Manager::IsInstanceActive());
    const auto manager = Manager::Instance();
    EXPECT_EQ(manager->GetNode().Name(), "Sample.Manager");
    const auto root = Root::Instance();

    const auto scene = Build("<Node><SampleManager/><SampleRoot/></Node>");
    // A duplicate Root takes its whole node with it at once. A duplicate Manager loses just its
    // component, and only after a frame, but it must not be set up in the meantime.
    EXPECT_FALSE(scene->Find("SampleRoot"));
    EXPECT_EQ(scene->GetInChildren<Manager>()->setUps, 0);
    Frames();
    EXPECT_FALSE(scene->Find("SampleManager")->Get<Manager>());
    EXPECT_EQ(Manager::Instance(), manager);
    EXPECT_EQ(Root::Instance(), root);
}

TEST_F(SingletonTest, AnInstanceAdoptedBeforeItsCreationStillSetsUpOnce) {
    const auto node = Build("<SampleManager><EarlyUser/></SampleManager>");
    EXPECT_EQ(Manager::Instance(), node->Get<Manager>());
    // Instance finds the manager in the layout and sets it up early for the child. The manager's
    // own creation hook follows and must not do so a second time.
    EXPECT_EQ(Manager::Instance()->setUps, 1);
}

}  // namespace Sample
