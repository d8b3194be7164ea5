/*
 * Builds nodes and components from parsed layout elements and fills in their fields. Builder
 * creates the tree depth first, setting plain values and assets on the way and keeping one Target
 * for each component it describes. Once the tree stands, it goes over the targets again to resolve
 * references and event calls, since these may name nodes that come later in the layout. Template
 * keeps the parsed elements and their asset source, so one parse can serve many instances. A
 * failed build destroys its roots before the error goes on to the caller.
 */
#include "engine/scene/layout.h"

#include <deque>
#include <unordered_set>

#include "engine/core/format.h"
#include "engine/scene/fields.h"
#include "engine/scene/layout_element.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

using Kind = LayoutElement::Kind;
using FieldKind = FieldType::Kind;

// Furnish leaves these names and the node attributes below to the node itself. A component field
// with such a name can therefore not be set by an attribute on the node's element, only through a
// child element.
constexpr std::string_view kRectAttributes[] = {"anchor", "pivot", "pos", "size", "inset"};
constexpr std::string_view kNodeAttributes[] = {"name", "active", "layer", "position", "rotation", "scale"};

bool IsOneOf(std::string_view name, std::span<const std::string_view> names) {
    return std::ranges::find(names, name) != names.end();
}

// A missing or empty attribute gives nullopt, so callers keep what the node already has. Text that
// does not parse fails at the attribute's own place.
template <class T>
std::optional<T> Read(const LayoutElement& element, std::string_view name) {
    const auto* attribute = element.Find(name);
    if (!attribute || attribute->value.empty()) return std::nullopt;
    T value{};
    if (!ParseField(attribute->value, value))
        attribute->place.Fail(Format("\"{0}\" is no value for {1}", attribute->value, name));
    return value;
}

// The result holds the minimum corner in x and y and the maximum corner in z and w, with y
// pointing up. Text that is no preset is read as four numbers, and an empty value gives the
// centre. The element must have an anchor attribute.
Vec4 AnchorsOf(const LayoutElement& element) {
    static const std::map<std::string_view, Vec4> kPresets = {
        {"center", {.5, .5, .5, .5}}, {"top", {.5, 1, .5, 1}},       {"bottom", {.5, 0, .5, 0}},
        {"left", {0, .5, 0, .5}},     {"right", {1, .5, 1, .5}},     {"top-left", {0, 1, 0, 1}},
        {"top-right", {1, 1, 1, 1}},  {"bottom-left", {0, 0, 0, 0}}, {"bottom-right", {1, 0, 1, 0}},
        {"fill", {0, 0, 1, 1}},       {"fill-top", {0, 1, 1, 1}},    {"fill-bottom", {0, 0, 1, 0}},
        {"fill-left", {0, 0, 0, 1}},  {"fill-right", {1, 0, 1, 1}},  {"fill-x", {0, .5, 1, .5}},
        {"fill-y", {.5, 0, .5, 1}}};
    const auto preset = kPresets.find(element.Find("anchor")->value);
    return preset != kPresets.end() ? preset->second : Read<Vec4>(element, "anchor").value_or(Vec4(.5));
}

// Anchors come first because size and inset depend on which axes they stretch, and inset comes
// last because it replaces the offsets on those axes.
void ShapeRect(RectTransform& rect, const LayoutElement& element) {
    if (element.Find("anchor")) {
        const Vec4 anchors = AnchorsOf(element);
        const Vec2 min(anchors.x, anchors.y), max(anchors.z, anchors.w);
        rect.SetAnchors(min, max);
        // An axis whose two anchors agree takes its pivot from them, and a stretched axis takes
        // the middle. For "fill-top", with minimum (0, 1) and maximum (1, 1), the pivot is (0.5,
        // 1).
        rect.SetPivot(glm::mix(Vec2(.5), min, glm::equal(min, max)));
        // A size delta of zero makes a stretched axis fill its anchors exactly, while the other
        // axis keeps its size.
        rect.SetSizeDelta(glm::mix(Vec2(0), rect.SizeDelta(), glm::equal(min, max)));
    }
    if (const auto pivot = Read<Vec2>(element, "pivot")) rect.SetPivot(*pivot);
    const auto stretched = glm::notEqual(rect.AnchorMin(), rect.AnchorMax());
    if (const auto size = Read<Vec2>(element, "size"))
        rect.SetSizeDelta(element.Find("size")->fixedAxesOnly ? glm::mix(*size, Vec2(0), stretched) : *size);
    if (const auto position = Read<Vec2>(element, "pos")) rect.SetAnchoredPosition(*position);
    if (const auto inset = Read<Vec4>(element, "inset")) {
        // An inset is left, top, right, bottom. With 1, 2, 3, 4 on a fully stretched rect the
        // minimum offset is (1, 4) and the maximum offset is (-3, -2). Axes that are not stretched
        // keep their offsets.
        rect.SetOffsets(glm::mix(rect.OffsetMin(), Vec2(inset->x, inset->w), stretched),
                        glm::mix(rect.OffsetMax(), -Vec2(inset->z, inset->y), stretched));
    }
}

