/*
 * Builds a member's skeleton, clothed body mesh and springs from measures written in code.
 * BuildBody lays down the bones first, since vertex weights refer to them by index. It then hands
 * the model and one surface to a Tailor, and the sewing function picked by the outfit's style
 * calls the garment methods. Those share one sculptor, whose weights, colours and frame stay as
 * the last call left them, so a garment sets what it needs before it adds shapes. Limbs are
 * measured on the right and mirrored for the left.
 */
#include <algorithm>

#include "sandbox/content/generator/figure.h"

namespace content {
namespace {

using enum Swatch;

constexpr float kCollar = 1.335f, kWaist = 1.01f, kSeat = 0.8f;
/// The right arm and leg; the left ones mirror them.
constexpr Vec3 kShoulder{0.126f, 1.258f, -0.008f}, kElbow{0.18f, 1.034f, -0.008f}, kWrist{0.229f, 0.83f, -0.008f};
constexpr Vec3 kGrip{0.236f, 0.77f, -0.004f};
constexpr Vec3 kHip{0.072f, 0.84f, 0}, kKnee{0.072f, 0.475f, 0}, kAnkle{0.072f, 0.085f, 0};

std::string Named(float side, std::string_view bone) { return fmt::format("{}{}", side < 0 ? "Left" : "Right", bone); }

/// A stretch of a limb's covering: (distance along the limb, radius) pairs.
using Profile = std::vector<Vec2>;

/// Cloth that hangs round the figure.
struct Drape {
    /// From top to hem: half the width, height, and half the depth.
    std::vector<Vec3> profile;
    /// The degrees left open on either side of the front, at the top and at the hem.
    Vec2 opening;
    // The share of the radius by which neighbouring columns swing out and in at the hem: 0.05
    // gives 1.05 and 0.95 in turn. Zero leaves the cloth smooth.
    float pleats = 0;
};

// Holds the model and the surface by reference, so both must outlive it. Methods that move the
// sculptor's frame put it back with Place({}), because others give their positions in the model's
// own space. Weapon does not do so itself, and BuildBody calls it last.
class Tailor {
public:
    Tailor(Model& model, Surface& surface, Form form) : model_(model), surface_(surface), s_(surface), form_(form) {
        s_.detail = DetailOf(form);
    }

    void Torso() {
        // Height, half the width, and the reach to the front and the back.
        static const std::vector<Vec4> kRows{
            {kCollar, 0.036f, 0.03f, -0.042f}, {1.31f, 0.06f, 0.042f, -0.054f},  {1.282f, 0.124f, 0.058f, -0.066f},
            {1.24f, 0.12f, 0.084f, -0.074f},   {1.19f, 0.115f, 0.108f, -0.074f}, {1.15f, 0.112f, 0.108f, -0.071f},
            {1.09f, 0.1f, 0.084f, -0.064f},    {kWaist, 0.094f, 0.072f, -0.06f}, {0.94f, 0.116f, 0.078f, -0.075f},
            {0.87f, 0.138f, 0.082f, -0.09f},   {kSeat, 0.13f, 0.066f, -0.076f},  {kSeat - 0.02f, 0, 0, 0}};
        OnTrunk();
        s_.paint = [](Vertex& vertex) {
            const float y = vertex.position.y;
            // The stretch from collar to waist takes two thirds of the picture's height and the
            // one from waist to seat the last third. So 1.335 gives 0, the waist at 1.01 gives 2/3
            // from either branch, and the seat at 0.8 gives 1.
            const float down =
                y > kWaist ? engine::InverseLerp(kCollar, kWaist, y) * 2 : 2 + engine::InverseLerp(kWaist, kSeat, y);
            vertex.uv = TorsoUv({vertex.uv.x, down / 3});
        };
        // Twelve rows bound eleven strips, so v * rows comes out as a row number: 0 at the collar
        // and 11 at the last row, whose zero radii close the body from below.
        const int rows = static_cast<int>(kRows.size()) - 1;
        s_.Sheet(Columns(20), rows, [&](float u, float v) {
            const Vec4 row = kRows[engine::RoundToInt(v * rows)];
            // Turn 0 is the front, so with 180 added the two edges of the sheet meet at the back.
            const Vec3 turn = Around(360 * u + 180);
            // Fills out the diagonals and leaves the front, back and sides as measured. At 45
            // degrees both squares are 0.5, which makes the factor 1.075.
            const float squareness = 1 + 0.3f * turn.x * turn.x * turn.z * turn.z;
            // The depth slides from the back reach to the front reach. At the waist that is -0.06
            // behind, 0.072 in front and halfway, 0.006, at the sides.
            return Vec3(turn.x * squareness * row.y, row.x, glm::mix(row.w, row.z, (turn.z * squareness + 1) / 2));
        });
        Dip(s_, SkinShade);
        // The neck belongs to the Neck bone up to 1.36 and to the Head bone from 1.41, so that its
        // upper end goes along when the head turns.
        s_.skin = [neck = Bone("Neck"), head = Bone("Head")](Vec3 at) {
            return Weights(neck, head, Ramp(1.36f, 1.41f, at.y));
        };
        s_.Lathe({0, 0, -0.006f}, {{0.029f, 1.32f}, {0.0245f, 1.365f}, {0.028f, 1.42f}}, 10);
    }

