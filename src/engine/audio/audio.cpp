#include "engine/audio/audio.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <sys/mman.h>

#include <chrono>
#include <cmath>
#include <cstring>
#include <future>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/reset.h"
#include "engine/core/time.h"
#include "engine/scene/fields.h"

namespace engine {
namespace {

constexpr int kSampleRate = 44100, kSpeakers = 2, kChannels = 64;
constexpr int kSamplesPerSecond = kSampleRate * kSpeakers;
constexpr int kFrameBytes = kSpeakers * sizeof(Sint16);

bool wantDevice = false;

struct Channel {
    bool taken = false;
    /// What is fading out after its end.
    Ref<AudioClip> ending;
    /// Shared with the mixer's thread, which leads the second to the first.
    std::atomic<float> goal = 0, volume = 0;
};
std::array<Channel, kChannels> channels;
const OnReset reset{[] {
    for (auto& channel : channels) channel.ending = nullptr;
}};

/// Whether there is no output, but may be one again. Set by whichever thread learns of it.
std::atomic<bool> outputLost = false;
/// While the output is opened again, on a thread of its own, nobody else may call the mixer. All is silent then.
std::atomic<bool> reopening = false;
/// How many outputs there have been: what sounded in an earlier one must begin anew.
int outputs = 0;
/// What to look for. Another driver than before might take the sound card from a server that is just starting again.
/// Where there was none yet, a server may still come; to ask for a card time and again would fill the terminal with
/// complaints. PipeWire answers as PulseAudio, too. Asked by its own name, it never does where it only serves pictures.
std::string driver = "pulseaudio";

int NoteLoss(void* /*unused*/, SDL_Event* event) {
    // A device that is not open has no number.
    if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && event->adevice.which != 0)
        outputLost = true;
    return 0;
}

bool OpenOutput() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    if (Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, kSpeakers, 1024, nullptr, 0) == 0) return true;
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
}

void UseDriver(const std::string& name) {
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, name.c_str(), SDL_HINT_OVERRIDE);
}

/// The mixer decodes only while it has an output, so silence too needs one.
void OpenSilence() {
    UseDriver("dummy");
    OpenOutput();
}

void OpenMixer() {
    if (outputs > 0) return;
    outputs = 1;
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // Without a window, closing the output would end the events, and the watch with them.
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    SDL_AddEventWatch(NoteLoss, nullptr);
    const bool isOpen = wantDevice && OpenOutput();
    outputLost = wantDevice && !isOpen;
    if (outputLost) Log::Warning("Playing without sound: {0}", SDL_GetError());
    if (!isOpen) OpenSilence();
    if (!outputLost) driver = SDL_GetCurrentAudioDriver();
    Mix_AllocateChannels(kChannels);
}

int Reopen(void* /*unused*/) {
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    outputLost = false;
    if (!OpenOutput()) {
        outputLost = true;
        OpenSilence();
    }
    Mix_AllocateChannels(kChannels);
    reopening = false;
    reopening.notify_all();
    return 0;
}

/// The sound server may be restarting, or may not have started yet. Asking for it can take long, and closing a device
/// takes frames.
void LookForOutput() {
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::seconds kFirstPause{1}, kLongestPause{8};
    static auto pause = kFirstPause;
    static Clock::time_point since, asked;
    if (reopening) return;
    if (!outputLost) {
        since = Clock::now();
        // SDL 2.26 ends the program if the server dies just while it is asked, as one may that has died already.
        if (since > asked + kLongestPause) pause = kFirstPause;
    }
    if (Clock::now() < since + pause) return;
    since = asked = Clock::now();
    pause = std::min(2 * pause, kLongestPause);

    // From here on the mixer refers to no sound, so that clips can be freed meanwhile.
    Mix_HaltChannel(-1);
    ++outputs;
    UseDriver(driver);
    reopening = true;
    // Nobody waits for its end, for a sound server that hangs would keep the game from closing.
    if (auto* thread = SDL_CreateThread(Reopen, "sound output", nullptr))
        SDL_DetachThread(thread);
    else
        reopening = false;
}

const OnPhase lookForOutput{Phase::Input, LookForOutput};

