/*
 * Builds a member's head as a model: the skull, the flat drawn features with their blend shapes,
 * and two layers for each eye. StateOf turns a shape name into a FaceState, DrawFeatures draws
 * lids, brows and mouth in that state through FacePainter, and BuildFace stores the difference
 * from the neutral drawing as the shape. This works only while each state yields the same vertices
 * in the same order, so a state may move points but must not add or drop any. Flat pieces are
 * layered by their lift off the skin, from the eye at 0.5 mm to the brow at 2.3 mm.
 */
#include "sandbox/content/generator/figure.h"

namespace content {
namespace {

constexpr float kChin = 1.372f, kCrown = 1.578f;

/// The head at one height: half its width, and how far it reaches forward and back.
struct Slice {
    float y, width, front, back;
};
// Heights must ascend, since SliceAt searches them in order and SculptHead makes one row of each.
// The zero widths at both ends close the surface at chin and crown.
constexpr std::array<Slice, 11> kSlices{{{kChin, 0.000f, 0.062f, 0.060f},
                                         {1.375f, 0.015f, 0.069f, 0.040f},
                                         {1.384f, 0.035f, 0.074f, 0.005f},
                                         {1.399f, 0.056f, 0.079f, -0.030f},
                                         {1.417f, 0.07f, 0.083f, -0.055f},
                                         {1.440f, 0.077f, 0.083f, -0.073f},
                                         {1.470f, 0.081f, 0.083f, -0.085f},
                                         {1.505f, 0.082f, 0.083f, -0.088f},
                                         {1.540f, 0.070f, 0.069f, -0.075f},
                                         {1.565f, 0.045f, 0.043f, -0.048f},
                                         {kCrown, 0.000f, 0.000f, 0.000f}}};
/// Above 2 the face is flatter than an ellipse, which keeps both eyes in view from the side.
constexpr float kSquareness = 2.35f;

Slice SliceAt(float y) {
    // The search stops at the last pair, so a height above the crown still has two slices to work
    // with. For 1.455 it settles between 1.440 and 1.470, t is 0.5 and the half width comes out as
    // 0.079.
    std::size_t i = 1;
    while (i + 1 < kSlices.size() && kSlices[i].y < y) ++i;
    const Slice &a = kSlices[i - 1], &b = kSlices[i];
    const float t = engine::InverseLerp(a.y, b.y, y);
    return {y, glm::mix(a.width, b.width, t), glm::mix(a.front, b.front, t), glm::mix(a.back, b.back, t)};
}

/// The point of the face seen at `at` from the front, raised off the skin by `lift`.
Vec3 OnFace(Vec2 at, float lift) {
    const Slice slice = SliceAt(at.y);
    // The cap keeps the power below from getting a negative base when a point lies beyond the
    // outline. The height must lie strictly between chin and crown, because the width it divides
    // by is zero there.
    const float across = std::min(std::abs(at.x) / slice.width, 0.98f);
    // Halfway out this gives about 0.91, where an ellipse would give 0.87. It is the same curve
    // that SculptHead uses, so a lift of 0 lies on the head's surface.
    const float bulge = std::pow(1 - std::pow(across, kSquareness), 1 / kSquareness);
    return {at, glm::mix((slice.front + slice.back) / 2, slice.front, bulge) + lift};
}

// Features take their normals from the direction off the skull's centre instead of their own tiny
// facets, so they are shaded as one round form. Scaling the height by 0.3 makes the shading vary
// mainly from side to side.
Vec3 FaceNormal(Vec3 position) { return engine::Normalize((position - kSkullCenter) * Vec3(1, 0.3f, 1)); }

/// The skin texture shows the face from the front; inks lie in a strip below it.
Vec2 SkinUv(Vec3 position) { return {0.5f + position.x / 0.2f, (1.58f - position.y) / 0.256f}; }
enum class Ink { Lash, Brow, Crease, Mouth, Tongue, Teeth, Lip, Count };
// The strip is split into eighths of 32 pixels, and 0.955 of 256 is row 244, about the middle of
// the rows from 232 down. The chin maps to row 208, so the skin does not reach the inks.
Vec2 InkUv(Ink ink) { return {(static_cast<int>(ink) + 0.5f) / 8, 0.955f}; }

// With no slant, the lids meet when upper and lower add up to 1, as in 0.8 + 0.2 for a blink.
struct EyeState {
    /// How far the upper lid has come down and the lower one up, as shares of the opening.
    float upper = 0.07f, lower = 0;
    /// Positive lowers the inner half of the upper lid.
    float slant = 0;
    /// Bends both lids upward, in metres.
    float arch = 0;
};

struct FaceState {
    /// Left, then right.
    std::array<EyeState, 2> eyes;
    // A positive slant lowers the inner end and raises the outer one. The angry 0.010 shifts them
    // by -6 mm and +4 mm, on top of the lift.
    float browLift = 0, browSlant = 0, browArch = 0.003f;
    // Positive corners turn the ends of the mouth up while its middle stays in place. Up and down
    // are how far the lips part from the centre line, and tongue is how far it hangs below the
    // lower lip.
    float mouthWidth = 0.0115f, mouthCorners = 0.003f, mouthUp = 0, mouthDown = 0, tongue = 0;
};

// Each name changes only its own part of the neutral face, so the brow, eye and mouth shapes leave
// each other's vertices still and can be combined. A name that matches nothing returns the neutral
// state, which makes a shape without movement.
FaceState StateOf(std::string_view shape) {
    FaceState s;
    const auto eyes = [&](EyeState eye) { s.eyes = {eye, eye}; };
    const auto brows = [&](float lift, float slant, float arch) {
        s.browLift = lift, s.browSlant = slant, s.browArch = arch;
    };
    const auto mouth = [&](float width, float corners, float up, float down) {
        s.mouthWidth = width, s.mouthCorners = corners, s.mouthUp = up, s.mouthDown = down;
    };
    constexpr EyeState kHappy{0.62f, 0.38f, 0, 0.009f};
    if (shape == "EYEBROW_ANGRY") brows(-0.004f, 0.010f, 0.001f);
    if (shape == "EYEBROW_SAD") brows(0, -0.009f, -0.001f);
    if (shape == "EYEBROW_SURPRISED") brows(0.006f, -0.002f, 0.005f);
    if (shape == "EYEBROW_TROUBLE") brows(-0.002f, -0.007f, -0.002f);
    if (shape == "EYEBROW_UP") brows(0.005f, 0, 0.003f);
    if (shape == "EYEBROW_DOWN") brows(-0.004f, 0, 0.003f);
    if (shape == "EYE_SQUINT") eyes({0.2f, 0.22f});
    if (shape == "EYE_BLINK") eyes({0.8f, 0.2f});
    if (shape == "EYE_DULL") eyes({0.36f, 0.03f});
    if (shape == "EYE_SMILE") eyes(kHappy);
    if (shape == "EYE_TROUBLE") eyes({0.19f, 0.05f, -0.2f});
    if (shape == "EYE_SURPRISED") eyes({0, 0});
    if (shape == "EYE_WINK_L") s.eyes[0] = kHappy;
    if (shape == "EYE_WINK_R") s.eyes[1] = kHappy;
    if (shape == "EYE_ANGRY") eyes({0.2f, 0.06f, 0.26f});
    if (shape == "MOUTH_LAUGH") mouth(0.015f, 0.0045f, 0.001f, 0.012f);
    if (shape == "MOUTH_A") mouth(0.011f, 0.001f, 0.003f, 0.011f);
    if (shape == "MOUTH_I") mouth(0.014f, 0.002f, 0.0016f, 0.0028f);
    if (shape == "MOUTH_O") mouth(0.007f, 0, 0.004f, 0.006f);
    // The comma keeps both assignments under the one condition.
    if (shape == "MOUTH_TONGUE") mouth(0.012f, 0.003f, 0.001f, 0.003f), s.tongue = 0.004f;
    if (shape == "MOUTH_SURPRISED") mouth(0.008f, -0.001f, 0.005f, 0.009f);
    if (shape == "MOUTH_TRIANGLE") mouth(0.009f, -0.004f, 0.003f, 0.004f);
    if (shape == "MOUTH_SMILE") mouth(0.015f, 0.0058f, 0, 0);
    if (shape == "MOUTH_ANGRY") mouth(0.0095f, -0.0036f, 0, 0);
    if (shape == "MOUTH_U") mouth(0.005f, 0.0005f, 0.002f, 0.003f);
    return s;
}

/// The outline of one eye. `t` runs from the inner corner to the outer.
struct Eye {
    static constexpr float kInner = 0.0185f, kOuter = 0.0615f, kIris = 0.039f;

