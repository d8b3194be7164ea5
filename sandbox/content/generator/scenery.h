#pragma once

#include "sandbox/content/generator/catalog.h"
#include "sandbox/content/generator/model.h"

namespace content {

/// One untextured mesh with its light painted into the vertices, which is the cheapest thing to fill a screen with.
Model BuildBackground(const Background& background);

/// What an enemy leaves behind, by drop kind: item, rare item, costume, rare costume, gold.
Model BuildDrop(int kind);
inline constexpr int kDropKinds = 5;

}  // namespace content
