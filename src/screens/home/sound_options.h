#pragma once

#include "ui/popups/base_dialog.h"
#include "ui/widgets/tab_bar.h"

class ButtonSpriteSwap;

/// The controls of the sound and presentation settings. Changes are heard at once, and kept only by `Save`.
class SoundOptions : public Component {
public:
    /// Takes the controls' values into `OptionUtil` and stores them.
    void Save() const;
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void ShowSettings();
    void Listen();
    /// Each is named by the light type that it stands for.
    std::vector<Handle<Toggle>> LightToggles() const;

    Handle<Toggle> soundToggle_, effectsToggle_, gachaToggle_;
    Handle<Slider> bgmSlider_, seSlider_, voiceSlider_;
    Handle<Node> goCoverSound_, goCoverEffects_, lightToggleGroup_;
};

/// The sound options screen, which saves however it is left.
class MenuOptionSound : public Component {
public:
    void Bind(Fields& f) override { f("options", options_); }

protected:
    void OnDestroy() override;

private:
    Handle<SoundOptions> options_;
};

/// The same options on the title screen.
class OptionDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<OptionDialog> CreateDialog();
    void Save() { options_->Save(); }
    /// Makes the stored settings heard again.
    static void Revert();
    void Bind(Fields& f) override;

private:
    Handle<SoundOptions> options_;
};

/// The tabs of the two options screens.
class OptionMenuButtons : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void OnTabPressed(int index);

    Handle<TabBar> tabs_;
};
