#pragma once

#include <filesystem>
#include <functional>

#include "sandbox/content/generator/model.h"

namespace content {

/// The clips of a motion file (see data/motions.txt), by name, for the bones of `Skeleton`. Throws with file and line.
std::map<std::string, Clip> ReadMotions(const std::filesystem::path& file);

/// Samples `pose(seconds)` into a clip.
Clip RecordClip(std::string name, float length, bool loops, const std::function<Pose(float)>& pose);

}  // namespace content
