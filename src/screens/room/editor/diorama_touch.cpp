/*
 * Turns gestures into movement of a camera rig around a target point, and into the choice of items
 * or drags of their handles. TouchBegan decides what a touch is for: a grabbed handle, a newly
 * selected item, or a tap on nothing that may clear the selection when it ends. Later movement
 * goes either to the edit controller or into a glide, which OnUpdate carries on until it dies
 * away. OnUpdate then corrects the rig and copies it to the stage camera, so the other methods
 * move only the rig and the target, while the field of view is set on the camera directly.
 */
#include "screens/room/editor/diorama_touch.h"

#include "app/sound_helper.h"
#include "kp/screen_utility.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/edit_controller.h"
#include "stage/controller/bg_controller.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/layers.h"
#include "stage/dvn/dvn.h"

using namespace orsol::controller;
using engine::Time;

namespace Diorama {
namespace {

constexpr float kPickDistance = 100;
constexpr float kLeastFov = MainData::kLeastFov;

CameraController& StageCamera() { return *dvn::Stage().MainCamera(); }

}  // namespace

ENGINE_COMPONENT_AS(Touch, "DioramaTouch");

void Touch::Bind(Fields& f) {
    f("main", main_);
    f("edit", edit_);
    f("cameraWorkPos", CameraWorkPos);
    f("wallRendererCheck", WallRendererCheck);
    f.Handler("SwitchClickButtonCameraMode", this, &Touch::SwitchClickButtonCameraMode);
    f.Handler("OnCameraDistanceSlider", this, &Touch::PinchDistance);
    f.Handler("OnCameraFovSlider", this, &Touch::PinchFov);
    f.Handler("SetMoveMode", this, &Touch::SetMoveMode);
    f.Handler("SetRotationMode", this, &Touch::SetRotationMode);
}

void Touch::Init(const MainData& header) {
    accel_.reset();
    TouchTarget = header.CameraTargetPos;
    TouchTarget.y = std::max(TouchTarget.y, 0.f);
    // On its very target, the camera would have no line to move back along.
    const bool onTarget = glm::distance(header.CameraPos, TouchTarget) < 0.01f;
    CameraWorkPos->SetPosition(onTarget ? TouchTarget + engine::kForward : header.CameraPos);
    const float distance = glm::distance(CameraWorkPos->Position(), TouchTarget);
    // A distance outside 0.95 to 7 goes through the same 0 to 1 ratio as the slider; one within
    // the limits is kept exactly as the header has it.
    if (distance < kLeastDistance || distance > FOCUS_LENGTH_MAX) PinchDistance(GetDistance());
    KeepAboveFloor();
    // Too small a field of view is replaced by the default, not raised to the least one, while too
    // large a one is cut to 70.
    StageCamera().SetFov(header.CameraFov < kLeastFov ? MainData::kDefaultFov : std::min(header.CameraFov, FOV_MAX));
}

void Touch::Describe(RoomHeader& header) const {
    header.CameraPos = CameraWorkPos->Position();
    header.CameraTargetPos = TouchTarget;
    header.CameraFov = GetFov();
}

void Touch::SetRange(Vec3 range, Vec3 offset) {
    // Kept as half sizes, so a range of (4, 2, 6) lets the target go 2, 1 and 3 to either side of
    // the offset.
    radiusRange_ = range / 2.f;
    offset_ = offset;
}

float Touch::GetFov() const { return StageCamera().Fov(); }

float Touch::GetFovNormalize() const { return engine::InverseLerp(kLeastFov, FOV_MAX, GetFov()); }

float Touch::GetDistance() const {
    return engine::InverseLerp(kLeastDistance, FOCUS_LENGTH_MAX, glm::distance(CameraWorkPos->Position(), TouchTarget));
}

void Touch::PinchFov(float length) { StageCamera().SetFov(engine::Lerp(kLeastFov, FOV_MAX, length)); }

void Touch::PinchDistance(float length) {
    dvn::Utility::MoveDistance(length, *CameraWorkPos, TouchTarget, kLeastDistance, FOCUS_LENGTH_MAX);
}

void Touch::SwitchClickButtonCameraMode() {
    PlayOk();
    ModeRotation = !ModeRotation;
}

void Touch::SetActiveController(Handle<BaseController> bc) {
    // Main hears only of real changes, so choosing the selected item again does not run
    // ChangeTarget. The handle is stored before that call, so ActiveController already gives the
    // new one.
    if (bc == activeController_) return;
    activeController_ = std::move(bc);
    main_->ChangeTarget();
}

void Touch::OnUpdate() {
    if (accel_) Glide();
    // Comes after the glide, which may have lowered the rig or moved the target, and before
    // LookAt, whose angle depends on where the rig ends up.
    KeepAboveFloor();
    CameraWorkPos->LookAt(TouchTarget);
    StageCamera().GetNode().SetLocalPose(CameraWorkPos->Position(), CameraWorkPos->Rotation(), Vec3(1));
    if (WallRendererCheck) HideWallInTheWay();
}

void Touch::StartGlide(Vec2 movement, bool orbits) {
    // A drag of 30 gives an orbit step of 10 whatever the frame rate, but at a frame time of 0.02
    // a pan step of 30 * 0.02 / 6 = 0.1. Glide scales either by what is left of the motion.
    glide_ = orbits ? movement / 3.f : movement * Time::SmoothDelta() / 6.f;
    glideOrbits_ = orbits;
    // Replaces a glide still under way, so each new movement starts its own decay from the
    // beginning.
    accel_.emplace();
}

void Touch::Glide() {
    const Vec3 step(glide_ * accel_->Now(), 0);
    // Dropping accel_ ends the glide, and the last step, too small to matter, is not applied.
    if (glm::length(step) < dvn::Accel::kRestSpeed) return accel_.reset();
    if (glideOrbits_)
        dvn::Utility::RotateByLookPos(step, *CameraWorkPos, TouchTarget, 0, 180);
    else
        TouchTarget += dvn::Utility::TranslateLookPos(step, *CameraWorkPos, TouchTarget, radiusRange_, offset_, true);
    accel_->Update(-Time::SmoothDelta());
}

// Back up along its orbit, so that its distance stays.
void Touch::KeepAboveFloor() {
    const Vec3 away = CameraWorkPos->Position() - TouchTarget;
    // The height above the target that puts the rig exactly at kLeastHeight. It is negative when
    // the target is higher than that.
    const float rise = kLeastHeight - TouchTarget.y;
    if (away.y >= rise) return;
    const Vec3 level = engine::Normalize(Vec3(away.x, 0, away.z));
    // The level side of a right triangle whose long side is the present distance. At distance 1
    // with a rise of 0.15 it is about 0.989. The max keeps the root from a negative number when
    // the rise alone is longer than the distance.
    const float reach = std::sqrt(std::max(glm::dot(away, away) - rise * rise, 0.f));
    CameraWorkPos->SetPosition(TouchTarget + (level == Vec3(0) ? engine::kForward : level) * reach +
                               engine::kUp * rise);
}

void Touch::HideWallInTheWay() const {
    const auto room = dvn::Stage().GetComponent<BgController>(0, dvn::Type::Bg)->BgObject();
    if (!room) return;
    // All pieces come back first, or walls hidden in earlier frames would stay hidden once the
    // camera had moved on. At most one is then hidden again.
    for (const auto& piece : room->Children()) piece->SetActive(true);
    if (const auto hit = engine::Physics::Linecast(CameraWorkPos->Position(), TouchTarget, 1 << kWallLayer))
        hit->collider->GetNode().Parent()->SetActive(false);
}

void Touch::TouchBegan(Gesture desc) {
    const auto hits = Kp::Utility::ScreenUtility::RaycastAll(*StageCamera().Camera(), desc.TouchPoint, kPickDistance,
                                                             1 << kStageLayer);
    isCancelTap_ = hits.empty() || !main_->IsEditing();
    activeOperation_ = isCancelTap_ ? OPERATION::NONE : edit_->Get3DUIController(hits);
    if (isCancelTap_ || activeOperation_ != OPERATION::NONE) return;
    // Locked items are passed over, so an unlocked one behind them can still be chosen. If there
    // is none, the selection stays as it was.
    for (const auto& hit : hits) {
        const Item item = main_->GetControllerData(hit.collider->GetNode().GetInParents<BaseController>());
        if (item && !item->Lock) return SetActiveController(item->BaseController);
    }
}

void Touch::TouchMoved(Gesture desc) {
    isCancelTap_ = false;
    if (activeOperation_ != OPERATION::NONE)
        edit_->Set3DTransform(desc, activeOperation_, StageCamera().GetNode());
    else
        StartGlide(desc.MovePoint, ModeRotation);
}

void Touch::TouchEnded(Gesture desc) {
    // Read before TouchCanceled clears the flag. A touch that is cancelled skips this test and
    // leaves the selection alone.
    if (isCancelTap_) SetActiveController(nullptr);
    TouchCanceled(desc);
}

void Touch::TouchCanceled(Gesture) {
    isCancelTap_ = false;
    activeOperation_ = OPERATION::NONE;
}

void Touch::Pinch(Gesture desc) {
    isCancelTap_ = false;
    PinchDistance(engine::Clamp01(GetDistance() - desc.PinchLength));
}

void Touch::DoubleMoved(Gesture desc) {
    isCancelTap_ = false;
    // Two fingers pan whatever ModeRotation says, so panning is at hand in orbit mode too.
    StartGlide(desc.MovePoint, false);
}

}  // namespace Diorama
