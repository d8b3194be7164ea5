/*
 * Finds a screen point at which a press reaches a 3D object, or says why there is none. It picks a
 * camera that draws the object's layer, projects the object's bounding box to the screen and tries
 * a grid of points over it. A ray through each point tells which colliders lie there, and the UI
 * is asked whether it covers the point.
 */
#include "tools/drive/objects.h"

#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/collider.h"
#include "engine/render/renderer.h"
#include "engine/ui/pointer.h"

namespace drive {
namespace {

using namespace engine;

// The main camera goes to the front of the list, so it wins when several cameras draw the layer.
Handle<Camera> CameraOf(const Node& object) {
    auto cameras = Camera::All();
    if (const auto main = Camera::Main()) cameras.insert(cameras.begin(), main);
    for (const auto& camera : cameras)
        if (camera->cullingMask.Has(object.Layer())) return camera;
    return nullptr;
}

// Colliders come first because they are what the rays can hit. Renderers count only when no
// collider gives a box, and the bare position only when neither does.
Bounds BoundsOf(const Node& object) {
    Bounds bounds;
    for (const auto& collider : object.GetAllInChildren<Collider>()) bounds.Add(collider->WorldBounds());
    if (bounds.IsEmpty())
        for (const auto& renderer : object.GetAllInChildren<Renderer>()) bounds.Add(renderer->WorldBounds());
    if (bounds.IsEmpty()) bounds.Add(object.Position());
    return bounds;
}

/// A grid over the part of the screen that the box covers, from the middle outward; fine enough to find a thin ring.
std::vector<Vec2> PointsOver(const Bounds& box, const Camera& camera) {
    constexpr int kCorners = 8, kSteps = 40;
    Bounds seen;
    for (int corner = 0; corner < kCorners; ++corner) {
        // Each bit of the number picks the low or high side of one axis: corner 5, binary 101,
        // gives (1, 0, 1). Corners behind the camera are dropped, as their projection would be
        // mirrored.
        const Vec3 side(corner & 1, corner >> 1 & 1, corner >> 2);
        if (const Vec3 point = camera.WorldToScreenPoint(box.min + box.Size() * side); point.z > 0) seen.Add(point);
    }
    const Vec2 low = glm::max(Vec2(seen.min), Vec2(1)), high = glm::min(Vec2(seen.max), kScreenSize - 1.f);
    std::vector<Vec2> points;
    if (low.x > high.x || low.y > high.y) return points;
    for (int row = 0; row <= kSteps; ++row)
        for (int column = 0; column <= kSteps; ++column)
            points.push_back(glm::mix(low, high, Vec2(column, row) / float{kSteps}));
    // Stable, so points equally far from the middle keep their grid order and the choice is
    // repeatable.
    std::ranges::stable_sort(points, {}, [&](Vec2 point) { return glm::distance(point, (low + high) / 2.f); });
    return points;
}

}  // namespace

Aim AimAtObject(Node& object) {
    const auto camera = CameraOf(object);
    if (!camera) return {std::nullopt, "no camera draws it"};
    const bool hasCollider = !object.GetAllInChildren<Collider>().empty();
    const auto isOwn = [&](const RaycastHit& hit) { return hit.collider->GetNode().IsInside(object); };

    Aim aim{std::nullopt, "it is out of view"};
    for (const Vec2& point : PointsOver(BoundsOf(object), *camera)) {
        const auto hits = Physics::RaycastAll(camera->ScreenPointToRay(point), Physics::kUnlimited, LayerMask::kAll);
        // Past this line an object with colliders has at least one hit, which `hits.front()` below
        // relies on.
        if (hasCollider && std::ranges::none_of(hits, isOwn)) continue;
        if (Pointer::IsOverUi(point))
            aim.obstacle = "it is covered by the UI";
        else if (!hasCollider || isOwn(hits.front()))
            return {point};
        else if (!aim.point)
            aim.point = point;
    }
    // May hold a fallback point together with an obstacle, so a caller must test the point first.
    return aim;
}

}  // namespace drive
