#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/component.h"

struct Mix_Chunk;

namespace engine {

/// A decoded ".wav" or ".ogg" sound.
class AudioClip : public Asset {
public:
    static Ref<AudioClip> Load(AssetSource& source, std::string_view name);
    class Conversion;
    /// The conversion, if there is one, owns the chunk and its samples, and may still be filling them in.
    AudioClip(Mix_Chunk* chunk, std::unique_ptr<Conversion> conversion);
    AudioClip(const AudioClip&) = delete;
    ~AudioClip() override;

    float Length() const;
    /// The root mean square of the samples around a moment, 0 to 1.
    float LoudnessAt(float seconds) const;

private:
    friend class AudioSource;
    Mix_Chunk* chunk_;
    std::unique_ptr<Conversion> conversion_;
};

/// Plays one clip at a time, and any number of one-shots over it. Whether a clip still plays is reckoned on unscaled
/// frame time, so it is the same with and without a sound device. Switching the source off stops it.
class AudioSource : public Component {
public:
    Ref<AudioClip> clip;
    /// Read when `Play` is called.
    bool loop = false;
    bool mute = false;
    float volume = 1;
    bool playOnEnable = false;

    /// Starts `clip` from its beginning.
    void Play();
    /// Ignores a sound that it has already begun in this frame.
    void PlayOneShot(Ref<AudioClip> sound, float volumeScale = 1);
    /// Ends the clip and the one-shots. What still sounds fades out within milliseconds, for a cut would tick.
    void Stop();
    void Pause();
    void UnPause();
    /// Whether the clip or a one-shot is sounding.
    bool IsPlaying() const;
    /// Seconds into the clip.
    float Position() const;

    void Bind(Fields& f) override;

protected:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override { Stop(); }
    void OnDestroy() override { Stop(); }

private:
    struct Voice {
        Ref<AudioClip> sound;
        bool oneShot;
        bool looping;
        float volumeScale;
        float position = 0;
        std::int64_t frame = 0;
        int channel = -1;
        /// The number of the output that it has begun to sound in.
        int output = 0;
    };
    void Begin(Voice voice);
    static void SoundWhenReady(Voice& voice);
    void ApplyVolume(const Voice& voice) const;
    const Voice* MainVoice() const;

    std::vector<Voice> voices_;
    bool paused_ = false;
};

/// Asks for real sound output; call before the first clip loads. Without the call, or without a device, the game
/// runs the same in silence. An output that goes, or that is not there yet, is looked for until it is back.
void UseAudioDevice();

}  // namespace engine
