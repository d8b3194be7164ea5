#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/component.h"

namespace engine {

struct LayoutElement;

/// A parsed layout file: a scene, or a tree to make copies of. The format is described in docs/layouts.md.
/// Built-in ones are "layouts/<name>.xml"; in a pack, "<name>.xml".
class Template : public Asset {
public:
    static Ref<Template> Load(AssetSource& source, std::string_view name);
    /// `file` is for messages. Assets that the layout names come from `source`, or else from the built-in ones.
    static Ref<Template> Parse(std::string_view xml, std::string file, AssetSource& source = BuiltIn());

    /// Builds the nodes, binds their fields and runs their creation hooks. Returns the first top-level node.
    /// Throws `LoadError`, with file and line, and leaves nothing behind when a name is unknown or a field unbound.
    Handle<Node> Instantiate(Handle<Node> parent = nullptr) const;
    /// Builds and binds like `Instantiate`, but runs no hook and keeps nothing.
    void Check() const;

    bool HoldsItsSource() const override { return source_.get() != &BuiltIn(); }

private:
    std::shared_ptr<const std::vector<LayoutElement>> roots_;
    std::shared_ptr<AssetSource> source_;
};

/// Instantiates a built-in template; throws `LoadError` when there is none.
Handle<Node> Instantiate(std::string_view path, Handle<Node> parent = nullptr);

/// The same, giving the `T` on the template's root.
template <class T>
Handle<T> Instantiate(std::string_view path, Handle<Node> parent = nullptr) {
    return Instantiate(path, std::move(parent))->template Get<T>();
}

/// A constant of the theme, such as a palette colour. Throws `LoadError` when there is no such thing.
const std::string& ThemeValue(std::string_view name);
Color ThemeColor(std::string_view name);

/// Replaces `$name` and `$(name)` with the theme's constants, as in a layout's attributes.
std::string ApplyTheme(std::string_view text);

/// A component that makes child nodes from its fields, such as one that places a model. The layout loader calls it
/// once its plain and asset fields are set, before any reference is bound, so references can name those children.
/// It makes them with `Node::Create` and `Node::Add`, whose creation hooks wait for the rest of the layout's.
class NodeExpander {
public:
    virtual void Expand() = 0;

protected:
    ~NodeExpander() = default;
};

}  // namespace engine
