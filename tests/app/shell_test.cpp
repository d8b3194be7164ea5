/*
 * Runs the app's shell frame by frame without a server and checks what a player would notice: the
 * scene, the cover over it, the picture in a slot, a page, an effect or a file. Requests are
 * refused, and that refusal serves as the reply; pictures that must arrive are put into the pack
 * cache beforehand. Loading takes frames, so a test asks, steps with Frames or StepUntil, and then
 * looks. The managers are shared instances, reached through Instance() or static calls, so the
 * order of calls within a test matters.
 */
#include "app/adapters.h"
#include "app/asset_pack_resources.h"
#include "app/create_movie.h"
#include "app/init_game_setting.h"
#include "app/log_tracer.h"
#include "app/now_loading.h"
#include "app/orsol_helper.h"
#include "app/platform_services.h"
#include "app/scene_control_helper.h"
#include "app/transition.h"
#include "app/ui_effect_manager.h"
#include "data/api.h"
#include "data/game_data.h"
#include "engine/assets/pack.h"
#include "engine/assets/picture.h"
#include "engine/platform/files.h"
#include "engine/render/renderer.h"
#include "engine/ui/ui.h"
#include "engine/ui/web_view.h"
#include "kp/device.h"
#include "kp/file_accesser.h"
#include "kp/web_views.h"
#include "net/network_manager.h"
#include "tests/app/app_test.h"

using engine::Scene;
using testing::ElementsAre;
using enum Kp::SceneID;
using Mode = NowLoading::Mode;

namespace {

// Tests a single point of the screen, so any widget that takes touches there counts as a cover.
bool TouchesAreBlocked() { return engine::Pointer::IsOverUi({500, 300}); }

class SceneFlowTest : public AppTest {
protected:
    SceneFlowTest() {
        // Any layout serves as a scene.
        for (const auto scene : {HOME, ITEM, STORY, CHANGESCENELOADING})
            Scene::Register(int(scene), "System/LoadingIndicator");
        // Records each scene as it arrives, in order, which the stack alone cannot show. The
        // subscription is tied to the fixture's scope.
        Scene::Changed().Add({scope, [this](int, int index) { loaded.push_back(Kp::SceneID(index)); }});
    }
    // A failed ASSERT leaves only this helper; the calling test goes on to its own checks.
    static void Arrive() {
        ASSERT_TRUE(StepUntil([] { return !SceneControlHelper::IsLoading(); }));
    }
    // The scenes to go back to, the nearest first, without the current one. NON_SCENE lies at the
    // bottom.
    static auto Stack() { return Kp::SceneControllerDesc::Instance().GetStackScene(); }

