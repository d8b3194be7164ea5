#pragma once

#include <functional>
#include <type_traits>

#include "engine/core/handle.h"

namespace engine {

/// Calls a method. One that is a routine is started on its component.
template <class C, class M, class... Args>
void Invoke(C* self, M method, Args&&... args) {
    if constexpr (requires { self->StartRoutine((self->*method)(std::forward<Args>(args)...)); })
        self->StartRoutine((self->*method)(std::forward<Args>(args)...));
    else
        (self->*method)(std::forward<Args>(args)...);
}

/// A function with an owner. Calling it does nothing when it is unset or its owner is gone.
///
///     Load(path, {this, [this](const Result& result) { Show(result); }});
///     Load(path, {this, &Screen::Show});
///
/// The function may also leave out all the arguments. A method may be a routine, which is then started.
template <class... Args>
class Callback {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class F>
    requires(!std::is_member_function_pointer_v<F>) Callback(Owner owner, F function) : owner_(std::move(owner)) {
        if constexpr (std::is_invocable_v<F&, Args...>)
            function_ = std::move(function);
        else
            function_ = [inner = std::move(function)](Args...) mutable { inner(); };
    }

    template <class C, class M>
    requires std::is_member_function_pointer_v<M> Callback(C* self, M method) : owner_(self) {
        function_ = [self, method]([[maybe_unused]] Args... args) {
            if constexpr (std::is_invocable_v<M, C*, Args...>)
                Invoke(self, method, std::forward<Args>(args)...);
            else
                Invoke(self, method);
        };
    }

    /// Whether a call would run anything.
    explicit operator bool() const { return owner_.IsAlive(); }
    const Owner& GetOwner() const { return owner_; }

    void operator()(Args... args) const {
        if (!owner_.IsAlive()) return;
        // The function may replace or destroy the callback that holds it.
        auto running = function_;
        running(std::forward<Args>(args)...);
    }

private:
    Owner owner_;
    std::function<void(Args...)> function_;
};

using Action = Callback<>;

}  // namespace engine
