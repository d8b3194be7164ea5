#pragma once

#include "engine/engine.h"

/// Base of the bars that slide off their edge of the screen and back.
class SlidingBar : public Component {
public:
    /// True while it slides; its buttons do nothing then.
    bool IsBlock() const { return slide_.IsRunning(); }

protected:
    void OnCreate() override;
    /// `direction` is 1 for up and -1 for down.
    void SlideOut(float direction);
    void SlideOutRight();
    void SlideBack() { SlideTo(origin_); }

private:
    void SlideTo(Vec2 target);

    Vec2 origin_{0};
    engine::RoutineHandle slide_;
};
