/*
 * Fades a conversation window and its choice buttons, and lays those buttons out. Two separate
 * fades advance in each update: the window's needs both Visible and dispOption_, the buttons'
 * needs dispOption_ alone. CreateBranch clears the previous choice, builds the buttons from a
 * template beside the window and hands out a claim on the choice. The buttons share choicesFade_
 * and choicesSeen_, which decide how opaque they are and whether they take touches.
 */
#include "stage/controller/talk_controller.h"

#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "stage/controller/flat_image.h"

namespace orsol::controller {
namespace {
constexpr int kChoicesPerRow = 3;
constexpr float kChoicePitch = 280, kFirstRow = 250, kRowPitch = 70;
/// Or whoever clicks through the text would make a choice unseen.
constexpr float kLookBeforeChoice = 0.5f;
}  // namespace

ENGINE_COMPONENT(BranchElement);
ENGINE_COMPONENT(TalkController);

void BranchElement::Bind(Fields& f) {
    f("label", text_);
    f.Handler("Select", this, &BranchElement::Select);
}

void BranchElement::OnCreate() { group_ = GetNode().GetOrAdd<engine::CanvasGroup>(); }

void BranchElement::Fade(float alpha, bool takesTouches) {
    group_->alpha = alpha;
    group_->blocksRaycasts = takesTouches;
}

void BranchElement::SetElement(int no, int max, std::string text) {
    // Centres the columns on the fullest row. Two choices stand at x -140 and 140; of five, number
    // 3 starts the second row at x -280, y 180.
    const float column = no % kChoicesPerRow - (std::min(max, kChoicesPerRow) - 1) / 2.f;
    GetRect().SetAnchoredPosition({column * kChoicePitch, kFirstRow - no / kChoicesPerRow * kRowPitch});
    no_ = no;
    text_->text = std::move(text);
}

void TalkController::Bind(Fields& f) {
    f("branchElement", branchElement_);
    f("message", message_);
    f("speaker", name_);
    f.Optional("namePlate", namePlate_);
}

void TalkController::OnCreate() {
    IsActive = true;
    group_ = GetNode().GetOrAdd<engine::CanvasGroup>();
    // Init writes these values back, so they must be read before it runs; otherwise the window
    // would shrink to the zero size of the field's initialiser.
    defaultSize_ = GetRect().SizeDelta();
    defaultPosition_ = GetRect().AnchoredPosition();
    defaultEuler_ = GetNode().LocalEuler();
    defaultScale_ = GetNode().LocalScale();
    Init();
}

void TalkController::Init() {
    Restore();
    GetRect().SetSizeDelta(defaultSize_);
    SetTransform(Vec3(defaultPosition_, 0), defaultEuler_, defaultScale_);
    dispOption_ = true;
    Enable(false);
    // A step back by the whole fade time hides the window at once instead of over the next frames.
    Ramp(-kFadeSeconds);
    SetName("");
    SetMessage("");
}

void TalkController::SetTransform(Vec3 position, Vec3 euler, Vec3 scale) {
    FlatImage::Place(GetNode(), {position.x, position.y, 0}, euler, scale);
}

void TalkController::SetName(std::string text) {
    if (namePlate_) namePlate_->SetActive(!text.empty());
    name_->text = std::move(text);
}

void TalkController::SetMessage(std::string text) { message_->text = std::move(text); }

// Puts in the whole text just for the measurement, so that the letters keep one size while the
// message grows.
void TalkController::FitMessage(std::string text) {
    // The line feed at its end keeps the foot of the window free.
    SetMessage(std::move(text));
    message_->ScaleToFit();
    SetMessage("");
}

std::string TalkController::GetId() const { return message_->text; }
float TalkController::GetAlpha() const { return group_->alpha; }

void TalkController::OnUpdate() {
    const float seconds = engine::Time::SmoothDelta();
    Ramp(Visible && dispOption_ ? seconds : -seconds);
    // Hiding the window sets the time back to zero, so the buttons refuse touches for another half
    // second after it returns.
    choicesSeen_ = dispOption_ ? choicesSeen_ + seconds : 0;
    FadeChoices(dispOption_ ? seconds : -seconds);
}

void TalkController::Ramp(float seconds) {
    fade_.Update(seconds);
    PaintAlpha(fade_.Now);
    group_->alpha = fade_.Now;
}

void TalkController::FadeChoices(float seconds) {
    choicesFade_.Update(seconds);
    for (const auto& element : elements_)
        if (element) element->Fade(choicesFade_.Now, choicesSeen_ >= kLookBeforeChoice);
}

Kp::Ownership::Claim TalkController::CreateBranch(const std::vector<std::string>& texts, Callback<int> select) {
    HideBranch();
    for (const auto& text : texts) {
        const auto element = branchElement_->Instantiate(GetNode().Parent())->Get<BranchElement>();
        element->SetSelectDelegate(select);
        // The list was emptied above and this button is not in it yet, so its size is the button's
        // index.
        element->SetElement(static_cast<int>(elements_.size()), static_cast<int>(texts.size()), text);
        elements_.push_back(element);
    }
    choicesSeen_ = 0;
    // A step of zero leaves the fade where it is but gives the new buttons its alpha and, as the
    // time is zero, blocks their touches before the first update.
    FadeChoices(0);
    return choice_.Take();
}

void TalkController::HideBranch() {
    choice_.End();
    // The list is emptied before the nodes go, so code that runs during their destruction finds no
    // old buttons in it.
    for (const auto& element : std::exchange(elements_, {}))
        if (element) DestroyContent(element->GetNode());
}

}  // namespace orsol::controller
