/*
 * Gives the desktop steps a picture to hand in and ways to judge the pictures that the game
 * writes. Transparency is judged by counting pixels whose alpha has one exact value.
 */
#include "tools/drive/desktop.h"

#include "engine/platform/files.h"

namespace drive {
namespace {

// Pixels are four bytes each with alpha last, so the walk starts at byte 3.
int CountAlpha(const engine::Picture& picture, int alpha) {
    int count = 0;
    for (std::size_t i = 3; i < picture.pixels.size(); i += 4) count += picture.pixels[i] == alpha;
    return count;
}

}  // namespace

// The cast throws std::bad_cast if another kind of device is in use.
Kp::RecordingDevice& Desktop() { return dynamic_cast<Kp::RecordingDevice&>(Kp::Device::Current()); }

Bytes SamplePhoto() {
    constexpr auto kSvg = R"(<svg xmlns="http://www.w3.org/2000/svg" width="640" height="360">
        <path fill="#7cc4f0" d="M0 0H640V360H0z"/><circle fill="#fff4b0" cx="520" cy="80" r="40"/>
        <path fill="#58a860" d="M0 250Q160 170 340 240T640 220V360H0z"/></svg>)";
    return engine::EncodePng(engine::RasterizeSvg(kSvg, "photo"));
}

std::optional<std::filesystem::path> NewPicture(const std::set<std::filesystem::path>& known) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(engine::Folders::Pictures()))
        if (file.is_regular_file() && !known.contains(file.path())) return file.path();
    return std::nullopt;
}

// Half-transparent pixels count for neither side, so soft edges alone are not enough.
bool IsCutOut(const engine::Picture& picture) { return CountAlpha(picture, 0) > 0 && CountAlpha(picture, 255) > 0; }
bool IsOpaque(const engine::Picture& picture) { return CountAlpha(picture, 255) == picture.width * picture.height; }

}  // namespace drive
