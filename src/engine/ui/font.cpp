/*
 * Loads the regular and bold faces through FreeType, measures characters and draws glyphs into the
 * atlas on demand. MeasureGlyph and AddGlyph both go through TheFont, which loads the faces at
 * first use. Measurements are relative to the font size and stay cached as long as the font, while
 * images depend on the resolution and are dropped when the atlas's page generation changes. A
 * glyph without ink, or one that could not be drawn, has an image without a texture, and AddGlyph
 * then adds nothing.
 */
#include "engine/ui/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/core/format.h"
#include "engine/core/reset.h"
#include "engine/ui/atlas.h"
#include "engine/ui/text.h"

namespace engine {
namespace ui {
namespace {

namespace fs = std::filesystem;

constexpr const char* kSystemFolder = "/usr/share/fonts";
/// The Japanese face is the first of each collection.
constexpr std::array kFiles{"NotoSansCJK-Regular.ttc", "NotoSansCJK-Bold.ttc"};
// Shift to the right per unit of height above the baseline: a corner 10 units up moves by 2.
constexpr float kItalicSlant = 0.2f;
/// FreeType counts in 64ths of a pixel.
constexpr float kSubpixels = 64;

// Returns the first match. An error ends the search and gives an empty path, which the Font
// constructor then reports as a missing font.
fs::path FindFile(const fs::path& folder, std::string_view name) {
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error), end;
         !error && entry != end; entry.increment(error))
        if (entry->path().filename() == name) return entry->path();
    return {};
}

struct GlyphImage {
    Region region;
    /// In units, from the pen.
    Rect area;
};

class Font {
public:
    explicit Font(const fs::path& folder) {
        FT_Library library = nullptr;
        if (FT_Init_FreeType(&library)) throw LoadError("FreeType could not be started");
        // Owned before the faces load, so a throw below frees the library along with a face
        // already opened.
        library_.reset(library);
        for (std::size_t i = 0; i < kFiles.size(); ++i)
            if (FT_New_Face(library, FindFile(folder, kFiles[i]).c_str(), 0, &faces_[i]))
                throw LoadError(
                    Format("The font {0} is missing or damaged below {1}. Install the package fonts-noto-cjk.",
                           kFiles[i], folder.string()));
    }

    GlyphMetrics Measure(char32_t character, bool bold) {
        const auto [place, added] = metrics_[bold].try_emplace(character);
        if (added) {
            const FT_Face face = faces_[bold];
            const unsigned index = FT_Get_Char_Index(face, character);
            FT_Fixed advance = 0;
            // Unscaled, the advance is in font units: 500 in a face of 1000 units per em gives 0.5
            // font sizes.
            FT_Get_Advance(face, index, FT_LOAD_NO_SCALE, &advance);
            place->second = {index, static_cast<float>(advance) / face->units_per_EM};
        }
        return place->second;
    }

    // The reference lasts until the images are cleared, which a later call may do, so it is not to
    // be kept.
    const GlyphImage& ImageOf(char32_t character, const GlyphStyle& style) {
        if (std::exchange(generation_, Atlas::PageGeneration()) != Atlas::PageGeneration()) images_.clear();
        const float scale = Atlas::PixelsPerUnit() * kSubpixels;
        // Sizes become whole 64ths of a pixel, so that nearly equal ones share an image: 20 units
        // at 1.5 pixels each give 1920.
        const Key key{Measure(character, style.bold).index, style.bold, RoundToInt(style.size * scale),
                      RoundToInt(std::min(style.stroke, style.size) * scale)};
        const auto known = images_.find(key);
        return known != images_.end() ? known->second : images_[key] = Rasterize(key);
    }

private:
    // Slant and colour are left out because AddGlyph applies them to the quad, so italic text
    // shares the upright images.
    struct Key {
        unsigned index;
        bool bold;
        int size, stroke;
        auto operator<=>(const Key&) const = default;
    };

