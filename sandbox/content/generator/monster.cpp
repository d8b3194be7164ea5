/*
 * Builds monsters out of simple solids and gives them their battle clips. `BuildMonster` looks up
 * a shape function by name, and that function adds its parts through `Creature`, which binds them
 * to bones and mirrors those that come in pairs. The function hands back a `Gait`, from which
 * `AddStates` samples every clip through `Stance`. Shapes and clips meet only in the bone names
 * "Body", "Head", "Tail", "LeftLimb" and "RightLimb", so these must be spelled alike on both
 * sides. The texture is painted separately, so that one shape can appear in several colourings.
 */
#include "sandbox/content/generator/monster.h"

#include "sandbox/content/generator/figure.h"
#include "sandbox/content/generator/motion.h"

namespace content {
namespace {

using enum Swatch;
using engine::Euler;

/// How a monster carries itself.
struct Gait {
    // `squash` is the share by which the body stretches and flattens, and `hover` is how far it
    // floats up and down from its rest height.
    float squash = 0.03f, hover = 0;
    /// The swing of its arms or wings in degrees, and their beats in one idle round.
    float flap = 6, beats = 1;
};

class Creature {
public:
    // The body has to be the first bone: `Joint` names bone 0 as its parent and `Limbs` binds back
    // to 0.
    Creature(Model& model, Surface& surface) : s(surface), model_(model) { s.Bind(model.AddBone("Body", -1, {})); }

    /// The shapes that follow hang from a new bone of the body.
    void Joint(std::string name, Vec3 at) { s.Bind(model_.AddBone(std::move(name), 0, at)); }

    // Runs `add` once for each side with x mirrored, then clears the placement so that later
    // shapes are not mirrored. Both halves stay on the current bone. `add` must not set a
    // placement of its own, as that would replace the mirror.
    void Pair(const std::function<void()>& add) {
        for (const float side : {-1.f, 1.f}) {
            s.Place({}, {}, {side, 1, 1});
            add();
        }
        s.Place({});
    }

    // Like `Pair`, but each side gets its own bone, so the two can swing apart. The shoulder is
    // mirrored by hand because the placement applies to shapes, not to bones. Afterwards the body
    // is bound again, whereas a plain `Joint` stays bound until the next one.
    void Limbs(Vec3 shoulder, const std::function<void()>& add) {
        for (const float side : {-1.f, 1.f}) {
            Joint(side < 0 ? "LeftLimb" : "RightLimb", shoulder * Vec3(side, 1, 1));
            s.Place({}, {}, {side, 1, 1});
            add();
        }
        s.Place({});
        s.Bind(0);
    }

    void Ball(Swatch swatch, Vec3 center, Vec3 radii, int sides = 12) {
        Dip(s, swatch);
        s.Ball(center, radii, sides);
    }

    // Tapers from the full radius over 0.7 of it to a point, so `path` is given as three points,
    // one for each radius.
    void Horn(Swatch swatch, const std::vector<Vec3>& path, float radius) {
        Dip(s, swatch);
        s.Curve(path, {radius, radius * 0.7f, 0}, 4, 6, 1, engine::kRight);
    }

    // `at` is the eye on the positive side. The highlight is shifted towards positive x before
    // mirroring, so it lies on the outer half of both eyes.
    void Eyes(Vec3 at, float size, Swatch iris) {
        Pair([&] {
            Ball(iris, at, Vec3(0.75f, 1, 0.45f) * size, 10);
            // The pupil reaches 0.25 + 0.3 = 0.55 of `size` forward, past the iris at 0.45, or it
            // would be buried. A dark iris needs none, since it would not show.
            if (iris != Dark) Ball(Dark, at + Vec3(0, 0, size * 0.25f), Vec3(0.26f, 0.75f, 0.3f) * size, 6);
            Ball(White, at + Vec3(0.2f, 0.4f, 0.4f) * size, Vec3(0.25f, 0.25f, 0.15f) * size, 6);
        });
    }

