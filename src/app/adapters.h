#pragma once

#include "engine/engine.h"

// Components with which a layout adapts to the device and the edition. Most act once, on creation.

/// Shows its node only in the editions, and the light mode, that its flags name.
class PlatformActiveObject : public Component {
public:
    bool Light = false, PC = false, ANDROID = false, IOS = false, X = false, N = false;
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
};

/// Switches costly components on and off.
class SpecLimitation : public Component {
public:
    void HighSpec() { SetSpec(true); }
    void LowSpec() { SetSpec(false); }
    void Bind(Fields& f) override;

private:
    struct LimitScripts {
        Handle<Node> go;
        /// The layout name of a component on `go`.
        std::string behaviour;
        void Bind(Fields& f);
    };
    void SetSpec(bool high);

    std::vector<LimitScripts> behaviorList_;
};

class LowSpecHideObject : public Component {
public:
    /// In megabytes.
    static constexpr int LowMemoryStandardSize = 2000;

protected:
    void OnCreate() override;
};

/// In review mode, hides only its image, destroys its node or, by default, switches it off.
class ReviewHideObject : public Component {
public:
    bool IsDestroy = false, ImageEnableOff = false;
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
};

/// Marks what the browser edition hides; this edition shows it.
class QEVHideObject : public Component {};

namespace orsol {

/// Fits its node's camera to 16:9, with bars above and below on a narrower screen.
class CameraForAspectChange : public Component {
public:
    static engine::Rect ViewportFor(float screenAspect);

protected:
    void OnCreate() override;
};

}  // namespace orsol

/// Narrows its node's camera by as much as the screen's shape differs from the given one.
class CameraAspectFixed : public Component {
public:
    static engine::Rect ViewportFor(float screenAspect, float targetAspect);
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    float baseScreenWidth_ = 1136, baseScreenHeight_ = 639;
};