    void Collar(Swatch swatch, float top, float radius) {
        OnTrunk();
        Dip(s_, swatch);
        s_.Lathe({0, 0, -0.007f}, {{0.05f, 1.312f}, {0.038f, 1.335f}, {radius, top}, {0.022f, top - 0.002f}}, 12);
    }

    void Scarf(Swatch swatch) {
        OnTrunk();
        Dip(s_, swatch);
        s_.Ring({0, 1.326f, 0}, {0, 1, 0.3f}, 0.052f, 0.024f, 12);
        s_.Curve({{0, 1.31f, 0.06f}, {0, 1.27f, 0.083f}, {0, 1.225f, 0.104f}}, {0.05f, 0.034f, 0}, 3, 6, 0.3f);
    }

    void Belt(Swatch swatch, float y, Vec2 radii) {
        OnTrunk();
        Dip(s_, swatch);
        // The profile below gives radii as shares of `radii`: a 1 becomes 0.108 sideways and 0.08
        // to the front for the armor's belt. Heights are not scaled. The frame must be reset
        // before the brooch, whose place is given in model space.
        s_.Place({0, y, 0.004f}, {}, {radii.x, 1, radii.y});
        s_.Lathe({}, {{0.9f, 0.018f}, {1, 0.016f}, {1.06f, -0.016f}, {0.9f, -0.018f}}, 16);
        s_.Place({});
        Brooch({0, y, radii.y + 0.008f}, 0.022f);
    }

    void Brooch(Vec3 at, float size) {
        Dip(s_, Trim);
        s_.Ball(at, {size, size, size * 0.35f}, 8);
        Dip(s_, Gem);
        // The gem is smaller than its setting and moved forward by a quarter of the size, or it
        // would be buried inside.
        s_.Ball(at + Vec3(0, 0, size * 0.25f), Vec3(0.55f, 0.55f, 0.35f) * size, 6);
    }

    void Pouch(float turn, float radius) {
        s_.Bind(Bone("Hips"));
        // Turning by the same angle that places the pouch makes its front face away from the body,
        // so the button at positive z ends up on the outside.
        s_.Place(Around(turn, radius, 0.895f), {-12, turn, 0});
        Dip(s_, Leather);
        s_.Tube({{{0, 0.05f, 0}, 0},
                 {{0, 0.045f, 0}, 0.04f, 0.022f},
                 {{0, -0.035f, 0}, 0.044f, 0.028f},
                 {{0, -0.05f, 0}, 0}},
                6);
        Dip(s_, Trim);
        s_.Ball({0, 0.01f, 0.026f}, Vec3(0.008f), 4);
        s_.Place({});
    }

