/*
 * Finds colliders under a screen point, and places world points on the screen or on a canvas. The
 * yes-or-no checks build on `RaycastCollider`, which casts a ray from the camera through the
 * point. The canvas conversion first goes through the screen conversion, then maps that point into
 * the canvas.
 */
#include "kp/screen_utility.h"

#include "engine/ui/canvas.h"

using engine::Camera;
using engine::LayerMask;
using engine::Physics;

namespace Kp::Utility {

std::vector<engine::RaycastHit> ScreenUtility::RaycastAll(const Camera& camera, Vec2 position, float maxDistance,
                                                          LayerMask layerMask) {
    return Physics::RaycastAll(camera.ScreenPointToRay(position), maxDistance, layerMask);
}

Handle<engine::Collider> ScreenUtility::RaycastCollider(const Camera& camera, Vec2 position, float maxDistance,
                                                        LayerMask layerMask) {
    const auto hit = Physics::Raycast(camera.ScreenPointToRay(position), maxDistance, layerMask);
    // A miss becomes an empty handle, which `RaycastHitCheck` turns into false.
    return hit ? hit->collider : nullptr;
}

bool ScreenUtility::RaycastHitCheck(const Camera& camera, Vec2 position, float maxDistance, LayerMask layerMask) {
    return static_cast<bool>(RaycastCollider(camera, position, maxDistance, layerMask));
}

bool ScreenUtility::IsPosToCollider(const Camera& camera, Vec2 position) {
    return RaycastHitCheck(camera, position, Physics::kUnlimited, Physics::kDefaultLayers);
}

}  // namespace Kp::Utility

namespace Vector3Extension {

Vec2 ToScreenPositionCaseScreenSpaceOverlay(Vec3 world, Handle<Camera> camera) {
    // The main camera is looked up at each call, so a change of it takes effect at once.
    return (camera ? camera : Camera::Main())->WorldToScreenPoint(world);
}

Vec2 ToScreenPositionCaseScreenSpaceCamera(Vec3 world, const Node& canvas, Handle<Camera> worldCamera) {
    // A point exactly on the canvas's origin gives zero as well, so callers cannot tell it from a
    // miss.
    return engine::ScreenToLocal(canvas, ToScreenPositionCaseScreenSpaceOverlay(world, std::move(worldCamera)))
        .value_or(Vec2(0));
}

}  // namespace Vector3Extension
