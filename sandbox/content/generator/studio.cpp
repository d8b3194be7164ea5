/*
 * Poses models and draws them in software. SkinMatrices turns a pose into one matrix per bone, and
 * Studio::Add uses these to bake pose and blend shapes into its own copies of the surfaces.
 * Studio::Take then runs the copies through a Film made for the shot, which moves triangles into
 * view space, cuts them at the near plane, fills them with a depth test and finally averages the
 * samples into pixels.
 */
#include "sandbox/content/generator/studio.h"

#include <algorithm>

namespace content {
namespace {

// Samples along each side of a pixel, so 2 means four samples a pixel.
constexpr int kSamples = 2;
// Clipping here keeps every depth positive, which the division by z in Fill relies on.
constexpr float kNear = 0.1f;

// Blends the four texels around `uv`, whose centres lie at half steps. The upper clamp leaves room
// for the neighbour: at width 256 the position stops at 254.999, so the cell is 254 and its
// neighbour 255. Coordinates outside 0..1 take the edge colour. The picture has to be at least 2
// texels each way.
Vec4 Sample(const engine::Picture& picture, Vec2 uv) {
    const Vec2 size(picture.width, picture.height);
    const Vec2 at = glm::clamp(uv * size - 0.5f, Vec2(0), size - 1.001f);
    const glm::ivec2 cell(at);
    const auto texel = [&](int dx, int dy) {
        const auto* p = &picture.pixels[((cell.y + dy) * picture.width + cell.x + dx) * 4];
        return Vec4(p[0], p[1], p[2], p[3]);
    };
    const Vec2 f = at - Vec2(cell);
    return glm::mix(glm::mix(texel(0, 0), texel(1, 0), f.x), glm::mix(texel(0, 1), texel(1, 1), f.x), f.y) / 255.f;
}

Vec4 Shade(const Material& material, const Vertex& at) {
    static const Vec3 kToLight = glm::normalize(Vec3(0.45f, 0.55f, 0.7f));
    const Vec4 color = Vec4(at.color, 1) * (material.texture ? Sample(*material.texture, at.uv) : Vec4(1));
    if (material.shading == Material::Shading::Unlit) return color;
    // A narrow step makes two flat tones: below 0.12 the material's shade applies in full, above
    // 0.24 not at all. Normals stay in the set's space, so the light does not turn with the
    // camera.
    const float lit = glm::smoothstep(0.12f, 0.24f, glm::dot(glm::normalize(at.normal), kToLight));
    return color * Vec4(glm::mix(material.Shade(), kWhite, lit), 1);
}

/// A depth-buffered canvas of premultiplied colours.
class Film {
public:
    // The focus is the number of samples that one unit covers at depth 1: for 512 rows and 20
    // degrees, 256 / tan(10°), or about 1452.
    explicit Film(const Shot& shot)
        : shot_(shot),
          width_(shot.width * kSamples),
          height_(shot.height * kSamples),
          colors_(width_ * height_, Vec4(0)),
          nearness_(width_ * height_),
          toView_(glm::inverse(engine::LookRotation(shot.target - shot.eye))),
          focus_(height_ / 2.f / std::tan(shot.fieldOfView * engine::kDegToRad / 2)) {}

    void Draw(const Surface& surface, bool asOutline) {
        std::vector<Vertex> seen = surface.vertices;
        for (Vertex& vertex : seen) {
            // An outline is the same surface swollen along its normals, of which Fill keeps only
            // the back faces, so it shows as a rim. The shift comes before the view transform
            // because the normals are not turned into view space.
            if (asOutline) vertex.position += vertex.normal * surface.material.outline;
            vertex.position = toView_ * (vertex.position - shot_.eye);
        }
        for (std::size_t i = 0; i < surface.indices.size(); i += 3)
            Clip({seen[surface.indices[i]], seen[surface.indices[i + 1]], seen[surface.indices[i + 2]]},
                 surface.material, asOutline);
    }