void ShapeNode(Node& node, const LayoutElement& element) {
    if (const auto* name = element.Find("name"); name && !name->value.empty()) node.SetName(name->value);
    if (const auto active = Read<bool>(element, "active")) node.SetActive(*active);
    if (const auto layer = Read<int>(element, "layer")) {
        if (*layer < 0 || *layer > 31) element.place.Fail("a layer is 0 to 31");
        node.SetLayerRecursively(*layer);
    }
    if (const auto position = Read<Vec3>(element, "position")) node.SetLocalPosition(*position);
    if (const auto rotation = Read<Vec3>(element, "rotation")) node.SetLocalEuler(*rotation);
    if (const auto scale = Read<Vec3>(element, "scale")) node.SetLocalScale(*scale);
    if (std::ranges::any_of(kRectAttributes, [&](auto name) { return element.Find(name); }))
        ShapeRect(node.GetRect(), element);
}

/// What a layout says about the fields of one component or record. Of two attributes of one name the later holds.
struct Given {
    // These point into the element tree, which must stay alive and unmoved until Build has
    // returned.
    std::vector<const LayoutAttribute*> attributes;
    std::vector<const LayoutElement*> elements;
    LayoutPlace place;

    const LayoutAttribute* Attribute(std::string_view name) const {
        const LayoutAttribute* found = nullptr;
        // A style never replaces what the element says itself, whatever the order. A direct 1
        // followed by a styled 2 gives 1, a styled 1 followed by a styled 2 gives 2.
        for (const auto* attribute : attributes)
            if (attribute->name == name && (!found || found->fromStyle || !attribute->fromStyle)) found = attribute;
        return found;
    }
};

/// Turns layout elements into nodes. Plain fields are set as it goes, references and events once all nodes exist.
class Builder {
public:
    Builder(AssetSource& source, Handle<Node> parent) : source_(source), parent_(std::move(parent)) {}

    void Build(const std::vector<LayoutElement>& elements) {
        for (const auto& element : elements) BuildNode(element, parent_.Get());
        // Paths are resolved from the node that carries the component. This pass adds no targets,
        // so the loop can run over the deque directly.
        for (const auto& target : targets_)
            BindFields(target.fields, target.given, target.component->GetNode(), Pass::Links);
    }

    std::vector<Handle<Node>> roots;

private:
    enum class Pass { Values, Links };

    struct Target {
        Component* component;
        Fields fields = {};
        Given given = {};
    };

    void BuildNode(const LayoutElement& element, Node* parent) {
        Node& node = *Node::Create(element.type.empty() ? "Node" : element.type, parent);
        // The root is recorded before it is furnished, so that BuildOrUndo can also destroy a tree
        // that fails halfway.
        if (parent == parent_.Get()) roots.emplace_back(node);
        const auto* name = element.Find("name");
        // The place of the name counts rather than that of the element, as the two may lie in
        // different files. Search compares these pointers, not the text of the file names.
        namedIn_[&node] = (name ? name->place : element.place).file.get();
        Furnish(node, element);
    }

