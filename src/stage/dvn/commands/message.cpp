/*
 * Plays a line of dialogue: option lines gather its text and settings, Start fills in names and
 * opens the window, and Update reveals the text and closes the speaker's lips in time. Typewriter
 * keeps the clock of the reveal and of the reading time after it; Voice loads and plays the clip.
 * `released_` joins the two ends: a tap, auto mode or "next" sets it, which lets the block go on,
 * and Finish needs it before the message may be dropped. The speaker's name and the window's bank
 * live in the script's Variables and so carry over to later messages.
 */
#include "engine/audio/audio.h"
#include "engine/ui/literal.h"
#include "engine/ui/pointer.h"
#include "kp/sound_manager.h"
#include "stage/controller/performer.h"
#include "stage/controller/talk_controller.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

using Kp::SoundManager;
using orsol::controller::Performer;
using orsol::controller::TalkController;

/// Reveals a text character by character.
class Typewriter {
public:
    float speed = 1;

    // Leaves `drawn_` where it is, so the text must be complete, names included, before the reveal
    // begins.
    void SetText(std::string text) { text_ = std::move(text); }
    const std::string& Text() const { return text_; }
    std::string Drawn() const { return text_.substr(0, drawn_); }
    bool TextFinish() const { return drawn_ >= text_.size(); }
    /// In auto mode, also the time to read it has passed.
    bool MessageFinish(bool isAuto) const { return TextFinish() && nextTime_ <= (isAuto ? -AutoWaitTime() : 0); }

    // The delay is added to what is left, so a long frame loses no time. At speed 1 a first frame
    // of 0.12 seconds takes the clock from 0.05 to -0.07, draws two characters and leaves 0.03.
    // The speed must be above 0, which Message::AddOption checks.
    void Update(float deltaTime) {
        nextTime_ -= deltaTime;
        while (nextTime_ <= 0 && !TextFinish()) {
            nextTime_ += kCharacterSeconds / speed;
            DrawNext();
        }
    }

    void AllDraw() {
        drawn_ = text_.size();
        // Drops a delay still to come but keeps a negative time, so that reading time already
        // passed is not counted anew.
        nextTime_ = std::min(nextTime_, 0.f);
    }
    /// Auto mode need not wait for its reader.
    void MarkRead() { nextTime_ = -std::numeric_limits<float>::infinity(); }

private:
    static constexpr float kCharacterSeconds = 0.05f, kShortestAutoWait = 2;

    // 0.2 seconds for each UTF-16 unit, tags and line breaks included, but at least 2: 8 units
    // would give 1.6 and so wait 2, 30 units wait 6. The reveal speed plays no part.
    float AutoWaitTime() const {
        // Otherwise a message without text would still hold auto mode for the shortest wait.
        if (text_.empty()) return 0;
        return std::max(kShortestAutoWait, engine::Utf16Length(text_) * kCharacterSeconds * 4);
    }

    /// A rich-text tag appears whole, with the character after it.
    void DrawNext() {
        // For "<b>Hi" the first step passes the tag and draws "<b>H", so half a tag is never on
        // screen. A "<" that meets another "<", a line break or the end before its ">" is drawn as
        // an ordinary character.
        while (!TextFinish() && text_[drawn_] == '<') {
            const auto end = text_.find_first_of("<>\n", drawn_ + 1);
            if (end == std::string::npos || text_[end] != '>') break;
            drawn_ = end + 1;
        }
        if (!TextFinish()) engine::NextCharacter(text_, drawn_);
    }

    std::string text_;
    /// In bytes.
    std::size_t drawn_ = 0;
    /// Until the next character. It runs on after the last one, and so tells how long the text has been whole.
    float nextTime_ = kCharacterSeconds;
};

/// A message's voice. One that cannot be loaded counts as none.
class Voice : public engine::Tracked {
public:
    std::string path;

    void Start() {
        if (path.empty()) return;
        SoundManager::Instance()->Load(kChannel, SoundManager::GetPath(kChannel) + path, {this, &Voice::Play});
    }
    // An empty path stands for no voice in each case: none was named, it was skipped, or it failed
    // to load.
    bool IsVoiceEnable() const { return !path.empty(); }
    bool IsLoading() const { return IsVoiceEnable() && !clip_; }
    /// It sounds on, but nothing waits for it any longer.
    void VoiceSkip() { path.clear(); }

    // A clip still loading counts as unfinished, so auto mode waits for it.
    bool VoiceFinish() const {
        if (!IsVoiceEnable()) return true;
        if (!clip_) return false;
        const auto source = SoundManager::Instance()->GetAudioSources(kChannel);
        // The channel's source is shared, so another clip on it means that this one has been
        // replaced.
        return source->clip != clip_ || !source->IsPlaying();
    }

private:
    static constexpr auto kChannel = SoundManager::Type::Voice;

