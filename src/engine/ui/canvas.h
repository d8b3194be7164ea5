#pragma once

#include "engine/core/enum.h"
#include "engine/scene/rect_transform.h"

namespace engine {

class Camera;
class CanvasBatch;

ENGINE_ENUM(CanvasMode, Overlay, Camera, World)

/// The root of a tree of graphics, which are drawn in sibling order.
///
/// An overlay canvas covers the screen, over all cameras, and its world space is screen space. A camera canvas covers
/// its camera's view, in that camera's turn. A world canvas stands where its node does. A canvas inside another takes
/// its mode from the outermost one, but has its own sort order and is free of the masks above it.
class Canvas final : public Component {
public:
    Canvas();
    ~Canvas() override;

    CanvasMode mode = CanvasMode::Overlay;
    /// A camera canvas without one acts as an overlay; a world canvas without one is touched through the main camera.
    Handle<Camera> camera;
    float planeDistance = 10;
    /// Higher is in front, among overlays or within one camera's turn.
    int sortOrder = 0;
    bool takesInput = true;

    /// The camera through which it is seen and touched; empty for an overlay.
    Handle<Camera> ViewCamera() const;

    void Bind(Fields& f) override;

    /// For the engine's UI passes.
    static std::vector<Canvas*> BackToFront();
    const Canvas& Outermost() const;
    void FitToView();
    CanvasBatch& Batch();

private:
    void OnCreate() override;

    std::unique_ptr<CanvasBatch> batch_;
};

/// Fades or disables everything on and below its node.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable = true;
    /// When false, touches go through to what lies behind.
    bool blocksRaycasts = true;

    /// For animation clips.
    void SetAlpha(float value) { alpha = value; }
    void Bind(Fields& f) override;
};

/// Cuts the graphics on and below its node, and their touches, to the screen bounds of its rectangle.
class Mask final : public Component {};

/// The point in the plane of the node, in its own space, that lies under a screen point.
std::optional<Vec2> ScreenToLocal(const Node& node, Vec2 screen);
/// The box around the node's rectangle, in screen units.
Rect ScreenBounds(Node& node);
/// The same, cut to the masks above it and to the screen. It has no area when nothing is left.
Rect VisibleBounds(Node& node);

}  // namespace engine
