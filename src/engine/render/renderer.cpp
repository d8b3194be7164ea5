/*
 * Brings meshes to the cameras. For each view the `collect` pass visits the running renderers on
 * the view's layers, and `Enqueue` queues the visible parts, for which `Draw` then binds vertices
 * and draws a `Surface`. `Draw` relies on `center_`, which `Enqueue` stores, so it must come
 * second. A skinned renderer differs in `BindVertices`: it deforms the vertices on the CPU when
 * mesh, pose or weights have changed, and keeps the result in `deformed_` for later parts and
 * views.
 */
#include "engine/render/renderer.h"

#include <GLES3/gl3.h>

#include "engine/render/roster.h"
#include "engine/render/surface.h"

namespace engine {
namespace {

constexpr float kFullWeight = 100;

Roster<Renderer> renderers;

const OnCameraPass collect{[](const View& view, DrawQueue& queue) {
    renderers.ForEachRunning([&](Renderer& renderer) {
        if (view.layers.Has(renderer.GetNode().Layer())) renderer.Enqueue(view, queue);
    });
}};

struct Vertex {
    Vec3 position, normal;
};

// Adds the shapes' offsets up, so a weight of 50 moves a vertex by half of its offset. A list of
// weights that is too short counts as 0 for the rest. Normals may lose their unit length; the
// vertex shader normalizes them.
void ApplyShapes(const MeshData& data, std::span<const float> weights, std::span<Vertex> vertices) {
    for (std::size_t i = 0; i < std::min(weights.size(), data.blendShapes.size()); ++i) {
        const float weight = weights[i] / kFullWeight;
        if (weight == 0) continue;
        for (const auto& offset : data.blendShapes[i].offsets) {
            vertices[offset.vertex].position += offset.position * weight;
            vertices[offset.vertex].normal += offset.normal * weight;
        }
    }
}

/// Four floats that the compiler keeps in one register.
using Lanes = float __attribute__((vector_size(sizeof(Vec4)), aligned(alignof(Vec4)), may_alias));

void ApplyBones(const MeshData& data, std::span<const Mat4> pose, std::span<Vertex> vertices) {
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const auto& [bones, weights] = data.influences[i];
        auto& [position, normal] = vertices[i];
        Lanes p{}, n{};
        // The weights come heaviest first, so the first 0 ends the influences.
        for (int k = 0; k < 4 && weights[k] > 0; ++k) {
            const auto* m = reinterpret_cast<const Lanes*>(&pose[bones[k]]);
            // The matrix times the vector, column by column; only positions take the translation
            // in `m[3]`. If two bones with weights 0.75 and 0.25 put a vertex at x = 4 and x = 8,
            // it ends at 3 + 2 = 5.
            p += (m[0] * position.x + m[1] * position.y + m[2] * position.z + m[3]) * weights[k];
            n += (m[0] * normal.x + m[1] * normal.y + m[2] * normal.z) * weights[k];
        }
        position = {p[0], p[1], p[2]};
        normal = {n[0], n[1], n[2]};
    }
}

}  // namespace

ENGINE_COMPONENT(MeshRenderer);
ENGINE_COMPONENT(SkinnedMeshRenderer);

Material& Renderer::GetMaterial() { return materials.empty() ? materials.emplace_back() : materials.front(); }

void Renderer::SetColor(Color color) {
    // Adds a material if there is none, so that the colour has somewhere to stay.
    GetMaterial().color = color;
    for (Material& material : materials) material.color = color;
}

void Renderer::SetAlpha(float alpha) {
    GetMaterial().color.a = alpha;
    for (Material& material : materials) material.color.a = alpha;
}

void Renderer::Bind(Fields& f) {
    f.Optional("material", materials);
    f("sortingOrder", sortingOrder);
    f.Handler("SetAlpha", this, &Renderer::SetAlpha);
}

// An override must call this, or the camera pass won't visit the component.
void Renderer::OnCreate() { renderers.Add(*this); }

Bounds MeshRenderer::WorldBounds() const {
    return mesh ? mesh->LocalBounds().Transformed(GetNode().LocalToWorld()) : Bounds{};
}

const Material& MeshRenderer::MaterialOf(int part) const {
    static const Material plain;
    // With two materials, parts 0 to 3 get materials 0, 1, 1, 1.
    return materials.empty() ? plain : materials[std::min<std::size_t>(part, materials.size() - 1)];
}

void MeshRenderer::Enqueue(const View& view, DrawQueue& queue) {
    const Bounds bounds = WorldBounds();
    // The loop below reads `mesh` unchecked, so it relies on the empty box of a renderer without a
    // mesh being refused here.
    if (!view.Sees(bounds)) return;
    center_ = bounds.Center();
    // By its far side a room comes after what stands in it, and its hidden pixels are never shaded.
    const Vec3 farSide = center_ + glm::sign(view.forward) * bounds.Size() / 2.f;

    for (int part = 0; part < std::ssize(mesh->Data().parts); ++part) {
        const Material& material = MaterialOf(part);
        // The tint's alpha picks the list: at 0 the part is skipped, and an unblended material is
        // queued as fading at 0.5 and as opaque at 1.
        if (material.color.a <= 0) continue;
        if (material.IsBlended())
            queue.AddTransparent(*this, center_, sortingOrder, part);
        else if (material.color.a < 1)
            queue.AddFading(*this, center_, sortingOrder, part);
        else
            queue.AddOpaque(*this, farSide, part);
    }
}

