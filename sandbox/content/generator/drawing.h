#pragma once

#include <filesystem>

#include "sandbox/content/generator/model.h"

/// Pieces of SVG, and the layering of pictures.
namespace content {

/// The symbols of data/symbols.svg.
class Symbols {
public:
    explicit Symbols(const std::filesystem::path& source);

    /// In its own `color`, with lighter and darker facets. Throws for an unknown name.
    std::string Colored(std::string_view name, Vec2 center, float size, Rgb color) const;
    /// In white, with its details in `ink`.
    std::string White(std::string_view name, Vec2 center, float size, Rgb ink = Rgb(0.8f)) const;

private:
    std::string Draw(std::string_view name, Vec2 center, float size, const std::array<Rgb, 3>& colors) const;

    std::map<std::string, std::string, std::less<>> shapes_;
};

std::string_view ElementSymbol(int element);

/// Bold text on a baseline, with an edge of another colour. `anchor` is "start", "middle" or "end".
std::string Lettering(std::string_view text, Vec2 at, float size, Rgb color, Rgb edge,
                      std::string_view anchor = "start");
/// The largest size up to `size` at which the text fits `width`.
float FittedSize(std::string_view text, float size, float width);
/// A rectangle that glows from its upper middle.
std::string Glow(Vec2 size, Rgb color, float cornerRadius = 0);

/// Lays `top` over `picture`, with its top left corner at (x, y).
void Overlay(engine::Picture& picture, const engine::Picture& top, int x = 0, int y = 0);
/// Lays SVG elements over the whole picture.
void Overlay(engine::Picture& picture, std::string_view svg);

}  // namespace content
