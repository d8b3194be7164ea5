/*
 * Runs the scene where a costume is chosen for growth, and the popup that finds one through the
 * player's teams. Whatever the source of the choice, it goes through PointAt, which sets the
 * grid's cursor, the info panel, the buttons and the remembered possession id together. The button
 * handlers then act on the costume held by the info panel. From the team popup the choice arrives
 * as a possession id at OpenAt, which turns to the right page first.
 */
#include "screens/costume/costume_powerup.h"

#include "data/deck_util.h"
#include "data/game_data.h"
#include "data/resettable.h"
#include "screens/costume/limitbreak.h"
#include "screens/costume/powerup_rules.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using CostumeUtil::Costume;

ENGINE_COMPONENT(CostumeSelectFromDeckWindow2);
ENGINE_COMPONENT(CostumePowerup);
DEFINE_RESETTABLE(CostumePowerup::defaultPossessionId);

Handle<CostumeSelectFromDeckWindow2> CostumeSelectFromDeckWindow2::CreateWindow() {
    const auto popup = LoadTemplate<CostumeSelectFromDeckWindow2>("Prefabs/CostumeSelectFromDeckWindow");
    popup->Create("");
    return popup;
}

void CostumeSelectFromDeckWindow2::OnStart() {
    constexpr int kInitialDeckId = 1;
    for (const auto& group : mainCosGroups_)
        group->OnCostumeClicked = {this, &CostumeSelectFromDeckWindow2::OnCostumeClicked};
    deckSelector_->OnSelectButtonClicked = {this, &CostumeSelectFromDeckWindow2::SetDeck};
    deckSelector_->Initialize(kInitialDeckId, DeckUtil::TeamCount());
    // Fills the popup with the first team straight away, without waiting for a press on the
    // selector.
    SetDeck(kInitialDeckId);
}

void CostumeSelectFromDeckWindow2::SetDeck(int deckId) {
    selectDeckData_ = DeckUtil::GetUserDeck(deckId);
    // A team with no stored deck gets an empty one, so that the lines below and OnCostumeClicked
    // always have a deck to read.
    if (!selectDeckData_) selectDeckData_ = MakeRef<OrsolResponse::UserDeck>();
    deckNameText_->text = selectDeckData_->deckName;
    for (int group = 0; group < std::ssize(mainCosGroups_); ++group)
        mainCosGroups_[group]->SetData(DeckMainCostumeGroup::Type::ShowAssistCostumes, deckId, group,
                                       DeckUtil::GroupSlots(selectDeckData_->deck, group));
}

// The index counts over the whole deck, not within a group, since it is used on the full slot
// list. Slots past the end and those holding 0 are empty and leave the popup open.
void CostumeSelectFromDeckWindow2::OnCostumeClicked(int index) {
    const auto& slots = selectDeckData_->deck;
    if (index >= slots.size() || slots[index] == 0) return;
    onCostumeSelected(slots[index]);
    Hide();
}

void CostumeSelectFromDeckWindow2::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("deckSelector", deckSelector_);
    f("deckNameText", deckNameText_);
    f("mainCosGroups", mainCosGroups_);
    f.Handler("OnCancelButtonClicked", this, &CostumeSelectFromDeckWindow2::Cancel);
}

void CostumePowerup::OnStart() {
    using Mark = CostumeListContents::ShowMarkFlag;
    CostumeListContents& grid = *costumeListContents_;
    costumeInfoPanel_->OnChangedCostumeLockStat = {&grid, &CostumeListContents::UpdateCurrentPage};
    grid.ShowMarkFlags = Mark::Limitbreak | Mark::InDeck | Mark::Supporter;
    grid.onTapped = {this, [this](BaseCostumeIcon::Chara, Costume costume) { PointAt(costume); }};
    // Keeps the chosen order in GameData, from where OnStart takes it the next time.
    grid.onUpdateList = {
        this, [](CostumeUtil::Costumes, const CostumeSortSettings& chosen) { GameData::costumeSortSettings = chosen; }};

    // Sorted with the same settings as the grid, so that the fallback below, listed[0], is the
    // costume at the head of that order.
    const auto listed = CostumeUtil::SortCostumeList(GameData::userCostumeList, GameData::costumeSortSettings);
    auto opening = listed.Find([](const Costume& costume) { return costume->possessionId == defaultPossessionId; });
    // The remembered costume may no longer be owned. An empty list leaves opening null, and
    // PointAt then disables both buttons.
    if (!opening && !listed.empty()) opening = listed[0];
    grid.ShowRequestCostume = opening ? opening->possessionId : 0;
    grid.Init(GameData::userCostumeList, GameData::costumeSortSettings);
    PointAt(opening);
}

