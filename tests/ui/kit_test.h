/*
 * Gives popup and block tests a logged-in veteran on an empty scene that has dialog roots and one
 * screen node, with shortcuts to player data and to named nodes. SetUp must have run first,
 * because Build attaches to the screen it creates.
 */
#pragma once

#include "data/chara_util.h"
#include "data/costume_util.h"
#include "data/game_data.h"
#include "engine/ui/ui.h"
#include "sandbox/server/player.h"
#include "tests/support/game_test.h"
#include "ui/popups/base_dialog.h"

/// A veteran's session on an empty scene.
class KitTest : public GameTest {
protected:
    void SetUp() override {
        constexpr int kEmptyScene = 900;
        Play("include include/veteran.steps");
        // Takes the sandbox server's description of the player as the client's data, so both start
        // from the same figures.
        driver.EditPlayer([](sandbox::Player& player) { GameData::userData = player.Describe(); });
        engine::Scene::Register(kEmptyScene, "System/DialogRoots");
        const auto load = engine::Scene::Load(kEmptyScene);
        ASSERT_TRUE(driver.WaitUntil([&] { return load->IsDone(); }));
        // The handle is still empty here, so this Build has no parent; later ones go under its
        // result.
        screen = Build("<Screen><Backdrop/></Screen>");
    }

    Handle<Node> Build(const std::string& xml) {
        return engine::Template::Parse("<Layout>" + xml + "</Layout>", "test.xml")->Instantiate(screen);
    }

    // The shared entry itself: edits are seen by whatever else reads the list. Use CopyOf for a
    // record that can change alone.
    static Ref<OrsolResponse::UserCostume> Owned(int index) { return GameData::userCostumeList[index]; }
    static Ref<OrsolResponse::UserCostume> Rarest() {
        return GameData::userCostumeList.Find([](const auto& costume) { return costume->rarity == 5; });
    }
    static Ref<OrsolResponse::UserCostume> CopyOf(const Ref<OrsolResponse::UserCostume>& costume) {
        return MakeRef<OrsolResponse::UserCostume>(*costume);
    }

    static bool IsShown(const Component& owner, std::string_view name) {
        return owner.GetNode().FindDeep(name)->IsActiveInHierarchy();
    }
    static Handle<Image> ImageOf(const Component& owner, std::string_view name) {
        return owner.GetNode().FindDeep(name)->Get<Image>();
    }
    static int PopupCount() { return Orsol::UI::BaseDialog::GetDialogRoot()->ChildCount(); }

    void WaitUntilNoPopup() {
        ASSERT_TRUE(driver.WaitUntil([] { return PopupCount() == 0; }));
    }
    /// Lets popups open and pictures arrive.
    void Settle() { driver.Frames(40); }

    Handle<Node> screen;
};
