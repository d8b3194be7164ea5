#pragma once

#include "engine/engine.h"

namespace orsol::helper {

class OrsolHelper {
public:
    static Vec2 ScreenSize();
    /// A routine that runs the action after that much scaled time.
    static Routine DelayAction(Action action, float delaySec);
    /// Shows a page in the overlay above the current screen.
    static void OpenWebview(const std::string& url);
};

}  // namespace orsol::helper

using orsol::helper::OrsolHelper;
