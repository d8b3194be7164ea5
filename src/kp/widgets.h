#pragma once

#include "engine/engine.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {
class TweenColor;
}

namespace Kp::UI {

/// Tints its node's graphic, or all graphics on and below it, while it is pressed.
class ButtonColor : public Component, public engine::PointerHandler, public engine::HoverHandler {
public:
    engine::Color pressedColor = engine::Color::FromBytes(200, 200, 200);
    float duration = 0.1f;
    bool includeChilds = false;

    /// Starts a colour tween on a node that lasts as long as this button's fades.
    Handle<engine::TweenColor> Tween(Node& node, engine::Color from, engine::Color to) const;

    void Bind(Fields& f) override;
    void OnPointerDown(const engine::PointerEvent&) override;
    void OnPointerUp(const engine::PointerEvent&) override { Restore(); }
    void OnPointerExit(const engine::PointerEvent&) override { Restore(); }

protected:
    void OnStart() override;

private:
    void Restore();

    /// Each with the tint that it had at first.
    std::vector<std::pair<Handle<engine::Graphic>, engine::Color>> graphics_;
};

}  // namespace Kp::UI

/// Shows its node's image only while that has a sprite.
class WaitLoadSprite : public Component {
protected:
    void OnLateUpdate() override;
};

/// Shows its node's raw image only while that has a texture.
class WaitLoadTexture : public Component {
public:
    /// Keeps the rectangle at the texture's size.
    bool reSize = true;
    void Bind(Fields& f) override { f("reSize", reSize); }

protected:
    void OnLateUpdate() override;
};
