/*
 * Turns images and raw textures into textured quads and rebuilds them only when needed.
 * RefreshQuads drives this: it compares the area, the atlas generation and what TakeChange
 * watches, then has Build fill the emptied list and gives it a new version. Image takes its
 * regions from the atlas and may slice, clip or fan them out, while RawImage shows its own texture
 * directly. Colour and tint play no part in the building here, so changing or fading them leaves
 * the quads as they are.
 */
#include "engine/ui/graphic.h"

#include "engine/core/time.h"
#include "engine/render/texture.h"
#include "engine/scene/fields.h"
#include "engine/ui/atlas.h"

namespace engine {
namespace {

using ui::Between;
using ui::Region;

// Shared by all graphics, so no two builds get the same version, even if a new graphic takes the
// address of an old one.
std::uint64_t lastQuadsVersion = 0;

/// A point given as fractions of a rectangle.
Vec2 PointIn(Rect rect, Vec2 fraction) { return rect.Min() + rect.Size() * fraction; }

Rect WithAspect(Rect area, Vec2 shape) {
    // The smaller ratio makes the shape fit both ways: 50 by 50 in an area of 200 by 100 is scaled
    // by 2 to 100 by 100, centred. Neither side of `shape` may be zero.
    const Vec2 size = shape * std::min(area.width / shape.x, area.height / shape.y);
    return Between(area.Center() - size / 2.f, area.Center() + size / 2.f);
}

/// Keeps a hairline from vanishing in a small window.
Rect AtLeastOnePixel(Rect area) {
    return Between(area.Min(), glm::max(area.Max(), area.Min() + 1 / ui::Atlas::PixelsPerUnit()));
}

/// An area too small for the rim shrinks it evenly, so that round corners stay round.
void AddSliced(std::vector<Quad>& quads, Rect area, const Sprite& sprite) {
    const Edges& border = sprite.Border();
    // The lower limit avoids a division by zero on an axis without a border.
    const Vec2 room = area.Size() / glm::max(border.Total(), 0.001f);
    // Borders of 40 in total across an area 20 wide give 0.5, and both axes use it. It never
    // exceeds 1, so the rim is not enlarged.
    const float scale = std::min({1.f, room.x, room.y});
    const Region region = ui::Atlas::Of(sprite, scale);
    const Vec2 low(border.left, border.bottom), high(border.right, border.top);
    const std::array<Vec2, 4> stops{area.Min(), area.Min() + low * scale, area.Max() - high * scale, area.Max()};
    // Taken from the sprite's full size without `scale`, since they are fractions of the region.
    const std::array<Vec2, 4> uv{region.uv.Min(), PointIn(region.uv, low / sprite.Size()),
                                 PointIn(region.uv, 1.f - high / sprite.Size()), region.uv.Max()};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            const Rect cell = Between({stops[x].x, stops[y].y}, {stops[x + 1].x, stops[y + 1].y});
            const Rect part = Between({uv[x].x, uv[y].y}, {uv[x + 1].x, uv[y + 1].y});
            // Skips the cells of a missing border, and the middle when the rim takes up the whole
            // area.
            if (ui::HasArea(cell)) quads.push_back(ui::MakeQuad(cell, {region.texture, part}));
        }
}

/// One triangle for each eighth of the turn, since the rectangle's edge is straight within an eighth.
void AddRadial(std::vector<Quad>& quads, Rect area, const Region& region, float amount, bool clockwise) {
    constexpr float kEighth = 1.f / 8;
    const auto onEdge = [clockwise](float turn) {
        const Vec2 way(std::sin(turn * 2 * kPi) * (clockwise ? 1.f : -1.f), std::cos(turn * 2 * kPi));
        // Dividing by the larger part pushes the direction out to the edge: no turn gives the
        // middle of the top, and an eighth clockwise gives the upper right corner.
        return 0.5f + 0.5f * way / std::max(std::abs(way.x), std::abs(way.y));
    };
    // An amount of 0.3 gives three pieces, the last from 0.25 to 0.3; 0 gives none.
    for (float turn = 0; turn < amount; turn += kEighth) {
        // The centre stands first and last, which folds the four corners of a quad into a
        // triangle.
        const std::array<Vec2, 4> fractions{Vec2(0.5f), onEdge(turn), onEdge(std::min(turn + kEighth, amount)),
                                            Vec2(0.5f)};
        Quad& quad = quads.emplace_back(ui::MakeQuad(area, region));
        for (int i = 0; i < 4; ++i) {
            quad.corners[i] = PointIn(area, fractions[i]);
            quad.uv[i] = PointIn(region.uv, fractions[i]);
        }
    }
}

Rect FilledPart(Rect area, FillMethod fill, float amount) {
    switch (fill) {
        case FillMethod::LeftToRight:
            return Between(area.Min(), PointIn(area, {amount, 1}));
        case FillMethod::RightToLeft:
            return Between(PointIn(area, {1 - amount, 0}), area.Max());
        case FillMethod::BottomToTop:
            return Between(area.Min(), PointIn(area, {1, amount}));
        case FillMethod::TopToBottom:
            return Between(PointIn(area, {0, 1 - amount}), area.Max());
        default:
            return area;
    }
}

}  // namespace

