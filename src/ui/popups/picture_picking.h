#pragma once

#include "engine/engine.h"

namespace engine {
class Texture;
}

namespace Orsol::UI {

/// Lets the player pick a picture. Absent when none was picked, or one that cannot be shown; of that the player is
/// told.
Task<Ref<engine::Texture>> PickPicture();

}  // namespace Orsol::UI
