/*
 * Declares the vote's entrance screen: a parent component that holds two sibling views, one with
 * the top's ranking and one for choosing a candidate, and records which of them is showing. The
 * parent also keeps the server's answer, which has the type that the top view's `SetContents`
 * takes, and a handle to the driver of the staged model.
 */
#pragma once

#include "screens/social/vote_select.h"
#include "screens/social/vote_top_model_event.h"
#include "ui/navigation/header_ui.h"

/// One line of the vote top's ranking.
class VoteLiteRankingPlate : public Component {
public:
    void SetData(const OrsolResponse::VoteSimpleRanking& line);
    void Bind(Fields& f) override;

private:
    Handle<Image> charaIcon_;
    Handle<RankIcon> rank_;
    Handle<Text> charaName_, rankPoint_;
};

/// The top view: the leading members, and the vote's buttons.
class VoteTopContents : public Component {
public:
    void SetContents(const OrsolResponse::VoteTop& voteTop);
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    Handle<Node> rankingPlateRoot_;
    Handle<Button> rankingButton_;
    std::vector<Handle<Node>> noRankingObjects_;
    std::vector<Handle<VoteLiteRankingPlate>> rankingPlate_;
    Handle<ButtonSpriteSwap> rankTitleSpriteSwap_;
    Handle<Text> rankTitleText_;
};

/// The entrance of the popularity vote.
class VoteTop : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    // Names the two views, `topContens_` and `selectContens_`; `VoteTopModelEvent` has a matching
    // pair of calls, `VoteTop` and `VoteSelect`.
    enum class ContentsType { Top, Vote };

    Routine GetVoteTop();
    void ShowContents(ContentsType type);

    void OnClickVoteButton();
    void OnClickRankingButton();
    void OnClickChallengeButton();
    void OnClickHistoryButton();
    void OnClickHelpButton();
    void OnClickBackButton();

    Handle<HeaderUI> header_;
    Handle<VoteTopModelEvent> modelEvent_;
    Handle<VoteTopContents> topContens_;
    Handle<VoteSelectContents> selectContens_;
    Handle<Image> title_;
    Handle<Text> endDate_;

    ContentsType contentsType_ = ContentsType::Top;
    // Null until it is first assigned, so code that can run before then must check it.
    Ref<OrsolResponse::VoteTop> voteTop_;
    int voteCharaId_ = 0;
};
