#pragma once

#include "engine/scene/component.h"

/// Private to the UI: its passes visit every component in every frame, which is too often for `dynamic_cast`.
namespace engine::ui {

enum class Role { None, Graphic, Canvas, Group, Mask, Selectable, LayoutGroup, Fitter, LayoutItem };

Role RoleOf(const Component& component);

/// The node's first enabled component of that role, which `T` must be the class of; borrowed.
template <class T>
T* EnabledIn(const Node& node, Role role) {
    for (int i = 0; i < node.ComponentCount(); ++i) {
        Component& component = node.ComponentAt(i);
        if (component.IsEnabled() && RoleOf(component) == role) return static_cast<T*>(&component);
    }
    return nullptr;
}

}  // namespace engine::ui
