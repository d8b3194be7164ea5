#pragma once

#include "engine/engine.h"

/// The message boxes of the friend screens, which share one style.
namespace FriendBoxes {

Routine Tell(std::string title, std::string message);
/// True for OK.
Task<bool> Confirm(std::string question);

}  // namespace FriendBoxes
