#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace engine {

/// The components of one kind, in the order of their creation, for the system that serves them. It owns none of them
/// and forgets the destroyed ones by itself, so it needs no reset.
template <class T>
class Roster {
public:
    void Add(T& component) {
        if (members_.size() == members_.capacity()) Prune();
        members_.emplace_back(component);
    }

    /// Visits those that are active and enabled. The visitor may make and destroy components.
    template <class Visit>
    void ForEachRunning(Visit visit) {
        Prune();
        for (const auto& member : std::vector(members_))
            if (member && member->IsActiveAndEnabled()) visit(*member);
    }

private:
    void Prune() {
        std::erase_if(members_, [](const auto& member) { return !member; });
    }

    std::vector<Handle<T>> members_;
};

}  // namespace engine
