#pragma once

#include "screens/quest/quest_rules.h"
#include "screens/quest/quest_widgets.h"
#include "ui/costume/reward_icon.h"
#include "ui/widgets/paged_list.h"

using QuestCallback = Callback<Ref<OrsolResponse::Quest>>;

/// One quest of a list. A mark that a template lacks is skipped; that is all that tells some kinds apart.
class QuestListPlateBase : public Component {
public:
    QuestCallback onTapped;

    /// Replaces all that it showed.
    void SetData(Ref<OrsolResponse::Quest> quest);

    void Bind(Fields& f) override;

protected:
    virtual bool ShowsPeriod() const { return true; }
    virtual void ShowPicture(bool ended) = 0;

    Ref<OrsolResponse::Quest> questData;

private:
    void OnClicked() { onTapped(questData); }

    Handle<Node> goNewMark_, goClearMark_, goEndMark_, goApHalfMark_, goExchangeMark_, goGachaMark_, goLockCover_;
    Handle<Text> periodText_, unlockText_;
    Handle<RewardIconView> rewardIcon_;
};

/// For main and member missions: a genre icon and texts.
class QuestListPlateA : public QuestListPlateBase {
public:
    void Bind(Fields& f) override;

private:
    bool ShowsPeriod() const override { return Const::QuestType(questData->questType) == Const::QuestType::Event; }
    void ShowPicture(bool ended) override;

    Handle<Image> questPanal_, questIcon_;
    Handle<Text> questName_, comment_, chapterText_;
    /// Running and ended.
    std::vector<Ref<Sprite>> swapQuestPanals_;
};

/// A banner. The arena's plate is this one in a template with fewer marks.
class QuestListPlateB : public QuestListPlateBase {
public:
    void Bind(Fields& f) override;

private:
    void ShowPicture(bool ended) override;

    Handle<Image> questBanner_;
};

/// For weekly missions: a banner with a button that lists the costumes to be won.
class QuestListPlateD : public QuestListPlateB {
public:
    void Bind(Fields& f) override;

private:
    void OnInfoClicked();
};

class QuestListContents : public Component {
public:
    QuestCallback onPanelTapped;

    /// Opens the page that holds `requestPageQuestId`, or else the first.
    void SetData(Const::QuestType questType, RefList<OrsolResponse::Quest> questData, int requestPageQuestId);

    void Bind(Fields& f) override;

private:
    Handle<PagedList> list_;
    /// The kinds A to D.
    std::vector<Ref<engine::Template>> goBasePanels_;
};

/// The quests of the category that `QuestArgments` names.
class QuestMissionSelect : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine QuestConnections(Const::QuestType questType, int charaId);
    void OnQuestTapped(Ref<OrsolResponse::Quest> quest);

    Handle<QuestListContents> listContents_;
    Handle<QuestCp> questCp_;
    Handle<QuestExchange> questExchange_;
    Handle<QuestHelp> questHelp_;
};
