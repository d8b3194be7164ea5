/*
 * Runs the team screen and the supporter team screen on a common base. The base draws the groups
 * of the shown deck, turns a tap on a slot into the arguments of the slot editing scene, and saves
 * whole decks. DeckMake2 first refreshes the decks, then shows one team at a time and refuses
 * edits to a team that is in battle. Changes go to the server first and reach the session only
 * once it has accepted them.
 */
#include "screens/team/team_screens.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "screens/team/team_dialogs.h"
#include "screens/team/team_rules.h"
#include "ui/costume/costume_group.h"
#include "ui/costume/deck_selector.h"
#include "ui/costume/slot_windows.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/shop_util.h"
#include "ui/flows/unfinished_battles.h"
#include "ui/popups/confirm_dialog.h"

using DeckUtil::MainGroupCostumeCount;
using DeckUtil::TeamCount;
using Kp::SceneID;
using Orsol::UI::ButtonArgment;
using Orsol::UI::ConfirmDialog;

namespace {

bool IsForSortie() {
    using enum SceneID;
    const SceneID below = SceneControlHelper::GetBeforeSceneID();
    return below == QUESTSTAGESELECT || below == QUESTENDSELECT || below == RAIDSELECT;
}

// DeckMakeArgments::deckId means something here only when the player comes back from a scene above
// or is choosing a team for a sortie. On any other visit the first team is shown.
int InitialDeckId() {
    const bool isHandedOver = SceneControlHelper::GetPopBeforeSceneID() != SceneID::NON_SCENE || IsForSortie();
    return isHandedOver ? DeckUtil::TeamOrFirst(DeckMakeArgments::deckId) : DeckUtil::kFirstTeamId;
}

std::vector<int> InBattleDeckIds() {
    std::vector<int> ids;
    for (const auto& deck : GameData::userDeckList)
        if (!deck->battleIds.empty()) ids.push_back(deck->deckId);
    return ids;
}

void OpenSlotEdit() { SceneControlHelper::PushScene(SceneID::DECKMAKEMANUAL2); }

}  // namespace

ENGINE_COMPONENT(DeckMake2);
ENGINE_COMPONENT(HelperSetting);

// The deck is taken by value because it has to outlive the wait for the reply.
Task<bool> SaveDeckSlots(int deckId, DeckUtil::Slots deck) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SetDeck(deckId, deck, done); });
    // The session keeps the old deck after a failure, and false tells the caller not to redraw or
    // leave.
    if (!reply) co_return false;
    DeckUtil::GetUserDeck(deckId)->deck = deck;
    co_return true;
}

// Both screens call this first from their own OnStart; without it, taps on the groups would do
// nothing.
void TeamScreen::OnStart() {
    for (const auto& group : mainCosGroups_) group->OnCostumeClicked = {this, &TeamScreen::OnCostumeClicked};
}

void TeamScreen::ShowGroups() {
    const auto team = ShownDeck();
    for (int group = 0; group < std::ssize(mainCosGroups_); ++group)
        mainCosGroups_[group]->SetData(DeckMainCostumeGroup::Type::ShowAssistCostumes, shownDeckId, group,
                                       DeckUtil::GroupSlots(team->deck, group));
}

void TeamScreen::OnCostumeClicked(int slotIndex) {
    if (ShowCannotTeamEdit()) return;
    const auto& deck = ShownDeck()->deck;
    const int mainSlot = slotIndex - slotIndex % MainGroupCostumeCount;
    // An assist needs a main in its group. In groups of three, a tap on slot 7 with slot 6 empty
    // is led to slot 6, and the editing scene is told to explain why.
    const bool lacksMain = slotIndex != mainSlot && !CostumeUtil::GetUserCostume(deck.at(mainSlot));
    const bool isSupporter = shownDeckId == DeckUtil::kSupporterDeckId;

    DeckMakeArgments::mode = isSupporter ? DeckMakeArgments::Mode::HelperSetting : DeckMakeArgments::Mode::Deckmake;
    DeckMakeArgments::deckId = shownDeckId;
    DeckMakeArgments::changeCostumeIndex = lacksMain ? mainSlot : slotIndex;
    DeckMakeArgments::isNoticeSetMainCostume = lacksMain;
    // The supporter groups stand in element order: in groups of three, slot 7 is in group 2 and so
    // has element 3.
    if (isSupporter) DeckMakeArgments::helplerSettingElement = Const::Element(slotIndex / MainGroupCostumeCount + 1);

    const auto costume = CostumeUtil::GetUserCostume(deck.at(DeckMakeArgments::changeCostumeIndex));
    // With nothing in the slot there is nothing to show first, so editing opens at once. This also
    // ends the case of a lacking main, so below here slotIndex is the slot to be changed.
    if (!costume) return OpenSlotEdit();
    const auto popup = DeckCosSelectConfirmWindow::Create(DeckUtil::RoleOfSlot(slotIndex), costume,
                                                          DeckUtil::MainElementOf(deck, slotIndex));
    popup->OnOkButtonClick = {this, [] { OpenSlotEdit(); }};
    popup->OnChangeCostumeLockStat = {this, &TeamScreen::ShowGroups};
    popup->Show();
}

