/*
 * Builds a member's hair as a skinned model: tapering locks laid over an ellipsoid scalp, plus an
 * ornament on a surface of its own. BuildHair makes the root bone and the surfaces, and Dress then
 * puts together the parts that belong to the named style. The parts turn into lists of points for
 * Lock, which sweeps a three-sided section along their spline. They all share one Sculptor whose
 * paint and skin settings stay in force until replaced, so a part that hangs its hair on swinging
 * bones binds the sculptor back to bone 0 when it is done.
 */
#include "sandbox/content/generator/figure.h"

namespace content {
namespace {

// Half-axes of the scalp ellipsoid around kSkullCenter; a lift is added to all three, so lifted
// hair keeps the shape of the head.
constexpr Vec3 kScalp{0.096f, 0.11f, 0.098f};
/// The heights that the hair texture spans.
constexpr float kTextureTop = 1.62f, kTextureSpan = 0.6f;

/// A point over the scalp: `turn` degrees from the forehead toward her right, `drop` degrees down from the crown.
Vec3 Scalp(float turn, float drop, float lift = 0) {
    // The drop is turned into a point on a unit circle: its x becomes the radius of the ring at
    // that latitude and its z the height of the ring. At drop 0 the ring shrinks to the crown,
    // whatever the turn.
    const Vec3 latitude = Around(drop);
    return kSkullCenter + Around(turn, latitude.x, latitude.z) * (kScalp + lift);
}

// A point given by its own height instead of a drop, on a circle round the model's vertical axis,
// for hair that has left the scalp. `back` moves it straight backwards, whatever the turn.
Vec3 Hanging(float turn, float radius, float y, float back = 0) { return Around(turn, radius, y) - Vec3(0, 0, back); }

// Rows of the picture stand for heights on the figure, as Height maps them. The shine covers rows
// 26 to 43 of 256, which is about 1.56 down to 1.52, so it lines up across locks of different
// lengths.
Texture PaintHair(Rgb color) {
    // Each lock spans the width: dark edges part it from its neighbours, and the spindles join into a ring of shine.
    return Rasterize(64, 256,
                     fmt::format(R"svg(
<linearGradient id="v" x2="0" y2="1"><stop stop-color="{1}"/><stop offset=".16" stop-color="{0}"/><stop offset=".28" stop-color="{0}"/>
<stop offset=".42" stop-color="{2}"/><stop offset=".7" stop-color="{0}"/><stop offset="1" stop-color="{1}"/></linearGradient>
<linearGradient id="h"><stop stop-color="{3}" stop-opacity=".8"/><stop offset=".16" stop-color="{3}" stop-opacity="0"/>
<stop offset=".84" stop-color="{3}" stop-opacity="0"/><stop offset="1" stop-color="{3}" stop-opacity=".8"/></linearGradient>
<rect width="64" height="256" fill="url(#v)"/>
<path d="M6 33l7-3 5 2 9-6 6 5 9-3 6 3 10 1v3l-9 3-6-2-9 7-7-6-8 3-5-3z" fill="{4}" opacity=".85"/>
<rect width="64" height="256" fill="url(#h)"/>)svg",
                                 Css(color), Css(Lighten(color, 0.14f)), Css(Darken(color, 0.16f)),
                                 Css(Darken(color, 0.55f)), Css(Lighten(color * 1.35f, 0.3f))));
}

class Hairdresser {
public:
    // Bone 0 must already be in the model when hair is made, since the hair is bound to it here
    // and Chain hangs its bones from it.
    Hairdresser(Model& model, Surface& surface, Form form) : model_(model), sculptor_(surface), form_(form) {
        sculptor_.detail = DetailOf(form);
        sculptor_.Bind(0);
    }

    /// The close-lying hair under the locks, open over the face.
    void Cap() {
        // The sheet's seam lies at the back, at turn 180. It reaches 62 degrees down within 45
        // degrees of the forehead and 138 degrees beyond 125, which leaves the face open. The
        // negative lift sinks it 2 mm below the scalp, under the roots of the locks.
        Plain(0.12f);
        sculptor_.Sheet(form_ == Form::Full ? 16 : 10, 6, [](float u, float v) {
            const float turn = 360 * u - 180;
            return Scalp(turn, v * glm::mix(62.f, 138.f, Ramp(45, 125, std::abs(turn))), -0.002f);
        });
    }

