#pragma once

#include <future>
#include <string>

#include "engine/engine.h"

namespace engine {
class Texture;
}

namespace Orsol::UI {

/// Shows a notice if the picture turns out not to have been saved, in whichever scene the player is by then.
void TellIfNotSaved(std::future<std::string> saving, std::string title, std::string message);

/// Lets the player pick a picture. Absent when none was picked, or one that cannot be shown; of that the player is
/// told.
Task<Ref<engine::Texture>> PickPicture();

}  // namespace Orsol::UI