/// The mixer itself would change a volume between two buffers, which ticks. It calls this on its own thread.
void EaseVolume(int index, void* stream, int size, void* /*unused*/) {
    constexpr float kSeconds = 0.005f, kStep = 1 / (kSeconds * kSampleRate);
    auto& channel = channels[index];
    const float goal = channel.goal;
    float volume = channel.volume;
    for (auto& frame : std::span(static_cast<std::array<Sint16, kSpeakers>*>(stream), size / kFrameBytes)) {
        volume = Clamp(goal, volume - kStep, volume + kStep);
        for (auto& sample : frame) sample = static_cast<Sint16>(sample * volume);
    }
    channel.volume = volume;
}

/// Frees the channels whose sounds have faded out.
void SweepChannels() {
    if (reopening) return;
    for (int index = 0; index < kChannels; ++index) {
        auto& channel = channels[index];
        if (!channel.ending || (channel.volume > 0 && Mix_Playing(index))) continue;
        Mix_HaltChannel(index);
        channel.ending = nullptr;
    }
}

/// -1 when all are taken; the sound then runs its time unheard.
int TakeChannel() {
    SweepChannels();
    const auto free =
        std::ranges::find_if(channels, [](const auto& channel) { return !channel.taken && !channel.ending; });
    if (free == channels.end()) return -1;
    free->taken = true;
    return static_cast<int>(free - channels.begin());
}

/// For the game the sound has ended.
void ReleaseChannel(int index, Ref<AudioClip> sound) {
    if (index < 0) return;
    auto& channel = channels[index];
    channel.taken = false;
    channel.goal = 0;
    if (reopening) return;
    // The mixer passes over what is paused.
    if (Mix_Paused(index)) Mix_HaltChannel(index);
    if (Mix_Playing(index)) channel.ending = std::move(sound);
}

SDL_RWops* StreamOf(std::string_view bytes) { return SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())); }

constexpr int kLowestRate = 4000, kHighestRate = 384'000, kLongestSeconds = 600;

/// The mixer resamples by whatever a header claims, until its lengths overflow.
bool IsUsableOgg(std::string_view bytes) {
    constexpr std::size_t kCodecAt = 28, kRateAt = 40;
    std::int32_t rate = 0;
    if (!bytes.starts_with("OggS") || bytes.size() < kRateAt + sizeof rate) return false;
    std::memcpy(&rate, &bytes[kRateAt], sizeof rate);
    return bytes.substr(kCodecAt).starts_with("OpusHead") || rate >= kLowestRate;
}

/// Zeroed memory apart from the heap, in which pieces of music, each of another size, would leave ever more holes.
std::shared_ptr<Uint8[]> MapMemory(std::size_t size) {
    void* memory = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return {static_cast<Uint8*>(memory), [size](Uint8* mapped) { munmap(mapped, size); }};
}

/// The samples of a WAV file, in its own format.
struct Wave {
    /// Nothing unless it is one, of a usable rate and length.
    static std::optional<Wave> Read(std::string_view bytes) {
        Wave wave;
        Uint8* samples = nullptr;
        if (!bytes.starts_with("RIFF") || !SDL_LoadWAV_RW(StreamOf(bytes), 1, &wave.format, &samples, &wave.size))
            return std::nullopt;
        wave.samples.reset(samples);
        const SDL_AudioSpec& format = wave.format;
        if (format.freq < kLowestRate || format.freq > kHighestRate) return std::nullopt;
        wave.stream.reset(
            SDL_NewAudioStream(format.format, format.channels, format.freq, AUDIO_S16SYS, kSpeakers, kSampleRate));
        if (!wave.stream || wave.size > kLongestSeconds * wave.BytesPerSecond()) return std::nullopt;
        return wave;
    }

    std::size_t BytesPerSecond() const {
        return static_cast<std::size_t>(format.freq) * format.channels * SDL_AUDIO_BITSIZE(format.format) / 8;
    }

    SDL_AudioSpec format{};
    Uint32 size = 0;
    std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> samples{nullptr, SDL_FreeWAV};
    /// Into the mixer's format.
    std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> stream{nullptr, SDL_FreeAudioStream};
};

}  // namespace

