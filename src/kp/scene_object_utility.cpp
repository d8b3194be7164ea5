/*
 * Creates and searches scene nodes, measures UI rectangles by their world corners, and makes nodes
 * from templates listed by key. A sibling is created as a child of the node's parent, so both ways
 * of creating share one path. The template component keeps two parallel lists, filled through
 * `Bind` and joined by index.
 */
#include "kp/scene_object_utility.h"

namespace Kp::Utility {

Handle<Node> SceneObjectUtility::createChildSceneObject(Handle<Node> parent, std::string name, Vec3 position,
                                                        Quat rotation, Vec3 scale) {
    auto node = Node::Create(std::move(name), std::move(parent));
    // The pose is relative to the parent, not to the world.
    node->SetLocalPose(position, rotation, scale);
    return node;
}

Handle<Node> SceneObjectUtility::createSiblingSceneObject(const Node& node, std::string name, Vec3 position,
                                                          Quat rotation, Vec3 scale) {
    return createChildSceneObject(node.Parent(), std::move(name), position, rotation, scale);
}

Handle<Node> SceneObjectUtility::CreateSceneObject(const Ref<engine::Template>& source, Handle<Node> parent) {
    return source ? source->Instantiate(std::move(parent)) : nullptr;
}

void SceneObjectUtility::SetLayer(Node& node, int layer, bool child) {
    if (child)
        node.SetLayerRecursively(layer);
    else
        node.SetLayer(layer);
}

// The starting node is compared even when it is inactive. Skipping an inactive child skips
// everything below it too. A match deep under the first child wins over a direct second child of
// the same name.
Handle<Node> SceneObjectUtility::FindDeep(Node& node, std::string_view name, bool includeInactive) {
    if (node.Name() == name) return node;
    for (const auto& child : node.Children())
        if (includeInactive || child->IsActiveSelf())
            if (auto found = FindDeep(*child, name, includeInactive)) return found;
    return nullptr;
}

}  // namespace Kp::Utility

namespace UIRectExtension {

engine::Rect GetWorldRect(const engine::RectTransform& rect) {
    const auto corners = rect.WorldCorners();
    // Corners 0 and 2 lie opposite each other; `abs` keeps the size positive when the rectangle is
    // mirrored.
    const Vec3 size = glm::abs(corners[2] - corners[0]);
    return {corners[0].x, corners[0].y, size.x, size.y};
}

int CountCornersVisibleFrom(const engine::RectTransform& rect, const engine::Rect& window) {
    const auto corners = rect.WorldCorners();
    return static_cast<int>(std::ranges::count_if(corners, [&](Vec3 corner) { return window.Contains(corner); }));
}

// Tests corners, not overlap: a rectangle that reaches past the window on every side has a count
// of 0 and gives false.
bool IsVisibleFrom(const engine::RectTransform& rect, const engine::Rect& window) {
    return CountCornersVisibleFrom(rect, window) > 0;
}

}  // namespace UIRectExtension

ENGINE_COMPONENT(KpTemplatesManager);

// When a key is listed twice, the first entry counts.
int KpTemplatesManager::GetIndex(std::string_view key) const {
    const auto found = std::ranges::find(keys_, key);
    return found == keys_.end() ? -1 : static_cast<int>(found - keys_.begin());
}

Handle<Node> KpTemplatesManager::CreateInstance(std::string_view key) const {
    const int index = GetIndex(key);
    // `at` throws `std::out_of_range` if there are fewer values than keys, instead of reading past
    // the end.
    return index < 0 ? nullptr : values_.at(index)->Instantiate();
}

void KpTemplatesManager::Bind(Fields& f) {
    // Entry i of one list belongs to entry i of the other, so both need the same order and length.
    f("keys", keys_);
    f("values", values_);
}
