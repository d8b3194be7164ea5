#pragma once

#include "stage/controller/base_controller.h"

namespace engine {
class Graphic;
}

namespace orsol::controller {

/// A full-screen image that shows and hides through its alpha: the screen's cover, and the UI image.
class UIImageController : public BaseController {
public:
    UIImageController() : BaseController(dvn::Type::Ui) {}

    /// To transparent and to opaque. A new fade replaces a running one and its action; a command that changes the
    /// alpha meanwhile only ends it early.
    void FadeIn(Action action, float time) { FadeTo(0, std::move(action), time); }
    void FadeOut(Action action, float time) { FadeTo(1, std::move(action), time); }

    void Paint(engine::Color color) override;
    engine::Color GetColor() const override;
    void Init() override;
    void Remove() override { Init(); }

private:
    void OnCreate() override;
    void OnUpdate() override;
    void FadeTo(float alpha, Action action, float time);

    Handle<engine::Graphic> graphic_;
    engine::Color default_;
    dvn::Tween fade_;
    Kp::Ownership::Claim fading_;
    Action onFaded_;
};

}  // namespace orsol::controller
