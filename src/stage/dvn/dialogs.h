#pragma once

#include "engine/engine.h"
#include "kp/port.h"

namespace dvn {

/// The popups that scripts raise. Unconnected, an error only goes to the log and a message counts as read.
class Dialogs : public Kp::Port<Dialogs> {
public:
    /// Its only button leads to the title.
    virtual void ShowError(const std::string& title, const std::string& message) = 0;
    virtual void ShowOk(const std::string& title, const std::string& message, std::optional<Vec2> size,
                        Action onOk) = 0;
};

}  // namespace dvn