    /// A pointed lock with a ridge on its outer side. `bluntness` keeps its width up to the tip.
    void Lock(const std::vector<Vec3>& path, float width, int segments, float bluntness = 0) {
        // Battle figures get two thirds of the segments but at least 3: 12 become 8, and 4 would
        // become 2 but stay at 3.
        if (form_ == Form::Battle) segments = std::max(3, segments * 2 / 3);
        // The cross-section: x runs across the lock, y outward. The first and last corners
        // coincide, so the three strips close into a prism whose third side is the flat underside.
        // Being static, the array can be read by the paint function without a capture after Lock
        // has returned.
        static constexpr std::array<Vec2, 4> kProfile{{{-1, 0}, {0, 1}, {1, 0}, {-1, 0}}};
        sculptor_.paint = [](Vertex& vertex) {
            const Vec3 outward = Outward(vertex.position);
            // Shading follows the mass of the hair more than the single lock.
            vertex.normal = engine::Normalize(vertex.normal + outward * 0.9f);
            // Until here uv.x still holds the sheet's own u, so times 3 it gives the corner's
            // index. The edges land at 0.01 and 0.99 of the picture, on its dark borders, and the
            // ridge at 0.5.
            vertex.uv = {kProfile[engine::RoundToInt(vertex.uv.x * 3)].x * 0.49f + 0.5f, Height(vertex.position)};
        };
        // Three strips across give u the values 0, 1/3, 2/3 and 1, one for each corner of the
        // profile; another count would break the lookup by rounding.
        sculptor_.Sheet(3, segments, [&](float u, float t) {
            const Vec3 at = Spline(path, t);
            // The direction comes from two points 0.02 to either side. Clamping makes the
            // difference one-sided at the ends, so the spline is not asked for a point outside 0
            // to 1.
            const Vec3 along =
                engine::Normalize(Spline(path, std::min(t + 0.02f, 1.f)) - Spline(path, std::max(t - 0.02f, 0.f)));
            // Beside the face a lock turns its breadth to the front, where it would otherwise be seen edge on.
            const float turned =
                0.8f * Ramp(1.52f, 1.44f, at.y) * Ramp(0.02f, 0.04f, at.z) * Ramp(0.06f, 0.08f, std::abs(at.x));
            // The breadth is perpendicular both to the lock's run and to the way it faces.
            // `turned` is a product, so it fades to nothing as soon as the point is too high, too
            // far back or too near the middle of the face.
            const Vec3 side = engine::Normalize(glm::cross(along, Outward(at) + engine::kForward * turned));
            // At the tip the width falls to 0 with bluntness 0 and to 0.75 with bluntness 1; the
            // straight style's 0.8 leaves 0.6.
            const float taper = glm::mix(1 - std::pow(t, 3.2f), 1 - 0.25f * t * t * t, bluntness);
            // The root starts at 30% and widens over the first third. `width` is measured from the
            // middle to one edge, so 0.02 gives a lock nearly 0.04 broad.
            const float half = width * glm::mix(0.3f, 1.f, Ramp(0, 0.34f, t)) * taper;
            const Vec2 corner = kProfile[engine::RoundToInt(u * 3)];
            return at + side * corner.x * half + glm::cross(side, along) * corner.y * half * 0.38f;
        });
    }

    struct Wisp {
        /// Where it leaves the hairline and where its tip points, as turns; the tip's height.
        float root, tip, y, width;
    };
    void Fringe(std::initializer_list<Wisp> wisps, float bluntness = 0) {
        float layer = 0;
        for (const Wisp& wisp : wisps) {
            // Alternates between 0.003 and 0, so that neighbouring wisps overlap at different
            // depths instead of cutting through each other.
            layer = 0.003f - layer;
            const auto turn = [&](float t) { return glm::mix(wisp.root, wisp.tip, t); };
            // The wisp stays near its root's turn down to 39 degrees, is halfway to the tip's turn
            // at 68, and covers the rest while it hangs free.
            Lock({Scalp(turn(0), 10), Scalp(turn(0.1f), 39, 0.008f + layer), Scalp(turn(0.5f), 68, 0.011f + layer),
                  Hanging(wisp.tip, 0.099f + layer / 2, wisp.y - 0.004f)},
                 wisp.width * 1.12f, 7, bluntness);
        }
    }