    /// Distances run from 0 at the shoulder over 1 at the elbow to 2 at the wrist.
    void Sleeves(Swatch swatch, const Profile& profile) {
        Limbs(swatch, profile, {kShoulder, kElbow, kWrist}, {"UpperArm", "LowerArm"});
    }
    /// Distances run from 0 at the hip over 1 at the knee to 2 at the ankle.
    void Legs(Swatch swatch, const Profile& profile) {
        Limbs(swatch, profile, {kHip, kKnee, kAnkle}, {"UpperLeg", "LowerLeg"});
    }

    // The puff widens the sleeve fully near the shoulder, by half at 0.45 and not at all from 0.85
    // on. Gloves and bracers therefore meet the same forearm whatever the puff is.
    void FittedSleeves(Swatch swatch, float puff = 0) {
        Sleeves(swatch, {{-0.145f, 0},
                         {-0.1f, 0.026f + puff},
                         {0.05f, 0.038f + puff},
                         {0.45f, 0.034f + puff / 2},
                         {0.85f, 0.029f},
                         {1, 0.031f},
                         {1.15f, 0.029f},
                         {1.4f, 0.028f},
                         {1.98f, 0.02f}});
    }
    // These end at 1.35, so the boots worn with them must reach up that far. A cuff starts at top
    // - 0.06: the robe's boots with 1.4 start at 1.34 and still cover the end, while the work
    // boots with 1.48 need trousers of their own.
    void Leggings(Swatch swatch) {
        Legs(swatch,
             {{-0.12f, 0.058f}, {0.12f, 0.069f}, {0.5f, 0.06f}, {0.88f, 0.046f}, {1.08f, 0.043f}, {1.35f, 0.04f}});
    }

    /// Boots up to `top`, a distance along the leg.
    void Boots(Swatch swatch, Swatch cuff, float top) {
        // For low boots the second section waits until 1.35, so a top of 1.02 keeps its width down
        // the calf; a top of 1.48 gives 1.58. The top must stay under 1.7, or this section would
        // pass the next one at 1.8.
        Legs(swatch, {{top, 0.05f}, {std::max(top + 0.1f, 1.35f), 0.051f}, {1.8f, 0.033f}, {2.08f, 0.032f}});
        // The second section lies higher than the first and is wider, so the edge folds outwards
        // and shows some thickness. Its radius of 0.06 keeps the cuff outside the boot's 0.05.
        Legs(cuff, {{top - 0.04f, 0.04f}, {top - 0.06f, 0.06f}, {top + 0.09f, 0.056f}, {top + 0.1f, 0.045f}});
        BothSides([&](float side) {
            s_.Bind(Bone(Named(side, "Foot")));
            Dip(s_, swatch);
            const auto at = [](float y, float z) { return Vec3(kAnkle.x, y, z); };
            s_.Tube({{at(0.045f, -0.046f), 0},
                     {at(0.046f, -0.034f), 0.029f, 0.044f},
                     {at(0.05f, 0.02f), 0.035f, 0.05f},
                     {at(0.03f, 0.085f), 0.037f, 0.03f},
                     {at(0.02f, 0.13f), 0.024f, 0.02f},
                     {at(0.016f, 0.15f), 0}},
                    8, engine::kUp);
        });
    }

