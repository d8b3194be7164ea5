#pragma once

#include "engine/engine.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/collider.h"

namespace Kp {

/// The longer and the shorter side of the screen, in the units of all input and camera maths.
class Screen {
public:
    static int width() { return static_cast<int>(engine::kScreenSize.x); }
    static int height() { return static_cast<int>(engine::kScreenSize.y); }
    /// The whole screen: nothing cuts into it.
    static engine::Rect GetSafeArea() { return {0, 0, engine::kScreenSize.x, engine::kScreenSize.y}; }
    /// Whether the safe area is smaller than the screen.
    static bool IsSafeArea() { return false; }
};

namespace Utility {

class ScreenUtility {
public:
    static constexpr float BaseWidth = 640, BaseHeight = 1136;
    static float ScreenWidthRate() { return BaseWidth / engine::kScreenSize.x; }
    static float ScreenHeightRate() { return BaseHeight / engine::kScreenSize.y; }

    /// What lies under a screen point, nearest first.
    static std::vector<engine::RaycastHit> RaycastAll(const engine::Camera& camera, Vec2 position,
                                                      float maxDistance = engine::Physics::kUnlimited,
                                                      engine::LayerMask layerMask = engine::Physics::kDefaultLayers);
    static Handle<engine::Collider> RaycastCollider(const engine::Camera& camera, Vec2 position, float maxDistance,
                                                    engine::LayerMask layerMask);
    static bool RaycastHitCheck(const engine::Camera& camera, Vec2 position, float maxDistance,
                                engine::LayerMask layerMask);
    static bool IsPosToCollider(const engine::Camera& camera, Vec2 position);
};

}  // namespace Utility
}  // namespace Kp

/// For placing widgets over 3D objects. The camera is the main one unless given.
namespace Vector3Extension {
Vec2 ToScreenPositionCaseScreenSpaceOverlay(Vec3 world, Handle<engine::Camera> camera = nullptr);
/// In the canvas's own space; zero when the point misses its plane.
Vec2 ToScreenPositionCaseScreenSpaceCamera(Vec3 world, const Node& canvas,
                                           Handle<engine::Camera> worldCamera = nullptr);
}  // namespace Vector3Extension
