#include <jerror.h>
#include <jpeglib.h>

#include <cstdlib>

#include "engine/assets/picture_reader.h"
#include "engine/core/math.h"

namespace engine {
namespace {

/// A progressive file refines the whole picture with each scan, and a scan may be a few bytes. Encoders write about
/// ten.
constexpr int kMostScans = 50;
/// What a progressive picture takes beside its pixels: enough for one of the largest size, with the usual half colour.
constexpr long kMostWorkBytes = 256 << 20;

struct Errors {
    jpeg_error_mgr manager;
    std::jmp_buf target;
};

[[noreturn]] void Fail(j_common_ptr info) { std::longjmp(reinterpret_cast<Errors*>(info->err)->target, 1); }

/// Where data is lost the library would go on with grey. A file that lacks only its end mark has lost none.
void FailOnLoss(j_common_ptr info, int level) {
    constexpr int kWarning = -1;
    constexpr std::array<int, 3> kLosses{JWRN_HIT_MARKER, JWRN_HUFF_BAD_CODE, JWRN_MUST_RESYNC};
    if (level == kWarning && std::ranges::find(kLosses, info->err->msg_code) != kLosses.end()) Fail(info);
}

void LimitScans(j_common_ptr info) {
    if (reinterpret_cast<j_decompress_ptr>(info)->input_scan_number > kMostScans) Fail(info);
}

void SetUp(Errors& errors) {
    jpeg_std_error(&errors.manager);
    errors.manager.error_exit = Fail;
    errors.manager.emit_message = FailOnLoss;
}

/// What lies outside reads as 0.
unsigned NumberIn(std::string_view bytes, std::size_t at, std::size_t size, bool lowFirst = false) {
    unsigned value = 0;
    for (std::size_t i = 0; i < size; ++i) {
        const std::size_t next = at + (lowFirst ? size - 1 - i : i);
        value = value << 8 | (next < bytes.size() ? static_cast<unsigned char>(bytes[next]) : 0);
    }
    return value;
}

/// A camera's notes are a TIFF file without a picture. Its first table has the orientation.
int OrientationIn(std::string_view notes) {
    constexpr unsigned kOrientation = 0x112;
    constexpr std::size_t kEntrySize = 12, kValue = 8;
    const auto number = [notes, lowFirst = notes.starts_with("II")](std::size_t at, std::size_t size) {
        return NumberIn(notes, at, size, lowFirst);
    };
    const std::size_t table = number(4, 4), first = table + 2, end = first + number(table, 2) * kEntrySize;
    for (std::size_t entry = first; entry < end; entry += kEntrySize)
        if (number(entry, 2) == kOrientation) return static_cast<int>(number(entry + kValue, 2));
    return 1;
}

/// In place. Photo programs, which mark their files, store the inks inverted.
void ConvertFromCmyk(Picture& picture, bool inverted) {
    const unsigned flip = inverted ? 0 : 255;
    for (std::uint8_t *pixel = picture.pixels.data(), *end = pixel + picture.pixels.size(); pixel != end; pixel += 4) {
        const unsigned light = pixel[3] ^ flip;
        for (int c = 0; c < 3; ++c) pixel[c] = static_cast<std::uint8_t>(((pixel[c] ^ flip) * light + 127) / 255);
        pixel[3] = 255;
    }
}

class JpegReader final : public PictureReader {
public:
    explicit JpegReader(std::string_view bytes) : bytes_(bytes) {
        SetUp(errors_);
        info_.err = &errors_.manager;
    }
    JpegReader(const JpegReader&) = delete;
    ~JpegReader() override { jpeg_destroy_decompress(&info_); }

    std::optional<glm::ivec2> ReadSize() override {
        const bool read = Attempt(errors_.target, [this] {
            jpeg_create_decompress(&info_);
            info_.mem->max_memory_to_use = kMostWorkBytes;
            info_.progress = &progress_;
            jpeg_mem_src(&info_, reinterpret_cast<const unsigned char*>(bytes_.data()), bytes_.size());
            jpeg_read_header(&info_, true);
        });
        // Nobody uses arithmetic coding, in which a few bytes can stand for the largest picture.
        if (!read || info_.arith_code) return std::nullopt;
        return glm::ivec2(info_.image_width, info_.image_height);
    }

