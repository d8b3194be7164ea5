/*
 * Implements the colour, angle, rotation and curve functions on top of glm. Degenerate input
 * mostly gets a defined result instead of a division by zero: short vectors normalize to zero, and
 * the rotation builders test for that zero and fall back. The parsers return nothing for malformed
 * text. Angles come in and go out in degrees and are radians only inside a function.
 */
#include "engine/core/math.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/core/text.h"

namespace engine {
namespace {

constexpr float kTinyLength = 1e-5f;

template <class V>
V NormalizeOrZero(V v) {
    const float length = glm::length(v);
    return length > kTinyLength ? v / length : V(0);
}

}  // namespace

std::optional<Color> Color::Parse(std::string_view text) {
    static constexpr std::pair<std::string_view, std::string_view> kNames[] = {
        {"white", "#fff"},     {"black", "#000"},     {"red", "#f00"},       {"green", "#008000"}, {"blue", "#00f"},
        {"yellow", "#ff0"},    {"cyan", "#0ff"},      {"aqua", "#0ff"},      {"magenta", "#f0f"},  {"lime", "#0f0"},
        {"orange", "#ffa500"}, {"purple", "#800080"}, {"brown", "#a52a2a"},  {"gray", "#808080"},  {"grey", "#808080"},
        {"navy", "#000080"},   {"teal", "#008080"},   {"silver", "#c0c0c0"}, {"clear", "#0000"}};
    text = Trim(text);
    if (!text.starts_with('#')) {
        // Every code in the table starts with '#', so the recursion is one level deep.
        for (const auto& [name, code] : kNames)
            if (EqualsIgnoreCase(name, text)) return Parse(code);
        return std::nullopt;
    }

    text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 4 && text.size() != 6 && text.size() != 8) return std::nullopt;
    const std::size_t digits = text.size() > 4 ? 2 : 1;
    // Alpha keeps 255 when the text has only three channels.
    unsigned channels[] = {255, 255, 255, 255};
    for (std::size_t i = 0; i * digits < text.size(); ++i) {
        const char* first = text.data() + i * digits;
        if (std::from_chars(first, first + digits, channels[i], 16).ptr != first + digits) return std::nullopt;
        // Doubles the digit: "#f80" gives 15 * 17 = 255, 8 * 17 = 136 and 0.
        if (digits == 1) channels[i] *= 0x11;
    }
    return FromBytes(channels[0], channels[1], channels[2], channels[3]);
}

int RoundToInt(float value) { return ToInt(std::nearbyint(value)); }

// Clamps as a double, which holds both integer limits exactly; a float would round the upper one
// out of range.
int ToInt(double value) { return std::isnan(value) ? 0 : static_cast<int>(Clamp<double>(value, INT32_MIN, INT32_MAX)); }

Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

Quat Lerp(Quat a, Quat b, float t) {
    t = Clamp01(t);
    // A quaternion and its negative are the same rotation, so `b` is flipped when the dot product
    // is negative, to blend along the shorter way.
    return glm::normalize(a * (1 - t) + b * (t * Sign(glm::dot(a, b))));
}

Quat Slerp(Quat a, Quat b, float t) { return glm::normalize(glm::slerp(a, b, Clamp01(t))); }

float InverseLerp(float a, float b, float value) { return a == b ? 0 : Clamp01((value - a) / (b - a)); }

float Repeat(float value, float length) {
    const float wrapped = value - std::floor(value / length) * length;
    // Rounding can make a tiny negative value wrap to `length` itself, which must become 0. A zero
    // `length` gives not-a-number, which fails both tests and also ends as 0. Otherwise -30 with
    // length 360 gives -30 + 360 = 330.
    return wrapped > 0 && wrapped < length ? wrapped : 0;
}

float DeltaAngle(float from, float to) {
    const float turn = Repeat(to - from, 360);
    // From 10 to 350 the turn is 340, which becomes -20; from 350 to 10 it is 20 and stays.
    return turn > 180 ? turn - 360 : turn;
}

Vec2 Normalize(Vec2 v) { return NormalizeOrZero(v); }
Vec3 Normalize(Vec3 v) { return NormalizeOrZero(v); }

// Needs no unit vectors, and stays accurate near 0 and 180 degrees, where an arc cosine loses
// precision.
float Angle(Vec3 a, Vec3 b) { return std::atan2(glm::length(glm::cross(a, b)), glm::dot(a, b)) * kRadToDeg; }

float Angle(Quat a, Quat b) {
    const Quat turn = glm::conjugate(a) * b;
    // The absolute value treats a quaternion and its negative alike, so the result stays within 0
    // to 180.
    return 2 * std::atan2(glm::length(Vec3(turn.x, turn.y, turn.z)), std::abs(turn.w)) * kRadToDeg;
}

