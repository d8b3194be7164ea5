#pragma once

#include "engine/engine.h"

/// Tells the player that a room could not be written to the device.
Routine TellSaveFailed();
