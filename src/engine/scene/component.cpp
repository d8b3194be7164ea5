/*
 * Registers component types by name and by C++ type before main(), and passes a component's
 * requests on to the world and the routine runner. Events bound in a layout also end here: each
 * call looks up the handler by name among those that the target declares in `Bind`.
 */
#include "engine/scene/component.h"

#include <cstdio>
#include <cstdlib>
#include <typeindex>

#include "engine/scene/fields.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

struct Registry {
    std::unordered_map<std::string_view, const ComponentType*> byName;
    std::unordered_map<std::type_index, const ComponentType*> byType;
};

Registry& Types() {
    // Made on first use, so it is there whichever source file registers first, and never freed, so
    // it outlasts other statics.
    static auto* const registry = new Registry;
    return *registry;
}

template <class Map, class Key>
const ComponentType* Lookup(const Map& map, const Key& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : found->second;
}

}  // namespace

void Component::SetEnabled(bool enabled) {
    enabled_ = enabled;
    // Without a node there is nothing to refresh yet, and only the flag is kept.
    if (node_) World::Get().RefreshRunning(*this);
}

void Component::RemoveComponent() { World::Get().DestroyLater(*this); }
void Component::RemoveComponentNow() { World::Get().Destroy(*this); }

RoutineHandle Component::StartRoutine(Routine routine) {
    // Set before the first step runs, since that step may itself call `StopAllRoutines`, which
    // does nothing while this is false.
    hasRoutines_ = true;
    return RoutineRunner::StartNow(this, std::move(routine), this);
}

void Component::StopAllRoutines() {
    if (std::exchange(hasRoutines_, false)) RoutineRunner::StopGroup(this);
}

ComponentType::ComponentType(const char* layoutName, const std::type_info& type, Factory factory)
    : name(layoutName), make(factory) {
    // This runs before main(), where nothing could catch an exception.
    if (!Types().byName.emplace(name, this).second) {
        std::fprintf(stderr, "Two components are called %s\n", name);
        std::abort();
    }
    // A type registered under two names is found by type as the first of them.
    Types().byType.emplace(type, this);
}

const ComponentType* ComponentType::Find(std::string_view name) { return Lookup(Types().byName, name); }
const ComponentType* ComponentType::Find(const std::type_info& type) { return Lookup(Types().byType, type); }

void EventBase::Call(const std::vector<Binding>& bindings, const HandlerArgument& value) {
    for (const auto& binding : bindings) {
        if (!binding.target) continue;
        Fields fields;
        binding.target->Bind(fields);
        const bool hasOwn = !std::holds_alternative<std::monostate>(binding.argument);
        // The lookup is guarded too, so a missing handler is reported like one that throws, and
        // the next binding still runs.
        Guarded(binding.handler, [&] {
            const auto* handler = fields.FindHandler(binding.handler);
            if (!handler) throw UsageError("no such handler");
            handler->call(hasOwn ? binding.argument : value);
        });
    }
}

}  // namespace engine
