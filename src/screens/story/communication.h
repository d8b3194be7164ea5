#pragma once

#include "app/now_loading.h"
#include "stage/dvn/words.h"
#include "ui/widgets/animations.h"

class ButtonSpriteSwap;

namespace dvn {
class DvnMain;
class VariableData;
}  // namespace dvn

namespace orsol::controller {
class VRController;
}

/// Switches the free camera on and off. It slides in when it is made.
class ViewerButton : public Orsol::UI::HideUI {
public:
    Action ButtonAction;
    Handle<HideUI> HelpWindow;

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnButton() { ButtonAction(); }
};

/// Plays `CommunicationArgments::script` and then goes back, with `isClear` set whether it was read or skipped.
/// It opens the loading overlay, which the script must close.
class Communication : public Component {
public:
    Routine OnSkipButton();
    void OnAutoButton();
    void OnVisibleButton();
    void OnViewerButton();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void Skip();
    void CommunicationEnd();
    /// The script offers a free camera, or takes it away.
    void ViewerAction(bool offered);
    void SetViewerMode(bool on);
    Routine VREventStart(dvn::Words fields, Handle<dvn::VariableData> variables);

    Handle<ButtonSpriteSwap> visibleButtonSwap_, autoButtonSwap_, viewerButtonSwap_;
    Handle<Node> uiRoot_;
    Handle<orsol::controller::VRController> vrController_;
    /// The sliding panels of the layout, among them the one that holds the hide button.
    std::vector<Handle<Orsol::UI::HideUI>> hideUis_;
    /// Lifts the overlay if the scene is left before it is ready.
    std::optional<NowLoading::Guard> loading_;
    Handle<Orsol::UI::HideUI> visiblePanel_;
    /// Made when it is first needed.
    Handle<ViewerButton> viewerButton_;
    /// Absent once its end has been handled.
    Ref<dvn::DvnMain> scriptMain_;
    bool isAuto_ = false, isViewerOffered_ = false;
};
