/*
 * Draws a gauge by resizing two images on every update, after OnCreate has pinned both to the left
 * so that the width alone sets how far each reaches.
 */
#include "ui/widgets/white_scroll_bar.h"

ENGINE_COMPONENT(WhiteScrollBar);

void WhiteScrollBar::Bind(Fields& f) {
    f.Optional("bgImage", bgImage);
    f("whiteBar", whiteBar);
    f("barImage", barImage);
}

void WhiteScrollBar::FitRectTransform(Image& image) {
    auto& rect = image.GetRect();
    rect.SetAnchors({0, rect.AnchorMin().y}, {0, rect.AnchorMax().y});
    rect.SetPivot({0, rect.Pivot().y});
}

void WhiteScrollBar::OnCreate() {
    FitRectTransform(*barImage);
    FitRectTransform(*whiteBar);
}

void WhiteScrollBar::OnUpdate() {
    constexpr float kRestartGap = 0.05f, kRunsPerSecond = 2;
    const float width = GetRect().Size().x;
    // While the easing's start is over 0.05 from Value, it is taken anew from the drawn width on
    // each update; after that barDrawCount_ runs on and gains 1 in half a second. The width test
    // also keeps the division below from dividing by zero.
    if (std::abs(Value - barDrawValue_) > kRestartGap && width > 0) {
        barDrawCount_ = 0;
        barDrawValue_ = barImage->GetRect().Size().x / width;
    }
    barDrawCount_ += kRunsPerSecond * engine::Time::Delta();
    barImage->GetRect().SetWidth(width * engine::Lerp(barDrawValue_, Value, barDrawCount_));
    whiteBar->GetRect().SetWidth(width * WhiteValue);
}
