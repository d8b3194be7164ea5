/*
 * Drives two independent stereo rigs. One loads and enables a headset device and fades its covers;
 * the other turns a head node after the pointer each frame, hands its angles on to three nodes,
 * and works out how far the left eye can see through the viewer's lenses. The optics are plain
 * calculations on `viewer`, which must be filled in before they are used.
 */
#include "screens/story/eye_controller.h"

#include "engine/platform/input.h"
#include "engine/ui/graphic.h"
#include "screens/story/vr_device.h"

namespace orsol::controller {

ENGINE_COMPONENT(VRNativeController);
ENGINE_COMPONENT(EyeController);

void VRNativeController::Bind(Fields& f) {
    f("device", device_);
    f("canvas", canvas_);
    f("covers", covers_);
}

void VRNativeController::InitCamera() { device_->FitCanvas(*canvas_); }

void VRNativeController::SetAlpha(float alpha) {
    for (const auto& cover : covers_) cover->color.a = alpha;
}

void VRNativeController::Begin() {
    InitCamera();
    device_->LoadDevice(VRDevice::kStereo);
    device_->SetVREnabled(true);
}

void VRNativeController::Finish() { device_->LoadDevice(VRDevice::kNone); }

void VRNativeController::OnUpdate() {
    for (const auto& stroke : engine::Input::KeyStrokes())
        if (engine::EqualsIgnoreCase(stroke.text, "r")) device_->Recenter();
}

// Evaluates r(1 + c0·r² + c1·r⁴ + …) from the last coefficient back. With coefficients 0.5 and
// 0.25 and r = 2, the sum goes 1, then 6, and the result is 14. Without coefficients r comes back
// unchanged.
float EyeController::Distortion::distort(float r) const {
    float sum = 0;
    for (auto term = coef.rbegin(); term != coef.rend(); ++term) sum = r * r * (sum + *term);
    return (1 + sum) * r;
}

void EyeController::Bind(Fields& f) {
    f("left", left_);
    f("right", right_);
    f("dummyVR", dummyVR_);
    f("x", x_);
    f("y", y_);
    f("z", z_);
}

void EyeController::OnStart() {
    constexpr float kNoseInterval = 0.01f;
    SetNoseInterval(kNoseInterval);
    SetNoseAngle(0);
}

// The interval is measured from the middle, so 0.01 puts the eyes 0.02 apart.
void EyeController::SetNoseInterval(float interval) {
    left_->SetLocalPosition(-interval * engine::kRight);
    right_->SetLocalPosition(interval * engine::kRight);
}

void EyeController::SetNoseAngle(float angle) {
    left_->SetLocalEuler(angle * engine::kUp);
    right_->SetLocalEuler(-angle * engine::kUp);
}

void EyeController::OnUpdate() {
    dummyVR_->SetRotation(VRDevice::Attitude(engine::Input::PointerPosition() - engine::kScreenSize / 2.f));
    const Vec3 angles = dummyVR_->EulerAngles();
    // The product is taken per component, so each node keeps a single angle: (10, 20, 30) gives x_
    // only (10, 0, 0).
    x_->SetLocalEuler(angles * engine::kRight);
    y_->SetLocalEuler(angles * engine::kUp);
    z_->SetLocalEuler(angles * engine::kForward);
}

// Zero for centred lenses. With an offset of 0.035 and a screen 0.06 high, bottom alignment gives
// 0.005 and top alignment -0.005.
float EyeController::VerticalLensOffset(float screenHeight) const {
    return static_cast<float>(viewer.lenses.alignment) * (viewer.lenses.offset - screenHeight / 2);
}

engine::Vec4 EyeController::GetLeftEyeVisibleTanAngles(Vec2 screen) const {
    // Whichever comes first limits the view: the rim of the lens, or the edge of the eye's half of the screen.
    const auto limit = [this](float degrees, float toEdge) {
        return std::min(std::tan(degrees * engine::kDegToRad),
                        viewer.distortion.distort(toEdge / viewer.lenses.screenDistance));
    };
    // Distances run from the lens's axis to each edge. With a separation of 0.06 and a screen 0.12
    // wide, the outer edge and the middle are both 0.03 away. Left and bottom are negated because
    // they lie on the negative side of the axis.
    const float toMiddle = viewer.lenses.separation / 2, raised = VerticalLensOffset(screen.y);
    return {-limit(viewer.maxFOV.outer, screen.x / 2 - toMiddle), limit(viewer.maxFOV.upper, screen.y / 2 - raised),
            limit(viewer.maxFOV.inner, toMiddle), -limit(viewer.maxFOV.lower, screen.y / 2 + raised)};
}

}  // namespace orsol::controller