    // Serves new nodes as well as existing ones that an At element reaches. All components and
    // their given values are collected before any field is set, and children are built last.
    void Furnish(Node& node, const LayoutElement& element) {
        ShapeNode(node, element);

        std::vector<Target*> targets;
        if (!element.type.empty()) targets.push_back(&AddComponent(node, element));
        // Added components must exist before the attributes are handed out, because an attribute
        // on the node may belong to any of them.
        for (const auto& child : element.children)
            if (child.kind == Kind::Add) targets.push_back(&Describe(AddComponent(node, child), child));

        // Each attribute goes to the first target that has the field, starting with the element's
        // own component. A style may carry attributes that fit nothing here, and those are dropped
        // silently, while one written directly fails.
        for (const auto& attribute : element.attributes) {
            if (IsOneOf(attribute.name, kNodeAttributes) || IsOneOf(attribute.name, kRectAttributes)) continue;
            if (element.kind == Kind::At && attribute.name == "node") continue;
            if (attribute.name == "enabled" && !targets.empty())
                targets.front()->component->SetEnabled(Read<bool>(element, "enabled").value_or(true));
            else if (auto* target = TargetWithField(node, targets, attribute.name))
                target->given.attributes.push_back(&attribute);
            else if (!attribute.fromStyle)
                attribute.place.Fail(Format("{0} has no field {1}", node.Name(), attribute.name));
        }
        for (const auto& child : element.children) {
            if (child.kind == Kind::Set) {
                targets.push_back(&Describe(ExistingComponent(node, child), child));
            } else if (child.kind == Kind::Field) {
                auto* target = TargetWithField(node, targets, child.type);
                if (!target) child.place.Fail(Format("{0} has no field {1}", node.Name(), child.type));
                target->given.elements.push_back(&child);
            }
        }

        // Every target has its values before the first expander runs, so Expand can read them.
        for (auto* target : targets) BindFields(target->fields, target->given, node, Pass::Values);
        for (auto* target : targets) ExpandOnce(*target);

        // Children follow the expansion, so an At element can reach nodes the expander made. It
        // can also reach siblings written before it, but not those after it.
        for (const auto& child : element.children) {
            if (child.kind == Kind::Node) BuildNode(child, &node);
            if (child.kind == Kind::At) Furnish(NodeAt(node, child), child);
        }
    }

    void ExpandOnce(Target& target) {
        auto* expander = dynamic_cast<NodeExpander*>(target.component);
        // An At or Set element can bring the same component here again, and a second expansion
        // would make its nodes twice.
        if (!expander || !expanded_.insert(expander).second) return;
        try {
            expander->Expand();
        } catch (const LoadError& failure) {
            target.given.place.Fail(failure.what());
        }
    }

    Target& TargetOf(Component& component, const LayoutPlace& place) {
        auto& target = targetOf_[&component];
        if (!target) {
            // A deque does not move its elements when it grows at the end, so the pointers in
            // targetOf_ and in Furnish stay valid. Bind runs once for each component, and the
            // place of the first mention is kept for messages.
            target = &targets_.emplace_back(&component);
            component.Bind(target->fields);
            target->given.place = place;
        }
        return *target;
    }

    Target& AddComponent(Node& node, const LayoutElement& element) {
        const auto* type = ComponentType::Find(element.type);
        if (!type) element.place.Fail(Format("unknown component or widget {0}", element.type));
        return TargetOf(World::Get().Attach(node, type->make()), element.place);
    }

    /// A component that an expander made keeps what it was given there, so none of its fields is required here.
    Target& Reopen(Component& component, const LayoutPlace& place) {
        // This must be asked before TargetOf, which enters the component in the map.
        const bool known = targetOf_.contains(&component);
        Target& target = TargetOf(component, place);
        if (!known)
            for (auto& field : target.fields.fields) field.required = false;
        return target;
    }

    Target& ExistingComponent(Node& node, const LayoutElement& element) {
        for (int i = 0; i < node.ComponentCount(); ++i) {
            Component& component = node.ComponentAt(i);
            // The type looked up is the exact dynamic one, so a component is not found under the
            // name of its base. Of several components of one type the first is taken.
            const auto* type = ComponentType::Find(typeid(component));
            if (type && type->name == element.type) return Reopen(component, element.place);
        }
        element.place.Fail(Format("{0} has no component {1}", node.Name(), element.type));
    }

    Target* TargetWithField(Node& node, std::vector<Target*>& targets, std::string_view name) {
        for (auto* target : targets)
            if (target->fields.FindField(name)) return target;
        // Components described earlier are found too, which lets an At element set fields on a
        // node built before it. The target joins the list so that Furnish binds its values again
        // with the new ones.
        for (int i = 0; i < node.ComponentCount(); ++i)
            if (const auto known = targetOf_.find(&node.ComponentAt(i));
                known != targetOf_.end() && known->second->fields.FindField(name))
                return targets.emplace_back(known->second);
        return nullptr;
    }

