/*
 * Turns a binary glTF file into a `Model` of parts, meshes, materials and clips, mirrored into
 * left-handed space. `Model::Parse` is the way in: the container and its JSON are checked before
 * the parser sees them, then `Importer` walks the parsed file. Its order matters, because meshes
 * find their bones through the finished list of parts, and clips copy the final part names and
 * need the meshes' blend shapes. Data read or derived on the way is charged to the reader's
 * budget, and problems travel as exceptions that `Parse` turns into a `LoadError`.
 */
#include <simdjson.h>
#include <tiny_gltf.h>

#include <cstring>
#include <glm/gtc/color_space.hpp>
#include <glm/gtc/type_ptr.hpp>

#include "engine/platform/files.h"
#include "engine/platform/url.h"
#include "engine/render/gltf_accessor.h"
#include "engine/render/model.h"

namespace engine {
namespace {

using gltf::At;
using gltf::Require;
using Property = AnimationClip::Property;

// The first two bound recursion: `AddPart` calls itself for each level of nodes, and the parser
// for each level of JSON.
constexpr int kDeepestNode = 256, kDeepestJson = 64, kMostBlendShapes = 256;
constexpr std::size_t kMostJsonValues = 500'000, kMostListEntries = 50'000;
constexpr std::int64_t kMostPixels = std::int64_t{Picture::kMaxSide} * Picture::kMaxSide;
// A weight of 1 in glTF is 100 in a `Model`.
constexpr float kShapeWeightScale = 100;

// glTF is right-handed; mirroring x makes it left-handed and keeps a figure facing +z.
constexpr Vec3 kMirror{-1, 1, 1};
// Mirroring x reverses turns about y and z but not those about x, so a quaternion (x, y, z, w)
// becomes (x, -y, -z, w).
constexpr Vec4 kMirrorRotation{1, -1, -1, 1};

// Takes a point back to glTF's space, applies the matrix there and mirrors the result. The mirror
// is its own inverse, so it stands on both sides. A move by (2, 0, 0) becomes one by (-2, 0, 0),
// while a plain scale is unchanged.
Mat4 Mirrored(const Mat4& matrix) {
    const Mat4 mirror = Compose(Vec3(0), Quat(1, 0, 0, 0), kMirror);
    return mirror * matrix * mirror;
}

// Alpha is not a colour and passes through unconverted.
Color FromLinear(Vec4 linear) {
    const Vec4 color = glm::convertLinearToSRGB(linear);
    return {color.r, color.g, color.b, color.a};
}

// A missing key, or extras that are no object, give an empty value that outlives the call, so
// callers can ask for its type or length without a test.
const tinygltf::Value& Extra(const tinygltf::Value& extras, const char* key) {
    static const tinygltf::Value none;
    return extras.Has(key) ? extras.Get(key) : none;
}

bool Flag(const tinygltf::Value& value, bool fallback) {
    return value.IsBool() ? value.Get<bool>() : value.IsNumber() ? value.GetNumberAsDouble() != 0 : fallback;
}

/// As it would be written in a layout.
std::string AsText(const tinygltf::Value& value) {
    if (value.IsString()) return value.Get<std::string>();
    if (value.IsNumber()) return ToString(value.GetNumberAsDouble());
    if (value.IsBool()) return ToString(value.Get<bool>());
    // An array becomes its entries with spaces between them, and a nested one comes out flat. Null
    // or an object has length 0 and gives an empty text. `CheckJson` has limited the nesting, and
    // with it this recursion.
    std::vector<std::string> numbers;
    for (int i = 0; i < static_cast<int>(value.ArrayLen()); ++i) numbers.push_back(AsText(value.Get(i)));
    return Join(numbers, " ");
}

template <class T>
T FromNumbers(const std::vector<double>& numbers, T fallback) {
    // The parser leaves a list empty when the file does not give it.
    if (numbers.empty()) return fallback;
    Require(numbers.size() == sizeof(T) / sizeof(float), "a vector or matrix has the wrong length");
    // Converting a double that lies beyond the range of float is undefined, so this has to come
    // before the copy.
    for (double number : numbers)
        Require(std::abs(number) <= std::numeric_limits<float>::max(), "a number is too large");
    std::ranges::copy(numbers, glm::value_ptr(fallback));
    return fallback;
}

Pose RestPose(const tinygltf::Node& node) {
    if (node.matrix.empty()) {
        // glTF puts w last, while the `Quat` constructor takes it first.
        const Vec4 q = FromNumbers(node.rotation, Vec4(0, 0, 0, 1)) * kMirrorRotation;
        return {FromNumbers(node.translation, Vec3(0)) * kMirror, glm::normalize(Quat(q.w, q.x, q.y, q.z)),
                FromNumbers(node.scale, Vec3(1))};
    }
    // The columns are the node's axes, stretched by its scale, so their lengths give the scale
    // back. Lengths cannot show a reflection; the sign of the determinant does, and x is chosen to
    // carry it. A matrix that scales by (-2, 1, 1) has determinant -2 and yields that same scale
    // with no rotation. Shear has no place in a pose and is lost.
    const Mat4 m = Mirrored(FromNumbers(node.matrix, Mat4(1)));
    const Vec3 x = m[0], y = m[1], z = m[2];
    return {m[3], LookRotation(z, y), {glm::length(x) * Sign(glm::determinant(m)), glm::length(y), glm::length(z)}};
}

/// The parser recurses as deep as the JSON goes, makes a large record for every entry of a list, and copies the binary
/// chunk for every buffer. It also stumbles over what an extension leaves out, before it says which one is needed.
void CheckJson(std::string_view json, std::size_t fileSize) {
    // A cheap upper bound, taken before anything is parsed: a value inside a list or object
    // follows a bracket or a comma. `[1,2,3]` counts 3. Such characters inside strings count as
    // well, so the estimate can only be too high.
    const auto values = std::ranges::count_if(json, [](char c) { return c == ',' || c == '{' || c == '['; });
    Require(std::cmp_less_equal(values, kMostJsonValues), "it holds too much data");
    simdjson::dom::parser parser;
    simdjson::dom::object root;
    auto error = parser.allocate(json.size(), kDeepestJson);
    if (!error) error = parser.parse(json.data(), json.size()).get(root);
    // Tested before the general error, which would otherwise hide the clearer message.
    Require(error != simdjson::DEPTH_ERROR, "its JSON is nested too deeply");
    Require(!error, "its JSON is damaged");

    for (const auto [name, value] : root) {
        simdjson::dom::array list;
        // An error here means that the entry is not a list, and only lists are examined.
        if (value.get(list)) continue;
        Require(list.size() <= kMostListEntries, "it holds too much data");
        for (const auto entry : list) {
            std::string_view extension;
            // Lights are left out, but Blender calls them required.
            if (name == "extensionsRequired" && !entry.get(extension) && extension != "KHR_materials_unlit" &&
                extension != "KHR_mesh_quantization" && extension != "KHR_lights_punctual")
                throw std::invalid_argument("it needs the extension " + std::string(extension));
            if (name != "buffers") continue;
            std::uint64_t length = 0;
            Require(!entry["byteLength"].get(length) && length <= fileSize, "its buffers are larger than the file");
            // Each length comes off what is left, so the buffers are limited together and not one
            // by one. In a file of 1000 bytes, two buffers of 600 fail at the second, when 400
            // remain.
            fileSize -= length;
        }
    }
}

/// The parser trusts the container's lengths.
void CheckContainer(std::string_view glb) {
    // After the file header come chunks, each with a header of its own that starts with the length
    // of its contents.
    constexpr std::size_t kFileHeader = 12, kChunkHeader = 8;
    Require(glb.size() >= kFileHeader + kChunkHeader && glb.starts_with("glTF"), "it is not binary glTF");
    std::string_view json;
    for (std::string_view rest = glb.substr(kFileHeader); !rest.empty();) {
        std::uint32_t length = 0;
        Require(rest.size() >= kChunkHeader, "it is cut short");
        std::memcpy(&length, rest.data(), sizeof length);
        // The check above keeps the subtraction from wrapping, and comparing this way round avoids
        // adding to a length that may be close to the largest 32-bit number.
        Require(length <= rest.size() - kChunkHeader, "it is cut short");
        // The first chunk is taken as the JSON. The test is on the pointer, not on emptiness: an
        // empty first chunk still has an address, so a later chunk cannot take its place
        // unchecked.
        if (!json.data()) json = rest.substr(kChunkHeader, length);
        rest.remove_prefix(kChunkHeader + length);
    }
    CheckJson(json, glb.size());
}

/// Keeps a picture from a data URI as it is, to be decoded if a material uses it. The parser has not checked the
/// bytes that it passes for a buffer view, so those are left alone.
bool KeepImage(tinygltf::Image* image, int, std::string*, std::string*, int, int, const unsigned char* bytes, int size,
               void*) {
    // A picture in a buffer view is fetched later by `EmbeddedBytes`, through the reader's range
    // checks.
    if (image->bufferView < 0) image->image.assign(bytes, bytes + size);
    return true;
}

/// Shows the parser an empty file system. Newer versions have more callbacks, and refuse them all when one is missing:
/// they would go on using the real files.
void HideFiles(auto& parser, auto files) {
    // Both parameters are `auto` to make this a template. Only then may the tests below discard
    // the branch that does not fit the library's version.
    files.FileExists = [](const std::string&, void*) { return false; };
    files.ExpandFilePath = [](const std::string& path, void*) { return path; };
    files.ReadWholeFile = [](auto*, std::string*, const std::string&, void*) { return false; };
    files.WriteWholeFile = [](std::string*, const std::string&, const auto&, void*) { return false; };
    if constexpr (requires { files.GetFileSizeInBytes; })
        files.GetFileSizeInBytes = [](std::size_t*, std::string*, const std::string&, void*) { return false; };
    if constexpr (std::is_void_v<decltype(parser.SetFsCallbacks(files))>)
        parser.SetFsCallbacks(files);
    else
        Require(parser.SetFsCallbacks(files), "the parser would read other files");
}

tinygltf::Model ParseFile(std::string_view glb) {
    // Has to come first, since the parser relies on what is checked here.
    CheckContainer(glb);
    tinygltf::TinyGLTF parser;
    parser.SetImageLoader(KeepImage, nullptr);
    HideFiles(parser, tinygltf::FsCallbacks{});
    tinygltf::Model file;
    std::string error, warning;
    if (!parser.LoadBinaryFromMemory(&file, &error, &warning, reinterpret_cast<const unsigned char*>(glb.data()),
                                     static_cast<unsigned>(glb.size())))
        throw std::invalid_argument(std::string(Trim(error)));
    return file;
}

// Serves a single import: `Import` moves the model out at the end. Meshes, materials and textures
// are cached by their index in the file, so what several nodes use is read once.
class Importer {
public:
    // `source` may be null; then only embedded pictures can be loaded.
    Importer(std::string_view glb, AssetSource* source, std::string_view folder)
        : file_(ParseFile(glb)), reader_(file_), source_(source), folder_(folder), partOf_(file_.nodes.size(), -1) {}

