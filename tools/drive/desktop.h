#pragma once

#include <filesystem>
#include <set>

#include "engine/assets/picture.h"
#include "kp/device.h"

/// What the game does to the machine around it.
namespace drive {

/// Holds the clipboard, the opened addresses and the picker's answer. Each start of the client makes a new one.
Kp::RecordingDevice& Desktop();

/// A sky over a meadow, as a PNG: something that a player might pick.
Bytes SamplePhoto();
/// A file in the game's picture folder that is not among the `known` ones.
std::optional<std::filesystem::path> NewPicture(const std::set<std::filesystem::path>& known);
/// Whether it has both pixels that are clear and pixels that are solid.
bool IsCutOut(const engine::Picture& picture);
bool IsOpaque(const engine::Picture& picture);

}  // namespace drive
