#pragma once

#include "engine/core/reset.h"

/// Defines a declared static variable with an initial value, to which `engine::ResetAll` returns it. One to a line.
#define DEFINE_RESETTABLE(name, ...)                         \
    decltype(name) name{__VA_ARGS__};                        \
    static const engine::OnReset RESETTABLE_HOOK(__LINE__) { \
        [] { name = decltype(name){__VA_ARGS__}; }           \
    }

#define RESETTABLE_HOOK(line) RESETTABLE_HOOK_AT(line)
#define RESETTABLE_HOOK_AT(line) resetLine##line
