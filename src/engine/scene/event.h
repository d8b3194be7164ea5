#pragma once

#include "engine/core/callback.h"
#include "engine/scene/component.h"

namespace engine {

/// The handlers that a layout bound to an event by name.
class EventBase {
public:
    struct Binding {
        Handle<Component> target;
        std::string handler;
        /// When there is none, the handler gets the event's own value.
        HandlerArgument argument;
    };
    std::vector<Binding> bindings;

protected:
    static void Call(const std::vector<Binding>& bindings, const HandlerArgument& value);
};

/// Calls its layout handlers, then its listeners, in order. A listener may change the event or destroy it; one that
/// throws is logged and the others still run.
template <class... Args>
class Event : public EventBase {
public:
    void Add(Callback<Args...> listener) {
        std::erase_if(listeners_, [](const auto& existing) { return !existing; });
        listeners_.push_back(std::move(listener));
    }
    /// Removes the listeners added from code. Layout handlers stay.
    void Clear() { listeners_.clear(); }

    void operator()(Args... args) const {
        const auto listeners = listeners_;
        if (!bindings.empty()) Call(std::vector(bindings), ValueOf(args...));
        for (const auto& listener : listeners) Guarded("an event", [&] { listener(args...); });
    }

private:
    template <class... Values>
    static HandlerArgument ValueOf(const Values&... values) {
        if constexpr (sizeof...(Values) == 1 && (std::is_constructible_v<HandlerArgument, const Values&> && ...))
            return HandlerArgument(values...);
        else
            return {};
    }

    std::vector<Callback<Args...>> listeners_;
};

}  // namespace engine
