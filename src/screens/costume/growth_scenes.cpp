/*
 * Carries the steps that power-ups and limit breaks share, from confirming to celebrating. OK on a
 * confirm scene leads through StartCommit to Connections, which awaits the derived Commit,
 * refreshes the lists and calls OpenResult. A result scene must call Present first, because Say
 * reads the resultCostume it sets, and then Announce to learn whether to celebrate.
 */
#include "screens/costume/growth_scenes.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "kp/sound_manager.h"
#include "net/request_chain.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"

using orsol::SoundHelper;

// When this returns null the way out is already scheduled, so the caller must stop at once. The
// push waits because a scene change may still be running when a scene asks for its target.
CostumeUtil::Costume TargetOrReturn(int possessionId) {
    const auto target = CostumeUtil::GetUserCostume(possessionId);
    if (!target)
        RunInScene([]() -> Routine {
            while (SceneControlHelper::IsLoading()) co_await engine::NextFrame();
            PushFromHome(Kp::SceneID::COSTUMEPOWERUP);
        }());
    return target;
}

void GrowthConfirm::OnOkButtonClicked() {
    PlayOk();
    StartCommit();
}

void GrowthConfirm::StartCommit() {
    // The flag goes up before the routine starts, so further taps on OK do nothing while a request
    // is running.
    if (!std::exchange(isCommitting_, true)) StartRoutine(Connections());
}

Routine GrowthConfirm::Connections() {
    NowLoading::Guard loading;
    // A refused commit lowers the flag and OK works again. After a granted one it stays up, so the
    // same price cannot be paid twice from this scene.
    isCommitting_ = co_await Commit();
    if (!isCommitting_) co_return;
    // What is done stays done: a list that cannot be fetched has already been corrected from the reply.
    co_await RefreshInTurn(RefreshCostumes, RefreshItems);
    // If a scene change is under way after the refresh, it takes precedence and the result is not
    // pushed on top of it.
    const bool leftForTitle = SceneControlHelper::IsLoading();
    if (!leftForTitle) OpenResult();
}

void GrowthConfirm::OnCancelButtonClicked() {
    SoundHelper::PlaySe(SoundHelper::SeID::Cancel);
    SceneControlHelper::PopScene();
}

void GrowthConfirm::Bind(Fields& f) {
    f("targetCostumeInfoPanel", targetCostumeInfoPanel);
    f("useGoldText", useGoldText);
    f("okButton", okButton);
    f.Handler("OnOkButtonClicked", this, &GrowthConfirm::OnOkButtonClicked);
    f.Handler("OnCancelButtonClicked", this, &GrowthConfirm::OnCancelButtonClicked);
}

bool GrowthResult::Present(int possessionId) {
    resultCostume = TargetOrReturn(possessionId);
    if (!resultCostume) return false;
    targetCostumeInfoPanel_->SetData(resultCostume);
    costumeIcon_->SetData(CharaUtil::GetUserChara(resultCostume->charaId), resultCostume);
    return true;
}

bool GrowthResult::Announce(int outcome) {
    const auto& headline = outcomes_.at(outcome);
    // NON_SCENE means the player did not get here by closing a scene above. The headline shows
    // either way, but its tween replays only on a first arrival.
    const bool isNews = SceneControlHelper::GetPopBeforeSceneID() == Kp::SceneID::NON_SCENE;
    headline->SetActive(true);
    if (isNews) headline->Restart();
    return isNews;
}

void GrowthResult::Celebrate(UIEffectConst::UIEffectName effect, SoundHelper::SeID sound) {
    UIEffectManager::Instance()->CreateEffect(UIEffectConst::TemplateName(effect));
    SoundHelper::PlaySe(sound);
}

void GrowthResult::Say(std::string_view voice) const {
    Kp::SoundManager::Instance()->PlayVoice(resultCostume->charaId, voice);
}

void GrowthResult::OnDestroy() {
    if (const auto effects = UIEffectManager::Existing()) effects->DestroyAllEffect();
}

void GrowthResult::Bind(Fields& f) {
    f("targetCostumeInfoPanel", targetCostumeInfoPanel_);
    f("resultIcon", costumeIcon_);
    f("powerupButton", powerupButton);
    f("outcomes", outcomes_);
}
