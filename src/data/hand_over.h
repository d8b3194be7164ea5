#pragma once

#include <functional>

#include "data/resettable.h"

/// Values through which one screen tells the next what to show. The back stack keeps them with each scene that is left,
/// and Back puts them back. So push first, and then write for the next screen; what is written before the push is for
/// this screen too, once it is come back to.
namespace HandOver {

using Restore = std::function<void()>;

/// Notes every value as it is now.
Restore Keep();

struct Kept {
    explicit Kept(Restore (*keep)());
};

}  // namespace HandOver

/// As `DEFINE_RESETTABLE`, for such a value.
#define DEFINE_HAND_OVER(name, ...)                                            \
    DEFINE_RESETTABLE(name, __VA_ARGS__);                                      \
    static const HandOver::Kept HAND_OVER_HOOK(__LINE__) {                     \
        []() -> HandOver::Restore { return [value = name] { name = value; }; } \
    }

#define HAND_OVER_HOOK(line) HAND_OVER_HOOK_AT(line)
#define HAND_OVER_HOOK_AT(line) handOverLine##line
