/*
 * Fits canvases to their views, sorts them for drawing, and maps between the screen and the planes
 * of nodes. Each canvas enters a shared list when it is created; the layout phase and the draw
 * passes read that list through `BackToFront`, which also drops the dead. An outermost canvas is
 * fitted before its tree is laid out, so that the layout sees the new size. Questions about a
 * node's camera, bounds or visibility are answered by walking up its parents to the enabled
 * canvases, groups and masks.
 */
#include "engine/ui/canvas.h"

#include "engine/core/frame.h"
#include "engine/core/reset.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/scene/fields.h"
#include "engine/ui/canvas_batch.h"
#include "engine/ui/controls.h"
#include "engine/ui/geometry.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/roles.h"

namespace engine {
namespace {

using ui::Role;

std::vector<Handle<Canvas>> canvases;
const OnReset reset{[] { canvases.clear(); }};

const OnPhase layout{Phase::Layout, [] {
                         for (Canvas* canvas : Canvas::BackToFront()) {
                             if (&canvas->Outermost() != canvas) continue;
                             canvas->FitToView();
                             LayOutNow(canvas->GetNode());
                         }
                     }};

// The first match wins, and a derived class gets the role of its base.
Role Classify(const Component& c) {
    if (dynamic_cast<const Graphic*>(&c)) return Role::Graphic;
    if (dynamic_cast<const Canvas*>(&c)) return Role::Canvas;
    if (dynamic_cast<const CanvasGroup*>(&c)) return Role::Group;
    if (dynamic_cast<const Mask*>(&c)) return Role::Mask;
    if (dynamic_cast<const Selectable*>(&c)) return Role::Selectable;
    if (dynamic_cast<const LayoutGroup*>(&c)) return Role::LayoutGroup;
    if (dynamic_cast<const ContentFitter*>(&c)) return Role::Fitter;
    if (dynamic_cast<const LayoutItem*>(&c)) return Role::LayoutItem;
    return Role::None;
}

/// Sibling indices from the root down, which order nodes as a walk of the scene would.
std::vector<int> PlaceInScene(Handle<Node> node) {
    std::vector<int> place;
    for (; node; node = node->Parent()) place.push_back(node->SiblingIndex());
    std::ranges::reverse(place);
    return place;
}

// The nearest enabled canvas decides. An empty result, from an overlay or from no canvas at all,
// means that world space is taken as screen space.
Handle<Camera> CameraOf(const Node& node) {
    for (const Node* at = &node; at; at = at->Parent().Get())
        if (const auto* canvas = ui::EnabledIn<Canvas>(*at, Role::Canvas)) return canvas->ViewCamera();
    return nullptr;
}

Vec2 Project(const Handle<Camera>& camera, Vec3 world) { return camera ? camera->WorldToScreenPoint(world) : world; }

}  // namespace

Role ui::RoleOf(const Component& component) {
    struct Known {
        const std::type_info* type;
        Role role;
    };
    constexpr std::size_t kSlots = 1021;
    static std::array<Known, kSlots> known{};
    const std::type_info* type = &typeid(component);
    // Two types that share a slot evict each other, which costs another `Classify` but never gives
    // a wrong role, since the stored type is compared first.
    Known& slot = known[reinterpret_cast<std::uintptr_t>(type) % kSlots];
    if (slot.type != type) slot = {type, Classify(component)};
    return slot.role;
}

ENGINE_COMPONENT(Canvas);
ENGINE_COMPONENT(CanvasGroup);
ENGINE_COMPONENT(Mask);

Canvas::Canvas() : batch_(std::make_unique<CanvasBatch>(*this)) {}
Canvas::~Canvas() = default;

void Canvas::Bind(Fields& f) {
    f("mode", mode);
    f.Optional("camera", camera);
    f("planeDistance", planeDistance);
    f("sortOrder", sortOrder);
    f("takesInput", takesInput);
}

void Canvas::OnCreate() {
    canvases.emplace_back(this);
    // One that is added from code may yet become a world canvas, so it is not moved before the layout phase.
    if (GetNode().ChildCount() > 0) FitToView();
}

CanvasBatch& Canvas::Batch() { return *batch_; }

const Canvas& Canvas::Outermost() const {
    const Canvas* outermost = this;
    // The walk goes on to the root, so the last enabled canvas found wins; disabled ones are
    // passed over.
    for (const Node* above = GetNode().Parent().Get(); above; above = above->Parent().Get())
        if (const auto* canvas = ui::EnabledIn<Canvas>(*above, Role::Canvas)) outermost = canvas;
    return *outermost;
}

Handle<Camera> Canvas::ViewCamera() const {
    const Canvas& outermost = Outermost();
    if (outermost.mode == CanvasMode::Overlay) return nullptr;
    return outermost.mode == CanvasMode::World && !outermost.camera ? Camera::Main() : outermost.camera;
}

void Canvas::FitToView() {
    if (mode == CanvasMode::World || &Outermost() != this) return;
    Vec2 size = kScreenSize;
    Vec3 position(size / 2.f, 0);
    Quat rotation(1, 0, 0, 0);
    Vec3 scale(1);
    if (const auto through = ViewCamera()) {
        size = through->ScreenRect().Size();
        position = through->GetNode().Position() + through->GetNode().Forward() * planeDistance;
        rotation = through->GetNode().Rotation();
        // Makes the rectangle fill the view's height at the plane: with a view 10 high there and a
        // screen rectangle 1000 high, the scale is 0.01.
        scale = Vec3(through->ViewHeightAt(planeDistance) / std::max(size.y, 1.f));
    }
    Node& node = GetNode();
    // The pose so far is in world space, but is stored relative to the parent. The lower limit
    // avoids dividing by a parent scale of zero.
    if (const auto parent = node.Parent()) {
        position = parent->InverseTransformPoint(position);
        rotation = glm::conjugate(parent->Rotation()) * rotation;
        scale /= glm::max(parent->WorldScale(), 1e-6f);
    }
    RectTransform& rect = GetRect();
    // The position is that of the centre, hence the pivot. Values are written only when they
    // differ, so a canvas that already fits is left untouched.
    if (rect.Pivot() != Vec2(0.5f)) rect.SetPivot(Vec2(0.5f));
    if (rect.Size() != size) rect.SetSize(size);
    if (node.LocalPosition() != position || node.LocalRotation() != rotation || node.LocalScale() != scale)
        node.SetLocalPose(position, rotation, scale);
}

std::vector<Canvas*> Canvas::BackToFront() {
    std::erase_if(canvases, [](const auto& canvas) { return !canvas; });
    // Lower camera depths come first and overlays last, by way of infinity. Then the sort order
    // counts, then the place in the scene: {0, 2} precedes {0, 2, 1}, which precedes {0, 3}, so a
    // nested canvas follows the one around it when all else is equal.
    std::multimap<std::tuple<float, int, std::vector<int>>, Canvas*> sorted;
    for (const auto& canvas : canvases) {
        if (!canvas->IsActiveAndEnabled()) continue;
        const auto through = canvas->ViewCamera();
        sorted.emplace(
            std::tuple(through ? through->depth : INFINITY, canvas->sortOrder, PlaceInScene(canvas->GetNode())),
            canvas.Get());
    }
    std::vector<Canvas*> result;
    for (const auto& entry : sorted) result.push_back(entry.second);
    return result;
}

void CanvasGroup::Bind(Fields& f) {
    f("alpha", alpha);
    f("interactable", interactable);
    f("blocksRaycasts", blocksRaycasts);
    f.Handler("SetAlpha", this, &CanvasGroup::SetAlpha);
}

std::optional<Vec2> ScreenToLocal(const Node& node, Vec2 screen) {
    const auto camera = CameraOf(node);
    return ui::RayToLocal(node, camera ? camera->ScreenPointToRay(screen) : Ray{Vec3(screen, 0), kForward});
}

std::optional<Vec2> ui::RayToLocal(const Node& node, const Ray& ray) {
    const Mat4& world = node.LocalToWorld();
    const Vec3 x = world[0], y = world[1], offset = ray.origin - Vec3(world[3]);
    // Cramer's rule for the point where the ray meets the plane. With unit axes, an offset of (3,
    // 4, 0) and a direction of (0, 0, 1), the volume is 1 and the result (3, 4). The volume is
    // zero when the ray runs parallel to the plane or an axis has collapsed.
    const float volume = glm::dot(glm::cross(x, y), ray.direction);
    if (volume == 0) return std::nullopt;
    return Vec2(glm::dot(glm::cross(offset, y), ray.direction), glm::dot(glm::cross(x, offset), ray.direction)) /
           volume;
}

Rect ScreenBounds(Node& node) {
    const auto camera = CameraOf(node);
    return ui::MappedBounds(node.GetRect().LocalRect(),
                            [&](Vec2 corner) { return Project(camera, node.TransformPoint(Vec3(corner, 0))); });
}

Rect VisibleBounds(Node& node) {
    Rect bounds = ui::Intersection(ScreenBounds(node), ui::Between({}, kScreenSize));
    for (Node* at = &node; at; at = at->Parent().Get()) {
        if (ui::EnabledIn<Mask>(*at, Role::Mask)) bounds = ui::Intersection(bounds, ScreenBounds(*at));
        // Checked after the mask, so that a mask on the canvas's own node still cuts while those
        // above it do not.
        if (ui::EnabledIn<Canvas>(*at, Role::Canvas)) break;
    }
    return bounds;
}

bool Graphic::IsVisible() const {
    constexpr float kFaintest = 0.01f;
    if (!IsActiveAndEnabled()) return false;
    float alpha = color.a * tint_.a;
    const Canvas* canvas = nullptr;
    for (const Node* at = &GetNode(); at; at = at->Parent().Get()) {
        if (const auto* group = ui::EnabledIn<CanvasGroup>(*at, Role::Group)) alpha *= group->alpha;
        // The nearest canvas gives the camera, but the walk continues, since groups above it fade
        // the graphic too.
        if (!canvas) canvas = ui::EnabledIn<Canvas>(*at, Role::Canvas);
    }
    if (!canvas || alpha < kFaintest) return false;
    const auto camera = canvas->ViewCamera();
    return (!camera || camera->IsActiveAndEnabled()) && ui::HasArea(VisibleBounds(GetNode()));
}

}  // namespace engine
