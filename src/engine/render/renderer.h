#pragma once

#include "engine/render/graphics.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/component.h"

namespace engine {

/// Base of the components that cameras draw. It shows while it is enabled and its node active.
class Renderer : public Component, public Drawable {
public:
    /// One for each part of the mesh; the last serves any further parts.
    std::vector<Material> materials;
    /// Among transparent things, higher orders are drawn later whatever their distance.
    int sortingOrder = 0;

    /// The first material, added if there is none.
    Material& GetMaterial();
    /// Sets the tint of every material, or its alpha alone.
    void SetColor(Color color);
    void SetAlpha(float alpha);
    virtual Bounds WorldBounds() const = 0;

    /// For the camera pass.
    virtual void Enqueue(const View& view, DrawQueue& queue) = 0;
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
};

class MeshRenderer : public Renderer {
public:
    Ref<Mesh> mesh;

    Bounds WorldBounds() const override;
    void Enqueue(const View& view, DrawQueue& queue) override;
    void Draw(const View& view, int part) override;
    void Bind(Fields& f) override;

protected:
    /// Binds the vertices and returns what takes them to world space.
    virtual Mat4 BindVertices();

private:
    const Material& MaterialOf(int part) const;

    /// In the world, as of the current pass.
    Vec3 center_{0};
};

/// A mesh that bones and blend shapes deform. With bones, its own node's place has no effect.
///
/// It is deformed on the CPU, once for each pose that is seen. The surface, its outline and every camera share the
/// result, where a software renderer would run a skinning shader, slowly, for each of them.
class SkinnedMeshRenderer : public MeshRenderer {
public:
    /// In the order of the mesh's bind poses.
    std::vector<Handle<Node>> bones;

    int BlendShapeCount() const;
    const std::string& BlendShapeName(int index) const;
    /// Weights run from 0 to 100. An index that the mesh lacks throws.
    float BlendShapeWeight(int index) const;
    void SetBlendShapeWeight(int index, float weight);

    Bounds WorldBounds() const override;
    void Enqueue(const View& view, DrawQueue& queue) override;
    void Bind(Fields& f) override;

protected:
    Mat4 BindVertices() override;

private:
    bool IsSkinned() const;
    const Mat4& BoneToWorld(std::size_t index) const;
    void CheckShape(int index) const;
    void Deform();

    std::vector<float> weights_;
    Mesh::Shape deformed_;
    /// What `deformed_` was made from, so that a pose that has not changed costs nothing.
    Ref<Mesh> deformedMesh_;
    std::vector<Mat4> deformedPose_;
    std::vector<float> deformedWeights_;
    bool poseChecked_ = false;
};

}  // namespace engine
