/*
 * Lets the player pick a costume for one slot of a team or of the supporter team. The slot comes
 * from DeckMakeArgments, which the calling screen fills before it pushes this scene. A tap in the
 * list sets destCostumeId_ and asks edit_ whether the choice may go in; the OK button builds the
 * new deck, has it confirmed in a window, saves it and leaves the scene.
 */
#include "screens/team/deck_make_manual.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "screens/team/team_screens.h"
#include "ui/costume/costume_list.h"
#include "ui/costume/costume_panels.h"
#include "ui/costume/slot_windows.h"
#include "ui/navigation/header_ui.h"
#include "ui/popups/confirm_dialog.h"

using Orsol::UI::ConfirmDialog;
using Verdict = DeckUtil::SlotEdit::Verdict;

namespace {

void ShowRefusal(const std::string& message) {
    ConfirmDialog::CreateOkDialog("編成エラー", message)->SetSize(480, 300).Show();
}

}  // namespace

ENGINE_COMPONENT(DeckMakeManual2);

void DeckMakeManual2::OnStart() {
    const bool isSupporter = DeckMakeArgments::mode == DeckMakeArgments::Mode::HelperSetting;
    supportElement_->SetActive(isSupporter);
    if (isSupporter) {
        HeaderUI::GetComponent()->SetSceneTitle("サポーター入れ替え");
        // Elements count from 1 and the sprites from 0, so element 3 shows sprite 2.
        ShowSpriteAt(supportElement_, supportElements_, static_cast<int>(DeckMakeArgments::helplerSettingElement) - 1);
    }
    // Has to come before SetUpList, whose callbacks use edit_ without checking it. It works on the
    // deck as it is now.
    edit_.emplace(DeckMakeArgments::deckId, DeckMakeArgments::changeCostumeIndex);
    if (DeckMakeArgments::isNoticeSetMainCostume)
        ConfirmDialog::CreateOkDialog("編成確認", "メイン戦衣が設定されていないため、\nメイン戦衣の設定をおこないます")
            ->Show();
    costumeInfoPanel_->OnChangedCostumeLockStat = {this, &DeckMakeManual2::OnLockChanged};
    SetUpList(isSupporter);
}

void DeckMakeManual2::SetUpList(bool isSupporter) {
    using Mark = CostumeListContents::ShowMarkFlag;
    auto& list = *costumeListContents_;
    list.ShowMarkFlags = isSupporter ? Mark::Supporter : Mark::InDeck;
    list.CheckDeckId = list.DeckId = DeckMakeArgments::deckId;
    // The last cell is the remove button's.
    list.SetCountPerPage(CostumeListContents::MaxCountPerPage - 1);
    list.onTapped = {this, &DeckMakeManual2::OnTapCostume};
    list.onRemoveButtonClicked = {this, &DeckMakeManual2::OnRemoveButtonClicked};
    // Keeps the player's sorting in the session, so the next visit opens the list with it.
    list.onUpdateList = {this, [](CostumeUtil::Costumes, const CostumeSortSettings& settings) {
                             GameData::deckMakeCostumeSortSettings = settings;
                         }};
    list.Init(GameData::userCostumeList, GameData::deckMakeCostumeSortSettings);
}

void DeckMakeManual2::OnTapCostume(BaseCostumeIcon::Chara, CostumeUtil::Costume costume) {
    costumeListContents_->SelectCostumePossessionId = destCostumeId_ = costume->possessionId;
    costumeListContents_->SetCursor();
    costumeInfoPanel_->SetData(costume);
    // destCostumeId_ must already hold the new choice, because IsExchangeable judges that field.
    okButton_->interactable = IsExchangeable();
}

void DeckMakeManual2::OnRemoveButtonClicked() {
    destCostumeId_ = 0;
    costumeInfoPanel_->SetData(nullptr);
    okButton_->interactable = edit_->CanRemove();
}

void DeckMakeManual2::OnLockChanged() {
    costumeInfoPanel_->ChangeLockButtonImage();
    costumeListContents_->UpdateCurrentPage();
}

// SameCostume gives false without a message: the button just stays off when the slot's own costume
// is tapped.
bool DeckMakeManual2::IsExchangeable() const {
    const Verdict verdict = edit_->Judge(destCostumeId_);
    if (verdict == Verdict::FirstMainWouldLeave)
        ShowRefusal("チームの1枠目のメイン戦衣が外れるため、\n変更できません。");
    if (verdict == Verdict::MainWouldLeave) ShowRefusal("メイン戦衣が外れるため、\n変更できません。");
    return verdict == Verdict::Allowed;
}

void DeckMakeManual2::OnOkButtonClicked() {
    PlayOk();
    const auto newDeck = edit_->Apply(destCostumeId_);
    // Apply gives nothing when two groups would have the same member as main. The scene then stays
    // open and nothing is sent.
    if (!newDeck) return ShowRefusal("チーム内でメイン戦衣のメンバーが\n重複するため、変更できません。　");

    const int slot = DeckMakeArgments::changeCostumeIndex;
    const auto window = CostumeExchangeWindow2::CreateWindow();
    // The element is taken from the new deck, since replacing a main costume can change the
    // element of its whole group.
    window->SetData(edit_->Current(), destCostumeId_, DeckUtil::RoleOfSlot(slot),
                    DeckUtil::MainElementOf(*newDeck, slot));
    // The callback keeps its own copy of the deck, as newDeck is gone by the time the player
    // confirms.
    window->onOkButtonClicked = {this, [this, deck = *newDeck] { StartRoutine(SetDeck(deck)); }};
    window->OnChangeCostumeLockStat = {this, &DeckMakeManual2::OnLockChanged};
    window->Show();
}

Routine DeckMakeManual2::SetDeck(DeckUtil::Slots deck) {
    const bool saved = co_await SaveDeckSlots(DeckMakeArgments::deckId, deck);
    // After a failed save the scene stays, with the choice intact for another try.
    if (saved) SceneControlHelper::PopScene();
}

void DeckMakeManual2::Bind(Fields& f) {
    f("costumeInfoPanel", costumeInfoPanel_);
    f("costumeListContents", costumeListContents_);
    f("okButton", okButton_);
    f("supportElement", supportElement_);
    f("supportElements", supportElements_);
    f.Handler("OnOkButtonClicked", this, &DeckMakeManual2::OnOkButtonClicked);
}
