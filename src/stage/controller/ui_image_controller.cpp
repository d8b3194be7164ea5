/*
 * Fades a full-screen graphic by its alpha and runs an action afterwards. FadeTo stores the tween,
 * a claim on the alpha channel and the action; OnUpdate advances the tween while the claim holds.
 */
#include "stage/controller/ui_image_controller.h"

#include "engine/ui/graphic.h"

namespace orsol::controller {

ENGINE_COMPONENT(UIImageController);

void UIImageController::OnCreate() {
    IsActive = true;
    graphic_ = GetComponent<engine::Graphic>();
    default_ = graphic_->color;
    Paint(default_);
}

void UIImageController::Paint(engine::Color color) {
    BaseController::Paint(color);
    graphic_->color = color;
}

engine::Color UIImageController::GetColor() const { return graphic_->color; }

void UIImageController::Init() {
    Visible = false;
    BaseController::Init();
    SetColor(default_);
    GetRect().SetOffsets(Vec2(0), Vec2(0));
}

void UIImageController::FadeTo(float alpha, Action action, float time) {
    // Starts from the alpha on screen, so replacing a fade halfway causes no jump.
    fade_ = {GetColor().a, alpha, time};
    fading_ = TakeOver(Channel::Alpha);
    onFaded_ = std::move(action);
}

void UIImageController::OnUpdate() {
    if (fading_) {
        fade_.Update(engine::Time::SmoothDelta());
        PaintAlpha(fade_.Now());
        if (fade_.IsActive()) return;
        fading_ = {};
    }
    // Reached after the last step or once the claim is lost. The field is emptied before the call,
    // so an action that starts another fade can store its successor there.
    std::exchange(onFaded_, nullptr)();
}

}  // namespace orsol::controller