    bool ReadPixels(Picture& picture) override {
        const bool hasInks = info_.jpeg_color_space == JCS_CMYK || info_.jpeg_color_space == JCS_YCCK;
        const bool read = Attempt(errors_.target, [&] {
            info_.out_color_space = hasInks ? JCS_CMYK : JCS_EXT_RGBA;
            jpeg_start_decompress(&info_);
            while (info_.output_scanline < info_.output_height) {
                JSAMPROW row = picture.At(0, static_cast<int>(info_.output_scanline));
                jpeg_read_scanlines(&info_, &row, 1);
            }
        });
        if (read && hasInks) ConvertFromCmyk(picture, info_.saw_Adobe_marker);
        return read;
    }

    /// The library could keep the notes, but walks all that it keeps for each further segment, and a stranger's file
    /// can have any number.
    int Orientation() const override {
        constexpr unsigned kNotes = 0xFFE1, kScan = 0xFFDA, kNoMarker = 0xFF00, kFill = 0xFFFF;
        constexpr std::string_view kNotesMark("Exif\0\0", 6);
        std::size_t at = 2;
        while (at + 4 < bytes_.size()) {
            const unsigned marker = NumberIn(bytes_, at, 2);
            if (marker == kScan) break;
            if (marker <= kNoMarker || marker == kFill) {
                ++at;
                continue;
            }
            const std::size_t length = std::max(NumberIn(bytes_, at + 2, 2), 2u);
            const std::string_view segment = bytes_.substr(at + 4, length - 2);
            if (marker == kNotes && segment.starts_with(kNotesMark))
                return OrientationIn(segment.substr(kNotesMark.size()));
            at += 2 + length;
        }
        return 1;
    }

private:
    std::string_view bytes_;
    Errors errors_{};
    jpeg_progress_mgr progress_{.progress_monitor = LimitScans};
    jpeg_decompress_struct info_{};
};

}  // namespace

std::unique_ptr<PictureReader> ReadJpeg(std::string_view bytes) { return std::make_unique<JpegReader>(bytes); }

Bytes EncodeJpeg(const Picture& picture, int quality) {
    if (picture.pixels.empty()) return {};
    Errors errors{};
    SetUp(errors);
    jpeg_compress_struct info{};
    info.err = &errors.manager;
    unsigned char* file = nullptr;
    unsigned long size = 0;
    const bool written = Attempt(errors.target, [&] {
        jpeg_create_compress(&info);
        jpeg_mem_dest(&info, &file, &size);
        info.image_width = picture.width;
        info.image_height = picture.height;
        info.input_components = 4;
        info.in_color_space = JCS_EXT_RGBX;
        jpeg_set_defaults(&info);
        jpeg_set_quality(&info, quality, true);
        // Half colour blurs the edges of drawings, which is what the best qualities are asked for.
        constexpr int kHalfColorUpTo = 90;
        if (quality > kHalfColorUpTo) info.comp_info[0].h_samp_factor = info.comp_info[0].v_samp_factor = 1;
        jpeg_start_compress(&info, true);
        while (info.next_scanline < info.image_height) {
            auto* row = const_cast<JSAMPROW>(picture.At(0, static_cast<int>(info.next_scanline)));
            jpeg_write_scanlines(&info, &row, 1);
        }
        jpeg_finish_compress(&info);
    });
    jpeg_destroy_compress(&info);
    // Only memory can have run out, and until the end `file` may be a block that the library has freed.
    if (!written) throw std::bad_alloc();
    const std::unique_ptr<unsigned char, decltype(&std::free)> owned(file, std::free);
    return Bytes(reinterpret_cast<const char*>(file), size);
}

}  // namespace engine
