#include "engine/assets/picture.h"

#include <librsvg/rsvg.h>
#include <stb_image.h>
#include <stb_image_write.h>

#include <cmath>
#include <cstring>
#include <memory>

#include "engine/core/error.h"
#include "engine/core/format.h"

namespace engine {
namespace {

template <class T, class Free>
std::unique_ptr<T, Free> Owned(T* pointer, Free free) {
    return {pointer, free};
}

bool FitsLimit(double width, double height) {
    return width >= 1 && height >= 1 && width <= Picture::kMaxSide && height <= Picture::kMaxSide;
}

const stbi_uc* DataOf(std::string_view bytes) { return reinterpret_cast<const stbi_uc*>(bytes.data()); }
int SizeOf(std::string_view bytes) { return static_cast<int>(std::min<std::size_t>(bytes.size(), INT32_MAX)); }

void AppendBytes(void* bytes, void* data, int size) {
    static_cast<Bytes*>(bytes)->append(static_cast<char*>(data), size);
}

/// Cairo keeps premultiplied ARGB words.
Picture FromSurface(cairo_surface_t* surface) {
    cairo_surface_flush(surface);
    Picture picture(cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface));
    for (int y = 0; y < picture.height; ++y) {
        const unsigned char* row = cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
        std::uint8_t* out = picture.At(0, y);
        for (int x = 0; x < picture.width; ++x, out += 4) {
            std::uint32_t argb;
            std::memcpy(&argb, row + x * 4, 4);
            const std::uint32_t alpha = argb >> 24;
            for (int channel = 0; channel < 3 && alpha; ++channel) {
                const std::uint32_t value = argb >> (16 - 8 * channel) & 0xFF;
                out[channel] =
                    static_cast<std::uint8_t>(alpha == 255 ? value : std::min((value * 255 + alpha / 2) / alpha, 255u));
            }
            out[3] = static_cast<std::uint8_t>(alpha);
        }
    }
    return picture;
}

}  // namespace

std::int64_t CountPixels(std::string_view bytes, std::string_view file) {
    // The decoder knows more formats, but these two are the only ones that the game should expose to outside data.
    const bool known = bytes.starts_with("\x89PNG") || bytes.starts_with("\xFF\xD8");
    int width = 0, height = 0, channels = 0;
    if (!known || !stbi_info_from_memory(DataOf(bytes), SizeOf(bytes), &width, &height, &channels) ||
        !FitsLimit(width, height))
        throw LoadError(Format("{0}: not a PNG or JPEG picture of a usable size", file));
    return std::int64_t{width} * height;
}

Picture DecodePicture(std::string_view bytes, std::string_view file) {
    CountPixels(bytes, file);
    int width = 0, height = 0, channels = 0;
    const auto pixels =
        Owned(stbi_load_from_memory(DataOf(bytes), SizeOf(bytes), &width, &height, &channels, 4), stbi_image_free);
    if (!pixels) throw LoadError(Format("{0}: the picture is damaged", file));
    Picture picture(width, height);
    std::memcpy(picture.pixels.data(), pixels.get(), picture.pixels.size());
    return picture;
}

Picture RasterizeSvg(std::string_view svg, std::string_view file, float scale) {
    GError* error = nullptr;
    const auto fail = [&](const char* otherwise) {
        const auto owned = Owned(error, g_error_free);
        return LoadError(Format("{0}: {1}", file, error ? error->message : otherwise));
    };
    const auto document = Owned(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error), g_object_unref);
    if (!document) throw fail("not an SVG picture");

    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(document.get(), &width, &height)) {
        gboolean hasBox = false;
        RsvgRectangle box{};
        rsvg_handle_get_intrinsic_dimensions(document.get(), nullptr, nullptr, nullptr, nullptr, &hasBox, &box);
        width = box.width;
        height = box.height;
    }
    const RsvgRectangle viewport{0, 0, std::round(width * scale), std::round(height * scale)};
    if (!FitsLimit(viewport.width, viewport.height)) throw fail("the picture has no usable size");

    const auto surface = Owned(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(viewport.width),
                                                          static_cast<int>(viewport.height)),
                               cairo_surface_destroy);
    const auto pen = Owned(cairo_create(surface.get()), cairo_destroy);
    cairo_scale(pen.get(), viewport.width / width, viewport.height / height);
    const RsvgRectangle own{0, 0, width, height};
    if (!rsvg_handle_render_document(document.get(), pen.get(), &own, &error)) throw fail("it cannot be drawn");
    return FromSurface(surface.get());
}

Bytes EncodePng(const Picture& picture) {
    Bytes bytes;
    if (!picture.pixels.empty())
        stbi_write_png_to_func(AppendBytes, &bytes, picture.width, picture.height, 4, picture.pixels.data(), 0);
    return bytes;
}

Bytes EncodeJpeg(const Picture& picture, int quality) {
    Bytes bytes;
    stbi_write_jpg_to_func(AppendBytes, &bytes, picture.width, picture.height, 4, picture.pixels.data(), quality);
    return bytes;
}

}  // namespace engine
