/*
 * Puts the engine's cameras and lights under script control and can return them to the settings of
 * their layout. `OnCreate` fetches the engine component and records its settings, so it has to run
 * before `Init`, which writes them back. Cameras also listen for scene changes to pick their
 * viewport. A further component ties a canvas to one of the script cameras.
 */
#include "stage/controller/camera_controller.h"

#include "app/init_game_setting.h"
#include "data/scene_id.h"
#include "engine/ui/canvas.h"
#include "stage/controller/layers.h"
#include "stage/dvn/dvn.h"

namespace orsol::controller {
namespace {
constexpr float kNearestClip = 0.01f;
}

ENGINE_COMPONENT(CameraController);
ENGINE_COMPONENT(Camera2DController);
ENGINE_COMPONENT(LightController);
ENGINE_COMPONENT(GraphicRaycastToDvnCamera);

void CameraController::Bind(Fields& f) {
    f("defaultVisible", defaultVisible_);
    f("originViewPort", originViewPort_);
}

void CameraController::OnCreate() {
    IsActive = true;
    camera_ = GetComponent<engine::Camera>();
    const auto& camera = *camera_;
    // Filled by position: the order must match the fields of `origin_`. Several neighbours are
    // plain floats, so a swap would compile without complaint.
    origin_ = {camera.clearFlags, camera.cullingMask, camera.fieldOfView,
               camera.depth,      camera.nearClip,    camera.farClip};
    Enable(defaultVisible_);
    engine::Scene::Changed().Add({this, &CameraController::OnSceneChanged});
}

void CameraController::OnSceneChanged(int, int newScene) {
    // Orthographic cameras keep their viewport through every scene change.
    if (!camera_ || camera_->orthographic) return;
    const bool fullScreen = newScene == static_cast<int>(Kp::SceneID::MEMBERVIEW);
    if (const auto root = InitGameSetting::Existing()) root->Block->SetActive(!fullScreen);
    camera_->viewport = fullScreen ? engine::Rect{0, 0, 1, 1} : originViewPort_;
}

void CameraController::Init() {
    Visible = defaultVisible_;
    BaseController::Init();
    camera_->backgroundColor = engine::Color::Black();
    SetFov(origin_.fov);
    SetCullingMask(origin_.cullingMask);
    SetClearFlags(origin_.clearFlags);
    Depth(origin_.depth);
    SetNearFar(origin_.near, origin_.far);
}

void CameraController::Enable(bool enable) {
    Visible = enable;
    camera_->SetEnabled(enable);
}

void CameraController::SetFov(float fov) {
    // The running change is ended first, or its next step would overwrite this value. That change
    // itself writes through `ShowFov`, which leaves the ownership alone.
    Owner(Channel::Fov).End();
    ShowFov(fov);
}

void CameraController::SetNearFar(float near, float far) {
    // A script that asks for a near plane of 0 gets 0.01.
    camera_->nearClip = std::max(kNearestClip, near);
    camera_->farClip = far;
}

void Camera2DController::Bind(Fields& f) {
    CameraController::Bind(f);
    f("canvas", canvas_);
}

void LightController::OnCreate() {
    IsActive = Visible = true;
    light_ = GetComponent<engine::Light>();
    defaultColor_ = light_->color;
}

void LightController::Init() {
    Visible = true;
    BaseController::Init();
    // The colour is the one light setting recorded at creation, so intensity, type and mask are
    // not reset here.
    SetColor(defaultColor_);
    SetTransform(Vec3(0), Vec3(0), Vec3(1));
}

void LightController::Enable(bool enable) {
    Visible = enable;
    SetActive(enable);
}

void LightController::Paint(engine::Color color) {
    BaseController::Paint(color);
    light_->color = color;
}

// Position, rotation and visibility of the other light stay its own.
void LightController::CopyTo(LightController& other) const {
    auto& light = *other.light_;
    light.color = light_->color;
    light.intensity = light_->intensity;
    light.type = light_->type;
    light.cullingMask = light_->cullingMask;
}

void GraphicRaycastToDvnCamera::Bind(Fields& f) {
    f("bank", bank_);
    f("planeDistance", planeDistance_);
}

void GraphicRaycastToDvnCamera::OnCreate() {
    // The component needs a canvas on the same node, as the result is used unchecked.
    auto& canvas = *GetComponent<engine::Canvas>();
    canvas.mode = engine::CanvasMode::Camera;
    // Looked up once, at creation, so the camera of this bank has to be there by then.
    canvas.camera = dvn::Stage().GetComponent<engine::Camera>(bank_, dvn::Type::Camera);
    canvas.planeDistance = planeDistance_;
    GetNode().SetLayerRecursively(kStageLayer);
}

}  // namespace orsol::controller