Routine TeamScreen::SaveDeck(DeckUtil::Slots deck) {
    const bool saved = co_await SaveDeckSlots(shownDeckId, deck);
    if (saved) ShowGroups();
}

void TeamScreen::Bind(Fields& f) { f("mainCosGroups", mainCosGroups_); }

void DeckMake2::OnStart() {
    TeamScreen::OnStart();
    deckSelector_->OnSelectButtonClicked = {this, &DeckMake2::SetDeck};
    StartRoutine(GetDeckList());
}

Routine DeckMake2::GetDeckList() {
    const bool arrived = co_await RefreshDecks();
    // Without the decks there is nothing to select, so the team area is not activated.
    if (!arrived) co_return;
    goTeamArea_->SetActive(true);
    const int deckId = InitialDeckId();
    deckSelector_->Initialize(deckId, TeamCount());
    // Follows Initialize, so that the marks fall on the selector as set up for the present number
    // of teams.
    deckSelector_->UpdateInBattleFlag(InBattleDeckIds());
    SetDeck(deckId);
}

void DeckMake2::SetDeck(int deckId) {
    // Also stored in the arguments, so that coming back from a pushed scene reopens this team.
    DeckMakeArgments::deckId = shownDeckId = deckId;
    // The sortie goes on with the team that was seen last.
    if (IsForSortie()) QuestArgments::lastDeckId = deckId;
    deckNameText_->text = ShownDeck()->deckName;
    ShowGroups();
    // Merely selecting a team in battle brings up the notice; the result matters only to the edit
    // buttons.
    ShowCannotTeamEdit();
}

// True means that the team is in battle and the player has been told, so callers just return. Only
// the first battle is kept, and the dialog's buttons use it later through battleId_ and
// battleName_.
bool DeckMake2::ShowCannotTeamEdit() {
    const auto team = ShownDeck();
    if (team->battleIds.empty()) return false;
    battleId_ = team->battleIds.front();
    battleName_ = team->battleNames.empty() ? "" : team->battleNames.front();
    ShowCannotSetCostumeDialog();
    return true;
}

void DeckMake2::ShowCannotSetCostumeDialog() {
    const auto message = Format(
        "進行中のミッションで使用しているチームです。\n\n「{0}」\n\nミッションまたはレイドバトルが終了するまで\n"
        "このチームの編成はできません。\n<color=orange>他のチームは編成できます。</color>",
        battleName_);
    const Orsol::UI::ButtonList buttons{
        ButtonArgment::Close(),
        ButtonArgment::Ok({this, &DeckMake2::ShowConfirmBattleRetireDialog}, "リタイアする").AsDanger(),
        ButtonArgment::Ok({this, [this] { QuestUtil::BattleResume(battleId_); }}, "再開する")};
    ConfirmDialog::CreateDialog("編成不可", message, buttons)->SetSize(560, 350).Show();
}

void DeckMake2::ShowConfirmBattleRetireDialog() {
    ConfirmDialog::CreateDialog(
        "リタイア", "リタイアするとバトル中に獲得した\nアイテムやゴールドが破棄されます。\nリタイアしますか？",
        {ButtonArgment::Cancel(nullptr, "いいえ"), ButtonArgment::Ok({this, &DeckMake2::BattleRetire}, "はい")})
        ->SetSize(430, 300)
        .Show();
}

void DeckMake2::BattleRetire() {
    const Action refresh{this, &DeckMake2::GetUsedDecks};
    // A map mission has no battle id of its own, so an empty id or "0" is given up through its
    // name instead. Either way refresh runs GetUsedDecks, which frees the team.
    const bool isMapMission = battleId_.empty() || battleId_ == "0";
    if (isMapMission)
        QuestUtil::MapRetire(battleName_, "", refresh);
    else
        QuestUtil::BattleRetire(battleId_, battleName_, "", refresh);
}

Routine DeckMake2::GetUsedDecks() {
    const Reply reply = co_await Request(NetworkAPI::GetUsedDecks);
    // After a failure the teams keep their old marks and stay closed to editing.
    if (!reply) co_return;
    // The reply lists only the teams in use, so any other is free.
    for (const auto& deck : GameData::userDeckList) {
        // If the reply lists only team 2, teams 1 and 3 get empty lists, which is what
        // ShowCannotTeamEdit takes as free.
        const auto used = reply->userDeckList.Find([&](const auto& listed) { return listed->deckId == deck->deckId; });
        deck->battleIds = used ? used->battleIds : kEmptyList;
        deck->battleNames = used ? used->battleNames : kEmptyList;
    }
    // The selector holds marks of its own and has to be told about the new state.
    deckSelector_->UpdateInBattleFlag(InBattleDeckIds());
}

void DeckMake2::OnDeckNameChangeButtonClicked() {
    PlayOk();
    const auto popup = Orsol::UI::DeckNameInputWindow::CreateDialog(ShownDeck()->deckName);
    popup->OnOkAction = {this, &DeckMake2::OnDeckNameChanged};
    popup->Show();
}