    /// The locks that frame the face.
    void Sidelocks(float y, float flare = 0, float bluntness = 0) {
        for (const float side : {-1.f, 1.f}) {
            Lock({Scalp(side * 55, 12), Scalp(side * 58, 50, 0.013f), Scalp(side * 62, 90, 0.012f),
                  Hanging(side * 61, 0.1f, (1.47f + y) / 2), Hanging(side * 52, 0.086f + flare, y)},
                 0.02f, 9, bluntness);
            // The rear lock ends at 1.39 or higher, however long the front one is: for y = 1.27 it
            // stops at 1.39, for y = 1.4 at 1.42.
            Lock({Scalp(side * 80, 12), Scalp(side * 80, 48, 0.012f), Scalp(side * 80, 86, 0.014f),
                  Hanging(side * 76, 0.092f + flare / 3, std::max(y + 0.02f, 1.39f))},
                 0.026f, 8, bluntness);
        }
    }

    /// Locks from the crown round the back of the head, down to `y`; `flare` turns their tips out.
    void Layer(int count, float from, float y, float lift, float flare, float width) {
        for (int i = 0; i < count; ++i) {
            // Needs a count of at least 2, as it divides by count - 1. With 9 locks from 100 the
            // turns are 100, 120 and so on to 260. Odd locks lie slightly further out and end
            // 0.012 higher.
            const float turn = glm::mix(from, 360 - from, i / (count - 1.f)), uneven = i % 2 * 0.012f;
            Lock({Scalp(turn, 4, lift / 2), Scalp(turn, 42, lift + uneven / 4), Scalp(turn, 84, lift + uneven / 4),
                  Hanging(turn + (i % 3 - 1) * 5, 0.088f + lift + flare, y + uneven)},
                 width, 6);
        }
    }

    /// Long hair down the back, to `y`.
    void Mane(float y, float spread, float wave, float bluntness) {
        // Both chains are made before the loop, because several locks share each of them.
        const auto left = Chain("HairLeft", {{-0.06f, 1.42f, -0.085f}, {-0.07f, 1.25f, -0.125f}, {-0.07f, y, -0.135f}});
        const auto right = Chain("HairRight", {{0.06f, 1.42f, -0.085f}, {0.07f, 1.25f, -0.125f}, {0.07f, y, -0.135f}});
        constexpr int kCount = 11;
        for (int i = 0; i < kCount; ++i) {
            // `across` runs from 1 to -1, which takes the turn from 98 round the back to 262. The
            // middle lock has 0 and so goes to the right chain.
            const float across = 1 - 2.f * i / (kCount - 1), turn = 180 - across * 82, lift = 0.006f + i % 2 * 0.005f;
            // Unless blunt, the hem rises towards the sides and at odd locks: for y = 0.99 and
            // bluntness 0 the outermost tips end at 1.08 and the middle one at 1.025.
            const float tip = y + (1 - bluntness) * (0.09f * across * across + i % 2 * 0.035f);
            const auto below = [&](float height, float width, float sway) {
                return Vec3(across * width + sway, height, -0.14f - lift + 0.05f * across * across);
            };
            sculptor_.skin = across < 0 ? left : right;
            // The sway changes sign between the last two points, which bends the lock out and back
            // in again as one wave.
            Lock(
                {Scalp(turn, 4), Scalp(turn, 34, lift), Scalp(turn, 68, lift + 0.003f), Scalp(turn, 104, lift + 0.005f),
                 Hanging(turn, 0.105f + lift, 1.35f, 0.02f + 0.025f * across * across),
                 below(glm::mix(1.35f, tip, 0.45f), spread, across * wave), below(tip, spread * 0.95f, -across * wave)},
                0.036f, 12, bluntness);
        }
        sculptor_.Bind(0);
    }

