/*
 * Turns the view by dragging and provides the two cameras of the VR story mode. InitCamera comes
 * first: it takes over the pose, lens and light of the staged scene. SwitchCamera, CowntDown and
 * Finish are routines for the caller to await in turn. The cyclops camera stays flat and lets
 * CameraThanRotate turn the view, while the native one loads a stereo device, hides the flat views
 * and counts down. Both switch under a full fade, and Finish undoes what SwitchCamera set up.
 */
#include "screens/story/vr_camera.h"

#include "engine/platform/input.h"
#include "engine/ui/ui.h"
#include "screens/story/vr_controller.h"
#include "screens/story/vr_device.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"

ENGINE_COMPONENT(CameraThanRotate);

void CameraThanRotate::TouchMoved(Kp::Touch::TouchInfoDesc desc) {
    constexpr float kPixelsPerDegree = 3;
    // Gestures also reach a receiver that is switched off, and would make the view jump when it is switched on.
    if (!IsActiveAndEnabled()) return;
    // A MovePoint of 30 gives a speed of 10. The fresh accel_ restarts the glide, so each movement
    // replaces the rest of the one before.
    speed_ = desc.MovePoint / kPixelsPerDegree;
    accel_.emplace();
}

void CameraThanRotate::OnUpdate() {
    if (!accel_) return;
    const Vec2 step = speed_ * accel_->Now();
    // Below the rest speed the glide is dropped, and later updates return at once.
    if (glm::length(step) <= dvn::Accel::kRestSpeed) return accel_.reset();
    Rotate(*rotateObject_, step);
    accel_->Update(-engine::Time::SmoothDelta());
}

// Pitch turns about the node's own right axis and yaw about the world's up axis, so dragging
// sideways doesn't tilt the horizon.
void CameraThanRotate::Rotate(Node& node, Vec2 delta) {
    constexpr float kPoleMargin = 5;
    const float pitch = -delta.y, yaw = delta.x;
    const Vec3 euler = node.LocalEuler();
    const Vec3 trial = engine::Euler(euler.x + pitch, euler.y + yaw, 0) * engine::kForward;
    const Vec3 level = engine::AngleAxis(euler.y, engine::kUp) * engine::kForward;
    // A trial direction that has swung over a pole points backwards, and its pitch is skipped; the
    // yaw still applies.
    if (glm::dot(level, trial) > 0) {
        const float fromUp = engine::Angle(engine::kUp, trial);
        // Zero between 5 and 175 degrees from up. From 170 with a pitch of 8, the trial is at 178,
        // the excess is 3, and a pitch of 5 stops the view at 175.
        const float excess = fromUp - engine::Clamp(fromUp, kPoleMargin, 180 - kPoleMargin);
        node.SetLocalRotation(node.LocalRotation() * engine::AngleAxis(pitch - excess, engine::kRight));
    }
    node.SetRotation(engine::AngleAxis(yaw, engine::kUp) * node.Rotation());
}