    void Hands(Swatch swatch) {
        BothSides([&](float side) {
            s_.Bind(Bone(Named(side, "Hand")));
            Dip(s_, swatch);
            // Multiplied onto the frame, not placed anew, since that would lose the mirroring set
            // by BothSides. The 13 degrees carry on the line of the forearm, which leans outwards
            // by 0.049 over a drop of 0.204, about 13.5 degrees.
            s_.frame *= engine::Compose(kWrist, engine::Euler(0, 0, 13), Vec3(1));
            s_.Tube({{{0, 0.02f, 0}, 0.016f, 0.019f},
                     {{0, -0.03f, 0}, 0.014f, 0.029f},
                     {{0, -0.066f, 0}, 0.011f, 0.03f},
                     {{-0.002f, -0.076f, 0}, 0}},
                    8);
            s_.Curve({{-0.004f, -0.015f, 0.016f}, {-0.012f, -0.042f, 0.036f}, {-0.018f, -0.074f, 0.04f}},
                     {0.012f, 0.009f, 0.008f, 0.003f}, 3, 4);
            // Leaves just this side's lambda: in battle one ball takes the place of the four
            // fingers.
            if (form_ == Form::Battle) return s_.Ball({-0.01f, -0.072f, 0}, {0.022f, 0.024f, 0.032f}, 6);
            for (int finger = 0; finger < 4; ++finger) {
                // The fingers lie 0.014 apart, from 0.021 to -0.021. The lengths come to about
                // 0.060, 0.067, 0.062 and 0.055, so the second is the longest, and the curl grows
                // from 0.014 to 0.026.
                const float z = 0.021f - finger * 0.014f, length = 0.068f - std::abs(finger - 1.2f) * 0.007f,
                            curl = 0.014f + finger * 0.004f;
                s_.Curve(
                    {{0, -0.06f, z}, {-0.002f, -0.065f - length / 2, z * 1.08f}, {-curl, -0.062f - length, z * 1.08f}},
                    {0.009f, 0.008f, 0.0075f, 0.003f}, 3, 4);
            }
        });
    }

    void Pauldrons() {
        // One fixed set of weights serves the whole piece, so it moves stiffly, as a plate should,
        // and does not bend with the arm.
        BothSides([&](float side) {
            // Mostly the chest's, or a raised arm would turn it upside down.
            s_.skin = [weights = Weights(Bone("Chest"), Bone(Named(side, "UpperArm")), 0.2f)](Vec3) { return weights; };
            s_.frame *= engine::Compose(kShoulder + Vec3(0.012f, -0.002f, 0), engine::Euler(0, 0, -28), Vec3(0.92f));
            Dip(s_, Metal);
            s_.Lathe({}, {{0, 0.05f}, {0.034f, 0.042f}, {0.056f, 0.018f}, {0.064f, -0.012f}}, 10);
            Dip(s_, Trim);
            s_.Lathe({}, {{0.062f, -0.006f}, {0.07f, -0.014f}, {0.066f, -0.024f}, {0.02f, -0.02f}}, 10);
        });
    }

    /// Hangs from the waist to `hem` and follows the legs.
    void Skirt(float hem, float flare, Vec2 opening = {}) {
        const glm::ivec4 legs{Bone("LeftUpperLeg"), Bone("RightUpperLeg"), Bone("LeftLowerLeg"), Bone("RightLowerLeg")};
        // The shares must add up to 1 in both branches. In the middle at a height of 0.25, for
        // example, `sides` is 0.5 and 0.5 and `shin` is 0.7, which gives the upper legs 0.15 each
        // and the lower legs 0.35 each. The order in `legs`, left before right and upper before
        // lower, has to match the order of the shares.
        s_.skin = [hips = Bone("Hips"), legs](Vec3 at) {
            const float right = Ramp(-0.1f, 0.1f, at.x);
            const Vec2 sides(1 - right, right);
            Weights weights;
            if (at.y > kKnee.y) {
                const float follow = 0.95f * Ramp(0.93f, 0.72f, at.y);
                weights.bones = {legs.x, legs.y, hips, 0};
                weights.shares = {sides * follow, 1 - follow, 0};
            } else {
                // A long skirt bends at the knee, or it would tip up like a bell and let the boots through.
                const float shin = 0.7f * Ramp(kKnee.y + 0.05f, 0.25f, at.y);
                weights.bones = legs;
                weights.shares = {sides * (1 - shin), sides * shin};
            }
            return weights;
        };
        // Goes from hip height at 0 to the hem at 1, widening as it falls. The robe's hem at 0.17
        // with a flare of 0.115 ends 0.273 to the side and about 0.239 to the front.
        const auto below = [&](float t) {
            return Vec3(0.158f + flare * t, glm::mix(0.87f, hem, t), 0.112f + flare * 1.1f * t);
        };
        Hang({{{0.104f, 0.995f, 0.08f}, {0.134f, 0.94f, 0.098f}, below(0), below(0.33f), below(0.67f), below(1)},
              opening,
              0.05f},
             SkirtUv);
    }

