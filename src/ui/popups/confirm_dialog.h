#pragma once

#include "ui/popups/base_dialog.h"

namespace Orsol::UI {

/// The standard message box. The creators return it unopened, with the message centred. A box too low for its message
/// grows as it opens; only a message too long for the screen shrinks.
///
///     ConfirmDialog::CreateOkDialog("確認", "売却しました。")->Show();
///     const bool sell = co_await ConfirmDialog::Ask("確認", "売却しますか？");
class ConfirmDialog : public BaseDialog {
public:
    using Box = Handle<ConfirmDialog>;

    static Box CreateDialog(const std::string& title, const std::string& message, const ButtonList& buttons);
    static Box CreateOkDialog(const std::string& title, const std::string& message, Action okAction = nullptr);
    /// The name gives the order of the buttons. The OK or Yes action always comes first.
    static Box CreateOkCancelDialog(const std::string& title, const std::string& message, Action okAction = nullptr,
                                    Action cancelAction = nullptr);
    static Box CreateCancelOkDialog(const std::string& title, const std::string& message, Action okAction = nullptr,
                                    Action cancelAction = nullptr);
    static Box CreateYesNoDialog(const std::string& title, const std::string& message, Action yesAction = nullptr,
                                 Action noAction = nullptr);
    static Box CreateNoYesDialog(const std::string& title, const std::string& message, Action yesAction = nullptr,
                                 Action noAction = nullptr);
    static Box CreateScrollDialog(const std::string& title, const std::string& message, const ButtonList& buttons);
    static Box CreateScrollOkDialog(const std::string& title, const std::string& message, Action okAction = nullptr);

    /// For routines: shows an OK box and waits until it has closed.
    static Routine Tell(std::string title, std::string message);
    /// For routines: shows a Cancel and OK box; true for OK.
    static Task<bool> Ask(std::string title, std::string message);

    Handle<Text> messageText;

    /// The setters chain: `box->SetSize(416, 280).SetMessageFontSize(20).Show();`
    ConfirmDialog& SetSize(float width, float height);
    ConfirmDialog& SetWidth(int width) { return SetSize(static_cast<float>(width), GetSize().y); }
    ConfirmDialog& SetHeight(int height) { return SetSize(GetSize().x, static_cast<float>(height)); }
    ConfirmDialog& SetMessageAnchor(engine::Alignment anchor);
    ConfirmDialog& SetMessageFontSize(int size);
    Vec2 GetSize() const { return window->Size(); }
    int GetWidth() const { return static_cast<int>(GetSize().x); }
    int GetHeight() const { return static_cast<int>(GetSize().y); }
    int GetMessageFontSize() const { return messageText->fontSize; }

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void AvoidWrapping();
    void GrowToMessage();
};

}  // namespace Orsol::UI

/// A titled text of any length with an OK button.
class MessageWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<MessageWindow> CreateWindow();
    void SetData(const std::string& title, const std::string& message);

    void Bind(Fields& f) override;

private:
    Handle<Text> messageBody_;
};
