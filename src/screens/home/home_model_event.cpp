/*
 * Runs the home scripts one at a time: init on creation, then start for the room, then one for
 * each member. Once all are staged, taps, the greeting and the idle reaction may start scripts as
 * well. If a wait for a script reports failure, the staging stops there and those later scripts
 * stay blocked.
 */
#include "screens/home/home_model_event.h"

#include "app/option_util.h"
#include "data/game_data.h"
#include "stage/dvn/dvn.h"
#include "ui/widgets/animations.h"

ENGINE_COMPONENT(HomeModelEvent);

bool HomeModelEvent::IsHomeLight() { return OptionUtil::IsLight(); }

void HomeModelEvent::OnCreate() {
    loading_.emplace(NowLoading::Mode::Full);
    // LoadStart has not run yet, so this comes from the default folder: Home/init, or
    // HomeLight/init in light mode.
    StartScript(HomeDvnPath() + "init");
    hides_ = engine::Scene::FindComponents<Orsol::UI::HideCanvasGroup>();
}

void HomeModelEvent::LoadStart(const std::string& script, const std::string& scriptOption) {
    scriptRoot_ = script.empty() ? kDefaultRoot : script;
    // Splits "a,b" into two arguments, which both the start and the leave script receive.
    if (!scriptOption.empty()) scriptOption_ = engine::Split(scriptOption, ",");
    StartRoutine(StageEveryone());
}

Routine HomeModelEvent::StageEveryone() {
    const bool emptied = co_await WaitFinish();
    if (!emptied) co_return;
    StartScript(HomeDvnPath() + "start", scriptOption_);
    const bool roomStands = co_await WaitFinish();
    if (!roomStands) co_return;
    // The overlay goes before the members are staged. This also ends the wait in
    // Home::ShowNotices, so notices can open while members are still arriving.
    NowLoading::Instance()->Close();
    dvn::Scripts().AddStartScript("Common/FadeIn");

    // A copy, since the shared list may change while this routine waits between members.
    const auto members = GameData::homeChara.Copy();
    const int shown = IsHomeLight() ? std::min(members.size(), 1) : members.size();
    for (int i = 0; i < shown; ++i) {
        const auto& chara = members[i]->homeChara;
        // Script names count from 0 and banks from 1: the first member gets chara0 and bank 1.
        Continue(Format("chara{0}", i), dvn::Args(i + 1, chara->charaId, chara->equippedCostumeId, members[i]->State));
        const bool staged = co_await WaitFinish();
        if (!staged) co_return;
    }
    loaded_ = true;
}

void HomeModelEvent::Continue(const std::string& name, dvn::Arguments args) {
    Script()->Init(HomeDvnPath() + name, std::move(args));
    dvn::Scripts().AddScript(Script());
}

void HomeModelEvent::HomeTapEvent(int bank, dvn::TouchEventData::Pos pos) {
    // Between two steps of the staging no script runs either.
    if (loaded_ && Script()->IsFinish()) Continue("tap", dvn::Args(bank, pos));
}

Routine HomeModelEvent::HomeStartScript() {
    co_await engine::Until([&] { return loaded_; });
    // Passes the count before this visit, then the banks: a count of 4 with three members gives 4,
    // 1, 2, 3.
    auto args = dvn::Args(GameData::homeSceneCount++);
    for (int bank = 1; bank <= GameData::homeChara.size(); ++bank) args.push_back(engine::ToString(bank));
    Continue("transitionCount", std::move(args));
}

void HomeModelEvent::OnUpdate() {
    // Also while a script runs, or the touch that should bring the interface back would be lost.
    Kp::Touch::Utility::InputKey([this] { timeHide_ = 0; });
    if (engine::Input::HasPointerMoved()) timeHide_ = 0;
    if (!loaded_) return;

    // Both clocks stand still while a script runs, so a long reaction does not use up the idle
    // time. Touches reset the hiding clock but not the one for reactions.
    if (Script()->IsFinish()) {
        timeLeaveReaction_ += engine::Time::Delta();
        timeHide_ += engine::Time::Delta();
    }
    if (timeLeaveReaction_ > TIME_LEAVE_REACTION) {
        timeLeaveReaction_ = 0;
        Continue("leave", scriptOption_);
    }
    for (const auto& group : hides_)
        if (group) timeHide_ > TIME_HIDE ? group->Hide() : group->Show();
}