    static void Gather(Given& given, const Fields& fields, const LayoutElement& element) {
        const auto check = [&](const std::string& name, const LayoutPlace& place) {
            if (!fields.FindField(name)) place.Fail(Format("{0} has no field {1}", element.type, name));
        };
        for (const auto& attribute : element.attributes) {
            // On a component this switches the component and is handled by Describe. Inside a
            // record it is an ordinary field name.
            if (attribute.name == "enabled" && element.kind != Kind::Field) continue;
            if (!attribute.fromStyle) check(attribute.name, attribute.place);
            given.attributes.push_back(&attribute);
        }
        for (const auto& child : element.children) {
            if (child.kind != Kind::Field) child.place.Fail(Format("only fields can stand inside {0}", element.type));
            check(child.type, child.place);
            given.elements.push_back(&child);
        }
    }

    static Target& Describe(Target& target, const LayoutElement& element) {
        if (const auto enabled = Read<bool>(element, "enabled")) target.component->SetEnabled(*enabled);
        Gather(target.given, target.fields, element);
        return target;
    }

    Node& NodeAt(Node& node, const LayoutElement& element) {
        const auto* path = element.Find("node");
        Node* found = path ? Search(node, path->value, element.place, false, [](Node&) { return true; }) : nullptr;
        if (!found) element.place.Fail(Format("{0} has no node {1}", node.Name(), path ? path->value : ""));
        return *found;
    }

    // An attribute wins over child elements of the same name. Without one, a list takes an entry
    // from each element and any other field takes the last element. Both passes walk all fields,
    // and each value is written only in the pass its type belongs to.
    void BindFields(const Fields& fields, const Given& given, Node& node, Pass pass) {
        for (const auto& field : fields.fields) {
            std::vector<const LayoutElement*> elements;
            for (const auto* element : given.elements)
                if (element->type == field.name) elements.push_back(element);

            const FieldType& type = *field.type;
            if (const auto* attribute = given.Attribute(field.name)) {
                if (pass == PassOf(type)) BindText(field, type, field.address, *attribute, node);
            } else if (elements.empty()) {
                BindUnmentioned(field, given.place, node, pass);
            } else if (type.kind == FieldKind::List) {
                // Both passes come here with the same count, so the second resize changes nothing
                // and keeps what the first one wrote into records.
                type.resize(field.address, elements.size());
                for (std::size_t i = 0; i < elements.size(); ++i)
                    BindElement(field, *type.element, type.at(field.address, i), *elements[i], node, pass);
            } else {
                BindElement(field, type, field.address, *elements.back(), node, pass);
            }
        }
    }

    static Pass PassOf(const FieldType& type) {
        if (type.kind == FieldKind::List) return PassOf(*type.element);
        return type.kind == FieldKind::Reference || type.kind == FieldKind::Event ? Pass::Links : Pass::Values;
    }

    void BindElement(const Fields::Field& field, const FieldType& type, void* address, const LayoutElement& element,
                     Node& node, Pass pass) {
        // A record is entered in both passes because it can hold plain values and references side
        // by side.
        if (type.kind == FieldKind::Record) {
            Fields fields;
            type.bind(address, fields);
            Given given{.place = element.place};
            Gather(given, fields, element);
            return BindFields(fields, given, node, pass);
        }
        const auto* value = element.Find("value");
        if (!value) element.place.Fail(Format("<{0}> needs a value", field.name));
        if (pass == PassOf(type)) BindText(field, type, address, *value, node);
    }

    void BindUnmentioned(const Fields::Field& field, const LayoutPlace& place, Node& node, Pass pass) {
        const FieldType& type = *field.type;
        if (type.kind == FieldKind::Record) {
            // An empty element stands in for the missing one, so that the record's own required
            // fields are still matched by name or reported.
            if (field.required) BindElement(field, type, field.address, {Kind::Field, "", {}, {}, place}, node, pass);
            return;
        }
        // Absence is judged once, in the second pass. Until then an unmentioned field just keeps
        // its initial value.
        if (pass != Pass::Links) return;

        bool bound = false;
        if (type.kind == FieldKind::Reference) {
            // The field's own name serves as the path. An optional field looks only below its
            // node, so it does not pick up a namesake elsewhere in the layout.
            bound = Point(type, field.address, field.name, place, node, field.required);
        } else if (type.kind == FieldKind::List && type.element->kind == FieldKind::Reference) {
            // A list called "slot" takes nodes such as "slot1" and "slot2" but not "slotBar". They
            // are added in tree order, not by number.
            bound = AppendMatches(type, field.address, node, field.required, [&](std::string_view name) {
                return name.starts_with(field.name) && ParseInt(name.substr(field.name.size()));
            });
        }
        if (!bound && field.required) place.Fail(Format("the field {0} of {1} is not bound", field.name, node.Name()));
    }

