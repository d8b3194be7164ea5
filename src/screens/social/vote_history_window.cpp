/*
 * Shows the player's past votes as a table, with a row for each member and a column for each
 * period. `CreateWindow` returns while the request is still running, and the titles and rows are
 * filled when the reply arrives. Titles and scores are matched by their index alone.
 */
#include "screens/social/vote_history_window.h"

#include "app/asset_pack_resources.h"
#include "data/game_data.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"

ENGINE_COMPONENT(VoteHistoryPlate);
ENGINE_COMPONENT(VoteHistoryWindow);

void VoteHistoryPlate::Bind(Fields& f) {
    f("charaRoot", charaRoot_);
    f("scores", scores_);
}

void VoteHistoryPlate::SetData(const OrsolResponse::VoteHistory& entry) {
    AssetPackResources::GetCharaIcon(entry.charaId, false, charaRoot_);
    const auto& results = entry.rankingGroupList;
    for (int k = 0; k < std::ssize(scores_); ++k) {
        // Hides the whole column, not just its number: with 4 columns and 3 results, the fourth
        // disappears.
        scores_[k]->GetNode().Parent()->SetActive(k < results.size());
        if (k < results.size()) scores_[k]->text = engine::ToString(results[k]->score);
    }
}

void VoteHistoryWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("list", list_);
    f("groupTitles", groupTitles_);
}

Handle<VoteHistoryWindow> VoteHistoryWindow::CreateWindow() {
    const auto popup = LoadTemplate<VoteHistoryWindow>("Prefabs/VoteHistoryWindow");
    popup->Create("これまでの投票数", {Orsol::UI::ButtonArgment::Ok()});
    popup->StartRoutine(popup->GetHistory());
    return popup;
}

Routine VoteHistoryWindow::GetHistory() {
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::GetVoteHistory(GameData::voteArgment.GetGroupId(), done); });
    if (!reply) co_return;
    const auto history = reply->voteHistoryList;
    for (int k = 0; k < std::ssize(groupTitles_); ++k) {
        // Members may have results for different numbers of periods, so each title comes from the
        // first member whose list reaches that far. If the first has 1 result and the second 3,
        // titles 1 and 2 come from the second.
        const auto entry = history.Find([k](const auto& member) { return k < member->rankingGroupList.size(); });
        groupTitles_[k]->SetActive(bool(entry));
        if (entry)
            groupTitles_[k]->SetData(entry->rankingGroupList[k]->id, entry->rankingGroupList[k]->publicityEndDate);
    }
    // The list is captured by value because rows can be filled after this routine has ended.
    list_->FillWith<VoteHistoryPlate>(
        this, [history](VoteHistoryPlate& plate, int index) { plate.SetData(*history[index]); });
    list_->Show(history.size());
}