    /// A membrane between fingers that spread from the wrist to `tips`.
    void Wing(Vec3 shoulder, Vec3 wrist, const std::vector<Vec3>& tips, float bone) {
        Dip(s, MainDark);
        s.Curve({shoulder, wrist}, {bone * 1.4f, bone}, 1, 6);
        for (const Vec3& tip : tips) s.Curve({wrist, tip}, {bone, bone * 0.3f}, 1, 4);
        Dip(s, Second);
        for (std::size_t i = 0; i < tips.size(); ++i) {
            // Each tip is joined to the next one and the last to the shoulder, which closes the
            // membrane along the arm.
            const Vec3 next = i + 1 < tips.size() ? tips[i + 1] : shoulder;
            // The middle of the free edge is pulled 22% towards the wrist, which gives the hem its
            // hollow curve.
            const Vec3 scallop = glm::mix((tips[i] + next) / 2.f, wrist, 0.22f);
            // Every triangle is added twice, facing either way along z, so that the membrane shows
            // from the front and from behind. Three tips make 3 * 2 * 2 = 12 triangles.
            for (const float side : {-1.f, 1.f})
                for (const Vec3& edge : {tips[i], next}) s.Triangle(wrist, edge, scallop, {0, 0, side});
        }
    }

    // The bone, the placement, the colour and `faceted` stay in force until they are set again, so
    // the order of calls in a shape function matters.
    Sculptor s;

private:
    Model& model_;
};

Gait ShapeSlime(Creature& c) {
    Dip(c.s, Main);
    c.s.Lathe(
        {},
        {{0, 0}, {0.3f, 0.01f}, {0.42f, 0.1f}, {0.45f, 0.22f}, {0.41f, 0.37f}, {0.3f, 0.5f}, {0.15f, 0.58f}, {0, 0.6f}},
        18);
    c.Ball(White, {-0.2f, 0.47f, 0.22f}, {0.06f, 0.035f, 0.05f}, 8);
    c.Eyes({0.15f, 0.29f, 0.405f}, 0.07f, Dark);
    c.Ball(MainDark, {0, 0.2f, 0.44f}, {0.045f, 0.022f, 0.015f}, 8);
    // Only the stalk and its leaves hang from this bone. The face was added before it and so moves
    // with the body.
    c.Joint("Head", {0, 0.58f, 0});
    c.Horn(Wood, {{0, 0.57f, 0}, {0, 0.68f, 0}, {0.02f, 0.76f, 0}}, 0.018f);
    for (const float side : {-1.f, 1.f}) {
        // The leaves are turned rather than mirrored, so `side` goes into both the roll and the
        // offset. This placement lasts until `Limbs` sets its own.
        c.s.Place({0.02f, 0.73f, 0}, {25, 0, side * 28});
        c.Ball(Gem, {side * 0.1f, 0, 0}, {0.11f, 0.02f, 0.06f}, 8);
    }
    c.Limbs({0.4f, 0.15f, 0}, [&] { c.Ball(Main, {0.47f, 0.12f, 0.12f}, {0.1f, 0.07f, 0.08f}, 8); });
    return {.squash = 0.09f, .flap = 12};
}

Gait ShapeMushroom(Creature& c) {
    Dip(c.s, Second);
    // The stem is left open at the top, at 0.68, because the cap starts at 0.66 and hides the rim.
    c.s.Lathe({}, {{0, 0.06f}, {0.2f, 0.08f}, {0.27f, 0.22f}, {0.25f, 0.42f}, {0.19f, 0.68f}}, 14);
    c.Pair([&] { c.Ball(Wood, {0.14f, 0.05f, 0.08f}, {0.1f, 0.06f, 0.15f}, 8); });
    c.Eyes({0.1f, 0.43f, 0.225f}, 0.055f, Dark);
    c.Ball(MainDark, {0, 0.31f, 0.26f}, {0.035f, 0.03f, 0.015f}, 8);
    c.Limbs({0.22f, 0.4f, 0}, [&] { c.Ball(Second, {0.33f, 0.34f, 0.04f}, {0.12f, 0.055f, 0.06f}, 8); });
    c.Joint("Head", {0, 0.62f, 0});
    Dip(c.s, Main);
    c.s.Lathe(
        {}, {{0, 0.66f}, {0.44f, 0.6f}, {0.54f, 0.65f}, {0.5f, 0.79f}, {0.37f, 0.95f}, {0.18f, 1.05f}, {0, 1.08f}}, 18);
    // Nine spots stand 40 degrees apart, with every third one in the upper ring. The radii and
    // heights follow the profile of the cap: at height 0.82 it is about 0.476 wide, so 0.47 sits
    // on its surface. Changing the cap means moving the spots too.
    for (int i = 0; i < 9; ++i) {
        const bool high = i % 3 == 0;
        c.s.Place(Around(i * 40 + 8, high ? 0.28f : 0.47f, high ? 0.995f : 0.82f), {high ? 28 : 56, i * 40 + 8, 0});
        c.Ball(White, {}, {0.085f, 0.02f, 0.075f}, 8);
    }
    return {.squash = 0.05f, .flap = 18};
}

// There is no "Head" bone here: face and ears belong to the body, and `Stance` moves them along
// with it.
Gait ShapeBat(Creature& c) {
    c.Ball(Main, {0, 0.95f, 0}, {0.26f, 0.25f, 0.24f}, 14);
    c.Ball(Second, {0, 0.94f, 0.24f}, {0.028f, 0.02f, 0.02f}, 6);
    c.Eyes({0.1f, 1.0f, 0.21f}, 0.065f, Trim);
    c.Pair([&] {
        c.Horn(Main, {{0.13f, 1.1f, 0}, {0.21f, 1.26f, 0}, {0.22f, 1.42f, 0}}, 0.095f);
        c.Horn(White, {{0.04f, 0.91f, 0.23f}, {0.04f, 0.88f, 0.245f}, {0.04f, 0.85f, 0.24f}}, 0.016f);
        c.Ball(MainDark, {0.09f, 0.69f, 0}, {0.04f, 0.06f, 0.04f}, 6);
    });
    c.Limbs({0.2f, 0.95f, -0.04f}, [&] {
        c.Wing({0.2f, 0.9f, -0.04f}, {0.5f, 1.24f, -0.04f},
               {{0.92f, 1.08f, -0.08f}, {0.74f, 0.8f, -0.08f}, {0.46f, 0.72f, -0.06f}}, 0.02f);
    });
    c.Joint("Tail", {0, 0.8f, -0.18f});
    c.Horn(MainDark, {{0, 0.82f, -0.16f}, {0, 0.62f, -0.3f}, {0, 0.62f, -0.5f}}, 0.035f);
    // Three wing beats fall into one round. A whole number brings the wings back to where they
    // began, so the idle loop has no jump.
    return {.hover = 0.07f, .flap = 30, .beats = 3};
}

Gait ShapeGolem(Creature& c) {
    // Set before the first shape so that it holds for the whole figure.
    c.s.faceted = true;
    c.Ball(Main, {0, 1.02f, 0}, {0.55f, 0.48f, 0.4f}, 8);
    c.Ball(MainDark, {0, 0.58f, 0}, {0.34f, 0.24f, 0.28f}, 6);
    c.Ball(Second, {0, 1.05f, 0.36f}, {0.12f, 0.16f, 0.08f}, 4);
    c.Pair([&] {
        c.Ball(Main, {0.26f, 0.26f, 0}, {0.2f, 0.32f, 0.22f}, 6);
        c.Ball(MainDark, {0.28f, 0.08f, 0.08f}, {0.22f, 0.11f, 0.3f}, 6);
    });
    // The arm from shoulder to fist is on one bone and swings as a single piece.
    c.Limbs({0.55f, 1.25f, 0}, [&] {
        c.Ball(Main, {0.64f, 1.27f, 0}, Vec3(0.27f), 6);
        c.Horn(Second, {{0.66f, 1.42f, 0}, {0.72f, 1.6f, 0}, {0.78f, 1.76f, 0}}, 0.09f);
        c.Ball(MainDark, {0.76f, 0.93f, 0.02f}, {0.15f, 0.24f, 0.15f}, 6);
        c.Ball(Main, {0.82f, 0.54f, 0.1f}, {0.25f, 0.32f, 0.26f}, 6);
    });
    c.Joint("Head", {0, 1.4f, 0.1f});
    c.Ball(MainDark, {0, 1.52f, 0.16f}, {0.24f, 0.2f, 0.22f}, 8);
    c.Pair([&] { c.Ball(Second, {0.09f, 1.53f, 0.345f}, {0.05f, 0.035f, 0.03f}, 6); });
    return {.squash = 0.012f, .flap = 4};
}

void ShapeDragonHead(Creature& c) {
    c.Joint("Head", {0, 1.6f, 0.2f});
    Dip(c.s, Main);
    // The neck starts inside the body, whose top is at 1.78, so no gap opens at its root when the
    // head turns.
    c.s.Curve({{0, 1.4f, 0.1f}, {0, 1.9f, 0.25f}, {0, 2.3f, 0.42f}}, {0.42f, 0.27f, 0.23f}, 4, 10, 1, engine::kRight);
    // The radius is 0 at the first and the last section, which closes the skull behind and the
    // snout in front.
    c.s.Tube({{{0, 2.38f, 0.16f}, 0},
              {{0, 2.38f, 0.28f}, 0.26f, 0.23f},
              {{0, 2.39f, 0.55f}, 0.31f, 0.25f},
              {{0, 2.32f, 0.82f}, 0.2f, 0.14f},
              {{0, 2.3f, 1.1f}, 0.16f, 0.11f},
              {{0, 2.28f, 1.18f}, 0}},
             10, engine::kUp);
    c.Ball(Second, {0, 2.15f, 0.74f}, {0.17f, 0.07f, 0.36f}, 8);
    c.Ball(Second, {0, 1.85f, 0.4f}, {0.19f, 0.36f, 0.18f}, 8);
    c.Eyes({0.19f, 2.46f, 0.725f}, 0.075f, Trim);
    c.Pair([&] {
        c.Horn(MainDark, {{0.08f, 2.5f, 0.8f}, {0.2f, 2.56f, 0.72f}, {0.36f, 2.64f, 0.55f}}, 0.04f);
        c.Horn(White, {{0.16f, 2.55f, 0.42f}, {0.3f, 2.76f, 0.2f}, {0.28f, 3.0f, 0.1f}}, 0.085f);
        c.Horn(MainDark, {{0.25f, 2.32f, 0.4f}, {0.42f, 2.34f, 0.28f}, {0.55f, 2.42f, 0.12f}}, 0.08f);
        c.Horn(White, {{0.12f, 2.25f, 1.02f}, {0.125f, 2.18f, 1.03f}, {0.12f, 2.11f, 1.02f}}, 0.028f);
    });
}

Gait ShapeDragon(Creature& c) {
    c.Ball(Main, {0, 1.0f, -0.05f}, {0.66f, 0.78f, 0.66f}, 14);
    for (int i = 0; i < 5; ++i) {
        // Gives 4, 1, 0, 1, 4, so the outer belly plates are narrower (0.32 against 0.42) and set
        // further back, following the curve of the body.
        const float fromMiddle = (i - 2) * (i - 2);
        c.Ball(Second, {0, 0.62f + i * 0.2f, 0.43f - fromMiddle * 0.026f}, {0.42f - fromMiddle * 0.025f, 0.16f, 0.27f},
               10);
        // The square of `i` brings the upper spikes forward with the rounding back: z goes from
        // -0.66 at the lowest to about -0.31 at the highest.
        const Vec3 root{0, 0.8f + i * 0.24f, -0.66f + i * i * 0.022f};
        c.Horn(MainDark, {root, root + Vec3(0, 0.08f, -0.16f), root + Vec3(0, 0.22f, -0.3f)}, 0.11f);
    }
    c.Pair([&] {
        c.Ball(Main, {0.56f, 0.52f, 0}, {0.3f, 0.44f, 0.4f}, 10);
        c.Ball(MainDark, {0.62f, 0.11f, 0.2f}, {0.24f, 0.13f, 0.38f}, 8);
        // The foot above left the darker colour in force, so the arm has to set its own.
        Dip(c.s, Main);
        c.s.Curve({{0.48f, 1.4f, 0.15f}, {0.72f, 1.14f, 0.4f}, {0.58f, 1.14f, 0.74f}}, {0.17f, 0.12f, 0.11f}, 4, 8, 1,
                  engine::kUp);
        // The factor of `x` grows from root to tip, for instance 0.13, 0.15 and 0.16 on the foot,
        // so the three claws spread.
        for (const float x : {-1.f, 0.f, 1.f}) {
            c.Horn(
                White,
                {{0.62f + x * 0.13f, 0.1f, 0.46f}, {0.62f + x * 0.15f, 0.09f, 0.6f}, {0.62f + x * 0.16f, 0.01f, 0.7f}},
                0.055f);
            c.Horn(White,
                   {{0.58f + x * 0.06f, 1.14f, 0.7f},
                    {0.56f + x * 0.08f, 1.12f, 0.85f},
                    {0.54f + x * 0.09f, 1.02f, 0.92f}},
                   0.05f);
        }
    });
    c.Limbs({0.4f, 1.5f, -0.35f}, [&] {
        c.Wing({0.35f, 1.35f, -0.35f}, {1.15f, 2.6f, -0.5f},
               {{2.2f, 2.35f, -0.7f}, {1.95f, 1.55f, -0.7f}, {1.25f, 1.15f, -0.55f}}, 0.055f);
    });
    // This leaves the head bone bound. The tail's `Joint` must come next, or the tail would nod
    // with the head.
    ShapeDragonHead(c);
    c.Joint("Tail", {0, 0.55f, -0.5f});
    Dip(c.s, Main);
    c.s.Curve({{0, 0.6f, -0.4f}, {0.1f, 0.3f, -1.1f}, {0.6f, 0.25f, -1.6f}, {1.2f, 0.6f, -1.6f}},
              {0.38f, 0.24f, 0.13f, 0.03f}, 8, 8, 1, engine::kUp);
    Dip(c.s, Trim);
    c.s.Blade({1.25f, 0.68f, -1.6f}, StarOutline(4, 0.26f, 0.11f), 0.07f);
    return {.squash = 0.015f, .flap = 11};
}

/// `lunge` runs from -1 (reeling back) to 1 (striking); `lift` is a hop as a share of the monster's size.
Pose Stance(const Gait& gait, float size, float round, float lunge = 0, float lift = 0) {
    // `round` is the share of the clip that has passed, from 0 to 1, so `sway` makes one full
    // swing in a clip of any length.
    const float sway = std::sin(2 * engine::kPi * round), beat = std::sin(2 * engine::kPi * round * gait.beats);
    // Height and width change in opposite directions, so the body seems to keep its volume.
    // Halfway through a hop `sway` is 0, `lift` 0.125 and `lunge` 0.5 either way: `stretch` is
    // then squash * (1.5 - 0.5), the full squash, and the limbs are raised by 15 degrees.
    const float stretch = gait.squash * (sway + lift * 12 - std::abs(lunge)), limb = gait.flap * beat + lift * 120;
    // Turns about y and z have opposite signs on the two limbs, which keeps them symmetric. The
    // forward swing uses only a positive `lunge`, so the limbs do not swing back when the monster
    // reels.
    return {{"Body",
             {{0, gait.hover * sway + lift * size, lunge * 0.3f},
              Euler(lunge * 17, 0, 0),
              {1 - stretch, 1 + stretch, 1 - stretch}}},
            {"Head", {.rotation = Euler(sway * 3 + lunge * 16, 0, sway * 2)}},
            {"Tail", {.rotation = Euler(0, sway * 12, 0)}},
            {"LeftLimb", {.rotation = Euler(-std::max(lunge, 0.f) * 50, lunge * 20, -limb)}},
            {"RightLimb", {.rotation = Euler(-std::max(lunge, 0.f) * 50, lunge * -20, limb)}}};
}

// The idle clip must be added first, as the header promises. In every other clip `lunge` and
// `lift` are 0 at both ends, where `sway` is 0 as well, so each starts and ends in the pose that
// opens the idle one.
void AddStates(Model& model, const Gait& gait, float size) {
    // Turns seconds into a share of the clip. The pose function is called only while the clip is
    // being recorded, so capturing by reference is enough.
    const auto add = [&](const char* name, float length, bool loops, const std::function<Pose(float)>& pose) {
        model.clips.push_back(RecordClip(name, length, loops, [&](float time) { return pose(time / length); }));
    };
    // `direction` is captured by value because the returned function outlives this call. Both
    // parabolas are 0 at the ends and peak in the middle.
    const auto hop = [&](float direction) {
        return
            [&, direction](float t) { return Stance(gait, size, t, direction * 2 * t * (1 - t), 0.5f * t * (1 - t)); };
    };
    add("ene_wait", 1.6f, true, [&](float t) { return Stance(gait, size, t); });
    add("ene_step", 0.4f, false, hop(1));
    add("ene_backstep", 0.4f, false, hop(-1));
    add("ene_at", 0.75f, false, [&](float t) {
        // Draws back to -0.6 by 0.3 of the clip, shoots up by 1.6 to 1 between 0.32 and 0.46,
        // holds until 0.6 and returns to 0.
        const float lunge = -0.6f * Ramp(0, 0.3f, t) + 1.6f * Ramp(0.32f, 0.46f, t) - Ramp(0.6f, 1, t);
        return Stance(gait, size, t, lunge, 0.08f * Ramp(0.1f, 0.34f, t) * Ramp(0.5f, 0.34f, t));
    });
    // The blow throws it back to -1 within the first 0.16 of the clip, and from 0.25 on it
    // recovers slowly.
    add("ene_dm", 0.5f, false, [&](float t) { return Stance(gait, size, t, Ramp(0.25f, 1, t) - Ramp(0, 0.16f, t)); });
}

}  // namespace

Texture PaintMonster(const Monster& monster, int coloring) {
    // Rotates the channels, so that (200, 100, 50) becomes (50, 200, 100). Trim and gem are not
    // tinted and look the same in every colouring.
    const auto tint = [&](Rgb color) { return coloring == 2 ? Rgb(color.b, color.r, color.g) : color; };
    return PaintSwatches({.main = tint(monster.main),
                          .second = tint(monster.second),
                          .trim = Hex("#ffd85a"),
                          .skin = kWhite,
                          .gem = Hex("#7ccc58")});
}

Model BuildMonster(const Monster& monster) {
    // A new shape needs an entry here under the name that the catalogue uses.
    static const std::map<std::string_view, Gait (*)(Creature&)> kShapes{{"slime", ShapeSlime},
                                                                         {"mushroom", ShapeMushroom},
                                                                         {"bat", ShapeBat},
                                                                         {"golem", ShapeGolem},
                                                                         {"dragon", ShapeDragon}};
    const auto shape = kShapes.find(monster.shape);
    if (shape == kShapes.end())
        throw std::runtime_error(fmt::format("There is no monster shape \"{}\"", monster.shape));

    Model model;
    const Material material{"hide", PaintMonster(monster, 1), Material::Shading::Toon, 0.005f + 0.002f * monster.size};
    Creature creature(model, model.AddMesh("monster_mesh").Add(material));
    // The shape function runs first, as an argument, so the bones and surfaces are complete before
    // the clips are recorded.
    AddStates(model, shape->second(creature), monster.size);
    return model;
}

Model BuildMonster(const Catalog& catalog, const RoomItem& item) {
    const auto monster = std::ranges::find(catalog.monsters, item.monster, &Monster::id);
    if (monster == catalog.monsters.end())
        throw std::runtime_error(fmt::format("There is no monster {}", item.monster));
    Model model = BuildMonster(*monster);
    // Replaces the ordinary texture from the build above. A surface whose material name starts
    // with "keep" would retain its own.
    for (Mesh& mesh : model.meshes)
        for (Surface& surface : mesh.surfaces)
            if (!surface.material.name.starts_with("keep"))
                surface.material.texture = PaintMonster(*monster, item.coloring);
    return model;
}

}  // namespace content
