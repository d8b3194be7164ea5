/*
 * Sizes a window and its grid so that the plates form one evenly spaced column beside a page
 * control.
 */
#include "ui/widgets/auto_layout_group.h"

ENGINE_COMPONENT(AutoLayoutGroup);

void AutoLayoutGroup::TidyingVertical(int num, float plateWidth, float plateHeight, float pageControlWidth) {
    constexpr float kMargin = 20;
    const auto count = static_cast<float>(num);
    // The gaps above and below count too: four plates of 80 in a height of 500 leave 180 for five
    // gaps, so 36 each.
    const float spacing = (window_->Size().y - count * plateHeight) / (count + 1);
    window_->SetWidth(plateWidth + pageControlWidth + 3 * kMargin);

    const auto grid = GetComponent<engine::GridLayout>();
    grid->cellSize = {plateWidth, plateHeight};
    grid->spacing = {0, spacing};
    grid->padding = {.left = kMargin, .top = std::trunc(spacing)};
    grid->SetEnabled(true);
}
