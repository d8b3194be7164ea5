/*
 * Builds a notice with a fixed title and text, and returns its routine to the caller.
 */
#include "screens/room/save_failure.h"

#include "ui/popups/confirm_dialog.h"

Routine TellSaveFailed() {
    return Orsol::UI::ConfirmDialog::Tell("保存エラー",
                                          "作品を保存できませんでした。\n端末の空き容量をご確認ください。");
}
