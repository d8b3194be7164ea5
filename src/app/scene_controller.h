#pragma once

#include "data/hand_over.h"
#include "data/scene_id.h"
#include "engine/engine.h"

namespace Kp {

/// The back stack. It changes when a scene is asked for, ahead of the load. Each entry keeps the hand-overs of its
/// scene.
class SceneControllerDesc {
public:
    static SceneControllerDesc& Instance();

    /// Empties the stack.
    void Initialize();
    void SceneChange(SceneID sceneID);
    void PushScene(SceneID sceneID);
    /// Returns the new current scene, whose hand-overs are then as it left them; with nothing pushed, changes nothing
    /// and returns NON_SCENE.
    SceneID PopScene();

    /// Where a pop leads; NON_SCENE when nothing is pushed.
    SceneID GetBeforeSceneID() const { return sceneStack_.back().scene; }
    /// Top first, ending with NON_SCENE.
    std::vector<SceneID> GetStackScene() const;
    SceneID GetCurrentSceneID() const { return currentSceneID_; }
    /// The scene that was left, if the last change was a pop.
    SceneID GetPopBeforeSceneID() const { return popBeforeSceneID_; }
    /// The scene before the last change of any kind.
    SceneID GetOldSceneID() const { return oldSceneID_; }

private:
    struct Entry {
        SceneID scene;
        HandOver::Restore handOver;
    };

    std::vector<Entry> sceneStack_{{SceneID::NON_SCENE, {}}};
    SceneID currentSceneID_ = SceneID::BOOT;
    SceneID popBeforeSceneID_ = SceneID::NON_SCENE;
    SceneID oldSceneID_ = SceneID::NON_SCENE;
};

}  // namespace Kp

/// Loads scenes one after the other, in the order asked. Screens go through `SceneControlHelper`.
class SceneController : public Component {
public:
    using Changed = Callback<Kp::SceneID>;

    void SceneChange(Kp::SceneID sceneID, Changed changeScene, bool releaseMemory);
    void PushScene(Kp::SceneID sceneID, Changed changeScene, bool isNonStackSameScene, bool releaseMemory);
    Kp::SceneID PopScene(Changed changeScene);
    bool IsLoading() const { return served_ != issued_; }

    /// These load a scene and hold it back until `NextSceneActivation`.
    void SceneLoadAsync(Kp::SceneID sceneID);
    void PushSceneLoadAsync(Kp::SceneID sceneID);
    Kp::SceneID PopSceneLoadAsync();
    void NextSceneActivation();

private:
    Routine SceneLoadWaiting(Kp::SceneID sceneID, Changed changeScene, bool releaseMemory);
    Routine LoadLevelAsync(Kp::SceneID sceneID);
    Routine TakeTurn();

    int issued_ = 0, served_ = 0;
    Ref<engine::SceneLoad> loadAsyncOperation_;
};

/// Shows a cover while a scene change is under way.
class SceneBlocker : public Component {
public:
    Handle<Node> goSceneBlock;
    void Bind(Fields& f) override { f("goSceneBlock", goSceneBlock); }

protected:
    void OnLateUpdate() override;
};
