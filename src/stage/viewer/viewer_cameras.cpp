/*
 * Moves cameras and the nodes they look at from touches, the mouse wheel and a gamepad, once per
 * frame. CameraRotate splits the work: its touch callbacks only record a move and restart the
 * acceleration, and OnUpdate applies that move until it has died down. The other components read
 * their input directly in OnUpdate and keep between frames just what they must compare with, such
 * as the last buttons or the last finger distance.
 */
#include "stage/viewer/viewer_cameras.h"

#include "stage/dvn/dvn.h"

using engine::Input;
using engine::Time;
using Kp::Touch::TouchInfoDesc;

ENGINE_COMPONENT(CameraRotate);
ENGINE_COMPONENT(VRCameraRotate);
ENGINE_COMPONENT(ObservationCamera);
ENGINE_COMPONENT(LookAt);

namespace {

// The whole range of the angle between up and the line of sight, so these orbits add no limit of
// their own.
constexpr float kAnyPitchMin = 0, kAnyPitchMax = 180;

void Shift(Node& node, Vec3 by) { node.SetPosition(node.Position() + by); }

// The count may grow without end, as the remainder picks the node: with three nodes, 4 shows index
// 1. An empty list never enters the loop, so there is no division by zero.
void ShowOnly(const std::vector<Handle<Node>>& nodes, std::size_t count) {
    for (std::size_t i = 0; i < nodes.size(); ++i) nodes[i]->SetActive(i == count % nodes.size());
}

}  // namespace

void CameraRotate::Bind(Fields& f) {
    f.Optional("camera", camera_);
    f("centerTarget", centerTarget_);
    f("range", range_);
    f("offset", offset_);
    // Pinch has two overloads, and the cast picks the one that takes a value from 0 to 1.
    f.Handler("Pinch", this, static_cast<void (CameraRotate::*)(float)>(&CameraRotate::Pinch));
}

void CameraRotate::OnStart() {
    if (!camera_) camera_ = dvn::Stage().GetComponent<engine::Camera>(0, dvn::Type::Camera);
}

void CameraRotate::TouchMoved(TouchInfoDesc desc) {
    move_ = desc.MovePoint / 3.f;
    panning_ = false;
    // A fresh Accel replaces the one still running, so each touch event starts the motion anew
    // instead of adding to it.
    accel_.emplace();
}

// No one-finger touch need come first: the right button puts both fingers down at once.
void CameraRotate::DoubleMoved(TouchInfoDesc desc) {
    move_ = desc.MovePoint * Time::SmoothDelta() / 6.f;
    panning_ = true;
    accel_.emplace();
}

void CameraRotate::Pinch(TouchInfoDesc desc) {
    // Both overloads of Pinch zoom by the field of view and leave the camera where it is, so the
    // orbit distance does not change.
    camera_->fieldOfView = dvn::Extension::ClampAdd(desc.PinchLength, camera_->fieldOfView, FOV_MIN, FOV_MAX);
}

void CameraRotate::OnUpdate() {
    if (!accel_) return;
    const Vec3 step(move_ * accel_->Now(), 0), center = centerTarget_->Position();
    // Ends the motion once the scaled step is no longer than the rest speed. From then on the
    // check above skips the work until the next touch.
    if (glm::length(step) <= dvn::Accel::kRestSpeed) return accel_.reset();
    if (panning_)
        Shift(*centerTarget_, dvn::Utility::TranslateLookPos(step, camera_->GetNode(), center, range_, offset_, true));
    else
        dvn::Utility::RotateByLookPos(step, camera_->GetNode(), center, kAnyPitchMin, kAnyPitchMax);
    accel_->Update(-Time::SmoothDelta());
}

void VRCameraRotate::Bind(Fields& f) {
    f("camera", camera_);
    f("target", target_);
    f("cameraReal", cameraReal_);
    f("canvas", canvas_);
    f("charas", charas_);
    f("rooms", rooms_);
}

void VRCameraRotate::OnUpdate() {
    Steer(engine::Gamepad::Read());
    FollowMouse();
}

void VRCameraRotate::Steer(const engine::Gamepad& pad) {
    constexpr int kToggleCanvas = 1, kNextChara = 6, kNextRoom = 7;
    // Keeps the buttons that are down now and were not down in the frame before, while storing the
    // new state. With 0010 before and 0110 now the result is 0100, so holding a button acts once.
    const auto pressed = pad.buttons & ~std::exchange(before_, pad).buttons;
    if (pressed[kToggleCanvas]) canvas_->SetActive(!canvas_->IsActiveSelf());
    // The counter starts at 0 and is raised first, so the first press shows index 1.
    if (pressed[kNextChara]) ShowOnly(charas_, ++cntChara_);
    if (pressed[kNextRoom]) ShowOnly(rooms_, ++cntRoom_);

    const Vec2 walk = pad.leftStick * Time::SmoothDelta(), slide = pad.rightStick * Time::SmoothDelta();
    Shift(*camera_, cameraReal_->Forward() * walk.y);
    // Rotating about its own position turns the rig on the spot. The slide below comes after it
    // and so follows the turned axes.
    camera_->RotateAround(camera_->Position(), camera_->Up(), walk.x);
    Shift(*camera_, camera_->Right() * slide.x + camera_->Up() * slide.y);
}

