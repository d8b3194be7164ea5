#pragma once

#include "engine/assets/picture.h"
#include "engine/ui/geometry.h"

namespace engine::ui {

/// Private to the UI: the pages that glyphs and drawings share. A region is valid for one generation.
class Atlas {
public:
    /// Starts a new generation when the resolution has changed or it holds too much.
    static void BeginPass(float pixelsPerUnit);
    static std::uint64_t Generation();
    /// What `Add` gave holds for as long as this stays the same, which may be many generations.
    static std::uint64_t PageGeneration();
    static float PixelsPerUnit();
    /// The nearest point of the pixel grid.
    static Vec2 Snap(Vec2 units);

    static Region Add(const Picture& picture);
    static Region White();
    /// The sprite, sharp when it is shown at `scale` times its own size.
    static Region Of(const Sprite& sprite, float scale);
};

}  // namespace engine::ui
