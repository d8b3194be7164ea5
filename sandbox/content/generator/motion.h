#pragma once

#include <functional>

#include "sandbox/content/generator/catalog.h"
#include "sandbox/content/generator/model.h"

namespace content {

/// The clips of data/motions.txt, by name, for the bones of `Skeleton`. A member without a stance or a battle motion of
/// her own has that of the first member. Throws with file and line.
std::map<std::string, Clip> ReadMotions(const Catalog& catalog);

/// Samples `pose(seconds)` into a clip.
Clip RecordClip(std::string name, float length, bool loops, const std::function<Pose(float)>& pose);

}  // namespace content
