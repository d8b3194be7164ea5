#pragma once

#include <optional>
#include <string_view>

namespace orsol::controller {

/// The room editor's walls, which stop an orbiting camera.
inline constexpr int kWallLayer = 19;
/// What camera 0 sees; camera 1 sees the next layer.
inline constexpr int kStageLayer = 22;
inline constexpr int kPlaneBgLayer = 28;
/// The front camera's canvas.
inline constexpr int kFrontLayer = 29;

/// The layer that scripts know by this name.
constexpr std::optional<int> NameToLayer(std::string_view name) {
    constexpr std::pair<std::string_view, int> kNames[]{{"Default", 0},
                                                        {"IgnoreRaycast", 2},
                                                        {"UI", 5},
                                                        {"Wall", kWallLayer},
                                                        {"Stage", kStageLayer},
                                                        {"Stage2", kStageLayer + 1},
                                                        {"Backdrop", kPlaneBgLayer},
                                                        {"Front", kFrontLayer}};
    for (const auto& [known, layer] : kNames)
        if (known == name) return layer;
    return std::nullopt;
}

}  // namespace orsol::controller