    GlyphImage Rasterize(const Key& key) {
        const FT_Face face = faces_[key.bold];
        FT_Glyph glyph = nullptr;
        // At 72 dots per inch a point is a pixel, so `key.size` can be passed on as it is.
        if (FT_Set_Char_Size(face, 0, key.size, 72, 72) ||
            FT_Load_Glyph(face, key.index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) ||
            FT_Get_Glyph(face->glyph, &glyph))
            return {};
        if (FT_Stroker stroker = nullptr; key.stroke > 0 && !FT_Stroker_New(library_.get(), &stroker)) {
            FT_Stroker_Set(stroker, key.stroke, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
            // Replaces the glyph by its outer border, which when filled is the whole shape grown
            // by the stroke. If no stroker can be made, the plain shape is drawn.
            FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
            FT_Stroker_Done(stroker);
        }
        const bool drawn = !FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true);
        // Ownership starts only here because the calls above may replace the glyph and free the
        // old one.
        const std::unique_ptr<FT_GlyphRec, decltype(&FT_Done_Glyph)> owned(glyph, FT_Done_Glyph);
        return drawn ? Store(*reinterpret_cast<FT_BitmapGlyph>(glyph)) : GlyphImage{};
    }

    /// A clear pixel all round keeps the edges smooth when the text is scaled or turned.
    static GlyphImage Store(const FT_BitmapGlyphRec& glyph) {
        const int width = static_cast<int>(glyph.bitmap.width), height = static_cast<int>(glyph.bitmap.rows);
        if (width == 0 || height == 0) return {};
        Picture picture(width + 2, height + 2);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                std::uint8_t* pixel = picture.At(x + 1, y + 1);
                // White with the coverage as alpha, so that the quad's colour alone decides how
                // the text looks.
                std::fill_n(pixel, 3, 255);
                pixel[3] = glyph.bitmap.buffer[y * glyph.bitmap.pitch + x];
            }
        // The lower left corner from the pen, with the clear pixel included: left 1, top 14 and 16
        // rows give (0, -3).
        const Vec2 corner(glyph.left - 1, glyph.top - height - 1), size(picture.width, picture.height);
        return {Atlas::Add(picture),
                Between(corner / Atlas::PixelsPerUnit(), (corner + size) / Atlas::PixelsPerUnit())};
    }

    std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)> library_{nullptr, FT_Done_FreeType};
    /// Owned by the library.
    std::array<FT_Face, 2> faces_{};
    std::array<std::unordered_map<char32_t, GlyphMetrics>, 2> metrics_;
    std::map<Key, GlyphImage> images_;
    std::uint64_t generation_ = 0;
};

fs::path fontFolder = kSystemFolder;
std::unique_ptr<Font> font;

const OnReset reset{[] {
    // Skipped when the folder was not changed, which spares loading the same font again.
    if (fontFolder != kSystemFolder) SetFontFolder(kSystemFolder);
}};

Font& TheFont() {
    // If loading throws, `font` stays empty and the next call tries again.
    if (!font) font = std::make_unique<Font>(fontFolder);
    return *font;
}

}  // namespace

GlyphMetrics MeasureGlyph(char32_t character, bool bold) { return TheFont().Measure(character, bold); }

Quad* AddGlyph(std::vector<Quad>& quads, char32_t character, const GlyphStyle& style, Vec2 pen, Color color) {
    const GlyphImage& image = TheFont().ImageOf(character, style);
    if (!image.region.texture) return nullptr;
    pen = Atlas::Snap(pen);
    Quad& quad = quads.emplace_back(MakeQuad(image.area, image.region, color));
    // The slant reads the corner's height before the pen is added, while it is still measured from
    // the baseline.
    for (Vec2& corner : quad.corners) corner += pen + Vec2(style.italic ? corner.y * kItalicSlant : 0, 0);
    // Points into `quads`, so it is valid only until the vector grows again.
    return &quad;
}

}  // namespace ui

void RequireFont() { ui::TheFont(); }

// Drops the font with its caches; the new folder is not looked at until the next use, so a bad one
// fails there.
void SetFontFolder(const std::filesystem::path& folder) {
    ui::fontFolder = folder;
    ui::font.reset();
}

}  // namespace engine
