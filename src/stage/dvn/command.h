#pragma once

#include "stage/dvn/option.h"

namespace dvn {

/// One command line of a script, with its options. The interpreter owns it and drives it as described at
/// `OptionCommand`; it refers to its script's variables only weakly.
class Command : public engine::Tracked {
public:
    explicit Command(Type type, int bank = 0) : Bank(bank), type_(type) {}

    /// Reads the command's own line.
    virtual void Boot(const Words&) {}
    /// Reads an option line: a word of this type's own table, or else of the generic one.
    virtual void AddOption(const Words& fields);
    /// Hands a "-" line to the last option.
    virtual void AddSubOption(const Words& fields);
    /// Starts the options. From here on only they hold the script, unless an override sets `Wait` again.
    virtual void Start();
    virtual void Update(float deltaTime);
    virtual bool Next();
    virtual bool Finish();
    virtual void Delete();
    /// Re-reads the object's transform.
    virtual void ReLoad() {}

    /// Marks the command and its options as waiting.
    void MarkWait();
    /// Points the option at `common`, lets it read the line, and holds it from now on.
    void Attach(Ref<OptionCommand> option, Command& common, const Words& fields);
    const std::vector<Ref<OptionCommand>>& OptionCommons() const { return options_; }

    Type GetType() const { return type_; }
    void SetVariableData(VariableData& variables);
    VariableData& Variables() const;
    DvnObjectController& Stage() const;
    const SourcePosition& Line() const { return line_; }

    int Bank;
    /// While set, the command itself holds the script.
    bool Wait = false;

protected:
    /// The command that generic options act through.
    virtual Command& GenericCommon() { return *this; }
    /// Reads the fields from `first` on, if there are any, as an option line.
    void AddInlineOption(const Words& fields, int first);
    bool OptionsFinished();

private:
    Type type_;
    Handle<VariableData> variables_;
    SourcePosition line_;
    std::vector<Ref<OptionCommand>> options_;
};

/// A command of the form "word bank [option…]" that addresses a stage object, and its view of that object's transform.
class DvnTransform : public Command {
public:
    /// Throws `ScriptError` for a bank outside the type's table.
    DvnTransform(Type type, int bank);

    void Boot(const Words& fields) override { AddInlineOption(fields, 2); }
    /// Characters, backgrounds, cameras, templates and unique models are read back; the others keep their values.
    void ReLoad() override;

    Vec3 Position{0}, Euler{0}, Scale{1};

protected:
    /// For characters, backgrounds and cameras, the script's lasting command of that bank.
    Command& GenericCommon() override;
};

/// A line of the command table; see the two macros below.
struct CommandWord {
    using Factory = Ref<Command> (*)(int bank);
    /// With an object type, field 1 of the line is the bank, and "all" can make the command too.
    CommandWord(std::string word, std::optional<Type> objectType, Factory make);
    /// Null when unknown.
    static const CommandWord* Find(const std::string& word);
    static const CommandWord* Find(Type objectType);

    std::optional<Type> objectType;
    Factory make;
};

}  // namespace dvn

/// In the command's source file: `DVN_COMMAND("click", Click);`
#define DVN_COMMAND(word, Class)                                           \
    static const ::dvn::CommandWord ENGINE_JOIN(commandWord, __COUNTER__)( \
        word, std::nullopt, [](int) -> Ref<::dvn::Command> { return MakeRef<Class>(); })
/// `DVN_OBJECT_COMMAND("bg", Bg, DvnTransform);` The class is constructed from the type and the bank.
#define DVN_OBJECT_COMMAND(word, type, Class)                              \
    static const ::dvn::CommandWord ENGINE_JOIN(commandWord, __COUNTER__)( \
        word, ::dvn::Type::type,                                           \
        [](int bank) -> Ref<::dvn::Command> { return MakeRef<Class>(::dvn::Type::type, bank); })