    void BindText(const Fields::Field& field, const FieldType& type, void* address, const LayoutAttribute& text,
                  Node& node) {
        bool understood = false;
        switch (type.kind) {
            case FieldKind::Value:
            // Empty text must not reach the parser of an asset, which assigns the result of the
            // load even when nothing was found.
            case FieldKind::Asset:
                // An empty value leaves the field as it is, which lets widgets pass on parameters that were not given.
                understood = (type.kind == FieldKind::Asset && text.value.empty()) ||
                             type.parse(address, text.value, source_) || text.value.empty();
                break;
            case FieldKind::Reference:
                understood = text.value.empty() || Point(type, address, text.value, text.place, node, true);
                break;
            case FieldKind::List:
                return BindList(field, type, address, text, node);
            case FieldKind::Event:
                // Calls are appended, not replaced. A target goes through the second pass only
                // once, so none is bound twice.
                for (const auto& call : Split(text.value, ";"))
                    if (!Trim(call).empty())
                        static_cast<EventBase*>(address)->bindings.push_back(BindCall(Trim(call), text.place, node));
                return;
            case FieldKind::Record:
                break;
        }
        if (!understood) text.place.Fail(Format("\"{0}\" does not fit the field {1}", text.value, field.name));
    }

    void BindList(const Fields::Field& field, const FieldType& type, void* address, const LayoutAttribute& text,
                  Node& node) {
        // The text replaces any initial entries. Unlike other kinds of field, a list given empty
        // text therefore ends up empty.
        type.resize(address, 0);
        if (Trim(text.value).empty()) return;
        for (const auto& piece : Split(text.value, ",")) {
            const std::string_view entry = Trim(piece);
            // An entry such as "tab*" takes all fitting nodes from the nearest scope that has any,
            // and can stand beside plain names in one list.
            if (type.element->kind == FieldKind::Reference && entry.ends_with('*')) {
                const auto prefix = entry.substr(0, entry.size() - 1);
                if (!AppendMatches(type, address, node, true, [&](auto name) { return name.starts_with(prefix); }))
                    text.place.Fail(Format("no node {0} fits the field {1}", entry, field.name));
            } else {
                const std::size_t index = type.size(address);
                type.resize(address, index + 1);
                BindText(field, *type.element, type.at(address, index), {text.name, std::string(entry), text.place},
                         node);
            }
        }
    }

    /// Calls `visit` with the tree of `node`, then that of its parent and so on, then the whole layout, until it is
    /// true.
    bool Outward(Node& node, bool beyondOwnTree, const std::function<bool(const std::vector<Node*>&)>& visit) {
        for (Node* scope = &node; scope != parent_.Get(); scope = scope->Parent().Get()) {
            if (visit({scope})) return true;
            if (!beyondOwnTree) return false;
        }
        std::vector<Node*> all;
        for (const auto& root : roots) all.push_back(root.Get());
        // A single root has already been visited by the loop above. Several roots share no node
        // inside the layout, so they are searched together here.
        return all.size() > 1 && visit(all);
    }

    static Node* Shallowest(std::vector<Node*> queue, const std::function<Node*(Node&)>& match) {
        // This is a breadth-first walk. It goes by index because adding children can move the
        // vector's storage and would break iterators.
        for (std::size_t i = 0; i < queue.size(); ++i) {
            Node& node = *queue[i];
            if (Node* found = match(node)) return found;
            for (int child = 0; child < node.ChildCount(); ++child) queue.push_back(&node.Child(child));
        }
        return nullptr;
    }

