/*
 * Builds head ornaments and weapons from simple shapes: one function per item dips the sculptor in
 * a swatch, sets its frame and adds the parts. AddOrnament and AddWeapon find that function by
 * name through Make. Swatch and frame are sculptor state that lasts until changed, so the order of
 * Dip, Place and shape calls matters. Ornaments are laid out where they sit on the figure, and
 * BuildAccessory then shifts a finished one so that the head joint is its origin. Weapons set no
 * frame and grow along y in whatever frame the caller has left.
 */
#include "sandbox/content/generator/figure.h"

namespace content {
namespace {

using enum Swatch;

/// A band over the hair; `tilt` raises its front.
void AddBand(Sculptor& s, float y, float tilt, float radius, float height) {
    // The frame stays tilted afterwards, so callers place their next shape anew. The profile runs
    // from `height` down to `-height`, which makes the band twice as tall as the argument: 0.016
    // for the goggles' 0.008.
    s.Place({0, y, 0}, {-tilt, 0, 0}, {1, 1, 1.06f});
    s.Lathe({}, {{radius - 0.006f, height}, {radius, height}, {radius + 0.003f, -height}, {radius - 0.006f, -height}},
            16);
}

void AddRibbon(Sculptor& s) {
    Dip(s, White);
    for (const float side : {-1.f, 1.f}) {
        // A `side` of -1 mirrors the frame, so one loop and one tail are written for both halves.
        s.Place({0, 1.578f, -0.082f}, {-25, 0, 0}, {side, 1, 1});
        // Path and radii are separate lists that may differ in length, here three points against
        // five radii. The last radius of 0 brings the loop to a point.
        s.Curve({{0, 0, 0}, {0.055f, 0.028f, 0}, {0.105f, 0.026f, 0}}, {0.006f, 0.016f, 0.027f, 0.027f, 0}, 8, 6,
                0.35f);
        s.Curve({{0, 0, 0}, {0.05f, -0.025f, -0.03f}, {0.085f, -0.08f, -0.06f}}, {0.005f, 0.012f, 0.015f, 0}, 4, 4,
                0.3f);
    }
}

void AddStarPin(Sculptor& s) {
    Dip(s, Trim);
    s.Place({-0.087f, 1.525f, 0.073f}, {-15, -48, 12});
    s.Blade({}, StarOutline(5, 0.026f, 0.012f), 0.007f);
    s.Blade({-0.014f, -0.036f, 0.002f}, StarOutline(4, 0.014f, 0.005f), 0.004f);
}

void AddFeather(Sculptor& s) {
    for (int i = 0; i < 3; ++i) {
        Dip(s, i == 1 ? Main : White);
        // The three vanes share one root and pitch by -14, -38 and -62 degrees, while their reach
        // shrinks from 0.125 to 0.11 and 0.095.
        s.Place({0.112f, 1.5f, 0.03f}, {-14.f - i * 24, 0, -20});
        s.Curve({{0, 0, 0}, {0, 0.06f, 0}, {0, 0.125f - i * 0.015f, -0.02f}}, {0.003f, 0.017f, 0.014f, 0}, 5, 4, 0.25f,
                engine::kRight);
    }
    Dip(s, Trim);
    // This uses the frame of the last vane, which serves because all three have the same origin.
    s.Ball({}, Vec3(0.012f), 6);
}

void AddGoggles(Sculptor& s) {
    Dip(s, Leather);
    AddBand(s, 1.522f, 22, 0.109f, 0.008f);
    for (const float side : {-1.f, 1.f}) {
        s.Place({side * 0.034f, 1.564f, 0.086f}, {48, side * 18, 0});
        Dip(s, Trim);
        s.Lathe({}, {{0.029f, -0.012f}, {0.029f, 0.016f}, {0.022f, 0.018f}, {0.021f, 0.008f}}, 10);
        Dip(s, Gem);
        // The glass starts at 0.012, behind the rim's front edge at 0.018, so it sits inside the
        // ring.
        s.Lathe({}, {{0.022f, 0.012f}, {0.012f, 0.017f}, {0, 0.018f}}, 10);
    }
}

void AddHairband(Sculptor& s) {
    Dip(s, Second);
    s.Place({0, 1.487f, 0.004f}, {18, 0, 0});
    s.Curve({{-0.113f, 0, 0}, {-0.083f, 0.084f, 0}, {0, 0.118f, 0}, {0.083f, 0.084f, 0}, {0.113f, 0, 0}},
            {0.004f, 0.005f, 0.004f}, 12, 4, 2.6f);
    Dip(s, Trim);
    for (const float side : {-1.f, 1.f}) s.Ball({side * 0.114f, 0.012f, 0}, {0.008f, 0.014f, 0.014f}, 6);
}

void AddFlower(Sculptor& s) {
    const Vec3 center{0.094f, 1.53f, 0.06f};
    for (int i = 0; i < 5; ++i) {
        Dip(s, Main);
        // A petal is offset along the frame's own y, so five rolls of 72 degrees close the circle.
        s.Place(center, {-20, 55, i * 72.f});
        s.Ball({0, 0.018f, 0}, {0.013f, 0.018f, 0.005f}, 6);
    }
    Dip(s, Trim);
    s.Ball({0, 0, 0.004f}, Vec3(0.008f), 6);
    // Dropping the rotation lets the two strands hang straight down.
    s.Place(center);
    for (const float x : {0.016f, 0.024f})
        s.Curve({{x, -0.02f, 0}, {x, -0.05f, 0}, {x, x * 2 - 0.13f, 0}}, {0.001f, 0.001f, 0.004f, 0}, 4, 4);
}

void AddCirclet(Sculptor& s) {
    Dip(s, Trim);
    AddBand(s, 1.535f, 8, 0.102f, 0.003f);
    for (int i = -1; i <= 1; ++i) {
        const float height = i ? 0.022f : 0.036f;
        s.Place(Around(i * 24, 0.108f, 1.552f), {-12, i * 24, 0});
        Dip(s, Trim);
        s.Blade({}, {{0, height}, {0.014f, 0}, {0, -0.01f}, {-0.014f, 0}}, 0.004f);
        Dip(s, Gem);
        s.Ball({0, 0.003f, 0.003f}, {0.005f, 0.007f, 0.004f}, 6);
    }
}

void AddHat(Sculptor& s) {
    // Brim, cone, band and star share this frame, so the hat leans as one piece.
    s.Place({0, 1.55f, -0.008f}, {-13, 0, 5});
    Dip(s, Dark);
    s.Lathe({}, {{0.09f, 0.014f}, {0.16f, 0.004f}, {0.215f, -0.01f}, {0.16f, -0.004f}, {0.07f, 0.002f}}, 18);
    s.Curve({{0, 0, 0}, {0, 0.09f, 0}, {0.005f, 0.18f, -0.025f}, {0.05f, 0.22f, -0.1f}}, {0.108f, 0.075f, 0.036f, 0}, 7,
            12);
    Dip(s, Trim);
    s.Lathe({}, {{0.1f, 0.04f}, {0.111f, 0.01f}}, 12);
    s.Blade({0.055f, 0.195f, -0.11f}, StarOutline(5, 0.024f, 0.011f), 0.007f);
}

void AddGlasses(Sculptor& s) {
    Dip(s, Leather);
    for (const float side : {-1.f, 1.f}) {
        // Heights below count from eye level. The scale mirrors x for the second lens and flattens
        // the round ring to 0.82.
        s.Place({0, kEyeLevel - 0.002f, 0}, {}, {side, 0.82f, 1});
        s.Ring({0.038f, 0, 0.09f}, {0.22f, 0, 1}, 0.027f, 0.0011f, 14);
        s.Curve({{0.064f, 0.004f, 0.084f}, {0.082f, 0.006f, 0.06f}, {0.084f, 0.006f, 0}}, {0.001f, 0.001f}, 2, 4, 1,
                engine::kUp);
        // Half of the bridge: it ends at x = 0.012, just past the lens's inner edge at 0.038 -
        // 0.027 = 0.011, and the mirrored pass adds the other half.
        s.Tube({{{0, 0.006f, 0.096f}, 0.001f}, {{0.012f, 0.004f, 0.096f}, 0.001f}}, 4);
    }
}

void AddShaft(Sculptor& s, Swatch swatch, float from, float to, float radius) {
    Dip(s, swatch);
    s.Lathe({}, {{0, from - radius}, {radius, from}, {radius, to}, {0, to + radius}}, 6);
}

void AddSword(Sculptor& s) {
    AddShaft(s, Leather, -0.09f, 0.07f, 0.014f);
    Dip(s, Trim);
    s.Blade({0, 0.08f, 0},
            {{0, 0.045f},
             {0.05f, 0.015f},
             {0.12f, 0.04f},
             {0.06f, -0.02f},
             {0, -0.03f},
             {-0.06f, -0.02f},
             {-0.12f, 0.04f},
             {-0.05f, 0.015f}},
            0.024f);
    s.Ball({0, -0.1f, 0}, Vec3(0.023f), 6);
    Dip(s, Metal);
    // The blade starts inside the guard, which spans heights 0.05 to 0.125, so no gap shows
    // between them.
    s.Tube({{{0, 0.09f, 0}, 0.036f, 0.01f}, {{0, 0.72f, 0}, 0.044f, 0.01f}, {{0, 0.86f, 0}, 0}}, 4);
    Dip(s, Gem);
    s.Ball({0, 0.085f, 0}, {0.018f, 0.018f, 0.028f}, 6);
}

void AddStaff(Sculptor& s) {
    AddShaft(s, Wood, -0.6f, 0.56f, 0.013f);
    Dip(s, Trim);
    s.Curve({{-0.09f, 0.76f, 0}, {-0.1f, 0.63f, 0}, {0, 0.56f, 0}, {0.11f, 0.65f, 0}, {0.05f, 0.83f, 0}},
            {0, 0.02f, 0.026f, 0.02f, 0}, 10, 4);
    Dip(s, Gem);
    s.Ball({0, 0.69f, 0}, Vec3(0.055f), 10);
}

void AddBow(Sculptor& s) {
    for (const float end : {-1.f, 1.f}) {
        Dip(s, Wood);
        s.Curve({{0, 0, 0}, {0, end * 0.2f, 0.01f}, {0, end * 0.42f, -0.1f}, {0, end * 0.58f, -0.13f}},
                {0.016f, 0.024f, 0.016f, 0.005f}, 6, 4);
        Dip(s, Trim);
        s.Ball({0, end * 0.09f, 0.005f}, Vec3(0.026f), 6);
    }
    Dip(s, White);
    // The string ends at the depth of the limb tips, -0.13, and just short of their height of
    // 0.58.
    s.Tube({{{0, -0.56f, -0.13f}, 0.003f}, {{0, 0.56f, -0.13f}, 0.003f}}, 3);
}

void AddHammer(Sculptor& s) {
    AddShaft(s, Wood, -0.18f, 0.62f, 0.016f);
    // The outer points have radius 0 and close the drum's ends; the full radius begins 0.005
    // further in.
    const auto drum = [&](float from, float to, float radius) {
        s.Tube({{{0, 0.62f, from}, 0},
                {{0, 0.62f, from + 0.005f}, radius},
                {{0, 0.62f, to - 0.005f}, radius},
                {{0, 0.62f, to}, 0}},
               10, engine::kUp);
    };
    Dip(s, Metal);
    drum(-0.16f, 0.16f, 0.085f);
    Dip(s, Trim);
    drum(-0.14f, -0.09f, 0.1f);
    drum(0.09f, 0.14f, 0.1f);
}

void AddLantern(Sculptor& s) {
    AddShaft(s, White, -0.6f, 0.52f, 0.012f);
    Dip(s, Trim);
    s.Lathe({0, 0.52f, 0}, {{0.012f, -0.04f}, {0.06f, 0.02f}, {0, 0.03f}}, 6);
    s.Lathe({0, 0.67f, 0}, {{0, -0.005f}, {0.08f, 0}, {0.02f, 0.06f}, {0, 0.12f}}, 6);
    s.Ring({0, 0.62f, 0}, engine::kForward, 0.135f, 0.008f, 20);
    Dip(s, Gem);
    // The glass fills the space from the bowl's rim at 0.54 to the roof's base at 0.67.
    s.Lathe({0, 0.54f, 0}, {{0.04f, 0}, {0.058f, 0.13f}}, 6);
}

void AddSpear(Sculptor& s) {
    AddShaft(s, Dark, -0.62f, 0.72f, 0.013f);
    Dip(s, Metal);
    // The outline counts from 0.8, so the tip is at 1.07 and the lower edge at 0.71 overlaps the
    // shaft's end.
    s.Blade({0, 0.8f, 0},
            {{0, 0.27f},
             {0.04f, 0.03f},
             {0.025f, -0.02f},
             {0.1f, 0.02f},
             {0.02f, -0.09f},
             {-0.02f, -0.09f},
             {-0.1f, 0.02f},
             {-0.025f, -0.02f},
             {-0.04f, 0.03f}},
            0.014f);
    Dip(s, Gem);
    s.Lathe({0, 0.6f, 0}, {{0, 0}, {0.036f, 0.01f}, {0.016f, 0.12f}}, 6);
}

using Maker = void (*)(Sculptor&);

// An unknown name throws before the sculptor is touched.
void Make(Sculptor& sculptor, const std::map<std::string_view, Maker>& makers, std::string_view name) {
    const auto maker = makers.find(name);
    if (maker == makers.end()) throw std::runtime_error(fmt::format("There is no ornament or weapon \"{}\"", name));
    maker->second(sculptor);
}

}  // namespace

Palette OrnamentPalette() {
    return {.main = Hex("#e8527a"),
            .second = Hex("#58a5b8"),
            .trim = Hex("#f2c75c"),
            .skin = kWhite,
            .gem = Hex("#7fdcf0")};
}

void AddOrnament(Sculptor& sculptor, std::string_view name) {
    Make(sculptor,
         {{"ribbon", AddRibbon},
          {"star", AddStarPin},
          {"feather", AddFeather},
          {"goggles", AddGoggles},
          {"hairband", AddHairband},
          {"flower", AddFlower},
          {"circlet", AddCirclet},
          {"hat", AddHat},
          {"glasses", AddGlasses}},
         name);
}

void AddWeapon(Sculptor& sculptor, std::string_view name) {
    Make(sculptor,
         {{"sword", AddSword},
          {"staff", AddStaff},
          {"bow", AddBow},
          {"hammer", AddHammer},
          {"lantern", AddLantern},
          {"spear", AddSpear}},
         name);
}

Model BuildAccessory(std::string_view name) {
    Model model;
    // The glasses, whose wires have a radius of only about 0.001, go without an outline.
    const float outline = name == "glasses" ? 0 : OutlineOf(Form::Full) * 0.5f;
    Surface& surface = model.AddMesh("accessory_mesh")
                           .Add({"accessory", PaintSwatches(OrnamentPalette()), Material::Shading::Toon, outline});
    Sculptor sculptor(surface);
    AddOrnament(sculptor, name);
    // Only positions need the shift, since moving a shape leaves its normals as they are.
    for (Vertex& vertex : surface.vertices) vertex.position -= kHeadJoint;
    return model;
}

}  // namespace content
