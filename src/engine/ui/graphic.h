#pragma once

#include "engine/core/routine.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/sprite.h"

namespace engine {

/// A textured four-cornered piece of a graphic, in its node's space: bottom-left, top-left, top-right, bottom-right.
struct Quad {
    std::array<Vec2, 4> corners, uv;
    /// Borrowed from the graphic or the atlas.
    Texture* texture = nullptr;
    Color color;
    /// Takes only the alpha of the graphic's colour.
    bool ownColor = false;
};

/// Base of everything that a canvas draws and a pointer can hit. Public fields may be changed at any time.
class Graphic : public Component {
public:
    Color color;
    /// Whether it takes touches, however transparent it is.
    bool raycastTarget = true;
    /// Added to the colour behind instead of covering it.
    bool additive = false;

    /// A second multiplier beside `color`, for passing states.
    Color Tint() const { return tint_; }
    /// Runs on unscaled time; at once for 0 seconds.
    void CrossFadeTint(Color target, float seconds);

    /// Whether a player sees it: active, enabled, on a canvas, not transparent, not masked away or off the screen.
    bool IsVisible() const;

    /// The size it would like in a layout group or fitter; the height is for its present width.
    virtual float PreferredWidth() const { return 0; }
    virtual float PreferredHeight() const { return 0; }

    void Bind(Fields& f) override;

    /// For the canvas. Brings the quads up to date; their version is new whenever they are.
    void RefreshQuads();
    const std::vector<Quad>& Quads() const { return quads_; }
    std::uint64_t QuadsVersion() const { return version_; }

protected:
    /// Whether anything but the rectangle and the colour has changed since the last call.
    virtual bool TakeChange() = 0;
    virtual void Build(Rect area, std::vector<Quad>& quads) = 0;

    /// For `TakeChange`: stores `now` in `seen` and tells whether they differed.
    template <class Seen, class Now>
    static bool Remember(Seen& seen, const Now& now) {
        if (seen == now) return false;
        seen = now;
        return true;
    }

private:
    Routine FadeTint(Color target, float seconds);

    Color tint_;
    RoutineHandle fade_;
    std::vector<Quad> quads_;
    std::tuple<Rect, std::uint64_t> builtFor_;
    std::uint64_t version_ = 0;
};

/// Which way a partly filled image grows. `Radial` starts at the top and runs clockwise.
ENGINE_ENUM(FillMethod, None, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Radial, RadialReverse)

/// A sprite, nine-sliced when it has a border. Without a sprite it is a plain rectangle of its colour.
class Image : public Graphic {
public:
    Ref<Sprite> sprite;
    /// Shown in place of `sprite` while set. A button uses it for its states.
    Ref<Sprite> overrideSprite;
    bool preserveAspect = false;
    FillMethod fill = FillMethod::None;
    /// 0 to 1; has no effect without a `fill`.
    float fillAmount = 1;

    /// Gives the rectangle the sprite's own size.
    void SetNativeSize();

    float PreferredWidth() const override;
    float PreferredHeight() const override;
    void Bind(Fields& f) override;

private:
    bool TakeChange() override;
    void Build(Rect area, std::vector<Quad>& quads) override;
    const Ref<Sprite>& Shown() const { return overrideSprite ? overrideSprite : sprite; }

    std::tuple<Ref<Sprite>, bool, FillMethod, float> seen_;
};

/// A texture as it stands. Without one it draws nothing.
class RawImage : public Graphic {
public:
    Ref<Texture> texture;
    /// The part shown, as fractions from the picture's bottom-left corner.
    Rect uvRect{0, 0, 1, 1};
    bool preserveAspect = false;

    void SetNativeSize();

    void Bind(Fields& f) override;

private:
    bool TakeChange() override;
    void Build(Rect area, std::vector<Quad>& quads) override;

    std::tuple<Ref<Texture>, Rect, bool> seen_;
};

}  // namespace engine
