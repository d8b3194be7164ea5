#pragma once

/// The cameras of the development scenes.

#include "engine/platform/gamepad.h"
#include "engine/render/camera.h"
#include "kp/touch.h"
#include "stage/dvn/tween.h"

/// A drag orbits a camera around a centre, two fingers pan both, and a pinch zooms.
class CameraRotate : public Kp::AbstractTouchRecever {
public:
    static constexpr float FOV_MIN = 3, FOV_MAX = 75;

    /// From 0, the narrowest view, to 1.
    void Pinch(float value) { camera_->fieldOfView = engine::Lerp(FOV_MIN, FOV_MAX, value); }

    void TouchMoved(Kp::Touch::TouchInfoDesc desc) override;
    void DoubleMoved(Kp::Touch::TouchInfoDesc desc) override;
    void Pinch(Kp::Touch::TouchInfoDesc desc) override;
    void Bind(Fields& f) override;

private:
    void OnStart() override;
    void OnUpdate() override;

    /// By default script camera 0.
    Handle<engine::Camera> camera_;
    Handle<Node> centerTarget_;
    /// The box that the centre stays in.
    Vec3 range_{1}, offset_{0, 1, 0};
    bool panning_ = false;
    Vec2 move_{0};
    std::optional<dvn::Accel> accel_;
};

/// Walks a camera rig with a gamepad, orbits it with the mouse, and switches between characters and rooms.
class VRCameraRotate : public Component {
public:
    /// One frame of the gamepad's work.
    void Steer(const engine::Gamepad& pad);
    void Bind(Fields& f) override;

private:
    void OnUpdate() override;
    void FollowMouse();

    /// The rig, what it orbits, and the node in it whose view sets the walking direction.
    Handle<Node> camera_, target_, cameraReal_;
    Handle<Node> canvas_;
    std::vector<Handle<Node>> charas_, rooms_;
    std::size_t cntChara_ = 0, cntRoom_ = 0;
    engine::Gamepad before_;
};

/// A turntable: turns its own node by itself or by a drag, and a pinch moves the camera on it.
class ObservationCamera : public Component {
public:
    void Bind(Fields& f) override;

private:
    void OnUpdate() override;
    void Turn(Vec2 drag);

    Handle<Node> camera_;
    bool isAutoRotate_ = false;
    /// The pitch may be above the first, or below the second.
    float minCameraAngleX_ = 310, maxCameraAngleX_ = 20;
    float swipeTurnSpeed_ = 30, pinchZoomSpeed_ = 100, autoRotateSpeed_ = 20;
    /// Between the fingers, in the frame before.
    std::optional<float> pinchDistance_;
};

/// Keeps its node facing a target.
class LookAt : public Component {
public:
    void SetTarget(Handle<Node> target) { target_ = std::move(target); }
    void Bind(Fields& f) override { f.Optional("target", target_); }

private:
    void OnUpdate() override;

    Handle<Node> target_;
};
