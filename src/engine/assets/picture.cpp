/*
 * Turns PNG, JPEG and SVG bytes into RGBA pictures. For the first two, an `OpenPicture` reads the
 * header and checks the size before memory for the pixels is taken; `Decode` then fills a picture
 * through the same reader, and `DecodePhoto` also turns the result. An SVG is parsed into a
 * `Drawing`, which sizes a blank picture and lets Cairo draw straight into its memory, in stripes
 * on several threads when the picture is large.
 */
#include "engine/assets/picture.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <cstring>
#include <future>
#include <memory>

#include "engine/assets/picture_reader.h"
#include "engine/core/error.h"
#include "engine/core/format.h"

namespace engine {
namespace {

template <class T, class Free>
std::unique_ptr<T, Free> Owned(T* pointer, Free free) {
    return {pointer, free};
}

bool FitsLimit(double width, double height) {
    // Not-a-number fails these comparisons too, so a size that passes can be cast to int, and its
    // pixel count, at most 8192 * 8192, fits one.
    return width >= 1 && height >= 1 && width <= Picture::kMaxSide && height <= Picture::kMaxSide;
}

/// A picture file whose header is sound.
struct OpenPicture {
    // Whatever lacks the JPEG mark goes to the PNG reader, whose `ReadSize` finds nothing in other
    // formats.
    OpenPicture(std::string_view bytes, std::string_view file)
        : reader(bytes.starts_with("\xFF\xD8") ? ReadJpeg(bytes) : ReadPng(bytes)) {
        const auto found = reader->ReadSize();
        if (!found || !FitsLimit(found->x, found->y))
            throw LoadError(Format("{0}: not a PNG or JPEG picture of a usable size", file));
        size = *found;
    }

    // Call it once: although const, it uses up the reader, which gives its pixels a single time.
    Picture Decode(std::string_view file) const {
        Picture picture(size.x, size.y);
        if (!reader->ReadPixels(picture)) throw LoadError(Format("{0}: the picture is damaged", file));
        return picture;
    }

    std::unique_ptr<PictureReader> reader;
    glm::ivec2 size{};
};

/// An orientation says on which sides the first row and the first column of the file belong.
Picture Upright(Picture stored, int orientation) {
    if (orientation < 2 || orientation > 8) return stored;
    const auto isOneOf = [orientation](auto... values) { return ((orientation == values) || ...); };
    const bool sideways = orientation > 4;
    const bool fromLastRow = isOneOf(3, 4, 6, 7), fromLastColumn = isOneOf(2, 3, 7, 8);
    const int width = stored.width, height = stored.height;
    Picture shown = sideways ? Picture(height, width) : Picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // Orientation 6 makes a stored 3x2 picture 2x3: the pixel at (0, 0) gets row 1 and
            // column 0 and, sideways, lands at (1, 0), the top right.
            const int row = fromLastRow ? height - 1 - y : y, column = fromLastColumn ? width - 1 - x : x;
            std::memcpy(sideways ? shown.At(row, column) : shown.At(column, row), stored.At(x, y), 4);
        }
    return shown;
}

/// Cairo leaves premultiplied ARGB words.
void ConvertFromCairo(std::span<std::uint8_t> pixels) {
    for (std::uint8_t *pixel = pixels.data(), *end = pixel + pixels.size(); pixel != end; pixel += 4) {
        std::uint32_t argb;
        std::memcpy(&argb, pixel, 4);
        const std::uint32_t alpha = argb >> 24;
        // Nothing is left to divide by, and a premultiplied pixel without alpha is already all
        // zero.
        if (alpha == 0) continue;
        const auto straight = [alpha](std::uint32_t value) {
            // Rounds to nearest: value 64 at alpha 128 gives (16320 + 64) / 128 = 128. The minimum
            // keeps a value above its alpha from wrapping in the cast.
            return static_cast<std::uint8_t>(alpha == 255 ? value : std::min((value * 255 + alpha / 2) / alpha, 255u));
        };
        pixel[0] = straight(argb >> 16 & 0xFF);
        pixel[1] = straight(argb >> 8 & 0xFF);
        pixel[2] = straight(argb & 0xFF);
        pixel[3] = static_cast<std::uint8_t>(alpha);
    }
}

/// A parsed document, for use by one thread.
class Drawing {
public:
    Drawing(std::string_view svg, std::string_view file)
        : file_(file),
          document_(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error_),
                    g_object_unref) {
        if (!document_) Fail("not an SVG picture");
        // Without a size that converts to pixels, the view box serves. If that is missing too, the
        // size stays zero and `MakeBlank` refuses it.
        if (rsvg_handle_get_intrinsic_size_in_pixels(document_.get(), &own_.width, &own_.height)) return;
        gboolean hasBox = false;
        RsvgRectangle box{};
        rsvg_handle_get_intrinsic_dimensions(document_.get(), nullptr, nullptr, nullptr, nullptr, &hasBox, &box);
        own_ = {0, 0, box.width, box.height};
    }

