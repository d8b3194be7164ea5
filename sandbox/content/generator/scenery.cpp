/*
 * Builds the room backgrounds and the small drop models as meshes coloured per vertex. A scene
 * function makes a Set, which owns the sculptor, the lighting and a random sequence; it then picks
 * a paint with Lit or Glowing and adds shapes, which take the paint and frame in force at that
 * moment. Sunlight, lamps and haze are worked into the vertex colours, so BuildBackground uses an
 * unlit material. The random numbers come from one fixed seed in call order, so adding or removing
 * a draw changes everything random that is built after it.
 */
#include "sandbox/content/generator/scenery.h"

#include <random>

#include "sandbox/content/generator/sculptor.h"

namespace content {
namespace {

using engine::kUp;

// The light is full at `position` and fades to nothing at `reach`.
struct Lamp {
    Vec3 position;
    Rgb color;
    float reach;
};

// `toSun` may have any length but zero, since Light normalizes it.
struct Lighting {
    Vec3 toSun;
    Rgb sun, ambient, haze;
    /// The distance from the middle at which the haze is thickest.
    float hazeDistance;
    std::vector<Lamp> lamps;
};

/// Builds a background. Near things come first and the sky last, so that hidden pixels are never shaded.
class Set {
public:
    // `hills` starts at 0, which is flat ground. A scene that wants hills sets it before its first
    // Scatter or Ground, because both read Height.
    Set(Surface& surface, Lighting lighting) : s(surface), lighting_(std::move(lighting)) {}

    /// The same numbers with every standard library.
    float Random(float low = 0, float high = 1) {
        // The standard fixes the output of minstd_rand but not that of its distributions, hence
        // the division by hand. The result can equal `high`, so a caller that turns it into an
        // index must stay below the array's size.
        return glm::mix(low, high, random_() / float(std::minstd_rand::max()));
    }

    // The colour function gets the position after the frame has been applied, so patterns run on
    // unbroken from shape to shape.
    void Lit(const std::function<Rgb(Vec3)>& color) {
        s.paint = [this, color](Vertex& vertex) { vertex.color = Light(color(vertex.position), vertex); };
    }
    void Lit(Rgb color, float unevenness = 0) {
        // The factor is drawn once per call, so a whole shape gets one tint: with 0.08 it lies
        // between 0.92 and 1.08. Call Lit again for each stone or plank that should differ. A
        // number is drawn even when `unevenness` is 0.
        color *= 1 + Random(-unevenness, unevenness);
        Lit([color](Vec3) { return color; });
    }
    void Lit(const char* color, float unevenness = 0) { Lit(Hex(color), unevenness); }
    /// Its own light, from `low` to `high` over a span of heights.
    void Glowing(Rgb low, Rgb high, float from, float to) {
        // The heights are those of the finished scene, not of the current frame. The normal's x
        // varies the brightness from 0.86 to 1.02, so that the sides of a shape can be told apart.
        s.paint = [=](Vertex& vertex) {
            vertex.color = glm::mix(low, high, engine::InverseLerp(from, to, vertex.position.y)) *
                           (0.94f + 0.08f * vertex.normal.x);
        };
    }

    /// Calls `add` with the frame at each of `count` places in a ring, turned to face the middle.
    void Scatter(int count, float inner, float outer, const std::function<void(int)>& add) {
        for (int i = 0; i < count; ++i) {
            // Each place keeps to its own slice of the circle, which prevents clumps: with 9
            // places a slice is 40 degrees, and i = 2 lands between 84 and 116.
            const float turn = (i + Random(0.1f, 0.9f)) * 360 / count;
            Vec3 at = Around(turn, Random(inner, outer));
            at.y = Height(at);
            // Lengths used inside `add` are multiplied by this random scale.
            s.Place(at, {0, turn + 180, 0}, Vec3(Random(0.8f, 1.25f)));
            add(i);
        }
        // Resets the frame, so that shapes added after the ring use scene coordinates again.
        s.Place({});
    }

    // The ground is flat up to 10 from the middle and reaches its full hills at 30. The two waves
    // add up to between -1.4 and 1.4, so heights range from -0.2 to 2.6 times `hills`.
    float Height(Vec3 at) const {
        const float wave =
            std::sin(at.x * 0.21f + 1) * std::cos(at.z * 0.17f) + 0.4f * std::sin(at.x * 0.4f + at.z * 0.33f);
        return hills * Ramp(10, 30, glm::length(Vec2(at.x, at.z))) * (1.2f + wave);
    }

    void Ground(const std::function<Rgb(Vec3)>& color) {
        Lit(color);
        s.Sheet(
            36, 14,
            [&](float u, float v) {
                // Squeezes the rings together near the middle, where detail matters: halfway along
                // v the radius is 44 * 0.5 * 0.625 = 13.75 rather than 22.
                const Vec3 at = Around(360 * u, 44 * v * (0.25f + 0.75f * v));
                // Lies 0.01 below the nominal height, so that paving and discs at 0 are not level
                // with it.
                return at + kUp * (Height(at) - 0.01f);
            },
            kUp);
    }

