/*
 * Keeps one state for each of two fingers, fed by queued touch messages and advanced in OnUpdate.
 * Step turns a finger's message into a movement and a state, and raises taps on release; only
 * after both fingers have been stepped are their movements compared and reported as a swipe or
 * pinch.
 */
#include "screens/member/tap_manager.h"

#include "engine/render/camera.h"
#include "kp/screen_utility.h"

using engine::TouchPhase;

namespace orsol::controller {

ENGINE_COMPONENT(TapManager);

void TapManager::Queue(FingerInfo info, TouchPhase phase) {
    if (info.FingerID >= 0 && info.FingerID < MULTI_TOUCH_MAX_NUM)
        figures_[info.FingerID].message = TapInfo{info.TapPoint, phase};
}

void TapManager::Reset() {
    for (auto& figure : figures_) figure = {.action = figure.action};
}

void TapManager::OnUpdate() {
    for (auto& figure : figures_) Step(figure);
    const auto& [first, second] = figures_;
    const bool firstMoves = first.action == Finger::Double, secondMoves = second.action == Finger::Double;
    if (firstMoves && secondMoves)
        ReportBoth(first, second);
    else if (firstMoves || secondMoves)
        OnSwipe((firstMoves ? first : second).deltaVec);
}

void TapManager::Step(Figure& figure) {
    figure.deltaVec = Vec2(0);
    if (figure.doubleTapRemain > 0) figure.doubleTapRemain -= engine::Time::Delta();
    const auto message = std::exchange(figure.message, std::nullopt);
    if (!message) {
        // A frame without a message means no movement, so the finger stops counting as moving and
        // reports no swipe.
        if (figure.action == Finger::Double) figure.action = Finger::Shingle;
        return;
    }
    // From (10, 10) to (14, 10) gives a movement of (4, 0), and the new point becomes the base for
    // the next message.
    figure.deltaVec = message->TapPoint - std::exchange(figure.touchPoint, message->TapPoint);
    const auto hit = Camera ? engine::Physics::Raycast(Camera->ScreenPointToRay(message->TapPoint)) : std::nullopt;
    const Handle<engine::Collider> under = hit ? hit->collider : nullptr;
    if (message->Phase == TouchPhase::Began) {
        figure.action = Finger::Shingle;
        figure.pushObj = under;
    } else if (message->Phase == TouchPhase::Moved) {
        // Without a camera, any move ends the tap. With one, a finger that pressed no collider
        // stays a tap while it is over none.
        if (!Camera || under != figure.pushObj) figure.action = Finger::Double;
    } else if (std::exchange(figure.action, Finger::None) == Finger::Shingle && message->Phase == TouchPhase::Ended) {
        Release(figure);
    }
}

void TapManager::Release(Figure& figure) {
    constexpr float kDoubleTapDuration = 0.25f;
    // Taps at 0, 0.2 and 0.3 seconds give OnTap, OnDoubleTap, OnTap: the second does not restart
    // the time.
    if (figure.doubleTapRemain > 0) return OnDoubleTap();
    figure.doubleTapRemain = kDoubleTapDuration;
    OnTap();
}

void TapManager::ReportBoth(const Figure& a, const Figure& b) {
    constexpr float kAligned = 0.5f;
    // No outer bounds: rounding can put the cosine just outside [-1, 1].
    const float cosine = glm::dot(engine::Normalize(a.deltaVec), engine::Normalize(b.deltaVec));
    if (cosine >= kAligned)
        OnMultiSwipe((a.deltaVec + b.deltaVec) / 2.f);
    else if (cosine <= -kAligned)
        OnPinch(glm::distance(a.touchPoint, b.touchPoint) -
                glm::distance(a.touchPoint - a.deltaVec, b.touchPoint - b.deltaVec));
}

}  // namespace orsol::controller
