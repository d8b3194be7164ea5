/*
 * Builds costume blocks, icons and popups from a veteran's data and takes a picture of each state.
 * The tests change records in GameData, create a block or popup from them, and hand over to Shot
 * or ShotPopup, which let things settle before the picture. ShotPopup accepts exactly one popup
 * and removes it afterwards, so a popup must be shot before the next is made. Beyond the pictures
 * and that count, only the icon test has checks of its own, on where taps end up.
 */
#include "tests/ui/kit_test.h"
#include "ui/costume/costume_list.h"
#include "ui/costume/costume_panels.h"
#include "ui/costume/costume_sort_window.h"
#include "ui/costume/costume_specs_window.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/popup_flows.h"
#include "ui/flows/shop_util.h"
#include "ui/flows/unfinished_battles.h"
#include "ui/popups/chara_select_window.h"
#include "ui/popups/gacha_gift_window.h"
#include "ui/popups/member_windows.h"

using namespace Orsol::UI;
using R = OrsolResponse;

namespace {

// A concrete team row that counts clicks instead of acting on them, so a test can tell which part
// of the row took a tap.
class SampleTeamRow : public CostumeOverallPanelTypeS {
public:
    int panelClicks = 0, statusClicks = 0;

    // May be called again with another costume. Setup then runs a second time, and neither the
    // icon nor the click handling may pile up.
    void Fill(const R::UserCostume& main) {
        Initialize();
        costumeIcon->SetActive(true);
        overallStatusButton->interactable = true;
        SetCostumeIcon(main.costumeId, main.rarity, main.elementId, main.optionRarity, main.level);
        SetParameter(main.hp, main.atk, main.spd);
        SetSkill(main.skills, main.limitbreakCount);
    }

private:
    void OnPanelClicked() override { ++panelClicks; }
    void OnOerallStatusButtonClick() override { ++statusClicks; }
};
// Registers the class so that markup can create it by its tag name.
ENGINE_COMPONENT(SampleTeamRow);

/// Opens everything with a veteran's data. Each `shot` fails on clipped text; set ORSOL_SHOTS to see the pictures.
class KitGallery : public KitTest {
protected:
    void Shot(const std::string& name) {
        Settle();
        Play("shot kit_" + name);
    }
    /// Shoots the popup that has just been made, and removes it.
    void ShotPopup(const std::string& name, const std::string& steps = "") {
        const auto root = BaseDialog::GetDialogRoot();
        // A fatal check here leaves only this helper, not the calling test, so the shots after it
        // still run.
        ASSERT_EQ(PopupCount(), 1) << name;
        // Some callers only create their window while others have already shown it; calling Show
        // for both lets them share this path.
        root->Child(0).Get<BaseDialog>()->Show();
        Play(steps);
        Shot(name);
        root->DestroyChildren();
        // The next call expects a single popup, so the root has to be empty before this returns.
        WaitUntilNoPopup();
    }
};

TEST_F(KitGallery, Blocks) {
    using Flag = CostumeListContents::ShowMarkFlag;
    const auto grid = Build(R"(<CostumeGrid pos="180 0" removeSlot="true"/>)")->Get<CostumeListContents>();
    const auto info = Build(R"(<CostumeInfo pos="-314 0"/>)")->Get<CostumeInfoPanel2>();
    // Taken before any data arrives, to picture both blocks empty.
    Shot("blocks_empty");
    // Rarest returns the entry in the shared list, so these edits reach both the grid and the info
    // panel.
    Rarest()->lockFlag = Rarest()->extendCount = 1;
    Rarest()->limitbreakCount = 2;
    grid->SetCountPerPage(23);
    grid->ShowMarkFlags = Flag::InDeck | Flag::Supporter;
    grid->SelectCostumePossessionId = Rarest()->possessionId;
    grid->Init(GameData::userCostumeList, {});
    info->SetData(Rarest());
    Shot("blocks");
}

TEST_F(KitGallery, Icons) {
    const auto shelf = Build(R"(<Panel size="1100 610"><GridLayout name="Shelf" anchor="fill" inset="20" spacing="12 12"
        cellSize="120 120"/></Panel>)")
                           ->Find("Shelf");
    std::vector<Handle<CostumeIconA>> icons;
    for (int i = 0; i < 16; ++i) {
        icons.push_back(CostumeIconA::GetCostumeIcon(CharaUtil::GetUserChara(Owned(i)->charaId), Owned(i), shelf));
        // The second eight cycle through the parameter kinds: 8 gives 3, 11 gives 6, 12 starts
        // again at 1 and 15 gives 4, so each value from 1 to 6 appears.
        if (i >= 8) icons.back()->ShowParam(static_cast<BaseCostumeIcon::ShowParamType>(i % 6 + 1));
    }
    // One mark or state per icon, so each can be judged by itself.
    icons[7]->ShowNewMark(true);
    icons[8]->ShowLimitbreakMark(true);
    icons[9]->ShowSameAsBaseMark(true);
    icons[10]->ShowInDeckMark(true);
    icons[11]->ShowSupporterMark(true);
    icons[15]->ShowRareMedal(true);
    icons[12]->UpdateLockInfo(1);
    icons[13]->GrayColor();
    icons[14]->SetSelectedMark(true);
    // Eight more icons follow the sixteen. The shelf's inner width of 1060 fits eight cells of 120
    // with gaps of 12, so the 24 icons make three rows, 384 high, and leave the lower part of the
    // panel for the item info and the team row.
    CostumeIconALite::GetCostumeIcon(Rarest()->costumeId, 5, Rarest()->elementId, shelf);
    ModelCostumeIcon::GetCostumeIcon(101, nullptr, 101, shelf)->ShowWearingMark(true);
    CharaIcon::Create(shelf)->SetData(2, false, true);
    const auto item = ItemIcon::Create(shelf);
    item->SetData(710, 710, 1234);
    item->ShowCountText(true);
    item->ShowFavoriteMark(true);
    for (const int rank : {1, 2, 3, 250}) RankIcon::CreateFromTemplate(shelf)->SetData(rank);

    Build(R"(<ItemInfo pos="-320 -196"/>)")
        ->Get<ItemInfoPanel>()
        ->SetData(300, "強化の書", "戦衣に経験値を与える書物です。");
    const auto row = Build(R"(<SampleTeamRow pos="210 -196" size="584 108"><Add.Image sprite="card"/><TeamSummary/>
        </SampleTeamRow>)")
                         ->Get<SampleTeamRow>();
    row->Fill(*Owned(0));
    // Fills the same row again. The counts below would be wrong if this left a second icon or
    // registered the clicks twice.
    row->Fill(*Rarest());
    Shot("icons");

    // Neither the text nor the icon keeps the tap for itself, so both count for the panel; only
    // the status button has its own handler.
    Play("tap SampleTeamRow/hpText\ntap SampleTeamRow/CostumeIconA\ntap \"総ステータス\"");
    EXPECT_EQ(row->panelClicks, 2);
    EXPECT_EQ(row->statusClicks, 1);
    EXPECT_EQ(row->GetNode().GetAllInChildren<CostumeIconA>().size(), 1u);
}

TEST_F(KitGallery, CostumePopups) {
    const auto costume = Rarest();
    const auto chara = CharaUtil::GetUserChara(costume->charaId);
    // The edits stay on the shared record, so every popup below that shows this costume shows them
    // too. The experience is set to leave exactly 900 to the next level.
    costume->level = 25;
    costume->nextLevelExp = costume->exp + 900;
    costume->skills.back()->learningLevel = 2;
    CostumeSpecsWindow::CreateSinglePowerupStatusWindow(costume);
    ShotPopup("details");
    CostumeSpecsWindow::CreateSingleMaxStatusWindow(chara, Owned(0));
    ShotPopup("details_sample");
    CostumeSpecsWindow::CreateOverallStatusWindow({costume->possessionId, Owned(3)->possessionId});
    ShotPopup("details_group");
    CostumeSpecsWindow::CreateFriendOverallStatusWindow(MakeRef<R::Friend>(R::Friend{.userId = "7",
                                                                                     .invitationId = "123456789",
                                                                                     .name = "あおいのたびびと",
                                                                                     .rank = 128,
                                                                                     .lastPlayTime = "12時間前",
                                                                                     .userCostume = costume,
                                                                                     .userChara = chara}));
    ShotPopup("details_applicant");

    CostumeSortWindow::CreatePowerupWindow({}, nullptr);
    ShotPopup("sort");
    CostumeSortWindow::CreateWindow({}, nullptr)->ShowOptionCounts(GameData::userCostumeList);
    // The steps run once the window is shown, so the options tab is open when the picture is
    // taken.
    ShotPopup("sort_options", "tap \"オプション\"");
    CostumeLimitbreakSortWindow::CreateWindow({}, nullptr);
    ShotPopup("sort_limitbreak");
    CostumePowerupMaterialsSortWindow::CreateWindow({}, nullptr);
    ShotPopup("sort_materials");

    NewCostumeWindow::CreateWindow()->SetData(chara, costume);
    ShotPopup("new_costume");
    CostumeUtil::ShowSelectWindow(costume->possessionId);
    ShotPopup("material_kind");
    // The alert appears only when more costumes are owned than this limit, so the veteran needs at
    // least eleven. The limit stays lowered afterwards.
    GameData::maxCostumeCount = 10;
    CostumeUtil::CheckAndShowCostumeOverAlertDialog();
    ShotPopup("box_over");
}

TEST_F(KitGallery, MemberAndRewardPopups) {
    // Makes one member unowned, so the picker has that look to show as well.
    GameData::userCharaList[4]->possessionFlag = 0;
    CharaSelectWindow::CreateWindow(GameData::userCharaList, "投票メンバー選択", "投票するメンバーを選択してください",
                                    "", true);
    ShotPopup("pick", "tap CharaIcon @2");
    MemberSelectWindow::CreateWindow();
    ShotPopup("pick_member");
    const auto& table = GameData::charaLevelTable;
    // The table holds totals: level 3 runs from table[2] to table[3]. This goes from the start of
    // level 3 to 30 points into level 4, and 50 is the highest level.
    CharaGetExpWindow::CreateWindow(1, 3, table[2], table[3], 4, table[3] + 30, table[4], 50, true);
    ShotPopup("exp", "wait-text \"あと\"");
    CharaLevelupBonusTextWindow::CreateWindow({"ジェムを5個獲得しました", "メンバーストーリー第2話が解放されました"});
    ShotPopup("level_bonus");
    GetNewMemberWindow::CreateWindow(3, GameData::userCharaList[2]->name);
    ShotPopup("new_member");

    const auto gifts = GachaGiftWindow::CreateWindow();
    gifts->SetTitle("報酬獲得");
    gifts->SetMessage("以下の報酬を受け取りました");
    // The last number is gold and the one before it friend medals.
    gifts->SetData({Rarest()}, {MakeRef<R::LotGiftItem>(R::LotGiftItem{300, 3, "強化の書", 300})}, nullptr, 5, 0, 1000);
    ShotPopup("gifts");
}

TEST_F(KitGallery, ShopAndQuestPopups) {
    ShopUtil::ShowApRecoverySelectDialog();
    ShotPopup("recover_select");
    ShopUtil::ShowBpRecoveryByItemDialog();
    ShotPopup("recover_items");
    ShopUtil::ShowApRecoverySuccessfulDialog(12, 112, nullptr);
    ShotPopup("recovered");
    ShopUtil::ShowConfirmAddDeckDialog(5, 30, nullptr);
    ShotPopup("add_deck");
    // Owned equals the maximum here, which gives the form of the box without a purchase.
    ShopUtil::ShowConfirmAddDeckDialog(30, 30, nullptr);
    ShotPopup("add_deck_max");
    // Free and paid gems are counted together, so both must be zero to reach the shortage picture.
    GameData::userData->freeGem = GameData::userData->paidGem = 0;
    ShopUtil::ShowConfirmApRecoveryByGemDialog();
    ShotPopup("recover_no_gems");

    const auto run = MakeRef<R::UnfinishedBattle>();
    run->questName = "第1章 旅立ちの草原";
    run->stageName = "風の丘";
    run->dropItems = {3, 1, 2, 0, 12400};
    QuestUtil::ShowBattleResumptionAlertDialog(run, nullptr, true);
    ShotPopup("resume");
    QuestUtil::ShowBattleResumptionAlertDialog(run, nullptr);
    // Tapping the retire button moves on to the confirmation, so that is what gets shot; the last
    // drop number, 12400, must appear there with a separator.
    ShotPopup("retire", "tap \"リタイアする\"\nwait-text \"12,400\"");
}

}  // namespace