    void Disc(float inner, float outer, float y, int sides = 32) {
        s.Sheet(
            sides, 1, [&](float u, float v) { return Around(360 * u, glm::mix(inner, outer, v), y); }, kUp);
    }

    void Star(int points, float outer, float inner, float y) {
        const auto outline = StarOutline(points, outer, inner);
        // A fan of triangles around the centre; the remainder joins the last corner to the first.
        // The outline's y becomes the scene's z.
        for (std::size_t i = 0; i < outline.size(); ++i) {
            const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
            s.Triangle({0, y, 0}, {a.x, y, a.y}, {b.x, y, b.y}, kUp);
        }
    }

    void Rock(Vec3 center, Vec3 radii) {
        // `faceted` is sculptor state like the frame, so it is switched back for the shapes that
        // follow.
        s.faceted = true;
        s.Ball(center, radii, 5);
        s.faceted = false;
    }

    // A negative height makes the spike hang down from its base, as the cave uses it.
    void Spike(Vec3 base, float radius, float height, int sides = 5) {
        s.faceted = true;
        s.Lathe(base, {{radius, 0}, {radius * 0.5f, height * 0.45f}, {0, height}}, sides);
        s.faceted = false;
    }

    void Crystal(Vec3 base, Vec3 tip, float radius, Rgb color) {
        // The painter sees finished positions while `base` and `tip` are in the frame's
        // coordinates. It therefore keeps a copy of the frame to work out their heights and
        // lighten the colour towards the tip.
        const Mat4 frame = s.frame;
        s.paint = [=](Vertex& vertex) {
            const float up =
                engine::InverseLerp((frame * Vec4(base, 1)).y, (frame * Vec4(tip, 1)).y, vertex.position.y);
            vertex.color = Lighten(color, 0.55f * up) * (0.86f + 0.16f * vertex.normal.x + 0.06f * vertex.normal.z);
        };
        s.faceted = true;
        // The crystal widens from 0.6 of its radius at the base to the full radius at three
        // quarters of its length, then closes to a point.
        s.Tube({{base, radius * 0.6f}, {glm::mix(base, tip, 0.75f), radius}, {tip, 0}}, 5);
        s.faceted = false;
    }

    void Mountains(Rgb foot, Rgb peak) {
        s.paint = [=](Vertex& vertex) {
            // Measures how far a facet turns sideways around the ring, so that one flank of a peak
            // becomes up to a tenth lighter and the other darker.
            const float facet = glm::dot(vertex.normal, glm::cross(kUp, glm::normalize(vertex.position)));
            vertex.color = glm::mix(foot, peak, engine::InverseLerp(2, 9, vertex.position.y)) * (1 + 0.1f * facet);
        };
        // The ring is seen from within, so its faces are turned inwards.
        s.faceted = s.inverted = true;
        s.Sheet(90, 2, [](float u, float v) {
            // `count` must be a whole number, or the ring would not meet itself where u = 1
            // returns to u = 0.
            const auto wave = [u](float count, float shift) { return std::sin(2 * engine::kPi * u * count + shift); };
            // The crest lies between 2.7 and 11.3, and `crest * v` below keeps the foot level at
            // 0.
            const float crest = 7 + 2 * wave(5, 1) + 1.6f * wave(13, 2) + 0.7f * wave(31, v * 4);
            return Around(360 * u, 42 + 6 * v + wave(23, v * 5) * 1.2f, crest * v);
        });
        s.faceted = s.inverted = false;
    }

    void Clouds(Rgb under, Rgb over) {
        Scatter(11, 38, 42, [&](int) {
            const float y = Random(9, 17);
            s.paint = [=](Vertex& vertex) { vertex.color = glm::mix(under, over, Ramp(-0.8f, 0.2f, vertex.normal.y)); };
            // The middle ball is the highest and thickest; its two neighbours sit 0.4 lower and
            // overlap it.
            for (const float x : {-1.f, 0.f, 1.f})
                s.Ball({x * 2.4f, y - std::abs(x) * 0.4f, 0}, {2.5f, 1.4f - std::abs(x) * 0.55f, 1.2f}, 8);
        });
    }

    /// `colors` run from the horizon to the zenith.
    void Sky(const std::vector<Rgb>& colors) {
        // This painter refers to `colors` and so serves this one sheet only.
        s.paint = [&](Vertex& vertex) { vertex.color = Spline(colors, vertex.uv.y); };
        s.inverted = true;
        s.Sheet(16, 8, [](float u, float v) {
            // Runs from 5 degrees below the horizon to straight overhead, with closer rows near
            // the horizon: v = 0.5 gives 28 degrees. The radius of 56 keeps the dome behind
            // mountains and clouds.
            const Vec3 latitude = Around(95 * v * (0.4f + 0.6f * v) - 5, 56);
            return Around(360 * u, latitude.z, latitude.x);
        });
        s.inverted = false;
    }

