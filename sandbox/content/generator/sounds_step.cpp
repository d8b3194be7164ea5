/*
 * Builds music and sound effects from two text tables, and voice lines from the catalog's members.
 * ForEachRow hands table rows to callbacks that fill a Track with notes and write it out as a wav.
 * A music row becomes an Arranger, which lays tune, chords, bass and drums over a loop whose
 * length follows from tempo and chord count. Effects and voices need no such plan and put their
 * notes straight on a Track.
 */
#include <cmath>
#include <random>
#include <sstream>

#include "sandbox/content/generator/steps.h"
#include "sandbox/content/generator/synth.h"

namespace content {
namespace {

using enum Instrument;
using Columns = std::vector<std::string>;

/// Hands over each line of a table, split at "|". An error gets the file and line.
void ForEachRow(const std::filesystem::path& file, const std::function<void(const Columns&)>& use) {
    int number = 0;
    for (const auto& line : engine::Split(ReadSource(file), "\n")) {
        // Skipped lines are counted too, so that the number in an error matches the file.
        ++number;
        if (line.empty() || line.starts_with('#')) continue;
        try {
            use(engine::Split(line, "|"));
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("{}:{}: {}", file.string(), number, error.what()));
        }
    }
}

Columns Words(std::string_view text) { return engine::Split(text, " ", false); }

class Arranger {
public:
    // The head's words are the number, the tempo, the key in semitones, the mode, the tune's
    // instrument and the drum style. Then come the chords, one a bar, and the tune, one character
    // an eighth. At tempo 120 an eighth lasts 30 / 120 = 0.25 s, so four chords over two verses
    // make a loop of 0.25 * 8 * 4 * 2 = 16 s.
    explicit Arranger(const Columns& row)
        : head_(Words(row.at(0))),
          chords_(Words(row.at(1))),
          tune_(engine::Replace(row.at(2), " ", "")),
          eighth_(30 / std::stof(head_.at(1))),
          track_(eighth_ * kBar * chords_.size() * kVerses) {}

    int Number() const { return std::stoi(head_.at(0)); }

    /// The second verse doubles the tune with bells.
    engine::Bytes Play() {
        for (int verse = 0; verse < kVerses; ++verse) {
            const int start = verse * kBar * static_cast<int>(chords_.size());
            Tune(start, InstrumentNamed(head_.at(4)), 0, 0.5f);
            if (verse > 0) Tune(start, Bell, 12, 0.14f);
            for (int bar = 0; bar < std::ssize(chords_); ++bar) Accompany(start + bar * kBar, std::stoi(chords_[bar]));
        }
        // The echo has to follow the notes, as it repeats only what the track already holds.
        track_.Echo(eighth_ * 1.5f, 0.22f);
        return track_.Wav(0.55f);
    }

private:
    static constexpr int kBar = 8, kVerses = 2;

    // Turns a scale step, counted from 1, into semitones from 440 Hz. In key 0 major, step 10 is
    // one octave plus the third degree: -9 + 12 + 4 = 7. Steps have to be 1 or more, or the
    // remainder turns negative.
    float Pitch(int step) const {
        constexpr std::array kMajor{0, 2, 4, 5, 7, 9, 11}, kMinor{0, 2, 3, 5, 7, 8, 10};
        constexpr int kMiddleC = -9;
        return kMiddleC + std::stoi(head_.at(2)) + (step - 1) / 7 * 12 +
               (head_.at(3) == "minor" ? kMinor : kMajor).at((step - 1) % 7);
    }

    void Tune(int start, Instrument instrument, float shift, float volume) {
        for (std::size_t i = 0; i < tune_.size(); ++i) {
            // A dot is a rest, and a dash belongs to the note before it. In "5--.3" the 5 lasts
            // three eighths.
            if (tune_[i] == '-' || tune_[i] == '.') continue;
            const std::size_t end = std::min(tune_.find_first_not_of('-', i + 1), tune_.size());
            // Digits are steps up to 9, and letters go on from there: "a" is 10, "b" is 11.
            const int step = tune_[i] >= 'a' ? tune_[i] - 'a' + 10 : tune_[i] - '0';
            // Bells and plucks sound half a second past their written end. At the end of the tune
            // this runs on into the loop's start.
            const float ring = instrument == Bell || instrument == Pluck ? 0.5f : 0;
            track_.Play({instrument, (start + i) * eighth_, (end - i) * eighth_ + ring, Pitch(step) + shift, volume});
        }
    }

