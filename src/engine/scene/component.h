#pragma once

#include "engine/core/routine.h"
#include "engine/scene/node.h"

namespace engine {

class Fields;

/// Behaviour attached to a node, which owns it. An exception that leaves a hook is logged and the frame goes on.
class Component : public Tracked {
public:
    Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    /// Not available in the constructor: set up in `OnCreate`.
    Node& GetNode() const { return *node_; }
    RectTransform& GetRect() const { return node_->GetRect(); }
    /// Switches the whole node.
    void SetActive(bool active) { node_->SetActive(active); }
    template <class T>
    Handle<T> GetComponent() const {
        return node_->Get<T>();
    }

    bool IsEnabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return enabled_ && node_->IsActiveInHierarchy(); }

    /// Removes this component alone, at the end of the frame or at once.
    void RemoveComponent();
    void RemoveComponentNow();

    /// Takes the first step inside the call. The routine stops when the component is destroyed or its node is
    /// switched off; in the second case its handle can resume it.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

    /// Declares the fields and handlers that layouts know by name; see `Fields`. An override calls its base first.
    virtual void Bind(Fields&) {}

protected:
    /// Once, inside instantiation or `Node::Add`, after the fields are bound, active or not. Children come first.
    virtual void OnCreate() {}
    /// On a clone, before `OnCreate`: the place to copy state that is not a bound field.
    virtual void OnCloned(const Component& /*original*/) {}
    virtual void OnEnable() {}
    /// Once, when first active and enabled, before the first update.
    virtual void OnStart() {}
    virtual void OnFixedUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    /// The node's children and other components are still there.
    virtual void OnDestroy() {}
    virtual void OnQuit() {}

private:
    friend class Node;
    friend class World;

    Node* node_ = nullptr;
    bool enabled_ = true;
    bool created_ = false;
    bool running_ = false;
    bool started_ = false;
    bool listed_ = false;
    bool destroying_ = false;
    bool hasRoutines_ = false;
};

/// Gives a component type its name in layouts; see `ENGINE_COMPONENT`.
struct ComponentType {
    using Factory = std::unique_ptr<Component> (*)();
    ComponentType(const char* name, const std::type_info& type, Factory factory);

    /// Null when unknown.
    static const ComponentType* Find(std::string_view name);
    static const ComponentType* Find(const std::type_info& type);

    const char* name;
    Factory make;
};

}  // namespace engine

#define ENGINE_JOIN_INNER(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN_INNER(a, b)

/// In the component's source file: lets layouts use it by this name, which must be unique, and `Clone` copy it.
#define ENGINE_COMPONENT_AS(Type, name)                                           \
    static const ::engine::ComponentType ENGINE_JOIN(componentType, __COUNTER__)( \
        name, typeid(Type), []() -> std::unique_ptr<::engine::Component> { return std::make_unique<Type>(); })
#define ENGINE_COMPONENT(Type) ENGINE_COMPONENT_AS(Type, #Type)
