/*
 * Finds where rays enter boxes, balls, capsules and meshes. `Linecast` calls `Raycast`, which
 * takes the first hit of `RaycastAll`; that asks each running collider in the roster filled by
 * `OnCreate`. `Collider::Raycast` moves the ray into the node's space, lets the shape's `Enter`
 * find the entry there, and brings point and normal back to the world. `Enter` may return a normal
 * of any length, as it is normalized afterwards.
 */
#include "engine/render/collider.h"

#include "engine/render/renderer.h"
#include "engine/render/roster.h"

namespace engine {
namespace {

Roster<Collider> colliders;

/// Where a ray, which may have any length of direction, enters a ball around the origin.
std::optional<float> EnterBall(Vec3 origin, Vec3 direction, float radius) {
    const float squared = glm::dot(direction, direction);
    // Happens when a capsule's ray runs along its spine and is flattened to a point.
    if (squared == 0) return std::nullopt;
    // Going by the nearest point keeps its precision for a small ball that is far away.
    const float nearest = -glm::dot(origin, direction) / squared;
    const Vec3 gap = origin + direction * nearest;
    const float depth = radius * radius - glm::dot(gap, gap);
    if (depth < 0) return std::nullopt;
    // Steps back from the nearest point by half the chord, in multiples of the direction. From z =
    // -5 with direction 2 and radius 1: 2.5 - 0.5 = 2, which is z = -1.
    const float along = nearest - std::sqrt(depth / squared);
    // A negative entry means that the ray starts inside or past the ball.
    return along >= 0 ? std::optional(along) : std::nullopt;
}

/// The stretch of a ray's whole line inside a box, and the axis of the face by which it enters.
struct Passage {
    float from = -Physics::kUnlimited, to = Physics::kUnlimited;
    int axis = 0;
};

// Narrows the line to its stretch between each pair of faces in turn. What is left after three
// axes is inside the box.
std::optional<Passage> PassThrough(const Ray& ray, const Bounds& box) {
    Passage passage;
    for (int axis = 0; axis < 3; ++axis) {
        const float low = box.min[axis] - ray.origin[axis], high = box.max[axis] - ray.origin[axis];
        // A ray parallel to these faces never crosses them, so it misses unless it starts between
        // them.
        if (ray.direction[axis] == 0) {
            if (low > 0 || high < 0) return std::nullopt;
            continue;
        }
        const float a = low / ray.direction[axis], b = high / ray.direction[axis];
        // The last face crossed on the way in is where the ray enters, so the largest entry sets
        // the axis.
        if (std::min(a, b) > passage.from) passage = {std::min(a, b), passage.to, axis};
        passage.to = std::min(passage.to, std::max(a, b));
    }
    // `from` may be negative, for a start inside. `BoxCollider` turns that down, but
    // `MeshCollider` must still test its triangles.
    return passage.from <= passage.to && passage.to >= 0 ? std::optional(passage) : std::nullopt;
}

}  // namespace

ENGINE_COMPONENT(BoxCollider);
ENGINE_COMPONENT(SphereCollider);
ENGINE_COMPONENT(CapsuleCollider);
ENGINE_COMPONENT(MeshCollider);

void Collider::OnCreate() { colliders.Add(*this); }

std::optional<RaycastHit> Collider::Raycast(Ray ray, float maxDistance) {
    ray.direction = Normalize(ray.direction);
    const Mat4& toWorld = GetNode().LocalToWorld();
    // A node flattened to no volume has no inverse.
    if (ray.direction == Vec3(0) || glm::determinant(toWorld) == 0) return std::nullopt;
    const Mat4 toLocal = glm::inverse(toWorld);
    // The local direction is not normalized again, so `along` is also the world distance. At scale
    // 2 a ray from z = -5 starts at -2.5 with direction 0.5, and meets a unit box after 2 / 0.5 =
    // 4.
    const auto entry = Enter({toLocal * Vec4(ray.origin, 1), toLocal * Vec4(ray.direction, 0)});
    // Written as a negation so that a NaN distance counts as a miss.
    if (!entry || !(entry->along <= maxDistance)) return std::nullopt;
    // A vector on the left multiplies by the transpose, here of the inverse, which keeps normals
    // perpendicular under uneven scale.
    return RaycastHit{this, ray.At(entry->along), glm::normalize(entry->normal * glm::mat3(toLocal)), entry->along};
}

std::optional<Collider::Entry> BoxCollider::Enter(const Ray& local) const {
    const auto passage = PassThrough(local, LocalBounds());
    if (!passage || passage->from < 0) return std::nullopt;
    Vec3 normal(0);
    // The normal points against the ray's movement along the axis of entry.
    normal[passage->axis] = -Sign(local.direction[passage->axis]);
    return Entry{passage->from, normal};
}

void BoxCollider::Bind(Fields& f) {
    f("center", center);
    f("extent", size);
}

std::optional<Collider::Entry> SphereCollider::Enter(const Ray& local) const {
    const auto along = EnterBall(local.origin - center, local.direction, radius);
    if (!along) return std::nullopt;
    return Entry{*along, local.At(*along) - center};
}

void SphereCollider::Bind(Fields& f) {
    f("center", center);
    f("radius", radius);
}

Vec3 CapsuleCollider::HalfSpine() const {
    Vec3 half(0);
    // From the middle to a cap's centre: height 2 and radius 0.5 give 0.5. A height below twice
    // the radius gives 0, leaving a ball.
    half[Clamp(static_cast<int>(axis), 0, 2)] = std::max(0.f, height / 2 - radius);
    return half;
}

Bounds CapsuleCollider::LocalBounds() const { return Bounds::Around(center, 2.f * (HalfSpine() + radius)); }

std::optional<Collider::Entry> CapsuleCollider::Enter(const Ray& local) const {
    const Ray ray{local.origin - center, local.direction};
    const Vec3 half = HalfSpine(), spine = Normalize(half), across = 1.f - spine;
    const auto fromSpine = [&](Vec3 point) { return point - glm::clamp(point, -half, half); };
    // Without this, a ray starting in the middle part could report a hit on entering a cap's ball
    // from within.
    if (glm::length(fromSpine(ray.origin)) < radius) return std::nullopt;

    // Dropping the part along the spine turns the endless cylinder into a ball test. The next line
    // discards hits beyond the spine's ends.
    auto along = EnterBall(ray.origin * across, ray.direction * across, radius);
    if (along && std::abs(glm::dot(ray.At(*along), spine)) > glm::length(half)) along.reset();
    // Both balls lie within the capsule, so the earliest entry of all is on its surface.
    for (const Vec3& end : {half, -half})
        if (const auto cap = EnterBall(ray.origin - end, ray.direction, radius))
            along = std::min(*cap, along.value_or(*cap));
    if (!along) return std::nullopt;
    return Entry{*along, fromSpine(ray.At(*along))};
}

void CapsuleCollider::Bind(Fields& f) {
    f("center", center);
    f("radius", radius);
    f("height", height);
    f("axis", axis);
}

std::optional<Collider::Entry> MeshCollider::Enter(const Ray& local) const {
    if (!mesh || !PassThrough(local, mesh->LocalBounds())) return std::nullopt;
    // Lets a ray along a shared edge hit one of the two triangles in spite of rounding.
    constexpr float kSlack = 1e-5f;
    const MeshData& data = mesh->Data();
    std::optional<Entry> nearest;
    for (std::size_t i = 0; i < data.indices.size(); i += 3) {
        const Vec3 corner = data.positions[data.indices[i]];
        const Vec3 first = data.positions[data.indices[i + 1]] - corner;
        const Vec3 second = data.positions[data.indices[i + 2]] - corner;
        const Vec3 normal = glm::cross(first, second), offset = local.origin - corner;
        const float facing = -glm::dot(local.direction, normal);
        // Skips back faces and triangles seen edge-on, which also keeps the divisions below from
        // dividing by zero.
        if (facing <= 0) continue;
        // Solves origin + along * direction = corner + u * first + v * second. The point is in the
        // triangle when u and v are at least 0 and add up to at most 1.
        const Vec3 swept = glm::cross(offset, local.direction) / facing;
        const float u = glm::dot(second, swept), v = -glm::dot(first, swept), along = glm::dot(offset, normal) / facing;
        if (u < -kSlack || v < -kSlack || u + v > 1 + kSlack || along < 0) continue;
        if (!nearest || along < nearest->along) nearest = Entry{along, normal};
    }
    return nearest;
}

void MeshCollider::Bind(Fields& f) { f.Optional("mesh", mesh); }

void MeshCollider::OnCreate() {
    // Enters the roster; without this call no query would find the mesh.
    Collider::OnCreate();
    if (const auto renderer = GetComponent<MeshRenderer>(); renderer && !mesh) mesh = renderer->mesh;
}

std::vector<RaycastHit> Physics::RaycastAll(Ray ray, float maxDistance, LayerMask layers) {
    std::vector<RaycastHit> hits;
    colliders.ForEachRunning([&](Collider& collider) {
        if (!layers.Has(collider.GetNode().Layer())) return;
        if (const auto hit = collider.Raycast(ray, maxDistance)) hits.push_back(*hit);
    });
    // Stable, so hits at equal distance keep their roster order.
    std::ranges::stable_sort(hits, {}, &RaycastHit::distance);
    return hits;
}

std::optional<RaycastHit> Physics::Raycast(Ray ray, float maxDistance, LayerMask layers) {
    const auto hits = RaycastAll(ray, maxDistance, layers);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::optional<RaycastHit> Physics::Linecast(Vec3 from, Vec3 to, LayerMask layers) {
    // The direction needs no unit length, since `Collider::Raycast` normalizes it. Equal ends give
    // a zero direction and so no hit.
    return Raycast({from, to - from}, glm::distance(from, to), layers);
}

}  // namespace engine