    /// A short cape round the shoulders.
    void Mantle(Swatch swatch) {
        // Its colour also caps the sleeves, which show through when an arm is lifted.
        Sleeves(swatch, {{-0.15f, 0}, {-0.1f, 0.029f}, {0.05f, 0.042f}, {0.3f, 0.04f}});
        // Near the neck the cloth stays with the chest; from 0.18 outwards the nearer arm has a
        // share of 0.8, so the mantle lifts with it.
        s_.skin = [chest = Bone("Chest"), left = Bone("LeftUpperArm"), right = Bone("RightUpperArm")](Vec3 at) {
            return Weights(chest, at.x < 0 ? left : right, 0.8f * Ramp(0.11f, 0.18f, std::abs(at.x)));
        };
        Hang({{{0.042f, 1.336f, 0.046f},
               {0.1f, 1.31f, 0.066f},
               {0.16f, 1.292f, 0.082f},
               {0.188f, 1.248f, 0.102f},
               {0.204f, 1.17f, 0.122f}},
              {6, 26},
              0.025f},
             CapeUv);
        // Brooch sets no weights, so it takes those of the mantle. It lies well inside 0.11 from
        // the middle and thus stays fixed to the chest.
        Brooch({0, 1.305f, 0.058f}, 0.018f);
    }

    /// A long cape down the back, which swings.
    void Cape() {
        const std::array<Vec3, 3> joints{{{0, 1.25f, -0.09f}, {0, 0.92f, -0.16f}, {0, 0.56f, -0.24f}}};
        // These bones are not part of Skeleton, so the weights below can refer to them only after
        // they are added here. A second call would add the same names again.
        const int chest = Bone("Chest"), upper = model_.AddBone("Cape1", chest, joints[0]),
                  lower = model_.AddBone("Cape2", upper, joints[1]);
        model_.AddBone("CapeEnd", lower, joints[2]);
        model_.components += SpringComponent("Cape1", joints[1] - joints[0], 0.04f, "WaistCollider");
        model_.components += SpringComponent("Cape2", joints[2] - joints[1], 0.025f, "WaistCollider");
        s_.skin = [=](Vec3 at) {
            // The two branches meet without a tear: at 1.05 both give the vertex wholly to Cape1.
            // No vertex has a share in CapeEnd.
            return at.y > 1.05f ? Weights(chest, upper, Ramp(1.28f, 1.1f, at.y))
                                : Weights(upper, lower, Ramp(1.02f, 0.8f, at.y));
        };
        Hang({{{0.07f, 1.312f, 0.06f},
               {0.145f, 1.25f, 0.096f},
               {0.175f, 1.08f, 0.128f},
               {0.23f, 0.9f, 0.175f},
               {0.27f, 0.72f, 0.225f},
               {0.3f, 0.52f, 0.27f}},
              {105, 118},
              0.04f},
             CapeUv);
    }

    void Weapon(std::string_view name) {
        // A bow goes into the left hand and other weapons into the right. Only the position is
        // mirrored, not the scale, so the weapon keeps its shape.
        const float side = name == "bow" ? -1 : 1;
        s_.Bind(Bone(Named(side, "Grip")));
        s_.Place(kGrip * Vec3(side, 1, 1));
        AddWeapon(s_, name);
    }

private:
    int Bone(std::string_view name) const { return BoneIndex(model_, name); }
    // The count stays even: outside the full form 24 becomes 14, 20 becomes 12 and 12 becomes 8.
    // Hang relies on that, because the first and last columns of a closed skirt must fall on the
    // same side of a pleat.
    int Columns(int full) const { return form_ == Form::Full ? full : full / 4 * 2 + 2; }

    void OnTrunk() {
        // At 1.05 both branches give the vertex wholly to Spine, so the trunk bends without a step
        // there.
        s_.skin = [hips = Bone("Hips"), spine = Bone("Spine"), chest = Bone("Chest")](Vec3 at) {
            return at.y < 1.05f ? Weights(hips, spine, Ramp(0.96f, 1.05f, at.y))
                                : Weights(spine, chest, Ramp(1.05f, 1.17f, at.y));
        };
    }