void MeshRenderer::Draw(const View& view, int part) {
    const Surface surface(view, BindVertices(), center_, GetNode().Layer());
    surface.Draw(MaterialOf(part), mesh->Data().parts.at(part));
    glBindVertexArray(0);
}

Mat4 MeshRenderer::BindVertices() {
    mesh->BindForDrawing();
    return GetNode().LocalToWorld();
}

void MeshRenderer::Bind(Fields& f) {
    Renderer::Bind(f);
    f.Optional("mesh", mesh);
}

int SkinnedMeshRenderer::BlendShapeCount() const {
    return mesh ? static_cast<int>(mesh->Data().blendShapes.size()) : 0;
}

void SkinnedMeshRenderer::CheckShape(int index) const {
    if (index < 0 || index >= BlendShapeCount())
        throw UsageError(Format("{0} has no blend shape {1}", GetNode().Path(), index));
}

const std::string& SkinnedMeshRenderer::BlendShapeName(int index) const {
    CheckShape(index);
    return mesh->Data().blendShapes[index].name;
}

float SkinnedMeshRenderer::BlendShapeWeight(int index) const {
    CheckShape(index);
    return index < std::ssize(weights_) ? weights_[index] : 0;
}

void SkinnedMeshRenderer::SetBlendShapeWeight(int index, float weight) {
    CheckShape(index);
    // Fits the list to the current mesh: new entries are 0, and those left from a mesh with more
    // shapes go.
    weights_.resize(BlendShapeCount());
    weights_[index] = weight;
}

bool SkinnedMeshRenderer::IsSkinned() const { return mesh && !mesh->Data().influences.empty() && !bones.empty(); }

const Mat4& SkinnedMeshRenderer::BoneToWorld(std::size_t index) const {
    // A bone that is missing from the list or null follows this node instead.
    return (index < bones.size() && bones[index] ? *bones[index] : GetNode()).LocalToWorld();
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
    if (!IsSkinned()) return MeshRenderer::WorldBounds();
    Bounds world;
    const auto& boxes = mesh->BoneBounds();
    for (std::size_t i = 0; i < boxes.size(); ++i)
        if (!boxes[i].IsEmpty()) world.Add(boxes[i].Transformed(BoneToWorld(i)));
    return world;
}

void SkinnedMeshRenderer::Enqueue(const View& view, DrawQueue& queue) {
    poseChecked_ = false;
    MeshRenderer::Enqueue(view, queue);
}

Mat4 SkinnedMeshRenderer::BindVertices() {
    // `Enqueue` clears the flag, so the pose is compared once for that pass, however many parts
    // are drawn.
    if (!std::exchange(poseChecked_, true)) Deform();
    mesh->BindForDrawing(&deformed_);
    return GetNode().LocalToWorld();
}

void SkinnedMeshRenderer::Deform() {
    const MeshData& data = mesh->Data();
    std::vector<Mat4> pose(IsSkinned() ? data.bindPoses.size() : 0);
    // Kept in the node's space, so that a mirrored figure is known as one and keeps its front faces.
    const Mat4 fromWorld = glm::inverse(GetNode().LocalToWorld());
    // Read from the right: mesh space to bone space, to the world, to this node's space. Drawing
    // applies `LocalToWorld` again, which cancels `fromWorld`.
    for (std::size_t i = 0; i < pose.size(); ++i) pose[i] = fromWorld * BoneToWorld(i) * data.bindPoses[i];
    if (deformed_.buffer.Exists() && deformedMesh_ == mesh && deformedPose_ == pose && deformedWeights_ == weights_)
        return;

    // Kept between calls to save allocations. All skinned renderers share it, so only one may
    // deform at a time.
    static std::vector<Vertex> vertices;
    vertices.resize(data.positions.size());
    for (std::size_t i = 0; i < vertices.size(); ++i) vertices[i] = {data.positions[i], data.normals[i]};
    ApplyShapes(data, weights_, vertices);
    if (!pose.empty()) ApplyBones(data, pose, vertices);
    // The old array still joins this buffer to the previous mesh's other values and must be laid
    // out anew.
    if (deformedMesh_ != mesh) deformed_.array.Release();
    glBindBuffer(GL_ARRAY_BUFFER, deformed_.buffer.Name());
    glBufferData(GL_ARRAY_BUFFER, std::ssize(vertices) * sizeof(Vertex), vertices.data(), GL_STREAM_DRAW);

    deformedMesh_ = mesh;
    deformedPose_ = std::move(pose);
    deformedWeights_ = weights_;
}

void SkinnedMeshRenderer::Bind(Fields& f) {
    MeshRenderer::Bind(f);
    f.Optional("bones", bones);
    // Read without `CheckShape`, so the list may be longer or shorter than the mesh's shapes;
    // `ApplyShapes` stops at the shorter of the two.
    f("shapeWeights", weights_);
}

}  // namespace engine
