/*
 * Loads the ranking of the vote's members and shows it as rank points or vote counts, for the
 * whole vote or its first half. A filter button sends a new request, whose reply is ranked again
 * by `VoteRules::Ranked`; the mode button only redraws what is loaded. Both paths end in
 * `ShowContents`, which updates the buttons, the column titles and the rows together. Rows and
 * titles apply the same filter to the same index, which keeps each title over its column.
 */
#include "screens/social/vote_ranking.h"

#include "app/asset_pack_resources.h"
#include "app/sound_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "stage/dvn/utility.h"

ENGINE_COMPONENT(VoteRankingGroupTitle);
ENGINE_COMPONENT(VoteRankingColumn);
ENGINE_COMPONENT(VoteRankingPlate);
ENGINE_COMPONENT(VoteRankingTop);

void VoteRankingGroupTitle::SetData(int id, const std::string& publicityEndDate) {
    // A period without an end date counts as still running, and the check for empty keeps such a
    // date from being parsed.
    const bool closed = !publicityEndDate.empty() && VoteRules::HasPassed(publicityEndDate);
    AssetPackResources::GetVoteIcon(
        Format("group_icon_{0}_{1}{2}", GameData::voteArgment.GetGroupId(), id, closed ? "_off" : ""), groupImage_);
}

void VoteRankingColumn::Bind(Fields& f) {
    f("rank", rank_);
    f("point", point_);
    f.Optional("score", score_);
}

void VoteRankingColumn::SetData(const OrsolResponse::VoteRankingGroup& result) {
    rank_->SetData(result.rank);
    point_->text = Format("{0}pt", result.point);
    if (score_) score_->text = engine::ToString(result.score);
}

void VoteRankingPlate::Bind(Fields& f) {
    f("totalRank", totalRank_);
    f("charaRoot", charaRoot_);
    f("totalPointTitle", totalPointTitle_);
    f("charaName", charaName_);
    f("totalPoint", totalPoint_);
    f("pointRoot", pointRoot_);
    f("scoreRoot", scoreRoot_);
    f("pointColumns", pointColumns_);
    f("scoreColumns", scoreColumns_);
}

void VoteRankingPlate::SetData(const OrsolResponse::VoteRanking& entry, bool isFinal, VoteRules::Filter filter,
                               Mode mode) {
    totalPointTitle_->text = isFinal ? "順位ポイント" : "暫定順位ポイント";
    totalRank_->SetData(entry.rank);
    AssetPackResources::GetCharaIcon(entry.charaId, false, charaRoot_);
    charaName_->text = CharaUtil::GetUserChara(entry.charaId)->name;
    totalPoint_->text = Format("{0}pt", entry.point);

    pointRoot_->SetActive(mode == Mode::Point);
    scoreRoot_->SetActive(mode == Mode::Score);
    const auto& results = entry.rankingGroupList;
    // `k` is the index of the period and advances even when a column is hidden. With term types 1
    // and 2 and the filter `First`, column 0 is shown and column 1 is hidden, so no result slips
    // into another period's column.
    for (int k = 0; const auto& column : mode == Mode::Point ? pointColumns_ : scoreColumns_) {
        const bool shown = k < results.size() && VoteRules::Counts(*results[k], filter);
        column->SetActive(shown);
        if (shown) column->SetData(*results[k]);
        ++k;
    }
}

void VoteRankingTop::Bind(Fields& f) {
    f("list", list_);
    f("modeText", modeText_);
    f("endDateText", endDateText_);
    f("filterAllText", filterAllText_);
    f("groupTitleLayout", groupTitleLayout_);
    f("groupTitles", groupTitles_);
    f("filterSpriteSwap", filterSpriteSwap_);
    f.Handler("OnClickModeButton", this, &VoteRankingTop::OnClickModeButton);
    f.Handler("OnClickFilterAllButton", this, &VoteRankingTop::OnClickFilterAllButton);
    f.Handler("OnClickFilterMidButton", this, &VoteRankingTop::OnClickFilterMidButton);
}

void VoteRankingTop::OnCreate() {
    // The vote top may have been left before its script had uncovered the screen.
    dvn::Utility::Fade(0);
    endDateText_->text = VoteRules::PeriodText();
    isFinal_ = VoteRules::IsFinal();
    if (isFinal_) filterAllText_->text = "最終結果";
    // The row reads the list, filter and mode through `this` each time it is filled, so one
    // `FillWith` is enough and later changes need only a `Refresh`.
    list_->FillWith<VoteRankingPlate>(this, [this](VoteRankingPlate& plate, int index) {
        plate.SetData(*voteRankingList_[index], isFinal_, filter_, mode_);
    });
}

Routine VoteRankingTop::GetRanking(Filter filter) {
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::GetVoteRanking(GameData::voteArgment.GetGroupId(), done); });
    // After a failed request the old filter and list stay in place, and still agree with each
    // other.
    if (!reply) co_return;
    filter_ = filter;
    voteRankingList_ = VoteRules::Ranked(reply->voteRankingList, filter);
    OfferFirstHalfOnceItHasEnded();
    ShowContents();
}

// The first-half button appears once no first-half result has an end date ahead. A single one that
// ends tomorrow hides it. It also appears when there are no such results, or no entries at all.
void VoteRankingTop::OfferFirstHalfOnceItHasEnded() {
    const auto isOpen = [](const auto& result) {
        return VoteRules::Counts(*result, Filter::First) && VoteRules::IsAhead(result->publicityEndDate);
    };
    const auto goesOn = [&](const auto& entry) { return std::ranges::any_of(entry->rankingGroupList, isOpen); };
    filterSpriteSwap_.at(int(Filter::First))->SetActive(std::ranges::none_of(voteRankingList_, goesOn));
}

void VoteRankingTop::ShowContents() {
    constexpr int kFinalSprites = 2;
    // The sprites come in pairs, unselected and then selected, and the button for the whole vote
    // has a second pair for the final result. Once the vote is final, that button uses 3 when
    // selected and 2 when not, while a selected first half still uses 1.
    for (int i = 0; i < std::ssize(filterSpriteSwap_); ++i)
        filterSpriteSwap_[i]->Swap((Filter(i) == Filter::All && isFinal_ ? kFinalSprites : 0) + (Filter(i) == filter_));

    const bool scores = mode_ == Mode::Score;
    modeText_->text = scores ? "表示切替:順位" : "表示切替:投票数";
    groupTitleLayout_->padding.left = scores ? 170 : 370;
    groupTitleLayout_->spacing = scores ? 48 : 3;
    ShowGroupTitles();
    list_->Refresh(voteRankingList_.size());
}

void VoteRankingTop::ShowGroupTitles() {
    // The titles follow the first entry, so the entries must list their periods in the same order.
    // With no entries the list is null, and its size has to read as 0 for the titles to be hidden.
    const auto results = voteRankingList_.empty() ? nullptr : voteRankingList_.front()->rankingGroupList;
    for (int k = 0; k < std::ssize(groupTitles_); ++k) {
        const bool shown = k < results.size() && VoteRules::Counts(*results[k], filter_);
        groupTitles_[k]->SetActive(shown);
        if (shown) groupTitles_[k]->SetData(results[k]->id, results[k]->publicityEndDate);
    }
}

void VoteRankingTop::OnClickModeButton() {
    PlayOk();
    mode_ = mode_ == Mode::Point ? Mode::Score : Mode::Point;
    ShowContents();
}

// `filter_` is left alone here, since the old list remains on screen until the reply comes.
void VoteRankingTop::ChooseFilter(Filter filter) {
    PlayOk();
    StartRoutine(GetRanking(filter));
}
