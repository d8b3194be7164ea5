/*
 * Turns the word lists of data/furniture.txt into models. Workshop splits the text into named
 * lists of lines, and Build runs one list through a fresh Joiner. There a line changes the state
 * that later lines draw with (part, yaw, colours), pulls in another list, or draws, perhaps
 * several times under different frames. So the order of lines matters: a colour or a part holds
 * until the next one, even across a list that was pulled in. Light is mixed into the vertex
 * colours, since the material is unlit.
 */
#include "sandbox/content/generator/furniture.h"

#include "sandbox/content/generator/output.h"
#include "sandbox/content/generator/sculptor.h"

namespace content {
namespace {

using engine::kForward;
using engine::kUp;
using Words = std::span<const std::string>;

constexpr Quat kNoTurn{1, 0, 0, 0};

// The words after a line's first, parsed only when asked for. A missing word throws just as a
// malformed one does, so shapes needn't count their numbers.
struct Numbers {
    float operator[](std::size_t index) const {
        const auto value = index < words.size() ? engine::ParseFloat(words[index]) : std::nullopt;
        if (!value) throw std::runtime_error("a number is missing");
        return *value;
    }
    Vec3 Point(std::size_t index) const { return {(*this)[index], (*this)[index + 1], (*this)[index + 2]}; }
    Vec3 PointOr(std::size_t index, Vec3 otherwise) const {
        return index + 2 < words.size() ? Point(index) : otherwise;
    }

    Words words;
};

Mat4 Turn(float yaw) { return engine::Compose({}, engine::Euler(0, yaw, 0), Vec3(1)); }

class Joiner {
public:
    explicit Joiner(const std::map<std::string, Workshop::Lines>& models) : models_(models) {}

    void Follow(const std::string& name) {
        const auto lines = models_.find(name);
        if (lines == models_.end()) throw std::runtime_error(fmt::format("There is no furniture \"{}\"", name));
        for (const auto& line : lines->second) {
            try {
                Do(line, Turn(yaw_));
            } catch (const std::runtime_error& error) {
                // Lists that use one another add to the message once per level, so it leads from
                // the outermost name to the faulty line.
                throw std::runtime_error(fmt::format("{}, \"{}\": {}", name, engine::Join(line, " "), error.what()));
            }
        }
    }

    Model model;

private:
    void Do(Words line, const Mat4& frame) {
        if (line.empty()) throw std::runtime_error("a shape is missing");
        const std::string& word = line[0];
        const Numbers n{line.subspan(1)};
        if (word.starts_with('#') || word == "glow") {
            glows_ = word == "glow";
            colors_.clear();
            for (const auto& color : line.subspan(glows_)) colors_.push_back(Hex(color));
            shapes_ = 0;
        } else if (word == "use" && line.size() == 2) {
            // The frame isn't passed on: the other list draws by the part's yaw alone. The
            // colours, part and yaw it sets stay set afterwards.
            Follow(line[1]);
        } else if (word == "part") {
            // Read first, so that a line without a name or a yaw throws before line[1] is touched.
            const float yaw = n[1];
            BeginPart(line[1], yaw);
        } else if (word == "shadow") {
            AddShadow(n[0], n[1]);
        } else if (word == "x" || word == "z") {
            // The rest is a line of its own, so prefixes nest: one that starts with `x z box`
            // draws four boxes.
            Do(n.words, frame);
            Do(n.words, frame * engine::Compose({}, kNoTurn, word == "x" ? Vec3(-1, 1, 1) : Vec3(1, 1, -1)));
        } else if (word == "row") {
            const Vec3 step = n.Point(1);
            // For `row 3 0.5 0 0 box ...` the copies stand at x 0, 0.5 and 1. Reading the step has
            // proved that five words exist, so the rest is at worst empty, which the nested call
            // reports.
            for (float i = 0; i < n[0]; ++i) Do(line.subspan(5), frame * engine::Compose(step * i, kNoTurn, Vec3(1)));
        } else if (word == "round") {
            for (float i = 0; i < n[0]; ++i) Do(line.subspan(2), frame * Turn(360 * i / n[0]));
        } else {
            AddShape(word, n, frame);
        }
    }

    // A wall's collider carries the yaw itself, because the node isn't turned: for the shapes, the
    // yaw goes into the vertices.
    void BeginPart(const std::string& name, float yaw) {
        yaw_ = yaw;
        surface_ = &model.AddMesh(name).Add({.name = "keepPaint", .shading = Material::Shading::Unlit});
        if (name.starts_with("wall"))
            model.components += fmt::format(
                "    <At node=\"{}\"><BoxCollider rotation=\"0 {} 0\" center=\"0 2 -4.1\" extent=\"8.4 4 "
                "0.2\"/></At>\n",
                name, yaw);
    }

