#include "engine/ui/atlas.h"

#include <cstring>
#include <list>

#include "engine/core/reset.h"
#include "engine/render/texture.h"

namespace engine::ui {
namespace {

constexpr int kPageSide = 1024;
/// Anything larger gets a texture of its own.
constexpr int kLargestShared = 512;
/// Of the pages, and again of the large drawings. For a window of the screen's own size; a larger one gets more.
constexpr float kPixelBudget = 4.f * kPageSide * kPageSide;
constexpr int kShelfStep = 8;
/// Drawings are rasterised at multiples of 1 / this, so that one whose size is animated is not made anew each frame.
constexpr float kScaleSteps = 8;
constexpr float kLargestDrawing = 4096;
/// In square units. What is stretched beyond a whole backdrop is a glow or the like, which need not be sharp.
constexpr float kLargestSharpArea = 800'000;

struct Shelf {
    Texture* page;
    int y, height, used;
};

struct Pages {
    std::vector<Ref<Texture>> textures;
    std::vector<Shelf> shelves;
    Texture* open = nullptr;
    int openHeight = 0;
    std::int64_t pixels = 0;
    std::optional<Region> white;
    std::unordered_map<std::string, std::map<int, Region>> drawings;
};

struct LargeDrawing {
    std::string svg;
    int step;
    Ref<Texture> texture;
};

Pages pages;
/// The one that was asked for longest ago comes first.
std::list<LargeDrawing> largeDrawings;
std::uint64_t generation = 1, pageGeneration = 1;
float resolution = 1;

void ClearPages() {
    pages = {};
    ++generation;
    ++pageGeneration;
}

void Clear() {
    ClearPages();
    largeDrawings.clear();
}

/// Keeps the latest ones, so that a scene that brings a new backdrop pays for that alone.
void TrimLargeDrawings(float budget) {
    const auto area = [](const LargeDrawing& drawing) { return drawing.texture->Size().x * drawing.texture->Size().y; };
    float pixels = 0;
    for (const auto& drawing : largeDrawings) pixels += area(drawing);
    if (pixels <= budget) return;
    for (; pixels > budget && !largeDrawings.empty(); largeDrawings.pop_front()) pixels -= area(largeDrawings.front());
    ++generation;
}

const OnReset reset{[] {
    Clear();
    resolution = 1;
}};

Texture* Keep(Ref<Texture> texture) {
    pages.pixels += std::int64_t{texture->Width()} * texture->Height();
    return pages.textures.emplace_back(std::move(texture)).Get();
}

Ref<Texture> TextureOf(Picture picture) {
    const auto texture = Texture::WriteOnly(picture.width, picture.height);
    texture->Write(0, 0, std::move(picture));
    return texture;
}

bool IsAnyLost() {
    return std::ranges::any_of(pages.textures, [](const auto& texture) { return texture->IsLost(); }) ||
           std::ranges::any_of(largeDrawings, [](const auto& drawing) { return drawing.texture->IsLost(); });
}

Shelf& ShelfFor(int width, int height) {
    height = (height + kShelfStep - 1) / kShelfStep * kShelfStep;
    for (Shelf& shelf : pages.shelves)
        if (shelf.height == height && shelf.used + width <= kPageSide) return shelf;
    if (!pages.open || pages.openHeight + height > kPageSide) {
        // It begins clear, for an anti-aliased edge may show a little of what lies beside a picture.
        pages.open = Keep(TextureOf(Picture(kPageSide, kPageSide)));
        pages.openHeight = 0;
    }
    pages.shelves.push_back({pages.open, pages.openHeight, height, 0});
    pages.openHeight += height;
    return pages.shelves.back();
}

/// Repeats the outermost pixels, so that filtering never reaches a neighbour.
Picture WithRim(const Picture& picture) {
    Picture rimmed(picture.width + 2, picture.height + 2);
    for (int y = 0; y < rimmed.height; ++y) {
        const int row = Clamp(y - 1, 0, picture.height - 1);
        std::memcpy(rimmed.At(0, y), picture.At(0, row), 4);
        std::memcpy(rimmed.At(1, y), picture.At(0, row), static_cast<std::size_t>(picture.width) * 4);
        std::memcpy(rimmed.At(rimmed.width - 1, y), picture.At(picture.width - 1, row), 4);
    }
    return rimmed;
}

}  // namespace

void Atlas::BeginPass(float pixelsPerUnit) {
    const float budget = kPixelBudget * std::max(pixelsPerUnit * pixelsPerUnit, 1.f);
    if (pixelsPerUnit != resolution || IsAnyLost()) Clear();
    if (pages.pixels > budget) ClearPages();
    TrimLargeDrawings(budget);
    resolution = pixelsPerUnit;
}

std::uint64_t Atlas::Generation() { return generation; }
std::uint64_t Atlas::PageGeneration() { return pageGeneration; }
float Atlas::PixelsPerUnit() { return resolution; }

Vec2 Atlas::Snap(Vec2 units) {
    // Half pixels are common, and rounding errors must not send two of them different ways.
    constexpr float kJustOverHalf = 0.513f;
    return glm::floor(units * resolution + kJustOverHalf) / resolution;
}

Region Atlas::Add(const Picture& picture) {
    if (std::max(picture.width, picture.height) > kLargestShared) return {Keep(TextureOf(picture))};
    const Picture rimmed = WithRim(picture);
    Shelf& shelf = ShelfFor(rimmed.width, rimmed.height);
    shelf.page->Write(shelf.used, shelf.y, rimmed);
    const Vec2 corner(shelf.used + 1, kPageSide - shelf.y - 1 - picture.height);
    shelf.used += rimmed.width;
    const float side = kPageSide;
    return {shelf.page, Between(corner / side, (corner + Vec2(picture.width, picture.height)) / side)};
}

Region Atlas::White() {
    if (!pages.white) {
        Picture pixel(1, 1);
        pixel.pixels.assign(4, 255);
        pages.white = Add(pixel);
    }
    return *pages.white;
}

Region Atlas::Of(const Sprite& sprite, float scale) {
    if (sprite.GetTexture()) return {sprite.GetTexture().Get()};
    const Vec2 size = sprite.Size();
    scale = std::min(scale, std::max(1.f, std::sqrt(kLargestSharpArea / (size.x * size.y))));
    const int step = std::max(1, ToInt(std::ceil(scale * kScaleSteps - 0.05f)));
    auto& sizes = pages.drawings[sprite.Svg()];
    if (const auto known = sizes.find(step); known != sizes.end()) return known->second;
    const auto large = std::ranges::find_if(
        largeDrawings, [&](const auto& drawing) { return drawing.step == step && drawing.svg == sprite.Svg(); });
    if (large != largeDrawings.end()) {
        largeDrawings.splice(largeDrawings.end(), largeDrawings, large);
        return {large->texture.Get()};
    }

    const float pixels = Clamp(step / kScaleSteps * resolution, 1 / std::min(size.x, size.y),
                               kLargestDrawing / std::max(size.x, size.y));
    Picture picture = RasterizeSvg(sprite.Svg(), sprite.name, pixels);
    if (std::max(picture.width, picture.height) <= kLargestShared) return sizes[step] = Add(picture);
    return {largeDrawings.emplace_back(sprite.Svg(), step, TextureOf(std::move(picture))).texture.Get()};
}

}  // namespace engine::ui
