/*
 * Implements a node of the scene tree: its place among parents and siblings, its active state,
 * layer and components, and its pose. A node owns its children, and creating, moving and
 * destroying go through World. The local pose is what is stored; the world matrix and rotation are
 * caches that the setters mark stale down the tree and that are worked out again when needed. A
 * RectTransform on the node is told when the position or the parent changes.
 */
#include "engine/scene/node.h"

#include "engine/core/format.h"
#include "engine/scene/fields.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

// An axis scaled to zero has no inverse; 0 keeps infinities out of the pose. (6, 4, 5) by (2, 0,
// 5) gives (3, 0, 1).
Vec3 DivideOrZero(Vec3 value, Vec3 by) {
    for (int axis = 0; axis < 3; ++axis) value[axis] = by[axis] == 0 ? 0 : value[axis] / by[axis];
    return value;
}

}  // namespace

Node::Node(std::string name) : name_(std::move(name)) {}
Node::~Node() = default;

// Layer and active state are taken from the parent at this moment. Below a parent with a rect the
// node gets one too, at anchored position zero.
Handle<Node> Node::Create(std::string name, Handle<Node> parent) {
    Node& node = World::Get().Adopt(std::unique_ptr<Node>(new Node(std::move(name))), parent.Get());
    if (parent) {
        node.layer_ = parent->layer_;
        node.activeInHierarchy_ = parent->activeInHierarchy_;
        if (parent->rect_) node.GetRect().SetAnchoredPosition({0, 0});
    }
    return node;
}

Handle<Node> Node::Clone(Handle<Node> parent) const { return World::Get().Clone(*this, std::move(parent)); }

void Node::Destroy() {
    if (!std::exchange(destroyPending_, true)) World::Get().DestroyLater(*this);
}

void Node::DestroyNow() { World::Get().Destroy({this}); }

// Works on a copy of handles and tests each again before use, since a child may be gone by then.
// Destroy just queues the child, so it is made inactive to take effect at once.
void Node::DestroyChildren() {
    for (const auto& child : Children()) {
        if (child) child->Destroy();
        if (child) child->SetActive(false);
    }
}

void Node::KeepAcrossScenes() { Root()->persistent_ = true; }

std::string Node::Path() const { return parent_ ? parent_->Path() + "/" + name_ : name_; }

void Node::SetLayer(int layer) {
    if (layer < 0 || layer > 31) throw UsageError(Format("there is no layer {0}", layer));
    layer_ = layer;
}

void Node::SetLayerRecursively(int layer) {
    SetLayer(layer);
    for (const auto& child : children_) child->SetLayerRecursively(layer);
}

// World is told when the flag really changes, and not for a node that is no longer alive.
void Node::SetActive(bool active) {
    if (std::exchange(activeSelf_, active) != active && IsAlive()) World::Get().RefreshActive(*this);
}

Handle<Node> Node::Root() { return parent_ ? parent_->Root() : this; }

void Node::SetParent(Handle<Node> parent, Keep keep) {
    if (parent.Get() == parent_ || destroying_) return;
    if (parent && parent->IsInside(*this)) throw UsageError(Format("{0} cannot be put inside itself", Path()));

    // The world pose depends on the parent, so it has to be read before the move.
    const Vec3 position = Position(), scale = WorldScale();
    const Quat rotation = Rotation();
    World& world = World::Get();
    world.Adopt(world.Release(*this), parent.Get());
    persistent_ = false;
    if (keep == Keep::World) {
        SetPosition(position);
        SetRotation(rotation);
        SetLocalScale(parent ? DivideOrZero(scale, parent->WorldScale()) : scale);
    }
    if (rect_) rect_->Place();
    world.RefreshActive(*this);
}

std::vector<Handle<Node>> Node::Children() const {
    std::vector<Handle<Node>> children;
    children.reserve(children_.size());
    for (const auto& child : children_) children.emplace_back(child.get());
    return children;
}

