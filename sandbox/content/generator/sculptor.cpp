/*
 * Builds meshes out of simple shapes, placed, skinned and painted as they are made. Most shapes
 * are a function from (u, v) to a point, which Sheet samples on a grid, orients and gives normals;
 * Curve gets there through Tube, while Blade makes its triangles directly. Everything ends in Add
 * and Connect, which append to the surface. The frame, skin, paint and other settings are read at
 * that moment, so they must be set before a shape is made and do not change earlier ones.
 */
#include "sandbox/content/generator/sculptor.h"

#include <glm/gtc/matrix_inverse.hpp>

namespace content {

using engine::Normalize;

// Eases from 0 to 1 with a level start and end: Ramp(0, 4, 1) has t = 0.25 and gives about 0.16.
// With from above to it falls instead; the two must differ, or the division has no result.
float Ramp(float from, float to, float value) {
    const float t = engine::Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

// Zero degrees points along +z and 90 along +x.
Vec3 Around(float degrees, float radius, float y) {
    const float angle = degrees * engine::kDegToRad;
    return {std::sin(angle) * radius, y, std::cos(angle) * radius};
}

std::vector<Vec2> StarOutline(int points, float outer, float inner) {
    std::vector<Vec2> outline;
    for (int i = 0; i < points * 2; ++i) {
        // Five points make ten corners 36 degrees apart, outer and inner in turn, starting with an
        // outer one at the top.
        const Vec3 point = Around(180.f * i / points, i % 2 ? inner : outer);
        outline.emplace_back(point.x, point.z);
    }
    return outline;
}

void Sculptor::Bind(int bone) {
    skin = [bone](Vec3) { return Weights(bone); };
}

void Sculptor::Place(Vec3 position, Vec3 euler, Vec3 scale) {
    frame = engine::Compose(position, engine::Euler(euler), scale);
}

// Scales a side count by detail but leaves six or fewer alone, so that a deliberately angular
// shape keeps its form. Larger counts come out even and at least 6: 12 sides at detail 0.6 give 8.
int Sculptor::Sides(int sides) const {
    constexpr int kFewest = 6;
    return sides <= kFewest ? sides : std::max(kFewest, 2 * engine::RoundToInt(sides * detail / 2));
}

int Sculptor::Add(Vec3 position, Vec3 normal, Vec2 parameters) {
    // The inverse transpose keeps normals perpendicular under uneven scaling. It needs a frame
    // that can be inverted, so no scale may be zero.
    Vertex vertex{Vec3(frame * Vec4(position, 1)), Normalize(glm::inverseTranspose(glm::mat3(frame)) * normal),
                  parameters};
    if (vertex.normal == Vec3(0)) vertex.normal = engine::kUp;
    // Skin sees the position after the frame was applied, and paint runs last, when position,
    // normal and weights are settled.
    if (skin) vertex.weights = skin(vertex.position);
    if (paint) paint(vertex);
    surface_->vertices.push_back(vertex);
    return static_cast<int>(surface_->vertices.size()) - 1;
}

void Sculptor::Connect(int a, int b, int c, bool reversed) {
    const bool mirrored = glm::determinant(glm::mat3(frame)) < 0;
    // A mirroring frame flips the winding by itself, so a reversal asked for on top of it cancels
    // out.
    if (reversed != mirrored) std::swap(b, c);
    surface_->indices.insert(surface_->indices.end(), {a, b, c});
}

// Adds three corners of its own with one shared normal, turned towards facing, which gives a flat
// face. A triangle without area adds nothing.
void Sculptor::Triangle(Vec3 a, Vec3 b, Vec3 c, Vec3 facing) {
    Vec3 normal = glm::cross(b - a, c - a);
    if (normal == Vec3(0)) return;
    const bool reversed = glm::dot(normal, facing) < 0;
    normal /= reversed ? -glm::length(normal) : glm::length(normal);
    const int first = Add(a, normal, {0.5f, 0.4f});
    Add(b, normal, {0.5f, 0.4f});
    Add(c, normal, {0.5f, 0.4f});
    Connect(first, first + 1, first + 2, reversed);
}

// Samples (columns + 1) x (rows + 1) points and joins each cell with two triangles. The caller's
// winding does not matter: the sheet is turned towards facing or, if that is zero, away from its
// own middle.
void Sculptor::Sheet(int columns, int rows, const std::function<Vec3(float, float)>& point, Vec3 facing) {
    const int stride = columns + 1;
    const auto parameters = [&](int i) { return Vec2(float(i % stride) / columns, float(i / stride) / rows); };
    std::vector<Vec3> points(stride * (rows + 1));
    Vec3 middle(0);
    for (int i = 0; i < std::ssize(points); ++i) {
        points[i] = point(parameters(i).x, parameters(i).y);
        middle += points[i] / float(points.size());
    }

    std::vector<glm::ivec3> triangles;
    for (int row = 0; row < rows; ++row)
        for (int i = row * stride; i < row * stride + columns; ++i) {
            triangles.emplace_back(i, i + 1, i + stride + 1);
            triangles.emplace_back(i, i + stride + 1, i + stride);
        }
    const auto area = [&](glm::ivec3 t) { return glm::cross(points[t.y] - points[t.x], points[t.z] - points[t.x]); };

    // A decal keeps its empty triangles, for a blend shape may open them.
    if (facing == Vec3(0)) std::erase_if(triangles, [&](glm::ivec3 t) { return glm::length(area(t)) < 1e-7f; });

    // Vertices that coincide, at a seam or a pole, share their normal.
    const auto key = [&](int i) {
        const glm::ivec3 cell(glm::round(points[i] * 20000.f));
        return std::array{cell.x, cell.y, cell.z};
    };
    std::map<std::array<int, 3>, Vec3> normals;
    float outward = 0;
    for (const auto& triangle : triangles) {
        // Larger triangles weigh more in the shared normal. The factor only lengthens the sum,
        // which Add normalizes.
        for (int corner = 0; corner < 3; ++corner) normals[key(triangle[corner])] += area(triangle) * 1e4f;
        // A flat sheet would sum to zero against its own middle, so it needs a facing.
        outward += glm::dot(area(triangle), facing == Vec3(0) ? points[triangle.x] - middle : facing);
    }
    const float sign = engine::Sign(inverted ? -outward : outward);

    if (faceted) {
        for (const auto& t : triangles) Triangle(points[t.x], points[t.y], points[t.z], area(t) * sign);
        return;
    }
    // Points are added in grid order, so grid index plus first is the vertex index.
    const int first = static_cast<int>(surface_->vertices.size());
    for (int i = 0; i < std::ssize(points); ++i) Add(points[i], normals[key(i)] * sign, parameters(i));
    for (const auto& t : triangles) Connect(first + t.x, first + t.y, first + t.z, sign < 0);
}

void Sculptor::Tube(const std::vector<Section>& sections, int sides, Vec3 front) {
    const int last = static_cast<int>(sections.size()) - 1;
    Sheet(Sides(sides), last, [&](float u, float v) {
        // The sheet has one row per section step, so v * last is the section's index again. At
        // least two sections are needed.
        const int i = engine::RoundToInt(v * last);
        Vec3 along = sections[std::min(i + 1, last)].center - sections[std::max(i - 1, 0)].center;
        // Neighbours on both sides may share a centre, which leaves no direction; the whole tube's
        // is used then.
        if (along == Vec3(0)) along = sections.back().center - sections.front().center;
        const Vec3 side = Normalize(glm::cross(Normalize(along), front));
        // This is front made perpendicular to the path, so front must not run parallel to it. The
        // middle of u faces this way, and the seam lies behind.
        const Vec3 ahead = Normalize(glm::cross(side, Normalize(along)));
        const Vec3 turn = Around(360 * u + 180);
        return sections[i].center + side * turn.x * sections[i].width + ahead * turn.z * sections[i].depth;
    });
}

void Sculptor::Curve(const std::vector<Vec3>& path, const std::vector<float>& radii, int segments, int sides,
                     float flatness, Vec3 front) {
    std::vector<Section> sections;
    for (int i = 0; i <= segments; ++i) {
        // The spline may swing below zero between its radii, hence the floor.
        const float t = float(i) / segments, radius = std::max(0.f, Spline(radii, t));
        sections.push_back({Spline(path, t), radius, radius * flatness});
    }
    Tube(sections, sides, front);
}

// Each profile entry is a radius and a height above base.
void Sculptor::Lathe(Vec3 base, const std::vector<Vec2>& profile, int sides) {
    const int last = static_cast<int>(profile.size()) - 1;
    Sheet(Sides(sides), last, [&](float u, float v) {
        const Vec2 at = profile[engine::RoundToInt(v * last)];
        return base + Around(360 * u + 180, at.x, at.y);
    });
}

// Rows run from the pole at +y to the one at -y, where a whole row falls on one point.
void Sculptor::Ball(Vec3 center, Vec3 radii, int sides) {
    Sheet(Sides(sides), Sides(sides) / 2 + 1, [&](float u, float v) {
        const Vec3 latitude = Around(180 * v);
        return center + Around(360 * u + 180, latitude.x, latitude.z) * radii;
    });
}

void Sculptor::Ring(Vec3 center, Vec3 axis, float radius, float thickness, int sides) {
    const Quat tilt = engine::FromToRotation(engine::kUp, axis);
    Sheet(Sides(sides), 4, [&](float u, float v) {
        // Four steps give a square cross-section: radius 1 and thickness 0.1 pass through radii
        // 1.1, 1, 0.9 and 1.
        const Vec3 tube = Around(360 * v, thickness);
        return center + tilt * Around(360 * u, radius + tube.z, tube.x);
    });
}

void Sculptor::Box(Vec3 center, Vec3 size) {
    for (int axis = 0; axis < 3; ++axis)
        for (const float sign : {-1.f, 1.f}) {
            Vec3 out(0), across(0), up(0);
            out[axis] = sign;
            across[(axis + 1) % 3] = up[(axis + 2) % 3] = 1;
            // Each side is a sheet of its own, so normals are not shared across the edges.
            // Opposite sides have the same winding, which out corrects.
            Sheet(
                1, 1,
                [&](float u, float v) { return center + (out / 2.f + across * (u - 0.5f) + up * (v - 0.5f)) * size; },
                out);
        }
}

// Joins each outline edge to a raised centre on both sides, so the shape is 2 * thickness deep in
// the middle and sharp at the rim.
void Sculptor::Blade(Vec3 center, const std::vector<Vec2>& outline, float thickness) {
    for (std::size_t i = 0; i < outline.size(); ++i)
        for (const float side : {-1.f, 1.f})
            Triangle(center + Vec3(0, 0, side * thickness), center + Vec3(outline[i], 0),
                     center + Vec3(outline[(i + 1) % outline.size()], 0), {0, 0, side});
}

}  // namespace content
