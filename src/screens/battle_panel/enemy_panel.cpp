/*
 * Keeps the enemies' panels in step with their status, and tracks which enemy is the target. Init
 * gives a panel its status and fixed pictures, after which UpdateStatus redraws what changes in
 * battle. Taps go from a panel to BattleManager with the panel's index, and EnemyContainer holds
 * the chosen target and marks the matching panel.
 */
#include "screens/battle_panel/enemy_panel.h"

#include "app/asset_pack_resources.h"
#include "screens/battle_panel/battle_manager.h"

namespace orsol::battle {

ENGINE_COMPONENT_AS(EnemyPanel, "PanelEnemy");
ENGINE_COMPONENT_AS(EnemyContainer, "PanelEnemyContainer");

void EnemyPanel::Bind(Fields& f) {
    CombatantPanel::Bind(f);
    f("body", body_);
    f("portrait", portrait_);
    f("enemyName", name_);
    f("elementBadge", elementBadge_);
    f("mode", mode_);
    f("modeGauge", modeGauge_);
    f("modeTypeOverdrive", modeTypeOverdrive_);
    f("modeTypeBreak", modeTypeBreak_);
    f("charge", charge_);
    f("maxCharge", maxCharge_);
    f("chargeTurns", chargeTurns_);
    f("maxChargeTurns", maxChargeTurns_);
    f("targetMarker", targetMarker_);
    f.Handler("OnTargetChanged", this, &EnemyPanel::OnTargetChanged);
    f.Handler("ShowConditionInfoDialog", this, &EnemyPanel::ShowConditionInfoDialog);
}

void EnemyPanel::Init(Ref<EnemyStatus> status) {
    status_ = std::move(status);
    SetActive(IsExist());
    if (!IsExist()) return;
    AssetPackResources::GetUniqueIcon(status_->ModelId, status_->TextureId, portrait_);
    name_->text = status_->Name;
    elementBadge_->sprite = BattleResources::GetEnemyElementSmallIcon(status_->Element);
    mode_->SetActive(status_->Mode != ModeType::None);
    charge_->SetActive(true);
    maxCharge_->SetActive(false);
}

void EnemyPanel::UpdateStatus() {
    if (!IsExist()) return;
    // A fall still running would go on fading the panel and hide it at its end, so it is stopped
    // before the full opacity is restored.
    fall_.Stop();
    body_->alpha = 1;
    ShowHp(*status_);
    ShowCharge();
    ShowConditions(*status_);
    if (status_->Mode == ModeType::None) return;
    modeGauge_->fillAmount = GaugeFill(status_->CurModeGauge, status_->MaxModeGauge);
    modeTypeOverdrive_->SetActive(status_->Mode == ModeType::OverDrive);
    modeTypeBreak_->SetActive(status_->Mode == ModeType::Break);
}

void EnemyPanel::PlayFall() {
    constexpr float kFallSeconds = 0.45f;
    SetActive(true);
    // Opacity drops slowly at first and faster later: 0.75 at half time, 0 at the end, where the
    // panel is hidden.
    fall_ = engine::Tween(kFallSeconds, {this, [this](float t) {
                                             body_->alpha = 1 - t * t;
                                             if (t == 1) Hide();
                                         }});
}

void EnemyPanel::ShowCharge() {
    // At least one pip keeps the clamp's range valid and an empty gauge from counting as full.
    // With MaxCharge 3 and CurCharge 5, filled is 3 and the full display shows.
    const int pips = std::max(status_->MaxCharge, 1), filled = std::clamp(status_->CurCharge, 0, pips);
    for (int i = 0; i < std::ssize(chargeTurns_); ++i) {
        chargeTurns_[i]->SetActive(i < pips);
        chargeTurns_[i]->sprite = BattleResources::GetEnemyChargeIcon(i < filled);
    }
    for (int i = 0; i < std::ssize(maxChargeTurns_); ++i) maxChargeTurns_[i]->SetActive(i < pips);
    charge_->SetActive(filled != pips);
    maxCharge_->SetActive(filled == pips);
}

void EnemyPanel::OnTargetChanged() { BattleManager::Instance()->OnEnemyTargetChanged(Index()); }
void EnemyPanel::ShowConditionInfoDialog() { BattleManager::Instance()->ShowEnemyConditionInfoDialog(Index()); }

void EnemyContainer::UpdateStatus(int enemyIndex) {
    EnemyPanel& panel = Panel(enemyIndex);
    panel.UpdateStatus();
    // Also shows it again: the end of a turn may tell of an enemy that a hit only seemed to fell.
    panel.SetActive(panel.IsAlive());
    // A fallen target is given up, so the mark does not stay on a hidden panel.
    if (!panel.IsAlive() && CurrentTargetIndex == enemyIndex) ChangeTarget(kNoTarget);
}

void EnemyContainer::SetPosition() {
    static constexpr Vec2 kPair[]{{-160, 220}, {160, 220}}, kCentreAndFlanks[]{{0, 220}, {-260, 180}, {260, 180}};
    auto present = enemies_;
    std::erase_if(present, [](const auto& panel) { return !panel->IsExist(); });
    // Places go by order among the enemies present, not by index: with enemies 0 and 2, they take
    // the left and right of the pair. A single enemy stands in the centre, and beyond three the
    // rest keep their position.
    const auto places = present.size() == std::size(kPair) ? std::span<const Vec2>(kPair) : kCentreAndFlanks;
    for (std::size_t i = 0; i < std::min(present.size(), places.size()); ++i) present[i]->SetPosition(places[i]);
}

void EnemyContainer::ChangeTarget(int targetIndex) {
    // Choosing the current target again releases it; kNoTarget has to be negative for that to pass
    // without the sound.
    CurrentTargetIndex = targetIndex == CurrentTargetIndex ? kNoTarget : targetIndex;
    if (CurrentTargetIndex >= 0) SoundHelper::PlaySe(SoundHelper::SeID::BattleTargetSelect);
    for (const auto& panel : enemies_) panel->SetTarget(panel->Index() == CurrentTargetIndex);
}

bool EnemyContainer::IsLoading() const {
    return std::ranges::any_of(enemies_, [](const auto& panel) { return panel->IsLoading(); });
}

}  // namespace orsol::battle
