/*
 * Encodes a model as a binary glTF file and packs it with an XML layout that holds its components.
 * Writer fills one tinygltf::Model step by step: Append returns the index by which later entries
 * refer to the new one, and the raw data goes into a single buffer. Bones must be added first,
 * since the skin and the clips take a bone's index for that of its node. Positions, normals and
 * rotations are mirrored on their way in.
 */
#include "sandbox/content/generator/gltf_writer.h"

#include <tiny_gltf.h>

#include <glm/gtc/color_space.hpp>
#include <sstream>

namespace content {
namespace {

using tinygltf::Value;

/// glTF is right-handed: x is mirrored, and the engine mirrors it back.
Vec3 Mirror(Vec3 v) { return {-v.x, v.y, v.z}; }
// Mirroring x reverses turns about y and z and keeps those about x. The result has glTF's order, w
// last, whereas Quat's constructor takes w first. A quarter turn about y, with y and w at 0.707,
// becomes y -0.707 and w 0.707.
Vec4 Mirror(Quat q) { return {q.x, -q.y, -q.z, q.w}; }

template <class T>
int Append(std::vector<T>& list, T entry) {
    list.push_back(std::move(entry));
    return static_cast<int>(list.size()) - 1;
}

template <class Range, class Function>
auto Collect(const Range& range, Function function) {
    std::vector<decltype(function(range.front()))> values;
    for (const auto& entry : range) values.push_back(function(entry));
    return values;
}

class Writer {
public:
    // The one buffer and the one scene are made here, as AddView and AddBone use index 0 without
    // asking.
    explicit Writer(const Model& model) : model_(model) {
        file_.asset.version = "2.0";
        file_.buffers.emplace_back();
        file_.scenes.emplace_back();
        file_.defaultScene = 0;
    }

    engine::Bytes Write() {
        for (const Bone& bone : model_.bones) AddBone(bone);
        if (IsSkinned()) AddSkin();
        for (const Mesh& mesh : model_.meshes) AddMesh(mesh);
        for (const Clip& clip : model_.clips) AddClip(clip);
        std::ostringstream stream;
        tinygltf::TinyGLTF writer;
        // No image writer is needed, as the pictures already lie in the buffer as PNG data.
        writer.SetImageWriter(nullptr, nullptr);
        if (!writer.WriteGltfSceneToStream(&file_, stream, false, true))
            throw std::runtime_error("Cannot write a model");
        return stream.str();
    }

private:
    bool IsSkinned() const { return !model_.bones.empty() && !model_.meshes.empty(); }

    // Pads the buffer to a multiple of 4 first, as glTF wants floats aligned: 33 bytes grow to 36,
    // and the view starts there.
    int AddView(const void* data, std::size_t size) {
        auto& buffer = file_.buffers[0].data;
        buffer.resize((buffer.size() + 3) / 4 * 4);
        tinygltf::BufferView view;
        view.buffer = 0;
        view.byteOffset = buffer.size();
        view.byteLength = size;
        const auto* bytes = static_cast<const unsigned char*>(data);
        buffer.insert(buffer.end(), bytes, bytes + size);
        return Append(file_.bufferViews, view);
    }

    // Copies the bytes as they lie in memory, so T must match `type` and `componentType` without
    // padding, as a Vec3 matches three floats. Nothing checks this.
    template <class T>
    int AddValues(const std::vector<T>& values, int type, int componentType = TINYGLTF_COMPONENT_TYPE_FLOAT) {
        tinygltf::Accessor accessor;
        accessor.bufferView = AddView(values.data(), values.size() * sizeof(T));
        accessor.count = values.size();
        accessor.type = type;
        accessor.componentType = componentType;
        return Append(file_.accessors, accessor);
    }

    /// With the bounds that positions must declare.
    int AddPoints(const std::vector<Vec3>& points) {
        // Needs at least one point to start from.
        Vec3 low = points.front(), high = low;
        for (const Vec3& point : points) low = glm::min(low, point), high = glm::max(high, point);
        const int index = AddValues(points, TINYGLTF_TYPE_VEC3);
        file_.accessors.back().minValues = {low.x, low.y, low.z};
        file_.accessors.back().maxValues = {high.x, high.y, high.z};
        return index;
    }

    // The translation is relative to the parent. A parent has to stand before its children in the
    // list, as its node is looked up here and `at` throws for one not yet added.
    void AddBone(const Bone& bone) {
        tinygltf::Node node;
        node.name = bone.name;
        const Vec3 at = Mirror(model_.LocalPosition(bone));
        node.translation = {at.x, at.y, at.z};
        const int index = Append(file_.nodes, node);
        (bone.parent < 0 ? file_.scenes[0].nodes : file_.nodes.at(bone.parent).children).push_back(index);
    }

