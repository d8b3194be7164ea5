#pragma once

/// Brings a freshly reset engine to the boot scene. The settings and the folders must have been chosen.
void StartClient();
