#pragma once

#include "screens/social/vote_rules.h"
#include "ui/costume/icons.h"
#include "ui/widgets/button_effects.h"
#include "ui/widgets/paged_list.h"

/// The title of one period's column.
class VoteRankingGroupTitle : public Component {
public:
    void SetData(int id, const std::string& publicityEndDate);
    void Bind(Fields& f) override { f("groupImage", groupImage_); }

private:
    Handle<Image> groupImage_;
};

/// A member's result in one period. Only the columns of the vote counts have a `score`.
class VoteRankingColumn : public Component {
public:
    void SetData(const OrsolResponse::VoteRankingGroup& result);
    void Bind(Fields& f) override;

private:
    Handle<RankIcon> rank_;
    Handle<Text> point_, score_;
};

/// One member, with either her rank points or her vote counts.
class VoteRankingPlate : public Component {
public:
    enum class Mode { Point, Score };

    void SetData(const OrsolResponse::VoteRanking& entry, bool isFinal, VoteRules::Filter filter, Mode mode);
    void Bind(Fields& f) override;

private:
    Handle<RankIcon> totalRank_;
    Handle<Image> charaRoot_;
    Handle<Text> totalPointTitle_, charaName_, totalPoint_;
    Handle<Node> pointRoot_, scoreRoot_;
    std::vector<Handle<VoteRankingColumn>> pointColumns_, scoreColumns_;
};

/// The full ranking. It leaves the stage as it is, for the vote top does not set it up again on return.
class VoteRankingTop : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override { StartRoutine(GetRanking(filter_)); }

private:
    using Filter = VoteRules::Filter;
    using Mode = VoteRankingPlate::Mode;

    /// The filter takes effect with the reply.
    Routine GetRanking(Filter filter);
    void OfferFirstHalfOnceItHasEnded();
    void ShowContents();
    void ShowGroupTitles();
    void OnClickModeButton();
    void OnClickFilterAllButton() { ChooseFilter(Filter::All); }
    void OnClickFilterMidButton() { ChooseFilter(Filter::First); }
    void ChooseFilter(Filter filter);

    Handle<PagedList> list_;
    Handle<Text> modeText_, endDateText_, filterAllText_;
    Handle<engine::RowLayout> groupTitleLayout_;
    std::vector<Handle<VoteRankingGroupTitle>> groupTitles_;
    /// By `Filter`.
    std::vector<Handle<ButtonSpriteSwap>> filterSpriteSwap_;

    RefList<OrsolResponse::VoteRanking> voteRankingList_;
    Filter filter_ = Filter::All;
    Mode mode_ = Mode::Point;
    bool isFinal_ = false;
};