    void AddSkin() {
        tinygltf::Skin skin;
        for (int i = 0; i < std::ssize(model_.bones); ++i) skin.joints.push_back(i);
        // Brings the bone's place in the whole model to the origin, in mirrored space: a bone at
        // (0.2, 1, 0) is mirrored to (-0.2, 1, 0), so its matrix shifts by (0.2, -1, 0).
        const auto unbind = [](const Bone& bone) {
            return engine::Compose(-Mirror(bone.position), BonePose().rotation, Vec3(1));
        };
        skin.inverseBindMatrices = AddValues(Collect(model_.bones, unbind), TINYGLTF_TYPE_MAT4);
        file_.skins.push_back(skin);
    }

    int AddTexture(const Texture& picture) {
        // Each new entry adds exactly one texture to the file, so the map's size before it is the
        // index that Append will return. Surfaces that share a texture store its picture once.
        const auto [entry, isNew] = textures_.try_emplace(picture, static_cast<int>(textures_.size()));
        if (!isNew) return entry->second;
        const auto png = engine::EncodePng(*picture);
        tinygltf::Image image;
        image.mimeType = "image/png";
        image.bufferView = AddView(png.data(), png.size());
        tinygltf::Texture texture;
        texture.source = Append(file_.images, image);
        return Append(file_.textures, texture);
    }

    int AddMaterial(const Material& source) {
        tinygltf::Material material;
        material.name = source.name;
        material.doubleSided = source.doubleSided;
        material.alphaMode = source.blended ? "BLEND" : "OPAQUE";
        material.pbrMetallicRoughness.metallicFactor = 0;
        if (source.texture) material.pbrMetallicRoughness.baseColorTexture.index = AddTexture(source.texture);
        Value::Object extras;
        if (source.shading == Material::Shading::Unlit)
            extras["shading"] = Value(std::string("unlit"));
        else
            extras["shade"] = Value(Css(source.Shade()));
        if (source.outline > 0) {
            extras["outline"] = Value(double{source.outline});
            extras["outlineColor"] = Value(Css(source.outlineColor));
        }
        material.extras = Value(extras);
        return Append(file_.materials, material);
    }

    tinygltf::Primitive PrimitiveOf(const Surface& surface) {
        const auto& vertices = surface.vertices;
        tinygltf::Primitive primitive;
        primitive.mode = TINYGLTF_MODE_TRIANGLES;
        primitive.material = AddMaterial(surface.material);
        auto indices = surface.indices;
        // Mirroring reverses the winding of each triangle, so two corners swap to restore its
        // front: 0 1 2 becomes 0 2 1.
        for (std::size_t i = 0; i < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);
        primitive.indices = AddValues(indices, TINYGLTF_TYPE_SCALAR, TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT);

        auto& attributes = primitive.attributes;
        attributes["POSITION"] = AddPoints(Collect(vertices, [](const Vertex& v) { return Mirror(v.position); }));
        attributes["NORMAL"] =
            AddValues(Collect(vertices, [](const Vertex& v) { return Mirror(v.normal); }), TINYGLTF_TYPE_VEC3);
        // One or the other: a textured surface is written without its vertex colours.
        if (surface.material.texture) {
            attributes["TEXCOORD_0"] =
                AddValues(Collect(vertices, [](const Vertex& v) { return v.uv; }), TINYGLTF_TYPE_VEC2);
        } else {
            // glTF's vertex colours are linear, so 0.5 becomes about 0.21. The clamp comes first,
            // as the curve is meant for 0 to 1.
            const auto linear = [](const Vertex& v) { return glm::convertSRGBToLinear(glm::clamp(v.color, 0.f, 1.f)); };
            attributes["COLOR_0"] = AddValues(Collect(vertices, linear), TINYGLTF_TYPE_VEC3);
        }
        if (IsSkinned()) {
            // One byte for each bone, so their indices must stay below 256.
            const auto joints = [](const Vertex& v) { return glm::vec<4, std::uint8_t>(v.weights.bones); };
            attributes["JOINTS_0"] =
                AddValues(Collect(vertices, joints), TINYGLTF_TYPE_VEC4, TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE);
            attributes["WEIGHTS_0"] =
                AddValues(Collect(vertices, [](const Vertex& v) { return v.weights.shares; }), TINYGLTF_TYPE_VEC4);
        }
        // In glTF a target holds offsets from POSITION, so a shape needs one entry for each
        // vertex, in the same order.
        for (const auto& shape : surface.shapes)
            primitive.targets.push_back({{"POSITION", AddPoints(Collect(shape, [](Vec3 v) { return Mirror(v); }))}});
        return primitive;
    }

