#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/handle.h"
#include "engine/core/math.h"

namespace engine {

class Component;
class RectTransform;

/// The argument of a handler that a layout or a message calls by name.
using HandlerArgument = std::variant<std::monostate, bool, int, float, std::string, Handle<Component>>;

/// Which values stay when a node gets a new parent.
enum class Keep { Local, World };
/// Whether a search also looks at inactive nodes.
enum class Inactive { Skip, Include };

/// An object of the scene: a named transform with ordered children and components, both of which it owns.
class Node final : public Tracked {
public:
    /// A child of a node with a rectangle gets one too, and it takes its parent's layer.
    static Handle<Node> Create(std::string name = "Node", Handle<Node> parent = nullptr);
    Node(const Node&) = delete;
    ~Node() override;

    /// A deep copy of the node, its components' bound fields and its layout handlers, with references inside the
    /// copied tree pointing into the copy. Keeps local values.
    Handle<Node> Clone(Handle<Node> parent = nullptr) const;
    /// At the end of this frame.
    void Destroy();
    /// Handles are empty when this returns; code that is running inside the node may still finish.
    void DestroyNow();
    /// Deferred, like `Destroy`; the children are switched off at once.
    void DestroyChildren();
    /// Keeps the tree that this node is in through scene changes.
    void KeepAcrossScenes();

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    /// "Root/Child/Name".
    std::string Path() const;
    /// 0 to 31.
    int Layer() const { return layer_; }
    void SetLayer(int layer);
    void SetLayerRecursively(int layer);

    bool IsActiveSelf() const { return activeSelf_; }
    bool IsActiveInHierarchy() const { return activeInHierarchy_; }
    void SetActive(bool active);

    Handle<Node> Parent() const { return parent_; }
    Handle<Node> Root();
    /// An empty parent makes it a root of the current scene.
    void SetParent(Handle<Node> parent, Keep keep = Keep::Local);
    int ChildCount() const { return static_cast<int>(children_.size()); }
    Node& Child(int index) const { return *children_.at(static_cast<std::size_t>(index)); }
    /// A snapshot, safe to walk while the tree changes.
    std::vector<Handle<Node>> Children() const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }
    /// True also for the node itself.
    bool IsInside(const Node& ancestor) const;

    /// A child by name, or a descendant by "A/B"; active or not.
    Handle<Node> Find(std::string_view path) const;
    /// The first node of that name in this tree, depth first, starting with this one.
    Handle<Node> FindDeep(std::string_view name);

    /// Runs the new component's `OnCreate` before it returns.
    template <class T>
    Handle<T> Add() {
        return static_cast<T&>(Attach(std::make_unique<T>()));
    }
    template <class T>
    Handle<T> GetOrAdd() {
        auto existing = Get<T>();
        return existing ? existing : Add<T>();
    }
    /// The first component that is a `T`, or empty.
    template <class T>
    Handle<T> Get() const {
        return dynamic_cast<T*>(FirstComponent(Is<T>));
    }
    template <class T>
    std::vector<Handle<T>> GetAll() const {
        return Cast<T>(Collect(Is<T>, Reach::Self, Inactive::Include, false));
    }
    /// These searches start with the node itself, which counts even when inactive.
    template <class T>
    Handle<T> GetInChildren(Inactive inactive = Inactive::Skip) const {
        return First<T>(Collect(Is<T>, Reach::Children, inactive, true));
    }
    template <class T>
    std::vector<Handle<T>> GetAllInChildren(Inactive inactive = Inactive::Skip) const {
        return Cast<T>(Collect(Is<T>, Reach::Children, inactive, false));
    }
    template <class T>
    Handle<T> GetInParents(Inactive inactive = Inactive::Include) const {
        return First<T>(Collect(Is<T>, Reach::Parents, inactive, true));
    }
    int ComponentCount() const { return static_cast<int>(components_.size()); }
    Component& ComponentAt(int index) const { return *components_.at(static_cast<std::size_t>(index)); }

