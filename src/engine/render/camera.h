#pragma once

#include "engine/render/layer_mask.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace engine {

/// What a camera clears before it draws. There is no sky: `Skybox` clears like `SolidColor`.
ENGINE_ENUM(ClearFlags, Skybox = 1, SolidColor = 2, Depth = 3, Nothing = 4)

/// Looks along its node's +z; the node's scale has no effect. Screen points are in `kScreenSize` units.
class Camera : public Component {
public:
    /// The enabled camera marked `main`; failing that, the first drawn with perspective; or else the first drawn.
    static Handle<Camera> Main();
    /// The enabled cameras in drawing order.
    static std::vector<Handle<Camera>> All();

    bool main = false;
    /// Cameras draw from low to high.
    float depth = 0;
    ClearFlags clearFlags = ClearFlags::SolidColor;
    Color backgroundColor = Color::Black();
    LayerMask cullingMask;
    /// In fractions of the screen, or of the target.
    Rect viewport{0, 0, 1, 1};
    bool orthographic = false;
    /// Half the height that an orthographic camera sees.
    float orthographicSize = 5;
    /// Vertical, in degrees.
    float fieldOfView = 60;
    float nearClip = 0.3f, farClip = 1000;
    /// When set, the camera draws here every frame instead of on the screen.
    Ref<RenderTexture> target;

    /// The viewport in screen units.
    Rect ScreenRect() const;
    float Aspect() const;
    /// The height, in world units, of what it sees at that distance.
    float ViewHeightAt(float distance) const;
    Mat4 ViewProjection(float aspect) const;

    /// In all four, z is the distance in front of the camera, negative behind it.
    Vec3 WorldToScreenPoint(Vec3 world) const;
    Vec3 ScreenToWorldPoint(Vec3 screen) const;
    Vec3 WorldToViewportPoint(Vec3 world) const;
    Vec3 ViewportToWorldPoint(Vec3 point) const;
    /// Starts on the near plane; its direction has length 1.
    Ray ScreenPointToRay(Vec2 screen) const;

    /// Draws once, now, enabled or not, into its viewport of `texture`. Opens an off-screen window when none is open,
    /// and so may throw `GraphicsError`.
    void Render(RenderTexture& texture) const;
    /// The same, filling a new picture whatever the viewport. A transparent background stays transparent.
    Picture Capture(int width, int height, int samples = 4) const;

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void SetFieldOfView(float degrees) { fieldOfView = degrees; }
};

/// The scene's light, shining along its node's +z. A layer is lit by the enabled light that was made last among those
/// whose mask has it; with none, by a white light from over the viewer's shoulder.
class Light : public Component {
public:
    /// A point light shines from its position toward each object as a whole, with no fall-off.
    ENGINE_MEMBER_ENUM(Type, Directional, Point)

    static Handle<Light> ForLayer(int layer);

    Type type = Type::Directional;
    Color color;
    float intensity = 1;
    /// The least light that any lit surface gets.
    Color ambient{0.25f, 0.25f, 0.3f, 1};
    LayerMask cullingMask;

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
};

}  // namespace engine
