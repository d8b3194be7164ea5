#include "engine/render/warm_up.h"

#include <GLES3/gl3.h>

#include "engine/core/worker.h"
#include "engine/render/camera.h"
#include "engine/render/surface.h"

namespace engine {
namespace {

using enum BlendMode;
using enum Shading;

/// Only a first launch needs more, for the driver keeps what it has compiled.
constexpr std::chrono::milliseconds kTimeAtStart(300);
/// A power of two and not, both with several smaller levels: making those takes shaders too.
constexpr int kEvenSide = 8, kOddSide = 12;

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

/// A software renderer draws the window without anti-aliasing, so a photograph needs these anew.
constexpr Mix kPhotographMixes[] = {
    {Unlit, Opaque, kOddSide},       {Toon, Opaque, kEvenSide},
    {Toon, Cutout, kEvenSide},       {Toon, Cutout, kEvenSide, Pass::Plain, true},
    {Unlit, Transparent, kEvenSide}, {Unlit, Transparent, kOddSide},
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

/// Resolving the samples takes a shader too, one for each kind of height.
void DrawForPhotograph(std::size_t index) {
    constexpr int kSamples = 4;
    RenderTexture target(kOddSide, index % 2 ? kEvenSide : kOddSide, kSamples);
    target.BeginDrawing();
    Draw(kPhotographMixes[index]);
    target.EndDrawing();
}

/// The first use of a page of memory is dear too, above all in a virtual machine, and a software renderer's heap
/// keeps its pages. So another thread touches what the first scenes will take, and hands it back.
void WarmUpHeap() {
    constexpr std::size_t kBlocks = 6, kBlockBytes = 16 << 20, kPageBytes = 4096;
    std::vector<std::shared_ptr<char[]>> blocks(kBlocks);
    for (auto& block : blocks) block.reset(new char[kBlockBytes]);
    static Worker worker;
    for (auto& block : blocks)
        worker.Post([block = std::move(block)] {
            for (std::size_t at = 0; at < kBlockBytes; at += kPageBytes)
                static_cast<volatile char*>(block.get())[at] = 0;
        });
}

}  // namespace

void WarmUp() {
    using Steady = std::chrono::steady_clock;
    static const auto deadline = Steady::now() + kTimeAtStart;
    if (warmed == 0 && gl::IsSoftware()) WarmUpHeap();
    static const std::size_t count = std::size(kMixes) + (gl::IsSoftware() ? std::size(kPhotographMixes) : 0);
    while (warmed < count) {
        const std::size_t next = warmed++;
        next < std::size(kMixes) ? Draw(kMixes[next]) : DrawForPhotograph(next - std::size(kMixes));
        if (Steady::now() > deadline) break;
    }
}

}  // namespace engine