Quat Euler(Vec3 degrees) {
    const Vec3 radians = degrees * kDegToRad;
    return glm::angleAxis(radians.y, kUp) * glm::angleAxis(radians.x, kRight) * glm::angleAxis(radians.z, kForward);
}

Vec3 ToEuler(Quat rotation) {
    const glm::dmat3 m = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
    // `m[2]` is the rotated z axis. Its horizontal length is the cosine of the pitch and nears 0
    // when looking straight up or down.
    const double level = std::hypot(m[2][0], m[2][2]);
    glm::dvec3 radians(std::atan2(-m[2][1], level), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1]));
    // Looking straight up or down, yaw and roll are the same turn: it all counts as yaw.
    if (level < 1e-4) radians = {radians.x, std::atan2(-m[0][2], m[0][0]), 0};

    Vec3 degrees(glm::degrees(radians));
    // Noise around zero is snapped first, or -0.00001 would wrap to almost 360.
    for (int axis = 0; axis < 3; ++axis)
        degrees[axis] = std::abs(degrees[axis]) < 1e-4f ? 0 : Repeat(degrees[axis], 360);
    return degrees;
}

Quat AngleAxis(float degrees, Vec3 axis) {
    axis = Normalize(axis);
    return axis == Vec3(0) ? Quat(1, 0, 0, 0) : glm::angleAxis(degrees * kDegToRad, axis);
}

Quat FromToRotation(Vec3 from, Vec3 to) {
    from = Normalize(from);
    to = Normalize(to);
    const float cosine = glm::dot(from, to);
    // Opposite vectors have no usable cross product, so this makes a half turn about a
    // perpendicular axis. `kRight` serves to find one unless `from` lies close to it.
    if (cosine < -0.999999f) return AngleAxis(180, glm::cross(from, std::abs(from.x) < 0.9f ? kRight : kUp));
    // With angle d between the vectors, this is the half-angle quaternion scaled by 2 * cos(d /
    // 2), which normalizing removes. A zero vector makes the cosine and cross product 0, giving no
    // rotation.
    return glm::normalize(Quat(1 + cosine, glm::cross(from, to)));
}

Quat LookRotation(Vec3 forward, Vec3 up) {
    forward = Normalize(forward);
    const Vec3 right = Normalize(glm::cross(up, forward));
    // Reached when `forward` is zero or parallel to `up`, where `up` cannot fix the roll.
    if (right == Vec3(0)) return FromToRotation(kForward, forward);
    return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Mat4 Compose(Vec3 position, Quat rotation, Vec3 scale) {
    const glm::mat3 axes = glm::mat3_cast(rotation);
    // The columns apply scale first, then rotation, then translation.
    return {Vec4(axes[0] * scale.x, 0), Vec4(axes[1] * scale.y, 0), Vec4(axes[2] * scale.z, 0), Vec4(position, 1)};
}

Curve Curve::Linear(float t0, float v0, float t1, float v1) {
    const float slope = t1 == t0 ? 0 : (v1 - v0) / (t1 - t0);
    return {{{t0, v0, slope, slope}, {t1, v1, slope, slope}}};
}

Curve Curve::EaseInOut(float t0, float v0, float t1, float v1) { return {{{t0, v0}, {t1, v1}}}; }

std::optional<Curve> Curve::Parse(std::string_view text) {
    if (text == "linear") return Linear();
    if (text == "ease-in-out") return EaseInOut();
    if (text == "ease-in") return Parse("0 0 0 0, 1 1 2 2");
    if (text == "ease-out") return Parse("0 0 2 2, 1 1 0 0");
    if (text == "overshoot") return Parse("0 0 4.5 4.5, 1 1 0 0");

    Curve curve;
    for (const auto& key : Split(text, ",")) {
        const auto words = Split(key, " \n", false);
        if (words.size() != 2 && words.size() != 4) return std::nullopt;
        // Tangents that are left out stay 0, so the curve is level at that key.
        float numbers[4] = {};
        for (std::size_t i = 0; i < words.size(); ++i) {
            const auto number = ParseFloat(words[i]);
            if (!number) return std::nullopt;
            numbers[i] = *number;
        }
        curve.keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
    }
    // Equal times pass and make a step in the curve.
    if (!std::ranges::is_sorted(curve.keys, {}, &Key::time)) return std::nullopt;
    return curve;
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    // Finds the first key later than `time`, so `a.time <= time < b.time` below and `span` is
    // never 0, even where keys share a time.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;

    const Key &a = next[-1], &b = *next;
    // For "ease-out" at 0.5, the first key adds 0.25 * (0 + 0.5 * 2) = 0.25 and the second 0.25 *
    // 2 * 1 = 0.5, together 0.75.
    const float span = b.time - a.time, t = (time - a.time) / span, u = 1 - t;
    return u * u * ((1 + 2 * t) * a.value + t * span * a.outTangent) +
           t * t * ((1 + 2 * u) * b.value - u * span * b.inTangent);
}

}  // namespace engine