    Model Import() {
        // Comes first so that a file with too many pixels is refused before other work is done.
        CheckPictures();
        for (int root : Roots()) AddPart(root, -1, 0);
        MakeNamesUnique();
        // A separate pass, since a skin may name joints that come anywhere in the node list. The
        // references into `parts` are also good only once that vector has stopped growing.
        for (std::size_t node = 0; node < partOf_.size(); ++node)
            if (partOf_[node] >= 0 && file_.nodes[node].mesh >= 0)
                AddMesh(file_.nodes[node], model_.parts[partOf_[node]]);
        for (const auto& animation : file_.animations) model_.clips.push_back(ReadClip(animation));
        // A member is not moved by a plain return; it would be copied.
        return std::move(model_);
    }

private:
    using Attributes = std::map<std::string, int>;

    std::vector<int> Roots() const {
        // An unset default scene is negative, and the first scene is used.
        if (!file_.scenes.empty()) return At(file_.scenes, std::max(file_.defaultScene, 0), "scene").nodes;
        // With no scenes, the roots are the nodes that are nobody's child. Nodes that form a
        // closed ring have no root and stay out of the model.
        std::set<int> children;
        for (const auto& node : file_.nodes) children.insert(node.children.begin(), node.children.end());
        std::vector<int> roots;
        for (int node = 0; node < std::ssize(file_.nodes); ++node)
            if (!children.contains(node)) roots.push_back(node);
        return roots;
    }

