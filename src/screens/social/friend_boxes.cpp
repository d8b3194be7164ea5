/*
 * Builds the friend screens' message boxes, enlarges them and suspends the calling routine until
 * the player has answered.
 */
#include "screens/social/friend_boxes.h"

#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

namespace FriendBoxes {
namespace {

ConfirmDialog::Box Styled(ConfirmDialog::Box box) {
    // Adds to the size the box was created with, so styling a box twice would enlarge it twice.
    box->SetMessageFontSize(16).SetWidth(box->GetWidth() + 30).SetHeight(box->GetHeight() + 50);
    return box;
}

}  // namespace

Routine Tell(std::string title, std::string message) {
    const auto box = Styled(ConfirmDialog::CreateOkDialog(title, message));
    co_await box->ShowAndWait();
}

Task<bool> Confirm(std::string question) {
    const auto box = Styled(ConfirmDialog::CreateCancelOkDialog("確認", question));
    const DialogResult answer = co_await box->ShowAndWait();
    co_return answer.IsPositive();
}

}  // namespace FriendBoxes
