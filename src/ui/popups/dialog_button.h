#pragma once

#include "app/sound_helper.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

namespace Orsol::UI {

struct ButtonArgment;

/// A button in a popup's button row. Its type gives its look, its default label and its default sound.
class DialogButton : public Component {
public:
    /// `None` is the result of a popup that code has closed.
    ENGINE_MEMBER_ENUM(ButtonType, None, OK, Cancel, Yes, No, Retry, Other)
    /// Gets the id, the type and whether the press closes the popup.
    using PressHandler = Callback<int, ButtonType, bool>;

    /// The descriptor's `onClick` is the business of `action`.
    static Handle<DialogButton> Create(const ButtonArgment& descriptor, PressHandler action, Handle<Node> parent);

    int ID = 0;
    ButtonType Type = ButtonType::None;
    Handle<Text> label;

    bool Interactable() const { return button_->interactable; }
    void SetInteractable(bool interactable) { button_->interactable = interactable; }
    void OnClicked();

    void Bind(Fields& f) override;

private:
    PressHandler action_;
    bool isHideDialog_ = true;
    orsol::SoundHelper::SeID seId_{};
    Handle<Button> button_;
};

using ButtonType = DialogButton::ButtonType;

/// Describes one button: `{ButtonArgment::Close(), ButtonArgment::Ok({this, &Shop::Buy}, "購入")}`.
struct ButtonArgment {
    int id = 0;
    ButtonType type = ButtonType::None;
    /// Empty for the type's default label.
    std::string label = "";
    Action onClick = nullptr;
    bool isHideDialog = true;
    /// When false, `seId` is played in place of the type's sound.
    bool seAutoAssign = true;
    orsol::SoundHelper::SeID seId{};
    /// Drawn in the colour of what cannot be taken back, whatever the type.
    bool isDanger = false;

    static ButtonArgment Of(ButtonType type, Action onClick = nullptr, std::string label = "");
    static ButtonArgment Ok(Action onClick = nullptr, std::string label = "");
    static ButtonArgment Cancel(Action onClick = nullptr, std::string label = "");
    /// A Cancel button labelled "閉じる".
    static ButtonArgment Close(Action onClick = nullptr);

    /// Changed copies.
    ButtonArgment WithId(int buttonId) const;
    ButtonArgment WithSound(orsol::SoundHelper::SeID sound) const;
    ButtonArgment KeepingOpen() const;
    ButtonArgment AsDanger() const;
};

using ButtonList = std::vector<ButtonArgment>;

}  // namespace Orsol::UI
