#pragma once

#include <vector>

#include "engine/core/text.h"

namespace content {

enum class Instrument { Bell, Pluck, Flute, Reed, Pad, Bass, Drum, Noise, Voice };

/// Throws for an unknown name.
Instrument InstrumentNamed(std::string_view name);

struct Note {
    Instrument instrument;
    /// In seconds.
    float start, length;
    /// In semitones from A4; it glides to `endPitch`.
    float pitch;
    float volume = 1;
    float endPitch = pitch;
};

/// One channel of sound.
class Track {
public:
    /// A track of a given length is a loop: what rings past its end comes in at its start. Any other grows to fit.
    explicit Track(float loopSeconds = 0);

    void Play(const Note& note);
    void Echo(float delay, float strength);
    /// A 16-bit WAV file whose loudest sample is `peak`.
    engine::Bytes Wav(float peak) const;

private:
    float& At(std::size_t sample);

    std::vector<float> samples_;
    bool loops_;
};

}  // namespace content
