/*
 * Builds SVG fragments as text and blends finished pictures. Symbols reads its shapes once in the
 * constructor and afterwards only recolours and places copies of them, while Lettering and Glow
 * produce fragments that a caller joins into a larger drawing. The two Overlay functions work on
 * pixels: the one for SVG rasterizes it at the picture's size and hands the result to the other.
 */
#include "sandbox/content/generator/drawing.h"

#include <pugixml.hpp>
#include <sstream>

#include "sandbox/content/generator/output.h"

namespace content {

Symbols::Symbols(const std::filesystem::path& source) {
    const auto file = source / "data/symbols.svg";
    pugi::xml_document sheet;
    if (const auto result = sheet.load_string(ReadSource(file).c_str()); !result)
        throw std::runtime_error(fmt::format("{}: {}", file.string(), result.description()));
    for (const auto& shape : sheet.child("svg").child("defs").children("g")) {
        std::ostringstream text;
        shape.print(text, "", pugi::format_raw);
        // The stored text includes the group element itself. If two groups share an id, the later
        // one replaces the earlier.
        shapes_[shape.attribute("id").value()] = text.str();
    }
}

std::string Symbols::Draw(std::string_view name, Vec2 center, float size, const std::array<Rgb, 3>& colors) const {
    const auto found = shapes_.find(name);
    if (found == shapes_.end()) throw std::runtime_error(fmt::format("There is no symbol \"{}\"", name));
    std::string shape = found->second;
    for (int i = 0; i < 3; ++i) {
        // Classes a, b and c stand for fills and A, B and C for strokes in the three colours. The
        // match is on the whole attribute, so a shape with two classes in one attribute would keep
        // its placeholder.
        shape = engine::Replace(shape, fmt::format("class=\"{}\"", char('a' + i)),
                                fmt::format("fill=\"{}\"", Css(colors[i])));
        shape = engine::Replace(shape, fmt::format("class=\"{}\"", char('A' + i)),
                                fmt::format("stroke=\"{}\"", Css(colors[i])));
    }
    // Symbols are drawn in a box of 100 units. Size 92 at (48, 48) scales by 0.92 around the box's
    // middle, so its corner lands at 48 - 46 = 2.
    return fmt::format(R"svg(<g transform="translate({} {}) scale({}) translate(-50 -50)">{}</g>)svg", center.x,
                       center.y, size / 100, shape);
}

std::string Symbols::Colored(std::string_view name, Vec2 center, float size, Rgb color) const {
    return Draw(name, center, size, {color, Lighten(color, 0.55f), Darken(color, 0.35f)});
}

std::string Symbols::White(std::string_view name, Vec2 center, float size, Rgb ink) const {
    return Draw(name, center, size, {kWhite, kWhite, ink});
}

std::string_view ElementSymbol(int element) {
    return std::array{"spark", "fire", "water", "bolt", "wind", "light", "darkness"}.at(element);
}

std::string Lettering(std::string_view text, Vec2 at, float size, Rgb color, Rgb edge, std::string_view anchor) {
    // The ampersand is escaped first; the other way round, the one in "&lt;" would be escaped
    // again. The stroke is painted beneath the fill, so of a width of size / 6 only the outer half
    // shows.
    return fmt::format(
        R"(<text x="{}" y="{}" font-family="Noto Sans CJK JP" font-weight="bold" font-size="{}" text-anchor="{}" fill="{}" )"
        R"(stroke="{}" stroke-width="{}" stroke-linejoin="round" paint-order="stroke">{}</text>)",
        at.x, at.y, size, anchor, Css(color), Css(edge), size / 6,
        engine::Replace(engine::Replace(text, "&", "&amp;"), "<", "&lt;"));
}

float FittedSize(std::string_view text, float size, float width) {
    // Each character counts as a full em: 10 characters in a width of 200 get at most size 20. The
    // lower bound of 1 avoids a division by zero for empty text.
    return std::min(size, width / std::max(1, engine::CharacterCount(text)));
}

std::string Glow(Vec2 size, Rgb color, float cornerRadius) {
    return fmt::format(
        R"svg(<radialGradient id="glow" cy=".35" r=".8"><stop stop-color="{}"/><stop offset=".55" stop-color="{}"/><stop offset="1" stop-color="{}"/></radialGradient>
<rect width="{}" height="{}" rx="{}" fill="url(#glow)"/>)svg",
        Css(Lighten(color, 0.4f)), Css(color), Css(Darken(color, 0.55f)), size.x, size.y, cornerRadius);
}

void Overlay(engine::Picture& picture, const engine::Picture& top, int x, int y) {
    for (int row = std::max(0, y); row < std::min(picture.height, y + top.height); ++row)
        for (int column = std::max(0, x); column < std::min(picture.width, x + top.width); ++column) {
            const auto* over = top.At(column - x, row - y);
            // Skipping clear pixels also keeps the divisor below, cover + rest, above zero.
            if (over[3] == 0) continue;
            auto* under = picture.At(column, row);
            // Colours are not premultiplied, so each is weighted by its alpha and divided by the
            // sum. Over a clear pixel rest is 0 and the top colour comes through unchanged.
            const float cover = over[3] / 255.f, rest = under[3] / 255.f * (1 - cover);
            for (int c = 0; c < 3; ++c)
                under[c] = static_cast<std::uint8_t>((over[c] * cover + under[c] * rest) / (cover + rest) + 0.5f);
            under[3] = static_cast<std::uint8_t>((cover + rest) * 255 + 0.5f);
        }
}

void Overlay(engine::Picture& picture, std::string_view svg) {
    Overlay(picture, *Rasterize(picture.width, picture.height, svg));
}

}  // namespace content
