/*
 * Declares a common base for text entry popups and three windows that add nothing to it but a
 * creator. The creators fill the base's field, and callers read it back through `GetText`.
 */
#pragma once

#include "ui/popups/base_dialog.h"

/// Base of the popups that ask for a text. Checking what was entered is the caller's business.
class TextEntryWindow : public Orsol::UI::BaseDialog {
public:
    // Public, so that callers can also reach the field itself. It is connected by `Bind`.
    Handle<InputField> inputField;

    // Reads the field at the time of the call, so the window must still exist then.
    std::string GetText() const { return inputField->GetText(); }

    void Bind(Fields& f) override;

protected:
    // For the creators, after the prefab is loaded, as it writes straight to the bound parts.
    void Fill(const std::string& title, const std::string& message, const std::string& note, int characterLimit,
              const std::string& text, const std::string& okLabel = "");

private:
    Handle<Text> messageText_, subMessageText_;
};

class TextInputWindow : public TextEntryWindow {
public:
    static Handle<TextInputWindow> CreateDialog(const std::string& titleText, const std::string& messageText,
                                                int characterLimit, const std::string& text);
};

class TextAreaWindow : public TextEntryWindow {
public:
    static Handle<TextAreaWindow> CreateDialog(const std::string& titleText, const std::string& messageText,
                                               int characterLimit, const std::string& text,
                                               const std::string& placeholderText);
};

class ShareWindow : public TextEntryWindow {
public:
    static Handle<ShareWindow> CreateDialog(const std::string& titleText, const std::string& messageText,
                                            const std::string& helpText, int characterLimit, const std::string& text);
};
