#pragma once

#include "engine/render/graphics.h"

namespace engine {

class Texture;

/// Private to the drawing code. A driver compiles a shader when it is first drawn with, and again for each new mix of
/// blending, depth test, texture shape and target, which costs a frame or two every time. So the first frame begins
/// with every mix that the game uses. Drivers keep what they have compiled: only a first launch takes long over this.
void WarmUp();

/// Declared at namespace scope by a system with a shader of its own. `draw` is called for each view and texture shape
/// that makes a difference, and draws anything with each of the states that the system uses.
struct OnWarmUp {
    explicit OnWarmUp(void (*draw)(const View& view, Texture& texture));
};

}  // namespace engine
