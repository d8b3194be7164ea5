#pragma once

#include "kp/touch.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/tween.h"

namespace engine {
class Graphic;
class Image;
class Text;
}  // namespace engine

class VRDevice;

/// Drags turn a node like a head, and it coasts after the finger stops.
class CameraThanRotate : public Kp::AbstractTouchRecever {
public:
    /// Pitches and yaws by a drag in degrees, keeping the line of sight five degrees from either pole.
    static void Rotate(Node& node, Vec2 delta);

    void TouchMoved(Kp::Touch::TouchInfoDesc desc) override;
    void Bind(Fields& f) override { f("rotateObject", rotateObject_); }

protected:
    void OnUpdate() override;

private:
    Handle<Node> rotateObject_;
    Vec2 speed_{0};
    /// Nothing while at rest.
    std::optional<dvn::Accel> accel_;
};

namespace orsol::controller {

class VRController;

/// A camera of the VR rig. It starts from the view of the script's camera 1 and takes over from camera 0.
/// A script steps its routines once a frame.
class VRCameraBase : public CameraController {
public:
    void InitCamera(VRController& rig);
    virtual Routine SwitchCamera() = 0;
    virtual Routine CowntDown() = 0;
    virtual Routine Finish() = 0;
    /// 1 covers the view.
    virtual void SetFade(float alpha);

    void Remove() override;
    void Bind(Fields& f) override;

protected:
    /// Puts the script's camera 0 here, so that members who look at it look at the player.
    void PlaceOrigin() const;

    Handle<VRController> rig_;

private:
    Handle<LightController> light_;
    /// Set while this camera runs.
    Handle<CameraController> cameraOrigin_;
};

/// One full-screen view that the player turns by dragging.
class VRCyclopsCamera : public VRCameraBase {
public:
    Routine SwitchCamera() override;
    Routine CowntDown() override;
    Routine Finish() override;
    void Bind(Fields& f) override;

protected:
    void OnUpdate() override { PlaceOrigin(); }

private:
    Handle<CameraThanRotate> thanRotate_;
};

/// The stereo view. Neither the talk windows nor the scene's buttons show while it runs.
class VRNativeCamera : public VRCameraBase {
public:
    Routine SwitchCamera() override;
    /// Ten seconds in which to put the viewer on.
    Routine CowntDown() override;
    Routine Finish() override;
    void SetFade(float alpha) override;
    void Remove() override;
    void Bind(Fields& f) override;

protected:
    void OnDestroy() override;

private:
    void ShowFlatViews(bool show) const;
    void ShowCount(bool show) const;

    Handle<VRDevice> device_;
    Handle<Node> canvas_;
    std::vector<Handle<engine::Graphic>> covers_;
    Handle<engine::Image> aroundImage_;
    Handle<engine::Text> countText_;
};

}  // namespace orsol::controller
