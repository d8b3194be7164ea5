/*
 * Reads PNG files through libpng's row interface and writes them through its simplified one. A
 * `PngReader` feeds the library from a view of the file that shrinks as `TakeBytes` hands bytes
 * out; `ReadSize` consumes the header, and `ReadPixels` goes on from there. Faults in reading jump
 * back into the `Attempt` around the calls.
 */
#include <png.h>

#include <cstring>

#include "engine/assets/picture_reader.h"
#include "engine/core/math.h"

namespace engine {
namespace {

constexpr int kOpaque = 0xFF;

void TakeBytes(png_structp png, png_bytep to, std::size_t count) {
    auto& rest = *static_cast<std::string_view*>(png_get_io_ptr(png));
    // Does not return: the error handler jumps away, so the copy below never reads past the end.
    if (count > rest.size()) png_error(png, "the file is cut short");
    std::memcpy(to, rest.data(), count);
    rest.remove_prefix(count);
}

class PngReader final : public PictureReader {
public:
    explicit PngReader(std::string_view bytes) : rest_(bytes) {
        const auto fail = [](png_structp png, png_const_charp) { png_longjmp(png, 1); };
        const auto ignore = [](png_structp, png_const_charp) {};
        png_ = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, fail, ignore);
        info_ = png_ ? png_create_info_struct(png_) : nullptr;
        if (!info_) throw std::bad_alloc();
    }
    // The library holds the address of `rest_`, and the destructor frees both structures, so a
    // reader must neither be copied nor moved.
    PngReader(const PngReader&) = delete;
    ~PngReader() override { png_destroy_read_struct(&png_, &info_, nullptr); }

    std::optional<glm::ivec2> ReadSize() override {
        // Each method makes its own `Attempt`, since a jump target is valid only while the
        // function that set it runs.
        const bool read = Attempt(png_jmpbuf(png_), [this] {
            png_set_read_fn(png_, &rest_, TakeBytes);
            // The rest could inflate to much, and colours are shown as they are stored.
            constexpr int kAllButPixelsPaletteAndTransparency = -1;
            png_set_keep_unknown_chunks(png_, PNG_HANDLE_CHUNK_NEVER, nullptr, kAllButPixelsPaletteAndTransparency);
            png_read_info(png_, info_);
        });
        if (!read) return std::nullopt;
        return glm::ivec2(png_get_image_width(png_, info_), png_get_image_height(png_, info_));
    }

    bool ReadPixels(Picture& picture) override {
        return Attempt(png_jmpbuf(png_), [&] {
            // Together these bring palettes, greys, 16-bit samples and missing alpha to 4 bytes a
            // pixel, the row size of a `Picture`. They must be set before `png_read_update_info`.
            png_set_expand(png_);
            png_set_strip_16(png_);
            png_set_gray_to_rgb(png_);
            png_set_add_alpha(png_, kOpaque, PNG_FILLER_AFTER);
            const int passes = png_set_interlace_handling(png_);
            png_read_update_info(png_, info_);
            // An interlaced file needs several passes over the same rows, each adding pixels to
            // what earlier ones left there.
            for (int pass = 0; pass < passes; ++pass)
                for (int y = 0; y < picture.height; ++y) {
                    if (pass == passes - 1 && y == picture.height - 1) DropSurplus(picture.width);
                    png_read_row(png_, picture.At(0, y), nullptr);
                }
        });
    }

private:
    /// After the last row the library inflates whatever is left, which could be much. A row may have 8 bytes a pixel.
    void DropSurplus(int width) {
        constexpr std::size_t kSurroundings = 8 << 10;
        // A width of 100 leaves at most 800 + 8192 bytes. Should the library ask for more,
        // `TakeBytes` reports a file cut short.
        rest_ = rest_.substr(0, std::size_t{8} * width + kSurroundings);
    }

    std::string_view rest_;
    png_structp png_ = nullptr;
    png_infop info_ = nullptr;
};

}  // namespace

std::unique_ptr<PictureReader> ReadPng(std::string_view bytes) { return std::make_unique<PngReader>(bytes); }

Bytes EncodePng(const Picture& picture) {
    if (picture.pixels.empty()) return {};
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = static_cast<png_uint_32>(picture.width),
                    .height = static_cast<png_uint_32>(picture.height),
                    .format = PNG_FORMAT_RGBA};
    // An upper bound, so one write is enough; the write then sets `size` to the length really
    // used.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    const auto file = std::make_unique_for_overwrite<char[]>(size);
    if (!png_image_write_to_memory(&image, file.get(), &size, false, picture.pixels.data(), 0, nullptr))
        throw std::bad_alloc();
    return Bytes(file.get(), size);
}

}  // namespace engine
