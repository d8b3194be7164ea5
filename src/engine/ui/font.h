#pragma once

#include "engine/ui/geometry.h"

/// Private to the UI: the one font, in two weights.
namespace engine::ui {

/// A line's height, and its baseline's distance from its top, in font sizes.
inline constexpr float kLineHeight = 1.25f, kBaseline = 1.005f;
inline constexpr int kLargestFontSize = 300;

struct GlyphMetrics {
    unsigned index = 0;
    /// In font sizes.
    float advance = 0;
    bool IsMissing() const { return index == 0; }
};

/// The same at every resolution, so that lines break alike in any window.
GlyphMetrics MeasureGlyph(char32_t character, bool bold);

struct GlyphStyle {
    float size = 0;
    bool bold = false, italic = false;
    /// How far the shape is grown, for an outline.
    float stroke = 0;
};

/// Adds the glyph that starts at `pen` on the baseline, on whole pixels. Returns null for one with no ink.
Quad* AddGlyph(std::vector<Quad>& quads, char32_t character, const GlyphStyle& style, Vec2 pen, Color color);

}  // namespace engine::ui