    Sculptor s;
    float hills = 0;

private:
    Rgb Light(Rgb color, const Vertex& at) const {
        // The ramp starts at -0.3, so surfaces turned slightly away from the sun still catch some
        // of it and the shadow side begins softly.
        Rgb light =
            lighting_.ambient + lighting_.sun * Ramp(-0.3f, 0.9f, glm::dot(at.normal, glm::normalize(lighting_.toSun)));
        for (const Lamp& lamp : lighting_.lamps)
            light += lamp.color * Ramp(lamp.reach, 0, glm::distance(lamp.position, at.position));
        // Haze counts from the middle of the scene, not from the camera. It starts at 6 and hides
        // at most 70 percent of the colour.
        return glm::mix(color * light, lighting_.haze,
                        0.7f * Ramp(6, lighting_.hazeDistance, glm::length(at.position)));
    }

    Lighting lighting_;
    std::minstd_rand random_{7};
};

// Gives a smooth pattern between 0 and 1 that depends on the position alone and draws no random
// number.
float Mottle(Vec3 at) {
    return 0.5f + 0.5f * std::sin(at.x * 0.9f + std::sin(at.z * 0.7f) * 2) * std::cos(at.z * 0.8f);
}

void AddTree(Set& set, bool conifer, Rgb leaves) {
    set.Lit("#7d5a3e");
    // The trunk starts 0.3 below the ground, so that no gap shows on a slope.
    set.s.Lathe({}, {{0.34f, -0.3f}, {0.2f, 0.5f}, {0.16f, 2.2f}}, 5);
    for (int i = 0; i < 3; ++i) {
        set.Lit(conifer ? Darken(leaves, 0.25f) : leaves, 0.08f);
        // A conifer stacks three cones at 1.1, 2.1 and 3.1; as each is 2.1 tall, they overlap. The
        // other kind has a large ball on top and two smaller ones on opposite sides, at 250 and 70
        // degrees.
        if (conifer)
            set.Spike({0, 1.1f + i * 1.0f, 0}, 1.6f - i * 0.36f, 2.1f, 6);
        else
            set.s.Ball(i ? Around(i * 180 + 70, 0.95f, 2.5f) : Vec3(0, 3.3f, 0),
                       Vec3(1.1f, 0.9f, 1.1f) * (i ? 1.f : 1.35f), 8);
    }
}

void AddTuft(Set& set, Rgb color) {
    set.Lit(color, 0.1f);
    // Each of the three blades is drawn twice, facing forwards and backwards, so it shows from
    // both sides.
    for (const float lean : {-1.f, 0.f, 1.f})
        for (const float side : {-1.f, 1.f})
            set.s.Triangle({lean * 0.05f - 0.03f, 0, 0}, {lean * 0.05f + 0.03f, 0, 0},
                           {lean * 0.15f, 0.27f - std::abs(lean) * 0.08f, -0.08f}, {0, 0, side});
}

void AddWindmill(Set& set, Vec3 at, float turn) {
    set.s.Place(at + kUp * set.Height(at), {0, turn, 0});
    set.Lit("#f5ecd8");
    // The wall reaches 1 below the ground to stay closed on uneven land.
    set.s.Lathe({}, {{1.7f, -1}, {1.1f, 5}}, 10);
    set.Lit("#c8583f");
    set.s.Lathe({}, {{1.45f, 4.9f}, {0, 6.8f}}, 10);
    set.Lit("#6a4a34");
    set.s.Box({0, 0.7f, 1.5f}, {0.8f, 1.5f, 0.2f});
    const Mat4 tower = set.s.frame;
    for (int i = 0; i < 4; ++i) {
        // Each arm turns about a hub in front of the tower. Starting from the saved tower frame
        // keeps the turns from adding up.
        set.s.frame = tower * engine::Compose({0, 4.6f, 1.6f}, engine::Euler(0, 0, 25 + i * 90), Vec3(1));
        set.Lit("#6a4a34");
        set.s.Box({0, 1.8f, 0}, {0.12f, 3.6f, 0.12f});
        set.Lit("#fffaf0");
        set.s.Box({0.42f, 2.2f, 0}, {0.75f, 2.6f, 0.04f});
    }
    set.s.Place({});
}

void BuildMeadow(Surface& surface) {
    Set set(surface, {{0.4f, 0.8f, 0.5f}, Rgb(0.42f, 0.38f, 0.26f), Rgb(0.62f, 0.68f, 0.76f), Hex("#c4e4e4"), 55});
    // Must come before the first Scatter, which already asks for heights.
    set.hills = 1.5f;
    set.Scatter(56, 3.5f, 11, [&](int) { AddTuft(set, Hex("#7cc058")); });
    set.Scatter(70, 4, 12, [&](int i) {
        const Rgb petals = Hex(std::array{"#ffffff", "#ffd85a", "#f8a0c0"}[i % 3]);
        set.Glowing(petals, petals, 0, 1);
        set.s.Lathe({0, 0.08f, 0}, {{0, 0}, {0.06f, 0.04f}, {0, 0.07f}}, 5);
    });
    for (int i = 0; i < 40; ++i) {
        // The fence has four runs: in every ten posts, seven stand and three are left out as a
        // gap. The seventh, i % 10 == 6, carries no rails, because they would lead into the gap.
        if (i % 10 > 6) continue;
        set.s.Place(Around(i * 9 + 20, 9.5f), {0, i * 9 + 20, 0});
        set.Lit("#c8a070", 0.08f);
        set.s.Box({0, 0.45f, 0}, {0.13f, 0.9f, 0.13f});
        if (i % 10 == 6) continue;
        // A rail runs from its post to the next: at radius 9.5, posts 9 degrees apart are 1.49
        // from each other, and the rail is 1.5 long.
        for (const float y : {0.35f, 0.68f}) set.s.Box({0.75f, y, -0.06f}, {1.5f, 0.09f, 0.04f});
    }
    set.Scatter(9, 7.5f, 12, [&](int) {
        set.Lit("#b4b4ac", 0.08f);
        set.Rock({}, {0.55f, 0.4f, 0.45f});
    });
    set.Scatter(14, 10.5f, 13, [&](int) {
        set.Lit("#58a850", 0.1f);
        set.s.Ball({0, 0.2f, 0}, {0.95f, 0.65f, 0.8f}, 8);
    });
    set.Scatter(24, 14, 27, [&](int i) {
        // Slices are 15 degrees wide here, so i = 1 and i = 13 cover 15 to 30 and 195 to 210
        // degrees. The windmills stand at about 23 and 203 degrees, so those two trees are left
        // out.
        const bool hidesWindmill = i % 12 == 1;
        if (!hidesWindmill) AddTree(set, i % 3 == 0, Hex("#62b450"));
    });
    AddWindmill(set, {-8.5f, 0, -20.5f}, 20);
    AddWindmill(set, {10, 0, 23}, 200);
    set.Ground([](Vec3 at) {
        // The larger of two shapes wins: a round clearing in the middle and a winding strip along
        // z, whose centre line swings 2 to either side.
        const float path =
            std::max(Ramp(3.6f, 1.6f, glm::length(at)), Ramp(1.8f, 0.4f, std::abs(at.x - std::sin(at.z * 0.2f) * 2)));
        return glm::mix(glm::mix(Hex("#76bc54"), Hex("#a2d264"), Mottle(at)), Hex("#dcc690"), path * 0.85f);
    });
    set.Clouds(Hex("#d4e4f6"), kWhite);
    set.Mountains(Hex("#a8ccd8"), Hex("#8cb0dc"));
    set.Sky({Hex("#e4f4f4"), Hex("#b4dcf8"), Hex("#78b8f0"), Hex("#58a0e8"), Hex("#4888dc")});
}

constexpr float kHallHalf = 8, kHallHeight = 5.6f;

/// The furniture of the hall stands against a wall at z = 0 and faces +z.
void AddWindow(Set& set, float x) {
    // Draws an arched pane in the current paint. The sides rise straight to 3.2 and the top adds a
    // half circle, so a half width of 0.62 peaks at 3.82.
    const auto arch = [&](float half, float z) {
        set.s.Sheet(
            8, 1,
            [&](float u, float v) {
                const Vec3 top = Around(180 * u - 90, half);
                return Vec3(x + top.x, glm::mix(2.0f - half, 3.2f + top.z, v), z);
            },
            engine::kForward);
    };
    set.Glowing(Hex("#fff8e0"), Hex("#9cd0f8"), 1.3f, 3.8f);
    arch(0.62f, 0.06f);
    set.Lit("#5e4030");
    // Wider than the glass by 0.12 and 0.02 behind it, so only a border shows as the frame.
    arch(0.74f, 0.04f);
    set.s.Box({x, 2.6f, 0.08f}, {0.06f, 2.45f, 0.04f});
    for (const float y : {2.2f, 3.1f}) set.s.Box({x, y, 0.08f}, {1.26f, 0.05f, 0.04f});
    set.s.Box({x, 1.28f, 0.12f}, {1.7f, 0.1f, 0.26f});
}

void AddBookcase(Set& set, float x) {
    set.Lit("#4e3426");
    set.s.Box({x, 1.3f, 0.15f}, {2.1f, 2.6f, 0.3f});
    for (int shelf = 0; shelf < 5; ++shelf) {
        const float y = 0.2f + shelf * 0.58f;
        set.Lit("#8a6040");
        set.s.Box({x, y, 0.3f}, {2.2f, 0.07f, 0.45f});
        // The fifth board is the top and holds no books. Eleven books at steps of 0.178 fill the
        // shelf evenly from -0.97 to 0.97.
        for (int book = 0; book < 11 && shelf < 4; ++book) {
            const float height = set.Random(0.3f, 0.46f), left = x - 0.97f + book * 0.178f;
            // The limit of 4.99 keeps the index at 4 or less for the five colours.
            set.Lit(std::array{"#a84438", "#3f6498", "#4f8458", "#d0a858", "#e4d8c0"}[int(set.Random(0, 4.99f))]);
            set.s.Sheet(
                1, 1, [&](float u, float v) { return Vec3(left + u * 0.16f, y + v * height, 0.45f); },
                engine::kForward);
        }
    }
}

void AddHearth(Set& set) {
    for (int row = 0; row < 5; ++row)
        for (int column = 0; column < 5; ++column) {
            // Leaves out nine stones, three rows of three, as the opening for the fire. The
            // varying depth of the others roughens the front.
            if (row < 3 && column > 0 && column < 4) continue;
            set.Lit("#a89c90", 0.1f);
            set.s.Box({(column - 2) * 0.5f, 0.19f + row * 0.38f, 0.3f}, {0.5f, 0.38f, set.Random(0.56f, 0.68f)});
        }
    set.Lit("#5e4030");
    set.s.Box({0, 1.96f, 0.35f}, {2.8f, 0.14f, 0.8f});
    set.Glowing(Hex("#8a3818"), Hex("#241818"), 0, 1.1f);
    // The glowing back panel is slightly larger than the opening, 1.6 by 1.2 against 1.5 by 1.14,
    // so its edges are hidden by the stones.
    set.s.Box({0, 0.6f, 0.1f}, {1.6f, 1.2f, 0.2f});
    set.Glowing(Hex("#ffe890"), Hex("#f87828"), 0.1f, 0.7f);
    for (const float x : {-0.25f, 0.f, 0.22f}) set.Spike({x, 0, 0.4f}, 0.2f, 0.8f - std::abs(x));
}

// `top` is the height of the rod; the cloth's point hangs 2.05 below it.
void AddBanner(Set& set, float x, float top, const char* color) {
    set.Lit(color);
    set.s.Blade({x, top - 1, 0.1f}, {{-0.55f, 1}, {0.55f, 1}, {0.55f, -0.7f}, {0, -1.05f}, {-0.55f, -0.7f}}, 0.01f);
    set.Lit("#f0c860");
    set.s.Blade({x, top - 0.9f, 0.13f}, StarOutline(4, 0.42f, 0.13f), 0.03f);
    set.s.Box({x, top, 0.12f}, {1.35f, 0.06f, 0.06f});
}

void AddTable(Set& set, float x) {
    set.Lit("#a87848");
    set.s.Box({x, 0.76f, 1.1f}, {2, 0.08f, 0.9f});
    set.Lit("#6a4830");
    for (const float end : {-0.8f, 0.8f}) set.s.Box({x + end, 0.36f, 1.1f}, {0.1f, 0.72f, 0.7f});
    set.Lit("#e8e0d0");
    set.s.Lathe({x + 0.4f, 0.8f, 1.1f}, {{0.06f, 0}, {0.11f, 0.12f}, {0.04f, 0.28f}}, 8);
    set.Lit("#58a058");
    set.s.Ball({x + 0.4f, 1.2f, 1.1f}, Vec3(0.17f), 6);
    set.Lit("#94683e");
    set.s.Lathe({x + 1.55f, 0, 0.6f}, {{0.3f, 0}, {0.38f, 0.3f}, {0.38f, 0.6f}, {0.3f, 0.9f}, {0, 0.9f}}, 10);
}

// Opposite walls are alike: even sides get the hearth, odd ones the tables. Work starts with the
// furniture and ends with the wall surface, to keep the near-to-far order.
void AddHallWall(Set& set, int side) {
    if (side % 2 == 0) {
        AddHearth(set);
        AddBanner(set, 0, 4.4f, "#34508c");
        for (const float x : {-1.f, 1.f}) AddWindow(set, x * 3.3f), AddBookcase(set, x * 6.3f);
    } else {
        AddWindow(set, 0);
        for (const float x : {-1.f, 1.f})
            AddWindow(set, x * 6.3f), AddBanner(set, x * 3.3f, 4.1f, "#a83840"), AddTable(set, x * 3.3f);
    }
    // There is no post at 7.9, because the neighbouring wall's post at -7.9 stands in that corner.
    for (const float x : {-7.9f, -4.8f, -1.8f, 1.8f, 4.8f}) {
        set.Lit("#6a4830");
        set.s.Box({x, kHallHeight / 2, 0.1f}, {0.3f, kHallHeight, 0.3f});
        set.Glowing(Hex("#ffc860"), Hex("#fff8d8"), 2.4f, 2.7f);
        set.s.Lathe({x, 2.4f, 0.38f}, {{0, 0}, {0.08f, 0.02f}, {0.12f, 0.3f}}, 6);
        set.Lit("#40302a");
        set.s.Lathe({x, 2.7f, 0.38f}, {{0.17f, 0}, {0, 0.16f}}, 6);
    }
    set.Lit("#6a4830");
    for (const float y : {1.1f, 4.6f}) set.s.Box({0, y, 0.02f}, {2 * kHallHalf, 0.16f, 0.12f});
    const auto band = [&](const char* color, float from, float to, int rows) {
        set.Lit(color);
        set.s.Sheet(
            12, rows, [&](float u, float v) { return Vec3((2 * u - 1) * kHallHalf, glm::mix(from, to, v), 0); },
            engine::kForward);
    };
    band("#96693f", 0, 1.1f, 1);
    // Colours are worked out at the vertices, so the tall upper part is split into four rows to
    // let the lamplight fade across it.
    band("#efe0c2", 1.1f, kHallHeight, 4);
}

void BuildHall(Surface& surface) {
    const Rgb fire(0.34f, 0.17f, 0.02f);
    // The two fire lamps at z = -7 and 7 belong to the hearths, which stand on sides 0 and 2. Move
    // them together.
    Set set(surface, {{0.3f, 0.8f, 0.3f},
                      Rgb(0.18f),
                      Rgb(0.82f, 0.78f, 0.75f),
                      Hex("#50382c"),
                      40,
                      {{{0, 1, -7}, fire, 5}, {{0, 1, 7}, fire, 5}, {{0, 1, 0}, Rgb(0.2f, 0.18f, 0.12f), 7}}});
    for (int side = 0; side < 4; ++side) {
        // Puts the wall's own origin on the side of the room and turns its +z towards the middle.
        set.s.Place(Around(side * 90 + 180, kHallHalf), {0, side * 90, 0});
        AddHallWall(set, side);
    }
    set.s.Place({});
    set.Lit("#d8b060");
    set.Star(8, 1.5f, 0.6f, 0.004f);
    float inner = 0;
    for (const auto& [outer, color] :
         {std::pair{2.7f, "#96343c"}, {2.8f, "#d8b060"}, {3.3f, "#34446c"}, {3.42f, "#d8b060"}}) {
        set.Lit(color);
        // `exchange` hands over the old radius and stores the new one, so each ring starts where
        // the last ended: 0 to 2.7, 2.7 to 2.8 and so on.
        set.Disc(std::exchange(inner, outer), outer, 0);
    }
    constexpr float kPlankWidth = 0.5f, kPlankLength = 3.2f;
    for (int row = 0; row < 32; ++row)
        for (int plank = 0; plank < 6; ++plank) {
            set.Lit("#b08250", 0.08f);
            set.s.Sheet(
                1, 1,
                [&](float u, float v) {
                    // Rows are shifted by 0, 1/3 or 2/3 of a plank, so that the joints are
                    // staggered. Five planks would just fill the 16 units without a shift; the
                    // sixth covers what the shift leaves open, and the clamp cuts the ends at the
                    // walls.
                    const float z = (plank + v - row % 3 / 3.f) * kPlankLength - kHallHalf;
                    return Vec3((row + u) * kPlankWidth - kHallHalf, -0.01f, engine::Clamp(z, -kHallHalf, kHallHalf));
                },
                kUp);
        }
    set.Lit("#6a4830");
    // The beams along z line up with the wall posts at these same four positions.
    for (const float at : {-4.8f, -1.8f, 1.8f, 4.8f}) {
        set.s.Box({at, kHallHeight - 0.15f, 0}, {0.3f, 0.3f, 2 * kHallHalf});
        set.s.Box({0, kHallHeight - 0.1f, at}, {2 * kHallHalf, 0.2f, 0.24f});
    }
    set.Lit("#b08c64");
    set.s.Sheet(
        2, 2, [](float u, float v) { return Vec3((2 * u - 1) * kHallHalf, kHallHeight, (2 * v - 1) * kHallHalf); },
        -kUp);
}

void AddPaving(Set& set, const char* color) {
    for (int ring = 1; ring < 8; ++ring)
        for (int i = 0, count = 6 + ring * 5; i < count; ++i) {
            // About three in ten stones are missing from the two outer rings. The inner rings stop
            // at the first test and draw no number here.
            if (ring > 5 && set.Random() < 0.3f) continue;
            set.Lit(color, 0.07f);
            // A gap given as a share of the stone's slot. Dividing by the ring keeps its width
            // near 0.04 at each stone's inner edge, which matches the gap of 0.044 between rings.
            const float joint = 0.006f * count / ring;
            set.s.Sheet(
                1, 1,
                [&](float u, float v) {
                    // The twist of 0.37 per ring keeps the joints of neighbouring rings from
                    // forming straight lines.
                    return Around((i + ring * 0.37f + glm::mix(joint / 2, 1 - joint / 2, u)) * 360 / count,
                                  (ring + v * 0.96f) * 1.1f);
                },
                kUp);
        }
    set.Lit("#e0b878");
    set.Star(8, 1, 0.42f, 0.004f);
    set.Lit(color);
    // The centre stone has 11 sides to match the 11 stones of the first ring.
    set.Disc(0, 1.05f, 0, 11);
}

void BuildRuins(Surface& surface) {
    Set set(surface, {{-0.6f, 0.5f, 0.4f}, Rgb(0.56f, 0.38f, 0.16f), Rgb(0.56f, 0.52f, 0.66f), Hex("#e8a080"), 52});
    set.hills = 1;
    set.Scatter(46, 5, 12, [&](int) { AddTuft(set, Hex("#a0a058")); });
    for (int i = 0; i < 18; ++i) {
        // Two whole columns are followed by a broken one, and only broken ones draw a random
        // height.
        const bool whole = i % 3 != 2;
        const float height = whole ? 4.4f : set.Random(1, 2.8f);
        set.s.Place(Around(i * 20 - 10, 10), {0, i * 20 - 10, 0});
        set.Lit("#d8ccb8", 0.05f);
        set.s.Box({0, 0.2f, 0}, {1.2f, 0.4f, 1.2f});
        set.s.faceted = true;
        set.s.Lathe({}, {{0.52f, 0.4f}, {0.42f, 0.6f}, {0.37f, height}, {0, height + 0.15f}}, 10);
        set.s.faceted = false;
        if (whole) set.s.Box({0, 4.5f, 0}, {1.05f, 0.3f, 1.05f});
        // Moves to the midpoint between this column and the next. Their chord at radius 10 lies 10
        // * cos(10°) = 9.85 from the middle.
        set.s.Place(Around(i * 20, 9.85f), {0, i * 20, 0});
        if (i % 3 != 0) continue;
        // The lintel joins the two whole columns, 3.47 apart, and rests on their capitals, whose
        // tops are at 4.65.
        set.s.Box({0, 4.95f, 0}, {4.7f, 0.6f, 0.95f});
        set.Lit("#6c9450");
        for (int vine = 0; vine < 3; ++vine)
            set.s.Ball({set.Random(-2.2f, 2.2f), 5.05f, -0.35f}, {0.45f, set.Random(0.3f, 0.7f), 0.3f}, 6);
    }
    set.Scatter(18, 8, 15, [&](int) {
        set.Lit("#bcb0a0", 0.1f);
        set.Rock({0, 0.1f, 0}, {0.7f, 0.45f, 0.5f});
    });
    for (const float z : {-19.f, 19.f}) {
        // The crystals start at 2.2, just inside the top step, whose surface is at 2.25.
        set.Crystal({0, 2.2f, z}, {0, 5.4f, z}, 0.7f, Hex("#68d8e0"));
        for (const float x : {-1.f, 1.f}) set.Crystal({x * 0.4f, 2.2f, z}, {x * 1.2f, 3.8f, z}, 0.35f, Hex("#68d8e0"));
        set.Lit("#c8bca8");
        for (int step = 0; step < 5; ++step) set.s.Box({0, step * 0.5f, z}, {9 - step * 1.5f, 0.5f, 9 - step * 1.5f});
    }
    set.Scatter(14, 19, 30, [&](int i) { AddTree(set, i % 2, Hex("#b08848")); });
    AddPaving(set, "#c8bcac");
    set.Ground([](Vec3 at) {
        return glm::mix(Hex("#787060"), glm::mix(Hex("#8c9454"), Hex("#b0a060"), Mottle(at)),
                        Ramp(6, 10, glm::length(at)));
    });
    set.Clouds(Hex("#ffc890"), Hex("#d890a8"));
    set.Mountains(Hex("#d8948c"), Hex("#8c6898"));
    set.Sky({Hex("#ffe0a0"), Hex("#fcb080"), Hex("#d888a0"), Hex("#7868b0"), Hex("#3c4488")});
}

void BuildCave(Surface& surface) {
    const std::array glows{Hex("#48c8f0"), Hex("#a878f8"), Hex("#58e8c8")};
    Lighting lighting{{0.2f, 1, 0.3f}, Rgb(0.2f, 0.22f, 0.28f), Rgb(0.4f, 0.42f, 0.58f), Hex("#283068"), 42};
    constexpr int kClusters = 11;
    // The lamps must be complete before the Set is made, because it keeps its own copy of the
    // lighting.
    for (int i = 0; i < kClusters; ++i)
        lighting.lamps.push_back({Around(i * 360.f / kClusters + 10, 8.5f + i % 3 * 1.6f), glows[i % 3] * 0.75f, 5.5f});
    Set set(surface, lighting);
    for (int i = 0; i < kClusters; ++i) {
        // Each cluster stands at its lamp and shares its colour index, so the light around it
        // matches the crystals.
        set.s.Place(lighting.lamps[i].position, {0, i * 70, 0}, Vec3(0.8f + i % 3 * 0.35f));
        set.Crystal({}, {0.15f, 2.6f, 0}, 0.38f, glows[i % 3]);
        for (int k = 0; k < 5; ++k)
            set.Crystal(Around(k * 72, 0.3f), Around(k * 72, set.Random(0.7f, 1.2f), set.Random(0.6f, 1.6f)), 0.2f,
                        glows[i % 3]);
    }
    set.Scatter(26, 6, 9, [&](int i) { set.Crystal({}, {0.06f, 0.3f, 0}, 0.06f, glows[i % 3]); });
    set.Scatter(26, 9, 15, [&](int) {
        set.Lit("#7878a0", 0.12f);
        set.Spike({}, set.Random(0.5f, 1), set.Random(1.5f, 4.5f));
        // A second spike hangs from a height of 12, with its tip between 5 and 6.5 before the
        // frame's scale.
        set.Spike({1.2f, 12, 2}, set.Random(1.2f, 1.8f), -set.Random(5.5f, 7));
    });
    set.Scatter(60, 7, 14, [&](int i) {
        set.Glowing(Lighten(glows[i % 3], 0.6f), kWhite, 0, 8);
        set.s.Blade({0, set.Random(1, 6), 0}, StarOutline(2, 0.05f, 0.035f), 0.02f);
    });
    set.Scatter(30, 10, 15, [&](int) {
        set.Lit("#8488b4", 0.15f);
        set.Rock({}, Vec3(1.5f, 1, 1.2f) * set.Random(0.4f, 1.5f));
    });
    set.Lit("#a8d8f8");
    set.Disc(3.3f, 3.38f, 0, 40);
    set.Ground([](Vec3 at) {
        return glm::mix(Hex("#686890"), Hex("#8c90b4"), Mottle(at) * 0.6f + 0.4f * Ramp(6, 0, glm::length(at)));
    });
    set.Lit([](Vec3 at) {
        return glm::mix(Hex("#7c9ccc"), Hex("#544c88"), Ramp(0, 7, at.y)) * (0.8f + 0.4f * Mottle(at * 1.7f));
    });
    // Both flags stay set, which works only because the shell is the last shape. Anything added
    // after it would have to clear them.
    set.s.faceted = set.s.inverted = true;
    set.s.Sheet(30, 7, [](float u, float v) {
        // The shell is a flattened dome, 17 wide and 11 high, that starts just below the floor.
        // The pattern moves its points in or out by up to 6 percent to make the rock uneven.
        const Vec3 latitude = Around(95 * v - 5);
        const Vec3 at = Around(360 * u, latitude.z * 17, latitude.x * 11);
        return at * (0.94f + 0.12f * Mottle(at * 3.1f + at.y));
    });
}

}  // namespace

Model BuildBackground(const Background& background) {
    static const std::map<std::string_view, void (*)(Surface&)> kScenes{
        {"meadow", BuildMeadow}, {"hall", BuildHall}, {"ruins", BuildRuins}, {"cave", BuildCave}};
    const auto scene = kScenes.find(background.scene);
    if (scene == kScenes.end()) throw std::runtime_error(fmt::format("There is no scene \"{}\"", background.scene));
    Model model;
    // Unlit, because the scene's painters have already put light and haze into the colours.
    scene->second(model.AddMesh("scenery").Add({.name = "keepScenery", .shading = Material::Shading::Unlit}));
    return model;
}

// Kinds 0 to 3 give a chest in one of four colours and kind 4 gives three stacks of coins; another
// number throws at the colour lookup.
Model BuildDrop(int kind) {
    constexpr int kGold = 4;
    Model model;
    Sculptor s(model.AddMesh("drop_mesh").Add({.name = "drop", .outline = 0.006f}));
    const auto color = [&](const char* hex) { s.paint = [rgb = Hex(hex)](Vertex& vertex) { vertex.color = rgb; }; };
    if (kind == kGold) {
        color("#f5c53c");
        // `pile.y` is the height of a stack, not its position; the stacks all stand on 0.
        for (const Vec3& pile : {Vec3(-0.09f, 0.1f, 0), Vec3(0.08f, 0.17f, -0.04f), Vec3(0.02f, 0.05f, 0.12f)})
            s.Lathe({pile.x, 0, pile.z}, {{0.085f, 0}, {0.085f, pile.y}, {0.07f, pile.y + 0.004f}, {0, pile.y}}, 10);
        return model;
    }
    color(std::array{"#a87040", "#b8c4d8", "#4f86d8", "#d8404f"}.at(kind));
    s.Box({0, 0.1f, 0}, {0.36f, 0.2f, 0.26f});
    // A flat-sided roll lies along the top of the box with its lower half hidden inside, so only a
    // curved lid shows. The points of radius 0 close its ends.
    s.Tube({{{-0.18f, 0.2f, 0}, 0},
            {{-0.178f, 0.2f, 0}, 0.1f, 0.13f},
            {{0.178f, 0.2f, 0}, 0.1f, 0.13f},
            {{0.18f, 0.2f, 0}, 0}},
           8);
    color("#f5cf5c");
    // Slightly larger than the box on each side, so the band stands out instead of sharing its
    // surface.
    s.Box({0, 0.19f, 0}, {0.375f, 0.03f, 0.275f});
    s.Box({0, 0.17f, 0.135f}, {0.07f, 0.09f, 0.02f});
    return model;
}

}  // namespace content
