#include "engine/render/warm_up.h"

#include <GLES3/gl3.h>

#include "engine/core/worker.h"
#include "engine/render/camera.h"
#include "engine/render/surface.h"

namespace engine {
namespace {

using enum BlendMode;
using enum Shading;

/// A power of two and not. A texture differs by both its sides, and by having smaller levels, which take shaders too.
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

constexpr Mix kMixes[] = {
    {Unlit, Opaque, 0},
    {Unlit, Opaque, kOddSide},
    {Unlit, Transparent, kEvenSide},
    {Unlit, Transparent, kOddSide},
    {Unlit, Transparent, kEvenSide, Pass::Overlay},
    {Toon, Opaque, 0},
    {Toon, Opaque, kEvenSide},
    {Toon, Opaque, kEvenSide, Pass::FadingDepth},
    {Toon, Opaque, kEvenSide, Pass::Fading},
    {Toon, Cutout, kEvenSide, Pass::Plain, true},
    {Toon, Cutout, kEvenSide, Pass::FadingDepth, true},
    {Toon, Cutout, kEvenSide, Pass::Fading, true},
};

auto& OtherSystems() {
    static std::vector<void (*)(const View&, Texture&)> systems;
    return systems;
}

Ref<Texture> WhiteTexture(int width, int height) {
    Picture white(width, height);
    std::ranges::fill(white.pixels, 255);
    return MakeRef<Texture>(std::move(white));
}

View ViewThrough(const Camera* camera) {
    return {.camera = camera, .position = -kForward, .pixels = {0, 0, 1000, 1000}};
}

void Draw(const Mix& mix) {
    Material material{.shading = mix.shading, .blend = mix.blend, .outline = mix.outlined ? 1.f : 0.f};
    if (mix.side > 0) material.texture = WhiteTexture(mix.side, mix.side);
    if (mix.pass == Pass::FadingDepth || mix.pass == Pass::Fading) material.color.a = 0.5f;

    // A triangle that faces each way, since an outline shows only the back.
    Mesh mesh({.positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}, .indices = {0, 1, 2, 2, 1, 0}});
    const Camera camera;
    const View view = ViewThrough(mix.pass == Pass::Overlay ? nullptr : &camera);
    const GLboolean colors = mix.pass != Pass::FadingDepth;
    glColorMask(colors, colors, colors, colors);
    mesh.BindForDrawing();
    Surface(view, Mat4(1), Vec3(0), 0).Draw(material, mesh.Data().parts.front());
    glBindVertexArray(0);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

/// Clearing a part of the target takes a shader, which depends on what is cleared.
void ClearCorner() {
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 1, 1);
    glDepthMask(GL_TRUE);
    for (const GLbitfield colors : {0, GL_COLOR_BUFFER_BIT})
        glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | colors);
    glDisable(GL_SCISSOR_TEST);
}

void DrawEveryMix() {
    glViewport(0, 0, kEvenSide, kEvenSide);
    for (const Mix& mix : kMixes) Draw(mix);
    const Camera camera;
    for (const int width : {kEvenSide, kOddSide})
        for (const int height : {kEvenSide, kOddSide})
            for (const Camera* through : {&camera, static_cast<const Camera*>(nullptr)})
                for (const auto draw : OtherSystems()) draw(ViewThrough(through), *WhiteTexture(width, height));
    ClearCorner();
}

/// A software renderer draws the window without anti-aliasing, so a photograph needs everything anew. Resolving the
/// samples takes a shader too, one for each kind of height.
void DrawPhotographs() {
    constexpr int kSamples = 4;
    for (const int height : {kEvenSide, kOddSide}) {
        RenderTexture target(kOddSide, height, kSamples);
        target.BeginDrawing();
        DrawEveryMix();
        target.EndDrawing();
    }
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
    static bool done = false;
    if (std::exchange(done, true)) return;
    if (gl::IsSoftware()) WarmUpHeap();
    DrawEveryMix();
    if (gl::IsSoftware()) DrawPhotographs();
}

OnWarmUp::OnWarmUp(void (*draw)(const View&, Texture&)) { OtherSystems().push_back(draw); }

}  // namespace engine