    engine::Scope scope;
    std::vector<Kp::SceneID> loaded;
};

TEST_F(SceneFlowTest, ChangesLoadInTheOrderAskedBehindACover) {
    SceneControlHelper::SceneChange(HOME);
    SceneControlHelper::PushScene(ITEM);
    SceneControlHelper::PushScene(ITEM, true);
    SceneControlHelper::PushScene(STORY);
    SceneControlHelper::PopScene();
    // The stack follows the calls at once, before any frame has run. Pushing ITEM a second time
    // added no entry, STORY put ITEM on top, and going back took ITEM off again, which leaves
    // HOME.
    EXPECT_THAT(Stack(), ElementsAre(HOME, NON_SCENE));
    EXPECT_EQ(SceneControlHelper::GetPopBeforeSceneID(), STORY);
    // Checks every frame, because the cover must not lift between two of the five loads. The limit
    // of 100 ends the loop if loading hangs.
    for (int frame = 0; frame < 100 && SceneControlHelper::IsLoading(); ++frame) {
        Frames();
        ASSERT_TRUE(TouchesAreBlocked());
    }
    EXPECT_THAT(loaded, ElementsAre(HOME, ITEM, ITEM, STORY, ITEM));
    Frames();
    EXPECT_FALSE(TouchesAreBlocked());
    // The limit is 2 to the power of 31, one more than a signed 32-bit integer can hold.
    EXPECT_EQ(engine::PackCache::Limit(), 2'147'483'648u);
}

TEST_F(SceneFlowTest, GoingBackFromTheFirstSceneChangesNothing) {
    SceneControlHelper::SceneChange(HOME);
    Arrive();
    // Leaves a result in the manager as a marker: it would be gone if going back had released the
    // packs.
    Kp::AssetPackManager::Instance()->WebDataLoad("..");
    SceneControlHelper::PopScene();
    EXPECT_TRUE(Messages().empty());
    EXPECT_EQ(SceneControlHelper::GetCurrentSceneID(), HOME);
    EXPECT_TRUE(Kp::AssetPackManager::Instance()->GetResult("..")) << "the packs were released";

    GameData::changeSceneLoadingArgment.nextSceneId = ITEM;
    // Fills the stack without loading anything; the last scene given is the first to return to.
    // The loading scene pushed next gets no entry of its own.
    SceneControlHelper::SetScenes({HOME, STORY});
    SceneControlHelper::PushScene(CHANGESCENELOADING);
    Arrive();
    EXPECT_THAT(loaded, ElementsAre(HOME, CHANGESCENELOADING));
    EXPECT_THAT(Stack(), ElementsAre(STORY, HOME, NON_SCENE));
}

TEST_F(SceneFlowTest, AHeldSceneWaitsForItsActivation) {
    const auto controller = SceneControlHelper::SceneController();
    controller->PushSceneLoadAsync(ITEM);
    // However many frames pass, the scene does not arrive and the controller goes on counting as
    // loading until NextSceneActivation.
    Frames(10);
    EXPECT_TRUE(loaded.empty() && controller->IsLoading());
    controller->NextSceneActivation();
    Arrive();
    EXPECT_THAT(loaded, ElementsAre(ITEM));
}

TEST_F(SceneFlowTest, EachSceneAsksForItsMusic) {
    const auto packs = Kp::AssetPackManager::Instance();
    const std::pair<Kp::SceneID, int> cases[] = {{TITLE, 0},       {MENUPASSWORD, 1}, {COSTUMEPOWERUPRESULT, 5},
                                                 {VOTERANKING, 6}, {GACHARESULT, 7},  {RAIDSELECT, 8},
                                                 {GACHAANIM, -1},  {BATTLERESULT, -1}};
    // The number is the one in the pack's path, so 5 stands for Sound/Bgm/BGM005. With -1 none of
    // the nine may be asked for.
    for (const auto& [scene, expected] : cases) {
        SceneControlHelper::PlayBgm(scene);
        for (int music = 0; music <= 8; ++music) {
            const auto path = Format("Sound/Bgm/BGM{0:D3}", music);
            EXPECT_EQ(bool(packs->GetResult(path)), music == expected) << engine::EnumName(scene);
            // Clears the entry, so that the next scene is judged by its own request only.
            packs->Dispose(path);
        }
    }
}

class OverlayTest : public AppTest {
protected:
    static void Post() { NetworkManager::Instance().HttpPost(NetworkConst::API::Status, Kp::Json::Object(), nullptr); }
    // The request ends with a refusal. One more frame lets the overlay react to it.
    static void AwaitReply() {
        ASSERT_TRUE(StepUntil([] { return !NetworkManager::Instance().IsConnecting(); }));
        Frames();
    }
    // The guard lives in the coroutine's frame, so it is released when the routine is destroyed
    // and not before.
    static Routine WaitForever() {
        const NowLoading::Guard loading;
        for (;;) co_await engine::NextFrame();
    }

    Handle<NowLoading> overlay = NowLoading::Instance();
};

TEST_F(OverlayTest, ARequestOpensItByItselfButLeavesAManualOpeningAlone) {
    Post();
    Frames();
    EXPECT_EQ(overlay->ShownMode(), Mode::Light);
    EXPECT_TRUE(TouchesAreBlocked());
    AwaitReply();
    EXPECT_FALSE(TouchesAreBlocked());

    // An overlay opened by hand keeps its mode: the request neither turns it to Light nor closes
    // it when it ends.
    overlay->Open(Mode::Full);
    Post();
    AwaitReply();
    EXPECT_EQ(overlay->ShownMode(), Mode::Full);
    // While this is set, Close has no effect.
    overlay->IsDisabled = true;
    overlay->Close();
    EXPECT_EQ(overlay->ShownMode(), Mode::Full);
    overlay->IsDisabled = false;
    // The request is still running when the manual opening ends, so the overlay falls back to
    // Light instead of closing.
    Post();
    overlay->Close();
    EXPECT_EQ(overlay->ShownMode(), Mode::Light);
}

TEST_F(OverlayTest, AShortWaitIsOverBeforeThePageShows) {
    const auto page = overlay->GetNode().FindDeep("Full")->Get<engine::CanvasGroup>();
    // The second round shows that Close resets the delay. Touches are blocked from the start, but
    // the page stays transparent for the first four frames and is fully visible by the twelfth.
    for (int wait = 0; wait < 2; ++wait) {
        overlay->Open(Mode::Full);
        Frames(4);
        EXPECT_TRUE(TouchesAreBlocked());
        EXPECT_EQ(page->alpha, 0);
        Frames(8);
        EXPECT_EQ(page->alpha, 1);
        overlay->Close();
    }
}

TEST_F(OverlayTest, GuardsNestAndEndWithTheirRoutine) {
    const auto screen = Node::Create();
    engine::RoutineRunner::StartNow(screen, WaitForever());
    // A second guard that ends at once must not close the overlay which the routine still holds
    // open.
    NowLoading::Guard().Release();
    Frames();
    EXPECT_TRUE(overlay->IsOpen());
    // Destroying the node ends its routine and with it the guard.
    screen->Destroy();
    Frames(2);
    EXPECT_FALSE(overlay->IsOpen());

    NowLoading::Guard voided;
    // Close overrides the guard. When that guard is released later, it must not close what the
    // newer guard has opened.
    overlay->Close();
    EXPECT_FALSE(overlay->IsOpen());
    const NowLoading::Guard later;
    voided.Release();
    Frames();
    EXPECT_TRUE(overlay->IsOpen());
}

TEST_F(OverlayTest, EveryTipFitsAndTipsGoOnAfterADroppedPicture) {
    const auto packs = Kp::AssetPackManager::Instance();
    const auto text = overlay->GetNode().FindDeep("tipText")->Get<Text>();
    // A download that waits for the player keeps the tip's picture in the queue.
    struct Unanswered : Kp::AssetPackHost {
        std::string ResourceURL() override { return Kp::Settings::Current().resourceUrl; }
        std::string ResourceBaseURL() override { return ResourceURL(); }
        std::optional<int> FileVersion(const std::string&) override { return 1; }
        // Keeps the question without ever answering it, so the refused download stays at the head
        // of the queue.
        void AskRetry(const std::string&, const std::string&, Callback<bool> answer) override { open = answer; }
        Callback<bool> open;
    };
    Kp::AssetPackHost::Connect(std::make_shared<Unanswered>());
    packs->Load("stuck", nullptr, true);
    overlay->Open(Mode::Full);
    Frames(2);
    const auto first = text->text;
    // The next tip waits for its picture, which is stuck behind that download, so the text stays
    // the same.
    Frames(16 * 30);
    EXPECT_EQ(text->text, first);
    // Drops the queue together with the tip's picture. The tips must carry on even though that
    // picture will never come.
    packs->AllDispose();
    Frames(16 * 30);
    EXPECT_NE(text->text, first);

    // Goes through all tips, so a new one that is too long or uses a character the font lacks
    // fails here.
    for (const auto& tip : NowLoadingTips::LoadTips()) {
        text->text = tip.text;
        EXPECT_FALSE(text->Overflows() || text->LacksGlyph()) << tip.text;
    }
}

TEST_F(OverlayTest, ALaterPageHasAnotherTip) {
    const auto text = overlay->GetNode().FindDeep("tipText")->Get<Text>();
    std::string last;
    for (int page = 0; page < 4; ++page) {
        overlay->Open(Mode::Full);
        Frames(5);
        // In the first round this compares with an empty text, so it also requires that there is a
        // tip at all.
        EXPECT_NE(text->text, last);
        last = text->text;
        overlay->Close();
        Frames(16 * 30);
    }
}

class PictureSlotTest : public AppTest {
protected:
    // Puts a one pixel high picture into the cache; its width tells the tests which picture they
    // got. The entry is named after the last part of the path, so itemicon/icon_item_007 holds
    // icon_item_007.png. File name and version must be those the manager looks up, or it would
    // turn to the server.
    static void Cache(const std::string& path, int width) {
        const auto pack =
            engine::BuildPack({{path.substr(path.rfind('/') + 1) + ".png", engine::EncodePng({width, 1})}});
        engine::PackCache::Store(Kp::AssetPackManager::GetFileName(path), Kp::AssetPackManager::kDefaultVersion, pack);
    }
    Handle<Image> icon = Node::Create()->Add<Image>();
};

TEST_F(PictureSlotTest, OnlyTheLatestRequestIsShown) {
    Cache("itemicon/icon_item_007", 7);
    Cache("banners/gp_ios/lot_info_3", 3);
    AssetPackResources::GetItemIcon(7, icon);
    // The image is off while its picture is on the way, so no empty box shows.
    EXPECT_FALSE(icon->IsEnabled());
    Frames(2);

    // The slow picture arrives after the one that is already loaded.
    AssetPackResources::GetBanner(AssetPackResources::BannerType::GachaInfo, 3, icon);
    AssetPackResources::GetItemIcon(7, icon);
    Frames(2);
    EXPECT_TRUE(icon->IsEnabled());
    // A width of 3 would mean that the banner, asked for first but arriving last, had replaced the
    // icon.
    EXPECT_EQ(icon->sprite->Size().x, 7);

    float width = 0;
    AssetPackResources::GetBanner("lot_info_3", {icon, [&](Ref<Sprite> sprite) { width = sprite->Size().x; }});
    // No frame has run since the request: a picture that is already loaded is handed over within
    // the call.
    EXPECT_EQ(width, 3);
}

TEST_F(PictureSlotTest, ClearedDestroyedAndFailedSlotsShowNothing) {
    Cache("raidbossicon/raid_g_0012", 12);
    const auto destroyed = Node::Create()->Add<Image>(), failed = Node::Create()->Add<Image>();
    for (const auto& image : {icon, destroyed, failed}) AssetPackResources::GetRaidBossIcon(12, image);
    // All three slots wait for picture 12 at this point. One is cleared, one is destroyed, and one
    // turns to picture 13, which is neither cached nor on a server.
    PictureSlot::Clear(icon);
    destroyed->GetNode().DestroyNow();
    AssetPackResources::GetRaidBossIcon(13, failed);
    ASSERT_TRUE(StepUntil([&] { return !PictureSlot::IsLoading(failed); }));
    // The failed slot must not fall back to picture 12, its earlier request.
    EXPECT_FALSE(icon->sprite || failed->sprite || failed->IsEnabled());
}

using ShellTest = AppTest;

TEST_F(ShellTest, TheWebOverlayOpensAndClosesWithItsButton) {
    engine::WriteFile(folder / "page.html", "<p>news</p>");
    OrsolHelper::OpenWebview("file://" + (folder / "page.html").string());
    const auto overlay = Scene::FindComponent<MyWebView>();
    EXPECT_TRUE(StepUntil([&] { return engine::Contains(overlay->View()->PlainText(), "news"); }));
    Scene::Find("WebCloseButton")->Get<Button>()->onClick();
    EXPECT_FALSE(TouchesAreBlocked());
}

TEST_F(ShellTest, TheNewsPanelRefusesPagesOutsideTheGame) {
    ExpectError("no shipped page");
    const auto news = Build(R"(<NewsWebView size="10 10"><Node name="webViewArea"/>
        <Repeat each="close, back, forward" var="b"><Button name="$(b)Button"/></Repeat></NewsWebView>)")
                          ->Get<NewsWebView>();
    const auto outside = folder / "outside.html";
    engine::WriteFile(outside, "private");
    // One page exists but lies outside the game, the other is a plain name that does not exist.
    // Both have to leave the address empty.
    for (const std::string& page : {outside.string(), std::string("absent.html")}) {
        news->Show(page);
        Frames(5);
        EXPECT_EQ(news->View()->Url(), "");
    }
    EXPECT_TRUE(is_empty(engine::Folders::Data()));
}

TEST_F(ShellTest, TheBrowserBridgePassesOnOnlyAWholeProfile) {
    ExpectError("profile cannot be read");
    const auto page = Node::Create();
    const auto bridge = page->Add<orsol::service::QevBrowserBridge>();
    std::vector<std::string> heard;
    bridge->callPageScript = {page, [&](const std::string& function) { heard.push_back(function); }};
    bridge->OnGetMyProfileFinished = {
        page, [&](const std::string& id, const std::string& name) { heard.push_back(id + name); }};
    bridge->GetMyProfile();
    // An empty answer, a list and a profile without a name are dropped; only the last has both id
    // and name.
    for (const std::string answer : {"", "[]", R"({"id":"7"})", R"({"id":"7","name":"Wren"})"})
        page->SendMessage("ProfileResult", answer);
    EXPECT_THAT(heard, ElementsAre("requestProfile", "7Wren"));
}

TEST_F(ShellTest, EveryEffectReportsItsEndOnce) {
    const auto ui = Build(R"(<Canvas name="UI"/>)");
    int finished = 0;
    for (const auto name : engine::EnumValues<UIEffectConst::UIEffectName>())
        UIEffectManager::Instance()->CreateEffect(UIEffectConst::TemplateName(name), {ui, [&] { ++finished; }});
    // Ten frames are too few for any effect to end, so an effect that reports at once is caught.
    // By frame 100 each of the four has reported exactly once.
    Frames(10);
    EXPECT_EQ(finished, 0);
    Frames(90);
    EXPECT_EQ(finished, 4);
    UIEffectManager::Instance()->DestroyAllEffect();
    Frames();
    EXPECT_EQ(ui->ChildCount(), 0);
}

TEST_F(ShellTest, OneTransitionRunsAtATime) {
    const auto node = Build("<MeshRenderer><Add.Transition/></MeshRenderer>");
    const auto wipe = node->Get<Transition>();
    // A reference, so the checks below read the current value as the transition moves it.
    const float& cutoff = node->Get<engine::Renderer>()->GetMaterial().cutoff;
    int ends = 0;
    EXPECT_TRUE(wipe->StartTransition(Transition::TransitionType::OUT, {node, [&] { ++ends; }}));
    // Refused while the first one runs, and it must not disturb it: the cutoff still stands at the
    // start of OUT.
    EXPECT_FALSE(wipe->StartTransition(Transition::TransitionType::IN));
    EXPECT_EQ(cutoff, 1.1f);
    Frames(15);
    // From 1.1 to 0.5 in 15 frames is 0.04 a frame, so the tolerance amounts to one frame.
    EXPECT_NEAR(cutoff, 0.5f, 0.04f);
    Frames(20);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(wipe->IsTransitionTaskRunning());
}

TEST_F(ShellTest, LayoutsAdaptToTheDeviceAndTheEdition) {
    // Makes the device count as a weak one, which the layouts below react to.
    Kp::RecordingDevice::Install()->memoryMegabytes = 1999;
    GameData::IsReview = true;
    // ANDROID alone does not keep the object active, but together with N and Light it does. With
    // ImageEnableOff the object itself stays active.
    const std::pair<const char*, bool> cases[] = {
        {R"(<PlatformActiveObject ANDROID="true" N="true" Light="true"/>)", true},
        {R"(<PlatformActiveObject ANDROID="true"/>)", false},
        {"<LowSpecHideObject/>", false},
        {"<ReviewHideObject/>", false},
        {R"(<Image><Add.ReviewHideObject ImageEnableOff="true"/></Image>)", true}};
    for (const auto& [layout, active] : cases) EXPECT_EQ(Build(layout)->IsActiveSelf(), active) << layout;

    const auto limited =
        Build(R"(<SpecLimitation><Add.Image/><behaviorList go="." behaviour="Image"/></SpecLimitation>)");
    limited->SendMessage("LowSpec");
    EXPECT_FALSE(limited->Get<Image>()->IsEnabled());
    // A 4:3 screen is taller than 16:9, so the picture fills 0.75 of the height, and half of the
    // remaining 0.25 lies below it.
    EXPECT_NEAR(orsol::CameraForAspectChange::ViewportFor(4.f / 3).y, 0.125f, 1e-5f);
    // A 2:1 screen is wider than 16:9, so the width shrinks to 1.778 / 2 = 0.889.
    EXPECT_NEAR(CameraAspectFixed::ViewportFor(2, 16.f / 9).width, 0.889f, 1e-3f);
}

TEST_F(ShellTest, EachRecordingNumbersItsFramesFromZero) {
    const auto movie =
        Build(R"(<Camera><Add.CreateMovie camera="." texSize="8 4" savePath="take"/></Camera>)")->Get<CreateMovie>();
    // The first recording writes frames 0 and 1. After the pause the second starts at 0 again, so
    // there must be no frame 2.
    for (const bool recording : {true, true, false, true}) {
        movie->rec = recording;
        Frames();
    }
    const auto take = engine::Folders::Pictures() / "velnazelth/take";
    const auto frame = engine::DecodePicture(engine::ReadFile(take / "1.png").value(), "frame");
    EXPECT_EQ(frame.width, 8);
    // The background is stored as transparent.
    EXPECT_EQ(frame.At(0, 0)[3], 0);
    EXPECT_FALSE(exists(take / "2.png"));
}

TEST_F(ShellTest, TheTracerWritesInBatchesAndSurvivesAnUnwritableFile) {
    const auto file = engine::Folders::Data() / "log.txt";
    const auto tracer = Build(R"(<LogTracer levels="info"/>)")->Get<LogTracer>();
    // A directory in the file's place makes writing fail.
    create_directory(file);
    // Six messages are enough to set off a write, while the single one further down stays in
    // memory.
    for (int i = 0; i < 6; ++i) Log::Info("lost");
    Frames();
    EXPECT_TRUE(Kp::FileAccesser::IsError());

    remove(file);
    Log::Info("kept");
    Log::Warning("not chosen");
    Frames();
    EXPECT_FALSE(exists(file));
    // Disabling the tracer writes out what is still waiting. The messages whose write failed do
    // not turn up later.
    tracer->SetEnabled(false);
    EXPECT_EQ(engine::ReadFile(file), "2027/01/15 08:00:00\nLog\nkept\n\n");
}

}  // namespace