    float X(float t) const { return side * glm::mix(kInner, kOuter, t); }
    float Corner(float t) const { return kEyeLevel - 0.001f + (0.002f + tilt * 0.008f) * (t - 0.4f); }
    // An arc that is 0 at both ends and 1 in the middle. A fullness below 1 fattens it near the
    // corners: at t = 0.1, the exponent 0.45 gives 0.63 instead of 0.36. The max guards the power
    // against a negative base when t strays outside 0 to 1.
    static float Bulge(float t, float fullness) { return std::pow(std::max(0.f, 4 * t * (1 - t)), fullness); }
    float Top(float t) const { return Corner(t) + 0.0165f * Bulge(t, 0.45f) * (1 + tilt * 0.25f * (t - 0.5f)); }
    float Bottom(float t) const { return Corner(t) - 0.0145f * Bulge(t, 0.5f) * (0.86f + 0.28f * t); }
    // Both lids are measured on the full opening, about 31 mm high in the middle. An angry slant
    // of 0.26 on an upper of 0.2 lowers the lid by 0.33 of it at the inner corner and 0.07 at the
    // outer.
    float UpperLid(float t) const {
        return glm::mix(Top(t), Bottom(t), state.upper + state.slant * (0.5f - t)) + state.arch * Bulge(t, 1);
    }
    float LowerLid(float t) const { return glm::mix(Bottom(t), Top(t), state.lower) + state.arch * Bulge(t, 1); }