    engine::Picture Develop() const {
        engine::Picture picture(shot_.width, shot_.height);
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                Vec4 sum(0);
                for (int i = 0; i < kSamples * kSamples; ++i)
                    sum += colors_[(y * kSamples + i / kSamples) * width_ + x * kSamples + i % kSamples];
                // An untouched pixel is left as the picture was created, which also avoids
                // dividing by zero.
                if (sum.a == 0) continue;
                // Dividing by the summed alpha undoes the premultiplication. Two red samples out
                // of four sum to (2, 0, 0, 2), which gives full red at alpha 0.5.
                const Vec4 color = glm::clamp(Vec4(Vec3(sum) / sum.a, sum.a / (kSamples * kSamples)), 0.f, 1.f);
                for (int c = 0; c < 4; ++c) picture.At(x, y)[c] = static_cast<std::uint8_t>(color[c] * 255 + 0.5f);
            }
        return picture;
    }

private:
    using Corners = std::array<Vertex, 3>;

    // Mixes what drawing needs, by weights that sum to 1. Bone weights are left out, as
    // Studio::Add has already applied them.
    static Vertex Blend(const Corners& c, Vec3 w) {
        const auto mix = [&](auto field) { return c[0].*field * w.x + c[1].*field * w.y + c[2].*field * w.z; };
        return {mix(&Vertex::position), mix(&Vertex::normal), mix(&Vertex::uv), mix(&Vertex::color)};
    }

    // Walks the edges and keeps what lies beyond the near plane: nothing, three corners or four,
    // drawn as a fan of up to two triangles.
    void Clip(const Corners& corners, const Material& material, bool asOutline) {
        std::array<Vertex, 4> kept;
        int count = 0;
        for (int i = 0; i < 3; ++i) {
            const Vertex &from = corners[i], &to = corners[(i + 1) % 3];
            if (from.position.z >= kNear) kept.at(count++) = from;
            if ((from.position.z >= kNear) == (to.position.z >= kNear)) continue;
            // How far along the edge the plane lies: from z 0.3 to z -0.1 it is -0.2 / -0.4 = 0.5.
            // Both ends lie on different sides here, so the divisor is not zero.
            const float t = (kNear - from.position.z) / (to.position.z - from.position.z);
            kept.at(count++) = Blend({from, to, to}, {1 - t, t, 0});
        }
        for (int i = 2; i < count; ++i) Fill({kept[0], kept[i - 1], kept[i]}, material, asOutline);
    }

    void Fill(const Corners& corners, const Material& material, bool asOutline) {
        std::array<Vec2, 3> p;
        Vec3 inverseDepth;
        for (int i = 0; i < 3; ++i) {
            inverseDepth[i] = 1 / corners[i].position.z;
            // The y axis is flipped because rows count downwards.
            p[i] = Vec2(width_, height_) / 2.f + Vec2(corners[i].position) * Vec2(focus_, -focus_) * inverseDepth[i];
        }
        const auto edge = [](Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); };
        const float area = edge(p[0], p[1], p[2]);
        const bool front = area > 0;
        // Flat triangles have to go before the division by `area` below.
        if (area == 0 || (asOutline ? front : !front && !material.doubleSided)) return;

        const Vec2 limit(width_ - 1, height_ - 1);
        const glm::ivec2 low(glm::clamp(glm::min(p[0], glm::min(p[1], p[2])), Vec2(0), limit));
        const glm::ivec2 high(glm::clamp(glm::max(p[0], glm::max(p[1], p[2])), Vec2(0), limit));
        for (int y = low.y; y <= high.y; ++y)
            for (int x = low.x; x <= high.x; ++x) {
                const Vec2 at(x + 0.5f, y + 0.5f);
                // Dividing by the signed area makes the weights positive inside the triangle for
                // either winding.
                Vec3 w = Vec3(edge(p[1], p[2], at), edge(p[2], p[0], at), edge(p[0], p[1], at)) / area;
                // The small tolerance keeps rounding from opening gaps along edges that triangles
                // share.
                if (w.x < -1e-5f || w.y < -1e-5f || w.z < -1e-5f) continue;
                // Weighting by 1 / depth makes the blend correct in perspective; the sum is the
                // pixel's own 1 / depth, by which the weights are divided again for shading.
                w *= inverseDepth;
                const float nearness = w.x + w.y + w.z;
                const int pixel = y * width_ + x;
                if (nearness <= nearness_[pixel]) continue;
                const Vec4 color =
                    asOutline ? Vec4(material.outlineColor, 1) : Shade(material, Blend(corners, w / nearness));
                // Mixing towards alpha 1 keeps the colour premultiplied: red at alpha 0.5 over
                // nothing leaves (0.5, 0, 0, 0.5).
                colors_[pixel] = glm::mix(colors_[pixel], Vec4(Vec3(color), 1), material.blended ? color.a : 1.f);
                if (!material.blended) nearness_[pixel] = nearness;
            }
    }

