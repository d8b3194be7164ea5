#pragma once

#include "ui/widgets/button_effects.h"
#include "ui/widgets/sliding_bar.h"

/// The bar across the top of the main screens: the player's values, the scene's title, and back and menu buttons.
class HeaderUI : public SlidingBar {
public:
    static constexpr float BarSize = 120;

    /// The scene's header; empty when it has none.
    static Handle<HeaderUI> GetComponent();
    /// Slide it out of view and back; nothing happens without one.
    static void Hide();
    static void Show();
    static void UpdateBarWidth(engine::RectTransform& bar, int currentValue, int maxValue);

    /// Replaces the pop of the back button, and its sound.
    Action onClickBackButton;

    /// Shows the player record anew, and the title that the layout gives, if any.
    void SetData();
    /// With an empty text the logo stands in place of the plate. The header has its layout's title from its creation,
    /// so a screen may call this from its `OnStart` on.
    void SetSceneTitle(const std::string& text);
    void UpdateUserName();
    void SoundButtonSpriteSwap(bool soundOn);

    void OnClickBackButton();
    void OnClickMenuButton();
    void OnClickSoundButton();
    void OnClickGemButton();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    /// AP or BP. The parent of `recoveryTimeText` is shown while the value recovers.
    struct Stamina {
        Handle<Text> text, recoveryTimeText;
        int max = 0;

        void Show(int value, int secondsToNext) const;
    };

    void ShowPlayer();

    Handle<Text> userNameText_, goldText_, gemText_, rankExpText_, rankText_;
    Handle<engine::RectTransform> transformApBar_, transformExpBar_;
    Handle<Node> goSoundButton_, goSceneTitle_, goLogo_, goBackButton_;
    Stamina ap_, bp_;
    std::string title_;
};

/// Only the sound and menu buttons.
class HeaderSimpleUI : public Component {
public:
    void OnClickMenuButton();
    void OnClickSoundButton();
    void SoundButtonSpriteSwap(bool soundOn) { goSoundButton_->SetSwapped(!soundOn); }

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Handle<ButtonSpriteSwap> goSoundButton_;
};
