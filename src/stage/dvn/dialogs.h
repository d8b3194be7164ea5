#pragma once

#include "engine/engine.h"
#include "kp/port.h"

namespace dvn {

/// The message box of the "dialog" option. Unconnected, the message counts as read.
class Dialogs : public Kp::Port<Dialogs> {
public:
    virtual void ShowOk(const std::string& title, const std::string& message, std::optional<Vec2> size,
                        Action onOk) = 0;
};

}  // namespace dvn
