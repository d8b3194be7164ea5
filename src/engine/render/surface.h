#pragma once

#include "engine/render/graphics.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

namespace engine {

/// Draws parts of the bound vertex array with materials, as one object in one view. It lives for those calls only.
class Surface {
public:
    /// `center` is the object's place in the world, and `layer` chooses its light.
    Surface(const View& view, const Mat4& toWorld, Vec3 center, int layer);

    /// With its outline, if it has one.
    void Draw(const Material& material, MeshData::Part part) const;

private:
    gl::Program& Use(unsigned features, const Material& material, Color color, gl::Cull cull) const;
    void DrawOutline(const Material& material, MeshData::Part part) const;

    const View& view_;
    Mat4 toWorld_, normalToWorld_;
    Vec3 center_;
    bool mirrored_;
    Vec3 toLight_, light_{1}, ambient_{0};
};

}  // namespace engine
