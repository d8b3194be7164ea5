#pragma once

#include "data/chara_util.h"
#include "ui/popups/base_dialog.h"

/// Starts a flow that belongs to no component. It ends with the current scene.
void RunInScene(Routine flow);
/// Shows a popup, and runs `onOk` once a button of type OK has closed it.
void ShowThen(const Handle<Orsol::UI::BaseDialog>& popup, Action onOk);
/// Says what opens something that is locked so far: `lead` is the sentence, `condition` the lines in red.
void ShowLocked(const std::string& title, const std::string& lead, const std::string& condition);
/// The same for a place or a kind of mission, by its name.
void ShowLocked(const std::string& name, const std::string& condition);
/// For a scene whose hand-over names nothing that it could show: says so, and leads to the title.
Routine LeaveBrokenHandOver();

namespace CharaUtil {

/// Shows popups that have been created, each once the one before it has closed, and then runs `finishAction`.
Routine ShowWindow(std::vector<Handle<Orsol::UI::BaseDialog>> windows, Action finishAction = nullptr);

}  // namespace CharaUtil