/// Turns a wave into the mixer's format. A piece of music takes several frames, and so has a thread to itself.
class AudioClip::Conversion {
public:
    explicit Conversion(Wave wave) : size_(std::size_t{wave.size} * kSampleRate / wave.BytesPerSecond() * kFrameBytes) {
        constexpr std::size_t kLongestAtOnce = 4 * kSampleRate * kFrameBytes;
        if (size_ > kLongestAtOnce) {
            samples_ = MapMemory(size_);
            running_ = std::async(std::launch::async, &Conversion::Run, this, std::move(wave));
        } else {
            samples_.reset(new Uint8[size_]());
            Run(std::move(wave));
        }
        chunk_ = {0, samples_.get(), static_cast<Uint32>(size_), MIX_MAX_VOLUME};
    }
    ~Conversion() {
        abandoned_ = true;
        Wait();
    }

    Mix_Chunk* Chunk() { return &chunk_; }
    bool IsDone() const { return done_; }
    void Wait() const {
        if (running_.valid()) running_.wait();
    }

private:
    void Run(Wave wave) {
        const SDL_AudioSpec& format = wave.format;
        const bool onlyLacksASpeaker =
            format.format == AUDIO_S16SYS && format.freq == kSampleRate && format.channels == 1;
        onlyLacksASpeaker ? Double(wave) : Convert(wave);
        done_ = true;
    }

    /// The converter would go by way of floats, at several times the cost.
    void Double(const Wave& wave) {
        const auto* from = reinterpret_cast<const Sint16*>(wave.samples.get());
        auto* to = reinterpret_cast<Sint16*>(samples_.get());
        for (std::size_t i = 0, frames = size_ / kFrameBytes; i < frames; ++i) to[2 * i] = to[2 * i + 1] = from[i];
    }

    /// A second at a time: the converter needs many times its input's size, and whole seconds resample without a rest.
    void Convert(const Wave& wave) {
        std::size_t filled = 0;
        for (std::size_t at = 0; at < wave.size && !abandoned_;) {
            const std::size_t count = std::min<std::size_t>(wave.BytesPerSecond(), wave.size - at);
            SDL_AudioStreamPut(wave.stream.get(), wave.samples.get() + at, static_cast<int>(count));
            if ((at += count) == wave.size) SDL_AudioStreamFlush(wave.stream.get());
            filled += std::max(
                SDL_AudioStreamGet(wave.stream.get(), samples_.get() + filled, static_cast<int>(size_ - filled)), 0);
        }
    }

    std::size_t size_;
    std::shared_ptr<Uint8[]> samples_;
    Mix_Chunk chunk_{};
    std::atomic<bool> done_ = false, abandoned_ = false;
    std::future<void> running_;
};

void UseAudioDevice() { wantDevice = true; }

Ref<AudioClip> AudioClip::Load(AssetSource& source, std::string_view name) {
    const auto file = source.Find(name, {".wav", ".ogg"});
    if (!file) return nullptr;
    auto wave = Wave::Read(file->bytes);
    if (!wave && !IsUsableOgg(file->bytes))
        throw LoadError(Format("{0}: not a WAV or Ogg sound of a usable rate and length", file->path));
    OpenMixer();
    auto conversion = wave ? std::make_unique<Conversion>(std::move(*wave)) : nullptr;
    if (!conversion) reopening.wait(true);
    Mix_Chunk* chunk = conversion ? conversion->Chunk() : Mix_LoadWAV_RW(StreamOf(file->bytes), 1);
    if (!chunk) throw LoadError(Format("{0}: {1}", file->path, Mix_GetError()));
    return MakeRef<AudioClip>(chunk, std::move(conversion));
}

AudioClip::AudioClip(Mix_Chunk* chunk, std::unique_ptr<Conversion> conversion)
    : chunk_(chunk), conversion_(std::move(conversion)) {}

AudioClip::~AudioClip() {
    for (int index = 0; index < kChannels && !reopening; ++index)
        if (Mix_GetChunk(index) == chunk_) Mix_HaltChannel(index);
    if (conversion_) return;
    // The mixer would free it the same way, but a sound server that hangs keeps the mixer for long.
    SDL_free(chunk_->abuf);
    SDL_free(chunk_);
}

float AudioClip::Length() const { return static_cast<float>(chunk_->alen / sizeof(Sint16)) / kSamplesPerSecond; }

