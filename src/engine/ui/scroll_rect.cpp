/*
 * Scrolls a content rectangle inside a view. Drag, wheel, bars and ScrollTo each work out a move,
 * which MoveContent adds to the content's anchored position; Correction tells how far a move would
 * leave the ends. The late update then coasts or springs back unless a drag holds the content,
 * measures what has moved since the last one, refreshes the bars and raises the event. The
 * handlers and the late update share dragging_ and velocity.
 */
#include "engine/ui/scroll_rect.h"

#include "engine/core/time.h"
#include "engine/scene/fields.h"
#include "engine/ui/canvas.h"
#include "engine/ui/geometry.h"
#include "engine/ui/layout_group.h"

namespace engine {
namespace {

/// Distances below this count as none.
constexpr float kNegligible = 0.01f;
// Units a second. Decay by a factor never reaches zero by itself, so a slower coast is ended.
constexpr float kRestingSpeed = 2;
/// A spring this close to its end is there.
constexpr float kSettled = 0.25f;
constexpr float kSmallestHandle = 0.08f;
/// How quickly the speed follows a drag, in 1 / seconds.
constexpr float kSpeedResponse = 10;

/// How far content follows a pull beyond its end: ever less, and never by the whole view.
float Stretch(float pull, float view) {
    // The first units of a pull count about 0.55 each, later ones less: in a view of 400, a pull
    // of 100 gives about 48 and one of 400 about 142.
    constexpr float kGive = 0.55f;
    return view > 0 ? (1 - 1 / (std::abs(pull) * kGive / view + 1)) * view * Sign(pull) : 0;
}

}  // namespace

ENGINE_COMPONENT(ScrollRect);

void ScrollRect::Bind(Fields& f) {
    f("content", content);
    f.Optional("viewport", viewport);
    f.Optional("horizontalScrollbar", horizontalScrollbar);
    f.Optional("verticalScrollbar", verticalScrollbar);
    f("horizontal", horizontal);
    f("vertical", vertical);
    f("movement", movement);
    f("elasticity", elasticity);
    f("inertia", inertia);
    f("decelerationRate", decelerationRate);
    f("wheelStep", wheelStep);
    f("onValueChanged", onValueChanged);
}

void ScrollRect::OnCreate() {
    if (horizontalScrollbar) horizontalScrollbar->onValueChanged.Add({this, &ScrollRect::SetHorizontalPosition});
    if (verticalScrollbar) verticalScrollbar->onValueChanged.Add({this, &ScrollRect::SetVerticalPosition});
    if (content) lastPosition_ = content->AnchoredPosition();
}

// If dragging_ stayed on, the late update would not coast and OnWheel would do nothing after the
// next enable.
void ScrollRect::OnDisable() {
    dragging_ = false;
    StopMovement();
}

/// By local values alone, so that it holds while a window above is scaled to nothing.
Rect ScrollRect::BoundsInView(const RectTransform& rect) const {
    const Node& view = View().GetNode();
    return ui::MappedBounds(rect.LocalRect(), [&](Vec2 corner) {
        Vec3 point(corner, 0);
        if (!rect.GetNode().IsInside(view))
            return Vec2(view.InverseTransformPoint(rect.GetNode().TransformPoint(point)));
        // Climbs parent by parent, scaling, rotating, then shifting the point. The loop ends only
        // at the view, hence the test for being inside it.
        for (const Node* at = &rect.GetNode(); at != &view; at = at->Parent().Get())
            point = at->LocalPosition() + at->LocalRotation() * (at->LocalScale() * point);
        return Vec2(point);
    });
}

/// Content that is smaller than the view counts as grown to it, away from its pivot.
Rect ScrollRect::ContentBounds() const {
    const Rect bounds = BoundsInView(*content);
    const Vec2 lacking = glm::max(View().Size() - bounds.Size(), 0.f);
    // In a view 400 high, content 300 high with its pivot at the top gains the lacking 100 below,
    // so it rests against the top edge.
    return ui::Between(bounds.Min() - lacking * content->Pivot(), bounds.Max() + lacking * (1.f - content->Pivot()));
}

Vec2 ScrollRect::Hidden() const { return (ContentBounds().Size() - View().Size()) * Axes(); }

/// What would bring the content back over the whole view after `move`.
Vec2 ScrollRect::Correction(Vec2 move) const {
    if (movement == ScrollMovement::Unrestricted) return {};
    const Rect bounds = ContentBounds(), view = View().LocalRect();
    // The bounds are at least as large as the view, so at most one term counts on an axis. With a
    // view from 0 to 400 and content from -100 to 500, a move of 150 opens a gap of 50 at the low
    // end and gives -50.
    Vec2 correction = glm::min(view.Min() - bounds.Min() - move, 0.f) + glm::max(view.Max() - bounds.Max() - move, 0.f);
    for (int axis : {0, 1})
        if (std::abs(correction[axis]) < kNegligible) correction[axis] = 0;
    return correction * Axes();
}

void ScrollRect::MoveContent(Vec2 move) {
    if (move != Vec2(0)) content->SetAnchoredPosition(content->AnchoredPosition() + move);
}

Vec2 ScrollRect::NormalizedPosition() const {
    const Rect bounds = ContentBounds(), view = View().LocalRect();
    const Vec2 hidden = bounds.Size() - view.Size(), before = view.Min() - bounds.Min();
    // A position that was set reads back exactly, so that callers can tell that it has been reached.
    Vec2 position = requested_;
    // With 200 hidden and 50 of it before the view's low edge, the position is 0.25. With nothing
    // hidden there is nothing to divide by, and the requested value stands.
    for (int axis : {0, 1})
        if (hidden[axis] > kNegligible && std::abs(before[axis] - requested_[axis] * hidden[axis]) > kNegligible)
            position[axis] = before[axis] / hidden[axis];
    return position;
}

void ScrollRect::SetPositionOn(int axis, float position) {
    // The sizes read below depend on the layout, so it has to be brought up to date first.
    LayOutNow(GetNode());
    const Rect bounds = ContentBounds(), view = View().LocalRect();
    Vec2 move(0);
    move[axis] = (view.Min() - bounds.Min() - position * (bounds.Size() - view.Size()))[axis];
    MoveContent(move);
    velocity[axis] = 0;
    requested_[axis] = position;
}

void ScrollRect::ScrollTo(Node& item) {
    LayOutNow(GetNode());
    const Rect bounds = BoundsInView(item.GetRect()), view = View().LocalRect();
    // An item past the low edge gives a positive term, one past the high edge a negative one, and
    // one in full view none. Correction then keeps the move from opening a gap at an end.
    const Vec2 move = (glm::max(view.Min() - bounds.Min(), 0.f) + glm::min(view.Max() - bounds.Max(), 0.f)) * Axes();
    MoveContent(move + Correction(move));
    StopMovement();
}

bool ScrollRect::CanDrag() const {
    if (!content) return false;
    const Vec2 hidden = Hidden();
    return movement == ScrollMovement::Unrestricted || std::max(hidden.x, hidden.y) > kSettled;
}

void ScrollRect::OnDragPossible(const PointerEvent&) { StopMovement(); }

void ScrollRect::OnBeginDrag(const PointerEvent& event) {
    // Counts from the press, not from where the drag was recognised, so the content also makes up
    // the threshold distance.
    const auto start = ScreenToLocal(View().GetNode(), event.pressPosition);
    if (!start || !content) return;
    dragging_ = true;
    dragStart_ = *start;
    contentStart_ = content->AnchoredPosition();
}

void ScrollRect::OnDrag(const PointerEvent& event) {
    const auto now = ScreenToLocal(View().GetNode(), event.position);
    if (!dragging_ || !now) return;
    // Measured from the start of the drag instead of summing deltas, so that what the limits hold
    // back is regained as the pointer returns.
    const Vec2 move = (contentStart_ + *now - dragStart_ - content->AnchoredPosition()) * Axes();
    const Vec2 correction = Correction(move), view = View().Size();
    const Vec2 stretch(Stretch(correction.x, view.x), Stretch(correction.y, view.y));
    // Correction takes back the whole overshoot and Elastic gives the damped part again: pulled
    // 100 past the end in a view of 400, the content stands about 48 past it.
    MoveContent(move + correction - (movement == ScrollMovement::Elastic ? stretch : Vec2(0)));
}

void ScrollRect::OnEndDrag(const PointerEvent&) { dragging_ = false; }

void ScrollRect::OnWheel(const PointerEvent& event) {
    if (!content || dragging_) return;
    const float step = event.wheel * wheelStep;
    // A notch away from the player lowers the content, showing what is above. The wheel scrolls
    // sideways only when vertical is off.
    const Vec2 move = (vertical ? Vec2(0, -step) : Vec2(step, 0)) * Axes();
    MoveContent(move + Correction(move));
    StopMovement();
}

void ScrollRect::Coast(float seconds) {
    const Vec2 correction = Correction({});
    Vec2 move(0);
    for (int axis : {0, 1}) {
        float& speed = velocity[axis];
        if (correction[axis] != 0 && movement == ScrollMovement::Elastic) {
            // A critically damped spring, solved exactly so that it is stable at any frame rate.
            const float rate = 2 / std::max(elasticity, 0.001f), decay = std::exp(-rate * seconds);
            // How far the content is past its end, and what its speed and the spring add. With
            // elasticity 0.1 the rate is 20: content at rest 50 away has about 36.8 left after
            // 0.05 seconds and a speed of about -368.
            const float away = -correction[axis], push = (speed + rate * away) * seconds;
            const float left = (away + push) * decay;
            // Also holds when the content would cross the end, as the sign has then turned; it is
            // put exactly on the end.
            const bool arrived = left * Sign(away) < kSettled;
            speed = arrived ? 0 : (speed - rate * push) * decay;
            move[axis] = (arrived ? 0 : left) - away;
        } else {
            // The power makes the decay independent of the frame rate: at 0.135, half a second
            // leaves about 0.37 of the speed.
            speed *= inertia ? std::pow(decelerationRate, seconds) * Axes()[axis] : 0;
            if (std::abs(speed) < kRestingSpeed) speed = 0;
            move[axis] = speed * seconds;
        }
    }
    if (movement == ScrollMovement::Clamped) {
        // Only an axis that met its end loses its speed; the other coasts on.
        const Vec2 stop = Correction(move);
        move += stop;
        velocity *= Vec2(stop.x == 0, stop.y == 0);
    }
    MoveContent(move);
}

void ScrollRect::ShowBars() {
    const Vec2 hidden = Hidden(), view = View().Size(), position = NormalizedPosition();
    for (int axis : {0, 1}) {
        const auto& bar = axis == 0 ? horizontalScrollbar : verticalScrollbar;
        if (!bar) continue;
        const bool needed = hidden[axis] > kSettled;
        bar->SetActive(needed);
        if (!needed) continue;
        // 400 in view and 1200 hidden give a handle of 0.25; very long content stops at the
        // smallest size.
        bar->SetHandleSize(std::max(view[axis] / (view[axis] + hidden[axis]), kSmallestHandle));
        // Silently, because the bar's event leads to SetPositionOn, which would zero the velocity
        // and end a coast.
        bar->SetValueSilently(position[axis]);
    }
}

void ScrollRect::OnLateUpdate() {
    if (!content) return;
    const float seconds = Time::UnscaledDelta();
    if (seconds > 0 && !dragging_) Coast(seconds);
    const Vec2 moved = content->AnchoredPosition() - lastPosition_;
    // Prepares the coast after release. In a frame of 0.02 seconds, a move of 10 means 500 a
    // second, of which a fifth is blended in. Holding still lets the velocity fade again.
    if (seconds > 0 && dragging_ && inertia) velocity = Lerp(velocity, moved / seconds, seconds * kSpeedResponse);
    lastPosition_ = content->AnchoredPosition();
    ShowBars();
    if (moved != Vec2(0)) onValueChanged(NormalizedPosition());
}

}  // namespace engine