void VRCameraRotate::FollowMouse() {
    constexpr float kAxisPerUnit = 0.1f, kAxisPerNotch = 0.1f, kOrbitSpeed = 180, kNearest = 0.95f, kFarthest = 3.9f;
    const auto touches = Input::Touches();
    const Vec2 drag = touches.empty() ? Vec2(0) : touches[0].delta * kAxisPerUnit * Time::SmoothDelta();
    const Vec3 target = target_->Position();
    if (touches.size() == 1) {
        dvn::Utility::RotateByLookPos(Vec3(drag * kOrbitSpeed, 0), *camera_, target, kAnyPitchMin, kAnyPitchMax);
    } else if (touches.size() == 2) {
        const Vec3 move = camera_->Right() * drag.x + camera_->Up() * drag.y;
        Shift(*target_, move);
        Shift(*camera_, move);
    }
    if (Input::Wheel() == 0) return;
    const Vec3 away = camera_->Position() - target;
    // One notch changes the distance by a tenth: from 2, a wheel of 1 gives 1.8 and -1 gives 2.2.
    // From 3.8, -1 would give 4.18 and is held at 3.9.
    const float distance = engine::Clamp(glm::length(away) * (1 - Input::Wheel() * kAxisPerNotch), kNearest, kFarthest);
    camera_->SetPosition(target + engine::Normalize(away) * distance);
    Input::ConsumeWheel();
}

void ObservationCamera::Bind(Fields& f) {
    f("camera", camera_);
    f("isAutoRotate", isAutoRotate_);
    f("minCameraAngleX", minCameraAngleX_);
    f("maxCameraAngleX", maxCameraAngleX_);
    f("swipeTurnSpeed", swipeTurnSpeed_);
    f("pinchZoomSpeed", pinchZoomSpeed_);
    f("autoRotateSpeed", autoRotateSpeed_);
}

void ObservationCamera::OnUpdate() {
    constexpr float kZoomPerUnit = 0.05f;
    const auto touches = Input::Touches();
    // The first touch ends the automatic turning for good; lifting the finger does not bring it
    // back.
    if (!touches.empty()) isAutoRotate_ = false;
    if (isAutoRotate_) {
        const Vec3 angles = GetNode().EulerAngles();
        GetNode().SetEulerAngles({angles.x, angles.y - Time::Delta() * autoRotateSpeed_, 0});
    }
    if (touches.size() == 1) Turn(touches[0].delta);
    // Forgetting the distance whenever there are not two fingers keeps the next pinch from being
    // measured against an old one.
    if (touches.size() != 2) return pinchDistance_.reset();

    const float distance = glm::distance(touches[0].position, touches[1].position);
    // In the first frame of a pinch there is no earlier distance, so the spread is 0 and the
    // camera does not jump. Going from 100 to 120 gives 20, which at the default speed moves it by
    // 20 * 100 * 0.05 = 100.
    const float spread = distance - std::exchange(pinchDistance_, distance).value_or(distance);
    camera_->SetLocalPosition(camera_->LocalPosition() + engine::kForward * spread * pinchZoomSpeed_ * kZoomPerUnit);
}

void ObservationCamera::Turn(Vec2 drag) {
    constexpr float kDegreesPerUnit = 0.01f, kWrapMargin = 10;
    drag *= swipeTurnSpeed_ * kDegreesPerUnit;
    const Vec3 angles = GetNode().EulerAngles();
    const float pitch = angles.x - drag.y;
    // Angles just below level are written near 360, hence two ranges; the margin lets a step cross
    // 0 or 360. With the defaults, 5 - 8 = -3 passes, but 18 + 5 = 23 does not. A refused step is
    // dropped whole, not cut to the limit, while the yaw still turns.
    const bool allowed = (pitch >= -kWrapMargin && pitch <= maxCameraAngleX_) ||
                         (pitch >= minCameraAngleX_ && pitch <= 360 + kWrapMargin);
    GetNode().SetEulerAngles({allowed ? pitch : angles.x, angles.y + drag.x, 0});
}

void LookAt::OnUpdate() {
    if (target_) GetNode().LookAt(target_->Position());
}
