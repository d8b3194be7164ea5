/*
 * Lists a material's fields by name for a Fields object to handle.
 */
#include "engine/render/material.h"

namespace engine {

void Material::Bind(Fields& f) {
    f("name", name);
    f("shading", shading);
    f("blend", blend);
    f("baseColor", baseColor);
    f("color", color);
    f("shade", shade);
    // The one field bound as optional; the reference may be null.
    f.Optional("texture", texture);
    f("textureOffset", textureOffset);
    f("textureScale", textureScale);
    f("cutoff", cutoff);
    f("doubleSided", doubleSided);
    f("outline", outline);
    f("outlineColor", outlineColor);
}

}  // namespace engine