    void Ponytail() {
        const Vec3 knot = Scalp(180, 52, 0.008f);
        const std::vector<Vec3> spine{
            knot, knot + Vec3(0, 0.035f, -0.06f), {0, 1.48f, -0.195f}, {0, 1.33f, -0.18f}, {0, 1.13f, -0.19f}};
        sculptor_.skin = Chain("Tail", {spine[1], {0, 1.38f, -0.185f}, spine[4]});
        Plain(0.3f);
        // A closed core under the locks, with one radius for each point of the spine; it keeps the
        // gaps between them from showing through.
        sculptor_.Curve(spine, {0.014f, 0.028f, 0.036f, 0.026f, 0}, 8, 6, 1, engine::kRight);
        for (int i = 0; i < 7; ++i) {
            std::vector<Vec3> path = spine;
            // One entry for each point of the spine, so the two lists must keep the same length.
            // The 14 degrees added per point twist the locks by 56 degrees from knot to tip.
            constexpr std::array kSpread{0.008f, 0.024f, 0.04f, 0.042f, 0.05f};
            for (std::size_t k = 0; k < path.size(); ++k)
                path[k] += Around(i * 360.f / 7 + k * 14, kSpread[k]) * Vec3(1.2f, 1, 0.8f);
            path[1].y += 0.012f;
            path.back().y += i % 3 * 0.045f;
            Lock(path, 0.028f, 9);
        }
        sculptor_.Bind(0);
    }

    /// A plait that comes forward over her left shoulder.
    void Braid() {
        const std::vector<Vec3> path{{-0.055f, 1.43f, -0.05f},
                                     {-0.092f, 1.37f, 0.005f},
                                     {-0.1f, 1.3f, 0.085f},
                                     {-0.1f, 1.2f, 0.135f},
                                     {-0.095f, 1.11f, 0.135f}};
        sculptor_.skin = Chain("Braid", {path[1], path[3], path[4]});
        constexpr int kLinks = 11;
        for (int i = 0; i < kLinks; ++i) {
            // The last link sits at t = 10/11, about 0.91, just before the loose end that starts
            // at 0.92.
            const float t = float(i) / kLinks, side = i % 2 ? 1.f : -1.f, size = glm::mix(0.023f, 0.014f, t);
            // Links alternate in side, tilt and shade, which is what makes a row of plain balls
            // read as a plait.
            Plain(i % 2 ? 0.5f : 0.08f);
            sculptor_.Place(Spline(path, t) + Vec3(side * size * 0.42f, 0, 0), {-20, 0, side * -28});
            sculptor_.Ball({}, {size * 0.85f, size * 1.55f, size}, 6);
        }
        // Clears the last link's placement, because the points of the locks below are already in
        // the model's space.
        sculptor_.Place({});
        for (const float side : {-1.f, 0.f, 1.f})
            Lock({Spline(path, 0.92f), path[4] + Vec3(side * 0.01f, -0.02f, 0),
                  path[4] + Vec3(side * 0.016f, -0.08f, 0)},
                 0.014f, 4);
        sculptor_.Bind(0);
    }

    void Bun() {
        const Vec3 center = Scalp(180, 42, 0.038f);
        Plain(0.4f);
        sculptor_.Ball(center, Vec3(0.054f), 12);
        for (int i = 0; i < 12; ++i) {
            Plain(i % 2 ? 0.5f : 0.08f);
            // The ring of small balls is tilted by 42 degrees to match the bun's place 42 degrees
            // down from the crown.
            sculptor_.Ball(center + engine::Euler(-42, 0, 0) * Around(i * 30, 0.05f, -0.014f), Vec3(0.018f), 6);
        }
    }

