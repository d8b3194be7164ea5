#pragma once

#include "engine/engine.h"

/// A WAV file: mono, of 1 or 2 bytes a sample, at half the full loudness.
inline Bytes Wave(std::uint32_t samples, std::uint32_t rate = 8000, std::uint32_t width = 1) {
    const auto word = [](std::uint32_t value) { return Bytes(reinterpret_cast<const char*>(&value), 4); };
    const std::uint32_t size = samples * width;
    return "RIFF" + word(36 + size) + "WAVEfmt " + word(16) + word(0x10001) + word(rate) + word(rate * width) +
           word(0x80001 * width) + "data" + word(size) + Bytes(size, '\xC0');
}
