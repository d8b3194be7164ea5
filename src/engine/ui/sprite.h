#pragma once

#include "engine/assets/asset.h"
#include "engine/core/math.h"

namespace engine {

class Texture;

/// Distances inward from four edges. Layouts write "left top right bottom", "horizontal vertical" or one number.
struct Edges {
    float left = 0, top = 0, right = 0, bottom = 0;

    Vec2 Total() const { return {left + right, top + bottom}; }
    bool operator==(const Edges&) const = default;
};
bool ParseField(std::string_view text, Edges& value);

/// A picture for an `Image`: a texture, which it shares, or a drawing that is rasterised at the size it is shown in.
class Sprite : public Asset {
public:
    /// The drawing "sprites/<name>.svg", or else the picture of that name.
    static Ref<Sprite> Load(AssetSource& source, std::string_view name);
    /// A built-in sprite. Throws `LoadError` when there is none.
    static Ref<Sprite> Named(std::string_view name);
    /// Absent when the texture is.
    static Ref<Sprite> FromTexture(Ref<Texture> texture, Edges border = {});

    /// In canvas units; a texture's pixel is one unit.
    Vec2 Size() const { return size_; }
    /// The rim that keeps its size when the sprite is stretched.
    const Edges& Border() const { return border_; }
    /// Absent for a drawing.
    const Ref<Texture>& GetTexture() const { return texture_; }
    /// Empty for a texture.
    const std::string& Svg() const { return svg_; }

private:
    Ref<Texture> texture_;
    std::string svg_;
    Vec2 size_{0};
    Edges border_;
};

}  // namespace engine