int Node::SiblingIndex() const {
    const auto& siblings = World::Get().SiblingsOf(*this);
    return static_cast<int>(std::ranges::find(siblings, this, &std::unique_ptr<Node>::get) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
    if (!IsAlive()) return;
    auto& siblings = World::Get().SiblingsOf(*this);
    const auto from = siblings.begin() + SiblingIndex();
    const auto to = siblings.begin() + Clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    // Moves one element and shifts those between. In a, b, c, d, moving index 0 to 2 gives b, c,
    // a, d, and moving index 3 to 1 gives a, d, b, c.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

bool Node::IsInside(const Node& ancestor) const {
    return this == &ancestor || (parent_ && parent_->IsInside(ancestor));
}

// Matches the path from the children down, not this node's own name. When several children share a
// name, a failed search below one goes on with the next.
Handle<Node> Node::Find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    for (const auto& child : children_) {
        if (child->name_ != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return child.get();
        if (auto found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Handle<Node> Node::FindDeep(std::string_view name) {
    if (name_ == name) return this;
    for (const auto& child : children_)
        if (auto found = child->FindDeep(name)) return found;
    return nullptr;
}

Component& Node::Attach(std::unique_ptr<Component> component) {
    return World::Get().Attach(*this, std::move(component));
}

Component* Node::FirstComponent(Test test) const {
    for (const auto& component : components_)
        if (test(component.get())) return component.get();
    return nullptr;
}

std::vector<Component*> Node::Collect(Test test, Reach reach, Inactive inactive, bool firstOnly) const {
    std::vector<Component*> found;
    CollectInto(found, test, reach, inactive, firstOnly);
    return found;
}

// Matches of a node come before those further on. With firstOnly the walk stops after the first
// node that has a match, though all matches on that node are returned. An inactive node ends the
// walk in its direction unless they are included; the starting node is not tested.
void Node::CollectInto(std::vector<Component*>& found, Test test, Reach reach, Inactive inactive,
                       bool firstOnly) const {
    for (const auto& component : components_)
        if (test(component.get())) found.push_back(component.get());

    const auto visit = [&](const Node& next) {
        if ((!firstOnly || found.empty()) && (next.activeSelf_ || inactive == Inactive::Include))
            next.CollectInto(found, test, reach, inactive, firstOnly);
    };
    if (reach == Reach::Parents && parent_) visit(*parent_);
    if (reach == Reach::Children)
        for (const auto& child : children_) visit(*child);
}

bool Node::SendMessage(std::string_view handler, const HandlerArgument& argument) {
    bool received = false;
    // A handler may destroy components that are still to come, hence the test of each one.
    for (const auto& component : GetAll<Component>()) {
        if (!component) continue;
        Fields fields;
        component->Bind(fields);
        if (const auto* found = fields.FindHandler(handler)) {
            received = true;
            Guarded(handler, [&] { found->call(argument); });
        }
    }
    return received;
}

RectTransform& Node::GetRect() {
    if (!rect_) Attach(std::make_unique<RectTransform>());
    return *rect_;
}

void Node::SetLocalPosition(Vec3 position) { SetLocalPose(position, rotation_, scale_); }
void Node::SetLocalRotation(Quat rotation) { SetLocalPose(position_, rotation, scale_); }
void Node::SetLocalScale(Vec3 scale) { SetLocalPose(position_, rotation_, scale); }

// The local setters all end here. The rect is told last, when the new pose is in place and the
// caches are stale.
void Node::SetLocalPose(Vec3 position, Quat rotation, Vec3 scale) {
    const bool moved = rect_ && position != position_;
    position_ = position;
    rotation_ = rotation;
    scale_ = scale;
    MarkWorldStale();
    if (moved) rect_->FollowNode();
}

Quat Node::Rotation() const {
    if (worldStale_) RefreshWorld();
    return worldRotation_;
}

Vec3 Node::WorldScale() const { return parent_ ? parent_->WorldScale() * scale_ : scale_; }

void Node::SetPosition(Vec3 position) {
    SetLocalPosition(parent_ ? parent_->InverseTransformPoint(position) : position);
}

// For unit quaternions the conjugate is the inverse, so the parent's rotation times the result
// gives the wanted one. Normalizing keeps rounding errors from building up.
void Node::SetRotation(Quat rotation) {
    SetLocalRotation(glm::normalize(parent_ ? glm::conjugate(parent_->Rotation()) * rotation : rotation));
}

void Node::LookAt(Vec3 target, Vec3 up) {
    if (const Vec3 direction = Normalize(target - Position()); direction != Vec3(0))
        SetRotation(LookRotation(direction, up));
}

void Node::RotateAround(Vec3 point, Vec3 axis, float degrees) {
    const Quat turn = AngleAxis(degrees, axis);
    SetPosition(point + turn * (Position() - point));
    SetRotation(turn * Rotation());
}

// Undoes the position, then the rotation, then the scale, after the parents have undone theirs. At
// position (10, 0, 0) with scale 2 and no rotation, (14, 0, 0) becomes (2, 0, 0).
Vec3 Node::InverseTransformPoint(Vec3 world) const {
    const Vec3 inParent = parent_ ? parent_->InverseTransformPoint(world) : world;
    return DivideOrZero(glm::conjugate(rotation_) * (inParent - position_), scale_);
}

// Everything below a stale node is stale already.
void Node::MarkWorldStale() {
    // Stopping early holds because a node's refresh goes through its parent's LocalToWorld first,
    // so a fresh node has no stale one above it.
    if (std::exchange(worldStale_, true)) return;
    for (const auto& child : children_) child->MarkWorldStale();
}

void Node::RefreshWorld() const {
    world_ = Compose(position_, rotation_, scale_);
    worldRotation_ = rotation_;
    if (parent_) {
        world_ = parent_->LocalToWorld() * world_;
        worldRotation_ = parent_->worldRotation_ * rotation_;
    }
    worldStale_ = false;
}

}  // namespace engine
