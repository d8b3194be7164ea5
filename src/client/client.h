#pragma once

#include <string>

/// Brings a freshly reset engine to the boot scene. The settings and the folders must have been chosen.
void StartClient();
/// The same, with a development scene of assets/layouts/Viewer in place of the game.
void StartViewer(const std::string& name);