    /// A name given in the same file goes before one inside a widget or an included layout, whose insides may change.
    Node* Search(Node& from, std::string_view path, const LayoutPlace& place, bool beyondOwnTree,
                 const std::function<bool(Node&)>& accept) {
        const std::size_t slash = path.find('/');
        const auto first = path.substr(0, slash);
        // Only the first part of a path is searched for, and the rest is followed down from there.
        // For "panel/title", a "panel" without an accepted "title" is passed over and the search
        // goes on.
        const auto follow = [&](Node& start) {
            Node* end = slash == std::string_view::npos ? &start : start.Find(path.substr(slash + 1)).Get();
            return end && accept(*end) ? end : nullptr;
        };
        if (first == ".") return follow(from);
        if (first == "..") {
            // Paths cannot climb out of the layout into the parent it is built under.
            if (from.Parent() == parent_) return nullptr;
            const std::string rest(slash == std::string_view::npos ? "" : path.substr(slash + 1));
            // From a node's parent, "../../a" goes on as "../a", "../a" as "./a", and ".." as ".".
            return Search(*from.Parent(),
                          rest.starts_with("..") ? rest
                          : rest.empty()         ? "."
                                                 : "./" + rest,
                          place, false, accept);
        }

        Node* found = nullptr;
        Outward(from, beyondOwnTree, [&](const std::vector<Node*>& scope) {
            Node* foreign = nullptr;
            found = Shallowest(scope, [&](Node& node) -> Node* {
                Node* end = node.Name() == first ? follow(node) : nullptr;
                // Nodes that an expander made have no entry, so the lookup yields null and they
                // count as foreign.
                if (!end || namedIn_[&node] == place.file.get()) return end;
                if (!foreign) foreign = end;
                return nullptr;
            });
            // The preference for the same file holds within one scope only. A foreign match in a
            // nearer scope still ends the search before a farther one is tried.
            if (!found) found = foreign;
            return found != nullptr;
        });
        return found;
    }

    bool Point(const FieldType& type, void* address, std::string_view path, const LayoutPlace& place, Node& node,
               bool beyondOwnTree) {
        Node* found = Search(node, path, place, beyondOwnTree, [&](Node& end) { return type.point(address, end); });
        // The test above writes to the field with each candidate it tries, so the last one tried
        // may not be the one chosen. Pointing again makes the field hold the node that was found.
        return found && type.point(address, *found);
    }

    bool AppendMatches(const FieldType& list, void* address, Node& node, bool beyondOwnTree,
                       const std::function<bool(std::string_view)>& matches) {
        const std::function<void(Node&)> append = [&](Node& candidate) {
            if (const std::size_t size = list.size(address); matches(candidate.Name())) {
                // The entry must exist before it can be pointed at, so the list grows on trial and
                // shrinks again when the node lacks the right type. A node that fits ends the
                // descent, and its children are not looked at.
                list.resize(address, size + 1);
                if (list.element->point(list.at(address, size), candidate)) return;
                list.resize(address, size);
            }
            for (int i = 0; i < candidate.ChildCount(); ++i) append(candidate.Child(i));
        };
        const std::size_t before = list.size(address);
        // Each wider scope contains the one before it. Stopping at the first that adds anything
        // keeps a node from being listed twice.
        return Outward(node, beyondOwnTree, [&](const std::vector<Node*>& scope) {
            for (Node* top : scope) append(*top);
            return list.size(address) > before;
        });
    }

    // Only components with a target in this builder count. One that an expander made has its
    // handlers found only if a Set element reopened it.
    const Target* HandlerOn(Node& node, std::string_view handler) const {
        for (int i = 0; i < node.ComponentCount(); ++i)
            if (const auto known = targetOf_.find(&node.ComponentAt(i));
                known != targetOf_.end() && known->second->fields.FindHandler(handler))
                return known->second;
        return nullptr;
    }

    // The node and its ancestors are asked first, so a handler on an enclosing panel goes before
    // one on a child or sibling. Only then are whole trees searched, shallowest node first.
    Node* NearestWithHandler(Node& node, std::string_view handler) {
        for (Node* above = &node; above != parent_.Get(); above = above->Parent().Get())
            if (HandlerOn(*above, handler)) return above;
        Node* found = nullptr;
        Outward(node, true, [&](const std::vector<Node*>& scope) {
            found = Shallowest(scope, [&](Node& other) { return HandlerOn(other, handler) ? &other : nullptr; });
            return found != nullptr;
        });
        return found;
    }