    /// Loose curls that fall beside the neck.
    void Curls() {
        for (const float side : {-1.f, 1.f}) {
            const std::vector<Vec3> path{Scalp(side * 72, 70), Hanging(side * 72, 0.1f, 1.43f),
                                         Hanging(side * 66, 0.088f, 1.385f), Hanging(side * 58, 0.11f, 1.34f),
                                         Hanging(side * 42, 0.108f, 1.29f)};
            // The chain starts at the second point, so the curl's root on the scalp stays with the
            // head.
            sculptor_.skin = Chain(side < 0 ? "CurlLeft" : "CurlRight", {path[1], path[2], path[4]});
            Lock(path, 0.024f, 12);
        }
        sculptor_.Bind(0);
    }

    /// A tuft that stands up from the crown.
    void Tuft() {
        const std::vector<Vec3> path{
            Scalp(0, 5), {0.004f, 1.62f, 0.005f}, {0.02f, 1.638f, 0.03f}, {0.042f, 1.625f, 0.05f}};
        // Chain weighs hair by how far it hangs below its joints, which does not suit a tuft that
        // rises. Asking for the weights at height 0 puts every vertex wholly on the lower bone, so
        // the tuft moves as one piece.
        sculptor_.skin = [bone = Chain("Tuft", {path[0], path[1], path[3]})](Vec3) { return bone({0, 0, 0}); };
        Plain(0.5f);
        sculptor_.Curve(path, {0.006f, 0.008f, 0.006f, 0}, 5, 4, 0.5f, engine::kRight);
        sculptor_.Bind(0);
    }

private:
    static float Height(Vec3 position) { return (kTextureTop - position.y) / kTextureSpan; }
    // Above the skull's centre this points away from that height on the axis; below it the heights
    // cancel, and the direction is level, straight out from the axis.
    static Vec3 Outward(Vec3 position) {
        return engine::Normalize(position - Vec3(0, std::min(position.y, kSkullCenter.y), 0));
    }

    /// Paints with one column of the texture: 0.5 is light, 0 dark.
    void Plain(float column) {
        // The floor of 0.2 is row 51 of 256, below the shine that ends at row 43, so plain parts
        // show no band of light.
        sculptor_.paint = [column](Vertex& vertex) { vertex.uv = {column, std::max(Height(vertex.position), 0.2f)}; };
    }

    /// Adds two swinging bones through three joints, and gives the weights of the hair that hangs from them.
    std::function<Weights(Vec3)> Chain(const std::string& name, const std::vector<Vec3>& joints) {
        const int upper = model_.AddBone(name + "1", 0, joints[0]);
        const int lower = model_.AddBone(name + "2", upper, joints[1]);
        // The end bone only marks where the lower one stops: it gets no spring, and no weight
        // refers to it.
        model_.AddBone(name + "End", lower, joints[2]);
        model_.components += SpringComponent(name + "1", joints[1] - joints[0], 0.03f, "ChestCollider");
        model_.components += SpringComponent(name + "2", joints[2] - joints[1], 0.018f, "ChestCollider, WaistCollider");
        // Captures by value, because the sculptor calls this long after `joints` is gone. The
        // joints must descend, as only the height decides. With the mane's 1.42 and 1.25, hair is
        // all on the head above 1.43, all on the upper bone from 1.38 to 1.29 and all on the lower
        // one below 1.21.
        return [=](Vec3 at) {
            constexpr float kBlend = 0.04f;
            if (at.y > joints[1].y + kBlend)
                return Weights(0, upper, Ramp(joints[0].y + 0.01f, joints[0].y - kBlend, at.y));
            return Weights(upper, lower, Ramp(joints[1].y + kBlend, joints[1].y - kBlend, at.y));
        };
    }

