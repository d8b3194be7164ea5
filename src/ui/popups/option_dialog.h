#pragma once

#include "ui/popups/base_dialog.h"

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

/// The same controls as a popup, for the title screen.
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
