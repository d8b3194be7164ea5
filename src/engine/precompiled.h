#pragma once

/// Compiled once and put in front of every source file. A change here, or in a header below, rebuilds everything.

#include <chrono>
#include <filesystem>

#include "engine/engine.h"
