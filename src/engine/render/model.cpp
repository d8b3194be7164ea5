/*
 * Finds glTF models by name and turns their flat list of parts into a tree of nodes. `Instantiate`
 * and `ModelInstance::Expand` both go through `Place`, which makes a node for each part and then
 * adds renderers where there is a mesh. Parents come before their children in the list, so a
 * parent's node exists by the time it is looked up.
 */
#include "engine/render/model.h"

#include "engine/render/renderer.h"

namespace engine {
namespace {

void AddRenderer(const Model::Part& part, Node& node, const std::vector<Handle<Node>>& nodes) {
    const bool deforms = !part.bones.empty() || !part.mesh->Data().blendShapes.empty();
    const auto skinned = deforms ? node.Add<SkinnedMeshRenderer>() : nullptr;
    const Handle<MeshRenderer> renderer = deforms ? skinned : node.Add<MeshRenderer>();
    // Set before the weights below, because `SetBlendShapeWeight` throws for an index that the
    // mesh lacks.
    renderer->mesh = part.mesh;
    renderer->materials = part.materials;
    for (int bone : part.bones) skinned->bones.push_back(nodes.at(bone));
    for (int i = 0; i < std::ssize(part.shapeWeights); ++i) skinned->SetBlendShapeWeight(i, part.shapeWeights[i]);
}

}  // namespace

ENGINE_COMPONENT_AS(ModelInstance, "Model");

Ref<Model> Model::Load(AssetSource& source, std::string_view name) {
    const auto file = source.Find(name, {".glb"});
    if (!file) return nullptr;
    // Keeps the folder with its slash: "props/tree" gives "props/". Without a slash `npos + 1` is
    // 0, so the folder is empty.
    return Parse(file->bytes, file->path, &source, name.substr(0, name.rfind('/') + 1));
}

void Model::Place(Node& parent) const {
    std::vector<Handle<Node>> nodes;
    for (const Part& part : parts) {
        const auto node = Node::Create(part.name, part.parent < 0 ? Handle(parent) : nodes.at(part.parent));
        node->SetLocalPose(part.rest.position, part.rest.rotation, part.rest.scale);
        node->SetActive(part.active);
        nodes.push_back(node);
    }
    // A second pass, since a bone may come later in the list than the mesh it moves.
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (parts[i].mesh) AddRenderer(parts[i], *nodes[i], nodes);
}

Handle<Node> Model::Instantiate(const Ref<Model>& model, Handle<Node> parent) {
    const auto node = Node::Create(model->name, std::move(parent));
    node->Add<ModelInstance>()->model = model;
    model->Place(*node);
    return node;
}

const Model::Part* Model::FindPart(std::string_view partName) const {
    const auto found = std::ranges::find(parts, partName, &Part::name);
    return found == parts.end() ? nullptr : &*found;
}

void ModelInstance::Expand() {
    if (model) model->Place(GetNode());
}

void ModelInstance::Bind(Fields& f) { f("model", model); }

}  // namespace engine
