/*
 * Carries out the life cycle of nodes and components: attaching, cloning, activation, start and
 * update hooks, and destruction. Creation runs OnCreate for a whole batch before RefreshRunning
 * enables any of it; first-time components then pass through starting_ into updating_. Destruction
 * has separate steps: TearDown runs the hooks, EndLives or EndLife empties the handles, and the
 * objects wait in destroyed_ until FreeDestroyed. That delay keeps raw component pointers usable
 * while hooks change the tree, so FreeDestroyed must not run inside a pass over components.
 */
#include "engine/scene/world.h"

#include "engine/core/format.h"
#include "engine/scene/fields.h"
#include "engine/scene/rect_transform.h"

namespace engine {
namespace {

// Hands ownership to the caller and keeps the order of the rest. The item must be in the list, for
// the search result is used unchecked.
template <class T>
std::unique_ptr<T> TakeOut(std::vector<std::unique_ptr<T>>& list, const T& item) {
    const auto place = std::ranges::find(list, &item, &std::unique_ptr<T>::get);
    auto taken = std::move(*place);
    list.erase(place);
    return taken;
}

using Copies = std::unordered_map<const Tracked*, Tracked*>;

// Null means that the object is not part of the copied tree, and callers then leave the reference
// as it is.
Tracked* CopyOf(const Tracked* original, const Copies& copies) {
    const auto found = copies.find(original);
    return found == copies.end() ? nullptr : found->second;
}

void Redirect(Handle<Component>& handle, const Copies& copies) {
    if (auto* copy = CopyOf(handle.Get(), copies)) handle = static_cast<Component*>(copy);
}

void CopyFields(const Fields& to, const Fields& from, const Copies& copies);

// Copies one bound value by its kind. Plain copying comes first, so a reference that has no
// counterpart in the copy keeps what type.copy gave it; lists and records recurse down to their
// elements and fields.
void CopyField(const FieldType& type, void* to, void* from, const Copies& copies) {
    using Kind = FieldType::Kind;
    if (type.copy) type.copy(to, from);
    if (type.kind == Kind::Reference) {
        if (auto* copy = CopyOf(type.target(from), copies)) type.point(to, *copy);
    } else if (type.kind == Kind::List) {
        type.resize(to, type.size(from));
        for (std::size_t i = 0; i < type.size(from); ++i)
            CopyField(*type.element, type.at(to, i), type.at(from, i), copies);
    } else if (type.kind == Kind::Record) {
        Fields target, source;
        type.bind(to, target);
        type.bind(from, source);
        CopyFields(target, source, copies);
    } else if (type.kind == Kind::Event) {
        auto& bindings = static_cast<EventBase*>(to)->bindings;
        bindings = static_cast<EventBase*>(from)->bindings;
        // The copied bindings still name the original's components, so both the target and a
        // component passed as argument are redirected.
        for (auto& binding : bindings) {
            Redirect(binding.target, copies);
            if (auto* argument = std::get_if<Handle<Component>>(&binding.argument)) Redirect(*argument, copies);
        }
    }
}

// Fields are paired by position, so Bind must list the same fields in the same order for both
// objects; a shorter target makes at() throw.
void CopyFields(const Fields& to, const Fields& from, const Copies& copies) {
    for (std::size_t i = 0; i < from.fields.size(); ++i)
        CopyField(*from.fields[i].type, to.fields.at(i).address, from.fields[i].address, copies);
}

}  // namespace

World& World::Get() {
    static auto* const world = new World;
    return *world;
}

// Ends a construction, during which Attach holds back creation hooks. A nested one only restores
// the flag and leaves the hooks to the construction around it.
void World::Construction::Finish(const std::vector<Handle<Node>>& trees) {
    Get().constructing_ = wasConstructing_;
    if (wasConstructing_) return;
    std::vector<Component*> components;
    for (const auto& tree : trees) CollectChildrenFirst(*tree, components);
    Get().Create(components);
}

// A node's own components follow those of all its descendants, so a parent's OnCreate finds its
// children already created.
void World::CollectChildrenFirst(Node& node, std::vector<Component*>& components) {
    for (const auto& child : node.children_) CollectChildrenFirst(*child, components);
    for (const auto& component : node.components_) components.push_back(component.get());
}

// Two passes, so that no OnEnable runs before every OnCreate of the batch. The created_ flag is
// set before the call, which keeps a hook that leads back here from creating a component twice.
void World::Create(const std::vector<Component*>& components) {
    for (auto* component : components)
        if (!component->destroying_ && !std::exchange(component->created_, true))
            Call(*component, &Component::OnCreate);
    for (auto* component : components) RefreshRunning(*component);
}

// An exception from a hook is reported and goes no further, so the remaining components still get
// their calls.
void World::Call(Component& component, Hook hook) {
    try {
        (component.*hook)();
    } catch (...) {
        const auto* type = ComponentType::Find(typeid(component));
        ReportCurrentException(Format("{0} on {1}", type ? type->name : "a component", component.GetNode().Path()));
    }
}

std::vector<std::unique_ptr<Node>>& World::SiblingsOf(const Node& node) {
    return node.parent_ ? node.parent_->children_ : roots_;
}

// The parent is set first because SiblingsOf chooses the list by it. The active state is left to
// the caller.
Node& World::Adopt(std::unique_ptr<Node> node, Node* parent) {
    node->parent_ = parent;
    node->MarkWorldStale();
    auto& siblings = SiblingsOf(*node);
    return *siblings.emplace_back(std::move(node));
}

std::unique_ptr<Node> World::Release(Node& node) {
    auto released = TakeOut(SiblingsOf(node), node);
    node.parent_ = nullptr;
    return released;
}

// Returns the component that the node ends up with: a second rectangle is dropped in favour of the
// existing one. On a node whose life has ended, the new component is marked as destroyed at once
// and gets no creation hook.
Component& World::Attach(Node& node, std::unique_ptr<Component> added) {
    auto* rect = dynamic_cast<RectTransform*>(added.get());
    if (rect && node.rect_) return *node.rect_;

    Component& component = *node.components_.emplace_back(std::move(added));
    component.node_ = &node;
    if (rect) {
        // A rectangle has no hooks, so it stays out of the frame's lists.
        component.created_ = component.started_ = component.listed_ = true;
        node.rect_ = rect;
        // Takes the anchored position from where the node is now, so that the following Place does
        // not move it.
        rect->FollowNode();
        rect->Place();
    } else if (!node.IsAlive()) {
        component.destroying_ = true;
        component.EndLife();
    } else if (!constructing_) {
        Create({&component});
    }
    return component;
}

Node& World::CopyTree(const Node& original, Node* parent, Copies& copies) {
    // Counted first, because the copy may be made inside the original.
    const auto children = original.Children();
    Node& node = Adopt(std::unique_ptr<Node>(new Node(original.name_)), parent);
    copies[&original] = &node;
    node.layer_ = original.layer_;
    node.activeSelf_ = original.activeSelf_;
    // Worked out directly, since the new node has no components yet that would need to hear of a
    // change.
    node.activeInHierarchy_ = node.activeSelf_ && (!parent || parent->activeInHierarchy_);
    node.SetLocalPose(original.position_, original.rotation_, original.scale_);

    for (const auto& owned : original.components_) {
        const Component& component = *owned;
        const auto* type = ComponentType::Find(typeid(component));
        if (!type) throw UsageError(Format("{0} has a component that cannot be cloned", original.Path()));
        Component& copy = Attach(node, type->make());
        copy.enabled_ = component.enabled_;
        copies[&component] = &copy;
    }
    // Children already due for destruction are left out, so their components have no entry in the
    // map.
    for (const auto& child : children)
        if (!child->destroyPending_) CopyTree(*child, &node, copies);
    return node;
}

// The order matters: the whole tree is copied before any field, so that references can point
// forward to later nodes, and the creation hooks run last, when fields, parent and rectangles are
// in place.
Handle<Node> World::Clone(const Node& original, Handle<Node> parent) {
    Construction construction;
    Copies copies;
    const auto components = original.GetAllInChildren<Component>(Inactive::Include);
    try {
        // The copy is made apart and then moved, so that cloning a node into itself comes to an end.
        Node& copy = CopyTree(original, nullptr, copies);
        for (const auto& source : components) {
            auto* target = static_cast<Component*>(CopyOf(source.Get(), copies));
            if (!target) continue;
            Fields to, from;
            target->Bind(to);
            source->Bind(from);
            CopyFields(to, from, copies);
            target->OnCloned(*source);
        }
        copy.SetParent(parent);
        // Binding writes the rectangle's fields without its setters, so size and position must be
        // worked out here.
        for (const auto& rect : copy.GetAllInChildren<RectTransform>(Inactive::Include)) rect->Place();
        const Handle<Node> result = copy;
        construction.Finish({result});
        return result;
    } catch (...) {
        // If the copy failed before its root was recorded, this handle is empty and Destroy skips
        // it.
        Destroy({static_cast<Node*>(CopyOf(&original, copies))});
        throw;
    }
}

// Stops at a node whose effective state stays the same, as nothing below it can change either:
// switching a node on under an inactive parent affects no component. Hooks wait until the walk is
// over, because they may alter the child lists.
void World::SpreadActive(Node& node, std::vector<Component*>& affected) {
    const bool active = node.activeSelf_ && (!node.parent_ || node.parent_->activeInHierarchy_);
    if (std::exchange(node.activeInHierarchy_, active) == active) return;
    for (const auto& child : node.children_) SpreadActive(*child, affected);
    for (const auto& component : node.components_) {
        if (!active && component->hasRoutines_) RoutineRunner::SuspendGroup(component.get());
        affected.push_back(component.get());
    }
}

void World::RefreshActive(Node& node) {
    std::vector<Component*> affected;
    SpreadActive(node, affected);
    for (auto* component : affected) RefreshRunning(*component);
}

// Compares the wanted state with running_ and calls a hook only on a change. The flag is updated
// before the hook, so a component that switches itself off inside OnEnable gets its OnDisable. One
// switched off and on again before the next cleanup is still listed and is not added twice.
void World::RefreshRunning(Component& component) {
    const bool running = component.created_ && !component.destroying_ && component.IsActiveAndEnabled();
    if (std::exchange(component.running_, running) == running) return;
    if (!running)
        updatingHasIdle_ = true;
    else if (!component.started_)
        starting_.emplace_back(component);
    else if (!std::exchange(component.listed_, true))
        updating_.push_back(&component);
    Call(component, running ? &Component::OnEnable : &Component::OnDisable);
}

void World::RunStarts() {
    // Goes by index and rereads the size, since OnStart may enable further components, which then
    // start in this same pass.
    for (std::size_t i = 0; i < starting_.size(); ++i) {
        Component* component = starting_[i].Get();
        // A component switched on, off and on again before this pass is queued twice; started_
        // makes the second entry harmless.
        if (!component || !component->running_ || component->started_) continue;
        component->started_ = component->listed_ = true;
        updating_.push_back(component);
        Call(*component, &Component::OnStart);
    }
    starting_.clear();
}

void World::RunEach(Hook hook) {
    // The count is fixed beforehand, so components that join during the pass wait for the next
    // one. Those stopped by an earlier hook stay in the list but are skipped.
    for (std::size_t i = 0, count = updating_.size(); i < count; ++i)
        if (updating_[i]->running_) Call(*updating_[i], hook);
}

void World::RunQuits() {
    std::vector<Component*> components;
    for (const auto& root : roots_) CollectChildrenFirst(*root, components);
    for (auto* component : components)
        if (!component->destroying_) Call(*component, &Component::OnQuit);
}

// Setting destroying_ first makes RefreshRunning see the component as stopped, so OnDisable
// precedes OnDestroy. A component that was never created gets no OnDestroy.
void World::TearDown(Component& component) {
    if (std::exchange(component.destroying_, true)) return;
    RefreshRunning(component);
    if (component.created_) Call(component, &Component::OnDestroy);
}

void World::TearDown(Node& node) {
    if (std::exchange(node.destroying_, true)) return;
    node.destroyPending_ = true;
    // Each hook may add or remove components and children, so these go on until none is left over.
    const auto firstLeft = [](auto& list) {
        const auto left = std::ranges::find_if(list, [](const auto& item) { return !item->destroying_; });
        return left == list.end() ? nullptr : left->get();
    };
    while (auto* component = firstLeft(node.components_)) TearDown(*component);
    // Walks a snapshot of handles, because a hook may destroy a child or move it to another
    // parent; such children are passed over.
    while (firstLeft(node.children_))
        for (const auto& child : node.Children())
            if (child && child->parent_ == &node) TearDown(*child);
}

// Runs no hooks. It also marks components and children that have not been through TearDown, so
// nothing in the tree can start running afterwards.
void World::EndLives(Node& node) {
    node.EndLife();
    node.destroying_ = true;
    node.activeInHierarchy_ = false;
    for (const auto& component : node.components_) {
        component->EndLife();
        component->destroying_ = true;
        component->running_ = false;
    }
    for (const auto& child : node.children_) EndLives(*child);
}

// Tears down all the trees before ending any, so the hooks of one can still reach the others. If
// the list holds a node and then its child, the child is already marked by then and simply goes
// with its parent.
void World::Destroy(const std::vector<Handle<Node>>& trees) {
    std::vector<Handle<Node>> ours;
    for (const auto& tree : trees) {
        if (!tree || tree->destroying_) continue;
        ours.push_back(tree);
        TearDown(*tree);
    }
    for (const auto& tree : ours) {
        Node* node = tree.Get();
        // A hook may have destroyed this tree completely in the meantime.
        if (!node) continue;
        EndLives(*node);
        destroyed_.push_back(Release(*node));
    }
}

void World::Destroy(Component& component) {
    if (component.destroying_) return;
    TearDown(component);
    component.EndLife();
    Node& node = *component.node_;
    if (node.rect_ == &component) node.rect_ = nullptr;
    destroyed_.push_back(TakeOut(node.components_, component));
}

void World::DestroyScene() {
    // Gathered first, since destroying a root removes it from roots_.
    std::vector<Handle<Node>> doomed;
    for (const auto& root : roots_)
        if (!root->persistent_) doomed.emplace_back(root.get());
    Destroy(doomed);
}

void World::DestroyEverything() {
    // The scene goes first, for its destroy hooks rely on the managers that outlive it, and may even revive them.
    constexpr int kMostRounds = 16;
    // Hooks can create new roots, which call for another round; the limit keeps hooks that do so
    // endlessly from blocking the shutdown.
    for (int round = 0; round < kMostRounds && !roots_.empty(); ++round) {
        DestroyScene();
        FreeDestroyed();
        std::vector<Handle<Node>> rest;
        for (const auto& root : roots_) rest.emplace_back(root.get());
        Destroy(rest);
        FreeDestroyed();
    }
    starting_.clear();
    doomedNodes_.clear();
    doomedComponents_.clear();
    FreeDestroyed();
}

void World::RunDeferredDestruction() {
    // Hooks may request more destruction, so each list is swapped for an empty one before use and
    // the loop runs until both stay empty.
    while (!doomedNodes_.empty() || !doomedComponents_.empty()) {
        for (const auto& component : std::exchange(doomedComponents_, {}))
            if (component) Destroy(*component);
        Destroy(std::exchange(doomedNodes_, {}));
    }
}

void World::FreeDestroyed() {
    do {
        // A routine's locals may still look at its owner, so routines go before the objects.
        RoutineRunner::Sweep();
        // updating_ holds raw pointers, so stopped components must leave it before their memory is
        // freed. The predicate also stores the result in listed_, which lets RefreshRunning add a
        // component again later.
        if (std::exchange(updatingHasIdle_, false) || !destroyed_.empty())
            std::erase_if(updating_, [](Component* component) { return !(component->listed_ = component->running_); });
        // Moved out before clearing, so that a destructor which destroys more objects adds to a
        // fresh list, and the loop takes another turn.
        std::exchange(destroyed_, {}).clear();
    } while (!destroyed_.empty());
}

}  // namespace engine