    Shot shot_;
    int width_, height_;
    std::vector<Vec4> colors_;
    // Holds 1 / depth, so larger is closer, and the initial 0 stands for infinitely far.
    std::vector<float> nearness_;
    Quat toView_;
    float focus_;
};

}  // namespace

// Parents have to come before their children in `model.bones`, since a child multiplies its
// parent's finished matrix.
std::vector<Mat4> SkinMatrices(const Model& model, const Pose& pose, const Mat4& root) {
    std::vector<Mat4> matrices;
    for (const Bone& bone : model.bones) {
        const auto posed = pose.find(bone.name);
        const BonePose change = posed == pose.end() ? BonePose() : posed->second;
        // Read from the right: the joint moves to the origin, is scaled and turned there, and goes
        // back with its offset. Bone positions are therefore in model space, not relative to the
        // parent.
        matrices.push_back((bone.parent < 0 ? root : matrices.at(bone.parent)) *
                           engine::Compose(bone.position + change.offset, change.rotation, change.scale) *
                           engine::Compose(-bone.position, BonePose().rotation, Vec3(1)));
    }
    // A model without bones still gets one matrix, so that bone index 0 works.
    if (matrices.empty()) matrices.push_back(root);
    return matrices;
}

void Studio::Add(const Model& model, const std::vector<Mat4>& skin, const std::map<std::string, int>& shapes) {
    for (const Mesh& mesh : model.meshes)
        for (const Surface& source : mesh.surfaces) {
            Surface& surface = surfaces_.emplace_back(Surface{source.material, source.vertices, source.indices});
            for (std::size_t shape = 0; shape < source.shapes.size(); ++shape) {
                const std::string& name = mesh.shapeNames.at(shape);
                // "face.smile" is looked up as "smile". Without a dot, npos + 1 wraps to 0 and the
                // whole name is used.
                const auto weight = shapes.find(name.substr(name.find('.') + 1));
                if (weight == shapes.end()) continue;
                // Shape offsets are relative to the rest position, so they are added before the
                // skinning below.
                for (std::size_t i = 0; i < surface.vertices.size(); ++i)
                    surface.vertices[i].position += source.shapes[shape][i] * (weight->second / 100.f);
            }
            for (Vertex& vertex : surface.vertices) {
                Mat4 matrix(0);
                // All four slots are looked up, even those with a share of 0, so their bone
                // indices have to be valid too.
                for (int i = 0; i < 4; ++i) matrix += skin.at(vertex.weights.bones[i]) * vertex.weights.shares[i];
                vertex.position = Vec3(matrix * Vec4(vertex.position, 1));
                vertex.normal = engine::Normalize(Vec3(matrix * Vec4(vertex.normal, 0)));
            }
        }
}

engine::Picture Studio::Take(const Shot& shot) const {
    Film film(shot);
    // Opaque surfaces go first, because blended ones test depth without writing it. Blended ones
    // mix in the order in which they were added.
    for (const bool blended : {false, true})
        for (const Surface& surface : surfaces_) {
            if (surface.material.blended != blended) continue;
            film.Draw(surface, false);
            if (surface.material.outline > 0) film.Draw(surface, true);
        }
    return film.Develop();
}

}  // namespace content
