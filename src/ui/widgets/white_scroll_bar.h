#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// A gauge whose main bar eases to `Value` while its white bar shows `WhiteValue` at once. Both are fractions.
class WhiteScrollBar : public Component {
public:
    float Value = 0, WhiteValue = 0;
    Handle<Image> bgImage, whiteBar, barImage;

    /// Makes the image's width grow from its parent's left edge.
    static void FitRectTransform(Image& image);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    float barDrawValue_ = 0, barDrawCount_ = 0;
};
