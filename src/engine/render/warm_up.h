#pragma once

namespace engine {

/// Private to the renderer. A driver compiles a shader when it is first drawn with, and again for each new mix of
/// blending, depth test and texture shape, which costs a frame or two every time. This draws the usual mixes into the
/// window, before the frame that will cover them: as many as the start has time for, and then one in each call.
void WarmUp();

}  // namespace engine
