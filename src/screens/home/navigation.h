#pragma once

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"

// What the buttons of the home screen and the menus do.

inline void PlayOkSound() { orsol::SoundHelper::PlaySe(orsol::SoundHelper::SeID::Ok); }

inline void PushWithSound(Kp::SceneID scene) {
    SceneControlHelper::PushScene(scene);
    PlayOkSound();
}

/// Back from that scene then leads home.
inline void PushFromHome(Kp::SceneID scene) {
    if (!SceneControlHelper::CheckAvailable(scene)) return;
    SceneControlHelper::SetScenes({Kp::SceneID::HOME});
    SceneControlHelper::PushScene(scene);
}
