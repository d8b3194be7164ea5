#pragma once

#include "ui/popups/confirm_dialog.h"

/// Names the members who have a new costume story. Returns the popup unshown.
Handle<MessageWindow> CreateCostumeStoryNotice(const std::vector<int>& charaIds);