float AudioClip::LoudnessAt(float seconds) const {
    constexpr int kWindow = 2048;
    if (conversion_) conversion_->Wait();
    const std::span samples(reinterpret_cast<const Sint16*>(chunk_->abuf), chunk_->alen / sizeof(Sint16));
    const auto rest =
        samples.subspan(std::min<std::size_t>(std::max(ToInt(seconds * kSamplesPerSecond), 0), samples.size()));
    double sum = 0;
    for (const double sample : rest.first(std::min<std::size_t>(kWindow, rest.size()))) sum += sample * sample;
    return static_cast<float>(std::sqrt(sum / kWindow) / 32768);
}

ENGINE_COMPONENT(AudioSource);

void AudioSource::Bind(Fields& f) {
    f.Optional("clip", clip);
    f("loop", loop);
    f("mute", mute);
    f("volume", volume);
    f("playOnEnable", playOnEnable);
}

void AudioSource::Play() {
    if (const Voice* playing = MainVoice()) ReleaseChannel(playing->channel, playing->sound);
    std::erase_if(voices_, [](const Voice& voice) { return !voice.oneShot; });
    UnPause();
    if (clip) Begin({clip, false, loop, 1});
}

void AudioSource::PlayOneShot(Ref<AudioClip> sound, float volumeScale) {
    // Copies on top of each other would be one sound, several times as loud.
    const auto hasBegun = [&](const Voice& voice) { return voice.sound == sound && voice.frame == Time::FrameCount(); };
    if (sound && std::ranges::none_of(voices_, hasBegun)) Begin({std::move(sound), true, false, volumeScale});
}

void AudioSource::Begin(Voice voice) {
    if (!IsActiveAndEnabled()) return;
    voice.frame = Time::FrameCount();
    voice.channel = TakeChannel();
    ApplyVolume(voice);
    SoundWhenReady(voice);
    voices_.push_back(std::move(voice));
}

/// Only the ear can tell a late start: the voice's time runs from the call that played it.
void AudioSource::SoundWhenReady(Voice& voice) {
    const auto& conversion = voice.sound->conversion_;
    if (reopening || voice.output == outputs || voice.channel < 0 || (conversion && !conversion->IsDone())) return;
    // The end of a sound is not worth its beginning again.
    if (std::exchange(voice.output, outputs) != 0 && !voice.looping) return;
    channels[voice.channel].volume = channels[voice.channel].goal.load();
    Mix_RegisterEffect(voice.channel, EaseVolume, nullptr, nullptr);
    Mix_PlayChannel(voice.channel, voice.sound->chunk_, voice.looping ? -1 : 0);
}

void AudioSource::Stop() {
    for (const auto& voice : std::exchange(voices_, {})) ReleaseChannel(voice.channel, voice.sound);
    paused_ = false;
}

void AudioSource::Pause() {
    paused_ = true;
    for (const auto& voice : voices_)
        if (voice.channel >= 0 && !reopening) Mix_Pause(voice.channel);
}

void AudioSource::UnPause() {
    paused_ = false;
    for (const auto& voice : voices_)
        if (voice.channel >= 0 && !reopening) Mix_Resume(voice.channel);
}

bool AudioSource::IsPlaying() const { return !paused_ && !voices_.empty(); }
float AudioSource::Position() const { return MainVoice() ? MainVoice()->position : 0; }

const AudioSource::Voice* AudioSource::MainVoice() const {
    const auto found = std::ranges::find(voices_, false, &Voice::oneShot);
    return found == voices_.end() ? nullptr : &*found;
}

void AudioSource::ApplyVolume(const Voice& voice) const {
    if (voice.channel >= 0) channels[voice.channel].goal = mute ? 0 : Clamp01(volume * voice.volumeScale);
}

void AudioSource::OnEnable() {
    if (playOnEnable) Play();
}

void AudioSource::OnLateUpdate() {
    SweepChannels();
    if (paused_) return;
    for (auto& voice : voices_) {
        // The test comes before the step, which leaves the device a frame to sound the clip's tail.
        if (!voice.looping && voice.position >= voice.sound->Length()) {
            ReleaseChannel(voice.channel, std::exchange(voice.sound, nullptr));
            continue;
        }
        voice.position += Time::UnscaledDelta();
        if (voice.looping) voice.position = Repeat(voice.position, voice.sound->Length());
        ApplyVolume(voice);
        SoundWhenReady(voice);
    }
    std::erase_if(voices_, [](const Voice& voice) { return !voice.sound; });
}

}  // namespace engine
