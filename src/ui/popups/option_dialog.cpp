/*
 * Fills the sound and presentation controls from `OptionUtil`, lets the sound controls act on the
 * sound manager while the player moves them, and writes all of them back in `Save`. The dialog
 * only wraps this component: its button leads to `Save`, and `Revert` has the sound manager load
 * its settings again.
 */
#include "ui/popups/option_dialog.h"

#include "app/option_util.h"
#include "kp/sound_manager.h"

using Kp::SoundManager;
using Orsol::UI::ButtonArgment;

ENGINE_COMPONENT(SoundOptions);
ENGINE_COMPONENT(OptionDialog);

void SoundOptions::Bind(Fields& f) {
    f("soundToggle", soundToggle_);
    f("bgmSlider", bgmSlider_);
    f("seSlider", seSlider_);
    f("voiceSlider", voiceSlider_);
    f("goCoverSound", goCoverSound_);
    f("effectsToggle", effectsToggle_);
    f("gachaToggle", gachaToggle_);
    f("goCoverEffects", goCoverEffects_);
    f("lightToggleGroup", lightToggleGroup_);
}

void SoundOptions::OnCreate() {
    // The values go in before the listeners are attached. The other way round, setting a control
    // could play the OK sound or change the volume as if the player had done it.
    ShowSettings();
    Listen();
}

std::vector<Handle<Toggle>> SoundOptions::LightToggles() const { return lightToggleGroup_->GetAllInChildren<Toggle>(); }

void SoundOptions::ShowSettings() {
    soundToggle_->SetOn(OptionUtil::SoundFlag);
    bgmSlider_->SetValue(OptionUtil::BgmVolume);
    seSlider_->SetValue(OptionUtil::SeVolume);
    voiceSlider_->SetValue(OptionUtil::VoiceVolume);
    effectsToggle_->SetOn(OptionUtil::EffectsFlag);
    gachaToggle_->SetOn(OptionUtil::GachaEffectsFlag);
    goCoverSound_->SetActive(!OptionUtil::SoundFlag);
    goCoverEffects_->SetActive(!OptionUtil::EffectsFlag);
    // A stored type that matches no name leaves the toggles as the prefab has them.
    for (const auto& toggle : LightToggles())
        if (toggle->GetNode().Name() == engine::ToString(OptionUtil::LightType)) toggle->SetOn(true);
}

void SoundOptions::Listen() {
    // The toggle says whether sound is on and `Mute` whether it is off, hence the negation. The
    // cover shows while sound is off.
    const auto switchSound = [this](bool on) {
        SoundManager::Instance()->Mute(!on);
        goCoverSound_->SetActive(!on);
    };
    soundToggle_->onValueChanged.Add({this, switchSound});
    effectsToggle_->onValueChanged.Add({this, [this](bool on) { goCoverEffects_->SetActive(!on); }});
    for (const auto& toggle : {soundToggle_, effectsToggle_, gachaToggle_})
        toggle->onValueChanged.Add({this, [](bool) { PlayOk(); }});
    // A choice in the group turns one toggle on and another off. Only the one turned on plays the
    // sound, or a single tap would be heard twice.
    const auto soundIfChosen = [](bool on) {
        if (on) PlayOk();
    };
    for (const auto& toggle : LightToggles()) toggle->onValueChanged.Add({this, soundIfChosen});

    // The listener outlives this call, so it keeps its own copy of `channel`.
    const auto follow = [this](Slider& slider, SoundManager::Type channel) {
        slider.onValueChanged.Add(
            {this, [channel](float volume) { SoundManager::Instance()->SetVolume(channel, volume); }});
    };
    follow(*bgmSlider_, SoundManager::Type::Bgm);
    follow(*seSlider_, SoundManager::Type::Se);
    follow(*voiceSlider_, SoundManager::Type::Voice);
}

void SoundOptions::Save() const {
    OptionUtil::SoundFlag = soundToggle_->IsOn();
    OptionUtil::BgmVolume = bgmSlider_->Value();
    OptionUtil::SeVolume = seSlider_->Value();
    OptionUtil::VoiceVolume = voiceSlider_->Value();
    OptionUtil::EffectsFlag = effectsToggle_->IsOn();
    OptionUtil::GachaEffectsFlag = gachaToggle_->IsOn();
    // The names have to begin with a number, since `std::stoi` throws otherwise. With no toggle
    // on, the earlier type stays.
    for (const auto& toggle : LightToggles())
        if (toggle->IsOn()) OptionUtil::LightType = std::stoi(toggle->GetNode().Name());
    OptionUtil::Save();
    // Comes after the settings are stored, so that the manager picks up the new ones.
    if (const auto sound = SoundManager::Existing()) sound->Load();
}

Handle<OptionDialog> OptionDialog::CreateDialog() {
    const auto dialog = LoadTemplate<OptionDialog>("Prefabs/OptionDialog");
    dialog->Create("", {ButtonArgment::Ok({dialog.Get(), &OptionDialog::Save}, "閉じる")});
    return dialog;
}

void OptionDialog::Revert() { SoundManager::Instance()->Load(); }

void OptionDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("options", options_);
}
