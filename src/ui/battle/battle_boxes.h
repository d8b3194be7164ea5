#pragma once

#include "ui/popups/confirm_dialog.h"

/// The message boxes and the ways out that both battles have.
namespace orsol {

/// Gives a message box the size that the battles' boxes share, or more where its text needs that.
Orsol::UI::ConfirmDialog::Box Sized(Orsol::UI::ConfirmDialog::Box box);
/// The No and Yes box that asks whether to give up.
Orsol::UI::ConfirmDialog::Box CreateRetireConfirmation(bool isCorridor = false);
/// The Cancel and OK box that asks whether to leave the battle for later. A raid may be over by then.
Orsol::UI::ConfirmDialog::Box CreateHomeConfirmation(bool isRaid = false);
/// Tells a player whose party is down that no continue is left.
Orsol::UI::ConfirmDialog::Box CreateNoContinueNotice();
/// For a battle's menu: asks, and on a yes runs `confirmed` and closes the menu.
Routine ConfirmAndClose(Handle<Orsol::UI::BaseDialog> menu, Orsol::UI::ConfirmDialog::Box question, Action confirmed);
/// Asks a player whose party is down in a raid; true for home, false for staying.
Task<bool> AskToLeaveRaid();
void HidePopups();

void GoToBattleResult(const std::string& battleId);
/// Through the loading scene, which fetches the items.
void GoHomeFromBattle();

}  // namespace orsol
