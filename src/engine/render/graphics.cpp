/*
 * Draws one frame. In the Draw phase, DrawEverything renders the cameras that have their own
 * target, then hands the rest to DrawScreen, which fits them into the letterboxed screen and ends
 * with the overlays. Each camera pass builds a View, lets the registered collectors fill a
 * DrawQueue from it, then sorts and draws that queue. Screenshot takes the same path, with a
 * shared pointer that sends the screen part to a texture for that frame.
 */
#include "engine/render/graphics.h"

#include <GLES3/gl3.h>

#include <glm/ext/matrix_clip_space.hpp>

#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/warm_up.h"

namespace engine {
namespace {

constexpr Rect kWhole{0, 0, 1, 1};

/// Stands in for the window while a screenshot is taken.
RenderTexture* screenshotTarget = nullptr;

// A local static is built on first use, so passes registered by namespace-scope objects in other
// source files find it ready whatever the order of initialisation.
auto& Collectors() {
    static std::vector<void (*)(const View&, DrawQueue&)> collectors;
    return collectors;
}

auto& Overlays() {
    static std::multimap<int, void (*)(const View&)> overlays;
    return overlays;
}

glm::ivec2 ScreenPixels() { return screenshotTarget ? glm::ivec2(screenshotTarget->Size()) : Window::PixelSize(); }

Rect Whole(Vec2 size) { return {0, 0, size.x, size.y}; }

/// Rounds the edges, so that neighbouring viewports meet exactly.
Rect PixelsOf(Rect viewport, Rect area) {
    // In an area 1001 wide, two half viewports share the edge 500.5, which becomes 501 for both,
    // so the widths are 501 and 500. Rounding the widths themselves would make both 501.
    const Vec2 low = glm::round(area.Min() + viewport.Min() * area.Size());
    const Vec2 high = glm::round(area.Min() + viewport.Max() * area.Size());
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void SetViewport(Rect pixels) {
    glViewport(ToInt(pixels.x), ToInt(pixels.y), ToInt(pixels.width), ToInt(pixels.height));
}

/// Clears depth and stencil, and with a colour the picture too. A whole surface clears much faster with no scissor.
void Clear(Rect pixels, Vec2 surface, std::optional<Color> color) {
    if (pixels != Whole(surface)) glEnable(GL_SCISSOR_TEST);
    glScissor(ToInt(pixels.x), ToInt(pixels.y), ToInt(pixels.width), ToInt(pixels.height));
    const Vec4 value = gl::Premultiplied(color.value_or(Color::Clear()));
    glClearColor(value.r, value.g, value.b, value.a);
    // glClear obeys the depth mask, so if a draw had left it off, the old depth would stay.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
    glDisable(GL_SCISSOR_TEST);
}

bool ClearsColor(const Camera& camera) {
    return camera.clearFlags == ClearFlags::SolidColor || camera.clearFlags == ClearFlags::Skybox;
}

void DrawPass(const Camera& camera, Rect pixels, Vec2 surface, Color background) {
    // Put as a negation so that NaN sizes are turned away too; past this line the aspect ratio
    // cannot divide by zero.
    if (!(pixels.width >= 1 && pixels.height >= 1)) return;
    if (camera.clearFlags != ClearFlags::Nothing)
        Clear(pixels, surface, ClearsColor(camera) ? std::optional(background) : std::nullopt);
    SetViewport(pixels);

    const Node& node = camera.GetNode();
    const View view{.camera = &camera,
                    .viewProjection = camera.ViewProjection(pixels.width / pixels.height),
                    .position = node.Position(),
                    .right = node.Right(),
                    .up = node.Up(),
                    .forward = node.Forward(),
                    .layers = camera.cullingMask,
                    .pixels = pixels};
    DrawQueue queue(view);
    for (auto collect : Collectors()) Guarded("a camera pass", [&] { collect(view, queue); });
    queue.Draw();
}

void DrawScreen(std::vector<Handle<Camera>> cameras) {
    const glm::ivec2 surface = ScreenPixels();
    const Rect screen = Letterbox(surface);

    // Whatever comes before a camera that wipes the whole screen would never be seen.
    const auto wipe = std::find_if(cameras.rbegin(), cameras.rend(), [](const auto& camera) {
        return ClearsColor(*camera) && camera->viewport == kWhole;
    });
    const bool wiped = wipe != cameras.rend();
    // base() points one past the camera found, so prev lands on that camera and keeps it: of A, B,
    // C with B wiping, only A goes.
    if (wiped) cameras.erase(cameras.begin(), std::prev(wipe.base()));
    // The black also fills the letterbox bars, which lie outside the area that viewports are
    // fractions of.
    if (!wiped || screen != Whole(surface)) Clear(Whole(surface), surface, Color::Black());

    for (const auto& camera : cameras)
        DrawPass(*camera, PixelsOf(camera->viewport, screen), surface, camera->backgroundColor.WithAlpha(1));

    SetViewport(screen);
    const View overlay{.viewProjection = glm::orthoLH_NO(0.f, kScreenSize.x, 0.f, kScreenSize.y, -1e4f, 1e4f),
                       .pixels = screen};
    for (const auto& [order, draw] : Overlays()) Guarded("the overlay", [&] { draw(overlay); });
}

void DrawEverything() {
    if (!Window::IsOpen()) return;
    if (!screenshotTarget) WarmUp();
    gl::ResetDrawCallCount();
    std::vector<Handle<Camera>> onScreen;
    // Targets are filled before the screen is drawn, so cameras on the screen can show this
    // frame's textures.
    for (const auto& camera : Camera::All()) {
        if (camera->target)
            camera->Render(*camera->target);
        else
            onScreen.push_back(camera);
    }
    if (screenshotTarget) screenshotTarget->BeginDrawing();
    DrawScreen(std::move(onScreen));
    if (screenshotTarget) screenshotTarget->EndDrawing();
}

const OnPhase drawPhase{Phase::Draw, DrawEverything};

}  // namespace

bool View::Sees(const Bounds& world) const {
    if (world.IsEmpty()) return false;
    // Being inside means w + x >= 0 and w - x >= 0, likewise for y and z; with the matrix's rows,
    // each is a dot product with a plane. The box is out when even its innermost corner fails:
    // under an identity matrix, centre x 3 and half size 1 give 1 - 3 + 1 = -1. Only the sign
    // counts, so the planes need no normalising.
    const Mat4 rows = glm::transpose(viewProjection);
    const Vec4 center(world.Center(), 1);
    const Vec3 half = world.Size() / 2.f;
    for (int axis = 0; axis < 3; ++axis)
        for (const Vec4& plane : {rows[3] + rows[axis], rows[3] - rows[axis]})
            if (glm::dot(plane, center) + glm::dot(glm::abs(Vec3(plane)), half) < 0) return false;
    return true;
}

void DrawQueue::AddOpaque(Drawable& drawable, Vec3 position, int part) {
    items_.push_back({false, 0, glm::dot(position - view_.position, view_.forward), &drawable, part});
}

// The negated depth makes the ascending sort put far things first: -10 comes before -3.
void DrawQueue::AddTransparent(Drawable& drawable, Vec3 position, int sortingOrder, int part) {
    items_.push_back({true, sortingOrder, -glm::dot(position - view_.position, view_.forward), &drawable, part});
}

void DrawQueue::AddFading(Drawable& drawable, Vec3 position, int sortingOrder, int part) {
    AddTransparent(drawable, position, sortingOrder, part);
    items_.back().fading = true;
}

void DrawQueue::DrawItem(const Item& item) const {
    Guarded("drawing", [&] { item.drawable->Draw(view_, item.part); });
}

void DrawQueue::DrawFadingDepth() const {
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    for (const Item& item : items_)
        if (item.fading) DrawItem(item);
    // Without this, nothing drawn afterwards would leave any colour.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

void DrawQueue::Draw() {
    // False sorts before true, so opaque items lead. NaN distances count as 0, because NaN would
    // break the ordering that the sort relies on.
    std::ranges::stable_sort(items_, {}, [](const Item& item) {
        return std::tuple(item.transparent, item.order, std::isnan(item.distance) ? 0 : item.distance);
    });
    bool fadingDepthDrawn = false;
    for (const Item& item : items_) {
        // The exchange lets this happen once, just before the first fading item and after all
        // opaque ones.
        if (item.fading && !std::exchange(fadingDepthDrawn, true)) DrawFadingDepth();
        DrawItem(item);
    }
}

OnCameraPass::OnCameraPass(void (*collect)(const View&, DrawQueue&)) { Collectors().push_back(collect); }

OnOverlayPass::OnOverlayPass(void (*draw)(const View&), int order) { Overlays().emplace(order, draw); }

Picture Graphics::Screenshot(int width, int height, int samples) {
    Window::EnsureOpen();
    RenderTexture target(width, height, samples);
    // Resets the pointer even if DrawFrame throws, and before the texture goes, since locals are
    // destroyed in reverse order.
    struct Redirection {
        explicit Redirection(RenderTexture& to) { screenshotTarget = &to; }
        ~Redirection() { screenshotTarget = nullptr; }
    } redirection(target);
    DrawFrame();
    return target.ReadPixels();
}

float Graphics::PixelsPerUnit() { return Letterbox(ScreenPixels()).width / kScreenSize.x; }

int Graphics::DrawCalls() { return gl::DrawCallCount(); }

void Graphics::DrawCamera(const Camera& camera, RenderTexture& target, Rect viewport) {
    Window::EnsureOpen();
    target.BeginDrawing();
    // Unlike on the screen, the background keeps its own alpha, so a texture can have a
    // see-through backdrop.
    DrawPass(camera, PixelsOf(viewport, Whole(target.Size())), target.Size(), camera.backgroundColor);
    target.EndDrawing();
}

}  // namespace engine
