#pragma once

#include "ui/battle/combatant_panel.h"

namespace orsol::battle {

class EnemyPanel : public CombatantPanel {
public:
    /// An absent status or an empty slot hides the panel.
    void Init(Ref<EnemyStatus> status);
    void UpdateStatus();
    void SetPosition(Vec2 position) { GetNode().SetLocalPosition(Vec3(position, 0)); }
    void SetTarget(bool isTarget) { targetMarker_->SetActive(isTarget); }
    void Hide() { SetActive(false); }
    /// Shows it for a moment longer, fading, so that the blow that has felled it is seen to land.
    void PlayFall();

    bool IsExist() const { return status_ && status_->IsExist; }
    bool IsAlive() const { return status_ && status_->IsAlive(); }
    bool IsLoading() const { return PictureSlot::IsLoading(portrait_); }

    void OnTargetChanged();
    void ShowConditionInfoDialog();

    void Bind(Fields& f) override;

private:
    void ShowCharge();

    Handle<Image> portrait_, elementBadge_, modeGauge_;
    Handle<Text> name_;
    Handle<Node> mode_, modeTypeOverdrive_, modeTypeBreak_, charge_, maxCharge_, targetMarker_;
    std::vector<Handle<Image>> chargeTurns_, maxChargeTurns_;
    Handle<engine::CanvasGroup> body_;
    engine::RoutineHandle fall_;
    Ref<EnemyStatus> status_;
};

/// The three enemy panels and the player's target.
class EnemyContainer : public Component {
public:
    static constexpr int kNoTarget = -1;

    int CurrentTargetIndex = kNoTarget;

    EnemyPanel& Panel(int enemyIndex) const { return *enemies_.at(enemyIndex); }
    void Init(int enemyIndex, Ref<EnemyStatus> status) { Panel(enemyIndex).Init(std::move(status)); }
    /// An enemy that is down goes, and is the target no longer.
    void UpdateStatus(int enemyIndex);
    /// Spreads out the enemies that are present, whichever slots they have.
    void SetPosition();
    /// The slot that is the target already clears the choice.
    void ChangeTarget(int targetIndex);
    /// Whether a portrait has yet to arrive.
    bool IsLoading() const;

    void Bind(Fields& f) override { f("enemies", enemies_); }

private:
    std::vector<Handle<EnemyPanel>> enemies_;
};

}  // namespace orsol::battle
