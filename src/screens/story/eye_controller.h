#pragma once

#include "engine/engine.h"

namespace engine {
class Graphic;
}
class VRDevice;

// Stereo rigs that a layout can use by themselves. Story playback has its own: see vr_controller.h.
namespace orsol::controller {

/// Beside a `VRDevice`: switches it on and off, and re-centres it when R is typed.
class VRNativeController : public Component {
public:
    /// Places the canvas in front of the eyes.
    void InitCamera();
    void Begin();
    void Finish();
    /// 1 covers the view.
    void SetAlpha(float alpha);

    void Bind(Fields& f) override;

protected:
    void OnUpdate() override;

private:
    Handle<VRDevice> device_;
    Handle<Node> canvas_;
    std::vector<Handle<engine::Graphic>> covers_;
};

/// Two eyes that follow the head's attitude, and the optics of the viewer in front of them.
class EyeController : public Component {
public:
    struct Distortion {
        /// Of r², r⁴ and so on.
        std::vector<float> coef;

        float distort(float r) const;
    };

    /// In metres.
    struct Lenses {
        static constexpr int AlignTop = -1, AlignCenter = 0, AlignBottom = 1;

        float separation = 0, offset = 0, screenDistance = 0;
        int alignment = AlignCenter;
    };

    /// In degrees from the line of sight.
    struct MaxFov {
        float outer = 0, inner = 0, upper = 0, lower = 0;
    };

    struct Viewer {
        Lenses lenses;
        MaxFov maxFOV;
        Distortion distortion;
    } viewer;

    /// The same turn between a right-handed and a left-handed frame.
    static Quat changeAxis(Quat q) { return {q.w, -q.x, -q.y, q.z}; }
    /// Also true for an infinite component.
    static bool isNaN(Quat q) {
        return !(std::isfinite(q.x) && std::isfinite(q.y) && std::isfinite(q.z) && std::isfinite(q.w));
    }

    /// Each eye stands this far from the middle, and is turned inward by this angle.
    void SetNoseInterval(float interval);
    void SetNoseAngle(float angle);

    float VerticalLensOffset(float screenHeight) const;
    /// The tangents of the left eye's left, top, right and bottom limits, for a screen of that size in metres.
    engine::Vec4 GetLeftEyeVisibleTanAngles(Vec2 screen) const;

    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Handle<Node> left_, right_;
    /// The head, and three nodes that each take one of its angles.
    Handle<Node> dummyVR_, x_, y_, z_;
};

}  // namespace orsol::controller
