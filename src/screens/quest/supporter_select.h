#pragma once

#include "screens/quest/sortie_windows.h"
#include "ui/widgets/paged_list.h"

using SupporterCallback = Callback<const OrsolResponse::Supporter&>;

/// One candidate.
class SupporterListPanel : public SupporterSummary {
public:
    SupporterCallback onPanelClicked;

    void SetData(Ref<OrsolResponse::SupportUser> owner, Ref<OrsolResponse::SupportCostume> offer);

    void Bind(Fields& f) override;

private:
    void OnPanelClicked() override;

    Handle<Image> supportStateIcon_;
    /// By `friendFlag`.
    std::vector<Ref<Sprite>> supportStateIcons_;
    Handle<Text> userName_, userRank_;
};

class SupporterListContents : public Component {
public:
    SupporterCallback onSupporterSelected;

    /// Entry i of both lists is one candidate; the first is the player.
    void SetData(RefList<OrsolResponse::SupportUser> users, RefList<OrsolResponse::SupportCostume> costumes);

    void Bind(Fields& f) override;

private:
    Handle<PagedList> list_;
    Handle<Node> noContentText_;
};

/// The choice of a supporter for the stage and team in `QuestArgments`, on one tab for each element.
class QuestSupporterSelect : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override { StartRoutine(GetSupporters()); }

private:
    Routine GetSupporters();
    /// Of the stage's element, or else the first.
    Handle<Toggle> StageTab() const;
    void SetListData(int element);

    std::vector<Handle<Toggle>> toggles_;
    Handle<SupporterListContents> listContents_;

    RefList<OrsolResponse::SupportUser> users_;
    /// By element, from 1.
    std::array<RefList<OrsolResponse::SupportCostume>, 6> offers_;
    int supporterElement_ = 1;
};
