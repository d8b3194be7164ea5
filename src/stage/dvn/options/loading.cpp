/*
 * Runs options whose loading is carried out by a stage object. The option hands itself over, and
 * its progress and error fields then tell how the load went. A preset goes on to run the
 * downloaded script as a child, until that ends or fails.
 */
#include "stage/dvn/options/loading.h"

#include "stage/dvn/command.h"
#include "stage/dvn/dvn.h"

namespace dvn::SubBase {

void Loading::Start() {
    LoadPar = 0;
    IsLoadFinish = false;
}

void Loading::MarkLoaded() {
    LoadPar = 1;
    IsLoadFinish = true;
}

void Loading::Fail(const std::string& code, const std::string& text) {
    IsLoadError = true;
    ErrorCode = code;
    SetError(code, text);
}

void ObjectSet::SetDummy(std::string_view name) {
    Common()->Bank = Stage().GetManager(ObjectType())->AddDummy(name, Bank())->Bank;
    // Repeats the binding because the placeholder's bank may differ from the one copied before.
    SetCommon(*Common());
    Common()->ReLoad();
}

void ObjectSet::Start() {
    Loading::Start();
    Stage().GetManager(ObjectType())->Add(Self<ObjectSet>());
}

void PreSet::Update(float) {
    if (scene_ == Scene::PRESET_DOWNLOAD) {
        scene_ = Scene::PRESET_UPDATE;
        StartLoad();
    }
    // Not an `else`, so a load that finishes within `StartLoad` moves on in the same update.
    if (scene_ == Scene::PRESET_UPDATE && IsLoadFinish) {
        scene_ = PresetScript.empty() ? Scene::FINISH : Scene::SCRIPT_UPDATE;
        if (!PresetScript.empty())
            child_ = Stage().Runner().AddStartScript(DownLoad, PresetScript, Args(Bank()), nullptr);
    } else if (scene_ == Scene::SCRIPT_UPDATE && (child_->IsEnd() || child_->IsFailed())) {
        // The child has shown its own dialog.
        if (child_->IsFailed()) Variables().AdoptError(*child_->VariableData());
        Delete();
        scene_ = Scene::FINISH;
    }
    if (scene_ == Scene::FINISH) Wait = false;
}

void PreSet::Abandon() {
    MarkLoaded();
    Delete();
    scene_ = Scene::FINISH;
    Wait = false;
}

void PreSet::Delete() {
    // Clears `child_` first, so a repeated call finds nothing to stop.
    if (const auto child = std::exchange(child_, nullptr)) child->RemoveAll();
}

}  // namespace dvn::SubBase
