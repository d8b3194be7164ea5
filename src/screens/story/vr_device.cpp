/*
 * Lets the mouse stand in for a head-mounted viewer. LoadDevice has to accept the stereo name
 * before SetVREnabled can start it; from then on OnUpdate turns the node towards the pointer's
 * offset from ahead_.
 */
#include "screens/story/vr_device.h"

#include "engine/platform/input.h"
#include "engine/render/camera.h"

ENGINE_COMPONENT(VRDevice);

void VRDevice::Bind(Fields& f) {
    f("eyes", eyes_);
    f("stereoView", stereoView_);
}

Quat VRDevice::Attitude(Vec2 offset) {
    // Degrees for a sweep across the whole screen.
    constexpr Vec2 kSweep{240, 120};
    constexpr float kSteepest = 85;
    // An offset of half the screen each way gives 120 degrees of yaw and 60 of pitch; a full
    // height would give 120 and is held at 85.
    const Vec2 turn = offset / engine::kScreenSize * kSweep;
    return engine::Euler(engine::Clamp(-turn.y, -kSteepest, kSteepest), turn.x, 0);
}

void VRDevice::LoadDevice(std::string_view name) {
    loaded_ = name == kStereo;
    if (!loaded_) SetVREnabled(false);
}

void VRDevice::SetVREnabled(bool enable) {
    running_ = enable && loaded_;
    const auto camera = GetComponent<engine::Camera>();
    camera->SetEnabled(!running_);
    stereoView_->SetActive(running_);
    // The eyes copy the lens only here, so a later change to the camera reaches them at the next
    // call.
    for (const auto& eye : eyes_) {
        eye->fieldOfView = camera->fieldOfView;
        eye->nearClip = camera->nearClip;
        eye->farClip = camera->farClip;
    }
    ahead_ = engine::kScreenSize / 2.f;
    GetNode().SetLocalEuler(Vec3(0));
}

void VRDevice::Recenter() { ahead_ = engine::Input::PointerPosition(); }

void VRDevice::FitCanvas(Node& canvas) const {
    constexpr float kDistance = 0.31f;
    const float scale = GetComponent<engine::Camera>()->ViewHeightAt(kDistance) / engine::kScreenSize.y;
    canvas.GetRect().SetSize(engine::kScreenSize);
    canvas.SetLocalPosition({0, 0, kDistance});
    canvas.SetLocalScale({scale, scale, 1});
}

void VRDevice::OnUpdate() {
    // The share of the remaining turn that each frame makes, which smooths the mouse's steps.
    constexpr float kFollow = 0.25f;
    if (!running_) return;
    const Quat wanted = Attitude(engine::Input::PointerPosition() - ahead_);
    // The step is per frame, not per second: after four frames about 32 percent of a turn remains.
    GetNode().SetLocalRotation(engine::Slerp(GetNode().LocalRotation(), wanted, kFollow));
}