    void AddPart(int index, int parent, int depth) {
        const auto& node = At(file_.nodes, index, "node");
        // A node that already has a part was reached twice, through a second parent or a ring.
        // Refusing it is also what makes the recursion end.
        Require(partOf_[index] < 0, "its nodes do not form a tree");
        Require(depth < kDeepestNode, "its nodes are nested too deeply");
        // Recorded before the children are visited, so that a ring back to this node is noticed.
        // Parents are added before their children and so have the lower index.
        const int part = partOf_[index] = static_cast<int>(model_.parts.size());
        model_.parts.push_back({.name = node.name.empty() ? Format("node{0}", index) : node.name,
                                .parent = parent,
                                .rest = RestPose(node),
                                .active = Flag(Extra(node.extras, "active"), true)});
        for (int child : node.children) AddPart(child, part, depth + 1);
    }

    /// Clips and skins find their nodes by name, and an exporter may give a mesh the name of a bone.
    void MakeNamesUnique() {
        // The order of claims to a name: bones of skins first, then nodes without a mesh, then
        // nodes with one. Parts may be listed twice, which does no harm.
        std::vector<int> order;
        for (const auto& skin : file_.skins)
            for (int joint : skin.joints) order.push_back(At(partOf_, joint, "node"));
        for (const bool meshes : {false, true})
            for (std::size_t node = 0; node < partOf_.size(); ++node)
                if ((file_.nodes[node].mesh >= 0) == meshes) order.push_back(partOf_[node]);

        // `emplace` keeps the first claim, so `keeperOf` holds every original name with its
        // strongest claimant.
        std::map<std::string, int> keeperOf;
        for (int part : order)
            if (part >= 0) keeperOf.emplace(model_.parts[part].name, part);
        // A part that does not keep its name tries new ones until one is free. If a bone and part
        // 7, a mesh, are both called Arm, the mesh becomes Arm.7, or Arm.7.7 if that is taken as
        // well. Original names are already in the map, so an invented one cannot displace them.
        for (int part = 0; part < std::ssize(model_.parts); ++part)
            for (auto& name = model_.parts[part].name; keeperOf.emplace(name, part).first->second != part;)
                name += Format(".{0}", part);
    }

