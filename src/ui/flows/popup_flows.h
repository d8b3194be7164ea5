#pragma once

#include "data/chara_util.h"
#include "ui/popups/base_dialog.h"

/// Starts a flow that belongs to no component. It ends with the current scene.
void RunInScene(Routine flow);
/// Shows a popup, and runs `onOk` once a button of type OK has closed it.
void ShowThen(const Handle<Orsol::UI::BaseDialog>& popup, Action onOk);
/// For a scene whose hand-over names nothing that it could show: says so, and leads to the title.
Routine LeaveBrokenHandOver();

namespace CharaUtil {

/// Shows popups that have been created, each once the one before it has closed, and then runs `finishAction`.
Routine ShowWindow(std::vector<Handle<Orsol::UI::BaseDialog>> windows, Action finishAction = nullptr);

}  // namespace CharaUtil
