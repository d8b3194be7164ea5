/*
 * Keeps the model of current and stacked scenes, and loads scenes one after another. The
 * controller's methods update the model at once and then start a routine, so the model can be
 * ahead of the screen. `SceneLoadWaiting` activates its scene by itself; `LoadLevelAsync` holds it
 * until `NextSceneActivation`. Both take turns through the same ticket counters.
 */
#include "app/scene_controller.h"

#include <ranges>

#include "app/ports.h"
#include "app/scene_control_helper.h"

using engine::NextFrame;
using Kp::SceneID;

namespace Kp {
namespace {
const engine::OnReset reset{[] { SceneControllerDesc::Instance() = {}; }};
}

SceneControllerDesc& SceneControllerDesc::Instance() {
    static SceneControllerDesc instance;
    return instance;
}

void SceneControllerDesc::Initialize() {
    // The `NON_SCENE` entry marks the bottom of the stack.
    sceneStack_ = {{SceneID::NON_SCENE, {}}};
    popBeforeSceneID_ = SceneID::NON_SCENE;
}

void SceneControllerDesc::SceneChange(SceneID sceneID) {
    Initialize();
    oldSceneID_ = std::exchange(currentSceneID_, sceneID);
}

void SceneControllerDesc::PushScene(SceneID sceneID) {
    sceneStack_.push_back({currentSceneID_, HandOver::Keep()});
    oldSceneID_ = std::exchange(currentSceneID_, sceneID);
    popBeforeSceneID_ = SceneID::NON_SCENE;
}

SceneID SceneControllerDesc::PopScene() {
    if (GetBeforeSceneID() == SceneID::NON_SCENE) return SceneID::NON_SCENE;
    // If B was pushed from A, A becomes current again and B is recorded both as the old scene and
    // as the one popped from.
    popBeforeSceneID_ = oldSceneID_ = std::exchange(currentSceneID_, sceneStack_.back().scene);
    // Has to run before `pop_back`, which destroys the entry that holds it.
    sceneStack_.back().handOver();
    sceneStack_.pop_back();
    return currentSceneID_;
}

std::vector<SceneID> SceneControllerDesc::GetStackScene() const {
    std::vector<SceneID> scenes;
    // Newest first: after a change to A and pushes of B and C, the result is B, A, `NON_SCENE`.
    for (const Entry& entry : sceneStack_ | std::views::reverse) scenes.push_back(entry.scene);
    return scenes;
}

}  // namespace Kp

ENGINE_COMPONENT(SceneController);
ENGINE_COMPONENT(SceneBlocker);

namespace {

/// A held load reports this once only its activation remains.
constexpr float kReadProgress = 0.9f;

Kp::SceneControllerDesc& Model() { return Kp::SceneControllerDesc::Instance(); }

}  // namespace

void SceneController::SceneChange(SceneID sceneID, Changed changeScene, bool releaseMemory) {
    Model().SceneChange(sceneID);
    StartRoutine(SceneLoadWaiting(sceneID, std::move(changeScene), releaseMemory));
}

void SceneController::PushScene(SceneID sceneID, Changed changeScene, bool isNonStackSameScene, bool releaseMemory) {
    // Skipping the push keeps a reload from stacking the scene on itself; the load below still
    // runs.
    if (!isNonStackSameScene || sceneID != Model().GetCurrentSceneID()) Model().PushScene(sceneID);
    StartRoutine(SceneLoadWaiting(sceneID, std::move(changeScene), releaseMemory));
}

SceneID SceneController::PopScene(Changed changeScene) {
    const auto sceneID = Model().PopScene();
    if (sceneID != SceneID::NON_SCENE) StartRoutine(SceneLoadWaiting(sceneID, std::move(changeScene), false));
    return sceneID;
}

void SceneController::SceneLoadAsync(SceneID sceneID) {
    Model().SceneChange(sceneID);
    StartRoutine(LoadLevelAsync(sceneID));
}

void SceneController::PushSceneLoadAsync(SceneID sceneID) {
    Model().PushScene(sceneID);
    StartRoutine(LoadLevelAsync(sceneID));
}

SceneID SceneController::PopSceneLoadAsync() {
    const auto sceneID = Model().PopScene();
    if (sceneID != SceneID::NON_SCENE) StartRoutine(LoadLevelAsync(sceneID));
    return sceneID;
}

void SceneController::NextSceneActivation() {
    if (loadAsyncOperation_) loadAsyncOperation_->allowActivation = true;
}

Routine SceneController::TakeTurn() {
    // With both counters at 4, the first caller gets ticket 4 and goes on at once. The next gets 5
    // and waits until the first raises `served_`. A routine that takes a ticket must therefore
    // raise it at its end, or later loads wait forever.
    const int ticket = issued_++;
    while (served_ != ticket) co_await NextFrame();
}

Routine SceneController::SceneLoadWaiting(SceneID sceneID, Changed changeScene, bool releaseMemory) {
    co_await TakeTurn();
    if (auto* stage = ScriptStage::Find()) stage->BeginSceneChange();
    co_await NextFrame();
    co_await NextFrame();
    // The id's number selects the scene to load, so the values of `SceneID` must match the
    // engine's scene numbers. The load is held back, which leaves time for the steps below.
    const auto load = engine::Scene::Load(static_cast<int>(sceneID), false);
    while (load->Progress() < kReadProgress) co_await NextFrame();
    load->allowActivation = true;
    if (releaseMemory) engine::BuiltIn().ForgetLoaded();
    // The callback, such as the choice of music, runs when the new scene is read but not yet
    // built.
    engine::Guarded("a scene change", [&] { changeScene(sceneID); });
    // The old scene's last moment: the new one is built at the very end of this frame.
    co_await engine::EndOfFrame();
    // Scripts are allowed again before the new scene is built, so that those it starts do run.
    if (auto* stage = ScriptStage::Find()) stage->EndSceneChange();
    while (!load->IsDone()) co_await NextFrame();
    co_await engine::EndOfFrame();
    // Raised only after the new scene's first frame has ended, so that the next change does not
    // cut into it.
    ++served_;
}

Routine SceneController::LoadLevelAsync(SceneID sceneID) {
    co_await TakeTurn();
    // Until `NextSceneActivation` is called, this load is not done and keeps its turn, so later
    // loads wait behind it.
    loadAsyncOperation_ = engine::Scene::Load(static_cast<int>(sceneID), false);
    while (!loadAsyncOperation_->IsDone()) co_await NextFrame();
    ++served_;
}

void SceneBlocker::OnLateUpdate() { goSceneBlock->SetActive(SceneControlHelper::IsLoading()); }
