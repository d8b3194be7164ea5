/*
 * Reads the first game controller through SDL afresh on each call, with sticks through SDL's
 * controller mapping and buttons by raw joystick number.
 */
#include "engine/platform/gamepad.h"

#include <SDL.h>

namespace engine {
namespace {

float Axis(SDL_GameController* pad, SDL_GameControllerAxis axis) {
    constexpr float kDeadZone = 0.2f;
    const float value = static_cast<float>(SDL_GameControllerGetAxis(pad, axis)) / SDL_JOYSTICK_AXIS_MAX;
    // Values past the dead zone are not rescaled: 6000 of 32767 gives 0, while 16384 gives about
    // 0.5.
    return std::abs(value) < kDeadZone ? 0 : value;
}

}  // namespace

Gamepad Gamepad::Read() {
    static const bool available = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
    if (!available || SDL_NumJoysticks() < 1) return {};
    // Reuses a controller that is already open; opening it on each call would keep raising SDL's
    // reference count.
    auto* pad = SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(0));
    if (!pad) pad = SDL_GameControllerOpen(0);
    if (!pad) return {};

    // SDL counts y downwards, hence the minus signs.
    Gamepad state{{Axis(pad, SDL_CONTROLLER_AXIS_LEFTX), -Axis(pad, SDL_CONTROLLER_AXIS_LEFTY)},
                  {Axis(pad, SDL_CONTROLLER_AXIS_RIGHTX), -Axis(pad, SDL_CONTROLLER_AXIS_RIGHTY)}};
    auto* device = SDL_GameControllerGetJoystick(pad);
    for (int button = 0; button < std::min<int>(SDL_JoystickNumButtons(device), state.buttons.size()); ++button)
        state.buttons[button] = SDL_JoystickGetButton(device, button) != 0;
    return state;
}

}  // namespace engine
