#pragma once

#include "ui/widgets/animations.h"

class ButtonSpriteSwap;
class WhiteScrollBar;

namespace Diorama {

class Main;

/// Keeps the controls of both modes in step with the scene, and answers their buttons.
class UiUpdate : public Component {
public:
    void Bind(Fields& f) override;

private:
    void OnUpdate() override;
    void UpdateEditor();
    void UpdateViewer();

    void OnReturn();
    void OnHideUI(Handle<ButtonSpriteSwap> swap);
    void OnCameraMode();
    void OnCameraReset();
    void OnHelp();
    Routine OnProfile();
    Routine OnFollow();
    Routine OnIine();
    void OnShare();

    Handle<Main> main_;
    Handle<Slider> cameraDistanceSlider_, cameraDistanceSlider2_, cameraFovSlider_, controllerScaleSlider_,
        motionFrameSlider_;
    Handle<Text> title_, iineText_, cameraModeText_;
    Handle<Node> rootEditUI_, rootViewUI_, iineObject_, followObject_, profileObject_;
    std::vector<Handle<ButtonSpriteSwap>> lockSprites_;
    std::vector<Handle<Orsol::UI::HideUI>> hideUIs_;
    bool hideView_ = false;
};

/// The editor's top bar, with the room's cost. It shows while the player looks through things to place.
class ViewTop : public Orsol::UI::HideUI {
public:
    static constexpr float DRAW_TIME = 3, FLOAT_TIME = 0.3f;

    /// The cost of the entry that the player is looking at.
    int WhiteCost = 0;

    /// Makes it transparent at once.
    void Float() { drawTime_ = 0; }
    void Bind(Fields& f) override;

private:
    void OnUpdate() override;
    void OnLock();

    Handle<Main> main_;
    Handle<WhiteScrollBar> costBar_;
    Handle<Text> costText_;
    float drawTime_ = 0;
};

/// Shows the room's cost, and what it would be with an entry of `addedCost`.
void ShowCost(WhiteScrollBar& gauge, const Main& main, int addedCost, bool replacesBackground);

}  // namespace Diorama
