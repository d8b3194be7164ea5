#pragma once

#include "sandbox/content/generator/catalog.h"
#include "sandbox/content/generator/model.h"

namespace content {

/// Added to a monster's id, names its form for leading a wave. The battle enlarges a boss 6.5 times and any other
/// leader 3 times, so that form is a miniature.
inline constexpr int kLeaderModels = 100;

/// With its battle states as clips; the first is the idle one.
Model BuildMonster(const Monster& monster);
/// As it stands in a room, in that item's colouring.
Model BuildMonster(const Catalog& catalog, const RoomItem& item);
/// Colouring 2 is the rare one; any other is the ordinary one.
Texture PaintMonster(const Monster& monster, int coloring);
inline constexpr int kMonsterColorings = 3;

}  // namespace content