    EventBase::Binding BindCall(std::string_view call, const LayoutPlace& place, Node& node) {
        const auto head = Trim(call.substr(0, call.find('(')));
        // The last dot parts path and handler: "../menu.Open(3)" gives "../menu" and "Open".
        // Without a dot, npos + 1 wraps to 0 and the whole head is the name.
        const std::size_t dot = head.rfind('.');
        const std::string name(head.substr(dot + 1));
        Node* holder = dot == std::string_view::npos ? NearestWithHandler(node, name)
                                                     : Search(node, head.substr(0, dot), place, true,
                                                              [&](Node& n) { return HandlerOn(n, name); });
        if (!holder) place.Fail(Format("nothing has the handler {0}", head));

        const Target& target = *HandlerOn(*holder, name);
        EventBase::Binding binding{target.component, name, {}};
        if (const auto bracket = Trim(call.substr(head.size())); !bracket.empty()) {
            if (!bracket.ends_with(')')) place.Fail(Format("a bracket is not closed in {0}", call));
            const auto text = Trim(bracket.substr(1, bracket.size() - 2));
            // Text handlers get the bracket's content unparsed, so 5 arrives as the string "5" and
            // empty brackets as an empty string. For other handlers empty brackets are the same as
            // none.
            if (target.fields.FindHandler(name)->takesText)
                binding.argument = std::string(text);
            else if (!text.empty())
                binding.argument = ArgumentOf(text, place, node);
        }
        return binding;
    }

    HandlerArgument ArgumentOf(std::string_view text, const LayoutPlace& place, Node& node) {
        // The order decides the type: 3 is an integer, 1.5 a float, and only text that is no
        // number or flag is looked up as a node.
        if (const auto number = ParseInt(text)) return *number;
        if (const auto number = ParseFloat(text)) return *number;
        if (const auto flag = ParseBool(text)) return *flag;
        Node* found = Search(node, text, place, true, [](Node& named) { return named.ComponentCount() > 0; });
        if (!found) place.Fail(Format("the argument {0} is no number and no node with a component", text));
        // Any component will do, since Fields::Convert asks it for the component type the handler
        // takes. The search accepts only nodes that have one.
        return Handle<Component>(found->ComponentAt(0));
    }

    AssetSource& source_;
    Handle<Node> parent_;
    std::deque<Target> targets_;
    std::unordered_map<const Component*, Target*> targetOf_;
    std::unordered_map<const Node*, const std::string*> namedIn_;
    std::unordered_set<const NodeExpander*> expanded_;
};

std::vector<Handle<Node>> BuildOrUndo(const std::vector<LayoutElement>& elements, AssetSource& source,
                                      Handle<Node> parent) {
    Builder builder(source, std::move(parent));
    try {
        builder.Build(elements);
    } catch (...) {
        World::Get().Destroy(builder.roots);
        throw;
    }
    return builder.roots;
}

}  // namespace

Ref<Template> Template::Load(AssetSource& source, std::string_view name) {
    const auto file = FindLayoutFile(source, name);
    return file ? Parse(file->bytes, file->path, source) : nullptr;
}

Ref<Template> Template::Parse(std::string_view xml, std::string file, AssetSource& source) {
    auto layout = MakeRef<Template>();
    layout->roots_ = std::make_shared<const std::vector<LayoutElement>>(ParseLayout(xml, std::move(file), source));
    // Assets are loaded on each instantiation, so the template has to keep its source alive.
    layout->source_ = source.shared_from_this();
    return layout;
}

Handle<Node> Template::Instantiate(Handle<Node> parent) const {
    // Construction spans the whole build and is finished only on success. When the build throws,
    // it ends without Finish.
    World::Construction construction;
    const auto roots = BuildOrUndo(*roots_, *source_, std::move(parent));
    construction.Finish(roots);
    // The layout must have at least one root. Any further roots are built too, but the caller gets
    // only the first.
    return roots.front();
}

void Template::Check() const {
    // A trial build without a parent brings up the same errors as a real one, and its nodes are
    // destroyed at once. Finish is deliberately not called.
    const World::Construction neverFinished;
    World::Get().Destroy(BuildOrUndo(*roots_, *source_, nullptr));
}

Handle<Node> Instantiate(std::string_view path, Handle<Node> parent) {
    const auto layout = BuiltIn().Load<Template>(path);
    if (!layout) throw LoadError(Format("the layout {0} cannot be loaded", path));
    return layout->Instantiate(std::move(parent));
}

}  // namespace engine
