/*
 * Measures a frame of a crowd of skinned figures, once with animation alone and once drawn. Mesh,
 * clip and texture are generated in code and shared by all figures, while each figure has its own
 * bones, material and animator. The generators depend on each other through the constants and the
 * bone names, so a change to the chain has to suit the mesh, the clip and the nodes alike.
 */
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "engine/animation/animator.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"

namespace engine {
namespace {

constexpr int kFigures = 11, kBones = 60, kChain = 6, kRings = 75, kSides = 40, kKeys = 60;
constexpr float kHeight = 1.6f, kRadius = 0.18f;

// The clip's channels and the figures' nodes both take their names from here, which is how a
// channel comes to its bone.
std::string BoneName(int bone) { return Format("bone{0}", bone); }

/// A column of 6,000 triangles that bends with the first chain of bones.
Ref<Mesh> MakeBody() {
    MeshData data;
    for (int ring = 0; ring <= kRings; ++ring) {
        // Finds the two neighbouring bones that hold a ring and their shares. Ring 40 lies at 40 /
        // 75 * 5 = 2.67, so bone 2 gets 0.33 and bone 3 gets 0.67. The top ring would give bone 5,
        // and the limit of 4 keeps bone + 1 inside the chain. The clamp leaves both weights above
        // zero, so every vertex is blended from two bones.
        const float up = static_cast<float>(ring) / kRings, along = up * (kChain - 1);
        const auto bone = static_cast<std::uint16_t>(std::min(ToInt(along), kChain - 2));
        const float share = Clamp(along - bone, 0.01f, 0.99f);
        for (int side = 0; side < kSides; ++side) {
            // The sine is zero at the ends and at each third of the height, which makes three
            // bulges. The added 0.1 keeps the narrow places at about a third of the radius instead
            // of a point.
            const float radius = kRadius * std::sqrt(std::abs(std::sin(up * kPi * 3)) + 0.1f);
            data.positions.push_back(Euler(0, -360.f * side / kSides, 0) * Vec3(0, up * kHeight, radius));
            data.influences.push_back({{bone, static_cast<std::uint16_t>(bone + 1)}, {1 - share, share, 0, 0}});
            data.uvs.emplace_back(static_cast<float>(side) / kSides, up);
            // The remainder closes the column: side 39 joins side 0 of the same ring. The top ring
            // has no ring above it and adds no triangles, so 75 * 40 * 2 gives the 6,000.
            const std::uint32_t a = ring * kSides + side, b = ring * kSides + (side + 1) % kSides;
            if (ring < kRings) data.indices.insert(data.indices.end(), {a, a + kSides, b + kSides, a, b + kSides, b});
        }
    }
    // Each pose undoes the bone's place at rest: bone 2 stands 0.64 up, so its pose moves down by
    // 0.64. This has to match the steps of 0.32 between the nodes in BuildCrowd, or the body would
    // be distorted even at rest.
    for (int bone = 0; bone < kChain; ++bone)
        data.bindPoses.push_back(Compose({0, -kHeight * bone / (kChain - 1), 0}, Euler(0, 0, 0), Vec3(1)));
    return MakeRef<Mesh>(std::move(data));
}

Ref<AnimationClip> MakeSway() {
    auto clip = MakeRef<AnimationClip>();
    clip->length = 2;
    clip->loop = true;
    for (int bone = 0; bone < kBones; ++bone) {
        auto& channel = clip->channels.emplace_back(AnimationClip::Channel{.node = BoneName(bone)});
        for (int key = 0; key <= kKeys; ++key) {
            // The first and last keys are a full turn of the sine apart and so have the same
            // angle, which lets the loop close without a jump. Adding the bone's number shifts the
            // phase, so the bones do not swing together.
            const Quat turn = Euler(0, 0, 6 * std::sin(2 * kPi * key / kKeys + bone));
            channel.times.push_back(clip->length * key / kKeys);
            channel.values.emplace_back(turn.x, turn.y, turn.z, turn.w);
        }
    }
    return clip;
}

Ref<Texture> MakeChecks() {
    Picture picture(256, 256);
    // This also sets alpha to 255, which stays, as the loop below writes only three channels.
    std::ranges::fill(picture.pixels, 255);
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) std::fill_n(picture.At(x, y), 3, (x / 32 + y / 32) % 2 ? 255 : 210);
    return MakeRef<Texture>(std::move(picture));
}

/// The heaviest scene that the game shows: a full cast in a room that fills the screen.
void BuildCrowd() {
    ResetAll();
    const auto checks = MakeChecks();
    const auto room = Template::Parse(R"(<Layout><Node>
        <Camera position="0 1.2 -4.5" rotation="4 0 0" fieldOfView="40"/><Light rotation="35 40 0"/>
        <MeshRenderer mesh="Plane" scale="20"><material shading="smooth" baseColor="#c9a880"/></MeshRenderer>
        <MeshRenderer mesh="Quad" position="0 0 3" scale="20"><material shading="smooth"/></MeshRenderer>
        </Node></Layout>)",
                                      "crowd")
                          ->Instantiate();
    for (const auto& renderer : room->GetAllInChildren<Renderer>()) renderer->GetMaterial().texture = checks;

    const auto body = MakeBody();
    const auto sway = MakeSway();
    for (int i = 0; i < kFigures; ++i) {
        const auto figure = Node::Create("Figure");
        // Figures stand from -2.5 to 2.5 across, every second one a unit further back.
        figure->SetLocalPosition({(i - kFigures / 2) * 0.5f, 0, i % 2});
        const auto renderer = figure->Add<SkinnedMeshRenderer>();
        renderer->mesh = body;
        renderer->materials = {{.baseColor = {0.4f, 0.6f, 1}, .texture = checks, .outline = 0.004f}};
        for (int bone = 0; bone < kBones; ++bone) {
            // Every sixth bone starts a new chain at the figure, and the others hang from the bone
            // made just before. This gives ten chains; the mesh follows only the first, and the
            // rest cost animation alone.
            const auto node = Node::Create(BoneName(bone), bone % kChain ? renderer->bones.back() : figure);
            if (bone % kChain) node->SetLocalPosition({0, kHeight / (kChain - 1), 0});
            renderer->bones.push_back(node);
        }
        const auto animator = figure->Add<Animator>();
        animator->SetClip("sway", sway);
        // Staggered starts, from 0 to 1 second, keep the figures in different poses.
        animator->Play("sway", 0.1f * i);
    }
}

void AnimateCrowd(benchmark::State& state) {
    BuildCrowd();
    for (auto _ : state) StepFrame();
    ResetAll();
}
BENCHMARK(AnimateCrowd)->Unit(benchmark::kMillisecond);

/// Reading one pixel back makes the renderer finish the frame.
void DrawCrowd(benchmark::State& state) {
    BuildCrowd();
    Window::EnsureOpen();
    std::array<std::uint8_t, 4> pixel;
    const auto frame = [&] {
        StepFrame(1.f / 30, true);
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
    };
    // One untimed frame takes the work that is done only once out of the measurement.
    frame();
    for (auto _ : state) frame();
    state.counters["draw calls"] = Graphics::DrawCalls();
    ResetAll();
}
BENCHMARK(DrawCrowd)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

}  // namespace
}  // namespace engine
