#pragma once

#include "engine/engine.h"

/// What a player sees and can reach, read from the scene.
namespace drive {

/// Something to act on: a visible text, a node of the UI or of the 3D scene by path, or a point.
struct Target {
    enum class Kind { Text, Path, Object, Point };
    Kind kind = Kind::Point;
    std::string name = {};
    Vec2 point{0};
    /// Which of several matches, from 1 in drawing order; 0 for the first that can be reached.
    int ordinal = 0;
};

struct Aim {
    std::optional<Vec2> point;
    /// Why there is no point.
    std::string obstacle = {};
};

/// Where to press: the target must be visible, uncovered and enabled.
Aim AimAt(const Target& target);
/// Whether it is visible; a text may be part of a longer one.
bool IsShown(const Target& target);

struct Control {
    std::string path;
    /// Its first visible text, if any.
    std::string label;
    Vec2 point;
};
/// The controls that a press would reach now.
std::vector<Control> ReachableControls();
/// Whether the stage's fade or the loading overlay hides the screen.
bool IsVeiled();
/// Every visible text, but for those of the loading overlay.
std::string VisibleTexts();

/// The visible texts and controls, with their rectangles.
std::string DumpScreen();
/// The visible texts that do not fit their rectangle or lack a glyph, one a line.
std::string TextFlaws();

}  // namespace drive
