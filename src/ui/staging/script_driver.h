#pragma once

#include "engine/engine.h"
#include "stage/dvn/words.h"

namespace engine {
class Image;
}

namespace dvn {
class DvnMain;
class VariableData;
}  // namespace dvn

/// Base of the components that stage a screen. It keeps the script that it started last and stops it with the scene.
class ScriptDriver : public Component {
protected:
    static constexpr const char* kEmptyStage = "Init/init_common_scene";

    /// The script before it runs on, if it has not finished.
    void StartScript(const std::string& path, dvn::Arguments args = {}, Ref<dvn::VariableData> variables = nullptr);
    void StopScript();
    /// Stops the script before it.
    void ReplaceScript(const std::string& path, dvn::Arguments args);

    /// Wait for the script's last line, or for its last commands too. False when it failed or a scene change cut it
    /// short: nothing more should then be staged.
    Task<bool> WaitEnd() const;
    Task<bool> WaitFinish() const;

    /// Lets the bar follow the script's $num0.
    void ShowProgress(Handle<engine::Image> bar);

    /// Absent before the first start.
    const Ref<dvn::DvnMain>& Script() const { return script_; }

    void OnDestroy() override { StopScript(); }

private:
    Ref<dvn::DvnMain> script_;
};

/// The bank, id and costume of a member, which staging scripts take as their first three arguments.
namespace StagedMember {

inline constexpr int kChosenBank = 0, kPartnerBank = 1;

/// The first home character; until the home screen has chosen one, the player's first member.
dvn::Arguments Partner();
dvn::Arguments Chosen(int charaId);
int PartnerId();

}  // namespace StagedMember
