/*
 * Keeps the list of running scripts and steps it once per update. The starting methods create a
 * script on the host, load it from a path or a text, and append it to the list. The update walks
 * the list in order and afterwards drops the scripts that report themselves finished.
 */
#include "stage/dvn/dvn_script.h"

#include "stage/dvn/dvn_object_controller.h"

namespace dvn {

ENGINE_COMPONENT(DvnScript);

void DvnScript::Bind(Fields& f) { f("host", host_); }

Ref<DvnMain> DvnScript::AddStartScript(const std::string& scriptPath, Arguments args, Ref<VariableData> variables) {
    const auto script = CreateDvnMain(std::move(variables));
    script->Init(scriptPath, std::move(args));
    return AddScript(script);
}

Ref<DvnMain> DvnScript::AddStartScript(const std::string& scriptName, std::string_view text, Arguments args,
                                       Ref<VariableData> variables) {
    const auto script = CreateDvnMain(std::move(variables));
    script->Init(scriptName, text, std::move(args));
    return AddScript(script);
}

Ref<DvnMain> DvnScript::CreateDvnMain(Ref<VariableData> variables) const {
    return MakeRef<DvnMain>(*host_, std::move(variables));
}

Ref<DvnMain> DvnScript::AddScript(Ref<DvnMain> script) {
    // Compares the script objects and not their paths, so two scripts of one path may run side by
    // side, while the same object is never stepped twice in a pass.
    if (std::ranges::find(scripts_, script) == scripts_.end()) scripts_.push_back(script);
    return script;
}

Ref<DvnMain> DvnScript::GetScript(std::string_view name) const {
    const auto found = std::ranges::find(scripts_, name, &DvnMain::ScriptFullPath);
    return found == scripts_.end() ? nullptr : *found;
}

void DvnScript::Pause(bool pause) {
    for (const auto& script : scripts_) script->SetPause(pause);
}

void DvnScript::Remove() {
    // The member is emptied before the first `RemoveAll`, so a pass that is under way ends at its
    // next size check.
    for (const auto& script : std::exchange(scripts_, {})) script->RemoveAll();
}

void DvnScript::OnUpdate() {
    engine::WorkLimit pass(VariableData::kMostSeconds);
    // A step may start scripts, which run in this same pass, or empty the list.
    for (std::size_t i = 0; i < scripts_.size() && !Held && !pass.IsOver(); ++i) {
        // A copy of the reference, for the step may empty or regrow the list while this script is
        // still running.
        const auto script = scripts_[i];
        script->Update();
    }
    std::erase_if(scripts_, [](const auto& script) { return script->IsFinish(); });
}

}  // namespace dvn
