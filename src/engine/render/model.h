#pragma once

#include "engine/animation/clip.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/layout.h"

namespace engine {

/// A glTF file, checked and converted to the engine's axes. See docs/assets.md.
class Model : public Asset {
public:
    struct Part {
        std::string name;
        /// An index into `parts`, lower than this part's own; -1 at the top.
        int parent = -1;
        Pose rest;
        bool active = true;
        Ref<Mesh> mesh;
        std::vector<Material> materials;
        /// Indices into `parts`.
        std::vector<int> bones;
        std::vector<float> shapeWeights;
    };

    /// "<name>.glb".
    static Ref<Model> Load(AssetSource& source, std::string_view name);
    /// Pictures that the file names by a relative path are read from `source`, below `folder`. Throws `LoadError`.
    static Ref<Model> Parse(std::string_view glb, const std::string& file, AssetSource* source = nullptr,
                            std::string_view folder = "");

    /// Makes the model's nodes, with their renderers, below `parent`.
    void Place(Node& parent) const;
    /// A new node with the model's name, a `ModelInstance` and the model's nodes.
    static Handle<Node> Instantiate(const Ref<Model>& model, Handle<Node> parent = nullptr);
    /// Null when there is none.
    const Part* FindPart(std::string_view partName) const;

    std::vector<Part> parts;
    std::vector<Ref<AnimationClip>> clips;
};

/// `<Model model="name">` in a layout: places the model's nodes below its own.
class ModelInstance : public Component, public NodeExpander {
public:
    Ref<Model> model;

    void Expand() override;
    void Bind(Fields& f) override;
};

}  // namespace engine
