#pragma once

#include "data/records/vote.h"
#include "engine/ui/ui.h"
#include "ui/costume/icons.h"

/// One period of the vote, with the player's stock of its item.
class VotePlate : public Component {
public:
    /// Raised only while the period is open.
    Callback<Ref<OrsolResponse::VoteGroup>> onClickPlate;

    void SetData(Ref<OrsolResponse::VoteGroup> group);
    void UpdateItemNum();
    void Bind(Fields& f) override;

private:
    void OnClickPlate();

    Handle<Node> arrowRoot_;
    Handle<ItemIcon> itemIcon_;
    Handle<Button> bannerButton_;
    Handle<Image> banner_, dateBg_;
    Handle<Text> endDate_;
    /// Open, coming, closed.
    std::vector<Ref<Sprite>> dateBgs_;
    Ref<OrsolResponse::VoteGroup> voteGroup_;
};

/// The vote view: the picked member's poster, and the periods in which votes can be cast for her.
class VoteSelectContents : public Component {
public:
    void SetContents(const OrsolResponse::VoteTop& voteTop, int selectCharaId);
    void Bind(Fields& f) override;

private:
    void OnClickVotePlate(Ref<OrsolResponse::VoteGroup> group);
    Routine SendVote(Ref<OrsolResponse::VoteGroup> group, int count);

    std::vector<Handle<VotePlate>> plates_;
    Handle<Image> poster_;
    int selectCharaId_ = 0;
};
