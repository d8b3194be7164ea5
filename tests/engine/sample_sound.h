#pragma once

#include "engine/engine.h"

/// A WAV file: mono, 8 bits, at half the full loudness.
inline Bytes Wave(std::uint32_t samples, std::uint32_t rate = 8000) {
    const auto word = [](std::uint32_t value) { return Bytes(reinterpret_cast<const char*>(&value), 4); };
    return "RIFF" + word(36 + samples) + "WAVEfmt " + word(16) + word(0x10001) + word(rate) + word(rate) +
           word(0x80001) + "data" + word(samples) + Bytes(samples, '\xC0');
}