namespace orsol::controller {

using engine::NextFrame;

ENGINE_COMPONENT(VRCyclopsCamera);
ENGINE_COMPONENT(VRNativeCamera);

void VRCameraBase::Bind(Fields& f) {
    CameraController::Bind(f);
    f("light", light_);
}

void VRCameraBase::InitCamera(VRController& rig) {
    const auto& stage = dvn::Stage();
    rig_ = rig;
    cameraOrigin_ = stage.MainCamera();

    const auto source = stage.GetComponent<CameraController>(1, dvn::Type::Camera);
    SetFov(source->Fov());
    SetNearFar(source->Camera()->nearClip, source->Camera()->farClip);
    const Node& pose = source->GetNode();
    rig.SetTransform(pose.Position(), pose.EulerAngles(), pose.LocalScale());
    // The rig carries the whole pose, so a leftover local turn would be added on top of it.
    GetNode().SetLocalEuler(Vec3(0));

    const auto scriptLight = stage.GetComponent<LightController>(0, dvn::Type::Light);
    scriptLight->CopyTo(*light_);
    light_->GetNode().SetRotation(scriptLight->GetNode().Rotation());
    light_->Enable(true);
    // Last, because it copies this node's pose, which is right only after the rig and the local
    // turn are set.
    PlaceOrigin();
}

void VRCameraBase::PlaceOrigin() const {
    const Node& node = GetNode();
    // Does nothing after Remove has dropped the origin.
    if (cameraOrigin_) cameraOrigin_->SetTransform(node.Position(), node.EulerAngles(), node.LocalScale());
}

void VRCameraBase::SetFade(float alpha) { dvn::Utility::Fade(alpha); }

void VRCameraBase::Remove() {
    cameraOrigin_ = nullptr;
    light_->Enable(false);
}

void VRCyclopsCamera::Bind(Fields& f) {
    VRCameraBase::Bind(f);
    f("thanRotate", thanRotate_);
}

Routine VRCyclopsCamera::SwitchCamera() {
    SetFade(1);
    // The receiver ignores drags until it is enabled here.
    thanRotate_->SetEnabled(true);
    co_return;
}

Routine VRCyclopsCamera::CowntDown() { co_return; }

Routine VRCyclopsCamera::Finish() {
    thanRotate_->SetEnabled(false);
    Remove();
    co_return;
}

void VRNativeCamera::Bind(Fields& f) {
    VRCameraBase::Bind(f);
    f("device", device_);
    f("canvas", canvas_);
    f("covers", covers_);
    f("aroundImage", aroundImage_);
    f("countText", countText_);
}

// Each stage gets its own frame: the device is loaded before VR is enabled, and assets are
// unloaded while the fade hides the view. InitCamera must have run, as ShowFlatViews uses rig_.
Routine VRNativeCamera::SwitchCamera() {
    SetFade(1);
    ShowFlatViews(false);
    device_->FitCanvas(*canvas_);
    co_await NextFrame();
    device_->LoadDevice(VRDevice::kStereo);
    co_await NextFrame();
    device_->SetVREnabled(true);
    co_await NextFrame();
    dvn::Stage().UnloadAssets();
    co_await NextFrame();
}

Routine VRNativeCamera::CowntDown() {
    constexpr int kCounts = 10;
    ShowCount(true);
    for (int count = kCounts; count >= 1; --count) {
        countText_->text = engine::ToString(count);
        aroundImage_->fillAmount = 0;
        co_await NextFrame();
        while (aroundImage_->fillAmount < 1) {
            // Adds the frame time, so a ring takes about one second and the ten counts about ten.
            // The cap at 1 ends the loop on a full ring.
            aroundImage_->fillAmount = std::min(1.f, aroundImage_->fillAmount + engine::Time::SmoothDelta());
            co_await NextFrame();
        }
    }
    ShowCount(false);
}

Routine VRNativeCamera::Finish() {
    // Covers the view before the device is unloaded; the flat views return a frame later.
    Remove();
    device_->LoadDevice(VRDevice::kNone);
    co_await NextFrame();
    ShowFlatViews(true);
    co_await NextFrame();
}

void VRNativeCamera::SetFade(float alpha) {
    VRCameraBase::SetFade(alpha);
    // The covers follow the stage's fade, so both always get the same alpha.
    for (const auto& cover : covers_) cover->color.a = alpha;
}

void VRNativeCamera::Remove() {
    VRCameraBase::Remove();
    SetFade(1);
    ShowCount(false);
}

// rig_ is set by InitCamera, so a camera that was never used leaves the front camera alone.
// Existing() is asked before the stage is touched during teardown.
void VRNativeCamera::OnDestroy() {
    // The front camera outlives a story that fails, or ends, in the middle of the stereo view.
    if (rig_ && dvn::DvnManager::Existing()) dvn::Stage().SetVisible(0, dvn::Type::CameraFront, true);
}

void VRNativeCamera::ShowFlatViews(bool show) const {
    dvn::Stage().SetVisible(0, dvn::Type::CameraFront, show);
    rig_->UICamera->SetEnabled(show);
}

void VRNativeCamera::ShowCount(bool show) const {
    aroundImage_->SetActive(show);
    countText_->SetActive(show);
}

}  // namespace orsol::controller