    void Accompany(int start, int chord) {
        constexpr std::array kArpeggio{0, 4, 7, 9, 7, 4, 2, 4};
        const std::string& drums = head_.at(5);
        // The remainder folds the triad into one octave, so the pad stays in place as chords
        // change: chord 5 gives steps 5, 7 and 2.
        for (const int tone : {0, 2, 4})
            track_.Play({Pad, start * eighth_, kBar * eighth_, Pitch((chord + tone - 1) % 7 + 1) - 12, 0.09f});
        for (int i = 0; i < kBar; ++i) {
            const float time = (start + i) * eighth_;
            track_.Play({Pluck, time, eighth_ * 2.5f, Pitch(chord + kArpeggio[i]) - 12, 0.15f});
            // Full drums bring a bass note on every eighth; otherwise it comes twice a bar and
            // holds for four.
            const int stride = drums == "full" ? 1 : 4;
            if (i % stride == 0) track_.Play({Bass, time, eighth_ * stride, Pitch(chord) - 24, 0.3f});
            if (drums == "none") continue;
            track_.Play({Noise, time, 0.05f, 48, i % 2 ? 0.05f : 0.03f});
            if (i % 4 == 0) track_.Play({Drum, time, 0.16f, -22, 0.4f, -40});
            if (i % 4 == 2 && drums == "full") track_.Play({Noise, time, 0.16f, 30, 0.25f});
        }
    }

    // The order of these members matters: eighth_ is computed from head_, and track_ from chords_
    // and eighth_.
    Columns head_, chords_;
    std::string tune_;
    float eighth_;
    Track track_;
};

engine::Bytes SoundEffect(const Columns& row) {
    Track track;
    for (std::size_t layer = 1; layer < row.size(); ++layer) {
        const Columns words = Words(row[layer]);
        for (std::size_t i = 3; i < words.size(); ++i) {
            const Columns glide = engine::Split(words[i], ">");
            track.Play({InstrumentNamed(words[0]), std::stof(words[1]) * (i - 3), std::stof(words[2]),
                        std::stof(glide.front()), 1, std::stof(glide.back())});
        }
    }
    track.Echo(0.07f, 0.18f);
    return track.Wav(0.5f);
}

/// A run of soft blips that stands for a spoken line.
engine::Bytes VoiceLine(const Member& member, int syllables, unsigned seed) {
    constexpr std::array kSteps{0, 2, 4, -3, 0, 7};
    std::minstd_rand random(seed * 31 + member.id);
    Track track;
    for (int i = 0; i < syllables; ++i) {
        // Converts the voice's frequency to semitones from 440 Hz, so 220 gives -12, and adds a
        // random step.
        const float pitch = 12 * std::log2(member.voicePitch / 440) + kSteps[random() % kSteps.size()];
        const bool last = i + 1 == syllables;
        // The last syllable is longer and falls by two semitones, while the others rise slightly.
        track.Play({Voice, i * 0.1f, last ? 0.17f : 0.08f, pitch, 1, pitch + (last ? -2 : 0.7f)});
    }
    return track.Wav(0.3f);
}

// The seed goes up with every file written, so adding or moving a line can change the sound of
// those after it.
void WriteVoices(const Catalog& catalog, const Output& output) {
    unsigned seed = 0;
    const auto write = [&](int id, const std::string& name, int syllables) {
        output.Asset(fmt::format("Sound/Voice/System/{}/{}", id, name), ".wav",
                     VoiceLine(StandInFor(catalog, id), syllables, ++seed));
    };
    for (const int id : GuestIds(catalog)) write(id, "title_2", 6);
    for (const Member& member : catalog.members) {
        write(member.id, "title_2", 6);
        for (const int length : {1, 2, 3}) write(member.id, fmt::format("talk_{}", length), length * 6);
        for (const int thanks : {4, 5}) write(member.id, fmt::format("member_7_{}", thanks), 5 + thanks);
        for (const char* line : {"cos_1_0", "cos_1_1", "cos_2_0", "cos_2_1", "cos_2_2", "cos_3"})
            write(member.id, line, 7);
        for (const int occasion : {4, 6, 7, 8, 9, 12})
            for (const int take : {0, 1, 2})
                write(member.id, fmt::format("battle_{}_{}", occasion, take), occasion == 4 ? 5 : 2 + take % 2);
    }
}

}  // namespace

void MakeSounds(const Catalog& catalog, const Output& output) {
    ForEachRow(catalog.source / "data/music.txt", [&](const Columns& row) {
        Arranger arranger(row);
        output.Asset(fmt::format("Sound/Bgm/BGM{:03}", arranger.Number()), ".wav", arranger.Play());
    });
    ForEachRow(catalog.source / "data/sounds.txt", [&](const Columns& row) {
        const auto sound = SoundEffect(row);
        // The first column may list several numbers, which all get the same sound.
        for (const auto& number : Words(row.at(0)))
            output.Asset(fmt::format("Sound/Se/SE{:03}", std::stoi(number)), ".wav", sound);
    });
    WriteVoices(catalog, output);
}

}  // namespace content
