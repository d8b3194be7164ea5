/*
 * Turns touches or mouse input into gestures and hands them to the registered receivers. On each
 * update `TouchSender` runs its tasks; a task's `CheckState` recognises at most one gesture, and
 * `Task` passes it through `Send` to the matching hook. The recognisers compare with positions
 * kept from their last call, so `CheckState` belongs once in a frame. Receivers sign up in
 * `OnCreate` and leave in `OnDestroy`.
 */
#include "kp/touch.h"

#include "engine/ui/pointer.h"

using engine::Input;
using engine::TouchPhase;

namespace Kp {
namespace Touch {

ENGINE_COMPONENT(TouchSender);

namespace {

using State = TouchSender::State;

/// Two fingers go the same way when the cosine between their moves is at least this, and pinch at its negative.
constexpr float kAligned = 0.5f;
constexpr float kPinchUnit = 1000;

void Send(AbstractTouchRecever& recever, const TouchInfoDesc& info) {
    switch (info.State) {
        case State::Began:
            return recever.TouchBegan(info);
        case State::Moved:
            return recever.TouchMoved(info);
        case State::Ended:
            return recever.TouchEnded(info);
        case State::Pinch:
            return recever.Pinch(info);
        case State::Swipe:
            return recever.DoubleMoved(info);
        case State::Canceled:
            return recever.TouchCanceled(info);
        case State::None:
        case State::Stationary:
            return;
    }
}

// `before` is the finger's last position, or `TOUCH_NONE_POINT` if it was not down. Beginning and
// moving count only on the stage, while an end or a cancel is reported for any finger with a known
// last position. From (100, 50) to (110, 50) the move is (10, 0).
TouchInfoDesc OneFinger(const engine::Touch& touch, Vec2 before, bool isOnStage) {
    const Vec2 at = touch.position;
    if (touch.phase == TouchPhase::Began && isOnStage) return {State::Began, at, TOUCH_NONE_POINT};
    if (touch.phase == TouchPhase::Moved && isOnStage && before != at) return {State::Moved, at, at - before};
    if (touch.phase == TouchPhase::Ended && before != TOUCH_NONE_POINT) return {State::Ended, at, at - before};
    if (touch.phase == TouchPhase::Canceled && before != TOUCH_NONE_POINT) return {State::Canceled, at, at - before};
    return {};
}

TouchInfoDesc TwoFingers(const TouchInfoDesc& a, const TouchInfoDesc& b) {
    if (a.State != State::Moved || b.State != State::Moved) return {};
    // No upper bounds: rounding can put the cosine just outside [-1, 1].
    const float cosine = glm::dot(engine::Normalize(a.MovePoint), engine::Normalize(b.MovePoint));
    // The swipe carries the mean of both moves: (10, 0) and (20, 0) have a cosine of 1 and give
    // (15, 0).
    if (cosine >= kAligned) return {.State = State::Swipe, .MovePoint = (a.MovePoint + b.MovePoint) / 2.f};
    // Moves roughly at right angles are neither gesture.
    if (cosine > -kAligned) return {};
    // Distance now less distance before, so spreading is positive. Fingers that go from x = 150
    // and 350 to 100 and 400 widen from 200 to 300, which gives 0.1.
    const float spread = glm::distance(a.TouchPoint, b.TouchPoint) -
                         glm::distance(a.TouchPoint - a.MovePoint, b.TouchPoint - b.MovePoint);
    return {.State = State::Pinch, .MovePoint = a.MovePoint, .PinchLength = spread / kPinchUnit};
}

}  // namespace

TouchSender::TouchSender() { touchTask_.push_back(std::make_unique<Touch>()); }

// Defined here because the header declares the class while `AbstractTouchTask` is still
// incomplete, and deleting the tasks needs the full type.
TouchSender::~TouchSender() = default;

void TouchSender::AddSendTarget(Handle<AbstractTouchRecever> recever) { recevers_.push_back(std::move(recever)); }

void TouchSender::RemoveSendTarget(const Handle<AbstractTouchRecever>& recever) {
    const auto found = std::ranges::find(recevers_, recever);
    if (found != recevers_.end()) recevers_.erase(found);
}

void TouchSender::OnUpdate() {
    if (recevers_.empty()) return;
    for (const auto& task : touchTask_) task->Task(recevers_);
}

void AbstractTouchTask::Task(const Recevers& recevers) {
    const auto info = CheckState();
    if (info.State == State::None) return;
    // Walks a copy, since a receiver may add or remove receivers during the call and so invalidate
    // iterators into the live list. The check against the live list skips those that have left.
    for (const auto& recever : Recevers(recevers))
        if (recever && std::ranges::count(recevers, recever) != 0)
            engine::Guarded("a gesture", [&] { Send(*recever, info); });
}

bool Touch::IsPointerOverUIObject() { return engine::Pointer::IsOverUi(Input::PointerPosition()); }

TouchInfoDesc Touch::CheckState() {
    const auto touches = Input::Touches();
    return Recognise(touches, !touches.empty() && (IsPointerOverUIObject() || engine::Pointer::IsStrayPress()));
}

TouchInfoDesc Touch::Recognise(std::span<const engine::Touch> touches, bool overUI) {
    std::array<TouchInfoDesc, MAX_FINGER> fingers;
    for (std::size_t slot = 0; slot < fingers.size(); ++slot) {
        const bool down = slot < touches.size();
        const bool began = down && touches[slot].phase == TouchPhase::Began;
        // Where the finger went down decides for the whole touch: one that starts on a widget
        // stays off the stage even after sliding away from it. An empty slot is reset to false.
        isOnStage_[slot] = began ? !overUI : down && isOnStage_[slot];
        if (down) fingers[slot] = OneFinger(touches[slot], beforeTouchPoint_[slot], isOnStage_[slot]);
        // Has to follow `OneFinger`, which needs the old position.
        beforeTouchPoint_[slot] = down ? touches[slot].position : TOUCH_NONE_POINT;
    }
    // As soon as the second finger reports anything, the first is no longer passed on alone; if
    // the second only begins while the first moves, the frame gives no gesture.
    return fingers[1].State == State::None ? fingers[0] : TwoFingers(fingers[0], fingers[1]);
}

TouchInfoDesc TouchEmulator::CheckState() {
    const Vec2 position = Input::PointerPosition();
    auto info = CheckButton(0, Input::IsPointerHeld(), position);
    // The left button goes first, and the right button and then the wheel are asked only if
    // nothing was found.
    if (info.State == State::None) info = CheckButton(1, Input::IsRightButtonHeld(), position);
    if (info.State == State::None && Input::Wheel() != 0 && !Touch::IsPointerOverUIObject())
        info = {State::Pinch, TOUCH_NONE_POINT, TOUCH_NONE_POINT, Input::Wheel()};
    // Both buttons are recorded whichever gave the gesture, and only after the checks, which
    // compare with the frame before.
    wasHeld_ = {Input::IsPointerHeld(), Input::IsRightButtonHeld()};
    beforeTouchPoint_ = position;
    return info;
}

TouchInfoDesc TouchEmulator::CheckButton(int button, bool held, Vec2 position) {
    const bool wasHeld = wasHeld_.at(button);
    // `dragging_` is shared by both buttons, so a second button pressed during a drag begins
    // nothing.
    if (held && !wasHeld && !dragging_ && !Touch::IsPointerOverUIObject()) {
        dragging_ = true;
        return {State::Began, position, TOUCH_NONE_POINT, 0, button};
    }
    if (held && dragging_ && beforeTouchPoint_ != position)
        return {button == 1 ? State::Swipe : State::Moved, position, position - beforeTouchPoint_, 0, button};
    // Past this point the button was released in this frame.
    if (held || !wasHeld) return {};
    dragging_ = false;
    return {State::Ended, position, position - beforeTouchPoint_, 0, button};
}

void Utility::InputKey(const std::function<void()>& tap) {
    const auto touches = Input::Touches();
    // The wheel and the right button put down two fingers at once, which is no tap.
    if (touches.size() == 1 && touches[0].phase == TouchPhase::Began && !engine::Pointer::IsStrayPress()) tap();
}

}  // namespace Touch

// `Instance` makes the sender if there is none yet, so receivers need no set-up order.
void AbstractTouchRecever::OnCreate() { Touch::TouchSender::Instance()->AddSendTarget(this); }

void AbstractTouchRecever::OnDestroy() {
    // `Instance` could make a new sender here while everything is being torn down.
    if (const auto sender = Touch::TouchSender::Existing()) sender->RemoveSendTarget(this);
}

}  // namespace Kp
