/*
 * Builds the windows between a stage and its battle: team choice, final confirmation and the
 * stage's play conditions. The first two share `SortieWindow` for the stage header and the OK
 * button, and show a row of panels whose position is the group number. A panel shows either one
 * group of a deck or a supporter. Both ways start from `Initialize`, which blanks it, so a missing
 * costume leaves an empty panel and not the previous one.
 */
#include "screens/quest/sortie_windows.h"

#include "app/asset_pack_resources.h"
#include "data/deck_util.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/quest_widgets.h"
#include "ui/costume/costume_specs_window.h"
#include "ui/costume/deck_selector.h"

using Orsol::UI::ButtonArgment;

namespace {

// Rich text for a count, green when it suffices and red when it does not.
std::string Signalled(int count, bool enough) {
    return Format("<color={0}>{1}</color>", enough ? "lime" : "red", count);
}

}  // namespace

ENGINE_COMPONENT(BattleTeamSelectPanel);
ENGINE_COMPONENT(BattleTeamSelectWindow);
ENGINE_COMPONENT(ConfirmSortieDialog);
ENGINE_COMPONENT(StageInfoWindow);

void SupporterSummary::Initialize() {
    CostumeOverallPanelTypeS::Initialize();
    costumeIcon->SetActive(false);
    hpText->text = atkText->text = spdText->text = "";
    SetSkill(nullptr, 0);
    // Stays off until `ShowCostume` has something to show, so an empty panel cannot open the
    // status window.
    overallStatusButton->interactable = false;
}

// Returns false, with the panel left blank, when the offer is null or lacks its character or
// costume. The owner and the offer are stored either way, as the status button needs them later.
bool SupporterSummary::ShowSupporter(Ref<OrsolResponse::SupportUser> owner, Ref<OrsolResponse::SupportCostume> offer) {
    Initialize();
    user = owner;
    costume = offer;
    if (!offer || !offer->userChara || !offer->userCostume) return false;
    const auto& main = *offer->userCostume;
    ShowCostume(main, main.hp, main.atk, main.spd);
    return true;
}

// The three values come separately because a deck's panel passes totals that include the options,
// while a supporter's passes the costume's own.
void SupporterSummary::ShowCostume(const OrsolResponse::UserCostume& main, int hp, int atk, int spd) {
    costumeIcon->SetActive(true);
    SetCostumeIcon(main.costumeId, main.rarity, main.elementId, main.optionRarity, main.level);
    SetParameter(hp, atk, spd);
    SetSkill(main.skills, main.limitbreakCount);
    overallStatusButton->interactable = true;
}

void SupporterSummary::OnOerallStatusButtonClick() {
    CostumeSpecsWindow::CreateHelperOverallStatusWindow(user, costume)->Show();
}

void BattleTeamSelectPanel::Bind(Fields& f) {
    SupporterSummary::Bind(f);
    f("goMainOpened", goMainOpened_);
    f("goMainLocked", goMainLocked_);
    f("mainUnlockRankText", mainUnlockRankText_);
    f.Optional("goSupporterMark", goSupporterMark_);
}

void BattleTeamSelectPanel::SetData(int deckId, int groupId) {
    Initialize();
    const int requiredRank = DeckUtil::GroupUnlockRank(groupId);
    // Reaching the required rank is enough: with 20 required, rank 19 is locked and rank 20 is
    // open. A locked group still has its costume filled in below.
    const bool locked = GameData::userData->rank < requiredRank;
    goMainOpened_->SetActive(!locked);
    goMainLocked_->SetActive(locked);
    mainUnlockRankText_->text = Format("ランク{0}", requiredRank);
    ShowIfBound(goSupporterMark_, false);

    deckCostumeIds_ = QuestRules::GroupOf(deckId, groupId);
    // The main costume is the first id of its group. `front` needs at least one entry, so
    // `GroupOf` must not return an empty list.
    const int mainId = deckCostumeIds_.front();
    const auto main = CostumeUtil::GetUserCostume(mainId);
    // Without a main costume the panel stays as `Initialize` left it, with the status button off.
    if (!main) return;
    const auto options = CostumeUtil::GetOptions(deckCostumeIds_);
    ShowCostume(*main, CostumeUtil::GetOverallHp(mainId, options), CostumeUtil::GetOverallAtk(mainId, options),
                CostumeUtil::GetOverallSpd(mainId, options));
}

