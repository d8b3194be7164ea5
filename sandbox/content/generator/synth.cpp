/*
 * Synthesises notes and packs them as a wav. Track::Play adds a note's overtones or muffled noise
 * to the samples, shaped by the Timbre of its instrument, and Track::Echo repeats what is there so
 * far, so it belongs after the notes. Both write through Track::At, which wraps positions round in
 * a looping track and grows any other. Track::Wav scales the sum at the end, so only the relative
 * volumes within a track matter.
 */
#include "sandbox/content/generator/synth.h"

#include <array>
#include <cmath>
#include <map>
#include <random>
#include <stdexcept>

#include "engine/core/math.h"

namespace content {
namespace {

/// The rate of the game's mixer: any other costs the client a slow conversion on every load.
constexpr int kRate = 44100;

struct Timbre {
    /// The strengths of the first overtones.
    std::array<float, 5> partials;
    // In seconds.
    float attack;
    /// How far it fades over a note, and how much faster each further overtone does.
    float decay, dulling;
    // The share by which the frequency swings: 0.004 moves 440 Hz by about 1.8 Hz either way.
    float vibrato;
};

const Timbre& TimbreOf(Instrument instrument) {
    using enum Instrument;
    static const std::map<Instrument, Timbre> kTimbres{
        {Bell, {{1, 0.25f, 0, 0.22f, 0}, 0.002f, 4, 2, 0}},
        {Pluck, {{1, 0.5f, 0.3f, 0.15f, 0.08f}, 0.003f, 3.5f, 2.5f, 0}},
        {Flute, {{1, 0.2f, 0.08f, 0, 0}, 0.03f, 0.6f, 0, 0.004f}},
        {Reed, {{0.8f, 0.45f, 0.35f, 0.18f, 0.1f}, 0.015f, 0.8f, 0.5f, 0.003f}},
        {Pad, {{1, 0.3f, 0.12f, 0, 0}, 0.25f, 0.3f, 0, 0.002f}},
        {Bass, {{1, 0.5f, 0.18f, 0, 0}, 0.006f, 1.5f, 1, 0}},
        {Drum, {{1, 0.1f, 0, 0, 0}, 0.001f, 5, 0, 0}},
        {Noise, {{}, 0.008f, 4, 0, 0}},
        {Voice, {{1, 0.45f, 0.3f, 0.05f, 0}, 0.012f, 0.8f, 1, 0}}};
    return kTimbres.at(instrument);
}

// Writes the low byte first, as wav files need. Negative samples work too: -2 in two bytes becomes
// FE FF.
void Put(engine::Bytes& bytes, std::uint32_t value, int size) {
    for (int i = 0; i < size; ++i) bytes.push_back(static_cast<char>(value >> 8 * i));
}

}  // namespace

Instrument InstrumentNamed(std::string_view name) {
    using enum Instrument;
    // Pad, Bass and Voice have no name here, so asking for them by name is an error.
    static const std::map<std::string_view, Instrument> kNames{{"bell", Bell}, {"pluck", Pluck}, {"flute", Flute},
                                                               {"reed", Reed}, {"drum", Drum},   {"noise", Noise}};
    const auto found = kNames.find(name);
    if (found == kNames.end()) throw std::runtime_error("There is no instrument " + std::string(name));
    return found->second;
}

Track::Track(float loopSeconds) : samples_(static_cast<std::size_t>(loopSeconds * kRate)), loops_(loopSeconds > 0) {}

// In a loop of 1000 samples, sample 1005 lands on 5, so tails run over into the start. Use the
// reference at once, since a later call may resize the samples.
float& Track::At(std::size_t sample) {
    if (!loops_ && sample >= samples_.size()) samples_.resize(sample + 1);
    return samples_[sample % samples_.size()];
}

void Track::Play(const Note& note) {
    constexpr float kTurn = 2 * engine::kPi, kRelease = 0.04f;
    const Timbre& timbre = TimbreOf(note.instrument);
    const auto first = static_cast<std::size_t>(note.start * kRate),
               count = static_cast<std::size_t>(note.length * kRate);
    // Seeding from the start position gives a note the same noise on every build.
    std::minstd_rand random(static_cast<unsigned>(first) + 1);
    float phase = 0, hiss = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const float time = float(i) / kRate, t = float(i) / count;
        // Pitch counts semitones from 440 Hz, so 12 is 880 Hz, and a glide is even in semitones.
        const float frequency = 440 * std::exp2(engine::Lerp(note.pitch, note.endPitch, t) / 12) *
                                (1 + timbre.vibrato * std::sin(kTurn * 5.2f * time));
        // Phase is summed up step by step, so a changing frequency causes no jumps. Wrapping at 1
        // is harmless because overtones are whole multiples.
        phase = std::fmod(phase + frequency / kRate, 1.f);
        float value = 0;
        if (note.instrument == Instrument::Noise) {
            // For noise, the pitch is where it starts to be muffled.
            constexpr auto kLargest = static_cast<float>(std::minstd_rand::max());
            // Moves part of the way towards each new random value, which muffles the higher
            // frequencies. At 440 Hz the part is about 0.03; higher pitches follow faster and
            // sound brighter.
            hiss = engine::Lerp(hiss, 2.f * random() / kLargest - 1, kTurn * frequency / kRate / 2);
            value = hiss * 2;
        }
        const float dulling = std::exp(-timbre.dulling * t);
        float strength = 1;
        // Stops at half the sample rate, above which overtones would fold back as wrong tones.
        // Each further overtone is weakened by `dulling` once more.
        for (std::size_t k = 0; k < timbre.partials.size() && frequency * (k + 1) < kRate / 2; ++k, strength *= dulling)
            if (timbre.partials[k] > 0) value += timbre.partials[k] * strength * std::sin(kTurn * phase * (k + 1));
        // Rises over the attack and falls to zero over the last 0.04 s, so that notes start and
        // end without a click.
        const float envelope =
            std::min({1.f, time / timbre.attack, (note.length - time) / kRelease}) * std::exp(-timbre.decay * t);
        At(first + i) += value * envelope * note.volume;
    }
}

