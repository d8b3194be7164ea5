#pragma once

#include "engine/scene/node.h"

namespace engine {

/// Turns `upper` and `lower` so that `end` reaches a world position, or points at it when it is too far. The joint
/// keeps bending the way it does; a straight limb bends its joint toward the world direction `bendHint`.
void SolveTwoBoneIk(Node& upper, Node& lower, Node& end, Vec3 target, Vec3 bendHint = kForward);

}  // namespace engine
