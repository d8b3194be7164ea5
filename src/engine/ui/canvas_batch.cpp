/*
 * Turns the graphics below each canvas into textured quads and draws them in scene order, joining
 * neighbours that share a texture and a clip. The camera pass queues a canvas's batch and the
 * overlay pass draws it directly; `Draw` then calls `Prepare`, which walks the nodes and lists
 * what is visible. Only when that list differs from the previous one are the vertices and draw
 * calls rebuilt, so a canvas at rest costs a walk and a comparison. A nested canvas is left out of
 * the walk, because it has a batch of its own.
 */
#include "engine/ui/canvas_batch.h"

#include <GLES3/gl3.h>

#include <glm/gtc/matrix_transform.hpp>
#include <glm/packing.hpp>

#include "engine/render/camera.h"
#include "engine/render/warm_up.h"
#include "engine/ui/atlas.h"
#include "engine/ui/controls.h"
#include "engine/ui/roles.h"

namespace engine {
namespace {

using ui::Role;

// About half a step of an 8-bit channel, so anything fainter would round to nothing.
constexpr float kInvisibleAlpha = 1.f / 512;
/// How far outside its rectangle a graphic may draw and still be sure not to be culled.
constexpr float kCullMargin = 160;
constexpr Rect kEverywhere{-1e9f, -1e9f, 2e9f, 2e9f};

gl::Program& Shader() {
    static gl::Program program(R"(
        layout(location = 0) in vec2 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
        uniform mat4 transform;
        out vec2 vUv;
        flat out vec4 vColor;
        void main() {
            vUv = uv;
            vColor = color;
            gl_Position = transform * vec4(position, 0.0, 1.0);
        })",
                               R"(
        in vec2 vUv;
        flat in vec4 vColor;
        uniform sampler2D picture;
        out vec4 result;
        void main() { result = texture(picture, vUv) * vColor; })");
    return program;
}

Rect PlacedBounds(Rect rect, const glm::mat3x2& placement) {
    const Vec2 center = placement * Vec3(rect.Center(), 1);
    // Adding the absolute extents of both axes gives the box around a turned rectangle: one of 10
    // by 20, turned by 90 degrees, has halves of 10 and 5.
    const Vec2 half = (glm::abs(placement[0] * rect.width) + glm::abs(placement[1] * rect.height)) / 2.f;
    return ui::Between(center - half, center + half);
}

void Scissor(Rect clip, const Mat4& transform, Rect viewport) {
    const Rect mapped = ui::MappedBounds(clip, [&](Vec2 corner) {
        const Vec4 projected = transform * Vec4(corner, 0, 1);
        // From the -1 to 1 range after the perspective division to whole pixels: 0 in a viewport
        // from 0 to 1000 becomes 500.
        return glm::round(viewport.Min() + (Vec2(projected) / projected.w + 1.f) / 2.f * viewport.Size());
    });
    const Rect box = ui::Intersection(mapped, viewport);
    glEnable(GL_SCISSOR_TEST);
    glScissor(ToInt(box.x), ToInt(box.y), ToInt(box.width), ToInt(box.height));
}

void DrawQuads(const View& view, Texture& texture, bool opaque, int first, int count) {
    // Opaque quads need no blending. Without a camera there is no depth to test, and the order of
    // drawing alone decides.
    gl::SetState(opaque ? gl::Blend::Off : gl::Blend::Premultiplied, view.camera ? gl::Depth::Test : gl::Depth::Off);
    texture.Bind();
    gl::DrawTriangles(first * 6, count * 6);
}

// Drivers may put off part of a program's preparation until it first draws in a given state.
// Drawing a quad in both blend states here keeps that delay out of the first frame that shows a
// canvas.
const OnWarmUp warmUp{[](const View& view, Texture& texture) {
    QuadBuffer quad;
    quad.vertices = {{{0, 0}, {}, 0}, {{0, 1}, {}, 0}, {{1, 1}, {}, 0}, {{1, 0}, {}, 0}};
    quad.Bind();
    Shader().Use();
    Shader().Set("transform", Mat4(1));
    for (const bool opaque : {true, false}) DrawQuads(view, texture, opaque, 0, 1);
    glBindVertexArray(0);
}};

const OnCameraPass cameraPass{[](const View& view, DrawQueue& queue) {
    for (Canvas* canvas : Canvas::BackToFront()) {
        const Canvas& outermost = canvas->Outermost();
        // A world canvas shows in each camera that has its layer, a camera canvas only in its own.
        // Nested canvases are queued at the position of the outermost one and differ by sort
        // order.
        const bool seen = outermost.mode == CanvasMode::World ? view.layers.Has(canvas->GetNode().Layer())
                                                              : canvas->ViewCamera().Get() == view.camera;
        if (seen) queue.AddTransparent(canvas->Batch(), outermost.GetNode().Position(), canvas->sortOrder);
    }
}};

const OnOverlayPass overlayPass{[](const View& view) {
    for (Canvas* canvas : Canvas::BackToFront())
        if (canvas->Outermost().mode != CanvasMode::World && !canvas->ViewCamera()) canvas->Batch().Draw(view, 0);
}};

}  // namespace

