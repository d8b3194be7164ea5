/*
 * Lists raids by tab and sends a tapped one to its next step. Tab changes and searches both go
 * through `Reload`, which records the tab in a static, clears the lists, asks the server and shows
 * the new rows. The choice of list and of empty message reads that static. All lists share
 * `rows_`, where a plate finds its record by index. Depending on its list, a tapped raid resumes
 * or starts a battle, opens its result or opens the detail popup.
 */
#include "screens/quest/raid_select.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/quest/quest_widgets.h"
#include "screens/quest/sortie.h"
#include "ui/battle/battle_boxes.h"
#include "ui/flows/shop_util.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/tutorial_dialog.h"

namespace Orsol {
namespace {

using BattleBeginRequest::BattleType;

// Upper case is folded first, so "A1b2" passes, while "a1b" fails on length and "a1b-" on its last
// character.
bool IsRaidId(std::string_view text) {
    constexpr std::size_t kLength = 4;
    return text.size() == kLength && std::ranges::all_of(engine::ToLower(text), [](char c) {
               return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z');
           });
}

}  // namespace

ENGINE_COMPONENT(RaidSelect);

void RaidSelect::Bind(Fields& f) {
    f("sentinel", sentinel_);
    f("menu", menu_);
    f("pager", pager_);
    f("emptyText", emptyText_);
    f("activeList", active_);
    f("unidentifiedList", unidentified_);
    f("historyList", history_);
    f("searchResult", searchResult_);
    f("search", search_);
    f("inputField", inputField_);
    f.Handler("OnTabChanged", this, &RaidSelect::OnTabChanged);
    f.Handler("OnSearchButtonClicked", this, &RaidSelect::OnSearchButtonClicked);
}

void RaidSelect::OnStart() {
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::RaidSelect);
    const Type tab = RaidSelectArgments::selectedType;
    isEvent_ = tab == Type::ActiveEvent;
    // The event's raids have no tab of their own, so the first one is selected for them.
    // `OnTabChanged` maps it back to `ActiveEvent` while `isEvent_` is set.
    menu_->Select(int(isEvent_ ? Type::Active : tab));
    const auto fill = [this](const Handle<PagedList>& list, RaidCallback clicked) {
        // The filler reads `rows_` when a plate is filled, not now, so `rows_` must hold the new
        // reply before a list is shown.
        list->FillWith<RaidPlate>(this, [this, clicked](auto& plate, int index) {
            plate.Clicked = clicked;
            plate.SetData(rows_[index]);
        });
    };
    fill(active_, {this, &RaidSelect::ActivePlateClicked});
    fill(searchResult_, {this, &RaidSelect::ActivePlateClicked});
    fill(unidentified_, {this, &RaidSelect::UnidentifiedPlateClicked});
    fill(history_, {this, &RaidSelect::HistoryPlateClicked});
    StartRoutine(Reload(tab, ""));
}

const Handle<PagedList>& RaidSelect::CurrentList() const {
    switch (RaidSelectArgments::selectedType) {
        case Type::Unidentified:
            return unidentified_;
        case Type::History:
            return history_;
        case Type::Search:
            return searchResult_;
        default:
            return active_;
    }
}

void RaidSelect::OnTabChanged(int index) {
    const Type tab = isEvent_ && Type(index) == Type::Active ? Type::ActiveEvent : Type(index);
    PlayOk();
    // Emptied before the reload, since `EmptyText` reads the field: entering the search tab shows
    // no message, while a search that finds nothing does.
    inputField_->SetText("");
    StartRoutine(Reload(tab, ""));
}

// The passphrase is taken by value because the coroutine outlives its caller's arguments across
// the wait.
Routine RaidSelect::Reload(Type tab, std::string passphrase) {
    // Set before the wait, as `CurrentList` and `EmptyText` go by it once the reply is in.
    RaidSelectArgments::selectedType = tab;
    for (const auto& list : {active_, unidentified_, history_, searchResult_}) list->Clear();
    search_->SetActive(tab == Type::Search);
    pager_->SetActive(tab != Type::Search);

    sentinel_->SetActive(true);
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::RaidSelect(tab, passphrase, done); });
    // Taken down before the reply is checked, so a failed request does not leave it up. The lists
    // then stay cleared.
    sentinel_->SetActive(false);
    if (!reply) co_return;

    rows_ = reply->raidSelect->list;
    menu_->SetBadge(int(Type::Unidentified), reply->raidSelect->hasUnidentified);
    CurrentList()->Show(rows_.size());
    emptyText_->text = EmptyText();
}

const char* RaidSelect::EmptyText() const {
    switch (RaidSelectArgments::selectedType) {
        case Type::Unidentified:
            return "結果未確認のレイドバトルはありません";
        case Type::History:
            return "バトル履歴はありません";
        case Type::Search:
            return inputField_->GetText().empty() ? "" : "指定のレイドバトルは見つかりません";
        default:
            return "現在参加できるレイドバトルはありません";
    }
}

void RaidSelect::ActivePlateClicked(Ref<RaidData> raid) {
    PlayOk();
    // A raid already joined is resumed at once, without the BP check or the choice of team.
    if (raid->isJoined) {
        GameData::battle2Argument = {.Type = BattleType::Resume, .BattleId = raid->battleId};
        SceneControlHelper::SceneChange(Kp::SceneID::BATTLE2, true);
        return;
    }
    // With 2 BP against a cost of 3 the recovery dialog opens and the tap ends there; exactly 3
    // goes on.
    if (UserDataUtil::GetCurrentBp() < raid->requireBp) return ShopUtil::ShowBpRecoverySelectDialog();

    // The sortie works on quest and stage records, so both are built here from the raid's own
    // fields. The stage gets no play conditions, so `ChooseTeam` leads on to the supporter screen.
    Sortie::Target target{.quest = MakeRef<OrsolResponse::Quest>(), .stage = MakeRef<OrsolResponse::QuestStage>()};
    *target.quest = {.questId = raid->questId, .questName = raid->questName};
    *target.stage = {.stageId = raid->stageId,
                     .stageIcon = raid->stageIcon,
                     .stageType = int(Const::StageType::Raid),
                     .stageName = raid->stageName,
                     .element = raid->element};
    target.battle = {.Type = BattleType::Rescue, .BattleId = raid->battleId};
    Sortie::ChooseTeam(target, Sortie::TeamWindow::StaysOpen);
}

void RaidSelect::UnidentifiedPlateClicked(Ref<RaidData> raid) {
    PlayOk();
    orsol::GoToBattleResult(raid->battleId);
    // Set after the call, so that nothing the call writes to the argument can undo it.
    GameData::battleResultArgument.RedirectToUnidentifiedRaid = true;
}

void RaidSelect::HistoryPlateClicked(Ref<RaidData> raid) {
    PlayOk();
    RaidDetail::Create(raid)->Show();
}

void RaidSelect::OnSearchButtonClicked() {
    if (!IsRaidId(inputField_->GetText())) {
        const auto box = UI::ConfirmDialog::CreateOkDialog("レイドバトルID検索",
                                                           "レイドバトルIDは\n「英数字4桁」\nで入力してください");
        box->SetHeight(200).Show();
        return;
    }
    PlayOk();
    // The field keeps its text, which is how `EmptyText` knows that a search was made.
    StartRoutine(Reload(Type::Search, inputField_->GetText()));
}

}  // namespace Orsol