    /// All at once and before any is decoded, for that takes long.
    void CheckPictures() {
        // Sets make a picture count once, whether several materials share it or several image
        // entries name the same file in different case.
        std::set<int> used;
        for (const auto& material : file_.materials)
            if (const int texture = material.pbrMetallicRoughness.baseColorTexture.index; texture >= 0)
                used.insert(At(file_.textures, texture, "texture").source);
        std::set<std::string> paths;
        std::int64_t pixels = 0;
        // The limit is on the sum: together the pictures may have as many pixels as one of the
        // largest size. SVG files are not counted. A file that cannot be read is passed over here
        // and reported by `ReadImage` when a mesh needs it.
        for (int index : used) {
            const auto& image = At(file_.images, index, "image");
            if (IsEmbedded(image))
                pixels += CountPixels(EmbeddedBytes(image), Format("image {0}", index));
            else if (const auto path = PathOf(image); source_ && paths.insert(ToLower(path)).second)
                if (const auto bytes = source_->Read(path); bytes && !ToLower(path).ends_with(".svg"))
                    pixels += CountPixels(*bytes, path);
            Require(pixels <= kMostPixels, "its pictures are too large");
        }
    }

    static bool IsEmbedded(const tinygltf::Image& image) { return image.bufferView >= 0 || !image.image.empty(); }

    std::string_view EmbeddedBytes(const tinygltf::Image& image) const {
        // Bytes kept from a data URI come first. Either way the result points into `file_` and is
        // not a copy.
        if (image.image.empty()) return reader_.ViewBytes(image.bufferView);
        return {reinterpret_cast<const char*>(image.image.data()), image.image.size()};
    }

    std::string PathOf(const tinygltf::Image& image) const {
        // Decoding must precede the checks, or an escaped `%2e%2e/` would not be seen as `../`. A
        // colon is refused because it can introduce a scheme or a drive.
        const std::string path = PercentDecode(image.uri);
        Require(!Contains(path, ":") && PathInside("pack", path), "a picture lies outside the pack");
        return folder_ + path;
    }

    // Converts bytes to the budget's unit, components the size of a float. Adding 1 covers a
    // remainder and keeps the width above 0, by which `Charge` divides: 10 bytes count as 10 / 4 +
    // 1 = 3.
    void ChargeBytes(std::size_t count, std::size_t size) { reader_.Charge(count, size / sizeof(float) + 1); }

    void AddMesh(const tinygltf::Node& node, Model::Part& part) {
        const auto& mesh = At(file_.meshes, node.mesh, "mesh");
        const auto* skin = node.skin < 0 ? nullptr : &At(file_.skins, node.skin, "skin");
        // The skin is part of the key because its bind poses are stored in the mesh. One mesh
        // under two skins is therefore read twice.
        auto& shared = meshes_[{node.mesh, node.skin}];
        if (!shared) shared = ReadMesh(mesh, skin);
        part.mesh = shared;
        // Nodes that share a mesh still get their own copies of materials, bones and weights, so
        // these are charged for each node.
        ChargeBytes(mesh.primitives.size(), sizeof(Material));
        for (const auto& primitive : mesh.primitives) {
            auto known = materials_.find(primitive.material);
            // The lookup comes first because `emplace` would evaluate `ReadMaterial` even for a
            // known index.
            if (known == materials_.end())
                known = materials_.emplace(primitive.material, ReadMaterial(primitive.material)).first;
            ChargeBytes(1, known->second.name.size());
            part.materials.push_back(known->second);
        }
        // Charged as one matrix for each bone, weight and shape, well above what this part's lists
        // take.
        ChargeBytes((skin ? skin->joints.size() : 0) + mesh.weights.size() + shared->Data().blendShapes.size(),
                    sizeof(Mat4));
        for (int joint : skin ? skin->joints : std::vector<int>()) {
            Require(At(partOf_, joint, "node") >= 0, "a bone is not in the scene");
            part.bones.push_back(partOf_[joint]);
        }
        // The node's weights replace the mesh's. Those beyond the last shape are dropped, and
        // missing ones are not filled in. A weight of 0.5 is stored as 50.
        for (double weight : node.weights.empty() ? mesh.weights : node.weights)
            if (part.shapeWeights.size() < shared->Data().blendShapes.size())
                part.shapeWeights.push_back(static_cast<float>(Clamp(weight, -1, 1)) * kShapeWeightScale);
    }

    template <class T>
    std::vector<T> Read(int accessor) {
        // `T` has to consist of floats alone: `Vec3` gives 3 and `Mat4` 16, and six floats make
        // two `Vec3` values.
        constexpr int kWidth = sizeof(T) / sizeof(float);
        const auto floats = reader_.Floats(accessor, kWidth);
        std::vector<T> values(floats.size() / kWidth);
        for (std::size_t i = 0; i < values.size(); ++i)
            std::copy_n(&floats[i * kWidth], kWidth, glm::value_ptr(values[i]));
        return values;
    }

