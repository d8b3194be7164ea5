#pragma once

#include "screens/social/vote_ranking.h"
#include "ui/popups/base_dialog.h"

/// The player's votes for one member, by period.
class VoteHistoryPlate : public Component {
public:
    void SetData(const OrsolResponse::VoteHistory& entry);
    void Bind(Fields& f) override;

private:
    Handle<Image> charaRoot_;
    /// Each one's parent is its column.
    std::vector<Handle<Text>> scores_;
};

class VoteHistoryWindow : public Orsol::UI::BaseDialog {
public:
    /// It asks for the history itself.
    static Handle<VoteHistoryWindow> CreateWindow();
    void Bind(Fields& f) override;

private:
    Routine GetHistory();

    Handle<PagedList> list_;
    std::vector<Handle<VoteRankingGroupTitle>> groupTitles_;
};
