#pragma once

#include "engine/assets/asset.h"

namespace engine {

/// Where something stands in a layout file. Internal to the layout loader, like the rest of this file.
struct LayoutPlace {
    std::shared_ptr<const std::string> file;
    int line = 0;

    [[noreturn]] void Fail(const std::string& problem) const;
};

struct LayoutAttribute {
    std::string name, value;
    LayoutPlace place;
    /// A style also serves elements that lack some of its attributes.
    bool fromStyle = false;
    /// What a widget says of its own root is a default, which even its user's style overrides.
    bool fromWidget = false;
    /// Of a widget's default size: it does not count on an axis that its user stretches.
    bool fixedAxesOnly = false;
};

/// An element of a layout after its widgets, includes, repeats, styles and variables have been expanded.
struct LayoutElement {
    enum class Kind { Node, At, Add, Set, Field };

    Kind kind = Kind::Node;
    /// The component's or the field's name; empty for a plain node.
    std::string type;
    std::vector<LayoutAttribute> attributes;
    std::vector<LayoutElement> children;
    LayoutPlace place;
    /// The levels of elements below it.
    int height = 0;

    const LayoutAttribute* Find(std::string_view name) const;
};

/// Throws `LoadError`.
std::vector<LayoutElement> ParseLayout(std::string_view xml, std::string file, AssetSource& source);
std::optional<AssetSource::File> FindLayoutFile(AssetSource& source, std::string_view name);

}  // namespace engine
