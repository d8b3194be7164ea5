#pragma once

#include "data/records/quest.h"
#include "ui/popups/base_dialog.h"

/// The costumes that a quest can give. It fills itself when the server has answered.
class MissionInfoDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<MissionInfoDialog> CreateDialog(const OrsolResponse::Quest& quest);

    void SetData(const OrsolResponse::QuestInfo& info);
    void Bind(Fields& f) override;

private:
    Routine GetMissionInfo(int questType, int missionID);

    Handle<Node> itemObject_, itemRoot_;
};

/// One row of that popup; a tap shows the costume's options.
class MissionInfoCostume : public Component {
public:
    void SetData(Ref<OrsolResponse::QuestCostumeInfo> costume);
    void Bind(Fields& f) override;

private:
    void OnClicked();

    Handle<Node> iconRoot_;
    Handle<Text> stageText_, costumeText_, mainText_;
    Ref<OrsolResponse::QuestCostumeInfo> costume_;
};

class MissionInfoCostumeOptionDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<MissionInfoCostumeOptionDialog> CreateDialog(const OrsolResponse::QuestCostumeInfo& costume);

    void Bind(Fields& f) override;

private:
    Handle<Text> optionsText_;
};
