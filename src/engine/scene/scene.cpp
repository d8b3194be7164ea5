/*
 * Keeps the registered layouts, the queue of scene loads and the active index in one shared state,
 * and switches scenes through World. Load only queues a request; AdvanceLoads later handles the
 * front one, at most one per call, so a load that waits for activation also holds back those
 * behind it. Lookups by path walk the active nodes under World's roots.
 */
#include "engine/scene/scene.h"

#include <deque>

#include "engine/core/format.h"
#include "engine/core/reset.h"
#include "engine/scene/layout.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

struct SceneState {
    std::map<int, std::string> layouts;
    std::deque<Ref<SceneLoad>> loads;
    Event<int, int> changed;
    int active = -1;
} state;

const OnReset reset{[] { state = {}; }};

Ref<Template> LayoutOf(int index) {
    // Exists is asked first, so the subscript never adds an empty entry for an unknown index.
    auto layout = Scene::Exists(index) ? BuiltIn().Load<Template>(state.layouts[index]) : nullptr;
    if (!layout) throw LoadError(Format("scene {0} cannot be loaded", index));
    return layout;
}

// Depth first; an inactive node hides its whole subtree. With anyDepth, a failed partial match
// starts afresh lower down: in A/A/B, the path "A/B" matches the outer A, fails on the inner A as
// "B", then succeeds there with the full path.
Handle<Node> FindActive(Node& node, std::string_view path, bool anyDepth) {
    if (!node.IsActiveSelf()) return nullptr;
    const std::size_t slash = path.find('/');
    const bool matches = node.Name() == path.substr(0, slash);
    if (matches && slash == std::string_view::npos) return node;
    for (int i = 0; i < node.ChildCount(); ++i) {
        auto found = matches ? FindActive(node.Child(i), path.substr(slash + 1), false) : nullptr;
        if (!found && anyDepth) found = FindActive(node.Child(i), path, true);
        if (found) return found;
    }
    return nullptr;
}

}  // namespace

void Scene::Register(int index, std::string layout) { state.layouts[index] = std::move(layout); }

bool Scene::Exists(int index) {
    const auto layout = state.layouts.find(index);
    return layout != state.layouts.end() && BuiltIn().Has("layouts/" + layout->second + ".xml");
}

Ref<SceneLoad> Scene::Load(int index, bool allowActivation) {
    auto load = MakeRef<SceneLoad>();
    load->index_ = index;
    load->allowActivation = allowActivation;
    return state.loads.emplace_back(load);
}

void Scene::AdvanceLoads() {
    if (state.loads.empty()) return;
    const Ref<SceneLoad> load = state.loads.front();
    load->progress_ = 0.9f;
    if (!load->allowActivation) return;

    state.loads.pop_front();
    // Set before the work, so the load counts as done even if it fails.
    load->progress_ = 1;
    Guarded("a scene load", [&] {
        // Looked up before anything is destroyed: a missing layout throws while the old scene is
        // still whole.
        const auto layout = LayoutOf(load->index_);
        World::Get().DestroyScene();
        // The index changes before the layout is built, so creation hooks already see the new one.
        const int previous = std::exchange(state.active, load->index_);
        layout->Instantiate();
        state.changed(previous, load->index_);
    });
}

int Scene::ActiveIndex() { return state.active; }
Event<int, int>& Scene::Changed() { return state.changed; }

std::vector<Handle<Node>> Scene::Roots() {
    std::vector<Handle<Node>> roots;
    for (const auto& root : World::Get().Roots()) roots.emplace_back(root.get());
    return roots;
}

Handle<Node> Scene::Find(std::string_view path) {
    const bool fromRoot = path.starts_with('/');
    for (const auto& root : World::Get().Roots())
        if (auto found = FindActive(*root, path.substr(fromRoot), !fromRoot)) return found;
    return nullptr;
}

}  // namespace engine