// Works in place, moving the quads that remain forward. Corners 0 and 2 are taken as the lowest
// and highest, so turned or folded quads must not come here.
void ui::ClipQuads(std::vector<Quad>& quads, std::size_t first, Rect clip) {
    std::size_t kept = first;
    for (std::size_t i = first; i < quads.size(); ++i) {
        Quad quad = quads[i];
        const Rect whole = Between(quad.corners[0], quad.corners[2]), part = Intersection(whole, clip);
        if (!HasArea(part)) continue;
        if (!clip.Contains(whole.Min()) || !clip.Contains(whole.Max())) {
            const Rect uv = Between(quad.uv[0], quad.uv[2]);
            quad.corners = CornersOf(part);
            // Moves the texture along with the cut: a quad from 0 to 10 cut at 4 starts at 0.4 of
            // its texture range.
            for (int k = 0; k < 4; ++k) quad.uv[k] = PointIn(uv, (quad.corners[k] - whole.Min()) / whole.Size());
        }
        quads[kept++] = quad;
    }
    quads.resize(kept);
}

void Graphic::Bind(Fields& f) {
    f("color", color);
    f("raycastTarget", raycastTarget);
    f("additive", additive);
}

void Graphic::CrossFadeTint(Color target, float seconds) {
    // A fade still running would go on writing `tint_` over the new one.
    fade_.Stop();
    if (seconds > 0)
        fade_ = RoutineRunner::StartNow(this, FadeTint(target, seconds));
    else
        tint_ = target;
}

Routine Graphic::FadeTint(Color target, float seconds) {
    // Starts from the tint of the moment, so a fade that replaces another does not jump.
    const Color from = tint_;
    for (float time = 0; time < seconds; time += Time::UnscaledDelta()) {
        tint_ = Lerp(from, target, time / seconds);
        co_await NextFrame();
    }
    // The loop ends before the fraction reaches 1, so the exact target is set here.
    tint_ = target;
}

void Graphic::RefreshQuads() {
    const Rect area = GetRect().LocalRect();
    const bool moved = Remember(builtFor_, std::tuple(area, ui::Atlas::Generation()));
    // TakeChange is called even when `moved` is true. Otherwise its change would stay unnoticed
    // until the next call and cause a second build.
    if (!TakeChange() && !moved) return;
    quads_.clear();
    version_ = ++lastQuadsVersion;
    Build(area, quads_);
}

ENGINE_COMPONENT(Image);

void Image::Bind(Fields& f) {
    Graphic::Bind(f);
    f.Optional("sprite", sprite);
    f("preserveAspect", preserveAspect);
    f("fill", fill);
    f("fillAmount", fillAmount);
}

void Image::SetNativeSize() {
    if (sprite) GetRect().SetSize(sprite->Size());
}

float Image::PreferredWidth() const { return sprite ? sprite->Size().x : 0; }
float Image::PreferredHeight() const { return sprite ? sprite->Size().y : 0; }

// Must list whatever Build reads besides the area; a setting left out would not show until
// something else changed.
bool Image::TakeChange() { return Remember(seen_, std::tie(Shown(), preserveAspect, fill, fillAmount)); }

void Image::Build(Rect area, std::vector<Quad>& quads) {
    if (!ui::HasArea(area)) return;
    const Sprite* shown = Shown().Get();
    area = AtLeastOnePixel(shown && preserveAspect ? WithAspect(area, shown->Size()) : area);
    const bool radial = fill == FillMethod::Radial || fill == FillMethod::RadialReverse;
    const float amount = Clamp01(fillAmount);
    if (shown && shown->Border() != Edges{} && !radial) {
        AddSliced(quads, area, *shown);
    } else {
        // Tells the atlas how large the sprite is drawn: 50 by 50 over 200 by 100 gives 4 and 2,
        // and the smaller is used.
        const Vec2 scale = shown ? area.Size() / shown->Size() : Vec2(1);
        const Region region = shown ? ui::Atlas::Of(*shown, std::min(scale.x, scale.y)) : ui::Atlas::White();
        // Returns before the clipping below, which needs upright quads; the amount is already
        // applied.
        if (radial) return AddRadial(quads, area, region, amount, fill == FillMethod::Radial);
        quads.push_back(ui::MakeQuad(area, region));
    }
    // Cuts the finished quads, so a partial fill hides part of the picture and does not squeeze
    // it.
    if (fill != FillMethod::None) ui::ClipQuads(quads, 0, FilledPart(area, fill, amount));
}

ENGINE_COMPONENT(RawImage);

void RawImage::Bind(Fields& f) {
    Graphic::Bind(f);
    f.Optional("texture", texture);
    f("uvRect", uvRect);
    f("preserveAspect", preserveAspect);
}

void RawImage::SetNativeSize() {
    // The absolute value allows a negative `uvRect` size, which mirrors the picture. Half the
    // width of a texture 256 wide gives 128.
    if (texture) GetRect().SetSize(texture->Size() * glm::abs(uvRect.Size()));
}

bool RawImage::TakeChange() { return Remember(seen_, std::tie(texture, uvRect, preserveAspect)); }

void RawImage::Build(Rect area, std::vector<Quad>& quads) {
    // A `uvRect` without width or height would make WithAspect divide by zero.
    if (!texture || !ui::HasArea(area) || uvRect.width == 0 || uvRect.height == 0) return;
    if (preserveAspect) area = WithAspect(area, texture->Size() * glm::abs(uvRect.Size()));
    quads.push_back(ui::MakeQuad(area, {texture.Get(), uvRect}));
}

}  // namespace engine
