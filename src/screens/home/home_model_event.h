#pragma once

#include "app/now_loading.h"
#include "stage/dvn/touch_event_data.h"
#include "ui/staging/script_driver.h"

namespace Orsol::UI {
class HideCanvasGroup;
}

/// Stages the home screen. It opens the loading overlay when it is created, and closes it once the room stands.
/// While the player idles it lets the members stir, and in the end fades out every `HideCanvasGroup` of the scene.
class HomeModelEvent : public ScriptDriver {
public:
    static constexpr float TIME_LEAVE_REACTION = 15, TIME_HIDE = 30;

    /// Stages the room and then `GameData::homeChara`, from bank 1 on. `script` is the scripts' folder, or empty for
    /// the usual one; `scriptOption` holds arguments apart by commas.
    void LoadStart(const std::string& script, const std::string& scriptOption);
    /// Ignored while a home script runs.
    void HomeTapEvent(int bank, dvn::TouchEventData::Pos pos);
    /// Once everyone is staged, starts their greeting and counts the visit.
    Routine HomeStartScript();
    void HomeStart() { StartRoutine(HomeStartScript()); }

    static bool IsHomeLight();
    /// Ends in a slash.
    std::string HomeDvnPath() const { return scriptRoot_ + (IsHomeLight() ? "Light/" : "/"); }

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    static constexpr const char* kDefaultRoot = "Home";

    Routine StageEveryone();
    /// The home scripts share one set of variables.
    void Continue(const std::string& name, dvn::Arguments args);

    std::vector<Handle<Orsol::UI::HideCanvasGroup>> hides_;
    /// Lifts the overlay if the scene is left before it is ready.
    std::optional<NowLoading::Guard> loading_;
    std::string scriptRoot_ = kDefaultRoot;
    dvn::Arguments scriptOption_;
    bool loaded_ = false;
    float timeLeaveReaction_ = 0, timeHide_ = 0;
};
