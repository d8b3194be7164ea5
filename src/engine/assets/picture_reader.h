#pragma once

#include <csetjmp>
#include <memory>

#include "engine/assets/picture.h"

/// Private to `DecodePicture`.
namespace engine {

/// Reads one picture file. Whatever its bytes say, that costs no more time and memory than its size, and that of the
/// picture, can justify.
class PictureReader {
public:
    virtual ~PictureReader() = default;
    /// From the header; the first call. Nothing when that is damaged.
    virtual std::optional<glm::ivec2> ReadSize() = 0;
    /// Into a picture of that size, once. False when the file is damaged or cut short.
    virtual bool ReadPixels(Picture& picture) = 0;
    /// How the camera was held, from the header: 1 to 8 as cameras note it, and 1 for upright.
    virtual int Orientation() const { return 1; }
};

std::unique_ptr<PictureReader> ReadJpeg(std::string_view bytes);
std::unique_ptr<PictureReader> ReadPng(std::string_view bytes);

/// Makes calls to a C library that reports a fault by jumping to `target`; tells whether there was none. A jump runs no
/// destructors, so `calls` may have no variable that needs one.
template <class Calls>
bool Attempt(std::jmp_buf& target, const Calls& calls) {
    if (setjmp(target) != 0) return false;
    calls();
    return true;
}

}  // namespace engine