    void AddShadow(float width, float depth) {
        static const Texture kPatch =
            Rasterize(32, 32,
                      R"svg(<radialGradient id="g"><stop offset=".45" stop-color="#281838" stop-opacity=".34"/>)svg"
                      R"svg(<stop offset="1" stop-color="#281838" stop-opacity="0"/></radialGradient>)svg"
                      R"svg(<rect width="32" height="32" fill="url(#g)"/>)svg");
        Sculptor s(model.AddMesh("shadow").Add(
            {.name = "keepShadow", .texture = kPatch, .shading = Material::Shading::Unlit, .blended = true}));
        // Above the carpets.
        s.Sheet(
            1, 1, [&](float u, float v) { return Vec3((u - 0.5f) * width, 0.014f, (v - 0.5f) * depth); }, kUp);
    }

    Rgb Lit(Rgb color, Vec3 normal) const {
        if (glows_) return color;
        const float light = Ramp(-0.7f, 0.8f, glm::dot(normal, glm::normalize(Vec3(0.3f, 0.75f, 0.55f))));
        return Darken(color, 0.42f * (1 - light));
    }

    void AddShape(const std::string& shape, const Numbers& n, const Mat4& frame) {
        if (!surface_) BeginPart("body", 0);
        Sculptor s(*surface_);
        s.frame = frame;
        // Copies of a mirrored or repeated shape count too: with two colours, the boxes of a row
        // alternate between them.
        const Rgb color = colors_.at(shapes_++ % colors_.size());
        s.paint = [&](Vertex& vertex) { vertex.color = Lit(color, vertex.normal); };
        // Handled before the position is read, as a sky takes no numbers. The ball is inverted to
        // be seen from inside.
        if (shape == "sky") {
            s.paint = [&](Vertex& vertex) { vertex.color = Spline(colors_, Ramp(0.8f, 0.2f, vertex.uv.y)); };
            s.inverted = true;
            return s.Ball({}, Vec3(56), 20);
        }

        const Vec3 at = n.Point(0);
        // Wider shapes get more sides: a radius of 0.03 gives 6, 0.1 gives 10, 0.5 gives 14 and 1
        // gives 28.
        const auto sidesFor = [](float radius) {
            return radius < 0.05f ? 6 : radius < 0.2f ? 10 : radius < 0.8f ? 14 : 28;
        };
        if (shape == "box") {
            s.frame *= engine::Compose(at, engine::Euler(n.PointOr(6, Vec3(0))), Vec3(1));
            s.Box({}, n.Point(3));
        } else if (shape == "soft") {
            // The power of 0.3 pushes values towards 1, which makes a circle nearly square: 0.71
            // becomes 0.9.
            const auto squared = [](Vec3 v) { return glm::sign(v) * glm::pow(glm::abs(v) + 1e-9f, Vec3(0.3f)); };
            s.Sheet(12, 5, [&](float u, float v) {
                const Vec3 latitude = Around(180 * v);
                const Vec3 around = squared(Around(360 * u + 15));
                // Exactly 0 at the poles, where the power would swell a rounding error: 1e-7 would
                // become 0.008.
                const float girth = v == 0 || v == 1 ? 0 : squared(latitude).x;
                return at + Vec3(around.x * girth, squared(latitude).z, around.z * girth) * n.Point(3) / 2.f;
            });
        } else if (shape == "ball") {
            s.Ball(at, n.PointOr(3, Vec3(n[3])), std::min(sidesFor(n[3]), 14));
        } else if (shape == "rod" || shape == "gem") {
            const Vec3 to = n.Point(3), inward = (to - at) * 0.001f;
            // A tube that runs nearly along z needs another reference, as one parallel to its axis
            // gives no direction across it.
            const Vec3 front = std::abs(glm::normalize(to - at).z) > 0.9f ? kUp : kForward;
            s.faceted = shape == "gem";
            // A gem swells from 0.4 of its radius to the whole at 70 percent of its length, then
            // ends in a point. A rod reaches its radius within a thousandth of its length, which
            // closes it with nearly flat caps.
            if (s.faceted)
                s.Tube({{at, n[6] * 0.4f}, {glm::mix(at, to, 0.7f), n[6]}, {to, 0}}, 5, front);
            else
                s.Tube({{at, 0}, {at + inward, n[6]}, {to - inward, n[6]}, {to, 0}}, sidesFor(n[6]), front);
        } else if (shape == "ring") {
            s.Ring(at, glm::normalize(n.Point(3)), n[6], n[7], sidesFor(n[6]) + 4);
        } else if (shape == "star") {
            s.Blade(at, StarOutline(5, n[3], n[3] * 0.45f), n[3] * 0.12f);
        } else if (shape == "lathe") {
            AddLathe(s, at, n, sidesFor);
        } else if (shape == "panel") {
            // Two colours are blended along uv.y instead of taking turns. The added `kUp * 0.4f`
            // brightens upright panels: for a normal of +z the product with the light's direction
            // grows from 0.56 to 0.87, past the ramp's 0.8.
            if (colors_.size() == 2)
                s.paint = [&](Vertex& vertex) {
                    vertex.color = Lit(glm::mix(colors_[0], colors_[1], vertex.uv.y), vertex.normal + kUp * 0.4f);
                };
            else
                s.paint = [&](Vertex& vertex) { vertex.color = Lit(color, vertex.normal + kUp * 0.4f); };
            s.Sheet(
                1, 1, [&](float u, float v) { return at + Vec3((u - 0.5f) * n[3], (v - 0.5f) * n[4], 0); }, kForward);
        } else if (shape == "disc") {
            const auto point = [&](float u, float v) {
                const Vec3 out = Around(360 * u, n[3] * v);
                return at + Vec3(out.x, out.z, 0);
            };
            s.Sheet(2 * sidesFor(n[3]), 1, point, kForward);
        } else if (shape == "tile") {
            s.Sheet(
                1, 1, [&](float u, float v) { return at + Vec3((u - 0.5f) * n[3], 0, (v - 0.5f) * n[4]); }, kUp);
        } else {
            throw std::runtime_error("there is no such shape");
        }
    }

    /// Band by band, so that its edges stay sharp. A profile runs up the outside and in over the top.
    static void AddLathe(Sculptor& s, Vec3 base, const Numbers& n, int (*sidesFor)(float)) {
        // After the base come pairs of radius and height. The widest radius sets the sides of
        // every band, so that neighbours meet corner to corner.
        float widest = 0;
        for (std::size_t i = 3; i < n.words.size(); i += 2) widest = std::max(widest, n[i]);
        for (std::size_t i = 3; i + 2 < n.words.size(); i += 2) {
            const Vec2 from(n[i], n[i + 1]), to(n[i + 2], n[i + 3]);
            const bool level = std::abs(to.y - from.y) < std::abs(to.x - from.x);
            // A band that goes down is an inner wall. The pairs (0.5, 0), (0.5, 1), (0.4, 1),
            // (0.4, 0.2) make an outer wall, a rim that faces up and an inverted inner wall.
            s.inverted = !level && to.y < from.y;
            const auto point = [&](float u, float v) {
                const Vec2 on = glm::mix(from, to, v);
                return base + Around(360 * u, on.x, on.y);
            };
            s.Sheet(sidesFor(widest), 1, point, level ? kUp * engine::Sign(from.x - to.x) : Vec3(0));
        }
    }

    const std::map<std::string, Workshop::Lines>& models_;
    // Null until the first part; a shape that comes earlier opens one named body.
    Surface* surface_ = nullptr;
    std::vector<Rgb> colors_{kWhite};
    std::size_t shapes_ = 0;
    bool glows_ = false;
    float yaw_ = 0;
};

}  // namespace

// An indented line belongs to the last name above it. A name gets its entry with its first such
// line, so one without lines is unknown to Build.
Workshop::Workshop(const std::filesystem::path& source) {
    std::string name;
    for (const auto& line : engine::Split(ReadSource(source / "data/furniture.txt"), "\n", false)) {
        if (line.starts_with("//")) continue;
        if (line.starts_with(' '))
            models_[name].push_back(engine::Split(line, " ", false));
        else
            name = line;
    }
}

Model Workshop::Build(const std::string& name) const {
    Joiner joiner(models_);
    joiner.Follow(name);
    return std::move(joiner.model);
}

// Leaves out every blended surface, which is how the shadow is told apart.
engine::Bounds BoundsOf(const Model& model) {
    engine::Bounds bounds;
    for (const Mesh& mesh : model.meshes)
        for (const Surface& surface : mesh.surfaces)
            if (!surface.material.blended)
                for (const Vertex& vertex : surface.vertices) bounds.Add(vertex.position);
    return bounds;
}

}  // namespace content
