#pragma once

#include "data/scene_id.h"
#include "ui/widgets/button_effects.h"
#include "ui/widgets/sliding_bar.h"

/// The bar that leads from one screen of a member to the others.
class MemberMenuButtons : public SlidingBar {
public:
    /// Slide it out of view and back; nothing happens without one.
    static void Hide();
    static void Show();

    void OnClickCostumeButton();
    void OnClickLimitbreakButton() { Open(Kp::SceneID::MEMBERLIMITBREAK); }
    void OnClickGiftButton() { Open(Kp::SceneID::MEMBERGIVEITEM); }
    void OnClickViewButton();

    void Bind(Fields& f) override;

protected:
    void OnStart() override { SetTabButtonActive(); }
    void OnUpdate() override;

private:
    void SetTabButtonActive();
    void ShowLimitbreakNorice(bool show) { goLimitbreakNotice_->SetActive(show); }
    bool Open(Kp::SceneID scene);

    Handle<Node> goLimitbreakNotice_;
    Handle<ButtonSpriteSwap> giftTab_, limitbreakTab_;
};

/// Clears the screen for a member's reaction, or brings it back: a screen's own panels, and the three bars.
void ShowMemberScreen(const std::vector<Handle<Node>>& panels, bool show);
