#include "stage/dvn/option.h"

#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn {
namespace {

auto& OptionTable(std::optional<Type> command) {
    static std::map<std::optional<Type>, std::unordered_map<std::string, OptionWord::Factory>> tables;
    return tables[command];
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
int OptionCommand::Bank() const { return common_ ? common_->Bank : bank_; }
VariableData& OptionCommand::Variables() const { return *variables_; }
DvnObjectController& OptionCommand::Stage() const { return variables_ ? variables_->Controller() : dvn::Stage(); }

void OptionCommand::SetError(const std::string& code, const std::string& text) {
    VariableData orphaned(Stage());
    auto& variables = variables_ ? *variables_ : orphaned;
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

void EaseOptionCommon::Boot(const Words& fields) {
    const auto object = channel_ == TweenType::NONE ? nullptr : Object();
    tween_ = object ? object->GetTransformTween(static_cast<int>(channel_)) : MakeRef<Tween>(0.f, 1.f, 0.f);
    run_ = tween_->Run();
    OptionCommand::Boot(fields);
}

void EaseOptionCommon::AddOption(const Words& fields) {
    for (int at = 1; at < fields.size(); ++at) {
        if (fields[at] == "ease") {
            tween_->AddEaseType(fields.Enum<Tween::EaseType>(++at));
        } else if (fields[at] == "loop") {
            const bool loop = fields.Bool(++at);
            tween_->AddLoop(loop);
            if (loop) tween_->AddType(fields.Enum<Tween::LoopType>(++at));
        } else if (fields[at] == "stop") {
            tween_->Stop();
        }
    }
}

void EaseOptionCommon::ReTween(float time) {
    run_ = tween_->ReTarget(0, 1, time).Run();
    endShown_ = false;
}

void EaseOptionCommon::Update(float deltaTime) {
    tween_->Update(deltaTime);
    if (OwnsTween()) Apply(tween_->Now());
    endShown_ = !tween_->IsActive();
    if (endShown_) Wait = false;
}

// An older option may step the shared tween to its end; the newest one must still show its last value.
bool EaseOptionCommon::Finish() { return !tween_->IsActive() && (endShown_ || !OwnsTween()) && Next(); }

}  // namespace dvn
