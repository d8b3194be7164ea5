#pragma once

#include "engine/engine.h"

namespace Kp {
namespace Utility {

/// Forms of the node operations that accept an empty handle or leave something out.
class SceneObjectUtility {
public:
    template <class T>
    static Handle<T> AddSafeComponent(Node& node) {
        return node.GetOrAdd<T>();
    }
    /// `known` if it is set, else a search; nothing without a node.
    template <class T>
    static Handle<T> GetSafeComponent(const Handle<Node>& node, Handle<T> known = nullptr) {
        return !node ? nullptr : known ? known : node->Get<T>();
    }
    template <class T>
    static Handle<T> GetSafeComponentInChildren(const Handle<Node>& node, Handle<T> known = nullptr) {
        return !node ? nullptr : known ? known : node->GetInChildren<T>();
    }
    /// Does not look at the node itself.
    template <class T>
    static Handle<T> GetSafeComponentInParent(const Node& node) {
        return node.Parent() ? node.Parent()->GetInParents<T>() : nullptr;
    }

    static Handle<Node> createChildSceneObject(Handle<Node> parent, std::string name, Vec3 position = Vec3(0),
                                               Quat rotation = Quat(1, 0, 0, 0), Vec3 scale = Vec3(1));
    static Handle<Node> createSiblingSceneObject(const Node& node, std::string name, Vec3 position = Vec3(0),
                                                 Quat rotation = Quat(1, 0, 0, 0), Vec3 scale = Vec3(1));
    /// Nothing without a template.
    static Handle<Node> CreateSceneObject(const Ref<engine::Template>& source, Handle<Node> parent = nullptr);
    static void SetLayer(Node& node, int layer, bool child = true);
    static void KeepLocalTransformParent(Node& child, Handle<Node> parent) { child.SetParent(std::move(parent)); }
    static void LocalClear(Node& node) { node.SetLocalPose(Vec3(0), Quat(1, 0, 0, 0), Vec3(1)); }
    /// Depth first, starting with the node itself.
    static Handle<Node> FindDeep(Node& node, std::string_view name, bool includeInactive = false);
    static Handle<Node> SafeFindDeep(Node& node, std::string_view name) { return node.FindDeep(name); }
};

}  // namespace Utility

/// Calls a handler by name on a component's node.
struct EventMessage {
    Handle<Component> target;
    std::string methodName;

    void message(const engine::HandlerArgument& param = {}) const { target->GetNode().SendMessage(methodName, param); }
};

}  // namespace Kp

/// These work on the size delta, which is the size only where the rectangle is not stretched.
namespace UIRectExtentions {
inline float GetWidth(const engine::RectTransform& rect) { return rect.SizeDelta().x; }
inline float GetHeight(const engine::RectTransform& rect) { return rect.SizeDelta().y; }
inline void SetSize(engine::RectTransform& rect, float width, float height) { rect.SetSizeDelta({width, height}); }
inline void SetWidth(engine::RectTransform& rect, float width) { SetSize(rect, width, GetHeight(rect)); }
inline void SetHeight(engine::RectTransform& rect, float height) { SetSize(rect, GetWidth(rect), height); }
inline void SetPivot(engine::RectTransform& rect, float x, float y) { rect.SetPivot({x, y}); }
inline void SetPivotX(engine::RectTransform& rect, float x) { SetPivot(rect, x, rect.Pivot().y); }
inline void SetPivotY(engine::RectTransform& rect, float y) { SetPivot(rect, rect.Pivot().x, y); }
}  // namespace UIRectExtentions

namespace UIRectExtension {
engine::Rect GetWorldRect(const engine::RectTransform& rect);
int CountCornersVisibleFrom(const engine::RectTransform& rect, const engine::Rect& window);
bool IsVisibleFrom(const engine::RectTransform& rect, const engine::Rect& window);
}  // namespace UIRectExtension

/// Templates by key, for layouts.
class KpTemplatesManager : public Component {
public:
    /// -1 when it is not listed.
    int GetIndex(std::string_view key) const;
    bool IsPossibleKey(std::string_view key) const { return GetIndex(key) >= 0; }
    Handle<Node> CreateInstance(std::string_view key) const;
    void Bind(Fields& f) override;

private:
    std::vector<std::string> keys_;
    std::vector<Ref<engine::Template>> values_;
};
