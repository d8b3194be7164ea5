/*
 * Renders small scenes built from markup and compares single pixels with an expected RGBA colour.
 * The fixture holds one orthographic camera at z -10, and Seen() maps a world point to a pixel of
 * that camera's capture. Tests of viewports, canvases and screen points read a screenshot of the
 * whole screen instead. Seen() renders afresh on every call, so a test can change a node, material
 * or camera between two expectations and observe the effect.
 */
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/ui/graphic.h"
#include "tests/engine/sample_model.h"

namespace engine {
namespace {

using Rgba = std::array<int, 4>;
constexpr Rgba kNothing{0, 0, 0, 0}, kBlack{0, 0, 0, 255}, kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255},
    kBlue{0, 0, 255, 255};

MATCHER_P(Looks, expected, testing::PrintToString(expected)) {
    return std::ranges::equal(arg, expected, [](int a, int b) { return std::abs(a - b) <= 3; });
}

Rgba PixelOf(const Picture& picture, int x, int y) {
    const auto* p = picture.At(x, y);
    return {p[0], p[1], p[2], p[3]};
}

class RenderTest : public EngineTest {
protected:
    /// What the camera sees at a point of the world's xy plane, ten pixels to the unit.
    Rgba Seen(float x = 0, float y = 0, int samples = 1) {
        // The camera shows 4 units above and 4 below its centre, 8 over 80 rows, hence ten pixels
        // to the unit. Going through the camera's space allows for a moved camera, and y is
        // subtracted because rows count downward: (2, 1) is pixel (60, 30).
        const Vec3 point = camera->GetNode().InverseTransformPoint({x, y, 0});
        return PixelOf(camera->Capture(80, 80, samples), ToInt(40 + point.x * 10), ToInt(40 - point.y * 10));
    }
    static Handle<MeshRenderer> Quad(std::string material, std::string node = "") {
        return Build(Format(R"(<MeshRenderer mesh="Quad" {0}><material shading="unlit" {1}/></MeshRenderer>)", node,
                            material))
            ->Get<MeshRenderer>();
    }
    // Loading mirrors the model's x axis, so unturned the flag lies at x -2 to -1 with its back to
    // the camera. Half a turn about y shows its front and puts it at x 1 to 2.
    Handle<Node> PlaceFlagFacingTheCamera() {
        const auto flag = Model::Instantiate(SampleModel().Pack()->Load<Model>("flag"));
        flag->SetLocalEuler({0, 180, 0});
        return flag;
    }

