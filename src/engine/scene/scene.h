#pragma once

#include "engine/core/ref.h"
#include "engine/scene/event.h"

namespace engine {

/// A scene that is on its way. The change happens at the end of a frame, never inside the call that allows it.
class SceneLoad {
public:
    /// While false, the load waits at progress 0.9.
    bool allowActivation = true;
    float Progress() const { return progress_; }
    /// Also true when the load failed; the failure has then been reported.
    bool IsDone() const { return progress_ >= 1; }

private:
    friend class Scene;
    int index_ = -1;
    float progress_ = 0;
};

/// The one current scene, which owns every node.
class Scene {
public:
    /// Names the layout of a scene index, until the next reset.
    static void Register(int index, std::string layout);
    /// Whether the index is registered and its layout is there.
    static bool Exists(int index);

    /// Destroys all nodes that are not kept across scenes, then builds the scene's layout.
    static Ref<SceneLoad> Load(int index, bool allowActivation = true);
    /// -1 before the first load.
    static int ActiveIndex();
    /// Raised with the old and the new index, after the new scene's creation hooks.
    static Event<int, int>& Changed();

    static std::vector<Handle<Node>> Roots();
    /// An active node by name, or by a path "A/B" that may start at any depth; a leading '/' starts at a root.
    static Handle<Node> Find(std::string_view path);

    template <class T>
    static std::vector<Handle<T>> FindComponents(Inactive inactive = Inactive::Skip) {
        std::vector<Handle<T>> found;
        for (const auto& root : Roots())
            if (root->IsActiveSelf() || inactive == Inactive::Include)
                for (auto& component : root->GetAllInChildren<T>(inactive)) found.push_back(component);
        return found;
    }
    template <class T>
    static Handle<T> FindComponent(Inactive inactive = Inactive::Skip) {
        const auto found = FindComponents<T>(inactive);
        return found.empty() ? nullptr : found.front();
    }

    /// For the frame loop.
    static void AdvanceLoads();
};

}  // namespace engine
