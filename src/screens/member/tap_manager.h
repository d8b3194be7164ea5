#pragma once

#include "engine/engine.h"
#include "engine/platform/input.h"

namespace engine {
class Camera;
class Collider;
}  // namespace engine

namespace orsol::controller {

/// Turns the touch messages of two fingers into taps, swipes and pinches, once a frame. With a camera, a finger that
/// moves on the collider that it pressed is still a tap.
class TapManager : public Component {
public:
    static constexpr int MULTI_TOUCH_MAX_NUM = 2;

    struct FingerInfo {
        Vec2 TapPoint{0};
        int FingerID = 0;
    };

    Handle<engine::Camera> Camera;
    engine::Event<> OnTap, OnDoubleTap;
    /// This frame's movement: of one finger, and the mean of two.
    engine::Event<Vec2> OnSwipe, OnMultiSwipe;
    /// Positive when the fingers spread.
    engine::Event<float> OnPinch;

    void TouchBegan(FingerInfo info) { Queue(info, engine::TouchPhase::Began); }
    void TouchMoved(FingerInfo info) { Queue(info, engine::TouchPhase::Moved); }
    void TouchEnded(FingerInfo info) { Queue(info, engine::TouchPhase::Ended); }
    void TouchCanceled(FingerInfo info) { Queue(info, engine::TouchPhase::Canceled); }
    /// Where the first finger was last.
    Vec2 ReleasePoint() const { return figures_[0].touchPoint; }
    /// Forgets the messages and the fingers' places. A finger that is down stays down.
    void Reset();

protected:
    void OnUpdate() override;

private:
    /// Up; down and still a tap; moving.
    enum class Finger { None, Shingle, Double };

    struct TapInfo {
        Vec2 TapPoint;
        engine::TouchPhase Phase;
    };

    struct Figure {
        Finger action = Finger::None;
        /// Only a frame's last message counts.
        std::optional<TapInfo> message = {};
        Vec2 touchPoint{0}, deltaVec{0};
        float doubleTapRemain = 0;
        Handle<engine::Collider> pushObj = {};
    };

    void Queue(FingerInfo info, engine::TouchPhase phase);
    void Step(Figure& figure);
    void Release(Figure& figure);
    void ReportBoth(const Figure& a, const Figure& b);

    std::array<Figure, MULTI_TOUCH_MAX_NUM> figures_;
};

}  // namespace orsol::controller