void Track::Echo(float delay, float strength) {
    // The copy keeps echoes from being echoed again while the samples change. A strength of 0.22
    // gives a second repeat of about 0.05.
    const std::vector<float> dry = samples_;
    const auto offset = static_cast<std::size_t>(delay * kRate);
    for (std::size_t i = 0; i < dry.size(); ++i) {
        At(i + offset) += dry[i] * strength;
        At(i + 2 * offset) += dry[i] * strength * strength;
    }
}

engine::Bytes Track::Wav(float peak) const {
    // Starting above zero avoids a division by zero for a silent track.
    float loudest = 1e-6f;
    for (const float sample : samples_) loudest = std::max(loudest, std::abs(sample));
    const auto size = static_cast<std::uint32_t>(samples_.size() * 2);
    engine::Bytes bytes = "RIFF";
    // Counts the bytes after this field: 4 for "WAVE", 24 for the format chunk, 8 for the data
    // header, and the samples.
    Put(bytes, 36 + size, 4);
    bytes += "WAVEfmt ";
    // The chunk's size, then: plain samples, one channel, the rate, bytes a second, bytes a sample and its bits.
    for (const auto& [value, width] : {std::pair{16, 4}, {1, 2}, {1, 2}, {kRate, 4}, {kRate * 2, 4}, {2, 2}, {16, 2}})
        Put(bytes, value, width);
    bytes += "data";
    Put(bytes, size, 4);
    // The loudest sample lands on `peak`: 0.5 gives 16383 of 32767.
    for (const float sample : samples_) Put(bytes, static_cast<int>(sample / loudest * peak * INT16_MAX), 2);
    return bytes;
}

}  // namespace content
