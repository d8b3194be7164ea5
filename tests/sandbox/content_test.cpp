/*
 * Opens the installed content packs through the engine and checks that what the game loads is
 * present and usable. A content path is turned into a file name under the pack folder, the file is
 * opened as an asset source, and assets are loaded from it by name. One test walks the whole
 * folder, another looks for numbered packs on disk, and the rest look inside particular templates,
 * a motion and the notice page. The content has to be installed, since the real files are read.
 */
#include <regex>

#include "engine/animation/animator.h"
#include "engine/assets/pack.h"
#include "engine/audio/audio.h"
#include "engine/platform/files.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "kp/asset_pack_manager.h"
#include "tests/support/engine_test.h"

namespace {

namespace fs = std::filesystem;

class SampleContent : public EngineTest {
protected:
    static fs::path Packs() { return engine::Folders::Install() / "content/assets/Android"; }
    // Lower-cases the content path before asking for its file name, so the mixed case of the paths
    // in these tests makes no difference.
    static fs::path FileOf(std::string_view path) {
        return Packs() / Kp::AssetPackManager::GetFileName(engine::ToLower(path));
    }
    static Ref<engine::AssetSource> OpenFile(const fs::path& file) {
        return engine::OpenPack(file.string(), engine::ReadFile(file).value());
    }

    // The template inside a pack is named after the last part of its path: folder
    // "Chara/Parts/Hair" and name "hair1" load "@hair1".
    static Handle<Node> Place(const std::string& folder, const std::string& name) {
        return OpenFile(FileOf(folder + "/" + name))->Load<engine::Template>("@" + name)->Instantiate();
    }

    /// Expects a pack for each number of a range.
    static void ExpectPacks(std::string_view pattern, int first, int last) {
        // Both ends count, so 0 to 8 looks for nine packs, and each absent one is reported by its
        // path.
        for (int id = first; id <= last; ++id)
            EXPECT_TRUE(fs::exists(FileOf(Format(pattern, id)))) << Format(pattern, id);
    }
};

TEST_F(SampleContent, EveryTemplateMotionPictureAndSoundLoads) {
    int packs = 0;
    for (const auto& entry : fs::recursive_directory_iterator(Packs())) {
        if (!entry.is_regular_file()) continue;
        SCOPED_TRACE(entry.path());
        ++packs;
        const auto pack = OpenFile(entry.path());
        for (const fs::path file : pack->Files()) {
            // Assets are loaded by their name without the extension, while the extension decides
            // which type to load them as.
            const std::string name = fs::path(file).replace_extension(), kind = file.extension();
            if (kind == ".xml" && name.starts_with('@')) {
                EXPECT_NO_THROW(pack->Load<engine::Template>(name)->Check());
            } else if (kind == ".glb" && name.starts_with('@')) {
                EXPECT_TRUE(pack->Load<engine::AnimationClip>(name));
            } else if (kind == ".png" || kind == ".jpg") {
                EXPECT_TRUE(pack->Load<engine::Texture>(name));
            } else if (kind == ".wav") {
                EXPECT_TRUE(pack->Load<engine::AudioClip>(name));
            }
        }
        pack->ForgetLoaded();
    }
    // An empty folder would pass the loop without checking anything.
    EXPECT_GT(packs, 0);
}

TEST_F(SampleContent, WhatTheClientAsksForByItselfIsThere) {
    ExpectPacks("Sound/Bgm/BGM{0:D3}", 0, 8);
    ExpectPacks("Sound/Se/SE{0:D3}", 1, 66);
    ExpectPacks("Sound/Voice/System/{0}/title_2", 1, 17);
    ExpectPacks("Sound/Voice/System/{0}/title_2", 50, 55);
    ExpectPacks("MapCharaIcon/sd_c_{0:D2}", 1, 15);
    ExpectPacks("MapCharaIcon/sd_c_{0:D2}", 50, 53);
    ExpectPacks("ItemIcon/icon_item_{0:D3}", 1000, 1002);
    ExpectPacks("Room/room0_Texture/{0}", 999, 1000);
    // Format fills in the motion alone; the {0} within the motion's own text survives and takes
    // the number in ExpectPacks.
    for (const auto* motion :
         {"m_standup_idle_{0}", "Battle/bt_wait_sd_{0}", "Battle/bt_win_sd_{0}", "Battle/bt_atp_{0}"})
        ExpectPacks(Format("Chara/Motion/{0}.anim", motion), 1, 6);
    // Joined by hand, because Format would already use up the {0} that ExpectPacks needs.
    for (const auto* motion : {"step", "backstep", "dm"})
        ExpectPacks("Chara/Motion/Battle/bt_" + std::string(motion) + "_{0}.anim", 1, 3);
}

TEST_F(SampleContent, TheMenuShowsTheTermsThatWereAgreedTo) {
    const auto wordsOf = [](const std::string& text) {
        // Drops tags and white space, so only the words and their order count: "<b>Terms</b> of
        // use" becomes "Termsofuse".
        return std::regex_replace(text, std::regex("<[^>]*>|\\s"), "");
    };
    const auto page = engine::ReadFile(engine::Folders::Install() / "content/notice/kiyaku/index.html").value();
    const auto agreedTo = engine::BuiltIn().Load<engine::TextAsset>("texts/terms_of_use")->bytes;
    EXPECT_TRUE(engine::Contains(wordsOf(page), wordsOf(agreedTo))) << page;
}

TEST_F(SampleContent, FallbackPartsHaveWhatTheAssemblyNeeds) {
    for (const std::string form : {"", "_s"}) {
        EXPECT_TRUE(Place("Chara/Parts/Hair", "hair1" + form)->FindDeep("Head"));

        const auto face = Place("Chara/Parts/Face", "face1" + form);
        for (const auto* name : {"Head", "eyeL_mesh", "eyeR_mesh", "eyeHighLightL_mesh", "eyeHighLightR_mesh"})
            EXPECT_TRUE(face->FindDeep(name)) << name;
        const auto shapes = face->FindDeep("face_mesh")->Get<engine::SkinnedMeshRenderer>();
        // Stops here on any other count, before a shape is read by its index.
        ASSERT_EQ(shapes->BlendShapeCount(), 26);
        EXPECT_EQ(shapes->BlendShapeName(8), "face.EYE_BLINK");

        const auto body = Place("Chara/Parts/Body", "body510" + form);
        EXPECT_TRUE(body->FindDeep("Lefteye"));
        EXPECT_TRUE(body->Get<engine::Animator>()->GetBone(engine::HumanBone::Neck));
    }
}

TEST_F(SampleContent, AMotionRaisesTheRightHandOnHerRightAndLeavesHerFeetOnTheFloor) {
    const auto body = Place("Chara/Parts/Body", "body101");
    const auto animator = body->Get<engine::Animator>();
    animator->SetClip("cheer",
                      OpenFile(FileOf("Chara/Motion/m_pose_3.anim"))->Load<engine::AnimationClip>("@m_pose_3"));
    // Taken before the motion plays, as the height that the foot must keep.
    const float ankle = body->FindDeep("LeftFoot")->Position().y;
    animator->Play("cheer");
    // Moves no time on, so the positions below belong to the start of the clip.
    animator->Advance(0);

    const Vec3 hand = body->FindDeep("RightHand")->Position();
    EXPECT_GT(hand.x, 0);
    EXPECT_GT(hand.y, body->FindDeep("Head")->Position().y);
    EXPECT_NEAR(body->FindDeep("LeftFoot")->Position().y, ankle, 0.005f);
}

}  // namespace
