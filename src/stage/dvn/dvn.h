#pragma once

/// What a screen needs to stage itself with scripts:
///
///     if (!co_await dvn::Run("Gacha/detail", dvn::Args(0, charaId, costumeId))) co_return;
///     dvn::Stage().SetVisible(0, dvn::Type::Chara, false);

#include "kp/singleton.h"
#include "stage/dvn/dvn_object_controller.h"
#include "stage/dvn/utility.h"

namespace dvn {

/// The stage that lasts the whole run: the runner, the registry, and what all scripts share.
class DvnManager : public SingletonSceneObject<DvnManager> {
public:
    static constexpr const char* kTemplate = "Stage/DvnManager";

    struct CommonData {
        /// Messages go on by themselves.
        bool Auto = false;
        /// Set by the story player while its UI is hidden, and while the free viewer is in use.
        bool Block = false, Viewer = false;
        /// Told when the first orbit viewer starts and when the last one ends. A reset keeps both.
        Callback<bool> ViewerAction;
        int Viewers = 0;
        /// $common
        int Counter = 0;

        /// While true, taps do not advance messages.
        bool IsNextMessage() const { return Block || Viewer; }
        void Init() { *this = {.ViewerAction = ViewerAction, .Viewers = Viewers}; }
    } Data;

    Handle<DvnScript> VdnScript() const { return runner_; }
    Handle<DvnObjectController> ObjectController() const { return registry_; }

    /// Resets the shared data and stops every script. The stage stays as it is.
    void SceneChangeInit();
    /// The same, then the registry's `Init` or its `Remove`.
    void Init();
    void RemoveAll();
    /// The running scripts with their commands and options, for debugging.
    std::string GetDvnActiveListString() const;

    void Bind(Fields& f) override;

private:
    void OnStart() override;

    Handle<DvnScript> runner_;
    Handle<DvnObjectController> registry_;
    std::string startScript_;
};

/// The manager's parts, borrowed for the current call. They make the stage if there is none yet.
inline DvnObjectController& Stage() { return *DvnManager::Instance()->ObjectController(); }
inline DvnScript& Scripts() { return *DvnManager::Instance()->VdnScript(); }
inline DvnManager::CommonData& SharedData() { return DvnManager::Instance()->Data; }

/// Gives the stage the newest common scripts, until the next call. False once an error box has led to the title.
Task<bool> LoadCommonScripts();

/// Waits until the script has passed its last line or was stopped. False when it failed; the player has then been told.
Task<bool> WaitEnd(Ref<DvnMain> script);
/// The same, waiting for its last commands too.
Task<bool> WaitFinish(Ref<DvnMain> script);
/// Starts a script inside the call; awaiting the result is `WaitFinish`.
inline Task<bool> Run(const std::string& scriptPath, Arguments args = {}, Ref<VariableData> variables = nullptr) {
    return WaitFinish(Scripts().AddStartScript(scriptPath, std::move(args), std::move(variables)));
}

}  // namespace dvn