    /// One value for each vertex; `fallback` when the attribute is absent.
    template <class T>
    std::vector<T> Attribute(const Attributes& attributes, const std::string& name, std::size_t count, T fallback) {
        const auto found = attributes.find(name);
        // Fallback values take memory although the file holds no data for them. A present
        // attribute is charged by the reader.
        if (found == attributes.end()) reader_.Charge(count, sizeof(T) / sizeof(float));
        auto values = found == attributes.end() ? std::vector<T>(count, fallback) : Read<T>(found->second);
        Require(values.size() == count, "a primitive's attributes differ in length");
        return values;
    }

    Ref<Mesh> ReadMesh(const tinygltf::Mesh& mesh, const tinygltf::Skin* skin) {
        MeshData data;
        if (skin) {
            // A skin without matrices has identities for bind poses.
            data.bindPoses = skin->inverseBindMatrices < 0 ? std::vector(skin->joints.size(), Mat4(1))
                                                           : Read<Mat4>(skin->inverseBindMatrices);
            Require(data.bindPoses.size() >= skin->joints.size(), "a skin has too few bind matrices");
            // Surplus matrices are cut off, so the number of bind poses equals the number of
            // joints. `AddInfluences` checks bone numbers against it.
            data.bindPoses.resize(skin->joints.size());
            for (Mat4& pose : data.bindPoses) pose = Mirrored(pose);
        }
        for (const auto& primitive : mesh.primitives) AddPrimitive(primitive, skin != nullptr, data);
        // The primitives share one array. If one of them has no normals, those of later ones would
        // sit at the wrong vertices, so all are dropped.
        if (data.normals.size() != data.positions.size()) data.normals.clear();

        const auto& names = Extra(mesh.extras, "targetNames");
        // A shape without a name gets its number as text. When the names are missing altogether,
        // the length is 0 and all shapes are numbered.
        for (std::size_t i = 0; i < data.blendShapes.size(); ++i)
            data.blendShapes[i].name = i < names.ArrayLen() ? AsText(names.Get(static_cast<int>(i))) : ToString(i);
        for (const auto& shape : data.blendShapes) ChargeBytes(1, sizeof shape + shape.name.size());
        ChargeBytes(1, sizeof(Mesh) + mesh.name.size());
        auto result = MakeRef<Mesh>(std::move(data));
        result->name = mesh.name;
        return result;
    }

    // Appends one primitive to the arrays that the whole mesh shares. Texture coordinates and
    // colours are filled in even when absent, which keeps their arrays in step with the positions.
    void AddPrimitive(const tinygltf::Primitive& primitive, bool skinned, MeshData& data) {
        const Attributes& attributes = primitive.attributes;
        Require(primitive.mode == TINYGLTF_MODE_TRIANGLES, "a primitive is not a list of triangles");
        Require(attributes.contains("POSITION"), "a primitive has no positions");
        // Beyond what is read: a vertex's copy in the mesh, its index, and the normal that may be made for it.
        constexpr std::size_t kDerivedPerVertex = 16;
        // Taken before the positions are read, from the count that the accessor claims.
        reader_.Charge(At(file_.accessors, attributes.at("POSITION"), "accessor").count, kDerivedPerVertex);
        // The primitive numbers its vertices from 0; adding `first` gives their numbers in the
        // mesh.
        const auto first = static_cast<std::uint32_t>(data.positions.size());
        for (Vec3 position : Read<Vec3>(attributes.at("POSITION"))) data.positions.push_back(position * kMirror);
        const std::size_t count = data.positions.size() - first;

        if (attributes.contains("NORMAL"))
            for (Vec3 normal : Attribute(attributes, "NORMAL", count, kUp)) data.normals.push_back(normal * kMirror);
        // v is measured from the other edge of the picture, so 0 becomes 1.
        for (Vec2 uv : Attribute(attributes, "TEXCOORD_0", count, Vec2(0))) data.uvs.emplace_back(uv.x, 1 - uv.y);
        // Colours may have three or four components, and the reader insists on the exact width.
        // Three get an alpha of 1.
        if (attributes.contains("COLOR_0") && reader_.Width(attributes.at("COLOR_0")) == 3)
            for (Vec3 c : Attribute(attributes, "COLOR_0", count, Vec3(1))) data.colors.push_back(FromLinear({c, 1}));
        else
            for (Vec4 c : Attribute(attributes, "COLOR_0", count, Vec4(1))) data.colors.push_back(FromLinear(c));
        if (skinned) AddInfluences(attributes, count, data);
        AddTriangles(primitive, first, count, data);
        AddBlendShapes(primitive, first, count, data);
    }

