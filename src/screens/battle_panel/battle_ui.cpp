/*
 * Turns parts of the battle HUD on and off by group, and shows what ends a battle. Bind fills the
 * handles, OnCreate needs them filled to hide the banners and the curtain, and those stay hidden
 * until an ending or CloseCurtain shows them.
 */
#include "screens/battle_panel/battle_ui.h"

namespace orsol::battle {

ENGINE_COMPONENT(BattleUI);
ENGINE_COMPONENT(BattleUISwitcher);

void BattleUI::Bind(Fields& f) {
    f("uiGroupDefault", uiGroupDefault_);
    f("uiGroupSimple", uiGroupSimple_);
    f("veil", veil_);
    f("ready", ready);
    f("win", win_);
    f("lose", lose_);
    f("turn", turn);
    f("bossArrival", bossArrival);
    f("curtain", curtain_);
}

void BattleUI::OnCreate() {
    win_->SetActive(false);
    lose_->SetActive(false);
    curtain_->SetActive(false);
}

void BattleUI::ChangeUIGroup(UIGroup group) {
    for (const auto& root : uiGroupDefault_) root->SetActive(group == UIGroup::Default);
    for (const auto& root : uiGroupSimple_) root->SetActive(group == UIGroup::Simple);
}

void BattleUI::ShowEnding(Node& banner) {
    ready->HideLoading();
    banner.SetActive(true);
}

Routine BattleUI::CloseCurtain() {
    curtain_->SetActive(true);
    // The tween is polled once a frame, so a caller that awaits this resumes with the curtain
    // still active and its motion over.
    curtain_->Restart();
    while (curtain_->IsPlaying()) co_await engine::NextFrame();
}

void BattleUISwitcher::Bind(Fields& f) {
    f("soloList", soloList_);
    f("multiList", multiList_);
}

void BattleUISwitcher::Switch(Type type) {
    for (const auto& part : soloList_) part->SetActive(type == Type::Solo);
    for (const auto& part : multiList_) part->SetActive(type == Type::Multi);
}

}  // namespace orsol::battle