void BattleTeamSelectPanel::SetData(const OrsolResponse::Supporter& supporter) {
    // An empty list marks the panel as a supporter's. `OnOerallStatusButtonClick` goes by it, so
    // ids left from a deck would open the wrong window.
    deckCostumeIds_.clear();
    const bool shown = ShowSupporter(supporter.user, supporter.costume);
    // The mark is for another player's supporter; the player's own goes without it. `shown` is
    // tested first, so an empty offer has none either.
    ShowIfBound(goSupporterMark_, shown && user->userId != GameData::userData->userId);
}

void BattleTeamSelectPanel::OnOerallStatusButtonClick() {
    if (deckCostumeIds_.empty()) return SupporterSummary::OnOerallStatusButtonClick();
    CostumeSpecsWindow::CreateOverallStatusWindow(deckCostumeIds_)->Show();
}

void SortieWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("panels", panels);
    f("stageNameText", stageNameText_);
    f("elementIcon", elementIcon_);
    f("elementIcons", elementIcons_);
    f.Handler("OnOkButtonClicked", this, &SortieWindow::OnOkButtonClicked);
    f.Handler("OnCancelButtonClicked", this, &SortieWindow::Cancel);
}

void SortieWindow::CreateFor(const std::string& stageName, int stageElement) {
    Create("");
    stageNameText_->text = stageName;
    // Callers pass the stage's icon number here, so it may lie above the elements, and
    // `ShowStageIcon` then loads a picture in place of a bound sprite.
    ShowStageIcon(elementIcon_, elementIcons_, stageElement);
}

void SortieWindow::OnOkButtonClicked() {
    // A second tap while the window closes is dropped, so it cannot answer twice.
    if (IsClosing()) return;
    PlayOk();
    Answer();
}

void BattleTeamSelectWindow::Bind(Fields& f) {
    SortieWindow::Bind(f);
    f("deckSelector", deckSelector_);
    f("deckNameText", deckNameText_);
    f.Handler("OnDeckmakeButtonClicked", this, &BattleTeamSelectWindow::OnDeckmakeButtonClicked);
}

Handle<BattleTeamSelectWindow> BattleTeamSelectWindow::CreateWindow(const std::string& stageName, int stageElement) {
    const auto popup = LoadTemplate<BattleTeamSelectWindow>("Prefabs/BattleTeamSelectWindow");
    popup->CreateFor(stageName, stageElement);
    const int deckId = DeckUtil::TeamOrFirst(QuestArgments::lastDeckId);
    popup->deckSelector_->OnSelectButtonClicked = {popup.Get(), &BattleTeamSelectWindow::SetDeck};
    popup->deckSelector_->Initialize(deckId, DeckUtil::TeamCount());
    // Called here as well as on selection, so the name and the panels are filled before the window
    // is returned, whether or not the selector reports its initial deck.
    popup->SetDeck(deckId);
    return popup;
}

void BattleTeamSelectWindow::SetDeck(int deckId) {
    deckId_ = deckId;
    deckNameText_->text = DeckUtil::GetUserDeck(deckId)->deckName;
    // A panel's index is its group number, so the order in the layout matters: the second panel
    // shows group 1.
    for (int group = 0; group < std::ssize(panels); ++group) panels[group]->SetData(deckId, group);
}

void BattleTeamSelectWindow::OnDeckmakeButtonClicked() {
    PushWithOk(Kp::SceneID::DECKMAKE2);
    // Remembered as the last deck too, so this window opens on it next time.
    DeckMakeArgments::deckId = QuestArgments::lastDeckId = deckId_;
}

