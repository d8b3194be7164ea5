#include "engine/ui/atlas.h"

#include <cstring>

#include "engine/core/reset.h"
#include "engine/render/texture.h"

namespace engine::ui {
namespace {

constexpr int kPageSide = 1024;
/// Anything larger gets a texture of its own.
constexpr int kLargestShared = 512;
/// For a window of the screen's own size; a larger one gets more.
constexpr float kPixelBudget = 8.f * kPageSide * kPageSide;
constexpr int kShelfStep = 8;
/// Drawings are rasterised at multiples of 1 / this, so that one whose size is animated is not made anew each frame.
constexpr float kScaleSteps = 8;
constexpr float kLargestDrawing = 4096;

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

Pages pages;
std::uint64_t generation = 1;
float resolution = 1;

void Clear() {
    pages = {};
    ++generation;
}

const OnReset reset{[] {
    Clear();
    resolution = 1;
}};

Texture* Keep(Picture picture) {
    pages.pixels += std::int64_t{picture.width} * picture.height;
    return pages.textures.emplace_back(MakeRef<Texture>(std::move(picture))).Get();
}

Shelf& ShelfFor(int width, int height) {
    height = (height + kShelfStep - 1) / kShelfStep * kShelfStep;
    for (Shelf& shelf : pages.shelves)
        if (shelf.height == height && shelf.used + width <= kPageSide) return shelf;
    if (!pages.open || pages.openHeight + height > kPageSide) {
        pages.open = Keep(Picture(kPageSide, kPageSide));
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
    if (pixelsPerUnit != resolution || pages.pixels > kPixelBudget * std::max(pixelsPerUnit, 1.f)) Clear();
    resolution = pixelsPerUnit;
}

std::uint64_t Atlas::Generation() { return generation; }
float Atlas::PixelsPerUnit() { return resolution; }

Vec2 Atlas::Snap(Vec2 units) {
    // Half pixels are common, and rounding errors must not send two of them different ways.
    constexpr float kJustOverHalf = 0.513f;
    return glm::floor(units * resolution + kJustOverHalf) / resolution;
}

Region Atlas::Add(const Picture& picture) {
    if (std::max(picture.width, picture.height) > kLargestShared) return {Keep(picture)};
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
    const int step = std::max(1, ToInt(std::ceil(scale * kScaleSteps - 0.05f)));
    auto& sizes = pages.drawings[sprite.Svg()];
    if (const auto known = sizes.find(step); known != sizes.end()) return known->second;
    const Vec2 size = sprite.Size();
    const float pixels = Clamp(step / kScaleSteps * resolution, 1 / std::min(size.x, size.y),
                               kLargestDrawing / std::max(size.x, size.y));
    return sizes[step] = Add(RasterizeSvg(sprite.Svg(), sprite.name, pixels));
}

}  // namespace engine::ui
