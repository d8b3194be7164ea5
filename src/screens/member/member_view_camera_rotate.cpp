/*
 * Moves the stage's camera by way of a work node: drags act on that node and the target it looks
 * at, and each update copies its pose to the camera, adding the sideways roll if chosen. A drag
 * only stores a step and starts its inertia; Glide then applies the step frame by frame until it
 * falls below the rest speed.
 */
#include "screens/member/member_view_camera_rotate.h"

#include "stage/dvn/dvn.h"

namespace orsol::controller {
namespace {

constexpr float kFovMin = 25, kFovMax = 40;
constexpr float kSidewaysRoll = -90;
/// Between straight up and the line of sight: the camera always looks down by 20 degrees or more.
constexpr float kPitchMin = 110, kPitchMax = 180;

}  // namespace

ENGINE_COMPONENT(MemberViewCameraRotate);

void MemberViewCameraRotate::Bind(Fields& f) {
    f("centerTarget", centerTarget_);
    f("cameraWorkPos", cameraWorkPos_);
    f("slider", slider_);
    f("range", range_);
    f("offset", offset_);
    f.Handler("SetRotation", this, &MemberViewCameraRotate::SetRotation);
}

void MemberViewCameraRotate::OnStart() {
    camera_ = dvn::Stage().MainCamera();
    const Node& camera = camera_->GetNode();
    cameraWorkPos_->SetPosition(camera.Position());
    cameraWorkPos_->SetRotation(camera.Rotation());
}

void MemberViewCameraRotate::OnUpdate() {
    // Silent, so that showing the present zoom doesn't come back as a change made by the player.
    slider_->SetValueSilently(GetDistance());
    Node& camera = camera_->GetNode();
    camera.SetPosition(cameraWorkPos_->Position());
    // The roll stays off the work node, so orbiting and panning can reckon with an upright view.
    camera.SetRotation(cameraWorkPos_->Rotation() * engine::Euler(0, 0, rotationRight_ ? kSidewaysRoll : 0));
    if (accel_) Glide();
}

void MemberViewCameraRotate::Glide() {
    const Vec3 step(move_ * accel_->Now(), 0);
    if (glm::length(step) < dvn::Accel::kRestSpeed) return accel_.reset();
    const Vec3 target = centerTarget_->Position();
    if (orbits_)
        dvn::Utility::RotateByLookPos(step, *cameraWorkPos_, target, kPitchMin, kPitchMax);
    else
        centerTarget_->SetPosition(
            target + dvn::Utility::TranslateLookPos(step, *cameraWorkPos_, target, range_, offset_, false));
    accel_->Update(-engine::Time::SmoothDelta());
}

void MemberViewCameraRotate::Drag(Vec2 move, bool orbits) {
    constexpr float kOrbitDivisor = 3, kPanDivisor = 6;
    if (!camera_) return;
    // On its side, the view's axes no longer match the finger's: a drag of (10, 0) becomes (0,
    // -10).
    if (rotationRight_) move = {move.y, -move.x};
    move_ = orbits ? move / kOrbitDivisor : move * engine::Time::SmoothDelta() / kPanDivisor;
    orbits_ = orbits;
    accel_.emplace();
}

void MemberViewCameraRotate::Pinch(Kp::Touch::TouchInfoDesc desc) {
    if (camera_) camera_->SetFov(dvn::Extension::ClampAdd(desc.PinchLength, camera_->Fov(), kFovMin, kFovMax));
}

void MemberViewCameraRotate::Pinch(float value) {
    // 0 gives 25 degrees, 0.5 gives 32.5 and 1 gives 40; GetDistance is the inverse.
    if (camera_) camera_->SetFov(engine::Lerp(kFovMin, kFovMax, engine::Clamp01(value)));
}

float MemberViewCameraRotate::GetDistance() const { return engine::InverseLerp(kFovMin, kFovMax, camera_->Fov()); }

}  // namespace orsol::controller