    void Play(Ref<engine::AudioClip> clip) {
        // Clearing the path makes VoiceFinish true, so a failed load cannot hold the script.
        if (!clip) return VoiceSkip();
        clip_ = clip;
        SoundManager::Instance()->Play(std::move(clip), kChannel, false);
    }

    Ref<engine::AudioClip> clip_;
};

/// "size width,height"
class Size : public InstantOption {
public:
    Size() : InstantOption(OptionType::MSG_SIZE) {}
    void Start() override {
        auto& rect = ObjectAs<TalkController>().GetRect();
        rect.SetSizeDelta(Utility::Convert(rect.SizeDelta(), Oicmds()[1]));
    }
};
DVN_OPTION(Message, "size", Size);

/// "msg": one line of dialogue, which holds the script until it is tapped away or, in auto mode, has been read.
class Message : public DvnTransform {
public:
    Message() : DvnTransform(Type::Message, 0) {}

    void Boot(const Words&) override { Bank = Variables().MessageData.TalkBank; }
    void AddOption(const Words& fields) override;
    /// Among the lines of its text, a "-" line is dropped.
    void AddSubOption(const Words& fields) override {
        if (!OptionCommons().empty()) DvnTransform::AddSubOption(fields);
    }
    void Start() override;
    void Update(float deltaTime) override;
    bool Next() override;
    bool Finish() override;
    void Delete() override;

private:
    bool IsAuto() const { return oneAuto_ || SharedData().Auto; }
    bool TextIsOver() const { return text_.MessageFinish(IsAuto()); }
    std::string ReplaceName(std::string text) const;
    void InputKey(const TouchEventData& event);
    void LipSync(bool enable);
    void HideIfAsked();

    Typewriter text_;
    Voice voice_;
    Handle<TalkController> talk_;
    std::optional<int> lipsBank_;
    /// Whose nickname "__USER__" stands for; -1 for nobody's.
    int userCharaId_ = -1, userBank_ = 0;
    int click_ = 0;
    bool oneAuto_ = false, hide_ = false, next_ = false;
    // `syncing_` is what the speaker's lips were last told; it stays false without "lips".
    bool released_ = false, syncing_ = false;
};
DVN_COMMAND("msg", Message);

void Message::AddOption(const Words& fields) {
    // These words go to the common options and those below set up the message; whatever is left is
    // text. A line of text therefore must not begin with a field equal to one of them.
    static const std::set<std::string> optionWords{"size",   "fade", "visible", "rdraw", "init",
                                                   "remove", "pos",  "scale",   "euler"};
    const auto& word = fields[0];
    auto& lasting = Variables().MessageData;
    if (optionWords.contains(word)) {
        DvnTransform::AddOption(fields);
    } else if (word == "speed") {
        text_.speed = AdvInfo::ReplaceCurrentStatus(fields[1], text_.speed);
        if (text_.speed <= 0) throw ScriptError("a message's speed must be above 0");
    } else if (word == "oneAuto") {
        oneAuto_ = true;
    } else if (word == "hide") {
        hide_ = true;
    } else if (word == "next") {
        next_ = true;
    } else if (word == "name") {
        lasting.Name = fields.TextOrEmpty(1);
    } else if (word == "lips") {
        // "lips" also chooses whose nickname is used. A "userBankId" line must come after it to
        // name someone else.
        lipsBank_ = userBank_ = fields.Int(1);
    } else if (word == "wType") {
        // A temporary DvnTransform turns the number into the bank. It is kept for this message
        // and, through `lasting`, for those that follow.
        lasting.TalkBank = Bank = DvnTransform(Type::Message, fields.Int(1)).Bank;
    } else if (word == "userCharaId") {
        userCharaId_ = fields.Int(1);
    } else if (word == "userBankId") {
        userBank_ = fields.Int(1);
    } else if (word == "vo") {
        voice_.path = fields[1];
    } else {
        constexpr std::size_t kMaxBytes = 8192;
        // Each line ends with a break: "Hello" and then "there" give "Hello\nthere\n". The limit
        // is tested after joining, so it covers the whole text and not one line.
        text_.SetText(text_.Text() + word + "\n");
        if (text_.Text().size() > kMaxBytes) throw ScriptError("the message grows too long");
    }
}

