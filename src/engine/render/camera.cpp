/*
 * Turns a camera's lens and its node's pose into matrices, rays and point conversions, and picks
 * the cameras and the light that apply. `OnCreate` enters each camera and light in a roster, which
 * `All` and `ForLayer` walk; `Main` chooses from what `All` returns. Screen conversions pass
 * through the viewport ones, and those size the view with `ViewHeightAt`. Drawing is left to
 * `Graphics`.
 */
#include "engine/render/camera.h"

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/platform/input.h"
#include "engine/render/graphics.h"
#include "engine/render/roster.h"

namespace engine {
namespace {

/// Scripts set the lens freely; these keep the projection finite.
constexpr float kTiny = 1e-4f, kWidestView = 179;

Roster<Camera> cameras;
Roster<Light> lights;

// The tangent of half the angle is 0 at 0 degrees and unbounded at 180. A field of 200 counts as
// 179 here, while the member keeps 200.
float FieldOfViewRadians(const Camera& camera) { return Clamp(camera.fieldOfView, kTiny, kWidestView) * kDegToRad; }

}  // namespace

ENGINE_COMPONENT(Camera);
ENGINE_COMPONENT(Light);

Handle<Camera> Camera::Main() {
    auto all = All();
    std::erase_if(all, [](const auto& camera) { return camera->target && !camera->main; });
    // False sorts before true, so `main` decides first and perspective second. Ties go to the
    // earliest in drawing order.
    const auto best =
        std::ranges::min_element(all, {}, [](const auto& c) { return std::pair(!c->main, c->orthographic); });
    return best == all.end() ? nullptr : *best;
}

std::vector<Handle<Camera>> Camera::All() {
    std::vector<Handle<Camera>> all;
    cameras.ForEachRunning([&](Camera& camera) { all.emplace_back(camera); });
    // Stable, so cameras of equal depth keep their roster order.
    std::ranges::stable_sort(all, {}, [](const auto& camera) { return camera->depth; });
    return all;
}

Rect Camera::ScreenRect() const {
    const Vec2 corner = viewport.Min() * kScreenSize, size = viewport.Size() * kScreenSize;
    return {corner.x, corner.y, size.x, size.y};
}

float Camera::Aspect() const {
    // The floor avoids dividing by zero when the viewport has no height.
    const Vec2 size = glm::max(viewport.Size() * (target ? target->Size() : kScreenSize), kTiny);
    return size.x / size.y;
}

float Camera::ViewHeightAt(float distance) const {
    // With perspective, 60 degrees at distance 10 gives 2 * 10 * tan(30°), about 11.5, and a
    // negative distance gives a negative height.
    return 2 * (orthographic ? std::max(orthographicSize, kTiny) : distance * std::tan(FieldOfViewRadians(*this) / 2));
}

Mat4 Camera::ViewProjection(float aspect) const {
    // Perspective needs a near plane in front of the eye; an orthographic one may lie at 0 or
    // behind.
    const float nearest = orthographic ? nearClip : std::max(nearClip, kTiny);
    const float farthest = std::max(farClip, nearest + kTiny);
    const float top = ViewHeightAt(1) / 2, right = top * aspect;
    const Mat4 projection = orthographic ? glm::orthoLH_NO(-right, right, -top, top, nearest, farthest)
                                         : glm::perspectiveLH_NO(FieldOfViewRadians(*this), aspect, nearest, farthest);
    // The inverse of the node's pose without its scale: an unturned camera at z = -10 moves the
    // world by +10, so the origin lies 10 in front.
    const Quat turn = glm::conjugate(GetNode().Rotation());
    return projection * Compose(turn * -GetNode().Position(), turn, Vec3(1));
}

Vec3 Camera::WorldToViewportPoint(Vec3 world) const {
    const Vec3 local = GetNode().InverseTransformDirection(world - GetNode().Position());
    const float height = ViewHeightAt(local.z);
    // A perspective view has no height in the camera's own plane, so the centre stands in for a
    // division by zero.
    if (height == 0) return {0.5f, 0.5f, local.z};
    return {local.x / (height * Aspect()) + 0.5f, local.y / height + 0.5f, local.z};
}

Vec3 Camera::ViewportToWorldPoint(Vec3 point) const {
    // Undoes `WorldToViewportPoint`. Behind a perspective camera the height is negative in both,
    // so the mirroring cancels out.
    const float height = ViewHeightAt(point.z);
    const Vec3 local((point.x - 0.5f) * height * Aspect(), (point.y - 0.5f) * height, point.z);
    return GetNode().Position() + GetNode().TransformDirection(local);
}

Vec3 Camera::WorldToScreenPoint(Vec3 world) const {
    const Vec3 point = WorldToViewportPoint(world);
    const Rect area = ScreenRect();
    return {area.Min() + Vec2(point) * area.Size(), point.z};
}

Vec3 Camera::ScreenToWorldPoint(Vec3 screen) const {
    const Rect area = ScreenRect();
    return ViewportToWorldPoint({(Vec2(screen) - area.Min()) / glm::max(area.Size(), kTiny), screen.z});
}

Ray Camera::ScreenPointToRay(Vec2 screen) const {
    // The same screen point one unit deeper gives the direction: parallel for all points when
    // orthographic, fanning out with perspective.
    const Vec3 origin = ScreenToWorldPoint({screen, nearClip});
    return {origin, Normalize(ScreenToWorldPoint({screen, nearClip + 1}) - origin)};
}

void Camera::Render(RenderTexture& texture) const { Graphics::DrawCamera(*this, texture, viewport); }

Picture Camera::Capture(int width, int height, int samples) const {
    RenderTexture texture(width, height, samples);
    Graphics::DrawCamera(*this, texture, {0, 0, 1, 1});
    return texture.ReadPixels();
}

void Camera::Bind(Fields& f) {
    f("main", main);
    f("depth", depth);
    f("clearFlags", clearFlags);
    f("backgroundColor", backgroundColor);
    f("cullingMask", cullingMask);
    f("viewport", viewport);
    f("orthographic", orthographic);
    f("orthographicSize", orthographicSize);
    f("fieldOfView", fieldOfView);
    f("nearClip", nearClip);
    f("farClip", farClip);
    f.Handler("SetFieldOfView", this, &Camera::SetFieldOfView);
}

void Camera::OnCreate() { cameras.Add(*this); }

Handle<Light> Light::ForLayer(int layer) {
    Handle<Light> found;
    // Each later match replaces the one before, so the last in the roster wins.
    lights.ForEachRunning([&](Light& light) {
        if (light.cullingMask.Has(layer)) found = light;
    });
    return found;
}

void Light::Bind(Fields& f) {
    f("type", type);
    f("color", color);
    f("intensity", intensity);
    f("ambient", ambient);
    f("cullingMask", cullingMask);
}

void Light::OnCreate() { lights.Add(*this); }

}  // namespace engine