    float side, tilt;
    EyeState state;
};

/// Draws flat shapes on the face, each between two curves.
class FacePainter {
public:
    using Line = std::function<Vec2(float)>;

    // The column count depends on the form alone, so the neutral drawing and its shapes must be
    // drawn with the same form to match vertex by vertex.
    FacePainter(Surface& surface, Form form) : sculptor_(surface), columns_(form == Form::Full ? 10 : 6) {}

    void Fill(const Line& from, const Line& to, float lift, const std::function<Vec2(Vec3)>& uv, int rows = 1) {
        // The lambda refers to this call's uv, so it is valid only until Fill returns. Each Fill
        // assigns a new one before drawing its sheet.
        sculptor_.paint = [&](Vertex& vertex) {
            vertex.uv = uv(vertex.position);
            vertex.normal = FaceNormal(vertex.position);
        };
        // Columns crowd toward the ends, where the curves turn fastest.
        sculptor_.Sheet(
            columns_, rows,
            [&](float u, float v) {
                const float t = Ramp(0, 1, u);
                return OnFace(glm::mix(from(t), to(t), v), lift);
            },
            engine::kForward);
    }
    void Fill(const Line& from, const Line& to, float lift, Ink ink) {
        Fill(from, to, lift, [ink](Vec3) { return InkUv(ink); });
    }
    /// A stroke on the upper side of `line`, or below it for a negative width.
    void Stroke(const Line& line, const std::function<float(float)>& width, float lift, Ink ink) {
        Fill(
            line, [&](float t) { return line(t) + Vec2(0, width(t)); }, lift, ink);
    }

private:
    Sculptor sculptor_;
    int columns_;
};

void DrawLids(FacePainter& painter, const Eye& eye) {
    const auto upper = [&](float t) { return Vec2(eye.X(t), eye.UpperLid(t)); };
    const auto lower = [&](float t) { return Vec2(eye.X(t), eye.LowerLid(t)); };
    // The lids are patches of skin that reach from just outside the opening to the lid's edge. The
    // eye layers beneath fill the whole opening and do not move; a blink only stretches these
    // patches over them.
    painter.Fill([&](float t) { return Vec2(eye.X(t), eye.Top(t) + 0.002f); }, upper, 0.0014f, SkinUv, 2);
    painter.Fill([&](float t) { return Vec2(eye.X(t), eye.Bottom(t) - 0.002f); }, lower, 0.0014f, SkinUv);

    const float openness = 1 - eye.state.upper - eye.state.lower;
    const auto lashTop = [&](float t) {
        // The lash grows heavier toward the outer corner and thins to 70% of its weight as the eye
        // closes.
        const float weight = (0.001f + 0.004f * Ramp(-0.1f, 0.6f, t)) * (0.7f + 0.3f * openness);
        return upper(t) + Vec2(eye.side * (0.0045f * Ramp(0.6f, 1, t) - 0.001f * (1 - t)), weight);
    };
    // Starting 0.3 mm below the lid's edge lets the lash overlap the border between skin and eye.
    painter.Fill([&](float t) { return upper(t) - Vec2(0, 0.0003f); }, lashTop, 0.002f, Ink::Lash);
    const auto flick = [&](float t) {
        return glm::mix(lashTop(0.8f), lashTop(0.96f) + Vec2(eye.side * 0.004f, 0.003f), t);
    };
    painter.Stroke(
        flick, [](float t) { return -0.0042f * (1 - t); }, 0.0021f, Ink::Lash);
    painter.Stroke([&](float t) { return lower(0.35f + 0.62f * t); },
                   [](float t) { return -0.0011f * Eye::Bulge(t, 0.6f); }, 0.0018f, Ink::Lip);
    // The crease follows the fixed top of the opening, not the moving lid. It sits 5.2 mm above it
    // in a wide open eye and sinks to 1.2 mm when the eye is closed.
    const auto crease = [&](float t) {
        const float along = 0.12f + 0.6f * t;
        return Vec2(eye.X(along), eye.Top(along) + 0.0052f - 0.004f * (1 - openness));
    };
    painter.Stroke(
        crease, [](float t) { return 0.0008f * Eye::Bulge(t, 1); }, 0.0018f, Ink::Crease);
}

void DrawBrow(FacePainter& painter, const Eye& eye, const FaceState& state) {
    const auto line = [&](float t) {
        const float slant = state.browSlant + eye.tilt * 0.004f;
        return Vec2(eye.side * glm::mix(0.017f, 0.061f, t),
                    kEyeLevel + 0.027f + state.browLift + slant * (t - 0.6f) + state.browArch * Eye::Bulge(t, 1));
    };
    // The first factor is already at half at the inner end, which leaves it blunt. The second
    // reaches zero only at 1.1, past the outer end, so the brow tapers without vanishing.
    painter.Stroke(
        line, [](float t) { return 0.0029f * Ramp(-0.15f, 0.15f, t) * Ramp(1.1f, 0.35f, t); }, 0.0023f, Ink::Brow);
}

void DrawMouth(FacePainter& painter, const FaceState& state) {
    const auto middle = [&](float t) {
        return Vec2(state.mouthWidth * (2 * t - 1), 1.402f + state.mouthCorners * (1 - Eye::Bulge(t, 1)));
    };
    // The extra 0.1 mm keeps a sliver of height in the mouth when the lips are closed.
    const auto upper = [&](float t) { return middle(t) + Vec2(0, state.mouthUp * Eye::Bulge(t, 0.6f) + 0.0001f); };
    const auto lower = [&](float t) { return middle(t) - Vec2(0, state.mouthDown * Eye::Bulge(t, 0.55f)); };
    const auto inside = [&](float t, float depth) { return glm::mix(upper(t), lower(t), depth); };
    painter.Fill(upper, lower, 0.0008f, Ink::Mouth);
    // The tongue's upper edge is at 45% of the opening's depth in the middle and falls to the
    // lower lip at its ends. Tongue and teeth scale with the opening, so they collapse along with
    // it and need no case of their own for a closed mouth.
    painter.Fill([&](float t) { return inside(0.12f + 0.76f * t, 1 - 0.55f * Eye::Bulge(t, 0.6f)); },
                 [&](float t) { return lower(0.12f + 0.76f * t) - Vec2(0, state.tongue * Eye::Bulge(t, 0.5f)); },
                 0.0012f, Ink::Tongue);
    painter.Fill([&](float t) { return upper(0.1f + 0.8f * t); },
                 [&](float t) { return inside(0.1f + 0.8f * t, 0.2f); }, 0.0012f, Ink::Teeth);
    painter.Stroke(
        upper, [](float t) { return 0.0007f + 0.0006f * Eye::Bulge(t, 0.5f); }, 0.0015f, Ink::Lip);
}

Surface DrawFeatures(const Member& member, const FaceState& state, Form form) {
    Surface surface;
    FacePainter painter(surface, form);
    for (const int side : {0, 1}) {
        const Eye eye{side ? 1.f : -1.f, member.eyeTilt, state.eyes[side]};
        DrawLids(painter, eye);
        DrawBrow(painter, eye, state);
    }
    DrawMouth(painter, state);
    return surface;
}

void SculptHead(Surface& surface, Form form) {
    Sculptor sculptor(surface);
    sculptor.paint = [](Vertex& vertex) { vertex.uv = SkinUv(vertex.position); };
    const int rows = kSlices.size() - 1;
    sculptor.Sheet(form == Form::Full ? 22 : 14, rows, [&](float u, float v) {
        // With one row per slice, v times rows is a whole number up to rounding error, and
        // rounding picks the exact slice without interpolation.
        const Slice& slice = kSlices[engine::RoundToInt(v * rows)];
        const Vec3 turn = Around(360 * u + 180);
        // Stretches the unit direction until it meets the squarish outline. Straight ahead the
        // factor is 1; at 45 degrees it is about 1.05.
        const float reach = std::pow(std::pow(std::abs(turn.x), kSquareness) + std::pow(std::abs(turn.z), kSquareness),
                                     -1 / kSquareness);
        return Vec3(turn.x * reach * slice.width, slice.y, glm::mix(slice.back, slice.front, (turn.z * reach + 1) / 2));
    });
    for (const float side : {-1.f, 1.f}) sculptor.Ball({side * 0.079f, 1.443f, -0.002f}, {0.007f, 0.018f, 0.011f}, 6);
}

void SculptNose(Surface& surface) {
    Sculptor sculptor(surface);
    sculptor.paint = [](Vertex& vertex) {
        vertex.uv = SkinUv(vertex.position);
        vertex.normal = FaceNormal(vertex.position);
    };
    // Four triangles share this tip, 7 mm off the face. Their other corners are sunk slightly
    // below the skin, so no gap opens along the base.
    const Vec3 tip = OnFace({0, 1.421f}, 0.007f);
    for (const float side : {-1.f, 1.f})
        for (const float y : {1.446f, 1.411f})
            sculptor.Triangle(OnFace({0, y}, -0.0005f), OnFace({side * 0.007f, 1.419f}, -0.001f), tip,
                              engine::kForward);
}

Texture PaintSkin(const Member& member) {
    const Rgb shadow = member.skin * Rgb(0.95f, 0.83f, 0.82f);
    std::string svg = fmt::format(R"svg(
<radialGradient id="b"><stop stop-color="#f5787a" stop-opacity=".34"/><stop offset="1" stop-color="#f5787a" stop-opacity="0"/></radialGradient>
<linearGradient id="s" x2="0" y2="1"><stop offset=".8" stop-color="{1}"/><stop offset="1" stop-color="{0}"/></linearGradient>
<rect width="256" height="256" fill="{0}"/><rect width="256" height="104" fill="url(#s)"/>
<ellipse cx="68" cy="154" rx="27" ry="13" fill="url(#b)"/><ellipse cx="188" cy="154" rx="27" ry="13" fill="url(#b)"/>
<ellipse cx="128" cy="182" rx="12" ry="4.5" fill="url(#b)"/>
<path d="M127.500 154q-3 6 .5 8.500q2.500-.3 2.500-1.500q-3.500-1-3-7" fill="{2}"/>)svg",
                                  Css(member.skin), Css(shadow), Css(member.skin * Rgb(0.82f, 0.6f, 0.58f)));
    // The order must follow Ink, because InkUv finds a colour by its index and the loop below
    // paints them in that order.
    const std::array<Rgb, static_cast<int>(Ink::Count)> inks{
        glm::mix(Hex("#24161e"), Darken(member.hairColor, 0.9f), 0.3f),
        Darken(member.hairColor, 0.6f),
        member.skin * Rgb(0.78f, 0.58f, 0.58f),
        Hex("#8c2f3c"),
        Hex("#ee8488"),
        kWhite,
        Hex("#8f4a48")};
    for (std::size_t i = 0; i < inks.size(); ++i)
        svg += fmt::format(R"(<rect x="{}" y="232" width="32" height="24" fill="{}"/>)", i * 32, Css(inks[i]));
    return Rasterize(256, 256, svg);
}

/// Eye textures span this much of the face, so that the look's largest offset keeps the iris in view.
constexpr float kEyeTextureSpan = 0.063f;

Texture PaintEye(Rgb color) {
    return Rasterize(128, 128,
                     fmt::format(R"svg(
<linearGradient id="w" x2="0" y2="1"><stop offset=".3" stop-color="#bdb8d4"/><stop offset=".45" stop-color="#fdfcff"/></linearGradient>
<linearGradient id="i" x2="0" y2="1"><stop offset=".15" stop-color="{0}"/><stop offset=".55" stop-color="{1}"/><stop offset="1" stop-color="{2}"/></linearGradient>
<rect width="128" height="128" fill="url(#w)"/>
<ellipse cx="64" cy="62" rx="26" ry="33" fill="url(#i)" stroke="{0}" stroke-width="3"/>
<ellipse cx="64" cy="61" rx="17" ry="22" fill="none" stroke="{0}" stroke-opacity=".3" stroke-width="2"/>
<ellipse cx="64" cy="59" rx="10" ry="15" fill="{3}"/>
<path d="M47 78q17 9 34 0q-5 13-17 13t-17-13" fill="{4}" opacity=".8"/>
<path d="M39 52q25-12 50 0q-4-23-25-23t-25 23" fill="{3}" opacity=".55"/>)svg",
                                 Css(Darken(color, 0.8f)), Css(color), Css(Lighten(color, 0.35f)),
                                 Css(Darken(color, 1) * 0.6f), Css(Lighten(color, 0.65f))));
}