    void AddTriangles(const tinygltf::Primitive& primitive, std::uint32_t first, std::size_t count, MeshData& data) {
        // A primitive without indices uses its vertices in order: 0, 1, 2 and so on.
        std::vector<std::uint32_t> indices(count);
        std::iota(indices.begin(), indices.end(), 0u);
        if (primitive.indices >= 0) indices = reader_.Integers(primitive.indices, 1);
        Require(indices.size() % 3 == 0, "a primitive's indices are not whole triangles");
        // Compared before `first` is added, so a triangle cannot borrow vertices from another
        // primitive. The list is not empty here, as the reader refuses empty accessors and `max`
        // needs an element.
        Require(std::ranges::max(indices) < count, "a triangle names a vertex that its primitive lacks");
        data.parts.push_back({static_cast<int>(data.indices.size()), static_cast<int>(indices.size())});
        // Front faces run counter-clockwise in glTF and clockwise in the engine, so the last two
        // corners change places. With `first` = 10, the triangle 0 1 2 becomes 10 12 11.
        for (std::size_t i = 0; i < indices.size(); i += 3)
            data.indices.insert(data.indices.end(),
                                {first + indices[i], first + indices[i + 2], first + indices[i + 1]});
    }

    void AddInfluences(const Attributes& attributes, std::size_t count, MeshData& data) {
        Require(attributes.contains("JOINTS_0"), "a skinned primitive has no joints");
        const auto joints = reader_.Integers(attributes.at("JOINTS_0"), 4);
        Require(joints.size() == count * 4, "a primitive's attributes differ in length");
        // Without weights, a vertex follows its first joint entirely.
        const auto weights = Attribute(attributes, "WEIGHTS_0", count, Vec4(1, 0, 0, 0));
        for (std::size_t vertex = 0; vertex < count; ++vertex) {
            const Vec4 given = glm::clamp(weights[vertex], 0.f, 1.f);
            const float total = given.x + given.y + given.z + given.w;
            std::array order{0, 1, 2, 3};
            // Strongest first, with ties in the file's order. Zeros come last, so the loop below
            // can stop at the first one.
            std::ranges::sort(order, {}, [&](int i) { return std::pair(-given[i], i); });
            auto& influence = data.influences.emplace_back();
            // Weights are scaled to add up to 1: from 0, 0.6, 0, 0.2 the order is 1, 3, 0, 2, the
            // total 0.8, and 0.75 and 0.25 are stored. If all are 0, the loop does not run,
            // nothing is divided by 0 and the influence keeps its defaults. The joint of a zero
            // weight is not checked, as it is not used.
            for (int i = 0; i < 4 && given[order[i]] > 0; ++i) {
                const std::uint32_t joint = joints[vertex * 4 + order[i]];
                Require(joint < data.bindPoses.size(), "a vertex names a bone that the skin lacks");
                influence.bones[i] = static_cast<std::uint16_t>(joint);
                influence.weights[i] = given[order[i]] / total;
            }
        }
    }

    void AddBlendShapes(const tinygltf::Primitive& primitive, std::uint32_t first, std::size_t count, MeshData& data) {
        Require(primitive.targets.size() <= kMostBlendShapes, "a mesh has too many morph targets");
        // The added 1 keeps the width above 0 when there are no targets.
        reader_.Charge(count, primitive.targets.size() + 1);
        // Target n of each primitive goes into the mesh's shape n. The list grows to the longest
        // and does not shrink for a primitive with fewer.
        data.blendShapes.resize(std::max(data.blendShapes.size(), primitive.targets.size()));
        for (std::size_t shape = 0; shape < primitive.targets.size(); ++shape) {
            const auto positions = Attribute(primitive.targets[shape], "POSITION", count, Vec3(0));
            const auto normals = Attribute(primitive.targets[shape], "NORMAL", count, Vec3(0));
            // Only vertices that move or turn their normal are stored, each with its number in the
            // mesh.
            for (std::uint32_t i = 0; i < count; ++i)
                if (positions[i] != Vec3(0) || normals[i] != Vec3(0))
                    data.blendShapes[shape].offsets.push_back(
                        {first + i, positions[i] * kMirror, normals[i] * kMirror});
        }
    }

    Material ReadMaterial(int index) {
        // A primitive without a material has a negative index and gets the defaults.
        if (index < 0) return {};
        const auto& given = At(file_.materials, index, "material");
        const auto& pbr = given.pbrMetallicRoughness;
        Material material{.name = given.name,
                          .shading = given.extensions.contains("KHR_materials_unlit") ? Shading::Unlit : Shading::Toon,
                          .baseColor = FromLinear(FromNumbers(pbr.baseColorFactor, Vec4(1))),
                          .cutoff = static_cast<float>(Clamp(given.alphaCutoff, 0, 2)),
                          .doubleSided = given.doubleSided};
        // Any other mode leaves the default blend in place.
        if (given.alphaMode == "MASK") material.blend = BlendMode::Cutout;
        if (given.alphaMode == "BLEND") material.blend = BlendMode::Transparent;
        if (pbr.baseColorTexture.index >= 0)
            material.texture = ReadImage(At(file_.textures, pbr.baseColorTexture.index, "texture").source);

        // `Bind` lists the material's fields by name with their addresses. An entry of the same
        // name in the file's extras is parsed straight into the field, so it overrides what was
        // taken from glTF above. Extras that match no field are ignored.
        Fields fields;
        material.Bind(fields);
        for (const auto& field : fields.fields) {
            const std::string key(field.name);
            if (!given.extras.Has(key)) continue;
            if (!field.type->parse(field.address, AsText(given.extras.Get(key)), source_ ? *source_ : BuiltIn()))
                throw std::invalid_argument(Format("the material \"{0}\" has a bad {1}", given.name, key));
        }
        return material;
    }

