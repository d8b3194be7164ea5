/*
 * Describes popup buttons as plain values and turns each into a live button. A descriptor comes
 * from a factory, may pass through the copying modifiers, and is then combined with the look of
 * its type. A press plays the button's sound and reports to the handler that was given at
 * creation, which decides what happens next, closing included.
 */
#include "ui/popups/dialog_button.h"

using orsol::SoundHelper;

namespace Orsol::UI {
namespace {

struct ButtonLook {
    const char* layout;
    const char* label;
    SoundHelper::SeID sound;
};

ButtonLook LookOf(ButtonType type) {
    constexpr auto kPositive = "Prefabs/UI/Dialog/DialogPositiveButton";
    constexpr auto kNegative = "Prefabs/UI/Dialog/DialogNegativeButton";
    using enum SoundHelper::SeID;
    switch (type) {
        case ButtonType::OK:
            return {kPositive, "OK", Ok};
        case ButtonType::Cancel:
            return {kNegative, "キャンセル", Cancel};
        case ButtonType::Yes:
            return {kPositive, "はい", Ok};
        case ButtonType::No:
            return {kNegative, "いいえ", Cancel};
        case ButtonType::Retry:
            return {kPositive, "リトライ", Ok};
        case ButtonType::Other:
            return {"Prefabs/UI/Dialog/DialogOtherButton", "その他", Ok};
        // None and values outside the enum end here, so there is a layout to load whatever the
        // type.
        default:
            return {kNegative, "", Cancel};
    }
}

}  // namespace

ENGINE_COMPONENT(DialogButton);

ButtonArgment ButtonArgment::Of(ButtonType type, Action onClick, std::string label) {
    return {.type = type, .label = std::move(label), .onClick = std::move(onClick)};
}

ButtonArgment ButtonArgment::Ok(Action onClick, std::string label) {
    return Of(ButtonType::OK, std::move(onClick), std::move(label));
}

ButtonArgment ButtonArgment::Cancel(Action onClick, std::string label) {
    return Of(ButtonType::Cancel, std::move(onClick), std::move(label));
}

// The type is Cancel, so a handler cannot tell this button from a plain Cancel by type; give it an
// id if that matters.
ButtonArgment ButtonArgment::Close(Action onClick) { return Cancel(std::move(onClick), "閉じる"); }

// Like the other modifiers, this changes a copy, so a shared descriptor stays as it was and calls
// can be chained: Ok().WithId(3).KeepingOpen() has type OK, id 3 and isHideDialog false.
ButtonArgment ButtonArgment::WithId(int buttonId) const {
    auto copy = *this;
    copy.id = buttonId;
    return copy;
}

ButtonArgment ButtonArgment::WithSound(SoundHelper::SeID sound) const {
    auto copy = *this;
    // Without this, Create would take the type's sound and ignore seId.
    copy.seAutoAssign = false;
    copy.seId = sound;
    return copy;
}

ButtonArgment ButtonArgment::KeepingOpen() const {
    auto copy = *this;
    copy.isHideDialog = false;
    return copy;
}

ButtonArgment ButtonArgment::AsDanger() const {
    auto copy = *this;
    copy.isDanger = true;
    return copy;
}

Handle<DialogButton> DialogButton::Create(const ButtonArgment& descriptor, PressHandler action, Handle<Node> parent) {
    const ButtonLook look = LookOf(descriptor.type);
    // Danger replaces only the layout. A Yes button marked so still says "はい" by default and plays
    // the Ok sound.
    const char* layout = descriptor.isDanger ? "Prefabs/UI/Dialog/DialogDangerButton" : look.layout;
    const auto made = engine::Instantiate<DialogButton>(layout, std::move(parent));
    made->ID = descriptor.id;
    made->Type = descriptor.type;
    made->label->text = descriptor.label.empty() ? look.label : descriptor.label;
    made->action_ = std::move(action);
    made->isHideDialog_ = descriptor.isHideDialog;
    made->seId_ = descriptor.seAutoAssign ? look.sound : descriptor.seId;
    return made;
}

void DialogButton::OnClicked() {
    // Without a handler the press is silent too.
    if (!action_) return;
    SoundHelper::PlaySe(seId_);
    action_(ID, Type, isHideDialog_);
}

void DialogButton::Bind(Fields& f) {
    f("caption", label);
    f("button", button_);
    f.Handler("OnClicked", this, &DialogButton::OnClicked);
}

}  // namespace Orsol::UI
