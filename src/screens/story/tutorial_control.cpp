/*
 * Drives the first run as a chain of steps. Each entry to the scene advances step_ through
 * NextStep, then TutorialStep opens the matching scene; when that scene closes, this one is
 * entered again and moves on. The prologue goes through the loading scene to fetch master data
 * first, and the last step logs in and leaves the tutorial. The answer to the skip question
 * arrives through IsTutorialSkip, which TutorialStart sets.
 */
#include "screens/story/tutorial_control.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "app/session.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"

using Kp::SceneID;

ENGINE_COMPONENT(TutorialControl);

namespace {

// The progress and the skip answer outlive the scene object, so a reset has to clear them or the
// next run would start from old values.
const engine::OnReset reset{[] {
    TutorialControl::Init();
    TutorialControl::IsTutorialSkip = false;
}};

void PushStory(std::string script) {
    CommunicationArgments::Init(std::move(script));
    SceneControlHelper::PushScene(SceneID::COMMUNICATION);
}

void PushFirstBattle() {
    auto& battle = GameData::battle2Argument;
    // The battle argument is shared game data, so it is cleared before the fields for this fight
    // are set.
    battle.Clear();
    battle.Type = BattleBeginRequest::BattleType::Begin;
    battle.QuestId = battle.StageId = 1;
    battle.DeckId = 0;
    SceneControlHelper::PushScene(SceneID::BATTLE2, false, true);
}

}  // namespace

// Prologue2 leads to TutorialEnd by name, End stays End, and a review run goes from TutorialEnd
// straight to End. Other steps take the next enumerator, so reordering the enum changes the flow.
TutorialControl::Step TutorialControl::NextStep(Step step, bool isReview) {
    if (step == Step::Prologue2) return Step::TutorialEnd;
    if (step == Step::End || (step == Step::TutorialEnd && isReview)) return Step::End;
    return static_cast<Step>(static_cast<int>(step) + 1);
}

void TutorialControl::OnStart() {
    NowLoading::Instance()->Open(NowLoading::Mode::Full);
    // The step moves on before its scene opens, so coming back continues with the following one.
    step_ = NextStep(step_, GameData::IsReview);
    TutorialStep();
}

void TutorialControl::TutorialStep() {
    switch (step_) {
        case Step::Begin:
            return;
        case Step::TutorialStart:
            SceneControlHelper::PushScene(SceneID::TUTORIALSTART);
            break;
        case Step::Prologue1:
            LoadPrologue();
            break;
        case Step::Battle:
            PushFirstBattle();
            break;
        case Step::Prologue2:
            PushStory("Story/Chapter0/scene2");
            break;
        case Step::TutorialEnd:
            SceneControlHelper::PushScene(SceneID::TUTORIALEND);
            break;
        case Step::Talk:
            PushStory("Story/TutorialTalk/talk");
            break;
        case Step::End:
            // Returns without closing the loading cover, which stays up while the login runs;
            // ConnLogin closes it after success.
            StartRoutine(ConnLogin());
            return;
    }
    NowLoading::Instance()->Close();
}

void TutorialControl::LoadPrologue() {
    using enum NetworkConst::API;
    auto& loading = GameData::changeSceneLoadingArgment;
    loading.apiList = {GetMiruModeMaster, GetCharaList,   GetCostumeList, FileList,
                       DvnCommonFile,     GetOptionNames, GetItemMaster,  GetExchangeItemMaster};
    loading.isPushScene = true;
    // The loading scene is entered by a change, not a push, so this scene is named for the stack
    // to have somewhere to come back to.
    loading.stackScenes = {SceneID::TUTORIALCONTROL};
    if (IsTutorialSkip) {
        // Skipping moves the progress too; otherwise the next entry would continue with the step
        // after Prologue1.
        step_ = Step::TutorialEnd;
        loading.nextSceneId = SceneID::TUTORIALEND;
    } else {
        CommunicationArgments::Init("Story/Chapter0/scene1");
        loading.nextSceneId = SceneID::COMMUNICATION;
    }
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
}

Routine TutorialControl::ConnLogin() {
    bool ready = co_await Session::Login();
    // The bonus is requested only after a good login, and one flag carries the failure of either
    // call.
    if (ready) ready = co_await Session::GetLoginBonus();
    if (!ready) {
        // This scene has nothing to press. The account is stored by now, so the title can log in.
        if (!SceneControlHelper::IsLoading()) SceneControlHelper::SceneChange(SceneID::TITLE);
        co_return;
    }
    Session::PrepareLoading();
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
    NowLoading::Instance()->Close();
}