    Ref<Texture> ReadImage(int index) {
        const auto& image = At(file_.images, index, "image");
        // A reference into the cache: assigning to it below also stores the texture for the next
        // material that uses this image.
        auto& texture = textures_[index];
        if (texture) return texture;
        if (IsEmbedded(image))
            return texture = MakeRef<Texture>(DecodePicture(EmbeddedBytes(image), Format("image {0}", index)));
        const std::string path = PathOf(image);
        // With no source, or when it has no such picture, the texture stays null and the import
        // fails on the next line.
        if (source_) texture = source_->Load<Texture>(path);
        if (!texture) throw std::invalid_argument(Format("the picture \"{0}\" is missing", path));
        return texture;
    }

    Ref<AnimationClip> ReadClip(const tinygltf::Animation& animation) {
        auto clip = MakeRef<AnimationClip>();
        clip->name = animation.name;
        clip->loop = Flag(Extra(animation.extras, "loop"), false);
        // The infinities let the first channel set both. If no channel counts, `end - begin` is
        // negative infinity and the length becomes 0.
        float begin = INFINITY, end = -INFINITY;
        for (const auto& channel : animation.channels) {
            // A channel for no node, or for one outside the scene, has nothing to move.
            if (channel.target_node < 0 || At(partOf_, channel.target_node, "node") < 0) continue;
            const Model::Part& part = model_.parts[partOf_[channel.target_node]];
            const auto& sampler = At(animation.samplers, channel.sampler, "animation sampler");
            AnimationClip::Channel keys{.node = part.name,
                                        .times = reader_.Floats(sampler.input, 1),
                                        .stepped = sampler.interpolation == "STEP"};
            ChargeBytes(1, sizeof keys + part.name.size());
            // Equal times are allowed. The next two lines depend on this order, and on there being
            // at least one time, which the reader guarantees.
            Require(std::ranges::is_sorted(keys.times), "an animation's times do not rise");
            // Measured before the channel is examined, so one that is dropped for having no effect
            // still counts towards the clip's length.
            begin = std::min(begin, keys.times.front());
            end = std::max(end, keys.times.back());
            if (channel.target_path == "weights")
                AddShapeChannels(sampler, part, keys, *clip);
            else if (ReadPoseKeys(sampler, channel.target_path, part.rest, keys))
                clip->channels.push_back(std::move(keys));
        }
        // Blender counts its frames from 1, and an action may lie anywhere. Measured from 0, a loop would stand still
        // in every round.
        clip->length = std::max(end - begin, 0.f);
        // Channels that run from 0.5 to 2.5 then run from 0 to 2, in a clip of length 2. This
        // waits until all are read, because a later channel may start earlier.
        for (auto& channel : clip->channels)
            for (float& time : channel.times) time -= begin;
        return clip;
    }

    /// `width` numbers for each of the times, to which a cubic spline adds more.
    std::vector<float> KeyValues(const tinygltf::AnimationSampler& sampler, int accessorWidth, std::size_t width,
                                 std::vector<float>& times) {
        const auto values = reader_.Floats(sampler.output, accessorWidth);
        const bool cubic = sampler.interpolation == "CUBICSPLINE";
        // Ten rotation keys need 40 numbers, or 120 in a cubic spline, where each key has a
        // tangent on either side of its value.
        Require(values.size() == times.size() * width * (cubic ? 3 : 1),
                "an animation's times and values differ in number");
        // Sampling replaces `times` as well, so callers must count the keys only after this call.
        return cubic ? SampleSpline(values, width, times) : values;
    }

    /// Turns keys of an incoming tangent, a point and an outgoing tangent into points that straight lines can join.
    std::vector<float> SampleSpline(const std::vector<float>& spline, std::size_t width, std::vector<float>& times) {
        // A span of 0.5 seconds gets 15 steps. One of 2 seconds would get 60 and is held to 32,
        // which keeps a long span from filling memory.
        constexpr int kSamplesPerSecond = 30, kMostSteps = 32;
        // Takes the original times and leaves an empty list for the samples.
        const auto keyTimes = std::exchange(times, {});
        const auto keyOf = [&](std::size_t key, std::size_t component) {
            // A key holds all incoming tangents, then all values, then all outgoing tangents. With
            // a width of 3, component 1 of key 2 has its tangent at 2 * 9 + 1 = 19, its value at
            // 22 and the outgoing tangent at 25.
            const float* in = &spline[key * 3 * width + component];
            return Curve::Key{keyTimes[key], in[width], in[0], in[2 * width]};
        };
        std::vector<float> values;
        for (std::size_t key = 0; key < keyTimes.size(); ++key) {
            // The last key is its own successor: its span is 0, and its single step adds the final
            // time. Other spans leave out their end, which the next key supplies, so no sample is
            // doubled.
            const std::size_t next = std::min(key + 1, keyTimes.size() - 1);
            const float span = keyTimes[next] - keyTimes[key];
            const int steps = Clamp(RoundToInt(span * kSamplesPerSecond), 1, kMostSteps);
            reader_.Charge(steps, width);
            for (int step = 0; step < steps; ++step) {
                times.push_back(keyTimes[key] + span * static_cast<float>(step) / static_cast<float>(steps));
                for (std::size_t i = 0; i < width; ++i)
                    values.push_back(Curve{{keyOf(key, i), keyOf(next, i)}}.Evaluate(times.back()));
            }
        }
        return values;
    }

