#pragma once

#include "engine/render/camera.h"
#include "stage/controller/base_controller.h"

namespace engine {
class Canvas;
}

namespace orsol::controller {

/// A script camera. `Init` returns it to the settings of its layout.
class CameraController : public BaseController {
public:
    explicit CameraController(dvn::Type type = dvn::Type::Camera) : BaseController(type) {}

    Handle<engine::Camera> Camera() const { return camera_; }
    float Fov() const { return camera_->fieldOfView; }
    /// Ends whatever changes it.
    void SetFov(float fov);
    /// For the owner of the field of view.
    void ShowFov(float fov) { camera_->fieldOfView = fov; }
    /// The near plane is at least 0.01.
    void SetNearFar(float near, float far);
    void Depth(float depth) { camera_->depth = depth; }
    void SetClearFlags(engine::ClearFlags flags) { camera_->clearFlags = flags; }
    int GetCullingMask() const { return camera_->cullingMask; }
    void SetCullingMask(int mask) { camera_->cullingMask = mask; }
    /// The viewport that every scene but the member viewer gets.
    void SetFullScreen(engine::Rect viewPort) { originViewPort_ = viewPort; }

    void Enable(bool enable) override;
    void Init() override;
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void OnSceneChanged(int oldScene, int newScene);

    Handle<engine::Camera> camera_;
    bool defaultVisible_ = true;
    engine::Rect originViewPort_{0, 0, 1, 1};
    struct {
        engine::ClearFlags clearFlags;
        int cullingMask;
        float fov, depth, near, far;
    } origin_{};
};

/// The camera in front of the stage, which shows the canvas of the talk windows and of flat templates.
class Camera2DController : public CameraController {
public:
    Camera2DController() : CameraController(dvn::Type::CameraFront) {}
    Handle<engine::Canvas> Canvas() const { return canvas_; }
    void Bind(Fields& f) override;

private:
    Handle<engine::Canvas> canvas_;
};

class LightController : public BaseController {
public:
    LightController() : BaseController(dvn::Type::Light) {}

    Handle<engine::Light> Light() const { return light_; }
    /// Gives the other's light this one's colour, intensity, type and mask.
    void CopyTo(LightController& other) const;

    void Enable(bool enable) override;
    void Paint(engine::Color color) override;
    engine::Color GetColor() const override { return light_->color; }
    void Init() override;

private:
    void OnCreate() override;

    Handle<engine::Light> light_;
    engine::Color defaultColor_;
};

/// On a canvas: shows it, and lets it be touched, through a script camera.
class GraphicRaycastToDvnCamera : public Component {
public:
    void Bind(Fields& f) override;

private:
    void OnCreate() override;

    int bank_ = 0;
    float planeDistance_ = 10;
};

}  // namespace orsol::controller
