#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"
#include "kp/touch.h"
#include "stage/controller/camera_controller.h"

namespace orsol::controller {

/// Lets drags orbit and pan the stage's camera, with inertia, and pinches zoom it. It takes the camera over as it finds
/// it on its first frame, and ignores all input until then.
class MemberViewCameraRotate : public Kp::AbstractTouchRecever {
public:
    /// One finger orbits; otherwise it pans, as two always do.
    bool ModeRotation = true;

    /// From the slider: 0 is closest.
    void Pinch(float value);
    /// The slider's value for the present field of view.
    float GetDistance() const;
    /// Turns the view on its side, or back.
    void SetRotation() { rotationRight_ = !rotationRight_; }

    void TouchMoved(Kp::Touch::TouchInfoDesc desc) override { Drag(desc.MovePoint, ModeRotation); }
    void DoubleMoved(Kp::Touch::TouchInfoDesc desc) override { Drag(desc.MovePoint, false); }
    void Pinch(Kp::Touch::TouchInfoDesc desc) override;
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void Drag(Vec2 move, bool orbits);
    void Glide();

    Handle<CameraController> camera_;
    Handle<Node> centerTarget_, cameraWorkPos_;
    Handle<engine::Slider> slider_;
    /// The box in which the target may be panned.
    Vec3 range_{1}, offset_{0, 1, 0};
    bool rotationRight_ = false;

    /// The last drag, while its inertia lasts.
    std::optional<dvn::Accel> accel_;
    Vec2 move_{0};
    bool orbits_ = false;
};

}  // namespace orsol::controller
