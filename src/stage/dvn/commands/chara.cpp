// The command "ch", and the options that dress a character and make her speak.

#include "stage/dvn/commands/chara.h"

#include "kp/sound_manager.h"
#include "stage/controller/chara_controller.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {

using orsol::controller::CharaController;

namespace SubChara {

// A position of 0 counts as missing, which works because field 0 is the option's own word. In
// "costume 12 3 sd citedAcc OFF" the rule word stands at 4 and its value at 5.
void Preset::AddOption(const Words& fields) {
    if (const int at = fields.Find("citedAcc")) CitedAccessory = fields.Enum<CitedPos>(at + 1);
    // Once set, the mark stays: a further option line without "sd" does not clear it.
    IsSD |= fields.Has("sd");
}

void Preset::Start() {
    PreSet::Start();
    CostumeID = Oicmds().Int(1);
    CharaID = Oicmds().Int(2);
    // Costume 12 for member 3 gives "costume_12_3" at the end of the path, or "costume_s_12_3" in
    // the small form. IsSD must be settled by then, so "sd" has no effect on the path after Start.
    DownLoad = Format("Costume/CostumeData/costume_{0}{1}_{2}", IsSD ? "s_" : "", CostumeID, CharaID);
}

void Preset::StartLoad() { ObjectAs<CharaController>().LoadStart(Self<Preset>()); }

// A field is told by its first letter alone, and its value is consumed with it. In "cset h01 t01
// f02 -", "t01" becomes the hair's texture and is never looked at as a height, while "-" leaves
// the face's texture empty.
void Set::AddOption(const Words& fields) {
    constexpr std::string_view kPartLetters = "hfb";
    for (int at = 0; at < fields.size(); ++at) {
        const char letter = fields[at].empty() ? ' ' : fields[at][0];
        // The letter's place in "hfb" is also the index into Parts and Texs: h is 0, f is 1, b is
        // 2.
        if (const auto part = kPartLetters.find(letter); part != kPartLetters.npos) {
            Parts[part] = fields[at];
            if (!fields[++at].starts_with('-')) Texs[part] = fields[at];
        } else if (letter == 't') {
            HeightId = fields.Int(++at);
        } else if (letter == 'i') {
            CharaId = fields.Int(++at);
        }
    }
}

void Set::Start() {
    Loading::Start();
    ObjectAs<CharaController>().LoadStart(Self<Set>());
}

void Facial::Boot(const Words& fields) {
    InstantOption::Boot(fields);
    FacialName = fields[1];
}

// In "fa smile time 0.3 macro EYE_BLINK true" the word "time" stands at 2 and "macro" at 4, so the
// values are read from 3, 5 and 6. What is not named keeps its default.
void Facial::AddOption(const Words& fields) {
    if (const int at = fields.Find("time")) Time = fields.Float(at + 1);
    if (const int at = fields.Find("macro")) {
        ActiveMacro = true;
        MacroId = fields.Enum<MACRO_ID>(at + 1);
        MacroEnable = fields.Bool(at + 2);
    }
    IsForce |= fields.Has("macroForce");
}

void Facial::Start() { ObjectAs<CharaController>().PlayFacial(Self<Facial>()); }

DVN_OPTION(Chara, "costume", Preset);
DVN_OPTION(Chara, "cset", Set);
DVN_OPTION(Chara, "fa", Facial);

namespace {

using Kp::SoundManager;

/// "vo path [seconds]": holds the block until the voice is over. Without a clip her mouth moves for those seconds.
class Voice : public OptionCommand {
public:
    Voice() : OptionCommand(OptionType::CHARA_VOICE) {}

    void Start() override {
        if (Oicmds().size() > 2) silence_ = Oicmds().Float(2);
        chara_ = ObjectAs<CharaController>();
        const auto path = SoundManager::GetPath(kChannel) + Oicmds()[1];
        // The callback holds this option by bare pointer, so it is tied to `request_`, which
        // Delete renews.
        SoundManager::Instance()->Load(kChannel, path, {request_, [this](const auto& clip) { Speak(clip); }});
    }

    void Update(float deltaTime) override {
        if (state_ != State::Speaking) return;
        // Copied on every update, so that muting in the middle of a sentence takes effect.
        if (clip_ && source_) source_->mute = SoundManager::Instance()->IsMute();
        silence_ -= deltaTime;
        // With a clip, it is over when the source has stopped or plays something else; IsSounding
        // comes first because it also guards against a source that is gone. Without a clip the
        // countdown decides: 1.5 seconds at 0.5 a frame end on the third update.
        if (clip_ ? !IsSounding() || source_->clip != clip_ : silence_ <= 0) End();
    }

