/*
 * Reports when a target rectangle enters or leaves the visible zone, which is the node's own
 * rectangle unless another is set.
 */
#include "ui/widgets/view_rect_observer.h"

#include "kp/scene_object_utility.h"

ENGINE_COMPONENT(ViewRectObserveComponent);

void ViewRectObserveComponent::Initialize(engine::RectTransform& targetRect, Callback<bool> onEnteredViewRect,
                                          bool initialCall) {
    // Measured only here, so a target that moves later needs another call.
    targetViewRect_ = UIRectExtension::GetWorldRect(targetRect);
    onEnteredViewRect_ = std::move(onEnteredViewRect);
    if (initialCall) onEnteredViewRect_(isInViewRect_ = IsInView());
}

bool ViewRectObserveComponent::IsInView() const {
    return UIRectExtension::IsVisibleFrom(visibleZone_ ? *visibleZone_ : GetRect(), targetViewRect_);
}

void ViewRectObserveComponent::OnLateUpdate() {
    // Flipping the flag within the call limits reports to changes.
    if (onEnteredViewRect_ && IsInView() != isInViewRect_) onEnteredViewRect_(isInViewRect_ = !isInViewRect_);
}
