#pragma once

#include "engine/platform/input.h"
#include "kp/singleton.h"

namespace Kp {

class AbstractTouchRecever;

namespace Touch {

class AbstractTouchTask;
using Recevers = std::vector<Handle<AbstractTouchRecever>>;

/// Recognises one- and two-finger gestures and hands each to all receivers, in the order of their registration.
class TouchSender : public SingletonBehaviour<TouchSender> {
public:
    ENGINE_MEMBER_ENUM(State, None, Began, Moved, Stationary, Pinch, Swipe, Ended, Canceled)

    TouchSender();
    ~TouchSender() override;

    void AddSendTarget(Handle<AbstractTouchRecever> recever);
    void RemoveSendTarget(const Handle<AbstractTouchRecever>& recever);

protected:
    void OnUpdate() override;

private:
    std::vector<std::unique_ptr<AbstractTouchTask>> touchTask_;
    Recevers recevers_;
};

inline constexpr Vec2 TOUCH_NONE_POINT{-1, -1};

struct TouchInfoDesc {
    TouchSender::State State = TouchSender::State::None;
    /// In screen units; zero for two fingers.
    Vec2 TouchPoint{0};
    /// Since the frame before; (-1, -1) for Began.
    Vec2 MovePoint{0};
    /// The change in the fingers' distance, divided by 1000.
    float PinchLength = 0;
    int FingerID = 0;
};

/// A recogniser.
class AbstractTouchTask {
public:
    virtual ~AbstractTouchTask() = default;
    /// Once a frame. The list may change during the call: those who leave it are skipped, newcomers wait.
    void Task(const Recevers& recevers);

protected:
    /// This frame's gesture; its state is None when there is none.
    virtual TouchInfoDesc CheckState() = 0;
};

class Touch : public AbstractTouchTask {
public:
    static constexpr int MAX_FINGER = 2;

    static bool IsPointerOverUIObject();
    /// One frame's step, apart from the engine's input.
    TouchInfoDesc Recognise(std::span<const engine::Touch> touches, bool overUI);

protected:
    TouchInfoDesc CheckState() override;

private:
    std::array<Vec2, MAX_FINGER> beforeTouchPoint_{TOUCH_NONE_POINT, TOUCH_NONE_POINT};
    /// Whether the finger went down beside the widgets, for that decides whose its moves are.
    std::array<bool, MAX_FINGER> isOnStage_{};
};

/// The same gestures straight from the mouse: the right button swipes and the wheel pinches.
class TouchEmulator : public AbstractTouchTask {
protected:
    TouchInfoDesc CheckState() override;

private:
    TouchInfoDesc CheckButton(int button, bool held, Vec2 position);

    bool dragging_ = false;
    std::array<bool, 2> wasHeld_{};
    Vec2 beforeTouchPoint_ = TOUCH_NONE_POINT;
};

class Utility {
public:
    /// Calls `tap` if a first finger went down in this frame, also on a widget. A stray press is no tap.
    static void InputKey(const std::function<void()>& tap);
};

}  // namespace Touch

/// Receives gestures for as long as it exists, active or not. An override of a hook calls its base.
class AbstractTouchRecever : public Component {
public:
    virtual void TouchBegan(Touch::TouchInfoDesc) {}
    virtual void TouchMoved(Touch::TouchInfoDesc) {}
    virtual void TouchEnded(Touch::TouchInfoDesc) {}
    virtual void Pinch(Touch::TouchInfoDesc) {}
    virtual void DoubleMoved(Touch::TouchInfoDesc) {}
    virtual void TouchCanceled(Touch::TouchInfoDesc) {}

protected:
    void OnCreate() override;
    void OnDestroy() override;
};

}  // namespace Kp