void QuadBuffer::Bind() {
    const bool fresh = !vertexArray_.Exists();
    glBindVertexArray(vertexArray_.Name());
    if (uploaded && !fresh) return;
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_.Name());
    glBufferData(GL_ARRAY_BUFFER, vertices.size() * sizeof(Vertex), vertices.data(), GL_DYNAMIC_DRAW);
    uploaded = true;
    // A vertex array remembers its attributes and their buffer, so this is needed once per array.
    // It remembers the index buffer as well, and resetting the count makes the code below bind
    // that again.
    if (fresh) {
        const auto attribute = [](GLuint location, int count, GLenum type, std::size_t offset) {
            glEnableVertexAttribArray(location);
            glVertexAttribPointer(location, count, type, type != GL_FLOAT, sizeof(Vertex),
                                  reinterpret_cast<const void*>(offset));
        };
        attribute(0, 2, GL_FLOAT, offsetof(Vertex, position));
        attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
        attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
        indexedQuads_ = 0;
    }
    if (vertices.size() / 4 <= indexedQuads_) return;
    // Room for twice the present quads: 40 vertices are 10 quads, so indices are made for 20 and
    // stay valid until there are more.
    indexedQuads_ = vertices.size() / 2;
    std::vector<std::uint32_t> indices;
    for (std::uint32_t quad = 0; quad < indexedQuads_; ++quad)
        for (const std::uint32_t corner : {0, 1, 2, 2, 3, 0}) indices.push_back(quad * 4 + corner);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_.Name());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(std::uint32_t), indices.data(), GL_STATIC_DRAW);
}

glm::mat3x2 CanvasBatch::PlacementOf(const Node& node) const {
    const Mat4 m = mode_ == CanvasMode::Overlay ? node.LocalToWorld() : worldToCanvas_ * node.LocalToWorld();
    // Keeps both axes and the origin but drops z, so all graphics lie flat in the plane of the
    // canvas.
    return {Vec2(m[0]), Vec2(m[1]), Vec2(m[3])};
}

void CanvasBatch::Prepare() {
    // Comes before any graphic refreshes its quads, because it may empty the atlas.
    ui::Atlas::BeginPass(Graphics::PixelsPerUnit());
    const Canvas& outermost = canvas_.Outermost();
    mode_ = outermost.mode == CanvasMode::Camera && !outermost.camera ? CanvasMode::Overlay : outermost.mode;
    // The canvas's space starts at its bottom-left corner, so that whole units fall on the pixel grid.
    const Rect area = outermost.GetRect().LocalRect();
    canvasToWorld_ = mode_ == CanvasMode::Overlay
                         ? Mat4(1)
                         : glm::translate(outermost.GetNode().LocalToWorld(), Vec3(area.Min(), 0));
    worldToCanvas_ = glm::inverse(canvasToWorld_);
    extent_ = mode_ == CanvasMode::World ? kEverywhere : Rect{0, 0, area.width, area.height};

    // Groups above a nested canvas still fade and disable it, but the clip starts afresh, so masks
    // above it do not reach it. Groups on its own node are left to `Collect`.
    Inherited state{.clip = extent_};
    for (auto above = canvas_.GetNode().Parent(); above; above = above->Parent())
        if (const auto* group = ui::EnabledIn<CanvasGroup>(*above, Role::Group)) {
            state.tint.a *= group->alpha;
            state.interactable &= group->interactable;
        }
    std::swap(items_, previousItems_);
    items_.clear();
    Collect(canvas_.GetNode(), state);
    // The version in each item stands for its quads, so equal lists mean that the vertices and
    // calls still hold.
    if (items_ == previousItems_) return;

    quads_.vertices.clear();
    calls_.clear();
    for (const Item& item : items_) AddVertices(item);
    quads_.uploaded = false;
}