    /// False when the channel has no effect.
    bool ReadPoseKeys(const tinygltf::AnimationSampler& sampler, const std::string& path, const Pose& rest,
                      AnimationClip::Channel& keys) {
        if (path != "translation" && path != "rotation" && path != "scale") return false;
        const int width = path == "rotation" ? 4 : 3;
        const auto values = KeyValues(sampler, width, width, keys.times);
        keys.property = path == "rotation" ? Property::Rotation
                        : path == "scale"  ? Property::Scale
                                           : Property::Position;
        // A rest scale of 0 is replaced by 1 in that component, since the keys are divided by it.
        const Vec3 restScale = glm::mix(rest.scale, Vec3(1), glm::equal(rest.scale, Vec3(0)));
        // Positions become offsets from the rest pose and scales become factors of it, while
        // rotations stay absolute. At a rest scale of 2, a key of 3 is stored as 1.5.
        for (std::size_t key = 0; key < keys.times.size(); ++key) {
            const float* value = &values[key * width];
            if (keys.property == Property::Rotation)
                keys.values.push_back(glm::make_vec4(value) * kMirrorRotation);
            else if (keys.property == Property::Position)
                keys.values.emplace_back(glm::make_vec3(value) * kMirror - rest.position, 0);
            else
                keys.values.emplace_back(glm::make_vec3(value) / restScale, 0);
        }
        constexpr float kExportNoise = 1e-5f;
        // A position or scale that stays at rest is dropped. A rotation is compared with zero,
        // from which a unit quaternion is far away, so rotations are kept even when they do not
        // change.
        const Vec4 atRest = keys.property == Property::Scale ? Vec4(1, 1, 1, 0) : Vec4(0);
        return std::ranges::any_of(keys.values,
                                   [&](Vec4 value) { return glm::distance(value, atRest) > kExportNoise; });
    }

    // Splits one glTF channel, which drives all shapes together, into a channel for each shape.
    // `keys` is a copy of its own, reused from shape to shape.
    void AddShapeChannels(const tinygltf::AnimationSampler& sampler, const Model::Part& part,
                          AnimationClip::Channel keys, AnimationClip& clip) {
        const std::size_t shapes = part.mesh ? part.mesh->Data().blendShapes.size() : 0;
        const auto values = KeyValues(sampler, 1, shapes, keys.times);
        // Each shape's channel carries a full copy of the times, which can far exceed the data in
        // the file, so it is charged before any is made.
        ChargeBytes(shapes, sizeof keys + keys.node.size() + keys.times.size() * (sizeof(Vec4) + sizeof(float)));
        keys.property = Property::Shape;
        keys.values.resize(keys.times.size());
        for (std::size_t shape = 0; shape < shapes; ++shape) {
            keys.shape = static_cast<int>(shape);
            // Values lie key by key: with 4 shapes, key 2 of shape 1 is at 2 * 4 + 1 = 9.
            for (std::size_t key = 0; key < keys.times.size(); ++key)
                keys.values[key].x = values[key * shapes + shape] * kShapeWeightScale;
            clip.channels.push_back(keys);
        }
    }

    // Must stay ahead of `reader_`, which keeps a reference to it, and of `partOf_`, which takes
    // its size from it: members are initialised in the order of declaration.
    const tinygltf::Model file_;
    gltf::AccessorReader reader_;
    AssetSource* source_;
    std::string folder_;
    /// For each of the file's nodes; -1 when it is not in the scene.
    std::vector<int> partOf_;
    std::map<std::pair<int, int>, Ref<Mesh>> meshes_;
    // Holds the default material too, under the negative index of primitives that name none.
    std::map<int, Material> materials_;
    std::map<int, Ref<Texture>> textures_;
    Model model_;
};

}  // namespace

Ref<Model> Model::Parse(std::string_view glb, const std::string& file, AssetSource* source, std::string_view folder) {
    try {
        // The catch covers all standard exceptions, so failures of the parser, of a picture or of
        // memory also come out as a `LoadError` that names the file.
        return MakeRef<Model>(Importer(glb, source, folder).Import());
    } catch (const std::exception& problem) {
        throw LoadError(Format("{0}: bad model: {1}", file, problem.what()));
    }
}

}  // namespace engine
