/*
 * Holds the state that a script's lines work on and the means to stop it. BeginStep starts a time
 * allowance; BeginLine then records the position that SetError logs and checks that allowance.
 * Bank commands are owned here and kept for reuse, while stored commands are only watched through
 * handles.
 */
#include "stage/dvn/variable_data.h"

#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"
#include "stage/dvn/dvn_object_controller.h"

namespace dvn {
namespace {

// From the last "_" but one; the dialog repeats it so that the end of a long asset name can be read.
std::string Tail(const std::string& text) {
    // For "chara_body_001_02" the last "_" stands before "02", and the one before it gives
    // "_001_02". With fewer than two the result is empty. An underscore at 0 must return early,
    // since last - 1 would wrap round and the search would find the same one again.
    const auto last = text.rfind('_');
    if (last == std::string::npos || last == 0) return {};
    const auto before = text.rfind('_', last - 1);
    return before == std::string::npos ? std::string() : text.substr(before);
}

}  // namespace

VariableData::VariableData(DvnObjectController& controller)
    : DownloadScriptDic(MakeRef<std::map<std::string, Ref<engine::AssetSource>>>()), controller_(controller) {
    Value.fill("0");
}

DvnObjectController& VariableData::Controller() const { return *controller_; }

void VariableData::SetError(const std::string& errorCode, const std::string& errorStr) {
    error_ = true;
    errorText_ = errorStr;
    Log::Error("{0}: script error {1}: {2}", Position.ToString(), errorCode, errorStr);
    controller_->Error(errorCode, "通信エラー：a" + errorStr + Tail(errorStr));
}

void VariableData::BeginStep() { step_.emplace(kMostSeconds, kMostSecondsOfLine); }

void VariableData::BeginLine(const SourcePosition& line) {
    Position = line;
    // Position is already set, so after this throw it names the line that was about to begin.
    // Without an earlier BeginStep there is no limit.
    if (step_ && step_->IsOver()) throw ScriptError("the script holds the game up");
}

void VariableData::AdoptError(const VariableData& failed) {
    error_ = true;
    errorText_ = failed.errorText_;
}

std::string VariableData::FullPath(std::string_view path) const {
    return path.starts_with('/') ? ScriptPath + std::string(path) : std::string(path);
}

DvnTransform& VariableData::BankCommand(Type type, int bank) {
    auto& command = bankCommands_[{type, bank}];
    if (!command) {
        command = MakeRef<DvnTransform>(type, bank);
        command->SetVariableData(*this);
    }
    return *command;
}

void VariableData::AddStorageCommand(Command& command) {
    // Empty handles are dropped only here, so a search of the list must still skip them.
    std::erase_if(storage_, [](const auto& stored) { return !stored; });
    storage_.emplace_back(command);
}

Ref<OptionCommand> VariableData::GetStorageOptionCommand(Type type, int bank, OptionType optionType) const {
    for (const auto& command : storage_) {
        if (!command || command->GetType() != type || command->Bank != bank) continue;
        for (const auto& option : command->OptionCommons())
            if (option->GetType() == optionType) return option;
    }
    return nullptr;
}

void VariableData::Destroy() {
    if (const auto packs = Kp::AssetPackManager::Existing())
        for (const auto& [key, pack] : *DownloadScriptDic) packs->Dispose(AdvInfo::PackPath(key));
    DownloadScriptDic->clear();
    storage_.clear();
}

}  // namespace dvn