    // Loading holds the block as well, not only speaking.
    bool Next() override { return state_ == State::Over; }
    void Delete() override {
        request_.Renew();
        End();
    }

private:
    static constexpr auto kChannel = SoundManager::Type::Voice;
    enum class State { Loading, Speaking, Over };

    bool IsSounding() const { return source_ && source_->IsPlaying(); }

    void Speak(const Ref<engine::AudioClip>& clip) {
        // Set before the early returns below. A lost character, a null clip or a missing source
        // leaves `clip_` empty, and Update then counts `silence_` down instead of holding the
        // block forever.
        state_ = State::Speaking;
        if (!chara_) return;
        chara_->SetLipSync(true);
        source_ = chara_->AudioSource();
        if (!clip || !source_) return;
        clip_ = clip;
        source_->volume = SoundManager::Instance()->GetVolume(kChannel);
        source_->mute = SoundManager::Instance()->IsMute();
        chara_->Play(clip, false);
    }

    void End() {
        // A newer voice that took her over keeps her mouth moving.
        const bool replaced = clip_ && IsSounding() && source_->clip != clip_;
        // The exchange lets the lips be closed once. Delete after a finished voice, or before its
        // clip has arrived, does not touch them.
        if (std::exchange(state_, State::Over) == State::Speaking && chara_ && !replaced) chara_->SetLipSync(false);
    }

    State state_ = State::Loading;
    float silence_ = 1.5f;
    engine::Scope request_;
    Handle<CharaController> chara_;
    Handle<engine::AudioSource> source_;
    Ref<engine::AudioClip> clip_;
};
DVN_OPTION(Chara, "vo", Voice);

/// "visibleAccessory rule". A character who was built from parts alone has no rule to keep, and only switches.
struct VisibleAccessory : InstantOption {
    VisibleAccessory() : InstantOption(OptionType::VISIBLE_ACCESSORY) {}
    void Start() override {
        auto& chara = ObjectAs<CharaController>();
        const auto rule = Oicmds().Enum<Preset::CitedPos>(1);
        if (chara.Costume()) chara.Costume()->CitedAccessory = rule;
        // OFF hides whatever GetAccessaryFlag answers; ON and USER_DATA both follow that answer.
        // The rule is stored in the costume before the flag is asked for.
        chara.EnableAccessory(rule != Preset::CitedPos::OFF && chara.GetAccessaryFlag(false));
    }
};
DVN_OPTION(Chara, "visibleAccessory", VisibleAccessory);

/// "waterEyes HighLight|Eye bool [amplitude]"
struct WaterEyes : InstantOption {
    ENGINE_MEMBER_ENUM(Mode, HighLight, Eye)

    WaterEyes() : InstantOption(OptionType::WATEREYES) {}
    void Start() override {
        auto& chara = ObjectAs<CharaController>();
        const bool enable = Oicmds().Bool(2);
        // "waterEyes Eye true" has three fields and takes 0.01; a fourth field replaces it.
        const float amplitude = Oicmds().size() > 3 ? Oicmds().Float(3) : 0.01f;
        if (Oicmds().Enum<Mode>(1) == Mode::HighLight)
            chara.FacialController().SetWaterEyes(enable, amplitude);
        else
            chara.HeadLookController().SetShakeEyes(orsol::controller::model::HeadLookController::SegmentId::Eye,
                                                    enable, amplitude);
    }
};
DVN_OPTION(Chara, "waterEyes", WaterEyes);

}  // namespace
}  // namespace SubChara

namespace {

class Chara : public DvnTransform {
public:
    using DvnTransform::DvnTransform;

    /// "spring [steps]" makes no option: it acts while the line is read.
    void AddOption(const Words& fields) override {
        // "spring" alone asks for 30 steps, and "spring 5000" is cut to 1000, which bounds the
        // work one line can demand.
        constexpr int kDefaultSteps = 30, kMaxSteps = 1000;
        if (fields[0] != "spring") return DvnTransform::AddOption(fields);
        Stage().ResetSpringBone(Bank, Type::Chara,
                                fields.size() > 1 ? std::min(fields.Int(1), kMaxSteps) : kDefaultSteps);
    }
};
DVN_OBJECT_COMMAND("ch", Chara, Chara);

}  // namespace
}  // namespace dvn
