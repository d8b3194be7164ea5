#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/screen_arguments.h"
#include "engine/assets/picture.h"
#include "kp/text_utility.h"
#include "net/network_const.h"
#include "net/social_endpoints.h"
#include "screens/room/hub/diorama_create_top.h"
#include "screens/room/share_window.h"
#include "screens/room/user_info_window.h"
#include "screens/room/visit_dialogs.h"
#include "tests/screens/room/editor_test.h"
#include "ui/popups/confirm_dialog.h"

namespace {

using NetworkConst::API;
using Orsol::UI::ButtonType;
using R = OrsolResponse;

class RoomHub : public RoomEditorTest {
protected:
    void Amend(API api, std::function<void(R&)> amend) { driver.Server().TheGame().AmendNext(api, std::move(amend)); }
    static PostedRoom Sample(std::string texture = "sample1.jpeg") {
        return MakeRef<R::DioramaRoomMetadata>(
            R::DioramaRoomMetadata{.id = 1, .texture = std::move(texture), .name = "<b>部屋", .userName = "</color>A"});
    }
    static Ref<R::DioramaProfile> OneOpenSlot() {
        const auto profile = MakeRef<R::DioramaProfile>();
        *profile->rooms.AddNew() = {.no = 1, .opened = 1};
        return profile;
    }
};

TEST_F(RoomHub, APictureNameThatLeavesItsFolderIsAFailedDownload) {
    // Where the local copy of "thumbnails/../outside.jpeg" would be read from.
    engine::WriteFile(engine::Folders::Data() / "thumbnails/other.jpeg", "kept");
    engine::WriteFile(engine::Folders::Data() / "outside.jpeg", "private");
    for (const std::string& name :
         {std::string("../outside.jpeg"), std::string("/outside.jpeg"), std::string("a\\b"), std::string("a\0b", 3)}) {
        ConfirmDioramaRoomVistDialog::CreateDialog(Sample(name))->Show();
        Play("wait-text \"訪問エラー\"\ntap \"OK\"\nwait-no-text \"訪問する\"");
    }
}

TEST_F(RoomHub, APictureThatIsBrokenOrFarTooLargeLeavesItsSlotEmptyButNotItsRoom) {
    const Bytes sound = engine::EncodeJpeg({64, 64});
    const std::tuple<std::string, Bytes, bool> cases[] = {{"sound.jpeg", sound, true},
                                                          {"furnished.jpeg", sound + Bytes(300 << 10, ' '), true},
                                                          {"large.jpeg", engine::EncodeJpeg({1500, 1500}), false},
                                                          {"long.jpeg", sound + Bytes(3 << 20, ' '), false},
                                                          {"cut.jpeg", sound.substr(0, sound.size() - 20), false}};
    for (const auto& [name, file, shown] : cases) {
        engine::WriteFile(engine::Folders::Data() / "thumbnails" / name, file);
        const auto popup = ConfirmDioramaRoomVistDialog::CreateDialog(Sample(name));
        const auto image = popup->GetNode().FindDeep("thumbnail")->Get<Image>();
        EXPECT_FALSE(image->sprite) << "it is decoded while frames pass, not in this one";
        ASSERT_TRUE(driver.WaitUntil([&] { return popup->GetButton(ButtonType::OK)->Interactable(); }));
        EXPECT_EQ(static_cast<bool>(image->sprite), shown) << name;
    }
}

TEST_F(RoomHub, TheFirstOfNineteenPostsIsOnTheSecondPage) {
    const Bytes room = drive::RoomOf({}).Write();
    for (int i = 0; i < 19; ++i) {
        if (i % 3 == 0) Play("pass-time 86400");
        bool posted = false;
        NetworkAPI::SaveDiorama(Format("作品{0}", i), room, 0, 0, 0,
                                {engine::Owner::Forever(), [&](const ResponseData& reply) { posted = reply.IsOk(); }});
        ASSERT_TRUE(driver.WaitUntil([&] { return posted; }));
    }
    Play("goto DIORAMAPOST\nwait-text \"作品1\"\nexpect-no-text \"作品0\"\ntap nextButton\nwait-text \"作品0\"");
    Play("expect-no-text plates1\nframes 10\nshot second_page_of_posts");
}

TEST_F(RoomHub, TheProfileOfAnOwnerWhoIsGoneIsReportedMissing) {
    Open(drive::RoomOf({}), Diorama::ViewerMode::View);
    Amend(API::SearchDioramaUser, [](R& reply) { reply.dioramaUser = nullptr; });
    Play("tap profileObject\nwait-text \"指定のユーザが見つかりませんでした\"");
}

TEST_F(RoomHub, APostedRoomsButtonsWaitForItsFileAndItsWordsArePlain) {
    const auto popup = ConfirmDioramaRestorationDialog::CreateDialog(Sample(), OneOpenSlot());
    EXPECT_FALSE(popup->GetButton(ButtonType::OK)->Interactable() ||
                 popup->GetButton(ButtonType::Other)->Interactable());
    EXPECT_EQ(popup->titleText->PlainText(), "<b>部屋");
    const auto visit = ConfirmDioramaRoomVistDialog::CreateDialog(Sample());
    EXPECT_EQ(TextOf(*visit, "messageText"), "</color>Aさんの作品を訪問しますか？");
}

TEST_F(RoomHub, ARestoreThatCannotBeWrittenIsNoSuccess) {
    RefuseWritesOf(*Record::LoadSlot(1));
    ConfirmDioramaRestorationDialog::CreateDialog(Sample(), OneOpenSlot())->Show();
    Play("tap \"復旧する\"\nwait-text \"保存エラー\"");
}

TEST_F(RoomHub, ABackupIsTestedAndComparedBeforeItIsOffered) {
    const Bytes room = drive::RoomOf({}).Write();
    Diorama::MainData header;
    header.Slot = 2;
    ASSERT_TRUE(Record::WriteBackup(header, room));
    Play("pass-time 60");
    ASSERT_TRUE(Record::LoadSlot(2)->Store("書斎", room));
    DioramaTopArgments::contentsType = DioramaTopArgments::ContentsType::CreateTop;
    Play(R"(goto DIORAMATOP
            wait-text "より新しい作品があります"
            frames 10
            shot outdated_backup
            tap "いいえ"
            wait-no-text "復旧確認"
            frames 2)");
    EXPECT_EQ(Backup(), "");

    ASSERT_TRUE(Record::WriteBackup(header, "no room at all"));
    Play(R"(tap BackButton
            tap MakingButton
            wait-text "読み込めませんでした"
            tap "OK"
            wait-no-text "OK"
            frames 2)");
    EXPECT_EQ(Backup(), "");
}

TEST_F(RoomHub, ASlotThatCannotBeReadIsNoEmptySlot) {
    const auto slot = Record::LoadSlot(1);
    ASSERT_TRUE(slot->Store("書斎", drive::RoomOf({}).Write()));
    slot->Init();
    Play("expect-error \"cannot be read\"\ndamage " + slot->dataName);
    DioramaTopArgments::contentsType = DioramaTopArgments::ContentsType::CreateTop;
    Play(R"(goto DIORAMATOP
            wait-text "保存枠1の作品を読み込めませんでした。"
            tap "OK"
            frames 10
            shot damaged_slot)");
    ConfirmDioramaRestorationDialog::CreateDialog(Sample(), OneOpenSlot())->Show();
    Play(R"(tap "復旧する"
            wait-text "空き枠がありません"
            tap "OK"
            tap Slot1
            tap "編集する"
            wait-text "作品のデータを読み込めませんでした。"
            tap "OK"
            tap "削除する"
            tap ConfirmDioramaDeleteDialog/DialogPositiveButton
            tap "OK"
            expect-text Slot1/rootObjects0)");
}

TEST_F(RoomHub, ASlotThatAnotherWindowHasFilledIsNoEmptySlot) {
    DioramaTopArgments::contentsType = DioramaTopArgments::ContentsType::CreateTop;
    Play("goto DIORAMATOP\nwait-text Slot1\nframes 10");
    ASSERT_TRUE(Record::LoadSlot(1)->Store("書斎", drive::RoomOf({}).Write()));
    Play("tap Slot1\nwait-text \"編集確認\"");
}

TEST_F(RoomHub, ReportsWaitForTheHubTabAndAMissingRankingIsEmpty) {
    Amend(API::GetDioramaTop, [](R& reply) {
        reply.dioramaTop->iineDialog = MakeRef<R::ValueChangeDialogData>(R::ValueChangeDialogData{3, 5});
        reply.dioramaRanking = nullptr;
    });
    DioramaTopArgments::contentsType = DioramaTopArgments::ContentsType::CreateTop;
    Play(
        "goto DIORAMATOP\nwait-text Slot1\nframes 20\nexpect-no-text \"イイネ獲得\"\ntap BackButton\nwait-text "
        "\"イイネ獲得\"");
    EXPECT_THAT(Find<Orsol::UI::ConfirmDialog>()->messageText->text, testing::HasSubstr("<color=lime>2回"));
    Play(
        "tap \"OK\"\ntap \"切替\"\nwait-text \"投稿された作品はありません\"\ntap TwitterSearchButton\nexpect-url "
        "\"?src=hash\"");
}

TEST_F(RoomHub, TheShareTextMayFitExactly) {
    const std::string whole = "あm\n#ラブコメ #ホラー\n" + NetworkConst::GetHomePage();
    std::string sent;
    const auto popup = DioramaShareWindow::VoteCreateDialog("題", "m", 1);
    popup->onClickOkButton = {engine::Owner::Forever(), [&](std::string text) { sent = text; }};
    popup->Show();
    GameData::MaxTweetTextLength = Kp::StringUtility::GetByteCount(whole) - 1;
    Play(
        "tap \"ホラー\"\ntap \"ラブコメ\"\ntap inputField\ntype \"あ\"\nwait-text \"半角1文字オーバー\"\nshot "
        "share_vote");
    Play("tap DioramaShareWindow/DialogPositiveButton\ntap \"OK\"");
    EXPECT_EQ(sent, "");
    ++GameData::MaxTweetTextLength;
    Play("tap DioramaShareWindow/DialogPositiveButton");
    EXPECT_EQ(sent, whole);
}

TEST_F(RoomHub, AProfileShowsThirtyRoomsAndOnesOwnHasNoFollowButton) {
    const auto user = MakeRef<R::DioramaUser>(R::DioramaUser{.iconId = 1010, .rarity = 1});
    for (int i = 0; i < 31; ++i) user->iinetList.push_back(Sample());
    DioramaUserInfoWindow::CreateWindow("100000001", user, true)->Show();
    Play("wait-text \"イイネ数順\"\nexpect-no-text followButton\nexpect-no-text unfollowButton");
    EXPECT_EQ(engine::Scene::FindComponents<DioramaRankingPanel>().size(), 30);
    Play("tap switchButton\nwait-text emptyNotice");
}

TEST_F(RoomHub, OfTwoSetsWithOneNameTheOneThatWasTappedIsSold) {
    const auto shareName = [](R& reply) {
        for (const auto& bundle : reply.dioramaShop->bundle) bundle->name = "セット";
    };
    Amend(API::GetdioramaShop, shareName);
    Play("goto DIORAMASHOP\ntap plates1/banner\ntap plates0/button");
    Amend(API::GetdioramaShop, shareName);
    Play("tap DialogPositiveButton\nwait-text plates0/goPurchasedText\nexpect-text \"雪夜の山小屋\"");
    EXPECT_TRUE(GameData::userDioramaStareNo.contains(10004));
}

TEST_F(RoomHub, APurchaseStandsWhenTheShopCannotBeFetchedAgain) {
    Amend(API::GetdioramaShop, [](R& reply) { reply.dioramaShop->bundle = kEmptyList; });
    Play(R"(goto DIORAMASHOP
            wait-text "[敬礼] ロザリア"
            fail /getDioramaShop code 430
            tap plates0/button
            tap DialogPositiveButton
            tap "OK"
            wait-text plates0/goPurchasedText)");
    EXPECT_EQ(TextOf("medalCountText"), "550");
    EXPECT_TRUE(GameData::userDioramaStareNo.contains(1109));
}

TEST_F(RoomHub, ThePostCompletePopupNamesTheRoom) {
    const auto slot = engine::Instantiate<Diorama::DioramaSlotPanel>(Diorama::DioramaSlotPanel::kTemplate, nullptr);
    DioramaPostCompleteDialog::CreateDialog(slot, 3, 2, 77)->Show();
    Play("wait-text \"作品ID：77\"\nexpect-text \"3 → 2\"\nshot post_complete");
}

}  // namespace
