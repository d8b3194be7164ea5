#pragma once

#include "engine/audio/audio.h"
#include "kp/ownership.h"
#include "kp/port.h"
#include "kp/singleton.h"

namespace Kp {

/// Where the player's sound options come from. Unconnected, sound is on at full volume.
class SoundOptions : public Port<SoundOptions> {
public:
    struct Values {
        bool soundOn = true;
        float bgm = 1, voice = 1, se = 1;
    };
    virtual Values Read() = 0;
};

/// Plays music, voices and effects from asset packs, each on a channel of its own.
class SoundManager : public SingletonBehaviour<SoundManager> {
public:
    ENGINE_MEMBER_ENUM(Type, Bgm, Voice, Se, Max)

    /// Applies the options.
    void Load();
    void Mute(bool enable);
    bool IsMute() const { return mute_; }
    void SetVolume(Type type, float volume);
    float GetVolume(Type type) const { return At(type).volume; }
    /// Lasts until the channel next plays from a pack. It ends a fade.
    void SetAudioSourceVolume(Type type, float volume);
    /// For a fade: it may call `FadeTo` for as long as the claim holds.
    Ownership::Claim TakeOverVolume(Type type) { return At(type).fade.Take(); }
    /// Sets a share of the player's volume.
    void FadeTo(Type type, float share) { At(type).source->volume = GetVolume(type) * share; }
    Handle<engine::AudioSource> GetAudioSources(Type type) const { return At(type).source; }
    /// The path, or the clip's name, that the channel last started; empty after `Stop`.
    const std::string& NowSoundName(Type type) const { return At(type).playing; }
    static std::string GetPath(Type type);

    /// The music that already plays goes on, at the player's volume. Of several requests, the last one is heard.
    void PlayBgm(std::string_view name);
    void PlaySE(std::string_view name, bool oneShot = true);
    void PlayVoice(int chara, std::string_view name, bool oneShot = false);
    void Play(Type type, const std::string& path, float volume, bool oneShot);
    /// At the player's volume.
    void Play(Ref<engine::AudioClip> clip, Type type, bool oneShot);
    /// Gives nothing on failure, and at once for a voice or an effect while muted.
    void Load(Type type, const std::string& path, Callback<Ref<engine::AudioClip>> callback);
    void Stop(Type type);
    /// Replaces the sources with new ones of the same volume.
    void ReMakeAudio();

protected:
    void OnSetUp() override;
    void OnStart() override { Load(); }

private:
    struct Channel {
        Handle<engine::AudioSource> source;
        float volume = 1;
        std::string playing;
        Ownership fade;
    };
    Channel& At(Type type) { return channels_.at(static_cast<std::size_t>(type)); }
    const Channel& At(Type type) const { return channels_.at(static_cast<std::size_t>(type)); }
    void AddSource(Type type, Node& node);
    void Start(Type type, const std::string& path, const Ref<engine::AudioClip>& clip, float volume, bool oneShot);
    /// Leaves a fade its say.
    void ShowVolume(Type type, float volume);
    void StartClip(Type type, Ref<engine::AudioClip> clip, bool oneShot);

    bool mute_ = false;
    std::array<Channel, static_cast<std::size_t>(Type::Max)> channels_;
    engine::Scope musicRequest_;
};

}  // namespace Kp

/// Holds clips for a layout.
class SoundFxArray : public Component {
public:
    std::vector<Ref<engine::AudioClip>> sounds;
    void Bind(Fields& f) override { f.Optional("sounds", sounds); }
};