    Handle<Camera> camera =
        Build(R"(<Camera orthographic="true" orthographicSize="4" position="0 0 -10" backgroundColor="#ffffff00"/>)")
            ->Get<Camera>();
};

TEST_F(RenderTest, AModelLooksAsItDoesInItsOwnAxesAndHidesItsBack) {
    const auto flag = PlaceFlagFacingTheCamera();
    EXPECT_THAT(Seen(1.5f, 0.75f), Looks(kRed));
    EXPECT_THAT(Seen(1.5f, 0.25f), Looks(kBlue));
    flag->GetInChildren<Renderer>()->GetMaterial().textureOffset = {0, 0.5f};
    EXPECT_THAT(Seen(1.5f, 0.25f), Looks(kRed));
    // A mirroring scale reverses the winding of the triangles, yet culling must still keep the
    // front, now at negative x.
    flag->SetLocalScale({-1, 1, 1});
    EXPECT_THAT(Seen(-1.5f, 0.25f), Looks(kRed));
    flag->SetLocalPose(Vec3(0), Euler(0, 0, 0), Vec3(1));
    EXPECT_THAT(Seen(-1.5f, 0.25f), Looks(kNothing));
}

TEST_F(RenderTest, BonesAndBlendShapesMoveTheSurface) {
    const auto flag = PlaceFlagFacingTheCamera();
    EXPECT_THAT(Seen(1.5f, 2.25f), Looks(kNothing));
    // Raises the top edge from y 1 to 3. The texture stretches along, so red now starts at 1.5:
    // 2.25 is red, and 0.75, which was red, is blue.
    flag->FindDeep("Tip")->SetLocalPosition({-1, 2.5f, 0});
    EXPECT_THAT(Seen(1.5f, 2.25f), Looks(kRed));
    EXPECT_THAT(Seen(1.5f, 0.75f), Looks(kBlue));

    EXPECT_THAT(Seen(2.3f, 2.25f), Looks(kNothing));
    // A weight of 50 is half of the full 100, so the outer edge moves from x 2 to 2.5, past 2.3
    // but short of 2.7.
    flag->GetInChildren<SkinnedMeshRenderer>()->SetBlendShapeWeight(0, 50);
    EXPECT_THAT(Seen(2.3f, 2.25f), Looks(kRed));
    EXPECT_THAT(Seen(2.7f, 2.25f), Looks(kNothing));

    // Culling goes by the bones, not by the renderer's node.
    flag->Find("Flag")->SetLocalPosition({100, 0, 0});
    EXPECT_THAT(Seen(2.3f, 2.25f), Looks(kRed));
}

TEST_F(RenderTest, BlendModesOverAnOpaqueSurface) {
    Quad(R"(baseColor="#ff0000")", R"(position="0 0 1")");
    const auto front = Quad("");
    Picture halfClear(1, 1);
    halfClear.pixels = {0, 0, 255, 128};
    front->GetMaterial().texture = MakeRef<Texture>(halfClear);
    // The texel's alpha is 128 / 255, about 0.502. Transparent mixes half blue with half red,
    // additive adds half the blue to the whole red, and opaque ignores both alpha and cutoff.
    // Cutout draws all or nothing: 0.502 passes 0.4 and fails 0.6.
    const struct {
        BlendMode blend;
        float cutoff;
        Rgba expected;
    } cases[] = {{BlendMode::Transparent, 0, {127, 0, 128, 255}},
                 {BlendMode::Opaque, 0.6f, kBlue},
                 {BlendMode::Additive, 0, {255, 0, 128, 255}},
                 {BlendMode::Cutout, 0.4f, kBlue},
                 {BlendMode::Cutout, 0.6f, kRed}};
    for (const auto& [blend, cutoff, expected] : cases) {
        front->GetMaterial().blend = blend;
        front->GetMaterial().cutoff = cutoff;
        EXPECT_THAT(Seen(), Looks(expected)) << EnumName(blend);
    }
}

TEST_F(RenderTest, TransparentThingsGoFromFarToNearUnlessOrdered) {
    Quad(R"(blend="transparent" baseColor="#ff0000")");
    const auto far = Quad(R"(blend="transparent" baseColor="#00ff00")", R"(position="0 0 1")");
    EXPECT_THAT(Seen(), Looks(kRed));
    // The higher order is drawn later although it is farther away, so the nearer quad must not
    // block it by depth.
    far->sortingOrder = 1;
    EXPECT_THAT(Seen(), Looks(kGreen));
}

TEST_F(RenderTest, ACaptureKeepsAlphaAndSmoothsEdges) {
    const auto quad = Quad(R"(baseColor="#ff0000")", R"(position="0.05 0 0")");
    EXPECT_THAT(Seen(2, 2, 4), Looks(kNothing));
    // The quad ends at x 0.55, in the middle of the pixel from 0.5 to 0.6, so half the samples
    // hit. Only alpha drops; the background's white must not tint the red.
    EXPECT_THAT(Seen(0.55f, 0, 4), Looks(Rgba{255, 0, 0, 128}));

    // Fading, solids show their nearest surface alone.
    Quad(R"(color="#00ff0080")", R"(position="0 0 0.2")");
    quad->mesh = BuiltIn().Load<Mesh>("Sphere");
    quad->GetMaterial().doubleSided = true;
    // A quarter of 255 is 64. A higher alpha or another colour would mean that the sphere's far
    // side or the green quad showed through.
    quad->SetAlpha(0.25f);
    for (float yaw : {0.f, 180.f}) {
        quad->GetNode().SetLocalEuler({0, yaw, 0});
        EXPECT_THAT(Seen(), Looks(Rgba{255, 0, 0, 64}));
    }
}

TEST_F(RenderTest, ToonShadingHasTwoTonesAndAnOutline) {
    Build(R"(<MeshRenderer mesh="Sphere" scale="4">
        <material shade="#808080" outline="0.1" outlineColor="#00ff00"/></MeshRenderer>)");
    // The light shines along +x, so the left side gets 255, 128, 0 plus 32 of ambient blue. On the
    // right the shade halves the light to 128, 64, 0 but leaves the ambient whole.
    Build(R"(<Light rotation="0 90 0" color="#ff8000" ambient="#000020"/>)");
    EXPECT_THAT(Seen(-1, 0), Looks(Rgba{255, 128, 32, 255}));
    EXPECT_THAT(Seen(1, 0), Looks(Rgba{128, 64, 32, 255}));
    EXPECT_THAT(PixelOf(camera->Capture(800, 800, 1), 601, 400), Looks(kGreen));
}

TEST_F(RenderTest, CamerasDrawByDepthInTheirViewportsWithinTheLetterbox) {
    camera->backgroundColor = {0, 0, 1, 1};
    camera->cullingMask = 1;
    Quad(R"(baseColor="#ff0000")", R"(scale="4")");
    // This lies behind the red quad on a layer that only the second camera draws, so it shows only
    // where the first camera's depth was cleared.
    Quad(R"(baseColor="#00ff00")", R"(layer="5" position="0 0 50" scale="2")");
    Quad("", R"(position="50 0 0")");
    const auto second = Build(R"(<Camera orthographic="true" position="0 0 -10" depth="1" cullingMask="all -0"
        clearFlags="depth" backgroundColor="#00ff00"/>)")
                            ->Get<Camera>();
    const auto screen = [](int x, int y) { return PixelOf(Graphics::Screenshot(160, 120, 1), x, y); };

    EXPECT_THAT(screen(80, 60), Looks(kGreen));
    EXPECT_EQ(Graphics::DrawCalls(), 2);
    EXPECT_THAT(screen(5, 60), Looks(kBlue));
    EXPECT_THAT(screen(80, 5), Looks(kBlack));
    second->clearFlags = ClearFlags::Nothing;
    EXPECT_THAT(screen(80, 60), Looks(kRed));

    second->clearFlags = ClearFlags::SolidColor;
    second->viewport = {0, 0, 0.25f, 0.5f};
    EXPECT_THAT(screen(5, 80), Looks(kGreen));
    EXPECT_THAT(screen(5, 40), Looks(kBlue));
    // Drawn first now, the second camera is covered by the solid background of the other.
    second->depth = -1;
    EXPECT_THAT(screen(5, 80), Looks(kBlue));
}

TEST_F(RenderTest, TexturesFollowWritesAndOutliveTheWindow) {
    const auto texture = Quad(R"(blend="cutout")", R"(scale="4")")->GetMaterial().texture =
        MakeRef<Texture>(Picture(1, 2));
    Picture dot(1, 1);
    dot.pixels = {0, 255, 0, 255};
    EXPECT_THAT(Seen(0, 1), Looks(kNothing));
    // The texture has already been drawn once, so the write must reach what the renderer uses. Row
    // 0 is the upper half.
    texture->Write(0, 0, dot);
    EXPECT_THROW(texture->Write(0, 2, dot), UsageError);
    EXPECT_THAT(Seen(0, 1), Looks(kGreen));
    Window::Close();
    EXPECT_THAT(Seen(0, 1), Looks(kGreen));
    EXPECT_THAT(Seen(0, -1), Looks(kNothing));
}

TEST_F(RenderTest, ScreenPointsAgreeWithWhatIsDrawn) {
    camera->orthographic = false;
    camera->viewport = {0.5f, 0, 0.5f, 1};
    camera->GetNode().SetLocalPose({3, 2, -6}, Euler(10, -20, 5), Vec3(3));
    const Vec3 place(-1, 1.5f, 0);
    Quad(R"(baseColor="#ff0000")", R"(position="-1 1.5 0" scale="0.1")");

    const Vec3 point = camera->WorldToScreenPoint(place);
    // Screen points count rows from the bottom and pictures from the top, and the last of 639 rows
    // is 638.
    EXPECT_THAT(PixelOf(Graphics::Screenshot(1136, 639, 1), ToInt(point.x), 638 - ToInt(point.y)), Looks(kRed));
    EXPECT_THAT(camera->ScreenToWorldPoint(point), IsNear(place));
    const Ray ray = camera->ScreenPointToRay(point);
    EXPECT_THAT(ray.At(glm::distance(ray.origin, place)), IsNear(place));
}

TEST_F(RenderTest, ACameraWithATargetDrawsThereInEveryFrame) {
    const auto quad = Quad(R"(baseColor="#f00")", R"(position="0 2 0" scale="8 4 1")");
    camera->target = MakeRef<RenderTexture>(32, 32, 4);
    // Half the canvas each way, so it covers columns 40 to 120 and about rows 22 to 67 of the
    // shot. Row 35 shows the target's upper half, row 55 its lower half, and row 5 lies outside.
    Build(R"(<Screen><RawImage size="568 320"/></Screen>)")->GetInChildren<RawImage>()->texture = camera->target;
    Picture shot = Graphics::Screenshot(160, 90, 1);
    EXPECT_THAT(PixelOf(shot, 80, 35), Looks(kRed));
    EXPECT_THAT(PixelOf(shot, 80, 55), Looks(kBlack));
    EXPECT_THAT(PixelOf(shot, 80, 5), Looks(kBlack)) << "it does not draw on the screen too";

    quad->GetNode().SetPosition({0, -2, 0});
    shot = Graphics::Screenshot(160, 90, 1);
    EXPECT_THAT(PixelOf(shot, 80, 35), Looks(kBlack));
    EXPECT_THAT(PixelOf(shot, 80, 55), Looks(kRed));
}

TEST_F(RenderTest, OverlayParticlesShowOverTheCanvasInScreenUnits) {
    // The position counts from the canvas's centre, a quarter of its size right and up, which is
    // pixel (120, 22) of 160 by 90. The image follows in the tree and would cover particles that
    // were no overlay; their red adds to its blue.
    Build(R"(<Screen><ParticleSystem overlay="true" pos="284 160" burst="9" speed="0" startSize="200" startColor="#f00"
        endColor="#f00"/><Image anchor="fill" color="#00f"/></Screen>)");
    Frames(10);
    const Picture shot = Graphics::Screenshot(160, 90, 1);
    EXPECT_THAT(PixelOf(shot, 120, 22), Looks(Rgba{255, 0, 255, 255}));
    EXPECT_THAT(PixelOf(shot, 120, 67), Looks(kBlue));
}

TEST_F(RenderTest, ParticlesShowAndAnEffectEndsWithItsLastChild) {
    const auto effect = Build(R"(<ParticleSystem burst="5" duration="0.1" lifetime="0.5 0.5" speed="0 0"
            startSize="2 2" startColor="#ff0000" endColor="#ff0000">
        <ParticleSystem delay="1" rate="30" duration="0.52" lifetime="1 1"/></ParticleSystem>)")
                            ->Get<ParticleSystem>();
    EXPECT_TRUE(effect->IsPlaying());
    Frames(5);
    EXPECT_EQ(effect->ParticleCount(), 5);
    EXPECT_THAT(Seen(), Looks(kRed));
    Frames(45);
    EXPECT_EQ(effect->ParticleCount(), 0);
    // A rate of 30 over 0.52 seconds gives 15.6, so 15 whole particles. The parent has none left
    // by now but counts as playing until these are gone too.
    EXPECT_EQ(effect->GetNode().Child(0).Get<ParticleSystem>()->ParticleCount(), 15);
    EXPECT_TRUE(effect->IsPlaying());
    Frames(30);
    EXPECT_FALSE(effect->IsPlaying());
}

}  // namespace
}  // namespace engine
