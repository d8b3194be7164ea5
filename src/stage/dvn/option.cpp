/*
 * Maps option words to factories, and gives options their address, their error reporting and their
 * movement over time. `SetCommon` ties an option to a command and copies its type and bank, so the
 * object can still be found once the command is gone. A moving option holds a claim on what it
 * moves, and each update steps it until the step reports the end or the claim is lost. Eased
 * options supply that step from a tween.
 */
#include "stage/dvn/option.h"

#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

auto& OptionTable(std::optional<Type> command) {
    // Local to the function, so it is built on first use: the static `OptionWord` objects of other
    // source files may register before this file's own statics exist.
    static std::map<std::optional<Type>, std::unordered_map<std::string, OptionWord::Factory>> tables;
    return tables[command];
}

void ReadKeys(const Words& fields, Tween& tween) {
    // Field 0 is skipped, and each key moves `at` on over its values: with "ease" at 1 the curve
    // is read from 2 and the search resumes at 3. Only a true "loop" is followed by a loop type.
    for (int at = 1; at < fields.size(); ++at) {
        if (fields[at] == "ease") {
            tween.AddEaseType(fields.Enum<Tween::EaseType>(++at));
        } else if (fields[at] == "loop") {
            const bool loop = fields.Bool(++at);
            tween.AddLoop(loop).AddType(loop ? fields.Enum<Tween::LoopType>(++at) : Tween::LoopType::MOVE);
        } else if (fields[at] == "stop") {
            tween.Stop().AddType(Tween::LoopType::MOVE);
        }
    }
}

}  // namespace

OptionWord::OptionWord(std::optional<Type> command, std::string word, Factory make) {
    OptionTable(command).emplace(std::move(word), make);
}

OptionWord::Factory OptionWord::Find(std::optional<Type> command, const std::string& word) {
    const auto& table = OptionTable(command);
    const auto entry = table.find(word);
    return entry == table.end() ? nullptr : entry->second;
}

void OptionCommand::Boot(const Words& fields) {
    fields_ = fields;
    AddOption(fields);
}

void OptionCommand::SetCommon(Command& common) {
    common_ = common;
    variables_ = common.Variables();
    position_ = variables_->Position;
    objectType_ = common.GetType();
    bank_ = common.Bank;
}

Handle<Command> OptionCommand::Common() const { return common_; }
// The living command goes first, since its bank may change after `SetCommon`; the copy serves once
// it is gone.
int OptionCommand::Bank() const { return common_ ? common_->Bank : bank_; }
VariableData& OptionCommand::Variables() const { return *variables_; }
DvnObjectController& OptionCommand::Stage() const { return variables_ ? variables_->Controller() : dvn::Stage(); }

void OptionCommand::SetError(const std::string& code, const std::string& text) {
    // Stands in for the variables of a script that is gone, so the error can still be raised.
    VariableData orphaned(Stage());
    auto& variables = variables_ ? *variables_ : orphaned;
    // Points the error at this option's own line, as the script may have read on since.
    variables.Position = position_;
    variables.SetError(code, text);
}

DvnTransform& OptionCommand::Transform() const {
    const auto transform = common_.As<DvnTransform>();
    if (!transform) ThrowWrongObject();
    return *transform;
}

Handle<orsol::controller::BaseController> OptionCommand::Object() const {
    return Stage().GetController(Bank(), objectType_);
}

void OptionCommand::ThrowWrongObject() const {
    throw ScriptError("{0} {1} holds nothing that takes \"{2}\"", objectType_, Bank(), fields_.TextOrEmpty(0));
}

void MovingOption::Begin(Claim claim) {
    claim_ = std::move(claim);
    moving_ = true;
}

MovingOption::Claim MovingOption::TakeOver(Channel channel) const {
    const auto object = Object();
    return object ? object->TakeOver(channel) : Claim();
}

void MovingOption::Update(float deltaTime) {
    // An empty claim means that nothing was there to move or that a newer command took it. Either
    // way the option ends without another step, and `OnOvertaken` runs after the wait is cleared.
    const bool owns = IsMoving();
    if (owns && Step(deltaTime)) return;
    moving_ = Wait = false;
    claim_ = {};
    if (!owns) OnOvertaken();
}

void EaseOptionCommon::AddOption(const Words& fields) {
    ReadKeys(fields, tween_);
    lines_.push_back(fields);
}

void EaseOptionCommon::Run(float time, bool atOnce) {
    if (const auto object = channel_ <= Channel::Scale ? Object() : nullptr) {
        // Only now, for an "init" of the same block forgets what was kept.
        tween_ = object->LastTween(channel_);
        // The kept tween has just replaced what `AddOption` read, so the lines are read again on
        // top of it: a line without "ease" goes on with the object's last curve.
        for (const auto& line : lines_) ReadKeys(line, tween_);
        object->LastTween(channel_) = tween_;
    }
    // Comes after the tween is stored, so an instant move does not wipe the looping kept for the
    // next option.
    if (atOnce) tween_.AddLoop(false).AddType(Tween::LoopType::MOVE);
    tween_.ReTarget(0, 1, time);
    Begin(Take());
    Update(0);
}

void EaseOptionCommon::RunUnlessStopped(float time) {
    // Only the duration changes here: there is no retargeting, and the object's last tween is
    // neither read nor stored.
    tween_.SetDuration(time);
    Begin(Take());
    Update(0);
}

bool EaseOptionCommon::Step(float deltaTime) {
    tween_.Update(deltaTime);
    // Applied before the check for the end, so the last value is shown too.
    Apply(tween_.Now());
    return tween_.IsActive();
}

}  // namespace dvn