// The state is passed by value, so what a node changes reaches its children but not its siblings.
void CanvasBatch::Collect(Node& node, Inherited state) {
    Selectable* control = nullptr;
    int firstGraphic = node.ComponentCount();
    for (int i = node.ComponentCount() - 1; i >= 0; --i) {
        Component& component = node.ComponentAt(i);
        if (!component.IsEnabled()) continue;
        switch (ui::RoleOf(component)) {
            case Role::Canvas:
                // Another enabled canvas ends the walk here, with its whole subtree.
                if (&component != &canvas_) return;
                break;
            case Role::Group:
                state.tint.a *= Clamp01(static_cast<CanvasGroup&>(component).alpha);
                state.interactable &= static_cast<CanvasGroup&>(component).interactable;
                break;
            case Role::Mask:
                state.clip = ui::Intersection(state.clip, PlacedBounds(node.GetRect().LocalRect(), PlacementOf(node)));
                break;
            case Role::Selectable:
                control = &static_cast<Selectable&>(component);
                break;
            case Role::Graphic:
                firstGraphic = i;
                break;
            default:
                break;
        }
    }
    // Waits until all components are seen, as a group at any index may change `interactable`.
    if (control) state.tint = state.tint * control->ShowState(state.interactable);
    if (state.tint.a < kInvisibleAlpha || !ui::HasArea(state.clip)) return;

    // A node's own graphics come before its children, which therefore cover them.
    for (int i = firstGraphic; i < node.ComponentCount(); ++i)
        if (Component& component = node.ComponentAt(i); component.IsEnabled() && ui::RoleOf(component) == Role::Graphic)
            CollectGraphic(static_cast<Graphic&>(component), state);
    for (int i = 0; i < node.ChildCount(); ++i)
        if (Node& child = node.Child(i); child.IsActiveSelf()) Collect(child, state);
}

void CanvasBatch::CollectGraphic(Graphic& graphic, const Inherited& state) {
    const Color tint = state.tint * graphic.Tint();
    if (tint.a * graphic.color.a < kInvisibleAlpha) return;
    const Rect reach = ui::Grown(graphic.GetRect().LocalRect(), kCullMargin);
    const glm::mat3x2 placement = PlacementOf(graphic.GetNode());
    if (!ui::HasArea(ui::Intersection(PlacedBounds(reach, placement), state.clip))) return;
    Guarded("drawing a graphic", [&] { graphic.RefreshQuads(); });
    // The version is read after `RefreshQuads`, so that it matches the quads that will be copied.
    items_.push_back({&graphic, graphic.QuadsVersion(), placement, graphic.color, tint, graphic.additive, state.clip});
}

void CanvasBatch::AddVertices(const Item& item) {
    const glm::mat3x2& placement = item.placement;
    // Edges and glyphs are sharp on the pixel grid; what is scaled or turned moves smoothly instead.
    const float distortion = glm::distance(placement[0], Vec2(1, 0)) + glm::distance(placement[1], Vec2(0, 1));
    const bool onGrid = mode_ != CanvasMode::World && distortion < 0.001f;
    // Quads with a colour of their own skip the graphic's red, green and blue but keep its alpha:
    // a half-transparent red under a white tint leaves them white at half alpha.
    const Color full = item.color * item.tint, alphaOnly = item.tint.WithAlpha(full.a);

    for (const Quad& quad : item.graphic->Quads()) {
        std::array<Vec2, 4> at;
        for (int i = 0; i < 4; ++i) at[i] = placement * Vec3(quad.corners[i], 1);
        if (onGrid) std::ranges::transform(at, at.begin(), ui::Atlas::Snap);
        const Rect bounds = ui::Between(glm::min(glm::min(at[0], at[1]), glm::min(at[2], at[3])),
                                        glm::max(glm::max(at[0], at[1]), glm::max(at[2], at[3])));
        if (!ui::HasArea(ui::Intersection(bounds, item.clip))) continue;

        Vec4 color = gl::Premultiplied(quad.color * (quad.ownColor ? alphaOnly : full));
        // Premultiplied blending scales what lies behind by one minus alpha, so zero alpha makes
        // it a pure addition.
        if (item.additive) color.a = 0;
        const bool opaque = color.a >= 1 && quad.texture->IsOpaque();
        // Only the last call is compared, since joining an earlier one would change the order:
        // textures A, A, B, A make three calls. One translucent quad makes its whole call blend.
        if (calls_.empty() || calls_.back().texture != quad.texture || calls_.back().clip != item.clip)
            calls_.push_back({quad.texture, item.clip, true, static_cast<int>(quads_.vertices.size() / 4), 0});
        ++calls_.back().quadCount;
        calls_.back().opaque &= opaque;
        const std::uint32_t packed = glm::packUnorm4x8(color);
        for (int i = 0; i < 4; ++i) quads_.vertices.push_back({at[i], quad.uv[i], packed});
    }
}

void CanvasBatch::Draw(const View& view, int) {
    Prepare();
    if (calls_.empty()) return;
    quads_.Bind();
    const Mat4 transform = view.viewProjection * canvasToWorld_;
    Shader().Use();
    Shader().Set("transform", transform);
    glActiveTexture(GL_TEXTURE0);
    for (const Call& call : calls_) {
        // A clip equal to the canvas's extent needs no scissor. The test is switched off after
        // each call so that it cannot cut the next one or later drawing.
        if (call.clip != extent_) Scissor(call.clip, transform, view.pixels);
        DrawQuads(view, *call.texture, call.opaque, call.firstQuad, call.quadCount);
        glDisable(GL_SCISSOR_TEST);
    }
    glBindVertexArray(0);
}

}  // namespace engine
