#pragma once

#include <unordered_map>

#include "engine/scene/component.h"

namespace engine {

/// The owner of all nodes and the caller of all component hooks. Internal to the engine.
///
/// Destroyed nodes and components lose their handles at once, but their memory only in `FreeDestroyed`, between
/// frames. That is what makes it safe for code to destroy the object it is running in.
class World {
public:
    /// While one exists, new components wait for its `Finish` to run their creation hooks.
    class Construction {
    public:
        Construction() : wasConstructing_(std::exchange(Get().constructing_, true)) {}
        Construction(const Construction&) = delete;
        ~Construction() { Get().constructing_ = wasConstructing_; }
        void Finish(const std::vector<Handle<Node>>& trees);

    private:
        bool wasConstructing_;
    };

    static World& Get();

    const std::vector<std::unique_ptr<Node>>& Roots() const { return roots_; }
    std::vector<std::unique_ptr<Node>>& SiblingsOf(const Node& node);
    Node& Adopt(std::unique_ptr<Node> node, Node* parent);
    std::unique_ptr<Node> Release(Node& node);
    Component& Attach(Node& node, std::unique_ptr<Component> component);
    Handle<Node> Clone(const Node& original, Handle<Node> parent);

    /// Brings `IsActiveInHierarchy` up to date below a node and runs the enable and disable hooks that follow.
    void RefreshActive(Node& node);
    void RefreshRunning(Component& component);

    void DestroyLater(Node& node) { doomedNodes_.emplace_back(node); }
    void DestroyLater(Component& component) { doomedComponents_.emplace_back(component); }
    void Destroy(const std::vector<Handle<Node>>& trees);
    void Destroy(Component& component);
    void DestroyScene();
    void DestroyEverything();

    void RunStarts();
    void RunFixedUpdates() { RunEach(&Component::OnFixedUpdate); }
    void RunUpdates() { RunEach(&Component::OnUpdate); }
    void RunLateUpdates() { RunEach(&Component::OnLateUpdate); }
    void RunQuits();
    void RunDeferredDestruction();
    void FreeDestroyed();

private:
    using Hook = void (Component::*)();
    using Copies = std::unordered_map<const Tracked*, Tracked*>;

    static void Call(Component& component, Hook hook);
    static void CollectChildrenFirst(Node& node, std::vector<Component*>& components);
    static void SpreadActive(Node& node, std::vector<Component*>& affected);
    static void EndLives(Node& node);
    void RunEach(Hook hook);
    void Create(const std::vector<Component*>& components);
    void TearDown(Node& node);
    void TearDown(Component& component);
    Node& CopyTree(const Node& original, Node* parent, Copies& copies);

    std::vector<std::unique_ptr<Node>> roots_;
    std::vector<Component*> updating_;
    std::vector<Handle<Component>> starting_, doomedComponents_;
    std::vector<Handle<Node>> doomedNodes_;
    std::vector<std::unique_ptr<Tracked>> destroyed_;
    bool constructing_ = false;
    bool updatingHasIdle_ = false;
};

}  // namespace engine