Handle<ConfirmSortieDialog> ConfirmSortieDialog::CreateDialog(int deckId, const OrsolResponse::Supporter& supporter,
                                                              const std::string& stageName, int stageElement) {
    const auto popup = LoadTemplate<ConfirmSortieDialog>("Prefabs/ConfirmSortieDialog");
    popup->CreateFor(stageName, stageElement);
    // The panel at `kSupporterGroup` shows the supporter and the others show the deck. `group`
    // must advance for both kinds to stay in step with the panels.
    for (int group = 0; const auto& panel : popup->panels) {
        if (group == DeckUtil::kSupporterGroup)
            panel->SetData(supporter);
        else
            panel->SetData(deckId, group);
        ++group;
    }
    return popup;
}

void StageInfoWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("missionRuleText", missionRuleText_);
    f("goNoRequireItem", goNoRequireItem_);
    f("goRequireItemPlate", goRequireItemPlate_);
    f("goNotEnoughText", goNotEnoughText_);
    f("itemIcon", itemIcon_);
    f("itemNameText", itemNameText_);
    f("itemRequireCountText", itemRequireCountText_);
    f("itemCountText", itemCountText_);
    f("playCountText", playCountText_);
}

Handle<StageInfoWindow> StageInfoWindow::CreateWindow(const OrsolResponse::PlayConditions& conditions) {
    const auto popup = LoadTemplate<StageInfoWindow>("Prefabs/UI/Window/StageInfoWindow");
    Orsol::UI::ButtonList buttons{ButtonArgment::Cancel()};
    // OK is offered only if the item suffices and plays remain; otherwise the window can just be
    // cancelled. Holding exactly the required count is enough, so 3 of 3 passes.
    if (conditions.itemCount >= conditions.itemRequireCount && !QuestRules::IsPlayedOut(conditions))
        buttons.push_back(ButtonArgment::Ok());
    popup->Init(conditions);
    popup->Create("", buttons);
    return popup;
}

void StageInfoWindow::Init(const OrsolResponse::PlayConditions& conditions) {
    // `rules` refers to the label's own text, so the assignments and the append below change what
    // is shown without writing it back.
    std::string& rules = missionRuleText_->text = "なし";
    if (conditions.hasContinueLimit)
        rules = conditions.maxContinueCount == 0
                    ? "・コンティニュー不可"
                    : Format("・コンティニュー回数：<color=lime>{0}回</color>まで", conditions.maxContinueCount);
    if (conditions.disableHelper != 0) rules += "\n・サポーター使用不可";

    // A stage that requires no item counts as having enough even with none held, since 0 is not
    // less than 0, and the shortage text stays hidden.
    const bool needsItem = conditions.itemRequireCount > 0,
               enough = conditions.itemCount >= conditions.itemRequireCount;
    goRequireItemPlate_->SetActive(needsItem);
    goNoRequireItem_->SetActive(!needsItem);
    goNotEnoughText_->SetActive(!enough);
    if (needsItem) {
        itemNameText_->text = conditions.itemName;
        itemRequireCountText_->text = Format("使用数：{0}", conditions.itemRequireCount);
        itemCountText_->text = "所持数：" + Signalled(conditions.itemCount, enough);
        AssetPackResources::GetItemIcon(conditions.itemIcon, itemIcon_);
    }

    // A maximum below 1 means no limit, and the remainder is then not used. With a maximum of 3
    // and 1 play made, the text reads 2/3 with the 2 in lime; after the third play it reads 0/3
    // with the 0 in red.
    const int remaining = conditions.maxPlayCount - conditions.userPlayCount;
    playCountText_->text = conditions.maxPlayCount < 1
                               ? "無制限"
                               : Format("{0}/{1}回", Signalled(remaining, remaining > 0), conditions.maxPlayCount);
}
