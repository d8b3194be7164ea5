#pragma once

namespace engine {

/// The parts of a frame, in their order. The component hooks run first in the phase of their name.
enum class Phase { Input, Start, FixedUpdate, Update, Routines, Animation, LateUpdate, Layout, Draw, EndOfFrame };

/// Declared at namespace scope by an engine system that works every frame. Within a phase, lower `order` runs first.
struct OnPhase {
    OnPhase(Phase phase, void (*work)(), int order = 0);
};

/// Runs one frame that lasts `seconds`. Without `draw` the Draw phase is left out.
void StepFrame(float seconds = 1.f / 30, bool draw = false);

/// Runs only the Layout and Draw phases, without moving time: shows the scene as it stands.
void DrawFrame();

/// Asks the main loop to end after this frame.
void RequestQuit();
bool IsQuitRequested();
/// Calls every component's `OnQuit`, then resets the engine.
void Shutdown();

}  // namespace engine
