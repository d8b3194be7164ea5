/*
 * Keeps one running stage script per driver and lets screens start, replace and await it. script_
 * is the shared state: StartScript sets it, and the waits and the progress bar work on whichever
 * script it holds when they are called. The staged member functions build script arguments from a
 * character and the costume it wears.
 */
#include "ui/staging/script_driver.h"

#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "engine/ui/graphic.h"
#include "stage/dvn/dvn.h"

namespace {

using Waiter = Task<bool> (*)(Ref<dvn::DvnMain>);

Task<bool> WaitUndisturbed(Ref<dvn::DvnMain> script, Waiter wait) {
    const bool succeeded = co_await wait(script);
    // A script that ended normally still counts as failed if it is paused while a scene is
    // loading, so callers do not carry on in a scene being left.
    co_return succeeded && !(script->Pause() && SceneControlHelper::IsLoading());
}

Ref<OrsolResponse::UserChara> PartnerChara() {
    // The first home character wins; without one, the first owned character is taken.
    if (!GameData::homeChara.empty()) return GameData::homeChara.front()->homeChara;
    return GameData::userCharaList.Find([](const auto& chara) { return chara->possessionFlag != 0; });
}

dvn::Arguments ArgumentsOf(int bank, const Ref<OrsolResponse::UserChara>& chara) {
    return dvn::Args(bank, chara->charaId, chara->equippedCostumeId);
}

}  // namespace

void ScriptDriver::StartScript(const std::string& path, dvn::Arguments args, Ref<dvn::VariableData> variables) {
    script_ = dvn::Scripts().AddStartScript(path, std::move(args), std::move(variables));
}

void ScriptDriver::StopScript() {
    if (script_) script_->RemoveAll();
}

void ScriptDriver::ReplaceScript(const std::string& path, dvn::Arguments args) {
    StopScript();
    StartScript(path, std::move(args));
}

Task<bool> ScriptDriver::WaitEnd() const { return WaitUndisturbed(script_, dvn::WaitEnd); }

Task<bool> ScriptDriver::WaitFinish() const { return WaitUndisturbed(script_, dvn::WaitFinish); }

// Needs a started script. The bar keeps following that script's variables even after
// ReplaceScript.
void ScriptDriver::ShowProgress(Handle<engine::Image> bar) {
    engine::Watch(
        this, [variables = script_->VariableData()] { return variables->ValueFloat[0]; },
        [bar](float progress) { bar->fillAmount = progress; });
}

namespace StagedMember {

dvn::Arguments Partner() { return ArgumentsOf(kPartnerBank, PartnerChara()); }

dvn::Arguments Chosen(int charaId) { return ArgumentsOf(kChosenBank, CharaUtil::GetUserChara(charaId)); }

int PartnerId() { return PartnerChara()->charaId; }

}  // namespace StagedMember
