/*
 * Runs the ready-made objects that scripts show: props painted through their materials, pictures
 * on a canvas, and title cards. The base class gathers the renderers in Copy, and painting and
 * reading the colour go through that list. The picture class extends this to its image and
 * redirects the transform to the image's node. A title is started with Play and then polled with
 * IsFinish.
 */
#include "stage/controller/template_controller.h"

#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "stage/controller/base_manager.h"
#include "stage/controller/flat_image.h"
#include "stage/dvn/utility.h"

namespace orsol::controller {

ENGINE_COMPONENT(TemplateController);
ENGINE_COMPONENT(TemplateImageController);
ENGINE_COMPONENT(TitleController);
DVN_OBJECT_KIND(Template, TemplateController);

void TemplateController::Enable(bool enable) {
    Visible = enable;
    if (enable) EndFade();
    SetActive(enable);
}

void TemplateController::Paint(engine::Color color) {
    BaseController::Paint(color);
    dvn::Utility::SetSharedMaterialColor(renderers_, color);
}

engine::Color TemplateController::GetColor() const {
    // The first material of the first renderer speaks for the whole object. Until Copy has filled
    // the list, or when that renderer has gone or has no material, the base class's colour is
    // used.
    const bool hasMaterial = !renderers_.empty() && renderers_[0] && !renderers_[0]->materials.empty();
    return hasMaterial ? renderers_[0]->materials[0].color : BaseController::GetColor();
}

void TemplateController::Copy(BaseController& other) {
    BaseController::Copy(other);
    // Must come before Paint, which tints just the renderers in this list. Inactive children are
    // included because they may be switched on later.
    renderers_ = GetNode().GetAllInChildren<engine::Renderer>(engine::Inactive::Include);
    // An untouched placeholder leaves the author's tints alone.
    if (const auto color = other.GetColor(); color != engine::Color::White()) Paint(color);
}

void TemplateController::Init() {
    Visible = true;
    BaseController::Init();
}

void TemplateImageController::Bind(Fields& f) { f.Optional("image", image_); }

void TemplateImageController::OnCreate() {
    // A field bound by the author wins over the search through the children.
    if (!image_) image_ = GetNode().GetInChildren<engine::RawImage>(engine::Inactive::Include);
    canvas_ = GetNode().GetInChildren<engine::Canvas>(engine::Inactive::Include);
}

void TemplateImageController::Init() {
    TemplateController::Init();
    SetTransform(Vec3(0), Vec3(0), Vec3(1));
    image_->texture = nullptr;
}

void TemplateImageController::Paint(engine::Color color) {
    TemplateController::Paint(color);
    image_->color = color;
}

void TemplateImageController::SetTransform(Vec3 position, Vec3 euler, Vec3 scale) {
    // Keeps the angles as they were given; GetEulerRotation reads them back from the node instead.
    EulerAngles = euler;
    FlatImage::Place(image_->GetNode(), position, euler, scale);
}

Vec3 TemplateImageController::GetPosition() const { return FlatImage::Position(image_->GetNode()); }
Vec3 TemplateImageController::GetEulerRotation() const { return image_->GetNode().LocalEuler(); }
Vec3 TemplateImageController::GetScale() const { return image_->GetNode().LocalScale(); }

void TemplateImageController::SetImage(const std::string& url, Action finish) {
    FlatImage::Show(image_, url, std::move(finish));
}

void TemplateImageController::SetDistance(float z) {
    if (canvas_) canvas_->planeDistance = z;
}

void TitleController::Bind(Fields& f) { f("titleText", titleText_); }

void TitleController::Play(std::string_view stateName, std::string title) {
    played_ = true;
    titleText_->text = std::move(title);
    animator_ = GetComponent<engine::Animator>();
    // Dropping an animator that lacks the state makes IsFinish true at once, so a wait for the
    // title cannot hang on a state that does not play.
    if (animator_ && !animator_->HasState(stateName)) animator_ = nullptr;
    if (animator_) animator_->Play(stateName);
}

bool TitleController::IsFinish() const {
    // A normalized time of 1 is one full pass: at 0.5 the title is still running, and a looping
    // state counts as finished after its first round.
    return played_ && (!animator_ || animator_->CurrentState().normalizedTime >= 1);
}

}  // namespace orsol::controller
