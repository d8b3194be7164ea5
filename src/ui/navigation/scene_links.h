#pragma once

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"

// What buttons that lead to another scene do.

/// With `isAlwaysAlike`, Back does not lead from that scene to the same one.
inline void PushWithOk(Kp::SceneID scene, bool isAlwaysAlike = false) {
    PlayOk();
    SceneControlHelper::PushScene(scene, isAlwaysAlike);
}

/// Back from that scene then leads home.
inline void PushFromHome(Kp::SceneID scene) {
    SceneControlHelper::SetScenes({Kp::SceneID::HOME});
    SceneControlHelper::PushScene(scene);
}
