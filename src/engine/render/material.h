#pragma once

#include "engine/render/texture.h"

namespace engine {

class Fields;

/// `Toon` has a lit and a shaded tone, `Smooth` a gradient between them. `Flat` is the colour alone, in the outline
/// of the texture's alpha.
ENGINE_ENUM(Shading, Toon, Smooth, Unlit, Flat)
/// `Cutout` drops the pixels whose texture alpha is below `cutoff`.
ENGINE_ENUM(BlendMode, Opaque, Cutout, Transparent, Additive)

/// How a surface looks. It is a value: every renderer has its own, and changing it affects no other.
struct Material {
    std::string name;
    Shading shading = Shading::Toon;
    BlendMode blend = BlendMode::Opaque;
    /// The authored colour. It multiplies the texture and the vertex colours.
    Color baseColor;
    /// The tint that game code sets, on top of `baseColor`. An alpha below 1 fades an opaque surface too.
    Color color;
    /// Multiplies the side that faces away from the light.
    Color shade{0.72f, 0.68f, 0.8f, 1};
    Ref<Texture> texture;
    Vec2 textureOffset{0}, textureScale{1};
    float cutoff = 0.5f;
    bool doubleSided = false;
    /// In world units; 0 for none. Its colour multiplies the surface's own, without the texture.
    float outline = 0;
    Color outlineColor{0.2f, 0.15f, 0.2f, 1};

    /// Whether what lies behind shows through whatever the tint.
    bool IsBlended() const { return blend == BlendMode::Transparent || blend == BlendMode::Additive; }
    void Bind(Fields& f);
};

}  // namespace engine
