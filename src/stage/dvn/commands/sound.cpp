// The commands "sound" and "cache".

#include "kp/sound_manager.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/model_load.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

using Kp::SoundManager;

// Enum can yield Max, which names no channel, so it is refused here for both commands of this
// file.
SoundManager::Type SoundChannel(const Words& fields, int index) {
    const auto channel = fields.Enum<SoundManager::Type>(index);
    if (channel == SoundManager::Type::Max) throw ScriptError("\"{0}\" is not a sound channel", fields[index]);
    return channel;
}

namespace SubSound {

/// "fade time from to"
class Fade : public EaseOptionCommon {
public:
    explicit Fade(SoundManager::Type channel) : EaseOptionCommon(OptionType::FADE, Channel::Alpha), channel_(channel) {}

    // Reads "fade 2 1 0" as time 2, from 1, to 0. The run is started last because Apply needs both
    // levels.
    void Start() override {
        from_ = AdvInfo::ReplaceCurrentStatus(Oicmds()[2], 0);
        to_ = AdvInfo::ReplaceCurrentStatus(Oicmds()[3], 0);
        RunUnlessStopped(Oicmds().Float(1));
    }

private:
    Claim Take() override { return SoundManager::Instance()->TakeOverVolume(channel_); }
    // Goes linearly between the levels: from 1 to 0.5, a progress of 0.5 gives 0.75. The clamp
    // keeps levels outside 0 to 1, whether from the script or from the progress, away from the
    // channel.
    void Apply(float progress) override {
        SoundManager::Instance()->FadeTo(channel_, engine::Clamp01(from_ + (to_ - from_) * progress));
    }

    SoundManager::Type channel_;
    float from_ = 0, to_ = 0;
};

}  // namespace SubSound

class Sound : public Command {
public:
    Sound() : Command(Type::Sound) {}

    // The channel must be known before the inline words are handled, because "fade" builds its
    // option with it. In the other order the fade would go to the default, Bgm.
    void Boot(const Words& fields) override {
        channel_ = SoundChannel(fields, 1);
        AddInlineOption(fields, 2);
    }

    // A word that matches no keyword is taken as the file name, and a later one replaces an
    // earlier one. "vol" is a factor on the channel's volume, not a level of its own.
    void AddOption(const Words& fields) override {
        const auto& word = fields[0];
        if (word == "fade")
            Attach(MakeRef<SubSound::Fade>(channel_), *this, fields);
        else if (word == "vol")
            volume_ = fields.Float(1);
        else if (word == "one")
            oneShot_ = true;
        else if (word == "channel")
            Bank = fields.Int(1);
        else if (word == "stop")
            stop_ = true;
        else
            fileName_ = word;
    }

    // Stopping comes before playing, so a line with both "stop" and a file name ends the old sound
    // and starts the new one. With a channel volume of 0.8, "vol 0.5" plays at 0.4.
    void Start() override {
        auto& sounds = *SoundManager::Instance();
        if (stop_) sounds.Stop(channel_);
        if (!fileName_.empty())
            sounds.Play(channel_, SoundManager::GetPath(channel_) + fileName_, sounds.GetVolume(channel_) * volume_,
                        oneShot_);
        // Last, so that its fade is newer than its sound.
        Command::Start();
    }

private:
    SoundManager::Type channel_ = SoundManager::Type::Bgm;
    std::string fileName_;
    float volume_ = 1;
    bool stop_ = false, oneShot_ = false;
};
DVN_COMMAND("sound", Sound);

namespace SubCache {

/// "download Motion name" or "download Sound channel name": fetches the pack, so that it is on disk when it is needed.
class Download : public OptionCommand {
public:
    ENGINE_MEMBER_ENUM(Kind, Motion, Sound)

    Download() : OptionCommand(OptionType::DOWNLOAD_CACHE) {}

    // The path is worked out at the start and not while reading, so a motion name is resolved with
    // the character that is in the bank by then.
    void Start() override { pack_.emplace(Oicmds().Enum<Kind>(1) == Kind::Motion ? MotionPath() : SoundPath()); }
    // Only the fetching matters, so the pack is released as soon as it is done. Its result is not
    // looked at: a failed load lets the script go on as well. Emptying pack_ is what makes Finish
    // true.
    void Update(float) override {
        if (!pack_->IsDone()) return;
        pack_->Release();
        pack_.reset();
        Wait = false;
    }
    // pack_ is empty before Start too, so the answer means something only from Start on.
    bool Finish() override { return !pack_; }

private:
    // With a Performer in the bank the name first passes through its ReplaceUserData; without one
    // it is used as written.
    std::string MotionPath() const {
        const auto chara = Stage().GetController(Bank(), Type::Chara).As<orsol::controller::Performer>();
        return Format(orsol::controller::CharaController::DOWNLOAD_MOTION_PATH,
                      chara ? chara->ReplaceUserData(Oicmds()[2]) : Oicmds()[2]);
    }
    // Joins folder and name just as Sound::Start does, so the pack fetched here is the one that a
    // later "sound" line asks for.
    std::string SoundPath() const { return SoundManager::GetPath(SoundChannel(Oicmds(), 2)) + Oicmds()[3]; }

    std::optional<PackLoad> pack_;
};
DVN_OPTION(Cache, "download", Download);

}  // namespace SubCache

class Cache : public Command {
public:
    using Command::Command;

private:
    // Answers with the Bg command of the same bank number, so bank 2 of "cache" leads to bank 2 of
    // Bg.
    Command& GenericCommon() override { return Variables().BankCommand(Type::Bg, Bank); }
};
DVN_OBJECT_COMMAND("cache", Cache, Cache);

}  // namespace
}  // namespace dvn
