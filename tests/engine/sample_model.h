#pragma once

#include <cstring>

#include "engine/assets/picture.h"
#include "tests/support/engine_test.h"

MATCHER_P(IsNear, expected, "") {
    *result_listener << "(" << arg.x << ", " << arg.y << ", " << arg.z << ")";
    return glm::distance(arg, expected) < 1e-3f;
}

/// A binary glTF file small enough to read, and to damage by replacing a piece of its JSON.
///
/// "Flag" is a unit square at x 1..2, y 0..1 in glTF's axes, facing +z, red above and blue below. Its top edge is
/// skinned to "Tip", a child of "Hips". The morph target "face.wide" moves its outer edge out by 1. The animation
/// "Lift" raises "Hips" by 2 and turns it a quarter about y in 2 seconds, and has a scale channel that never moves. It
/// begins at `firstKey`.
/// The last two accessors are spare cubic splines: a translation that overshoots, and a weight from 0 to 0.5.
class SampleModel {
public:
    std::string json = R"({"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0,2]}],
"extensionsRequired":["KHR_lights_punctual"],
"nodes":[{"name":"Hips","translation":[0,0.5,0],"children":[1]},{"name":"Tip","translation":[1,0.5,0]},
  {"name":"Flag","mesh":0,"skin":0}],
"meshes":[{"extras":{"targetNames":["face.wide"]},"primitives":[{"indices":4,"material":0,"targets":[{"POSITION":6}],
  "attributes":{"POSITION":0,"TEXCOORD_0":1,"JOINTS_0":2,"WEIGHTS_0":3}}]}],
"skins":[{"joints":[0,1],"inverseBindMatrices":5}],
"materials":[{"name":"cloth","pbrMetallicRoughness":{"baseColorTexture":{"index":0}},"extras":{"shading":"unlit"}}],
"textures":[{"source":0}],"images":[{"uri":"flag.png"}],
"animations":[{"name":"Lift","extras":{"loop":true},
  "samplers":[{"input":7,"output":8},{"input":7,"output":9},{"input":7,"output":10}],
  "channels":[{"sampler":0,"target":{"node":0,"path":"translation"}},{"sampler":1,"target":{"node":0,"path":"rotation"}},
    {"sampler":2,"target":{"node":0,"path":"scale"}}]}],
"accessors":[{"bufferView":0,"componentType":5126,"count":4,"type":"VEC3"},
  {"bufferView":1,"componentType":5126,"count":4,"type":"VEC2"},
  {"bufferView":2,"componentType":5121,"count":4,"type":"VEC4"},
  {"bufferView":3,"componentType":5121,"normalized":true,"count":4,"type":"VEC4"},
  {"bufferView":4,"componentType":5123,"count":6,"type":"SCALAR"},
  {"bufferView":5,"componentType":5126,"count":2,"type":"MAT4"},
  {"componentType":5126,"count":4,"type":"VEC3",
   "sparse":{"count":2,"indices":{"bufferView":4,"byteOffset":2,"componentType":5123},"values":{"bufferView":6}}},
  {"bufferView":7,"componentType":5126,"count":2,"type":"SCALAR"},
  {"bufferView":8,"componentType":5126,"count":2,"type":"VEC3"},
  {"bufferView":9,"componentType":5126,"count":2,"type":"VEC4"},
  {"bufferView":10,"componentType":5126,"count":2,"type":"VEC3"},
  {"bufferView":11,"componentType":5126,"count":6,"type":"VEC3"},
  {"bufferView":11,"componentType":5126,"count":6,"type":"SCALAR"}],)";

    SampleModel(float firstKey = 0.5f) {
        Add<float>({1, 0, 0, 2, 0, 0, 2, 1, 0, 1, 1, 0});
        Add<float>({0, 1, 1, 1, 1, 0, 0, 0});
        Add<std::uint8_t>({0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0});
        Add<std::uint8_t>({255, 0, 0, 0, 255, 0, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0});
        Add<std::uint16_t>({0, 1, 2, 0, 2, 3});
        Add<float>(
            {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -0.5f, 0, 1, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1});
        Add<float>({1, 0, 0, 1, 0, 0});
        Add<float>({firstKey, firstKey + 2});
        Add<float>({0, 0.5f, 0, 0, 2.5f, 0});
        Add<float>({0, 0, 0, 1, 0, 0.7071068f, 0, 0.7071068f});
        Add<float>({1, 1, 1, 1, 1, 1});
        Add<float>({9, 0, 0, 0, 0.5f, 0, 0, 4, 0, 0, 0, 0, 0, 2.5f, 0, 9, 9, 9});
        json += Format(R"("bufferViews":[{0}],"buffers":[{{"byteLength":{1}}}]}})", engine::Join(views_, ","),
                       data_.size());
    }

    Bytes Glb() const {
        const Bytes chunks =
            Chunk("JSON", json + std::string(3 - (json.size() + 3) % 4, ' ')) + Chunk({"BIN", 4}, data_);
        return "glTF" + Word(2) + Word(chunks.size() + 12) + chunks;
    }

    /// Holds "flag.glb", its picture and `more`.
    Ref<engine::AssetSource> Pack(std::map<std::string, Bytes> more = {}) const {
        engine::Picture picture(1, 8);
        for (int y = 0; y < picture.height; ++y) picture.At(0, y)[y < 4 ? 0 : 2] = picture.At(0, y)[3] = 255;
        more.insert({{"flag.glb", Glb()}, {"flag.png", engine::EncodePng(picture)}});
        return MakePack(more);
    }

private:
    static Bytes Word(std::uint32_t value) { return Bytes(reinterpret_cast<const char*>(&value), sizeof value); }
    static Bytes Chunk(Bytes type, const Bytes& content) { return Word(content.size()) + type + content; }

    template <class T>
    void Add(const std::vector<T>& values) {
        const std::size_t size = values.size() * sizeof(T);
        views_.push_back(Format(R"({{"buffer":0,"byteOffset":{0},"byteLength":{1}}})", data_.size(), size));
        data_.append(reinterpret_cast<const char*>(values.data()), size);
    }

    Bytes data_;
    std::vector<std::string> views_;
};
