#pragma once

#include <functional>
#include <span>

#include "sandbox/content/generator/model.h"

namespace content {

/// Eases from 0 at `from` to 1 at `to`, which may be the smaller.
float Ramp(float from, float to, float value);
/// The point at `degrees` around the y axis: 0 is +z and 90 is +x.
Vec3 Around(float degrees, float radius = 1, float y = 0);

/// The smooth curve through evenly spaced `points`, for `t` from 0 to 1.
template <class T>
T Spline(const std::vector<T>& points, float t) {
    const int last = static_cast<int>(points.size()) - 1;
    const int i = std::min(static_cast<int>(t * last), last - 1);
    const float f = t * last - i;
    const T b = points.at(i), c = points.at(i + 1);
    const T a = i > 0 ? points[i - 1] : b + b - c, d = i + 2 <= last ? points[i + 2] : c + c - b;
    return b + 0.5f * f * (c - a + f * (2.f * a - 5.f * b + 4.f * c - d + f * (3.f * (b - c) + d - a)));
}

/// A cross-section of a limb or of any other tube.
struct Section {
    Vec3 center;
    float width = 0;
    /// Along the tube's `front`; the width unless given.
    float depth = width;
};

/// Adds shapes to a surface, which it borrows. Its fields apply to the shapes that follow.
class Sculptor {
public:
    explicit Sculptor(Surface& surface) : surface_(&surface) {}

    /// Sets uv and colour. It is given the placed vertex, with the shape's own 0..1 parameters in `uv`.
    std::function<void(Vertex&)> paint;
    std::function<Weights(Vec3)> skin;
    Mat4 frame{1};
    /// Scales the number of sides of round shapes.
    float detail = 1;
    bool faceted = false;
    /// Turns sheets to face the other way: linings, and rooms seen from within.
    bool inverted = false;

    void Bind(int bone);
    void Place(Vec3 position, Vec3 euler = {}, Vec3 scale = Vec3(1));

    /// `point(u, v)` over `columns` × `rows` cells. It faces along `facing`, or else away from its own middle.
    void Sheet(int columns, int rows, const std::function<Vec3(float, float)>& point, Vec3 facing = {});
    /// u runs round from the back, v along the sections.
    void Tube(const std::vector<Section>& sections, int sides, Vec3 front = engine::kForward);
    /// A tube along the smooth curve through `path`, with radii eased through `radii`.
    void Curve(const std::vector<Vec3>& path, const std::vector<float>& radii, int segments, int sides,
               float flatness = 1, Vec3 front = engine::kForward);
    /// Turns a profile of (radius, height) about the vertical through `base`.
    void Lathe(Vec3 base, const std::vector<Vec2>& profile, int sides);
    void Ball(Vec3 center, Vec3 radii, int sides = 10);
    void Ring(Vec3 center, Vec3 axis, float radius, float thickness, int sides = 12);
    void Box(Vec3 center, Vec3 size);
    /// An outline in the xy plane that rises to a ridge point on both sides: blades, leaves, wings, stars.
    void Blade(Vec3 center, const std::vector<Vec2>& outline, float thickness);
    void Triangle(Vec3 a, Vec3 b, Vec3 c, Vec3 facing);

private:
    int Sides(int sides) const;
    int Add(Vec3 position, Vec3 normal, Vec2 parameters);
    void Connect(int a, int b, int c, bool reversed);

    Surface* surface_;
};

/// The outline of a star for `Sculptor::Blade`.
std::vector<Vec2> StarOutline(int points, float outer, float inner);

}  // namespace content
