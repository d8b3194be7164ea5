// The server's content changes under its players: what they wear is withdrawn, or there is something new.

#include "kp/asset_pack_manager.h"
#include "stage/controller/accessory_controller.h"
#include "stage/controller/chara_controller.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/dvn.h"
#include "tests/support/game_test.h"

namespace {

using orsol::controller::CharaController;

class Withdrawn : public GameTest {
protected:
    /// The server no longer has any pack whose path contains one of these.
    void Withdraw(std::vector<std::string> packs) {
        // The list is captured by value, because the saboteur is asked about paths long after this
        // call has returned. With an empty list none_of is true for each path, so Withdraw({})
        // brings everything back.
        driver.SetSaboteur([packs](const std::string& path) -> std::optional<sandbox::Fault> {
            const auto isMeant = [&](const auto& pack) { return engine::Contains(path, pack); };
            if (std::ranges::none_of(packs, isMeant)) return std::nullopt;
            return sandbox::Fault{sandbox::Fault::Kind::Missing};
        });
    }

    /// On a device that holds no packs yet, with the partner in an outfit that has an accessory.
    void ArriveHome(int partner, int outfit) {
        // The order matters: the device is emptied so that packs have to be downloaded, and the
        // player is edited at the title, before the login fetches the player's data.
        Play("new-device\naccount veteran\nwait-scene TITLE");
        driver.EditPlayer([&](sandbox::Player& player) {
            player.partner = partner;
            sandbox::ById(player.members, partner)->outfit = outfit;
        });
        Play("include include/login.steps");
    }

    // Home is left and entered again, since the partner is dressed when the scene loads. The wait
    // for the talk frame lets that finish before a test looks at the partner.
    void ComeHomeOnceAllIsThere() {
        Withdraw({});
        Play("tap AreaQuest\nwait-scene QUESTSELECT\ntap AreaHome\nwait-scene HOME\nwait-text talks0/Frame");
    }

    // Looked up anew at each call, because the partner from before a change of scene may no longer
    // exist. It needs a loaded scene with a partner, as the result is dereferenced unchecked.
    static CharaController& Partner() { return *dvn::Stage().GetComponent<CharaController>(1, dvn::Type::Chara); }
};

TEST_F(Withdrawn, WhatThePartnerWearsKeepsNobodyFromHome) {
    struct Case {
        std::vector<std::string> packs;
        int partner, outfit;
        const char *hair, *shot;
    };
    // Each row withdraws different packs and names the hair expected meanwhile. Without its
    // costume pack partner 2 appears with @hair1, but with just the face missing it keeps @hair2.
    const Case cases[]{{{"body103", "accessory_circlet", "m_standup_idle_1"}, 1, 103, "@hair1", "without_body"},
                       {{"costume_202_2"}, 2, 202, "@hair1", "without_costume"},
                       {{"face2"}, 2, 202, "@hair2", "without_face"}};
    for (const auto& [packs, partner, outfit, hair, shot] : cases) {
        SCOPED_TRACE(shot);
        Withdraw(packs);
        ArriveHome(partner, outfit);
        Play(Format("frames 30\nshot {0}", shot));
        // The body falls back to 510 in each case, even where only the face is missing.
        EXPECT_EQ(Partner().GetPart(CharaController::PARTS::Body)->Name(), "@body510");
        EXPECT_EQ(Partner().GetPart(CharaController::PARTS::Hair)->Name(), hair);
        ComeHomeOnceAllIsThere();
        EXPECT_EQ(Partner().GetPart(CharaController::PARTS::Body)->Name(), Format("@body{0}", outfit));
        EXPECT_EQ(Partner().GetPart(CharaController::PARTS::Hair)->Name(), Format("@hair{0}", partner));
    }
}

TEST_F(Withdrawn, AnAccessoryComesBackAsWell) {
    Withdraw({"accessory_circlet"});
    ArriveHome(1, 103);
    // The accessory keeps its place in the list while its pack is missing and is merely inactive.
    // The count of 1 after coming home shows that it was not added a second time.
    ASSERT_EQ(Partner().AccessoryList().size(), 1);
    EXPECT_FALSE(Partner().AccessoryList()[0]->IsActive);
    ComeHomeOnceAllIsThere();
    ASSERT_EQ(Partner().AccessoryList().size(), 1);
    EXPECT_TRUE(Partner().AccessoryList()[0]->IsActive);
}

TEST_F(Withdrawn, EachLoginTakesTheNewestCommonScripts) {
    const auto login = [this] {
        Play("goto TITLE\ninclude include/login.steps");
        return dvn::Stage().CommonData().GetAsset();
    };
    const auto downloads = [this] {
        return std::ranges::count_if(driver.History(), [](const auto& path) { return path.ends_with("webcommon"); });
    };
    Play("include include/veteran.steps");
    const auto first = dvn::Stage().CommonData().GetAsset();
    // The same asset and a single download over two logins show that an unchanged pack is not
    // fetched again.
    EXPECT_EQ(login(), first) << "nothing has changed";
    EXPECT_EQ(downloads(), 1);

    // Changing the version noted for the loaded pack makes it look outdated. The next login must
    // bring a new asset, and the one after that must keep it.
    Kp::AssetPackManager::Instance()->GetResult(dvn::AdvInfo::COMMON_SCRIPT_PATH)->Version = 1;
    const auto newest = login();
    EXPECT_NE(newest, first);
    EXPECT_EQ(login(), newest);
}

}  // namespace
