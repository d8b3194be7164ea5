#pragma once

#include "engine/engine.h"

namespace engine {
class Camera;
}

/// The desktop's head-mounted viewer. While it runs, two eye cameras show side by side what the camera on its node
/// would see, and the mouse turns that node as the head.
class VRDevice : public Component {
public:
    static constexpr const char* kStereo = "cardboard";
    static constexpr const char* kNone = "none";

    /// The mouse serves as one.
    static constexpr bool HasGyroscope() { return true; }
    /// Where the head points while the mouse is `offset` away from its straight-ahead point.
    static Quat Attitude(Vec2 offset);

    /// A name other than `kStereo` unloads it.
    void LoadDevice(std::string_view name);
    /// It runs only while it is loaded.
    void SetVREnabled(bool enable);
    /// Takes the mouse's present place as straight ahead.
    void Recenter();
    /// Makes a world-space canvas below this node fill the view, just in front of the eyes.
    void FitCanvas(Node& canvas) const;

    void Bind(Fields& f) override;

protected:
    void OnUpdate() override;

private:
    std::vector<Handle<engine::Camera>> eyes_;
    /// Active only while it runs; holds the eyes and the frame around them.
    Handle<Node> stereoView_;
    Vec2 ahead_{0};
    bool loaded_ = false, running_ = false;
};
