/*
 * Plays music, voices and effects through one audio source per channel. A request by path goes
 * through the private `Load`, whose callback ends in `Start` and `StartClip`; a clip already in
 * hand goes to `StartClip` directly. Each channel keeps the player's volume apart from that of its
 * source, so that a fade can move the source while its claim holds. `OnSetUp` has to make the
 * sources first, since the other methods use them without a check.
 */
#include "kp/sound_manager.h"

#include "kp/asset_pack_manager.h"

using engine::AudioClip;
using engine::AudioSource;

ENGINE_COMPONENT(SoundFxArray);

namespace Kp {

ENGINE_COMPONENT(SoundManager);

namespace {
// Leaves out `Max`, which is only the size of the channel array; `GetPath` therefore answers it
// with an empty path.
constexpr std::array kChannels{SoundManager::Type::Bgm, SoundManager::Type::Voice, SoundManager::Type::Se};
}

void SoundManager::OnSetUp() {
    for (const auto type : kChannels) AddSource(type, *Node::Create(engine::EnumName(type), GetNode()));
    // A manager made on first use is asked to play before its first frame.
    Load();
}

void SoundManager::AddSource(Type type, Node& node) {
    auto& source = At(type).source;
    source = node.Add<AudioSource>();
    source->loop = type == Type::Bgm;
    // A source made later by `ReMakeAudio` has to take over the current state, since `Mute`
    // reached only the sources of its time.
    source->mute = mute_;
}

void SoundManager::Load() {
    auto* options = SoundOptions::Find();
    const auto values = options ? options->Read() : SoundOptions::Values();
    for (const auto& channel : channels_) channel.source->SetActive(true);
    Mute(!values.soundOn);
    SetVolume(Type::Bgm, values.bgm);
    SetVolume(Type::Se, values.se);
    SetVolume(Type::Voice, values.voice);
}

void SoundManager::Mute(bool enable) {
    mute_ = enable;
    for (const auto& channel : channels_) channel.source->mute = enable;
}

// The stored volume changes even during a fade, which then works from it: with 0.8 stored, a share
// of 0.5 puts the source at 0.4.
void SoundManager::SetVolume(Type type, float volume) {
    At(type).volume = volume;
    ShowVolume(type, volume);
}

void SoundManager::SetAudioSourceVolume(Type type, float volume) {
    // The claim ends first, or the fade's next step would overwrite the volume set here.
    At(type).fade.End();
    At(type).source->volume = volume;
}

void SoundManager::ShowVolume(Type type, float volume) {
    if (!At(type).fade.IsMoving()) At(type).source->volume = volume;
}

std::string SoundManager::GetPath(Type type) {
    return std::ranges::count(kChannels, type) != 0 ? Format("Sound/{0}/", type) : "";
}

void SoundManager::PlayBgm(std::string_view name) {
    // Withdraws an earlier request that is still loading, even if the wanted music already plays;
    // otherwise the late arrival would replace it.
    musicRequest_.Renew();
    const auto path = GetPath(Type::Bgm) + std::string(name);
    if (path == At(Type::Bgm).playing) return SetAudioSourceVolume(Type::Bgm, GetVolume(Type::Bgm));
    At(Type::Bgm).fade.End();
    // The volume is read on arrival, for the options may be loaded while the music still downloads.
    Load(Type::Bgm, path, {musicRequest_, [this, path](Ref<AudioClip> clip) {
                               Start(Type::Bgm, path, clip, GetVolume(Type::Bgm), false);
                           }});
}

void SoundManager::PlaySE(std::string_view name, bool oneShot) {
    Play(Type::Se, GetPath(Type::Se) + std::string(name), GetVolume(Type::Se), oneShot);
}

void SoundManager::PlayVoice(int chara, std::string_view name, bool oneShot) {
    Play(Type::Voice, Format("{0}System/{1}/{2}", GetPath(Type::Voice), chara, name), GetVolume(Type::Voice), oneShot);
}

void SoundManager::Play(Type type, const std::string& path, float volume, bool oneShot) {
    // A one-shot sounds on top of the music, so it leaves both a pending music request and a
    // running fade alone.
    if (type == Type::Bgm && !oneShot) musicRequest_.Renew();
    if (!oneShot) At(type).fade.End();
    Load(type, path, {this, [=, this](Ref<AudioClip> clip) { Start(type, path, clip, volume, oneShot); }});
}

// A null clip, from a failed load or a muted channel, leaves the current sound and its recorded
// name as they are.
void SoundManager::Start(Type type, const std::string& path, const Ref<AudioClip>& clip, float volume, bool oneShot) {
    if (!clip) return;
    // The fade of what it plays over goes on, and so does one that was begun since the request.
    ShowVolume(type, volume);
    StartClip(type, clip, oneShot);
    // Comes after `StartClip`, which may have recorded the clip's own name; `PlayBgm` recognises
    // running music by its path.
    if (!oneShot) At(type).playing = path;
}

void SoundManager::Play(Ref<AudioClip> clip, Type type, bool oneShot) {
    if (!clip) return;
    SetAudioSourceVolume(type, GetVolume(type));
    StartClip(type, std::move(clip), oneShot);
}

void SoundManager::StartClip(Type type, Ref<AudioClip> clip, bool oneShot) {
    auto& channel = At(type);
    if (oneShot) return channel.source->PlayOneShot(std::move(clip));
    // Has to come before the move below, as it still reads `clip`.
    if (channel.source->clip != clip) channel.playing = clip->name;
    channel.source->clip = std::move(clip);
    channel.source->Play();
}

void SoundManager::Load(Type type, const std::string& path, Callback<Ref<AudioClip>> callback) {
    // Music is loaded even while muted, so that it can be heard once the sound is turned on. For
    // the others the callback runs before `Load` returns.
    if (type != Type::Bgm && mute_) return callback(nullptr);
    AssetPackManager::Instance()->Load(path, {this, [path, callback](Ref<AssetPackManager::Result> result) {
                                                  const auto clip = result->LoadMainObject<AudioClip>();
                                                  if (!clip && result->Error.empty())
                                                      Log::Warning("There is no WAV or Ogg sound {0}", path);
                                                  // The pack is given back only after the clip has
                                                  // been taken out of it, and on failure as well.
                                                  AssetPackManager::Instance()->Dispose(path);
                                                  callback(clip);
                                              }});
}

void SoundManager::Stop(Type type) {
    if (type == Type::Bgm) musicRequest_.Renew();
    // With the name cleared, `PlayBgm` starts the same music afresh instead of returning early.
    At(type).playing.clear();
    At(type).source->Stop();
}

void SoundManager::ReMakeAudio() {
    for (const auto type : kChannels) {
        Stop(type);
        // Keeps hold of the old source, because `AddSource` overwrites the channel's handle with
        // the new one on the same node.
        const auto old = At(type).source;
        AddSource(type, old->GetNode());
        SetAudioSourceVolume(type, old->volume);
        old->RemoveComponentNow();
    }
}

}  // namespace Kp
