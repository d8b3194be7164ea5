#include "screens/quest/raid_select.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "net/request_chain.h"
#include "screens/quest/quest_widgets.h"
#include "screens/quest/sortie.h"
#include "ui/confirm_dialog.h"
#include "ui/shop_util.h"
#include "ui/tutorial_dialog.h"

namespace Orsol {
namespace {

using BattleBeginRequest::BattleType;

bool IsRaidId(std::string_view text) {
    constexpr std::size_t kLength = 4;
    return text.size() == kLength && std::ranges::all_of(engine::ToLower(text), [](char c) {
               return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z');
           });
}

}  // namespace

ENGINE_COMPONENT(RaidMenu);
ENGINE_COMPONENT(RaidSelect);

void RaidMenu::Bind(Fields& f) {
    f("activeTab", active_);
    f("unidentifiedTab", unidentified_);
    f("historyTab", history_);
    f("searchTab", search_);
    f("badge", badge_);
    f.Handler("OnActiveButtonClicked", this, &RaidMenu::OnActiveButtonClicked);
    f.Handler("OnTabClicked", this, &RaidMenu::OnTabClicked);
}

void RaidMenu::Init(RaidSelectType tab) {
    using enum RaidSelectType;
    active_->SetSwapped(tab == Active || tab == ActiveEvent);
    unidentified_->SetSwapped(tab == Unidentified);
    history_->SetSwapped(tab == History);
    search_->SetSwapped(tab == Search);
}

void RaidMenu::OnTabClicked(RaidSelectType tab) {
    Init(tab);
    MenuClicked(tab);
}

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
    f.Handler("OnSearchButtonClicked", this, &RaidSelect::OnSearchButtonClicked);
}

void RaidSelect::OnStart() {
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::RaidSelect);
    const Type tab = RaidSelectArgments::selectedType;
    menu_->IsEvent = tab == Type::ActiveEvent;
    menu_->Init(tab);
    menu_->MenuClicked = {this, &RaidSelect::OnTabChanged};
    pager_->SetOnPageChanged({this, &RaidSelect::ShowPage});
    active_->PlateClicked = searchResult_->PlateClicked = {this, &RaidSelect::ActivePlateClicked};
    unidentified_->PlateClicked = {this, &RaidSelect::UnidentifiedPlateClicked};
    history_->PlateClicked = {this, &RaidSelect::HistoryPlateClicked};
    StartRoutine(Reload(tab, ""));
}

const Handle<RaidPlateList>& RaidSelect::CurrentList() const {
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

void RaidSelect::OnTabChanged(Type tab) {
    PlayOk();
    inputField_->SetText("");
    StartRoutine(Reload(tab, ""));
}

Routine RaidSelect::Reload(Type tab, std::string passphrase) {
    RaidSelectArgments::selectedType = tab;
    emptyText_->SetActive(false);
    for (const auto& list : {active_, unidentified_, history_, searchResult_}) list->SetActive(false);
    search_->SetActive(tab == Type::Search);
    pager_->SetActive(tab != Type::Search);
    // Should the request fail, the pager must not bring back the rows of another tab.
    pager_->CurrentPageIndex = pager_->MaxPageNum = 0;

    sentinel_->SetActive(true);
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::RaidSelect(tab, passphrase, done); });
    sentinel_->SetActive(false);
    if (!reply) co_return;

    rows_ = reply->raidSelect->list;
    menu_->SetUnidentifiedBadge(reply->raidSelect->hasUnidentified);
    pager_->SetItemCount(rows_.size(), CurrentList()->Count());
    ShowPage(0);
}

void RaidSelect::ShowPage(int pageIndex) {
    const auto& list = CurrentList();
    const int first = pageIndex * list->Count();
    const bool isEmpty = first >= rows_.size();
    list->SetList(rows_, first);
    list->SetActive(!isEmpty);
    emptyText_->SetActive(isEmpty);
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
    GameData::battle2Argument.Clear();
    if (raid->isJoined) {
        GameData::battle2Argument = {.Type = BattleType::Resume, .BattleId = raid->battleId};
        SceneControlHelper::SceneChange(Kp::SceneID::BATTLE2, true);
        return;
    }
    if (UserDataUtil::GetCurrentBp() < raid->requireBp) return ShopUtil::ShowBpRecoverySelectDialog();

    GameData::battle2Argument = {.Type = BattleType::Rescue, .BattleId = raid->battleId};
    *(QuestArgments::selectQuestData = MakeRef<OrsolResponse::Quest>()) = {.questId = raid->questId,
                                                                           .questName = raid->questName};
    *(QuestArgments::selectStageData = MakeRef<OrsolResponse::QuestStage>()) = {
        .stageId = raid->stageId,
        .stageIcon = raid->stageIcon,
        .stageType = int(Const::StageType::Raid),
        .stageName = raid->stageName,
        .element = raid->element};
    Sortie::ChooseTeam(Sortie::TeamWindow::StaysOpen);
}

void RaidSelect::UnidentifiedPlateClicked(Ref<RaidData> raid) {
    PlayOk();
    GameData::battleResultArgument = {.Type = BattleResultArgument::ResultType::Battle,
                                      .BattleId = raid->battleId,
                                      .RedirectToUnidentifiedRaid = true};
    SceneControlHelper::SceneChange(Kp::SceneID::BATTLERESULT);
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
    StartRoutine(Reload(Type::Search, inputField_->GetText()));
}

}  // namespace Orsol
