#pragma once

#include <array>
#include <span>

#include "engine/assets/asset.h"
#include "engine/render/bounds.h"
#include "engine/render/gl.h"

namespace engine {

/// Triangles, clockwise seen from the front. Every list of vertex values but `positions` may be empty.
struct MeshData {
    /// A range of `indices` that is drawn with one material.
    struct Part {
        int firstIndex = 0, indexCount = 0;
    };
    /// The weights add up to 1, heaviest first.
    struct Influence {
        std::array<std::uint16_t, 4> bones{};
        Vec4 weights{1, 0, 0, 0};
    };
    /// Lists only the vertices that it moves.
    struct BlendShape {
        struct Offset {
            std::uint32_t vertex;
            Vec3 position, normal;
        };
        std::string name;
        std::vector<Offset> offsets;
    };

    std::vector<Vec3> positions;
    /// Computed from the triangles when empty.
    std::vector<Vec3> normals;
    std::vector<Vec2> uvs;
    std::vector<Color> colors;
    std::vector<Influence> influences;
    std::vector<std::uint32_t> indices;
    /// One part of all indices when empty.
    std::vector<Part> parts;
    std::vector<BlendShape> blendShapes;
    /// For each bone, from the mesh's space to the bone's.
    std::vector<Mat4> bindPoses;
};

/// A shape that renderers and colliders share. It never changes: make a new one instead.
class Mesh : public Asset {
public:
    /// "Quad" (1 x 1, facing -z), "Plane" (1 x 1, facing up), "Cube" or "Sphere" (both 1 across); or "model#node".
    static Ref<Mesh> Load(AssetSource& source, std::string_view name);

    /// Throws `std::invalid_argument` when a list has the wrong length or an index is out of range.
    explicit Mesh(MeshData data);

    const MeshData& Data() const { return data_; }
    const Bounds& LocalBounds() const { return bounds_; }
    /// For each bone, the box in its own space around the vertices that it moves.
    const std::vector<Bounds>& BoneBounds() const { return boneBounds_; }

    /// A buffer of position and normal pairs, and the vertex array that joins them to the mesh's other values. The
    /// array is laid out once, because drivers compile shaders anew for one that keeps changing.
    struct Shape {
        gl::Object buffer{gl::Object::Kind::Buffer}, array{gl::Object::Kind::VertexArray};
    };
    /// For drawing code: binds the vertex array, with attributes 0 to 3 as position, normal, uv and colour.
    /// A `deformed` shape stands in for the mesh's own. Its array belongs to this mesh until it is released.
    void BindForDrawing(Shape* deformed = nullptr);

private:
    void Upload();

    MeshData data_;
    Bounds bounds_;
    std::vector<Bounds> boneBounds_;
    Shape shape_;
    gl::Object surface_{gl::Object::Kind::Buffer}, indices_{gl::Object::Kind::Buffer};
};

}  // namespace engine
