#pragma once

#include <vector>

#include "engine/assets/picture.h"
#include "engine/render/bounds.h"
#include "engine/render/layer_mask.h"

namespace engine {

class Camera;
class RenderTexture;

/// One pass of drawing: a camera's, or the overlay's. It lives for that pass only.
struct View {
    /// Null in the overlay, whose world space is the screen: `kScreenSize` units, origin bottom-left.
    const Camera* camera = nullptr;
    Mat4 viewProjection{1};
    Vec3 position{0}, right = kRight, up = kUp, forward = kForward;
    LayerMask layers;
    /// The GL viewport, in pixels of the target.
    Rect pixels;

    /// False only when the box is certainly out of sight.
    bool Sees(const Bounds& world) const;
};

/// Something that a camera's pass can draw. `part` is the number that it was queued with.
class Drawable {
public:
    virtual void Draw(const View& view, int part) = 0;

protected:
    ~Drawable() = default;
};

/// What one camera draws: opaque things from near to far, then transparent ones by sorting order and from far to
/// near. Ties keep the order of adding. It borrows the drawables for the pass.
class DrawQueue {
public:
    explicit DrawQueue(const View& view) : view_(view) {}
    void AddOpaque(Drawable& drawable, Vec3 position, int part = 0);
    void AddTransparent(Drawable& drawable, Vec3 position, int sortingOrder = 0, int part = 0);
    /// A solid that is see-through for the moment. All of them lay down their depth before the first one shows, so that
    /// a figure made of several meshes fades as one, without showing its insides.
    void AddFading(Drawable& drawable, Vec3 position, int sortingOrder, int part);
    void Draw();

private:
    struct Item {
        bool transparent;
        int order;
        float distance;
        Drawable* drawable;
        int part;
        bool fading = false;
    };
    void DrawItem(const Item& item) const;
    void DrawFadingDepth() const;

    const View& view_;
    std::vector<Item> items_;
};

/// Declared at namespace scope by a system that draws inside cameras. It is called for each camera's pass, and
/// queues what lies on `view.layers`.
struct OnCameraPass {
    explicit OnCameraPass(void (*collect)(const View& view, DrawQueue& queue));
};

/// Declared at namespace scope by a system that draws on the screen after all cameras. Lower `order` draws first.
struct OnOverlayPass {
    explicit OnOverlayPass(void (*draw)(const View& view), int order = 0);
};

/// The frame's Draw phase: every enabled camera by depth, then the overlay. With no window open it draws nothing.
class Graphics {
public:
    /// The scene as it stands, with the overlay, anti-aliased. Opens an off-screen window when none is open, and so
    /// may throw `GraphicsError`.
    static Picture Screenshot(int width = 1136, int height = 639, int samples = 4);
    /// Pixels for each screen unit in the frame that is being laid out and drawn.
    static float PixelsPerUnit();
    /// Of the last drawn frame.
    static int DrawCalls();

    /// For cameras: one pass into `viewport`, given in fractions of the target.
    static void DrawCamera(const Camera& camera, RenderTexture& target, Rect viewport);
};

}  // namespace engine
