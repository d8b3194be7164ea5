#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <optional>
#include <string_view>
#include <vector>

/// Single precision, left-handed: x right, y up, z forward. Angles are in degrees.
namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDegToRad = kPi / 180;
inline constexpr float kRadToDeg = 180 / kPi;
inline constexpr Vec3 kRight{1, 0, 0}, kUp{0, 1, 0}, kForward{0, 0, 1};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Gray() { return {0.5f, 0.5f, 0.5f, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
    static constexpr Color FromBytes(int r, int g, int b, int a = 255) {
        return {r / 255.f, g / 255.f, b / 255.f, a / 255.f};
    }
    /// "#rgb", "#rrggbb", "#rrggbbaa" or a common colour's English name.
    static std::optional<Color> Parse(std::string_view text);

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    bool operator==(const Color&) const = default;
};

/// (x, y) is the corner with the least coordinates.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    Vec2 Min() const { return {x, y}; }
    Vec2 Max() const { return {x + width, y + height}; }
    Vec2 Size() const { return {width, height}; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool operator==(const Rect&) const = default;
};

struct Ray {
    Vec3 origin, direction;
    Vec3 At(float distance) const { return origin + direction * distance; }
};

/// Unlike `std::clamp`, defined for `low` > `high`: the lower bound is tested first.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
    return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0.f, 1.f); }
/// +1 for zero.
constexpr float Sign(float value) { return value >= 0 ? 1.f : -1.f; }
/// Half to even.
int RoundToInt(float value);
/// Truncates; out of range saturates and not-a-number gives 0, where a plain cast is undefined.
int ToInt(double value);

/// All `Lerp` and `Slerp` forms clamp `t` to 0..1.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * Clamp01(t); }
Color Lerp(Color a, Color b, float t);
Quat Lerp(Quat a, Quat b, float t);
Quat Slerp(Quat a, Quat b, float t);
float InverseLerp(float a, float b, float value);
/// Wraps into [0, length).
float Repeat(float value, float length);
/// The shortest turn from one angle to another, in (-180, 180].
float DeltaAngle(float from, float to);

/// A zero vector stays zero.
Vec2 Normalize(Vec2 v);
Vec3 Normalize(Vec3 v);
float Angle(Vec3 a, Vec3 b);
float Angle(Quat a, Quat b);

/// Applies z, then x, then y. A positive yaw turns +z toward +x.
Quat Euler(Vec3 degrees);
inline Quat Euler(float x, float y, float z) { return Euler(Vec3(x, y, z)); }
/// Each angle in [0, 360).
Vec3 ToEuler(Quat rotation);
Quat AngleAxis(float degrees, Vec3 axis);
Quat FromToRotation(Vec3 from, Vec3 to);
/// Turns +z onto `forward`; no rotation for a zero vector.
Quat LookRotation(Vec3 forward, Vec3 up = kUp);
Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale);

/// A cubic Hermite curve through keys in time order, level beyond both ends. Without keys it is 0.
struct Curve {
    struct Key {
        float time = 0, value = 0, inTangent = 0, outTangent = 0;
    };

    static Curve Linear(float t0 = 0, float v0 = 0, float t1 = 1, float v1 = 1);
    static Curve EaseInOut(float t0 = 0, float v0 = 0, float t1 = 1, float v1 = 1);
    /// "linear", "ease-in", "ease-out", "ease-in-out", "overshoot", or keys "time value [in out], ...".
    static std::optional<Curve> Parse(std::string_view text);
    float Evaluate(float time) const;

    std::vector<Key> keys;
};

}  // namespace engine