Texture PaintHighlight() {
    // An opacity of .004 comes to 1 of 255, which is as good as invisible but gives the clear area
    // a white colour.
    return Rasterize(128, 128, R"svg(<rect width="128" height="128" fill="#fff" opacity=".004"/>
<ellipse cx="51" cy="51" rx="8" ry="7" fill="#fff"/><circle cx="78" cy="75" r="3.200" fill="#fff" opacity=".9"/>)svg");
}

void AddEyeLayer(Model& model, std::string name, Material material, const Eye& eye, float lift, Form form) {
    FacePainter painter(model.AddMesh(std::move(name)).Add(std::move(material)), form);
    // A growing u offset must move the iris to her right, so u runs toward her left.
    const auto uv = [&](Vec3 p) { return 0.5f + Vec2(eye.side * Eye::kIris - p.x, kEyeLevel - p.y) / kEyeTextureSpan; };
    // The layer spans the full opening whatever the lids do. Its texture is centred on the iris,
    // 39 mm from the middle of the face, and u runs the same way in both eyes, so one offset turns
    // them to the same side.
    painter.Fill([&](float t) { return Vec2(eye.X(t), eye.Top(t)); },
                 [&](float t) { return Vec2(eye.X(t), eye.Bottom(t)); }, lift, uv, 2);
}

}  // namespace

