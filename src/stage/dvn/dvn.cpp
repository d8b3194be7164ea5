/*
 * Resets the stage as a whole and lets screens wait for scripts. Both resets of the manager first
 * clear the shared data and stop the scripts, and only then touch the registry, so no script runs
 * on a stage that is being cleared. The loading of the common scripts and the two waits are
 * coroutines that look again once a frame; the waits turn a script's state into true or, on
 * failure, false.
 */
#include "stage/dvn/dvn.h"

#include "app/scene_control_helper.h"
#include "net/dialog_util.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"

namespace dvn {
namespace {

// A screen that is being left must not take the stop of its script for the end, and go on with half a stage.
bool IsHeld() {
    // Existing is used because Instance would make a new stage just to answer this question.
    const auto manager = DvnManager::Existing();
    return manager && manager->VdnScript()->Held;
}

}  // namespace

ENGINE_COMPONENT(DvnManager);

void DvnManager::Bind(Fields& f) {
    f("runner", runner_);
    f("registry", registry_);
    f("startScript", startScript_);
}

void DvnManager::OnStart() {
    if (!startScript_.empty()) runner_->AddStartScript(startScript_);
}

void DvnManager::SceneChangeInit() {
    Data.Init();
    runner_->Remove();
    registry_->ForgetTweens();
}

void DvnManager::Init() {
    SceneChangeInit();
    registry_->Init();
}

void DvnManager::RemoveAll() {
    SceneChangeInit();
    registry_->Remove();
}

std::string DvnManager::GetDvnActiveListString() const {
    std::string text;
    for (const auto& script : runner_->GetAllDvnScript()) {
        const auto& path = script->ScriptFullPath();
        // Only the last part of the path is shown: "Gacha/detail" becomes "/detail". A path
        // without a slash is shown whole, since npos + 1 is 0.
        text += "/" + path.substr(path.rfind('/') + 1) + "\n";
        for (const auto& command : script->GetStackCommand()) {
            text += Format("{0} to ", command->GetType());
            for (const auto& option : command->OptionCommons()) text += Format("{0}/", option->GetType());
            text += "\n";
        }
    }
    return text;
}

Task<bool> LoadCommonScripts() {
    constexpr auto kPath = AdvInfo::COMMON_SCRIPT_PATH;
    const auto packs = Kp::AssetPackManager::Instance();
    packs->Load(kPath, nullptr, true);
    const auto pack = packs->GetResult(kPath);
    while (!pack->IsDone) co_await engine::NextFrame();
    if (pack->Error.empty()) {
        pack->IsDispose = false;
        Stage().SetCommonData(pack);
        co_return true;
    }
    packs->Dispose(kPath);
    DialogUtil::ShowNetworkErrorDialog("エラー", "通信状態を見直してください。\nnCode:c10");
    // The dialog's only button changes the scene.
    co_await engine::Until(SceneControlHelper::IsLoading);
    co_return false;
}

// Failure has to be checked beside the end, because a failed script is not stepped any more and
// would be waited for forever. The Ref is taken by value, which keeps the script alive across the
// waits.
Task<bool> WaitEnd(Ref<DvnMain> script) {
    while (IsHeld() || (!script->IsEnd() && !script->IsFailed())) co_await engine::NextFrame();
    co_return !script->IsFailed();
}

Task<bool> WaitFinish(Ref<DvnMain> script) {
    while (IsHeld() || (!script->IsFinish() && !script->IsFailed())) co_await engine::NextFrame();
    co_return !script->IsFailed();
}

}  // namespace dvn
