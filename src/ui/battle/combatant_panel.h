#pragma once

#include "engine/ui/ui.h"
#include "ui/battle/status.h"

namespace orsol::battle {

/// One icon slot of a panel.
class ConditionIcon : public Component {
public:
    /// The slot keeps its picture until the new one is there.
    void Set(ConditionType type, ElementType element);
    void Clear() { PictureSlot::Clear(icon_); }

    void Bind(Fields& f) override { f("icon", icon_); }

private:
    Handle<Image> icon_;
};

/// What the panels of members and enemies have in common.
class CombatantPanel : public Component {
public:
    int Index() const { return index_; }
    /// Both are brief, and do nothing on a panel that only displays.
    void PlayAction() { Play(actionMotion_); }
    void PlayHit() { Play(hitMotion_); }

    void Bind(Fields& f) override;

protected:
    void ShowHp(const CombatantStatus& status) { hpGauge_->fillAmount = GaugeFill(status.CurHp, status.MaxHp); }
    /// One icon for each pair of type and element, as far as the slots go.
    void ShowConditions(const CombatantStatus& status);

private:
    static void Play(const Handle<engine::Tweener>& motion);

    int index_ = 0;
    Handle<Image> hpGauge_;
    std::vector<Handle<ConditionIcon>> conditionIcons_;
    Handle<engine::Tweener> actionMotion_, hitMotion_;
};

}  // namespace orsol::battle