Model BuildFace(const Member& member, Form form) {
    using enum Material::Shading;
    Model model;
    model.AddBone("Head", -1, kHeadJoint);
    const Texture skin = PaintSkin(member);
    SculptHead(model.AddMesh("head_mesh")
                   .Add({"skin", skin, Soft, OutlineOf(form) * 0.55f, member.skin * Rgb(0.55f, 0.36f, 0.36f)}),
               form);

    Mesh& face = model.AddMesh("face_mesh");
    Surface& features = face.surfaces.emplace_back(DrawFeatures(member, {}, form));
    // A closed lid has no area to tell its front from its back.
    features.material = {.name = "features", .texture = skin, .shading = Soft, .doubleSided = true};
    // Vertices from here on belong to the nose, which is added after the count so that the shapes
    // do not move it.
    const std::size_t moving = features.vertices.size();
    SculptNose(features);
    for (const auto name : kShapeNames) {
        const Surface changed = DrawFeatures(member, StateOf(name), form);
        // Each shape has an entry for every vertex, nose included, and is appended in step with
        // its name, so the two lists share their indices.
        auto& shape = features.shapes.emplace_back(features.vertices.size());
        // Shapes hold offsets from the neutral position. The checked access throws if a state ever
        // draws fewer vertices than the neutral face.
        for (std::size_t i = 0; i < moving; ++i)
            shape[i] = changed.vertices.at(i).position - features.vertices[i].position;
        face.shapeNames.push_back(fmt::format("face.{}", name));
    }

    const Material iris{.name = "keepEye", .texture = PaintEye(member.eyeColor), .shading = Soft};
    const Material highlight{.name = "keepHighlight", .texture = PaintHighlight(), .shading = Unlit, .blended = true};
    // L is the negative side, as in DrawFeatures, where index 0 of the eyes is also at -1; the
    // wink shapes rely on the same order.
    for (const auto& [letter, side] : {std::pair{'L', -1.f}, std::pair{'R', 1.f}}) {
        const Eye eye{side, member.eyeTilt};
        AddEyeLayer(model, fmt::format("eye{}_mesh", letter), iris, eye, 0.0005f, form);
        AddEyeLayer(model, fmt::format("eyeHighLight{}_mesh", letter), highlight, eye, 0.0009f, form);
    }
    return model;
}

}  // namespace content
