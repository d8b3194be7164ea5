/*
 * Builds meshes, either from a part of a model or from the name of a built-in primitive, and
 * readies them for GL. The constructor checks the data, fills in missing normals and parts, and
 * measures bounds for the whole mesh and for each bone. Nothing reaches GL until the first
 * BindForDrawing, which uploads the buffers and records the vertex layout; a deformed shape brings
 * its own positions and normals but shares the rest.
 */
#include "engine/render/mesh.h"

#include <GLES3/gl3.h>

#include <glm/packing.hpp>

#include "engine/render/model.h"

namespace engine {
namespace {

// The values are the attribute locations given to GL, so the vertex shaders must use the same
// numbers.
enum Attribute : GLuint { kPosition, kNormal, kUv, kColor };

// Kept in a buffer apart from positions and normals, so that deformed shapes can share it.
struct SurfaceVertex {
    Vec2 uv;
    std::uint32_t color;
};

void Require(bool condition, const char* problem) {
    if (!condition) throw std::invalid_argument(problem);
}

void Check(const MeshData& data) {
    const std::size_t count = data.positions.size();
    for (std::size_t size : {data.normals.size(), data.uvs.size(), data.colors.size(), data.influences.size()})
        Require(size == 0 || size == count, "the lists of a mesh's vertex values differ in length");
    Require(data.indices.size() % 3 == 0, "a mesh's indices are not whole triangles");
    for (std::uint32_t index : data.indices) Require(index < count, "a triangle names a vertex that the mesh lacks");
    // Subtracting avoids an overflow in firstIndex + indexCount. With 12 indices, a part that
    // starts at 6 may hold at most 6.
    for (const auto& part : data.parts)
        Require(part.firstIndex >= 0 && part.indexCount >= 0 &&
                    part.indexCount <= std::ssize(data.indices) - part.firstIndex,
                "a mesh's part lies outside its indices");
    for (const auto& influence : data.influences)
        for (std::uint16_t bone : influence.bones)
            Require(bone < data.bindPoses.size(), "a vertex names a bone that the skin lacks");
    for (const auto& shape : data.blendShapes)
        for (const auto& offset : shape.offsets)
            Require(offset.vertex < count, "a blend shape names a vertex that the mesh lacks");
}

std::vector<Vec3> SmoothNormals(const MeshData& data) {
    std::vector<Vec3> normals(data.positions.size(), Vec3(0));
    for (std::size_t i = 0; i < data.indices.size(); i += 3) {
        const auto corners = std::span(data.indices).subspan(i, 3);
        const Vec3 first = data.positions[corners[0]];
        // Left unnormalised: the cross product's length is twice the triangle's area, so larger
        // triangles weigh more in the average.
        const Vec3 normal = glm::cross(data.positions[corners[1]] - first, data.positions[corners[2]] - first);
        for (std::uint32_t corner : corners) normals[corner] += normal;
    }
    // A vertex with no triangle, or only ones without area, has a zero sum, which normalize would
    // turn into NaN.
    for (Vec3& normal : normals) normal = normal == Vec3(0) ? kUp : glm::normalize(normal);
    return normals;
}

/// A grid over 0..1 by 0..1, with u to the right and v up as seen from its front.
template <class Place>
void AddGrid(MeshData& data, int columns, int rows, Place place) {
    const auto first = static_cast<std::uint32_t>(data.positions.size());
    for (int row = 0; row <= rows; ++row) {
        for (int column = 0; column <= columns; ++column) {
            data.uvs.push_back(Vec2(column, row) / Vec2(columns, rows));
            data.positions.push_back(place(data.uvs.back()));
            if (row == rows || column == columns) continue;
            // For a single cell starting at vertex 0, below is 0 and above is 2, giving triangles
            // 0, 2, 3 and 0, 3, 1, both clockwise from the front. The offset `first` lets several
            // grids share one mesh.
            const std::uint32_t below = first + row * (columns + 1) + column, above = below + columns + 1;
            data.indices.insert(data.indices.end(), {below, above, above + 1, below, above + 1, below + 1});
        }
    }
}

void AddSquare(MeshData& data, Vec3 euler, float distance) {
    AddGrid(data, 1, 1, [&](Vec2 uv) { return Euler(euler) * Vec3(uv - 0.5f, -distance); });
}

Ref<Mesh> MakePrimitive(std::string_view name) {
    MeshData data;
    if (name == "Quad") {
        AddSquare(data, {0, 0, 0}, 0);
    } else if (name == "Plane") {
        AddSquare(data, {90, 0, 0}, 0);
    } else if (name == "Cube") {
        // Each side gets its own four vertices, so the computed normals stay flat per side instead
        // of being smoothed across the edges.
        for (Vec3 side : {Vec3(0, 0, 0), {0, 90, 0}, {0, 180, 0}, {0, 270, 0}, {90, 0, 0}, {270, 0, 0}})
            AddSquare(data, side, 0.5f);
    } else if (name == "Sphere") {
        AddGrid(data, 24, 16, [](Vec2 uv) { return Euler(90 - 180 * uv.y, -360 * uv.x, 0) * kForward / 2.f; });
        // The radius is a half, so doubling a position gives a unit normal. Computed normals would
        // show a seam where u = 0 and u = 1 have separate vertices.
        for (Vec3 position : data.positions) data.normals.push_back(position * 2.f);
    } else {
        return nullptr;
    }
    return MakeRef<Mesh>(std::move(data));
}

template <class T>
void Fill(GLenum target, gl::Object& buffer, const std::vector<T>& values) {
    glBindBuffer(target, buffer.Name());
    glBufferData(target, std::ssize(values) * sizeof(T), values.data(), GL_STATIC_DRAW);
}

void Point(Attribute attribute, int size, GLenum type, int stride, std::size_t offset) {
    glEnableVertexAttribArray(attribute);
    // Types other than float are normalised, so a colour byte of 255 reaches the shader as 1. The
    // offset counts from the start of the buffer bound at this moment.
    glVertexAttribPointer(attribute, size, type, type != GL_FLOAT, stride, reinterpret_cast<const void*>(offset));
}

}  // namespace

Ref<Mesh> Mesh::Load(AssetSource& source, std::string_view name) {
    // "tree#trunk" means the part "trunk" of the model "tree"; a name without the mark can only be
    // a primitive.
    const std::size_t mark = name.find('#');
    if (mark == name.npos) return MakePrimitive(name);
    const auto model = source.Load<Model>(name.substr(0, mark));
    const auto* part = model ? model->FindPart(name.substr(mark + 1)) : nullptr;
    return part ? part->mesh : nullptr;
}

Mesh::Mesh(MeshData data) : data_(std::move(data)), boneBounds_(data_.bindPoses.size()) {
    // Must come first, since everything below uses the indices and bone numbers without checking
    // them again.
    Check(data_);
    if (data_.normals.empty()) data_.normals = SmoothNormals(data_);
    if (data_.parts.empty()) data_.parts.push_back({0, static_cast<int>(data_.indices.size())});

    const auto enclose = [&](std::size_t vertex, Vec3 position) {
        bounds_.Add(position);
        if (data_.influences.empty()) return;
        // Bone bounds are kept in each bone's own space. The loop stops at the first weight of
        // zero, so used weights must come before unused ones.
        const auto& [bones, weights] = data_.influences[vertex];
        for (int i = 0; i < 4 && weights[i] > 0; ++i)
            boneBounds_[bones[i]].Add(Vec3(data_.bindPoses[bones[i]] * Vec4(position, 1)));
    };
    for (std::size_t i = 0; i < data_.positions.size(); ++i) enclose(i, data_.positions[i]);
    for (const auto& shape : data_.blendShapes)
        for (const auto& offset : shape.offsets)
            enclose(offset.vertex, data_.positions[offset.vertex] + offset.position);
}

void Mesh::BindForDrawing(Shape* deformed) {
    Shape& shape = deformed ? *deformed : shape_;
    // Has to be asked before Name(), which brings the object into being. The vertex array
    // remembers the layout, so later calls only bind it.
    const bool fresh = !shape.array.Exists();
    glBindVertexArray(shape.array.Name());
    if (!fresh) return;
    if (!indices_.Exists()) Upload();
    // Upload binds the indices too, but it is skipped when another shape has already caused it,
    // and each vertex array needs its own index binding.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.Name());
    glBindBuffer(GL_ARRAY_BUFFER, shape.buffer.Name());
    Point(kPosition, 3, GL_FLOAT, 2 * sizeof(Vec3), 0);
    Point(kNormal, 3, GL_FLOAT, 2 * sizeof(Vec3), sizeof(Vec3));
    glBindBuffer(GL_ARRAY_BUFFER, surface_.Name());
    Point(kUv, 2, GL_FLOAT, sizeof(SurfaceVertex), offsetof(SurfaceVertex, uv));
    Point(kColor, 4, GL_UNSIGNED_BYTE, sizeof(SurfaceVertex), offsetof(SurfaceVertex, color));
}

void Mesh::Upload() {
    std::vector<Vec3> shape;
    std::vector<SurfaceVertex> surface;
    for (std::size_t i = 0; i < data_.positions.size(); ++i) {
        shape.insert(shape.end(), {data_.positions[i], data_.normals[i]});
        // White is neutral when multiplied, so a mesh without vertex colours shows its material
        // unchanged.
        const Color color = data_.colors.empty() ? Color::White() : data_.colors[i];
        surface.push_back(
            {data_.uvs.empty() ? Vec2(0) : data_.uvs[i], glm::packUnorm4x8({color.r, color.g, color.b, color.a})});
    }
    Fill(GL_ELEMENT_ARRAY_BUFFER, indices_, data_.indices);
    Fill(GL_ARRAY_BUFFER, shape_.buffer, shape);
    Fill(GL_ARRAY_BUFFER, surface_, surface);
}

}  // namespace engine
