// The commands that set a script's pace: wait, click, auto, branch, func and system.

#include "stage/controller/talk_controller.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

namespace SubWait {

// The frame's time is added before the comparison, so "wait 0.5" at 0.2 seconds a frame holds at
// 0.2 and 0.4 and lets go at 0.6, on the third update.
class Count : public OptionCommand {
public:
    Count() : OptionCommand(OptionType::WAIT_COUNT) {}
    void Boot(const Words& fields) override { seconds_ = fields.Float(1); }
    void Start() override { Wait = true; }
    void Update(float deltaTime) override { Wait = (waited_ += deltaTime) < seconds_; }

private:
    float seconds_ = 0, waited_ = 0;
};

// "wait frame 2" holds through two updates and lets go on the third. Without a number it counts 1.
class Frame : public OptionCommand {
public:
    Frame() : OptionCommand(OptionType::WAIT_FRAME) {}
    void Boot(const Words& fields) override { frames_ = fields.size() > 2 ? fields.Int(2) : 1; }
    void Start() override { Wait = true; }
    void Update(float) override { Wait = ++updates_ <= frames_; }

private:
    int frames_ = 1, updates_ = 0;
};

// The flag lies in the script's Variables. This option raises it and then only polls it, so the
// wait lasts until whoever handles the event clears it.
class Event : public OptionCommand {
public:
    Event() : OptionCommand(OptionType::WAIT_EVENT) {}
    void Start() override { Variables().EventWait = true; }
    bool Next() override { return !Variables().EventWait; }
};

}  // namespace SubWait

class WaitCommand : public Command {
public:
    WaitCommand() : Command(Type::Wait) {}
    void Boot(const Words& fields) override {
        // Any other word is read as a number of seconds.
        if (fields[1] == "event")
            Attach(MakeRef<SubWait::Event>(), *this, fields);
        else if (fields[1] == "frame")
            Attach(MakeRef<SubWait::Frame>(), *this, fields);
        else
            Attach(MakeRef<SubWait::Count>(), *this, fields);
    }
};
DVN_COMMAND("wait", WaitCommand);

class Click : public Command {
public:
    Click() : Command(Type::Click) {}

    void Start() override {
        Command::Start();
        // Auto mode is looked at once, here. If it is on, the command neither waits nor listens;
        // switching it on later does not end a wait that has begun.
        Wait = !SharedData().Auto;
        if (Wait) click_ = Stage().AddClick({this, &Click::InputKey});
    }
    void Delete() override {
        Command::Delete();
        Stage().RemoveClick(click_);
    }

private:
    void InputKey(const TouchEventData& event) {
        // Only the start of a touch counts, so lifting the finger from an earlier tap does not
        // pass the click. Taps are ignored while IsNextMessage holds.
        if (event.Desc.State == TouchEventData::State::Began && !SharedData().IsNextMessage()) Wait = false;
    }

    // Stays 0 when no listener was added, and Delete hands it to RemoveClick all the same.
    int click_ = 0;
};
DVN_COMMAND("click", Click);

class Auto : public Command {
public:
    Auto() : Command(Type::Auto) {}
    // The switch is shared by the whole script: Click reads it once at its start, Message each
    // time it needs to know.
    void Boot(const Words& fields) override { SharedData().Auto = fields.Bool(1); }
};
DVN_COMMAND("auto", Auto);

class Branch : public DvnTransform {
public:
    Branch() : DvnTransform(Type::Branch, 0) {}

    void Boot(const Words& fields) override {
        if (fields.size() < 2) throw ScriptError("a branch needs a choice");
        // Field 0 is the command's word, so "branch Yes No" offers Yes and No.
        texts_ = fields.From(1).All();
    }
    void Start() override {
        DvnTransform::Start();
        Wait = true;
        window_ = Stage().GetComponent<orsol::controller::TalkController>(0, Type::Branch);
        // The claim tells whether the window still shows this choice. When it is lost, Update ends
        // the wait without Select, and Variables().Branch keeps the value it had.
        choice_ = window_->CreateBranch(texts_, {this, &Branch::Select});
    }
    void Update(float deltaTime) override {
        DvnTransform::Update(deltaTime);
        // A newer choice has taken its place.
        if (!choice_) Wait = false;
    }
    void Delete() override {
        DvnTransform::Delete();
        Close();
    }

private:
    void Select(int index) {
        Variables().Branch = index;
        Wait = false;
        // The rest of the block may hold the script for long.
        Close();
    }
    // Hides the window only while the claim is held, so deleting an old branch cannot take down a
    // newer choice. It also keeps `window_` from being used before Start.
    void Close() {
        if (choice_) window_->HideBranch();
    }

    Arguments texts_;
    Handle<orsol::controller::TalkController> window_;
    Kp::Ownership::Claim choice_;
};
DVN_COMMAND("branch", Branch);

/// Keeps its wait mark until the screen's routine ends. Without a mark the routine is never stepped.
class Func : public Command {
public:
    Func() : Command(Type::Func) {}

    void Boot(const Words& fields) override { fields_ = fields; }
    void Start() override {
        // The mark is read before Command::Start and put back only once there is a routine to
        // step. With a dead owner or no function, Wait stays as Command::Start left it.
        const bool marked = Wait;
        Command::Start();
        const auto function = Variables().EventFunc;
        owner_ = function.owner;
        if (!owner_.IsAlive() || !function.make) return;
        routine_ = function.make(fields_, Variables());
        Wait = marked;
    }
    void Update(float deltaTime) override {
        Command::Update(deltaTime);
        // The owner is checked before the step, so a routine is never resumed after its screen has
        // gone. Either one failing clears the mark.
        if (Wait) Wait = owner_.IsAlive() && routine_.Step();
    }

private:
    Words fields_;
    engine::Owner owner_;
    Routine routine_;
};
DVN_COMMAND("func", Func);

class DvnSystem : public Command {
public:
    DvnSystem() : Command(Type::System) {}

    void AddOption(const Words& fields) override {
        // Memory is freed as soon as it is unused, which leaves "gc" nothing to do.
        if (fields[0] == "res")
            unload_ = true;
        else if (fields[0] != "gc")
            Command::AddOption(fields);
    }
    // "res" only leaves a mark while options are read; the unloading itself waits until the
    // command starts.
    void Start() override {
        Command::Start();
        if (unload_) Stage().UnloadAssets();
    }

private:
    Command& GenericCommon() override { return Variables().BankCommand(Type::Bg, 0); }

    bool unload_ = false;
};
DVN_COMMAND("system", DvnSystem);

}  // namespace
}  // namespace dvn