    Model& model_;
    Sculptor sculptor_;
    Form form_;
};

void Dress(Hairdresser& hair, std::string_view style) {
    hair.Cap();
    if (style == "ponytail") {
        hair.Fringe({{-38, -48, 1.46f, 0.02f},
                     {-12, -29, 1.474f, 0.021f},
                     {6, -6, 1.456f, 0.018f},
                     {18, 14, 1.482f, 0.016f},
                     {26, 36, 1.478f, 0.018f},
                     {42, 50, 1.455f, 0.016f}});
        hair.Sidelocks(1.35f);
        hair.Layer(8, 102, 1.42f, 0.003f, -0.016f, 0.034f);
        hair.Ponytail();
    } else if (style == "long") {
        hair.Fringe({{-30, -50, 1.445f, 0.021f},
                     {-8, -32, 1.472f, 0.021f},
                     {-2, -12, 1.484f, 0.014f},
                     {2, 2, 1.45f, 0.011f},
                     {8, 28, 1.476f, 0.021f},
                     {30, 49, 1.448f, 0.021f}});
        hair.Sidelocks(1.27f, 0.03f);
        hair.Mane(0.99f, 0.135f, 0.022f, 0);
    } else if (style == "braid") {
        hair.Fringe({{-40, -50, 1.455f, 0.018f},
                     {-30, -33, 1.488f, 0.016f},
                     {-24, -8, 1.476f, 0.02f},
                     {-10, 12, 1.466f, 0.021f},
                     {8, 32, 1.472f, 0.022f},
                     {32, 50, 1.452f, 0.02f}});
        hair.Sidelocks(1.375f, 0.008f);
        hair.Layer(9, 100, 1.385f, 0.007f, -0.014f, 0.034f);
        hair.Braid();
    } else if (style == "short") {
        hair.Fringe({{-38, -52, 1.462f, 0.019f},
                     {-20, -31, 1.484f, 0.019f},
                     {-4, -9, 1.47f, 0.017f},
                     {8, 10, 1.488f, 0.016f},
                     {20, 30, 1.478f, 0.019f},
                     {38, 52, 1.465f, 0.019f}});
        hair.Sidelocks(1.39f, 0.014f);
        hair.Layer(9, 96, 1.378f, 0.008f, 0.008f, 0.036f);
        hair.Layer(8, 92, 1.432f, 0.015f, 0.024f, 0.031f);
        hair.Tuft();
    } else if (style == "bun") {
        hair.Fringe({{-22, -52, 1.45f, 0.022f},
                     {0, -34, 1.474f, 0.023f},
                     {14, -12, 1.478f, 0.021f},
                     {22, 10, 1.5f, 0.014f},
                     {28, 42, 1.482f, 0.018f},
                     {42, 54, 1.455f, 0.017f}});
        hair.Sidelocks(1.4f);
        hair.Curls();
        hair.Layer(9, 100, 1.405f, 0.007f, -0.02f, 0.034f);
        hair.Bun();
    } else if (style == "straight") {
        hair.Fringe({{-42, -44, 1.474f, 0.016f},
                     {-26, -27, 1.477f, 0.016f},
                     {-9, -9, 1.475f, 0.016f},
                     {9, 9, 1.476f, 0.016f},
                     {26, 27, 1.477f, 0.016f},
                     {42, 44, 1.474f, 0.016f}},
                    0.8f);
        hair.Sidelocks(1.365f, 0.008f, 0.85f);
        hair.Mane(1.04f, 0.11f, 0, 0.8f);
    } else {
        // Ends the whole step: the exception passes through BuildHair, which drops the unfinished
        // model, up to main.
        throw std::runtime_error(fmt::format("There is no hair style \"{}\"", style));
    }
}

}  // namespace

Model BuildHair(const Member& member, Form form) {
    Model model;
    // Must be the first bone, since the hair is bound to index 0.
    model.AddBone("Head", -1, kHeadJoint);
    Mesh& mesh = model.AddMesh("hair_mesh");
    const Material material{"hair", PaintHair(member.hairColor), Material::Shading::Toon, OutlineOf(form) * 0.7f,
                            Darken(member.hairColor, 0.85f)};
    // The hairdresser keeps references to the model and to this surface. They stay valid when the
    // ornament's surface is added below, because surfaces are held in a deque.
    Hairdresser hair(model, mesh.Add(material), form);
    Dress(hair, member.hair);

    Sculptor ornament(
        mesh.Add({"keepOrnament", PaintSwatches(OrnamentPalette()), Material::Shading::Toon, OutlineOf(form) * 0.5f}));
    ornament.detail = DetailOf(form);
    AddOrnament(ornament, member.ornament);
    return model;
}

}  // namespace content