    Picture MakeBlank(float scale) {
        const double width = std::round(own_.width * scale), height = std::round(own_.height * scale);
        if (!FitsLimit(width, height)) Fail("the picture has no usable size");
        return Picture(static_cast<int>(width), static_cast<int>(height));
    }

    /// Fills in one of `bands` equal stripes of a blank picture.
    void DrawBand(Picture& picture, int band, int bands) {
        // Both edges come from the same formula, so stripes neither overlap nor leave gaps: 10
        // rows in 4 bands start at 0, 2, 5 and 7.
        const int top = picture.height * band / bands, rows = picture.height * (band + 1) / bands - top;
        const int stride = picture.width * 4;
        const auto surface = Owned(
            cairo_image_surface_create_for_data(picture.At(0, top), CAIRO_FORMAT_ARGB32, picture.width, rows, stride),
            cairo_surface_destroy);
        const auto pen = Owned(cairo_create(surface.get()), cairo_destroy);
        // The shift precedes the scaling so that it counts in pixels of the picture, not in units
        // of the document.
        cairo_translate(pen.get(), 0, -top);
        cairo_scale(pen.get(), picture.width / own_.width, picture.height / own_.height);
        if (!rsvg_handle_render_document(document_.get(), pen.get(), &own_, &error_)) Fail("it cannot be drawn");
        // Cairo must finish its pending drawing before the memory is read directly. Each stripe
        // converts just its own rows, and once, as a second pass would garble them.
        cairo_surface_flush(surface.get());
        ConvertFromCairo({picture.At(0, top), static_cast<std::size_t>(rows) * stride});
    }

private:
    [[noreturn]] void Fail(const char* otherwise) {
        // Takes the library's error over, so that it is freed once and after its message is used.
        // `otherwise` serves where the library reported none, as in `MakeBlank`.
        const auto error = Owned(std::exchange(error_, nullptr), g_error_free);
        throw LoadError(Format("{0}: {1}", file_, error ? error->message : otherwise));
    }

    std::string_view file_;
    // Must stay declared before `document_`, whose initializer already writes to it.
    GError* error_ = nullptr;
    std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> document_;
    RsvgRectangle own_{};
};

}  // namespace

std::int64_t CountPixels(std::string_view bytes, std::string_view file) {
    const auto size = OpenPicture(bytes, file).size;
    return std::int64_t{size.x} * size.y;
}

Picture DecodePicture(std::string_view bytes, std::string_view file) { return OpenPicture(bytes, file).Decode(file); }

Picture DecodePhoto(std::string_view bytes, std::string_view file) {
    const OpenPicture opened(bytes, file);
    // The arguments may be evaluated in either order; the orientation comes from the header, which
    // the constructor has read.
    return Upright(opened.Decode(file), opened.reader->Orientation());
}

Picture RasterizeSvg(std::string_view svg, std::string_view file, float scale) {
    Drawing drawing(svg, file);
    Picture picture = drawing.MakeBlank(scale);
    // A backdrop would take most of a frame on one thread. A filter reads across the stripes' edges.
    constexpr int kBands = 4, kLargestAlone = 256 * 256;
    // A 256x256 picture is still drawn alone. The least height gives each stripe a row at least.
    const bool shared =
        picture.width * picture.height > kLargestAlone && picture.height >= kBands && !Contains(svg, "filter");
    const int bands = shared ? kBands : 1;
    {
        // If drawing throws here, the futures' destructors wait for the other threads, which still
        // use `picture`, `svg` and `file`.
        std::vector<std::future<void>> others;
        // Each thread parses a `Drawing` of its own and holds a copy of `band`, which the loop
        // goes on changing.
        for (int band = 1; band < bands; ++band)
            others.push_back(
                std::async(std::launch::async, [&, band] { Drawing(svg, file).DrawBand(picture, band, bands); }));
        drawing.DrawBand(picture, 0, bands);
        // Passes on an error thrown in another thread.
        for (auto& other : others) other.get();
    }
    return picture;
}

}  // namespace engine
