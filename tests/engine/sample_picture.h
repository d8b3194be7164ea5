/*
 * Makes small PNG and JPEG files in memory, together with the pixels a decoder should get from
 * them. MakePng() writes one entry of PngKinds() as a square in which IsMarked() picks between the
 * entry's two pixels, so a test can work out the expected colour at any point.
 * WithChecksumsOfPng() and WithOrientation() take a finished file and return an altered copy.
 */
#pragma once

#include <jpeglib.h>
#include <png.h>
#include <zlib.h>

#include "engine/engine.h"

/// One way to store a picture, and two pixels stored so.
struct PngKind {
    int colorType, bits;
    // One pixel each, as handed to libpng: a whole byte even at 1, 2 or 4 bits, and the high byte
    // first at 16.
    std::array<Bytes, 2> stored;
    /// As 8-bit RGBA.
    std::array<std::array<int, 4>, 2> shown;
    std::vector<png_color> palette = {};
    std::vector<png_byte> alphas = {};
    // The colour that counts as transparent, at the file's own depth. MakePng() takes zero in both
    // gray and red to mean that there is none.
    png_color_16 transparent = {};
};

inline const std::vector<PngKind>& PngKinds() {
    using Pixels = std::array<std::array<int, 4>, 2>;
    // Small depths stretch to the full range, so 1 of 3 becomes 85, while 16 bits keep the high
    // byte: 0x12F0 becomes 18. The 16-bit RGB pixels differ only in a low byte, so transparency
    // must be matched before that byte is dropped. A zero byte needs its length given, as the
    // literal alone would make an empty string.
    static const std::vector<PngKind> kinds{
        {PNG_COLOR_TYPE_GRAY, 1, {Bytes("\0", 1), "\1"}, Pixels{{{0, 0, 0, 255}, {255, 255, 255, 255}}}},
        {PNG_COLOR_TYPE_GRAY, 2, {"\1", "\2"}, Pixels{{{85, 85, 85, 255}, {170, 170, 170, 255}}}},
        {.colorType = PNG_COLOR_TYPE_GRAY,
         .bits = 8,
         .stored = {"\7", "\x8"},
         .shown = Pixels{{{7, 7, 7, 0}, {8, 8, 8, 255}}},
         .transparent = {.gray = 7}},
        {PNG_COLOR_TYPE_GRAY, 16, {"\x12\xF0", "\xFE\x01"}, Pixels{{{18, 18, 18, 255}, {254, 254, 254, 255}}}},
        {PNG_COLOR_TYPE_GRAY_ALPHA, 8, {"\7\x40", "\x8\x41"}, Pixels{{{7, 7, 7, 64}, {8, 8, 8, 65}}}},
        {PNG_COLOR_TYPE_PALETTE,
         4,
         {Bytes("\0", 1), "\1"},
         Pixels{{{1, 2, 3, 64}, {4, 5, 6, 255}}},
         {{1, 2, 3}, {4, 5, 6}},
         {64}},
        {PNG_COLOR_TYPE_RGB, 8, {"\1\2\3", "\xFD\xFE\xFF"}, Pixels{{{1, 2, 3, 255}, {253, 254, 255, 255}}}},
        {.colorType = PNG_COLOR_TYPE_RGB,
         .bits = 16,
         .stored = {"\1\1\2\1\3\1", "\1\1\2\1\3\2"},
         .shown = Pixels{{{1, 2, 3, 0}, {1, 2, 3, 255}}},
         .transparent = {.red = 0x101, .green = 0x201, .blue = 0x301}},
        {PNG_COLOR_TYPE_RGB_ALPHA, 16, {"\1\1\2\1\3\1\4\1", "\5\1\6\1\7\1\x8\1"}, Pixels{{{1, 2, 3, 4}, {5, 6, 7, 8}}}},
    };
    return kinds;
}

// Not a multiple of 8, so rows of 1, 2 and 4 bits end partway through a byte.
constexpr int kSampleSide = 11;
/// Where the sample pictures have the second pixel.
inline bool IsMarked(int x, int y) { return (x * 5 + y * 3) % 7 < 2; }

