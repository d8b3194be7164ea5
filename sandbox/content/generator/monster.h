#pragma once

#include "sandbox/content/generator/catalog.h"
#include "sandbox/content/generator/model.h"

namespace content {

/// With its battle states as clips; the first is the idle one.
Model BuildMonster(const Monster& monster);
/// Colouring 2 is the rare one; any other is the ordinary one.
Texture PaintMonster(const Monster& monster, int coloring);
inline constexpr int kMonsterColorings = 3;

}  // namespace content