    void BothSides(const std::function<void(float)>& add) {
        for (const float side : {-1.f, 1.f}) {
            // The negative scale mirrors the left side. Code run by `add` may multiply the frame
            // but must not replace it.
            s_.Place({}, {}, {side, 1, 1});
            add(side);
        }
        s_.Place({});
    }

    void Limbs(Swatch swatch, const Profile& profile, const std::array<Vec3, 3>& joints,
               const std::array<const char*, 2>& bones) {
        std::vector<Section> sections;
        // Distances are laid along the straight line from the first joint to the last, and values
        // below 0 or above 2 run on past its ends. The middle joint sets only the height of the
        // bend: distance 1 on a leg lies at 0.4625, close to the knee at 0.475.
        for (const Vec2& at : profile) sections.push_back({glm::mix(joints[0], joints[2], at.x / 2), at.y});
        BothSides([&](float side) {
            Dip(s_, swatch);
            s_.skin = [upper = Bone(Named(side, bones[0])), lower = Bone(Named(side, bones[1])),
                       y = joints[1].y](Vec3 at) { return Weights(upper, lower, Ramp(y + 0.04f, y - 0.04f, at.y)); };
            s_.Tube(sections, 10);
        });
    }

    /// Both faces of the cloth: the pattern outside and a plain lining.
    void Hang(const Drape& drape, Vec2 (*uv)(Vec2)) {
        const int rows = static_cast<int>(drape.profile.size()) - 1, columns = Columns(drape.opening.x > 90 ? 12 : 24);
        const auto point = [&](float u, float v, float inset) {
            const Vec3 row = drape.profile[engine::RoundToInt(v * rows)];
            const float gap = glm::mix(drape.opening.x, drape.opening.y, v);
            // A closed drape has its seam at the back. An open one runs from one edge of the gap
            // round the back to the other: the cape's 105 covers 105 to 255 degrees at the top.
            // Both ends of an opening must be zero or neither, since the two cases start on
            // opposite sides.
            const float turn = gap == 0 ? 360 * u + 180 : glm::mix(gap, 360 - gap, u);
            const float pleat = 1 + drape.pleats * v * (engine::RoundToInt(u * columns) % 2 ? 1 : -1) - inset;
            return Around(turn, pleat, 1) * row;
        };
        // Lays the pattern out by height rather than by row, as the rows are unevenly spaced. It
        // refers to the arguments of Hang and must not be called after Hang returns.
        s_.paint = [&](Vertex& vertex) {
            vertex.uv = uv(
                {vertex.uv.x, engine::InverseLerp(drape.profile.front().y, drape.profile.back().y, vertex.position.y)});
        };
        auto& vertices = surface_.vertices;
        // An index, since adding vertices may move the vector's storage. The lining is made with
        // the same columns and rows, so its vertex for number i is expected at i + count.
        const auto first = vertices.size();
        s_.Sheet(columns, rows, [&](float u, float v) { return point(u, v, 0); });
        const auto count = vertices.size() - first;
        Dip(s_, MainDark);
        s_.inverted = true;
        s_.Sheet(columns, rows, [&](float u, float v) { return point(u, v, 0.03f); });
        s_.inverted = false;
        // With weights for its own place the lining would come through the cloth wherever a pose bends that.
        for (std::size_t i = first; i < first + count; ++i) vertices[i + count].weights = vertices[i].weights;
    }

