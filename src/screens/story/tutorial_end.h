#pragma once

#include "data/records/player.h"
#include "engine/ui/ui.h"
#include "stage/dvn/touch_event_data.h"
#include "ui/staging/script_driver.h"

class TutorialEndModelEvent;

/// The choice of a partner. The account is stored on the device only once the server has accepted it.
class TutorialEnd : public Component {
public:
    void ToDetailStep(int charaId);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void SetData(int charaId);
    void OnClickBack();
    Routine OnClickOk();
    Routine ConnectTurorialEnd(int charaId);
    void OnTapLast();
    void ShowPanel(const Handle<Node>& panel) const;

    Handle<Node> goSelect_, goDetail_, goLast_;
    std::vector<Handle<engine::Image>> charaNameImages_;
    Handle<engine::Text> charaName_, birthday_, constellation_, bloodType_, height_, description_, voice_;
    Handle<engine::Button> okButton_;
    Handle<TutorialEndModelEvent> modelEvent_;
    /// Absent when the character list lacks her.
    Ref<OrsolResponse::UserChara> selectChara_;
};

/// Stages the members of `GameData::tutorialCharaIds` and hears the touches on them.
class TutorialEndModelEvent : public ScriptDriver {
public:
    /// Back to the line-up.
    void SelectScript();
    /// Clears the stage.
    void FinishScript();

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine StageMembers();
    void OnGesture(const dvn::TouchEventData& event);
    void TouchBegan(const dvn::TouchEventData& event);
    Routine DetailScript(int bank, int charaId);

    Handle<TutorialEnd> tutorialEnd_;
    Handle<Node> loadingBlock_;
    Handle<engine::Image> loadingBar_;
    /// Of the member whose profile is shown.
    std::optional<int> selectedBank_;
};
