#pragma once

#include <glm/common.hpp>
#include <limits>

#include "engine/core/math.h"

namespace engine {

/// A box along the axes. It starts empty, with size and centre 0.
struct Bounds {
    Vec3 min{std::numeric_limits<float>::max()}, max{std::numeric_limits<float>::lowest()};

    static Bounds Around(Vec3 center, Vec3 size) { return {center - size / 2.f, center + size / 2.f}; }

    bool IsEmpty() const { return min.x > max.x; }
    Vec3 Center() const { return IsEmpty() ? Vec3(0) : (min + max) / 2.f; }
    Vec3 Size() const { return IsEmpty() ? Vec3(0) : max - min; }

    void Add(Vec3 point) { Add(Bounds{point, point}); }
    void Add(const Bounds& other) {
        min = glm::min(min, other.min);
        max = glm::max(max, other.max);
    }
    /// The box around this one once it is transformed.
    Bounds Transformed(const Mat4& m) const {
        if (IsEmpty()) return {};
        const Vec3 size = Size();
        return Around(m * Vec4(Center(), 1),
                      glm::abs(m[0]) * size.x + glm::abs(m[1]) * size.y + glm::abs(m[2]) * size.z);
    }
};

}  // namespace engine
