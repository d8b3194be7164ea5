#pragma once

#include "stage/controller/base_controller.h"
#include "stage/dvn/tween.h"
#include "stage/dvn/words.h"

namespace dvn {

using orsol::controller::Channel;

class Command;
class DvnObjectController;
class DvnTransform;
class VariableData;

/// One setting of a command, made from an option line. Its command shares it with whoever still works for it, such as
/// a running load, so it may outlive its command and its script; it refers to both only weakly.
///
/// `Boot` runs when the line is read and `Start` when its block starts. `Update` then runs every frame until `Finish`,
/// and the block is held while `Next` is false. Any of them may throw `ScriptError`.
class OptionCommand : public engine::Tracked, public std::enable_shared_from_this<OptionCommand> {
public:
    explicit OptionCommand(OptionType type) : type_(type) {}

    /// Keeps the fields as `Oicmds` and reads them with `AddOption`.
    virtual void Boot(const Words& fields);
    /// Reads keys, from the option's own line and from each "-" line after it.
    virtual void AddOption(const Words&) {}
    /// After `Boot`. The command that holds the option need not be its common.
    virtual void OnAttached(Command& /*holder*/) {}
    virtual void Start() {}
    virtual void Update(float /*deltaTime*/) {}
    virtual bool Next() { return !Wait; }
    virtual bool Finish() { return Next(); }
    /// The command is dropped or the script stopped. Also called on an option that never started.
    virtual void Delete() {}
    /// A "#storage" line named this option.
    virtual void RunningOperation(const Words&) {}

    OptionType GetType() const { return type_; }
    const Words& Oicmds() const { return fields_; }
    const SourcePosition& Position() const { return position_; }

    /// Names the command whose object the option acts on.
    void SetCommon(Command& common);
    /// Empty once that command is gone, and for an option that code made without one.
    Handle<Command> Common() const;
    /// The object's address; it stays known after the command is gone.
    Type ObjectType() const { return objectType_; }
    int Bank() const;
    /// Fails the option's script. The dialog shows also when that script is gone by now.
    void SetError(const std::string& code, const std::string& text);

    /// Set by "wait" and "lwait"; the option clears it when its work is done.
    bool Wait = false;

protected:
    VariableData& Variables() const;
    DvnObjectController& Stage() const;
    /// The common command's view of the object's transform.
    DvnTransform& Transform() const;
    /// Empty when the bank holds nothing.
    Handle<orsol::controller::BaseController> Object() const;
    /// The object, which must be a `T`.
    template <class T>
    T& ObjectAs() const {
        const auto object = Object().As<T>();
        if (!object) ThrowWrongObject();
        return *object;
    }
    template <class T>
    Ref<T> Self() {
        return std::static_pointer_cast<T>(shared_from_this());
    }

private:
    [[noreturn]] void ThrowWrongObject() const;

    OptionType type_;
    Words fields_;
    SourcePosition position_;
    Handle<Command> common_;
    Handle<VariableData> variables_;
    Type objectType_ = Type::Message;
    int bank_ = 0;
};

/// Does its work in `Boot` or `Start` and never holds the script.
class InstantOption : public OptionCommand {
public:
    using OptionCommand::OptionCommand;
    bool Next() override { return true; }
};

/// Moves something until it is done, or until a newer command takes that over: then it stops there, and counts as
/// finished.
class MovingOption : public OptionCommand {
public:
    using Claim = Kp::Ownership::Claim;
    using OptionCommand::OptionCommand;

    void Update(float deltaTime) final;
    bool Finish() override { return !moving_; }

protected:
    /// What it moves is taken over when it starts. Without anything to move it is finished.
    void Begin(Claim claim);
    /// Empty when the bank is.
    Claim TakeOver(Channel channel) const;
    /// Returns whether it goes on.
    virtual bool Step(float deltaTime) = 0;
    virtual void OnOvertaken() {}
    /// Whether it has begun, and neither ended nor been overtaken.
    virtual bool IsMoving() const { return !!claim_; }

private:
    Claim claim_;
    bool moving_ = false;
};

/// Moves a value along a tween, and reads the keys "ease", "loop" and "stop".
class EaseOptionCommon : public MovingOption {
public:
    /// The position, the rotation and the scale keep their curve and their looping for the next option.
    EaseOptionCommon(OptionType type, Channel channel) : MovingOption(type), channel_(channel) {}

    void AddOption(const Words& fields) override;

protected:
    /// Shows the value at `progress`, 0 to 1.
    virtual void Apply(float progress) = 0;
    /// Takes over what it moves, and shows the tween's start. A value that is set at once never loops.
    void Run(float time, bool atOnce = false);
    /// The same, but it stays at its start if the line said "stop".
    void RunUnlessStopped(float time);
    const Tween& GetTween() const { return tween_; }

private:
    bool Step(float deltaTime) override;
    /// For an option that moves no channel of an object.
    virtual Claim Take() { return TakeOver(channel_); }

    Channel channel_;
    Tween tween_{0, 1, 0};
    std::vector<Words> lines_;
};

/// A line of the option tables; see the two macros below.
struct OptionWord {
    using Factory = Ref<OptionCommand> (*)();
    /// Without a command type the word is generic: every object command takes it.
    OptionWord(std::optional<Type> command, std::string word, Factory make);
    /// Null when the table has no such word.
    static Factory Find(std::optional<Type> command, const std::string& word);
};

}  // namespace dvn

#define DVN_OPTION_WORD(command, word, ...)                              \
    static const ::dvn::OptionWord ENGINE_JOIN(optionWord, __COUNTER__)( \
        command, word, []() -> Ref<::dvn::OptionCommand> { return MakeRef<__VA_ARGS__>(); })
/// In the option's source file: `DVN_OPTION(Camera, "fov", Fov);` gives commands of that type an option word.
#define DVN_OPTION(command, word, Class) DVN_OPTION_WORD(::dvn::Type::command, word, Class)
#define DVN_GENERIC_OPTION(word, Class) DVN_OPTION_WORD(std::nullopt, word, Class)
