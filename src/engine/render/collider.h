#pragma once

#include "engine/render/layer_mask.h"
#include "engine/render/mesh.h"
#include "engine/scene/component.h"

namespace engine {

class Collider;

struct RaycastHit {
    Handle<Collider> collider;
    Vec3 point{0}, normal{0};
    float distance = 0;
};

/// A shape, in its node's space, that queries find while it is enabled and its node active. Only its outside is hit:
/// a ray that starts within it passes through.
class Collider : public Component {
public:
    virtual Bounds LocalBounds() const = 0;
    Bounds WorldBounds() const { return LocalBounds().Transformed(GetNode().LocalToWorld()); }
    std::optional<RaycastHit> Raycast(Ray ray, float maxDistance = std::numeric_limits<float>::infinity());

protected:
    /// `along` is in multiples of the ray's direction, which may have any length.
    struct Entry {
        float along;
        Vec3 normal;
    };
    virtual std::optional<Entry> Enter(const Ray& local) const = 0;
    void OnCreate() override;
};

class BoxCollider : public Collider {
public:
    /// In layouts the size is "extent", for "size" belongs to the node.
    Vec3 center{0}, size{1};

    Bounds LocalBounds() const override { return Bounds::Around(center, glm::abs(size)); }
    void Bind(Fields& f) override;

protected:
    std::optional<Entry> Enter(const Ray& local) const override;
};

class SphereCollider : public Collider {
public:
    Vec3 center{0};
    float radius = 0.5f;

    Bounds LocalBounds() const override { return Bounds::Around(center, Vec3(2 * radius)); }
    void Bind(Fields& f) override;

protected:
    std::optional<Entry> Enter(const Ray& local) const override;
};

class CapsuleCollider : public Collider {
public:
    ENGINE_MEMBER_ENUM(Axis, X, Y, Z)

    Vec3 center{0};
    /// The height includes both caps.
    float radius = 0.5f, height = 2;
    Axis axis = Axis::Y;

    Bounds LocalBounds() const override;
    void Bind(Fields& f) override;

protected:
    std::optional<Entry> Enter(const Ray& local) const override;

private:
    Vec3 HalfSpine() const;
};

/// The front faces of a mesh, undeformed.
class MeshCollider : public Collider {
public:
    /// When absent at creation, that of the node's `MeshRenderer`.
    Ref<Mesh> mesh;

    Bounds LocalBounds() const override { return mesh ? mesh->LocalBounds() : Bounds{}; }
    void Bind(Fields& f) override;

protected:
    std::optional<Entry> Enter(const Ray& local) const override;
    void OnCreate() override;
};

class Physics {
public:
    static constexpr float kUnlimited = std::numeric_limits<float>::infinity();
    /// Queries that name no layers leave this one out.
    static constexpr int kIgnoreRaycastLayer = 2;
    static constexpr LayerMask kDefaultLayers{~(1 << kIgnoreRaycastLayer)};

    /// One hit for each collider, nearest first.
    static std::vector<RaycastHit> RaycastAll(Ray ray, float maxDistance = kUnlimited,
                                              LayerMask layers = kDefaultLayers);
    static std::optional<RaycastHit> Raycast(Ray ray, float maxDistance = kUnlimited,
                                             LayerMask layers = kDefaultLayers);
    static std::optional<RaycastHit> Linecast(Vec3 from, Vec3 to, LayerMask layers = kDefaultLayers);
};

}  // namespace engine
