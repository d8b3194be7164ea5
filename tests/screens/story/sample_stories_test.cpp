// Every story of the sample game, read from the home screen to its end.

#include "app/option_util.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "engine/platform/files.h"
#include "engine/render/renderer.h"
#include "kp/sound_manager.h"
#include "screens/story/vr_dialogs.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/talk_controller.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"
#include "tests/support/game_test.h"
#include "tools/drive/screen.h"

namespace {

using namespace orsol::controller;

// Lists the scripts that contain "@EndStory", as paths below the root without extension, which is
// the form that CommunicationArgments::Init takes. The root is relative, so the tests depend on
// the working directory.
std::vector<std::string> SampleStories() {
    const std::filesystem::path root = "sandbox/content/scripts";
    std::vector<std::string> stories;
    for (const auto& file : std::filesystem::recursive_directory_iterator(root))
        if (file.path().extension() == ".txt" && engine::Contains(*engine::ReadFile(file.path()), "@EndStory"))
            stories.push_back(file.path().lexically_relative(root).replace_extension());
    // A directory iterator promises no order. Sorting keeps the order of the tests the same on
    // each machine.
    std::ranges::sort(stories);
    return stories;
}

// Reads one story per parameter and compares the home screen before and after it. The look of home
// is written as text, so that a failed comparison shows which object and which value differ.
class SampleStory : public GameTest, public testing::WithParamInterface<std::string> {
protected:
    /// Three members wait at home, in the banks that the stories give them too.
    void SetUp() override {
        Play("include include/veteran.steps");
        OptionUtil::LightType = 1;
        GameData::homeChara = kEmptyList;
        // The list is filled before the tap on home below, so that the screen is built with these
        // three.
        for (const int id : {1, 2, 3}) GameData::homeChara.AddNew()->homeChara = CharaUtil::GetUserChara(id);
        Play("tap AreaHome\nwait-no-text talks0/Frame");
    }

    /// What scripts can change of the home screen's stage, but for what moves by itself. The partner first greets the
    /// player.
    std::string LookOfHome() {
        using Kp::SoundManager;
        Play("wait-scene HOME\nwait-text talks0/Frame");
        // A running script could still change the stage between two readings. Once none is left,
        // 20 more frames let the last movements settle.
        EXPECT_TRUE(driver.WaitUntil([] { return dvn::Scripts().GetAllDvnScript().empty(); }));
        driver.Frames(20);

        const auto& sounds = *SoundManager::Instance();
        std::string look =
            Format("music {0} at {1}, voices at {2}, field of view {3}", sounds.NowSoundName(SoundManager::Type::Bgm),
                   sounds.GetAudioSources(SoundManager::Type::Bgm)->volume,
                   sounds.GetAudioSources(SoundManager::Type::Voice)->volume, dvn::Stage().MainCamera()->Fov());
        const auto& stage = dvn::DvnManager::Instance()->GetNode();
        // Inactive objects are included, so one that a story leaves behind hidden still adds a
        // line and breaks the comparison.
        for (const auto& object : stage.GetAllInChildren<BaseController>(engine::Inactive::Include))
            look += "\n" + LookOf(*object);
        return look;
    }

    static std::string LookOf(BaseController& object) {
        const auto& node = object.GetNode();
        const auto color = object.GetColor();
        const auto renderers = node.GetAllInChildren<engine::Renderer>();
        const int layers = dvn::Stage().MainCamera()->GetCullingMask();
        const auto seen = std::ranges::count_if(renderers, [&](const auto& renderer) {
            // A part counts as seen if it is enabled and the camera draws its layer. With mask 8,
            // layer 3 gives 8 >> 3 & 1 = 1, and layer 2 gives 2 & 1 = 0.
            return renderer->IsEnabled() && (layers >> renderer->GetNode().Layer() & 1);
        });
        std::string look = Format("{0} {1} in {2}, {3} parts seen, alpha {4}", object.DvnType, object.Bank,
                                  node.Parent()->Name(), seen, color.a);
        for (const Vec3& values :
             {object.GetPosition(), object.GetEulerRotation(), object.GetScale(), Vec3(color.r, color.g, color.b)})
            look += ", " + dvn::Utility::VectorText(values);

        auto* chara = dynamic_cast<CharaController*>(&object);
        // Costume and face are compared for visible characters alone.
        if (!chara || !chara->Visible) return look;
        look += Format(", costume {0}, face", chara->Costume()->CostumeID);
        // The weights are listed by index. The blink is left out because it runs by itself and
        // would differ between two readings of the same home screen.
        const auto face = chara->FacialController().BlendShapeRenderer();
        for (int shape = 0; shape < face->BlendShapeCount(); ++shape)
            if (shape != static_cast<int>(FacialController::BLEND_SHAPE_ID::EYE_BLINK))
                look += Format(" {0}", face->BlendShapeWeight(shape));
        return look;
    }
};

// With the first and with the second of each choice. Every message must fit its window.
TEST_P(SampleStory, CanBeReadToItsEndAndLeavesHomeAsItWas) {
    // Taken once for both rounds, so the second round also notices what the first one left behind.
    const auto before = LookOfHome();
    bool hasChoice = true;
    // The exchange clears the flag as a round begins, and a branch met during the round sets it
    // again. A story without a choice is therefore read once, one with a choice twice.
    for (int choice = 1; choice <= 2 && std::exchange(hasChoice, false); ++choice) {
        CommunicationArgments::Init(GetParam());
        Play("goto COMMUNICATION\nwait-scene COMMUNICATION");
        for (int taps = 0; drive::ActiveScene() == Kp::SceneID::COMMUNICATION; ++taps) {
            // Keeps a story that no longer advances from running forever.
            ASSERT_LT(taps, 500);
            Play("frames 10");
            // This dialog stops the story until a mode is confirmed, so the plain press further
            // down would not get past it.
            if (Find<Orsol::UI::VRSelectDialog>()) Play("tap \"1眼モード\"\ntap \"OK\"\nwait-no-text \"OK\"");
            const auto button = engine::Scene::FindComponent<BranchElement>();
            hasChoice |= static_cast<bool>(button);
            // The round's number picks the branch. Without a branch, a press on the middle of the
            // screen moves the text on.
            Play(button ? Format("tap Choice @{0}", choice) : "try 568 300");
            ASSERT_EQ(drive::TextFlaws(), "");
            // Pictures are taken in the first round at every other tap. Tap 4 of
            // "Story/Chapter0/scene1" is stored as "Story_Chapter0_scene1_004".
            if (choice == 1 && taps % 2 == 0)
                Play(Format("shot {0}_{1:D3}", engine::Replace(GetParam(), "/", "_"), taps));
        }
        EXPECT_EQ(LookOfHome(), before);
    }
}

// GoogleTest allows only letters, digits and underscores in the names of parameterized tests, so
// the slashes of the path are replaced.
INSTANTIATE_TEST_SUITE_P(All, SampleStory, testing::ValuesIn(SampleStories()),
                         [](const auto& story) { return engine::Replace(story.param, "/", "_"); });

}  // namespace