void CostumePowerup::PointAt(const Costume& costume) {
    // Writing defaultPossessionId here is what lets the scene reopen on the same costume; 0 stands
    // for none.
    costumeListContents_->SelectCostumePossessionId = defaultPossessionId = costume ? costume->possessionId : 0;
    costumeListContents_->SetCursor();
    costumeInfoPanel_->SetData(costume);
    // Without a costume both buttons are off. The click handlers rely on this, as they use the
    // panel's costume without a null check.
    powerupButton_->interactable = static_cast<bool>(costume);
    // Open only while limit breaks remain: a costume at 2 of 4 can be broken, one at 4 of 4
    // cannot.
    limitbreakButton_->interactable = costume && costume->limitbreakCount < costume->maxLimitbreakCount;
}

void CostumePowerup::OpenAt(int possessionId) {
    costumeListContents_->ShowRequestCostumePage(possessionId);
    PointAt(CostumeUtil::GetUserCostume(possessionId));
}

void CostumePowerup::OnPowerupButtonClicked() {
    PlayOk();
    const Costume& target = costumeInfoPanel_->Costume();
    // This test has to come first. A costume that cannot grow at all may also be at its top level,
    // and the next branch would then offer it a choice of materials. What reaches that branch can
    // still gain skill awakenings from copies of itself.
    if (!Powerup::CanGrow(target))
        ShowFullyGrownDialog(target);
    else if (target->level >= target->maxLevel)
        ShowCostumeMaxLevelAlertDialog(target->possessionId);
    else
        CostumeUtil::ShowSelectWindow(target->possessionId);
}

void CostumePowerup::ShowCostumeMaxLevelAlertDialog(int possessionId) {
    const auto box = ConfirmDialog::CreateCancelOkDialog("確認",
                                                         "この戦衣はレベルが上限に達しています\n\n"
                                                         "同じ戦衣を素材にすることで\n"
                                                         "「スキル覚醒回数」\n"
                                                         "をアップさせることができます\n");
    box->SetHeight(290);
    ShowThen(box, {this, [possessionId] { CostumeUtil::ShowSelectWindow(possessionId); }});
}

void CostumePowerup::ShowFullyGrownDialog(const Costume& costume) {
    std::string message = "この戦衣はレベルとスキル覚醒回数が\n上限に達しているため、\nこれ以上強化できません";
    // The limits named in the message can still be raised by a limit break, so the hint is added
    // only while some remain.
    if (!CostumeUtil::IsCompleteLimitbreak(costume)) message += "\n\n限界突破すると、さらに強化できます";
    ConfirmDialog::CreateOkDialog("確認", message)->Show();
}

// Not a coroutine itself: the sound plays at the call, and the caller receives the routine that
// OpenLimitbreak returns.
Routine CostumePowerup::OnLimitbreakButtonClicked() {
    PlayOk();
    return OpenLimitbreak(costumeInfoPanel_->Costume()->possessionId);
}

void CostumePowerup::OnSellButtonClicked() { PushWithOk(Kp::SceneID::COSTUMESELL); }

void CostumePowerup::OnSelectButtonClicked() {
    PlayOk();
    const auto picker = CostumeSelectFromDeckWindow2::CreateWindow();
    // Set before the popup is shown, as a click in it reports the costume through this callback
    // and then hides the popup.
    picker->onCostumeSelected = {this, &CostumePowerup::OpenAt};
    picker->Show();
}

void CostumePowerup::Bind(Fields& f) {
    f("costumeInfoPanel", costumeInfoPanel_);
    f("costumeListContents", costumeListContents_);
    f("limitbreakButton", limitbreakButton_);
    f("powerupButton", powerupButton_);
    f.Handler("OnPowerupButtonClicked", this, &CostumePowerup::OnPowerupButtonClicked);
    f.Handler("OnLimitbreakButtonClicked", this, &CostumePowerup::OnLimitbreakButtonClicked);
    f.Handler("OnSellButtonClicked", this, &CostumePowerup::OnSellButtonClicked);
    f.Handler("OnSelectButtonClicked", this, &CostumePowerup::OnSelectButtonClicked);
}
