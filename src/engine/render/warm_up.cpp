#include "engine/render/warm_up.h"

#include <GLES3/gl3.h>

#include "engine/render/camera.h"
#include "engine/render/surface.h"

namespace engine {
namespace {

using enum BlendMode;
using enum Shading;

/// Only a first launch needs more, for the driver keeps what it has compiled.
constexpr std::chrono::milliseconds kTimeAtStart(400);
constexpr int kEvenSide = 2, kOddSide = 3;

enum class Pass { Plain, Overlay, FadingDepth, Fading };

struct Mix {
    Shading shading;
    BlendMode blend;
    /// Of its texture; 0 for none.
    int side;
    Pass pass = Pass::Plain;
    bool outlined = false;
};

/// In the order in which a new player meets them.
constexpr Mix kMixes[] = {
    {Unlit, Opaque, 0},
    {Toon, Opaque, kEvenSide},
    {Toon, Cutout, kEvenSide},
    {Toon, Cutout, kEvenSide, Pass::Plain, true},
    {Unlit, Transparent, kEvenSide},
    {Unlit, Transparent, kOddSide},
    {Toon, Cutout, kEvenSide, Pass::FadingDepth},
    {Toon, Cutout, kEvenSide, Pass::FadingDepth, true},
    {Toon, Cutout, kEvenSide, Pass::Fading},
    {Toon, Cutout, kEvenSide, Pass::Fading, true},
    {Toon, Opaque, 0},
    {Unlit, Transparent, kEvenSide, Pass::Overlay},
};

std::size_t warmed = 0;

void Draw(const Mix& mix) {
    Material material{.shading = mix.shading, .blend = mix.blend, .outline = mix.outlined ? 1.f : 0.f};
    if (mix.side > 0) {
        Picture white(mix.side, mix.side);
        std::ranges::fill(white.pixels, 255);
        material.texture = MakeRef<Texture>(std::move(white));
    }
    if (mix.pass == Pass::FadingDepth || mix.pass == Pass::Fading) material.color.a = 0.5f;

    // A triangle that faces each way, since an outline shows only the back.
    Mesh mesh({.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}, .indices = {0, 1, 2, 2, 1, 0}});
    const Camera camera;
    const View view{
        .camera = mix.pass == Pass::Overlay ? nullptr : &camera, .position = -kForward, .pixels = {0, 0, 1000, 1000}};
    const GLboolean colors = mix.pass != Pass::FadingDepth;
    glColorMask(colors, colors, colors, colors);
    glViewport(0, 0, 8, 8);
    mesh.BindForDrawing();
    Surface(view, Mat4(1), Vec3(0), 0).Draw(material, mesh.Data().parts.front());
    glBindVertexArray(0);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

}  // namespace

void WarmUpShaders() {
    using Steady = std::chrono::steady_clock;
    static const auto deadline = Steady::now() + kTimeAtStart;
    while (warmed < std::size(kMixes)) {
        Draw(kMixes[warmed++]);
        if (Steady::now() > deadline) break;
    }
}

}  // namespace engine
