#pragma once

#include <fmt/core.h>

#include <array>
#include <glm/common.hpp>
#include <stdexcept>
#include <string>

#include "engine/core/math.h"

namespace content {

/// Red, green and blue from 0 to 1.
using Rgb = engine::Vec3;

inline constexpr Rgb kWhite{1, 1, 1};

inline Rgb Hex(std::string_view text) {
    const auto color = engine::Color::Parse(text);
    if (!color) throw std::runtime_error(fmt::format("\"{}\" is no colour", text));
    return {color->r, color->g, color->b};
}

inline std::string Css(Rgb color) {
    const glm::ivec3 bytes(glm::clamp(color, 0.f, 1.f) * 255.f + 0.5f);
    return fmt::format("#{:02x}{:02x}{:02x}", bytes.r, bytes.g, bytes.b);
}

inline Rgb Lighten(Rgb color, float amount) { return glm::mix(color, kWhite, amount); }

/// Deepens toward a cool dusk, as a painter would, rather than toward grey.
inline Rgb Darken(Rgb color, float amount) { return glm::mix(color, color * color * Rgb(0.3f, 0.26f, 0.42f), amount); }

/// By `Const::Element`; 0 is neutral.
inline Rgb ElementColor(int element) {
    constexpr std::array kColors{"#b8c2d6", "#ef5a3c", "#3d9bf0", "#c8913c", "#4fc47a", "#f5d04a", "#9a62dc"};
    return Hex(kColors.at(element));
}

inline constexpr int kElementCount = 6;

}  // namespace content
