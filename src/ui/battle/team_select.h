#pragma once

#include "ui/battle/member_panel.h"
#include "ui/battle/wave_node.h"
#include "ui/popups/confirm_dialog.h"

namespace orsol::battle {

/// The window in which a team is chosen, for the battle and the map board alike. It sends nothing itself, and goes once
/// the player has confirmed anything.
class TeamSelect : public Component {
public:
    using Teams = RefList<OrsolResponse::BattleTeam>;
    using Waves = RefList<OrsolResponse::BattleWave>;

    /// For choosing; no team is preselected. The board's form (`isMapBattle`) shows the enemies without a wave number.
    static Handle<TeamSelect> Create(int teamIndex, const Teams& teams, int waveIndex, const Waves& waves,
                                     int teamCount, bool isMapBattle);
    /// Only to look at.
    static Handle<TeamSelect> Create(const Teams& teams, int teamCount);

    /// Retiring and going home are offered in a battle that is no tutorial.
    bool IsInBattle = false, IsTutorial = false, IsRaid = false;
    Callback<int> onBattleBeginClicked;
    Action onRetireButtonClicked, onBackHomeButtonClicked;

    void Show();

    void OnBattleBeginClicked(int index);
    void OnRetireButtonClicked();
    void OnBackHomeButtonClicked();
    void OnBattleInfoClicked();
    void OnCloseButtonClicked();

    void Bind(Fields& f) override;

private:
    struct TeamObject {
        Handle<engine::RectTransform> container;
        Handle<Button> button;
        Handle<MemberPanelList> panels;
        void Bind(Fields& f);
    };

    static Handle<TeamSelect> Build(const Teams& teams, int teamCount, bool canChoose);
    void Arrange(int teamCount);
    void Confirm(const Orsol::UI::ConfirmDialog::Box& box, Action action);
    void Close();

    std::vector<TeamObject> teams_;
    Handle<BattleWaveNode> nextWave_, enemyInfo_;
    Handle<Node> nodeCommon_, closeButton_;
    Handle<engine::RectTransform> retireButton_, backHomeButton_, infoButton_;
    Waves waves_;
};

}  // namespace orsol::battle
