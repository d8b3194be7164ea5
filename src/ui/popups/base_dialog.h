#pragma once

#include "ui/popups/dialog_button.h"

namespace Orsol::UI {

/// The parent of a scene's popups. It owns the image that dims the screen while any of them is showing.
class DialogRoot : public Component {
public:
    Vec2 Size() const { return image_->GetRect().Size(); }
    void SetActiveBackground(bool active) { image_->SetEnabled(active); }
    bool IsDimmed() const { return image_->IsEnabled(); }
    /// Counts all popups, also those that are not shown yet.
    int GetChildCount() const { return GetNode().ChildCount(); }
    bool HasShowingPopup() const;
    /// From now on it dims the screen, in place of what popups under other roots have left dimmed.
    void TakeOver();
    /// Takes over the shade of a popup that closes above another, until what follows it.
    void Keep(Handle<Node> shade);
    void DropShade();
    /// Ends what closed popups have left dimmed.
    void LightUp();

    void Bind(Fields& f) override { f("image", image_); }

protected:
    void OnLateUpdate() override;

private:
    Handle<Image> image_;
    Handle<Node> shade_;
    /// At the end of the last frame.
    bool wasBusy_ = false;
    /// Seconds since a popup was last on its way in or out.
    float idle_ = 0;
};

/// The button that closed a popup.
struct DialogResult {
    int id = 0;
    ButtonType type = ButtonType::None;

    bool IsPositive() const { return type == ButtonType::OK || type == ButtonType::Yes || type == ButtonType::Retry; }
};

/// Base of every popup; docs/ui.md shows how to write one. Overrides of `Bind` and `OnCreate` call the base first.
/// A popup belongs to the scene's dialog root and destroys itself once it has closed.
class BaseDialog : public Component {
public:
    using DialogShowedDelegate = Action;
    using DialogClosedDelegate = Callback<int, ButtonType>;

    /// Makes a closed popup under the scene's dialog root.
    static Handle<Node> LoadTemplate(std::string_view path);
    static Handle<Node> LoadTemplate(const engine::Template& layout);
    template <class T>
    static Handle<T> LoadTemplate(std::string_view path) {
        return LoadTemplate(path)->Get<T>();
    }
    /// A scene that has no roots gets them on the first call.
    static Handle<Node> GetDialogRoot();
    static Handle<Node> GetErrorDialogRoot();

    Handle<engine::RectTransform> window;
    /// Empty in an untitled template.
    Handle<Text> titleText;
    Handle<Node> goButtonParent;
    DialogShowedDelegate onFinishedShowAction;
    /// Runs after the closing animation, while the popup still exists.
    DialogClosedDelegate onFinishedHideAction;

    void Create(const std::string& title, const ButtonList& buttonArgs = {});
    Handle<DialogButton> AddButton(const ButtonArgment& descriptor);
    /// The active buttons of the row, in order.
    std::vector<Handle<DialogButton>> GetButtons() const;
    /// The first of that type, or empty.
    Handle<DialogButton> GetButton(ButtonType type) const;
    /// For buttons outside the row: records the result. Ignored once closing has begun.
    void OnClick(int id, ButtonType type, bool isHideDialog = true);

    /// The opening starts on a later frame.
    void Show(float delayTime = 0);
    void Hide();
    /// The handler of a button in the layout that closes the popup and changes nothing.
    void Cancel();
    /// Shows it, unless that is done, and waits until it is closed or destroyed. `onFinishedHideAction` still runs.
    /// What the player entered can be read from the closed popup until the end of that frame.
    ///
    ///     const auto box = ConfirmDialog::CreateNoYesDialog("確認", "売却しますか？");
    ///     const DialogResult result = co_await box->ShowAndWait();
    Task<DialogResult> ShowAndWait();
    /// Puts it above the ordinary popups and the loading overlay.
    void MoveToErrorRoot();

    /// From `Show` until it has closed.
    bool IsShowing() const { return state_ != State::Created && state_ != State::Closed; }
    /// Showing, and neither on its way in nor out.
    bool IsOpen() const { return state_ == State::Open; }
    bool IsClosing() const { return state_ >= State::Closing; }
    /// Whether the opening animation has run to its end.
    bool IsFinishedTweenForward() const { return hasOpened_; }
    DialogResult Result() const { return *result_; }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    enum class State { Created, Waiting, Opening, Open, Closing, Closed };

    Routine OpenAfter(float delayTime);
    void Open();
    void OnTweenFinished();
    bool CoversAnotherPopup() const;

    Handle<engine::Tweener> tweenScale_;
    Handle<Image> background_;
    State state_ = State::Created;
    bool hasOpened_ = false;
    /// Shared with the routines that wait for it, which outlive the popup.
    Ref<DialogResult> result_ = MakeRef<DialogResult>();
};

}  // namespace Orsol::UI
