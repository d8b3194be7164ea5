#pragma once

#include "screens/battle_panel/banners.h"

namespace orsol::battle {

/// Switches the HUD's groups, and holds the veil and the large banners.
class BattleUI : public Component {
public:
    /// The full HUD, or the few switches that stay during an opening and after a defeat.
    enum class UIGroup { Default, Simple };

    Handle<Ready> ready;
    Handle<TurnWindow> turn;
    Handle<BossArrivalWindow> bossArrival;

    void ChangeUIGroup(UIGroup group);
    /// The veil keeps taps from all but the switches of automatic play and speed.
    void ShowVeil() { veil_->SetActive(true); }
    void HideVeil() { veil_->SetActive(false); }
    bool IsVeiled() const { return veil_->IsActiveSelf(); }
    void ShowWin() { ShowEnding(*win_); }
    void ShowLose() { ShowEnding(*lose_); }
    /// Darkens the screen, for leaving.
    Routine CloseCurtain();

    void Bind(Fields& f) override;

private:
    void OnCreate() override;
    /// The end can come during an opening, which then loads no further.
    void ShowEnding(Node& banner);

    /// Several roots each, for a group lies partly under the veil and partly over it.
    std::vector<Handle<Node>> uiGroupDefault_, uiGroupSimple_;
    Handle<Node> veil_, win_, lose_;
    Handle<engine::Tweener> curtain_;
};

/// Shows the parts of the HUD that belong to an ordinary battle, or those of a raid.
class BattleUISwitcher : public Component {
public:
    enum class Type { Solo, Multi };

    void Switch(Type type);

    void Bind(Fields& f) override;

private:
    std::vector<Handle<Node>> soloList_, multiList_;
};

}  // namespace orsol::battle
