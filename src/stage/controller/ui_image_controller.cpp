#include "stage/controller/ui_image_controller.h"

#include "engine/ui/graphic.h"

namespace orsol::controller {

ENGINE_COMPONENT(UIImageController);

void UIImageController::OnCreate() {
    IsActive = true;
    graphic_ = GetComponent<engine::Graphic>();
    default_ = graphic_->color;
    Show(default_);
}

void UIImageController::Show(engine::Color color) {
    BaseController::SetColor(color);
    graphic_->color = color;
}

void UIImageController::SetColor(engine::Color color) {
    fade_.reset();
    Show(color);
}

engine::Color UIImageController::GetColor() const { return graphic_->color; }

void UIImageController::Init() {
    Visible = false;
    BaseController::Init();
    SetColor(default_);
    GetRect().SetOffsets(Vec2(0), Vec2(0));
}

void UIImageController::FadeTo(float alpha, Action action, float time) {
    fade_.emplace(GetColor().a, alpha, time);
    onFaded_ = std::move(action);
}

void UIImageController::OnUpdate() {
    if (fade_) {
        fade_->Update(engine::Time::SmoothDelta());
        Show(GetColor().WithAlpha(fade_->Now()));
        if (fade_->IsActive()) return;
        fade_.reset();
    }
    std::exchange(onFaded_, nullptr)();
}

}  // namespace orsol::controller