void Message::Start() {
    const auto& lasting = Variables().MessageData;
    // Hides the message windows of the other banks, so that a change of "wType" does not leave the
    // former one on screen.
    for (int bank = 0; bank < TALK_BANK_MAX; ++bank)
        if (bank != lasting.TalkBank) Stage().SetVisible(bank, Type::Message, false);
    talk_ = Stage().GetComponent<TalkController>(lasting.TalkBank, Type::Message);

    voice_.Start();
    // Must come before the text is fitted and revealed, since a name may be longer or shorter than
    // its placeholder.
    text_.SetText(ReplaceName(text_.Text()));
    LipSync(true);
    DvnTransform::Start();

    // A message with settings but no text has nothing to tap away. It is released at once, takes
    // no clicks and does not enable its window.
    released_ = text_.Text().empty();
    if (released_) {
        text_.AllDraw();
        talk_->SetMessage("");
    } else {
        click_ = Stage().AddClick({this, &Message::InputKey});
        talk_->FitMessage(text_.Text());
        talk_->Enable(true);
    }
    talk_->SetName(ReplaceName(lasting.Name));
}

// In viewer mode the text is still revealed to its end, but then its clock stands still, so the
// reading time of auto mode runs only while the message can be seen.
void Message::Update(float deltaTime) {
    // Nobody reads it while viewer mode hides it.
    if (!SharedData().Viewer || !text_.MessageFinish(false)) text_.Update(deltaTime);
    // The lips follow the voice if there is one and the text otherwise. A voice that fails to load
    // switches to the second rule.
    if (voice_.IsVoiceEnable() ? voice_.VoiceFinish() : text_.TextFinish()) LipSync(false);
    DvnTransform::Update(deltaTime);
    talk_->SetMessage(text_.Drawn());
}

// Without "next" or auto mode, a tap must have released the message. In auto mode it goes on when
// the text has been read and the voice is over; with "next" it goes on at once, while the text is
// still being revealed.
bool Message::Next() {
    if (!next_ && !IsAuto()) return released_ && DvnTransform::Next();
    if (!next_ && !(TextIsOver() && voice_.VoiceFinish())) return false;
    // An assignment, not a comparison: Finish refuses to end a message that was never released.
    return released_ = true;
}

bool Message::Finish() {
    // With "next" the script may be well ahead by now, so the text, the lips and the options are
    // each still waited for here.
    if (!released_ || !TextIsOver() || syncing_ || !OptionsFinished()) return false;
    HideIfAsked();
    // Dropping the message would drop the voice that is still on its way.
    return !voice_.IsLoading();
}

void Message::Delete() {
    LipSync(false);
    DvnTransform::Delete();
    HideIfAsked();
    Stage().RemoveClick(click_);
}

void Message::HideIfAsked() {
    // Finish may be asked again, and Delete follows it. The exchange switches the window off once,
    // so that a later call does not hide what a newer message shows there. `talk_` is empty if
    // Start never ran.
    if (std::exchange(hide_, false) && talk_) talk_->Enable(false);
}

void Message::InputKey(const TouchEventData& event) {
    // "oneAuto" shuts taps out; the shared auto mode does not.
    if (event.Desc.State != TouchEventData::State::Began || SharedData().IsNextMessage() || oneAuto_) return;
    if (released_ && TextIsOver() && voice_.VoiceFinish()) return;
    // Taken before AllDraw, after which it would always be true. The first tap only completes the
    // text; a tap on a complete text marks it read, stops waiting for the voice and releases the
    // message.
    const bool wasDrawn = text_.TextFinish();
    // Also on the second tap, so that the message cannot linger and overwrite the next one.
    text_.AllDraw();
    talk_->SetMessage(text_.Drawn());
    // A double click would pass the rest unread.
    if (!wasDrawn) return engine::Pointer::DropSecondClick();
    text_.MarkRead();
    voice_.VoiceSkip();
    released_ = true;
}

void Message::LipSync(bool enable) {
    // Update asks for this on every frame, and the exchange lets only a change through to the
    // character.
    if (!lipsBank_ || std::exchange(syncing_, enable) == enable) return;
    // The character is looked up each time, since she may not be there.
    if (const auto chara = Stage().GetController(*lipsBank_, Type::Chara).As<Performer>()) chara->SetLipSync(enable);
}

std::string Message::ReplaceName(std::string text) const {
    if (engine::Contains(text, "__USER__") && (userCharaId_ != -1 || userBank_ != -1)) {
        const auto chara = Stage().GetController(userBank_, Type::Chara).As<Performer>();
        // An id from "userCharaId" wins, then the character in `userBank_`, then 0 if that bank
        // has none. With "lips 2" and no id, the nickname is the one for the character in bank 2.
        const int id = userCharaId_ != -1 ? userCharaId_ : chara ? chara->ID() : 0;
        text = engine::Replace(text, "__USER__", Stage().GetUserNickName(id));
    }
    return engine::Replace(text, "__NAME__", engine::Literal(Stage().GetUserName()));
}

}  // namespace
}  // namespace dvn
