#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// Reports when its element enters or leaves a rectangle.
class ViewRectObserveComponent : public Component {
public:
    /// Takes the rectangle as it stands now. With `initialCall` the present state is reported at once.
    void Initialize(engine::RectTransform& targetRect, Callback<bool> onEnteredViewRect, bool initialCall);

    void Bind(Fields& f) override { f.Optional("visibleZone", visibleZone_); }

protected:
    void OnLateUpdate() override;

private:
    bool IsInView() const;

    Handle<engine::RectTransform> visibleZone_;
    engine::Rect targetViewRect_;
    Callback<bool> onEnteredViewRect_;
    bool isInViewRect_ = false;
};
