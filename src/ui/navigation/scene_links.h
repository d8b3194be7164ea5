#pragma once

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"

// What buttons that lead to another scene do.

/// With `isNonStackSameScene`, Back does not lead from the scene to itself: for one that always shows the same.
inline void PushWithOk(Kp::SceneID scene, bool isNonStackSameScene = false) {
    PlayOk();
    SceneControlHelper::PushScene(scene, isNonStackSameScene);
}

/// Back from that scene then leads home.
inline void PushFromHome(Kp::SceneID scene) {
    SceneControlHelper::SetScenes({Kp::SceneID::HOME});
    SceneControlHelper::PushScene(scene);
}
