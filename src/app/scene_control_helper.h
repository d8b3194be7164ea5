#pragma once

#include "app/scene_controller.h"

/// How screens change scene. A change releases the finished packs, resets the scripts and starts the new scene's
/// music.
class SceneControlHelper {
public:
    /// Clears the back stack.
    static void SceneChange(Kp::SceneID sceneId, bool releaseMemory = false);
    /// With `isNonStackSameScene`, pushing the current scene only reloads it.
    static void PushScene(Kp::SceneID sceneId, bool isNonStackSameScene = false, bool releaseMemory = false);
    /// Does nothing when nothing is pushed.
    static void PopScene();
    /// Lays down a back stack, the last id becoming the current one, without loading anything.
    static void SetScenes(const std::vector<Kp::SceneID>& scenes);

    static void SceneReset();
    static void PlayBgm(Kp::SceneID sceneId);

    static bool IsLoading();
    static Kp::SceneID GetCurrentSceneID() { return Model().GetCurrentSceneID(); }
    static Kp::SceneID GetBeforeSceneID() { return Model().GetBeforeSceneID(); }
    static Kp::SceneID GetPopBeforeSceneID() { return Model().GetPopBeforeSceneID(); }
    static Kp::SceneID GetOldSceneID() { return Model().GetOldSceneID(); }
    static Handle<::SceneController> SceneController();

private:
    static Kp::SceneControllerDesc& Model() { return Kp::SceneControllerDesc::Instance(); }
};
