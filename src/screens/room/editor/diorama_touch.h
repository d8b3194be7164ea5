#pragma once

#include "kp/touch.h"
#include "stage/controller/base_controller.h"

namespace Diorama {

class EditController;
class Main;
struct MainData;
struct RoomHeader;

/// Turns gestures into camera moves, the choice of an item, and drags of its handles.
class Touch : public Kp::AbstractTouchRecever {
public:
    ENGINE_MEMBER_ENUM(OPERATION, NONE, POS_X, POS_Y, POS_Z, ROT_X, ROT_Y, ROT_Z, SCL_XYZ)
    ENGINE_MEMBER_ENUM(TRANSFORM_MODE, NONE, POS, ROT, SCL)
    using Gesture = Kp::Touch::TouchInfoDesc;

    static constexpr float FOV_MAX = 70, FOCUS_LENGTH_MAX = 7, kLeastDistance = 0.95f;
    /// The camera comes no nearer to the floor.
    static constexpr float kLeastHeight = 0.15f;

    /// What the camera orbits and looks at.
    Vec3 TouchTarget{0};
    /// The camera follows this rig.
    Handle<Node> CameraWorkPos;
    /// Whether a one-finger drag orbits; otherwise it pans.
    bool ModeRotation = true;
    /// Whether the wall between the camera and its target is hidden.
    bool WallRendererCheck = false;

    /// Puts the camera where the header says.
    void Init(const MainData& header);
    /// Notes in the header where the camera is.
    void Describe(RoomHeader& header) const;
    /// The box that the target stays in, by its full size and its centre.
    void SetRange(Vec3 range, Vec3 offset);

    float GetFov() const;
    /// These four go from 0 to 1.
    float GetFovNormalize() const;
    float GetDistance() const;
    void PinchFov(float length);
    void PinchDistance(float length);
    void SwitchClickButtonCameraMode();

    Handle<orsol::controller::BaseController> ActiveController() const { return activeController_; }
    void SetActiveController(Handle<orsol::controller::BaseController> bc);
    TRANSFORM_MODE ActiveMode() const { return activeMode_; }
    void SetTransformMode(TRANSFORM_MODE mode) { activeMode_ = mode; }
    void SetMoveMode() { SetTransformMode(TRANSFORM_MODE::POS); }
    void SetRotationMode() { SetTransformMode(TRANSFORM_MODE::ROT); }

    void TouchBegan(Gesture desc) override;
    void TouchMoved(Gesture desc) override;
    void TouchEnded(Gesture desc) override;
    void Pinch(Gesture desc) override;
    void DoubleMoved(Gesture desc) override;
    void TouchCanceled(Gesture desc) override;
    void Bind(Fields& f) override;

private:
    void OnUpdate() override;
    void StartGlide(Vec2 movement, bool orbits);
    void Glide();
    void KeepAboveFloor();
    void HideWallInTheWay() const;

    Handle<Main> main_;
    Handle<EditController> edit_;
    Vec3 radiusRange_{1}, offset_{0, 1, 0};
    /// The last drag, which goes on and dies away.
    std::optional<dvn::Accel> accel_;
    Vec2 glide_{0};
    bool glideOrbits_ = false;
    Handle<orsol::controller::BaseController> activeController_;
    TRANSFORM_MODE activeMode_ = TRANSFORM_MODE::POS;
    /// The handle that the current touch began on.
    OPERATION activeOperation_ = OPERATION::NONE;
    /// The current touch began on nothing, and has not moved.
    bool isCancelTap_ = false;
};

}  // namespace Diorama
