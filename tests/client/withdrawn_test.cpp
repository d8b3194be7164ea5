// The server's content changes under its players: what they wear is withdrawn, or there is something new.

#include "kp/asset_pack_manager.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/dvn.h"
#include "tests/support/game_test.h"

namespace {

using Withdrawn = GameTest;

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
    EXPECT_EQ(login(), first) << "nothing has changed";
    EXPECT_EQ(downloads(), 1);

    Kp::AssetPackManager::Instance()->GetResult(dvn::AdvInfo::COMMON_SCRIPT_PATH)->Version = 1;
    const auto newest = login();
    EXPECT_NE(newest, first);
    EXPECT_EQ(login(), newest);
}

}  // namespace
