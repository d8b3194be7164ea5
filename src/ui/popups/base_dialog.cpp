#include "ui/popups/base_dialog.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "net/network_manager.h"

namespace Orsol::UI {
namespace {

Handle<Node> FindRoot(std::string_view name) {
    if (auto root = engine::Scene::Find(name)) return root;
    engine::Instantiate("System/DialogRoots");
    return engine::Scene::Find(name);
}

bool IsShowingPopup(const Handle<Node>& node) {
    const auto popup = node->Get<BaseDialog>();
    return popup && popup->IsShowing() && node->IsActiveSelf();
}

bool IsClosingPopup(const Handle<Node>& node) {
    const auto popup = node->Get<BaseDialog>();
    return popup && popup->IsClosing();
}

bool IsMovingPopup(const Handle<Node>& node) { return IsShowingPopup(node) && !node->Get<BaseDialog>()->IsOpen(); }

/// Whether something may follow that needs the dimming, such as the result of a question.
bool IsBusy() {
    return NowLoading::Instance()->IsOpen() || NetworkManager::IsConnecting() || SceneControlHelper::IsLoading();
}

/// Narrows the buttons of a row that cannot hold them at their own width.
void FitButtons(Node& row) {
    const auto layout = row.Get<engine::RowLayout>();
    const auto buttons = row.GetAllInChildren<DialogButton>();
    if (!layout || buttons.empty()) return;
    const auto count = static_cast<float>(buttons.size());
    const float room = (row.GetRect().Size().x - layout->spacing * (count - 1)) / count;
    for (const auto& button : buttons) button->GetRect().SetWidth(std::min(button->GetRect().Size().x, room));
}

Task<DialogResult> WaitUntilClosed(Handle<BaseDialog> popup, Ref<DialogResult> result) {
    while (popup && popup->IsShowing()) co_await engine::NextFrame();
    co_return *result;
}

}  // namespace

ENGINE_COMPONENT(DialogRoot);
ENGINE_COMPONENT(BaseDialog);

bool DialogRoot::HasShowingPopup() const { return std::ranges::any_of(GetNode().Children(), IsShowingPopup); }

void DialogRoot::TakeOver() {
    for (const auto& root : engine::Scene::FindComponents<DialogRoot>())
        if (root.Get() != this) root->LightUp();
    SetActiveBackground(true);
    // A popup may close within one slow frame.
    idle_ = 0;
    wasBusy_ = true;
}

void DialogRoot::Keep(Handle<Node> shade) {
    DropShade();
    shade->Get<Image>()->raycastTarget = false;
    shade->SetParent(GetNode());
    shade_ = shade;
}

void DialogRoot::DropShade() {
    const auto shade = std::exchange(shade_, nullptr);
    if (!shade) return;
    // Its popup may last until the end of the frame, and look at it.
    shade->SetActive(false);
    shade->Destroy();
}

void DialogRoot::LightUp() {
    DropShade();
    if (!HasShowingPopup()) SetActiveBackground(false);
}

// What a closed popup leaves dimmed awaits a successor while the game is busy, but not for long.
void DialogRoot::OnLateUpdate() {
    constexpr float kFadesAfter = 0.4f, kGoneAfter = 0.8f;
    // A successor may be what holds a frame up.
    constexpr float kLongestFrame = 0.1f;
    const bool isMoving = std::ranges::any_of(GetNode().Children(), IsMovingPopup), isShowing = HasShowingPopup();
    idle_ = isMoving ? 0 : idle_ + std::min(engine::Time::UnscaledDelta(), kLongestFrame);
    const float left = engine::InverseLerp(kGoneAfter, kFadesAfter, idle_);

    // A flow that hands over to another goes on a frame later, so the dimming also outlasts its reason by one.
    const bool isBusy = isMoving || IsBusy(), wasBusy = std::exchange(wasBusy_, isBusy);
    if (left <= 0 || (left >= 1 && !isBusy && !wasBusy)) LightUp();
    // With no popup below it, a shade would darken the screen twice.
    if (!isShowing) DropShade();

    const auto white = engine::Color::White();
    image_->CrossFadeTint(white.WithAlpha(isShowing ? 1 : left), 0);
    // Closing the popup below it must not darken it again.
    if (const auto shade = shade_ ? shade_->Get<Image>() : nullptr)
        shade->CrossFadeTint(white.WithAlpha(std::min(left, shade->Tint().a)), 0);
}

Handle<Node> BaseDialog::LoadTemplate(std::string_view path) { return engine::Instantiate(path, GetDialogRoot()); }
Handle<Node> BaseDialog::LoadTemplate(const engine::Template& layout) { return layout.Instantiate(GetDialogRoot()); }
Handle<Node> BaseDialog::GetDialogRoot() { return FindRoot("DialogRoot"); }
Handle<Node> BaseDialog::GetErrorDialogRoot() { return FindRoot("ErrorDialogRoot"); }

void BaseDialog::Bind(Fields& f) {
    f("window", window);
    f.Optional("titleText", titleText);
    f("goButtonParent", goButtonParent);
    f.Handler("Hide", this, &BaseDialog::Hide);
}

void BaseDialog::OnCreate() {
    GetRect().Fill();
    window->GetNode().SetLocalScale(Vec3(0));
    tweenScale_ = window->GetComponent<engine::TweenScale>();
    tweenScale_->onFinished.Add({this, &BaseDialog::OnTweenFinished});

    const auto backdrop = Node::Create("Background", GetNode());
    backdrop->SetAsFirstSibling();
    backdrop->GetRect().Fill();
    background_ = backdrop->Add<Image>();
    background_->color = engine::Color::Clear();
    background_->SetEnabled(false);
}

void BaseDialog::Create(const std::string& title, const ButtonList& buttonArgs) {
    if (titleText && !title.empty()) titleText->text = title;
    for (const auto& descriptor : buttonArgs) AddButton(descriptor);
}

Handle<DialogButton> BaseDialog::AddButton(const ButtonArgment& descriptor) {
    const auto press = [this, onClick = descriptor.onClick](int id, ButtonType type, bool hide) {
        if (IsClosing()) return;
        onClick();
        // The action may itself have begun the closing; this press is still the result.
        *result_ = {id, type};
        if (hide && IsAlive()) Hide();
    };
    return DialogButton::Create(descriptor, {this, press}, goButtonParent);
}

std::vector<Handle<DialogButton>> BaseDialog::GetButtons() const {
    return goButtonParent->GetAllInChildren<DialogButton>();
}

Handle<DialogButton> BaseDialog::GetButton(ButtonType type) const {
    for (const auto& button : GetButtons())
        if (button->Type == type) return button;
    return nullptr;
}

void BaseDialog::OnClick(int id, ButtonType type, bool isHideDialog) {
    if (IsClosing()) return;
    *result_ = {id, type};
    if (isHideDialog) Hide();
}

void BaseDialog::Show(float delayTime) {
    if (state_ != State::Created) return;
    state_ = State::Waiting;
    GetNode().SetAsLastSibling();
    // Clear as yet, but a second tap cannot open the popup twice.
    background_->SetEnabled(true);
    // At once, so that the screen does not light up between a notice and the popup that follows it.
    if (const auto root = GetNode().Parent()->Get<DialogRoot>()) root->TakeOver();
    engine::RoutineRunner::StartNow(this, OpenAfter(delayTime));
}

Task<DialogResult> BaseDialog::ShowAndWait() {
    Show();
    return WaitUntilClosed(this, result_);
}

void BaseDialog::MoveToErrorRoot() { GetNode().SetParent(GetErrorDialogRoot()); }

bool BaseDialog::CoversAnotherPopup() const {
    const auto siblings = GetNode().Parent()->Children();
    return std::any_of(siblings.begin(), siblings.begin() + GetNode().SiblingIndex(),
                       [](const auto& node) { return IsShowingPopup(node) && !IsClosingPopup(node); });
}

Routine BaseDialog::OpenAfter(float delayTime) {
    // Without a delay it also opens while the game's time stands still.
    auto delay = delayTime > 0 ? engine::Seconds(delayTime) : engine::NextFrame();
    co_await delay;
    if (state_ == State::Waiting) Open();
}

void BaseDialog::Open() {
    state_ = State::Opening;
    FitButtons(*goButtonParent);
    tweenScale_->PlayForward();
    const auto root = GetNode().Parent()->Get<DialogRoot>();
    if (!root) return;
    root->DropShade();
    if (CoversAnotherPopup()) background_->color = engine::ThemeColor("dim");
    // One that is closing hands its shade over.
    for (const auto& sibling : GetNode().Parent()->Children())
        if (IsClosingPopup(sibling)) sibling->Get<BaseDialog>()->background_->color = engine::Color::Clear();
}

void BaseDialog::Hide() {
    if (IsClosing()) return;
    state_ = State::Closing;
    window->GetNode().GetOrAdd<CanvasGroup>()->blocksRaycasts = false;
    tweenScale_->PlayReverse();
}

void BaseDialog::Cancel() {
    orsol::SoundHelper::PlaySe(orsol::SoundHelper::SeID::Cancel);
    OnClick(0, ButtonType::Cancel);
}

void BaseDialog::OnTweenFinished() {
    if (state_ == State::Opening) {
        state_ = State::Open;
        hasOpened_ = true;
        onFinishedShowAction();
    } else if (state_ == State::Closing) {
        state_ = State::Closed;
        if (const auto root = GetNode().Parent()->Get<DialogRoot>()) {
            root->TakeOver();
            if (background_->color.a > 0) root->Keep(background_->GetNode());
        }
        GetNode().Destroy();
        onFinishedHideAction(result_->id, result_->type);
    }
}

}  // namespace Orsol::UI
