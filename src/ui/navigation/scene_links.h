#pragma once

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"

// What buttons that lead to another scene do.

inline void PushWithOk(Kp::SceneID scene) {
    PlayOk();
    SceneControlHelper::PushScene(scene);
}

/// Back from that scene then leads home.
inline void PushFromHome(Kp::SceneID scene) {
    SceneControlHelper::SetScenes({Kp::SceneID::HOME});
    SceneControlHelper::PushScene(scene);
}