void DeckMake2::OnDeckNameChanged(std::string text) {
    if (text.empty())
        ConfirmDialog::CreateOkDialog("デッキ名未入力", "デッキ名を全半角6文字以内で入力してください")->Show();
    else
        StartRoutine(SaveDeckName(std::move(text)));
}

Routine DeckMake2::SaveDeckName(std::string name) {
    // Held across the wait, so the name goes to the team it was typed for even if the player
    // selects another meanwhile.
    const auto team = ShownDeck();
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SaveDeckName(team->deckId, name, done); });
    if (!reply) co_return;
    team->deckName = name;
    // Reads the team shown now, which need not be the renamed one.
    deckNameText_->text = ShownDeck()->deckName;
}

void DeckMake2::OnAutoDeckmakeButtonClicked() {
    // Checked before the settings popup opens, so the player does not make choices that could not
    // be applied.
    if (ShowCannotTeamEdit()) return;
    const auto fill = [this](const DeckMakeAutoTeamSetArgments& settings) {
        // Remembered as soon as OK is pressed, even if the save fails, so the next popup starts
        // from these choices.
        GameData::deckMakeAutoTeamSetArgments = settings;
        const int rank = GameData::userData->rank;
        // The rank decides both how many mains are filled and whether assists are filled as well.
        StartRoutine(SaveDeck(DeckUtil::DeckMake(shownDeckId, settings, DeckUtil::GetAciveMainCount(rank),
                                                 rank >= Const::UnlockRankDeckAssist)));
    };
    const auto popup = AutoTeamSetConfigWindow::CreateWindow(GameData::deckMakeAutoTeamSetArgments);
    popup->OnOkButtonClick = {this, fill};
    popup->Show();
}

void DeckMake2::OnTeamResetButtonClicked() {
    if (ShowCannotTeamEdit()) return;
    const auto popup = ResetTeamConfigWindow::CreateWindow("チームリセット確認",
                                                           "1枠目の戦衣以外を\nチームから外します。\nよろしいですか？");
    // The flag comes from the popup's toggle and limits the reset to the assists.
    popup->OnOkButtonClick = {
        this, [this](bool assistOnly) { StartRoutine(SaveDeck(DeckUtil::ResetDeck(shownDeckId, assistOnly))); }};
    popup->Show();
}

void DeckMake2::OnHelpgerSettingButtonClicked() { SceneControlHelper::PushScene(SceneID::HELPERSETTING); }

void DeckMake2::OnAddTeamButtonClicked() {
    ShopUtil::ShowConfirmAddDeckDialog(TeamCount(), Const::MaxDeckCount, {this, &DeckMake2::BuyDeck});
}

Routine DeckMake2::BuyDeck() {
    const bool bought = co_await ShopUtil::BuyDeck(TeamCount());
    if (!bought) co_return;
    // Counts the teams again after the purchase instead of relying on the number from before it.
    deckSelector_->UpdateSelector(TeamCount());
    ShopUtil::ShowAddDeckSuccessfulDialog();
}

void DeckMake2::Bind(Fields& f) {
    // The base binds the groups, which TeamScreen::OnStart needs.
    TeamScreen::Bind(f);
    f("goTeamArea", goTeamArea_);
    f("deckSelector", deckSelector_);
    f("deckNameText", deckNameText_);
    f.Handler("OnDeckNameChangeButtonClicked", this, &DeckMake2::OnDeckNameChangeButtonClicked);
    f.Handler("OnAutoDeckmakeButtonClicked", this, &DeckMake2::OnAutoDeckmakeButtonClicked);
    f.Handler("OnTeamResetButtonClicked", this, &DeckMake2::OnTeamResetButtonClicked);
    f.Handler("OnHelpgerSettingButtonClicked", this, &DeckMake2::OnHelpgerSettingButtonClicked);
    f.Handler("OnAddTeamButtonClicked", this, &DeckMake2::OnAddTeamButtonClicked);
}

void HelperSetting::OnStart() {
    TeamScreen::OnStart();
    // Draws at once from the session's decks, without the request that DeckMake2 makes first.
    ShowGroups();
}

void HelperSetting::OnAutoButtonClicked() {
    const auto fill = [this](const DeckMakeAutoTeamSetArgments& settings) {
        // Kept apart from the settings of the ordinary teams, so neither popup changes what the
        // other opens with.
        GameData::helperAutoSetArgments = settings;
        // Only the priority is used, the one choice this popup offers.
        StartRoutine(SaveDeck(DeckUtil::MakeSupporterDeck(settings.priority)));
    };
    const auto popup = HelperAutoSetConfigWindow::CreateWindow(GameData::helperAutoSetArgments);
    popup->OnOkButtonClick = {this, fill};
    popup->Show();
}

void HelperSetting::Bind(Fields& f) {
    TeamScreen::Bind(f);
    f.Handler("OnAutoButtonClicked", this, &HelperSetting::OnAutoButtonClicked);
}