    void AddMesh(const Mesh& source) {
        tinygltf::Mesh mesh;
        mesh.name = source.name;
        for (const Surface& surface : source.surfaces) mesh.primitives.push_back(PrimitiveOf(surface));
        if (!source.shapeNames.empty()) {
            const Value names(Collect(source.shapeNames, [](const std::string& name) { return Value(name); }));
            mesh.extras = Value(Value::Object{{"targetNames", names}});
        }
        // Mesh nodes follow those of the bones, which leaves the bone indices valid.
        tinygltf::Node node;
        node.name = source.name;
        node.mesh = Append(file_.meshes, mesh);
        if (IsSkinned()) node.skin = 0;
        file_.scenes[0].nodes.push_back(Append(file_.nodes, node));
    }

    // Frames are spread evenly from 0 to the clip's length: five frames over a length of 1 lie at
    // 0, 0.25, 0.5, 0.75 and 1. A clip needs at least two, as the divisor is one less than their
    // number.
    void AddClip(const Clip& clip) {
        tinygltf::Animation animation;
        animation.name = clip.name;
        animation.extras = Value(Value::Object{{"loop", Value(clip.loops)}});
        std::vector<float> times;
        for (std::size_t i = 0; i < clip.frames.size(); ++i)
            times.push_back(clip.length * i / (clip.frames.size() - 1));
        // Copied for each channel: the times are stored once and only the output differs.
        tinygltf::AnimationSampler sampler;
        sampler.input = AddValues(times, TINYGLTF_TYPE_SCALAR);
        file_.accessors.back().minValues = {times.front()};
        file_.accessors.back().maxValues = {times.back()};

        for (int node = 0; node < std::ssize(model_.bones); ++node) {
            const Bone& bone = model_.bones[node];
            // The first frame decides which bones are animated. The `at` below throws if a later
            // frame lacks one of them.
            if (!clip.frames.front().contains(bone.name)) continue;
            const auto poses = Collect(clip.frames, [&](const Pose& pose) { return pose.at(bone.name); });
            const auto addChannel = [&](const char* path, int output) {
                sampler.output = output;
                tinygltf::AnimationChannel channel;
                channel.sampler = Append(animation.samplers, sampler);
                channel.target_node = node;
                channel.target_path = path;
                animation.channels.push_back(channel);
            };
            addChannel("rotation", AddValues(Collect(poses, [](const BonePose& p) { return Mirror(p.rotation); }),
                                             TINYGLTF_TYPE_VEC4));
            // An animated translation replaces the node's own, so the bone's resting place is
            // added to the offset.
            const auto place = [&](const BonePose& p) { return Mirror(model_.LocalPosition(bone) + p.offset); };
            // Left out when no frame moves the bone; the node's own translation then holds.
            if (std::ranges::any_of(poses, [](const BonePose& p) { return p.offset != Vec3(0); }))
                addChannel("translation", AddValues(Collect(poses, place), TINYGLTF_TYPE_VEC3));
            // Scale isn't mirrored, as flipping x leaves stretching along the axes unchanged.
            if (std::ranges::any_of(poses, [](const BonePose& p) { return p.scale != Vec3(1); }))
                addChannel("scale",
                           AddValues(Collect(poses, [](const BonePose& p) { return p.scale; }), TINYGLTF_TYPE_VEC3));
        }
        file_.animations.push_back(animation);
    }

    const Model& model_;
    tinygltf::Model file_;
    std::map<Texture, int> textures_;
};

}  // namespace

engine::Bytes WriteGlb(const Model& model) { return Writer(model).Write(); }

// For the folder Room and the name room1, the pack is Room/room1 and holds @room1.xml beside
// model.glb. The components are pasted in as they stand, so they must be whole elements that end
// in a newline.
void WriteModel(const Output& output, std::string_view folder, const std::string& name, const Model& model) {
    const auto layout = fmt::format("<Layout>\n  <Model name=\"@{}\" model=\"model\">\n{}  </Model>\n</Layout>\n", name,
                                    model.components);
    output.Pack(fmt::format("{}/{}", folder, name), {{"@" + name + ".xml", layout}, {"model.glb", WriteGlb(model)}});
}

}  // namespace content
