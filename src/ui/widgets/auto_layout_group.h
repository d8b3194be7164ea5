#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// Beside a grid layout: spreads list plates evenly down one column of a window.
class AutoLayoutGroup : public Component {
public:
    void TidyingVertical(int num, float plateWidth, float plateHeight, float pageControlWidth);

    void Bind(Fields& f) override { f("window", window_); }

private:
    Handle<engine::RectTransform> window_;
};
