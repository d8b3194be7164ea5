#pragma once

#include <cstdint>

#include "engine/core/text.h"

namespace engine {

/// Pixels in memory: 8-bit RGBA, not premultiplied, top row first.
struct Picture {
    static constexpr int kMaxSide = 8192;

    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    Picture() = default;
    /// Transparent.
    Picture(int w, int h) : width(w), height(h), pixels(static_cast<std::size_t>(w) * h * 4) {}
    std::uint8_t* At(int x, int y) { return &pixels.at((static_cast<std::size_t>(y) * width + x) * 4); }
    const std::uint8_t* At(int x, int y) const { return const_cast<Picture*>(this)->At(x, y); }
};

/// What decoding it would cost, from its header alone. Throws like `DecodePicture`.
std::int64_t CountPixels(std::string_view bytes, std::string_view file);
/// PNG or JPEG, from anyone. Throws `LoadError`, naming `file`, when it is damaged, cut short or too large. What the
/// file says of colour profiles and gamma is ignored.
Picture DecodePicture(std::string_view bytes, std::string_view file);
/// Likewise, but upright when the camera that took it was not, and noted that.
Picture DecodePhoto(std::string_view bytes, std::string_view file);
/// Draws an SVG document at `scale` times its own size. It can refer to no outside file. Throws `LoadError`.
Picture RasterizeSvg(std::string_view svg, std::string_view file, float scale = 1);
Bytes EncodePng(const Picture& picture);
Bytes EncodeJpeg(const Picture& picture, int quality = 75);

}  // namespace engine
