#pragma once

#include "stage/dvn/dvn.h"

namespace orsol::controller {

/// Base of a screen's component that hears the stage's gestures, from its first frame until it is destroyed.
class AbstractTouchChara : public Component {
public:
    virtual void InputKey(const dvn::TouchEventData& desc) = 0;

protected:
    /// An override calls this one.
    void OnStart() override { dvn::Stage().AddClick({this, &AbstractTouchChara::InputKey}); }
};

}  // namespace orsol::controller
