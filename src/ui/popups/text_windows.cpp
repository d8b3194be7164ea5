/*
 * Builds three text entry popups that differ in their prefab, their note and the label of the OK
 * button. Each creator loads its prefab and passes the texts to `Fill`, which prepares the field
 * and then creates the dialog. Showing it is left to the caller.
 */
#include "ui/popups/text_windows.h"

using Orsol::UI::ButtonArgment;

namespace {

// Full-width and half-width characters count alike; a limit of 20 gives "※全半角合わせて20文字以内" as the
// second line.
std::string LimitNote(int characterLimit) {
    return Format("※枠内クリックで入力可能\n※全半角合わせて{0}文字以内", characterLimit);
}

}  // namespace

ENGINE_COMPONENT(TextInputWindow);
ENGINE_COMPONENT(TextAreaWindow);
ENGINE_COMPONENT(ShareWindow);

void TextEntryWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("inputField", inputField);
    f("messageText", messageText_);
    f("subMessageText", subMessageText_);
}

void TextEntryWindow::Fill(const std::string& title, const std::string& message, const std::string& note,
                           int characterLimit, const std::string& text, const std::string& okLabel) {
    messageText_->text = message;
    subMessageText_->text = note;
    // The limit goes in before the text, so that the text is set under this limit and not the
    // prefab's.
    inputField->characterLimit = characterLimit;
    inputField->SetText(text);
    // Neither button gets an action here, so the caller has to act on the dialog's outcome.
    Create(title, {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, okLabel)});
}

Handle<TextInputWindow> TextInputWindow::CreateDialog(const std::string& titleText, const std::string& messageText,
                                                      int characterLimit, const std::string& text) {
    const auto popup = LoadTemplate<TextInputWindow>("TextInputWindow");
    popup->Fill(titleText, messageText, LimitNote(characterLimit), characterLimit, text);
    return popup;
}

Handle<TextAreaWindow> TextAreaWindow::CreateDialog(const std::string& titleText, const std::string& messageText,
                                                    int characterLimit, const std::string& text,
                                                    const std::string& placeholderText) {
    const auto popup = LoadTemplate<TextAreaWindow>("TextAreaWindow");
    // Set here because `Fill` does not deal with placeholders.
    popup->inputField->placeholder->text = placeholderText;
    popup->Fill(titleText, messageText, LimitNote(characterLimit), characterLimit, text);
    return popup;
}

// The caller's help text takes the place of the standard note. The limit still applies, so that
// text has to mention it if the player is to know.
Handle<ShareWindow> ShareWindow::CreateDialog(const std::string& titleText, const std::string& messageText,
                                              const std::string& helpText, int characterLimit,
                                              const std::string& text) {
    const auto popup = LoadTemplate<ShareWindow>("ShareWindow");
    popup->Fill(titleText, messageText, helpText, characterLimit, text, "シェア");
    return popup;
}
