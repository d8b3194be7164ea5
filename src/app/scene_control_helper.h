#pragma once

#include "app/scene_controller.h"

/// How screens change scene. A change releases the finished packs, resets the scripts and starts the new scene's
/// music. When the target is not available it shows the "not available" notice instead, changes nothing and returns
/// false. A change to the loading scene is judged by the scene that follows it, so fill in its argument first.
class SceneControlHelper {
public:
    /// Clears the back stack.
    static bool SceneChange(Kp::SceneID sceneId, bool releaseMemory = false);
    /// With `isNonStackSameScene`, pushing the current scene only reloads it.
    static bool PushScene(Kp::SceneID sceneId, bool isNonStackSameScene = false, bool releaseMemory = false);
    /// Does nothing when nothing is pushed.
    static bool PopScene();
    /// Lays down a back stack, the last id becoming the current one, without loading anything.
    static void SetScenes(const std::vector<Kp::SceneID>& scenes);

    /// Whether this client has the scene.
    static bool IsAvailable(Kp::SceneID sceneId);
    /// The same, showing the notice if not. Ask before a fade, an overlay or a request that only the change would end.
    static bool CheckAvailable(Kp::SceneID sceneId);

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