/// With a gamma that would change every colour.
inline Bytes MakePng(const PngKind& kind, bool interlaced) {
    Bytes file;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    const auto append = [](png_structp to, png_bytep data, std::size_t size) {
        static_cast<Bytes*>(png_get_io_ptr(to))->append(reinterpret_cast<char*>(data), size);
    };
    png_set_write_fn(png, &file, append, nullptr);
    png_set_IHDR(png, info, kSampleSide, kSampleSide, kind.bits, kind.colorType,
                 interlaced ? PNG_INTERLACE_ADAM7 : PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
                 PNG_FILTER_TYPE_DEFAULT);
    png_set_gAMA(png, info, 1);
    if (!kind.palette.empty()) png_set_PLTE(png, info, kind.palette.data(), static_cast<int>(kind.palette.size()));
    if (!kind.alphas.empty() || kind.transparent.gray || kind.transparent.red)
        png_set_tRNS(png, info, kind.alphas.data(), static_cast<int>(kind.alphas.size()), &kind.transparent);
    png_write_info(png, info);
    // Lets the rows below hold one byte a pixel at depths under 8 bits; libpng packs them.
    png_set_packing(png);
    // Adam7 takes seven passes, and libpng wants the full rows in each, picking the pixels it
    // needs.
    for (int pass = png_set_interlace_handling(png); pass > 0; --pass)
        for (int y = 0; y < kSampleSide; ++y) {
            Bytes row;
            for (int x = 0; x < kSampleSide; ++x) row += kind.stored[IsMarked(x, y)];
            png_write_row(png, reinterpret_cast<png_const_bytep>(row.data()));
        }
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return file;
}

/// Otherwise most damage would end at a checksum.
inline Bytes WithChecksumsOfPng(Bytes file) {
    constexpr std::size_t kSignature = 8, kAround = 12;
    for (std::size_t at = kSignature; at + kAround <= file.size();) {
        const auto* chunk = reinterpret_cast<const Bytef*>(file.data()) + at;
        const std::size_t length = png_get_uint_32(chunk);
        // A chunk is 4 bytes of length, 4 of type, the data and 4 of checksum, which covers type
        // and data. A damaged length may point past the end, so the walk stops there; the loop's
        // condition keeps this subtraction from wrapping.
        if (length > file.size() - at - kAround) break;
        png_save_uint_32(reinterpret_cast<png_bytep>(file.data()) + at + length + 8,
                         static_cast<png_uint_32>(crc32(0, chunk + 4, static_cast<uInt>(length + 4))));
        at += length + kAround;
    }
    return file;
}

/// Of one colour. Photo programs mark a file of inks, and invert these.
inline Bytes MakeJpeg(J_COLOR_SPACE space, const Bytes& pixel, bool progressive = false, bool marked = true) {
    jpeg_compress_struct info{};
    jpeg_error_mgr errors{};
    info.err = jpeg_std_error(&errors);
    jpeg_create_compress(&info);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&info, &file, &size);
    info.image_width = info.image_height = kSampleSide;
    info.input_components = static_cast<int>(pixel.size());
    info.in_color_space = space;
    jpeg_set_defaults(&info);
    // Must follow jpeg_set_defaults(), which sets this flag itself according to the colour space.
    if (!marked) info.write_Adobe_marker = false;
    if (progressive) jpeg_simple_progression(&info);
    jpeg_start_compress(&info, true);
    Bytes row;
    for (int x = 0; x < kSampleSide; ++x) row += pixel;
    auto* start = reinterpret_cast<JSAMPROW>(row.data());
    while (info.next_scanline < info.image_height) jpeg_write_scanlines(&info, &start, 1);
    jpeg_finish_compress(&info);
    jpeg_destroy_compress(&info);
    const Bytes made(reinterpret_cast<char*>(file), size);
    // jpeg_mem_dest() had the library allocate the buffer, but freeing it is the caller's task.
    std::free(file);
    return made;
}

/// As a camera leaves it that was held so, with the numbers' low or high bytes first.
inline Bytes WithOrientation(const Bytes& jpeg, int orientation, bool lowFirst = true) {
    const auto number = [lowFirst](unsigned value, int size) {
        Bytes bytes;
        for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> 8 * (lowFirst ? i : size - 1 - i));
        return bytes;
    };
    const Bytes maker = number(0x10F, 2) + Bytes(10, '\0');
    // A table entry has 12 bytes: tag, type 3 for a 16-bit number, a count of 1, and the value at
    // the start of a 4-byte field. The entry before it makes a reader step over one that it does
    // not want.
    const Bytes held = number(0x112, 2) + number(3, 2) + number(1, 4) + number(orientation, 2) + Bytes(2, '\0');
    const Bytes table = number(42, 2) + number(8, 4) + number(2, 2) + maker + held;
    const Bytes notes = Bytes("Exif\0\0", 6) + (lowFirst ? "II" : "MM") + table;
    // The segment goes right after the two bytes that open a JPEG. Its length includes the length
    // field itself: 40 bytes of notes give 42, so the high byte is zero.
    return jpeg.substr(0, 2) + "\xFF\xE1" + Bytes{'\0', static_cast<char>(notes.size() + 2)} + notes + jpeg.substr(2);
}
