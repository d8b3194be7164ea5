#pragma once

#include "engine/engine.h"
#include "engine/render/camera.h"

/// While `rec` is on, saves each frame of a camera, on a transparent background, as "<savePath>/<number>.png" in the
/// picture folder. Every recording starts at 0.
class CreateMovie : public Component {
public:
    /// Zero for the screen's size.
    Vec2 texSize{0};
    /// Empty for the script stage's.
    Handle<engine::Camera> camera;
    std::string savePath = "aaa";
    bool rec = false;

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Ref<engine::RenderTexture> rt_;
    int cnt_ = 0;
};
