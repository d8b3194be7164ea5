/*
 * Builds message boxes from a layout, a message and a list of buttons. The named creators differ
 * only in the buttons, their order and the layout, and all of them end in one shared helper. Tell
 * and Ask wrap the same creators for coroutines and wait until the box has closed. When a box
 * starts, it first fits the type to the width and then grows the window to the height the message
 * needs. A second, simpler window gets its title and text after it has been made.
 */
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using Box = ConfirmDialog::Box;

namespace {

Box CreateFrom(std::string_view layout, const std::string& title, const std::string& message,
               const ButtonList& buttons) {
    const auto box = BaseDialog::LoadTemplate<ConfirmDialog>(layout);
    box->messageText->text = message;
    box->Create(title, buttons);
    return box;
}

ButtonArgment Yes(Action action) { return ButtonArgment::Of(ButtonType::Yes, std::move(action)); }
ButtonArgment No(Action action) { return ButtonArgment::Of(ButtonType::No, std::move(action)); }

}  // namespace

ENGINE_COMPONENT(ConfirmDialog);
ENGINE_COMPONENT(MessageWindow);

Box ConfirmDialog::CreateDialog(const std::string& title, const std::string& message, const ButtonList& buttons) {
    return CreateFrom("Prefabs/UI/Dialog/ConfirmDialog", title, message, buttons);
}

// The action may be null; the button then does no more than answer the box.
Box ConfirmDialog::CreateOkDialog(const std::string& title, const std::string& message, Action okAction) {
    return CreateDialog(title, message, {ButtonArgment::Ok(okAction)});
}

Box ConfirmDialog::CreateOkCancelDialog(const std::string& title, const std::string& message, Action okAction,
                                        Action cancelAction) {
    return CreateDialog(title, message, {ButtonArgment::Ok(okAction), ButtonArgment::Cancel(cancelAction)});
}

Box ConfirmDialog::CreateCancelOkDialog(const std::string& title, const std::string& message, Action okAction,
                                        Action cancelAction) {
    return CreateDialog(title, message, {ButtonArgment::Cancel(cancelAction), ButtonArgment::Ok(okAction)});
}

Box ConfirmDialog::CreateYesNoDialog(const std::string& title, const std::string& message, Action yesAction,
                                     Action noAction) {
    return CreateDialog(title, message, {Yes(yesAction), No(noAction)});
}

// Only the order in the list differs from CreateYesNoDialog. Each action is tied to its button
// type, so the order cannot mix them up.
Box ConfirmDialog::CreateNoYesDialog(const std::string& title, const std::string& message, Action yesAction,
                                     Action noAction) {
    return CreateDialog(title, message, {No(noAction), Yes(yesAction)});
}

Box ConfirmDialog::CreateScrollDialog(const std::string& title, const std::string& message, const ButtonList& buttons) {
    return CreateFrom("Prefabs/UI/Dialog/ConfirmScrollDialog", title, message, buttons);
}

Box ConfirmDialog::CreateScrollOkDialog(const std::string& title, const std::string& message, Action okAction) {
    return CreateScrollDialog(title, message, {ButtonArgment::Ok(okAction)});
}

// The strings are taken by value so that the coroutine frame owns them; references could outlive a
// caller's temporaries.
Routine ConfirmDialog::Tell(std::string title, std::string message) {
    const auto box = CreateOkDialog(title, message);
    co_await box->ShowAndWait();
}

// No actions are passed, since the answer comes from the awaited result and not from a callback.
Task<bool> ConfirmDialog::Ask(std::string title, std::string message) {
    const auto box = CreateCancelOkDialog(title, message);
    const DialogResult result = co_await box->ShowAndWait();
    co_return result.IsPositive();
}

// A height set before the box starts is a lower limit: GrowToMessage may raise it but never
// reduces it.
ConfirmDialog& ConfirmDialog::SetSize(float width, float height) {
    window->SetSize({width, height});
    return *this;
}

ConfirmDialog& ConfirmDialog::SetMessageAnchor(engine::Alignment anchor) {
    messageText->align = anchor;
    return *this;
}

ConfirmDialog& ConfirmDialog::SetMessageFontSize(int size) {
    messageText->fontSize = size;
    return *this;
}

// This override replaces the base's binding, so the base has to be called as well.
void ConfirmDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("messageText", messageText);
}

// The order matters: AvoidWrapping settles the type size, and GrowToMessage measures the height
// that results from it. A message without shrinkToFit keeps its type size and its window.
void ConfirmDialog::OnStart() {
    if (!messageText->shrinkToFit) return;
    AvoidWrapping();
    GrowToMessage();
}

// Messages bring their own line breaks, so slightly smaller type reads better than a line's last letters on their own.
void ConfirmDialog::AvoidWrapping() {
    // A message of size 20 that is too wide is tried at 19, 18 and 17. If 17 is still too wide, it
    // goes back to 20 and wraps. A size of 17 or less is never changed.
    constexpr int kSmallestUnwrapped = 17;
    Text& message = *messageText;
    const int wanted = message.fontSize;
    const auto tooWide = [&] { return message.PreferredWidth() > message.GetRect().Size().x; };
    while (tooWide() && message.fontSize > kSmallestUnwrapped) --message.fontSize;
    if (tooWide()) message.fontSize = wanted;
}

void ConfirmDialog::GrowToMessage() {
    constexpr float kTallest = 560, kAir = 16;
    // With a text area 120 high and a message that needs 180, 180 + 16 - 120 gives 76, so a window
    // of 280 becomes 356. One of 520 would reach 596 and stops at 560. This counts on the text
    // area stretching with the window.
    const float lacking = messageText->PreferredHeight() + kAir - messageText->GetRect().Size().y;
    const Vec2 size = GetSize();
    // A window that is already 560 or taller is left alone, so the limit cannot shrink it.
    if (lacking > 0 && size.y < kTallest) SetSize(size.x, std::min(size.y + lacking, kTallest));
}

Handle<MessageWindow> MessageWindow::CreateWindow() {
    const auto popup = LoadTemplate<MessageWindow>("Prefabs/MessageWindow");
    popup->Create("", {ButtonArgment::Ok()});
    return popup;
}

void MessageWindow::SetData(const std::string& title, const std::string& message) {
    titleText->text = title;
    messageBody_->text = message;
}

void MessageWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("messageBody", messageBody_);
}
