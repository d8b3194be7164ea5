#pragma once

/// Registers the scenes and connects the ports through which lower layers call higher ones. Call it after each reset.
void WireClient();
