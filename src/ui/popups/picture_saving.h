#pragma once

#include <future>
#include <string>

namespace Orsol::UI {

/// Shows a notice if the picture turns out not to have been saved, in whichever scene the player is by then.
void TellIfNotSaved(std::future<std::string> saving, std::string title, std::string message);

}  // namespace Orsol::UI
