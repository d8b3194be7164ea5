#pragma once

#include <glm/common.hpp>

#include "engine/ui/graphic.h"

/// Private to the UI: rectangles and quads.
namespace engine::ui {

inline Rect Between(Vec2 min, Vec2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
inline bool HasArea(Rect rect) { return rect.width > 0 && rect.height > 0; }
inline Rect Grown(Rect rect, float by) { return Between(rect.Min() - by, rect.Max() + by); }

inline Rect Intersection(Rect a, Rect b) {
    const Vec2 min = glm::max(a.Min(), b.Min());
    return Between(min, glm::max(min, glm::min(a.Max(), b.Max())));
}

inline std::array<Vec2, 4> CornersOf(Rect r) {
    return {r.Min(), Vec2(r.x, r.y + r.height), r.Max(), Vec2(r.x + r.width, r.y)};
}

/// The box around the rectangle's corners after `map`.
template <class Map>
Rect MappedBounds(Rect rect, Map map) {
    Vec2 min(INFINITY), max(-INFINITY);
    for (const Vec2& corner : CornersOf(rect)) {
        const Vec2 point = map(corner);
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Between(min, max);
}

/// Where a ray meets the plane of a node, in its own space; nothing when the node is flat as seen along the ray.
std::optional<Vec2> RayToLocal(const Node& node, const Ray& ray);

/// Part of a texture, which it borrows.
struct Region {
    Texture* texture = nullptr;
    Rect uv{0, 0, 1, 1};
};

inline Quad MakeQuad(Rect area, const Region& region, Color color = {}) {
    return {CornersOf(area), CornersOf(region.uv), region.texture, color};
}

/// Cuts the upright quads from `first` on to `clip`, and drops those of which nothing is left.
void ClipQuads(std::vector<Quad>& quads, std::size_t first, Rect clip);

}  // namespace engine::ui