    /// Calls the handler of that name on each of this node's components; returns whether any had it.
    bool SendMessage(std::string_view handler, const HandlerArgument& argument = {});

    bool HasRect() const { return rect_ != nullptr; }
    /// The node's UI rectangle, added if it has none.
    RectTransform& GetRect();

    Vec3 LocalPosition() const { return position_; }
    Quat LocalRotation() const { return rotation_; }
    Vec3 LocalEuler() const { return ToEuler(rotation_); }
    Vec3 LocalScale() const { return scale_; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalEuler(Vec3 degrees) { SetLocalRotation(engine::Euler(degrees)); }
    void SetLocalScale(Vec3 scale);
    void SetLocalPose(Vec3 position, Quat rotation, Vec3 scale);

    Vec3 Position() const { return LocalToWorld()[3]; }
    Quat Rotation() const;
    Vec3 EulerAngles() const { return ToEuler(Rotation()); }
    /// The product of the scales up the tree.
    Vec3 WorldScale() const;
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetEulerAngles(Vec3 degrees) { SetRotation(engine::Euler(degrees)); }
    Vec3 Right() const { return Rotation() * kRight; }
    Vec3 Up() const { return Rotation() * kUp; }
    Vec3 Forward() const { return Rotation() * kForward; }
    void LookAt(Vec3 target, Vec3 up = kUp);
    void RotateAround(Vec3 point, Vec3 axis, float degrees);

    const Mat4& LocalToWorld() const {
        if (worldStale_) RefreshWorld();
        return world_;
    }
    Vec3 TransformPoint(Vec3 local) const { return LocalToWorld() * Vec4(local, 1); }
    /// An axis scaled to nothing gives 0.
    Vec3 InverseTransformPoint(Vec3 world) const;
    Vec3 TransformDirection(Vec3 local) const { return Rotation() * local; }
    Vec3 InverseTransformDirection(Vec3 world) const { return glm::conjugate(Rotation()) * world; }

private:
    friend class Component;
    friend class RectTransform;
    friend class World;
    enum class Reach { Self, Children, Parents };
    using Test = bool (*)(const Component*);

    explicit Node(std::string name);
    Component& Attach(std::unique_ptr<Component> component);
    Component* FirstComponent(Test test) const;
    std::vector<Component*> Collect(Test test, Reach reach, Inactive inactive, bool firstOnly) const;
    void CollectInto(std::vector<Component*>& found, Test test, Reach reach, Inactive inactive, bool firstOnly) const;
    void MarkWorldStale();
    void RefreshWorld() const;

    template <class T>
    static bool Is(const Component* component) {
        return dynamic_cast<const T*>(component) != nullptr;
    }
    template <class T>
    static Handle<T> First(const std::vector<Component*>& found) {
        return found.empty() ? nullptr : dynamic_cast<T*>(found.front());
    }
    template <class T>
    static std::vector<Handle<T>> Cast(const std::vector<Component*>& found) {
        std::vector<Handle<T>> handles;
        for (auto* component : found) handles.emplace_back(dynamic_cast<T*>(component));
        return handles;
    }

    std::string name_;
    Node* parent_ = nullptr;
    std::vector<std::unique_ptr<Node>> children_;
    std::vector<std::unique_ptr<Component>> components_;
    RectTransform* rect_ = nullptr;
    Vec3 position_{0};
    Quat rotation_{1, 0, 0, 0};
    Vec3 scale_{1};
    mutable Mat4 world_{1};
    mutable Quat worldRotation_{1, 0, 0, 0};
    mutable bool worldStale_ = true;
    int layer_ = 0;
    bool activeSelf_ = true;
    bool activeInHierarchy_ = true;
    bool persistent_ = false;
    bool destroyPending_ = false;
    bool destroying_ = false;
};

}  // namespace engine
