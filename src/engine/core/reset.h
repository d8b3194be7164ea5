#pragma once

namespace engine {

/// Declared at namespace scope beside process-wide state: `const OnReset reset{[] { state = {}; }};`
struct OnReset {
    explicit OnReset(void (*reset)());
};

/// Destroys every object and returns all process-wide state to that of a fresh start. Not for use inside a frame.
void ResetAll();

namespace detail {
void RunResetHooks();
}

}  // namespace engine