    Model& model_;
    Surface& surface_;
    Sculptor s_;
    Form form_;
};

void SewArmor(Tailor& t) {
    t.Collar(Dark, 1.354f, 0.031f);
    t.FittedSleeves(Main);
    t.Sleeves(Metal, {{1.22f, 0.026f}, {1.2f, 0.04f}, {1.45f, 0.035f}, {1.9f, 0.027f}});
    t.Sleeves(Trim, {{1.86f, 0.029f}, {2.02f, 0.031f}, {2.02f, 0.015f}});
    t.Hands(Dark);
    t.Pauldrons();
    t.Leggings(Dark);
    t.Boots(Metal, Trim, 1.02f);
    t.Skirt(0.53f, 0.06f);
    t.Belt(Leather, 0.99f, {0.108f, 0.08f});
    t.Cape();
}

void SewRobe(Tailor& t) {
    t.Collar(Main, 1.355f, 0.032f);
    t.Sleeves(Main, {{0.1f, 0.036f}, {0.4f, 0.037f}, {0.85f, 0.032f}, {1, 0.035f}, {1.15f, 0.036f}, {1.7f, 0.058f}});
    // The last two sections turn back up inside the sleeve, which gives the wide cuff an inner
    // face. The dark tube below fills the space between that and the hand.
    t.Sleeves(Second, {{1.68f, 0.058f}, {1.92f, 0.068f}, {1.9f, 0.06f}, {1.7f, 0.02f}});
    t.Sleeves(Trim, {{1.64f, 0.058f}, {1.71f, 0.0615f}});
    t.Sleeves(Dark, {{1.6f, 0.024f}, {1.98f, 0.021f}});
    t.Hands(Skin);
    t.Leggings(Dark);
    t.Boots(Leather, Trim, 1.4f);
    t.Skirt(0.17f, 0.115f);
    t.Belt(Trim, 1.0f, {0.106f, 0.08f});
    t.Mantle(Second);
}

void SewCoat(Tailor& t) {
    t.Collar(Second, 1.366f, 0.046f);
    t.FittedSleeves(Main, 0.004f);
    t.Sleeves(Second, {{1.62f, 0.024f}, {1.58f, 0.041f}, {1.96f, 0.031f}, {1.96f, 0.015f}});
    t.Sleeves(Trim, {{0.3f, 0.0405f}, {0.38f, 0.0395f}});
    t.Hands(White);
    t.Leggings(Dark);
    t.Boots(Leather, MainDark, 1.08f);
    // The front stands open by 28 degrees in all at the waist and by 84 at the hem.
    t.Skirt(0.38f, 0.085f, {14, 42});
    t.Belt(Leather, 1.0f, {0.105f, 0.079f});
}

void SewTunic(Tailor& t) {
    t.Scarf(MainDark);
    t.FittedSleeves(Second, 0.002f);
    t.Sleeves(Leather, {{1.3f, 0.028f}, {1.28f, 0.037f}, {1.96f, 0.026f}, {1.97f, 0.015f}});
    t.Hands(Skin);
    t.Leggings(Dark);
    t.Boots(Leather, Second, 1.12f);
    t.Skirt(0.6f, 0.04f);
    t.Belt(Leather, 0.975f, {0.118f, 0.086f});
    t.Pouch(62, 0.155f);
    t.Mantle(MainDark);
}

void SewWork(Tailor& t) {
    t.Scarf(MainDark);
    t.FittedSleeves(Second, 0.007f);
    t.Sleeves(Leather, {{1.5f, 0.026f}, {1.42f, 0.047f}, {1.8f, 0.031f}, {2.02f, 0.025f}});
    t.Hands(Leather);
    // Takes the place of both leggings and skirt, so it starts higher, at -0.2. It narrows to end
    // at 1.46, inside the boots' cuff, which begins at 1.42.
    t.Legs(Main, {{-0.2f, 0.05f},
                  {0.05f, 0.077f},
                  {0.5f, 0.075f},
                  {0.88f, 0.066f},
                  {1.1f, 0.067f},
                  {1.35f, 0.066f},
                  {1.46f, 0.04f}});
    t.Legs(MainDark, {{0.86f, 0.069f}, {1.0f, 0.073f}, {1.14f, 0.069f}});
    t.Boots(Leather, Second, 1.48f);
    t.Belt(Leather, 0.955f, {0.118f, 0.086f});
    t.Pouch(68, 0.148f);
    t.Pouch(-68, 0.148f);
}

}  // namespace

// The index is what weights and parents store, so bones may be appended later but not reordered.
// An unknown name throws rather than binding vertices to a wrong bone.
int BoneIndex(const Model& model, std::string_view name) {
    const auto bone = std::ranges::find(model.bones, name, &Bone::name);
    if (bone == model.bones.end()) throw std::runtime_error(fmt::format("There is no bone \"{}\"", name));
    return static_cast<int>(bone - model.bones.begin());
}

Model Skeleton() {
    Model model;
    const int hips = model.AddBone("Hips", -1, {0, 0.856f, 0});
    const int chest = model.AddBone("Chest", model.AddBone("Spine", hips, {0, 1.0f, 0}), {0, 1.12f, 0});
    model.AddBone("Head", model.AddBone("Neck", chest, {0, 1.325f, -0.008f}), kHeadJoint);
    for (const float side : {-1.f, 1.f}) {
        // `parent` is the lambda's own copy and moves on to the bone just added, so the listed
        // joints hang from one another in order.
        const auto chain = [&](int parent, std::initializer_list<std::pair<const char*, Vec3>> joints) {
            for (const auto& [name, at] : joints)
                parent = model.AddBone(Named(side, name), parent, at * Vec3(side, 1, 1));
        };
        chain(chest, {{"UpperArm", kShoulder}, {"LowerArm", kElbow}, {"Hand", kWrist}, {"Grip", kGrip}});
        chain(hips, {{"UpperLeg", kHip}, {"LowerLeg", kKnee}, {"Foot", kAnkle}});
    }
    return model;
}

// Only the direction of `tip`, the way from this bone to the next joint, counts. For Cape1, (0,
// -0.33, -0.07) is written as 0.000 -0.978 -0.208. A zero vector would have no direction.
std::string SpringComponent(std::string_view bone, Vec3 tip, float stiffness, std::string_view colliders) {
    const Vec3 axis = engine::Normalize(tip);
    return fmt::format(
        R"(    <At node="{}"><Add.SpringBone boneAxis="{:.3f} {:.3f} {:.3f}" radius="0.02" stiffnessForce="{}" dragForce="0.35" springForce="0 -0.002 0" colliderNameList="{}"/></At>)"
        "\n",
        bone, axis.x, axis.y, axis.z, stiffness, colliders);
}

Model BuildBody(const Member& member, const Outfit& outfit, Form form) {
    static const std::map<std::string_view, void (*)(Tailor&)> kPatterns{
        {"armor", SewArmor}, {"robe", SewRobe}, {"coat", SewCoat}, {"tunic", SewTunic}, {"work", SewWork}};
    Model model = Skeleton();
    const int eyes = model.AddBone("Eyes", BoneIndex(model, "Head"), {0, kEyeLevel, 0.05f});
    model.AddBone("Lefteye", eyes, {-0.038f, kEyeLevel, 0.05f});
    model.AddBone("Righteye", eyes, {0.038f, kEyeLevel, 0.05f});
    // This assigns the text, so it must come before the pattern: Cape appends its springs to it,
    // and they name the WaistCollider declared here.
    model.components =
        R"(    <At node="Chest"><SpringCollider name="ChestCollider" position="0 0.09 0.005" radius="0.095"/></At>
    <At node="Hips">
      <SpringCollider name="WaistCollider" position="0 0.08 0" radius="0.115"/>
      <CapsuleCollider name="TouchCollider" center="0 -0.16 0" radius="0.24" height="1.4"/>
    </At>
    <At node="Head"><Add.SphereCollider center="0 0.1 0" radius="0.17"/></At>
)";

    const Material material{"outfit", PaintOutfit(outfit.style, PaletteOf(member, outfit)), Material::Shading::Toon,
                            OutlineOf(form)};
    Tailor tailor(model, model.AddMesh("body_mesh").Add(material), form);
    tailor.Torso();
    // A style without a pattern throws std::out_of_range here.
    kPatterns.at(outfit.style)(tailor);
    if (form == Form::Battle) tailor.Weapon(member.weapon);
    return model;
}

}  // namespace content
