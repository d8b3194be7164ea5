/*
 * Keeps the table of command words and runs a command through its options. Words register
 * themselves during static initialisation, and Find looks them up by name or by object type. A
 * command is first given its variables, then collects options through AddOption and Attach, and
 * from Start on passes updates and questions about progress to them. Transform commands also read
 * the stage object's current pose, which options can build on.
 */
#include "stage/dvn/command.h"

#include "stage/dvn/adv_info.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

auto& CommandTable() {
    // A local static is created on first use, so registrations from other source files find it
    // ready whatever their order of initialisation.
    static std::unordered_map<std::string, const CommandWord*> table;
    return table;
}

bool HasBankCommand(Type type) { return type == Type::Chara || type == Type::Bg || type == Type::Camera; }

}  // namespace

CommandWord::CommandWord(std::string word, std::optional<Type> type, Factory factory)
    : objectType(type), make(factory) {
    // A word that is already registered keeps its first entry, as emplace does not overwrite.
    CommandTable().emplace(std::move(word), this);
}

const CommandWord* CommandWord::Find(const std::string& word) {
    const auto entry = CommandTable().find(word);
    return entry == CommandTable().end() ? nullptr : entry->second;
}

const CommandWord* CommandWord::Find(Type objectType) {
    for (const auto& [word, entry] : CommandTable())
        if (entry->objectType == objectType) return entry;
    return nullptr;
}

void Command::SetVariableData(VariableData& variables) {
    variables_ = variables;
    line_ = variables.Position;
    // Comes last because an override may reach the stage through variables_.
    ReLoad();
}

VariableData& Command::Variables() const { return *variables_; }
DvnObjectController& Command::Stage() const { return variables_->Controller(); }

void Command::AddOption(const Words& fields) {
    // The type's own options get the fields as written; variables are replaced just for the
    // generic ones below.
    if (const auto make = OptionWord::Find(type_, fields[0])) return Attach(make(), *this, fields);

    Words substituted = fields;
    for (auto& field : substituted) AdvInfo::ReplaceScriptVariable(Variables(), field);
    auto make = OptionWord::Find(std::nullopt, substituted[0]);
    if (!make) {
        Variables().SetError("6700", "Not Option");
        // An unknown word is reported and then handled as "init", so that there is still an option
        // to make.
        make = OptionWord::Find(std::nullopt, "init");
    }
    Attach(make(), GenericCommon(), substituted);
}

void Command::AddSubOption(const Words& fields) {
    if (options_.empty()) throw ScriptError("\"-\" follows no option");
    options_.back()->AddOption(fields);
}

void Command::AddInlineOption(const Words& fields, int first) {
    // With first at 2, "bg 0" has nothing left to read, while further fields become an option.
    if (fields.size() > first) AddOption(fields.From(first));
}

void Command::Attach(Ref<OptionCommand> option, Command& common, const Words& fields) {
    option->SetCommon(common);
    // Boot runs before the option is stored, so a line that throws leaves no half-read option
    // behind.
    option->Boot(fields);
    options_.push_back(option);
    option->OnAttached(*this);
}

void Command::MarkWait() {
    Wait = true;
    for (const auto& option : options_) option->Wait = true;
}

void Command::Start() {
    for (const auto& option : options_) {
        // Moves the variables to the option's own line before it acts, as options of one command
        // stand on different lines.
        variables_->BeginLine(option->Position());
        option->Start();
    }
    Wait = false;
}

void Command::Update(float deltaTime) {
    for (const auto& option : options_) {
        if (option->Finish()) continue;
        variables_->BeginLine(option->Position());
        option->Update(deltaTime);
    }
}

bool Command::Next() {
    // Without options this depends on Wait alone, since all_of holds for an empty list.
    return !Wait && std::ranges::all_of(options_, [](const auto& option) { return option->Next(); });
}

bool Command::OptionsFinished() {
    return std::ranges::all_of(options_, [](const auto& option) { return option->Finish(); });
}

bool Command::Finish() { return Next() && OptionsFinished(); }

void Command::Delete() {
    for (const auto& option : options_) option->Delete();
}

DvnTransform::DvnTransform(Type type, int bank) : Command(type, bank) {
    const int count = BankCount(type);
    // A type with three banks accepts 0 to 2; a count of zero or less means no check.
    if (count > 0 && (bank < 0 || bank >= count)) throw ScriptError("{0} has no bank {1}", type, bank);
}

void DvnTransform::ReLoad() {
    if (!HasBankCommand(GetType()) && GetType() != Type::Template && GetType() != Type::Unique) return;
    const auto object = Stage().GetController(Bank, GetType());
    if (!object) return;
    // Takes the shake's offset out, so that a move begun during a shake does not make it
    // permanent: 10.2 with a shake of 0.2 reads as 10.
    Position = object->GetPosition() - object->Shaken.Position;
    Euler = object->GetEulerRotation() - object->Shaken.Euler;
    Scale = object->GetScale();
}

Command& DvnTransform::GenericCommon() {
    return HasBankCommand(GetType()) ? Variables().BankCommand(GetType(), Bank) : *this;
}

}  // namespace dvn
