#pragma once

#include <deque>
#include <map>
#include <memory>

#include "engine/assets/picture.h"
#include "sandbox/content/generator/color.h"

/// Models as the generators hold them, in the engine's space. At rest no bone is rotated or scaled.
namespace content {

using engine::Mat4;
using engine::Quat;
using engine::Vec2;
using engine::Vec3;
using engine::Vec4;

struct Weights {
    Weights(int bone = 0) : bones(bone, 0, 0, 0) {}
    /// `share` of the second bone.
    Weights(int first, int second, float share) : bones(first, second, 0, 0), shares(1 - share, share, 0, 0) {}

    glm::ivec4 bones;
    Vec4 shares{1, 0, 0, 0};
};

struct Vertex {
    Vec3 position, normal;
    /// (0, 0) is the picture's top left corner.
    Vec2 uv;
    Rgb color = kWhite;
    Weights weights;
};

using Texture = std::shared_ptr<const engine::Picture>;

struct Material {
    enum class Shading { Toon, Soft, Unlit };

    /// Multiplies the side away from the light.
    Rgb Shade() const { return shading == Shading::Soft ? Rgb(0.98f, 0.93f, 0.93f) : Rgb(0.76f, 0.72f, 0.84f); }

    std::string name;
    Texture texture;
    Shading shading = Shading::Toon;
    /// In metres.
    float outline = 0;
    Rgb outlineColor{0.16f, 0.12f, 0.2f};
    bool doubleSided = false, blended = false;
};

/// Triangles of one material. A triangle abc faces along (b - a) × (c - a).
struct Surface {
    Material material;
    std::vector<Vertex> vertices;
    std::vector<int> indices;
    /// For each blend shape of the mesh, every vertex's displacement.
    std::vector<std::vector<Vec3>> shapes;
};

struct Mesh {
    Surface& Add(Material material) { return surfaces.emplace_back(Surface{std::move(material)}); }

    std::string name;
    std::deque<Surface> surfaces;
    std::vector<std::string> shapeNames;
};

struct Bone {
    std::string name;
    int parent = -1;
    /// In the model's space.
    Vec3 position;
};

/// A bone's departure from rest, in its parent's space.
struct BonePose {
    Vec3 offset;
    Quat rotation{1, 0, 0, 0};
    Vec3 scale{1};
};

/// By bone name; a bone that is not named is at rest.
using Pose = std::map<std::string, BonePose>;

struct Clip {
    std::string name;
    float length = 0;
    bool loops = false;
    /// Evenly spaced, from the start to the very end. All name the same bones.
    std::vector<Pose> frames;
};

struct Model {
    /// Parents come before their children.
    int AddBone(std::string name, int parent, Vec3 position) {
        bones.push_back({std::move(name), parent, position});
        return static_cast<int>(bones.size()) - 1;
    }
    Mesh& AddMesh(std::string name) { return meshes.emplace_back(Mesh{std::move(name)}); }
    Vec3 LocalPosition(const Bone& bone) const {
        return bone.parent < 0 ? bone.position : bone.position - bones.at(bone.parent).position;
    }

    /// With bones, every mesh is skinned.
    std::vector<Bone> bones;
    std::deque<Mesh> meshes;
    std::vector<Clip> clips;
    /// Layout elements that go into the model's template: the components on its bones.
    std::string components;
};

inline Texture Rasterize(int width, int height, std::string_view body, float scale = 1) {
    const auto svg =
        fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="{}" height="{}">{}</svg>)", width, height, body);
    return std::make_shared<engine::Picture>(engine::RasterizeSvg(svg, "generated picture", scale));
}

}  // namespace content
