#pragma once

#include "app/battle_setting_data.h"
#include "data/battle_arguments.h"
#include "screens/map/field.h"
#include "screens/map/map_registries.h"
#include "ui/battle/team_select.h"
#include "ui/widgets/fader.h"

namespace Orsol::Map {

/// The map scene. Steps whose outcome the client can work out are played at once, and reported to the server with the
/// next step that needs it. map_manager.cpp holds the requests and the buttons, map_events.cpp what the cells do.
class MapManager : public Component {
public:
    static inline Handle<MapManager> Instance;

    void Retire() { StartRoutine(RetireRoutine()); }
    /// The run stays open on the server.
    void BackHome();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override;

private:
    using Response = Ref<OrsolResponse>;

    Routine MapBegin(MapArgument entry);
    /// Fades out and fetches the board afresh.
    void Reload();
    void Greet(bool isFromBattle);
    /// Takes the next step of the automatic walk or, without one, lets the player act.
    void WalkOn();
    Routine Step(MoveType direction);
    Task<bool> ShowMoveConfirmDialog();
    /// Absent when the step is not to be taken.
    Task<Response> SendMove(MoveType direction);
    void TakeTeams(const OrsolResponse& reply);
    Routine RetireRoutine();

    /// Plays the event of the token's cell; a finished cell has no reply.
    Routine MovedEvent(Response reply);
    Routine TakeReward(Response reply);
    Routine ChangeHp(CellData::Type type);
    void AfterEvent(const Response& reply);
    void ApplyDropItems(const Ref<OrsolResponse::MapDropItems>& drops);
    void OfferEncounter();
    void ShowTeamWindow(const Handle<orsol::battle::TeamSelect>& window);
    void StartEncounter(int teamIndex);
    void EnterBattle(const BattleArgument& handOver);
    void ReachGoal(const Ref<OrsolResponse::MapMove::Result>& result);

    void OnVolumeButtonClicked();
    void OnPauseButtonClicked();
    void OnInfoButtonClicked();
    void OnShowTeamButtonClicked();

    Handle<Background> background_;
    Handle<Field> field_;
    Handle<Fader> fader_;
    Handle<VolumeButton> volumeButton_;
    Handle<orsol::battle::DropItemContainer> dropItems_;

    Teams teams_;
    int teamCount_ = 0;
    RefList<OrsolResponse::BattleWave> infos_;
    Ref<BattleSettingData> saveData_;
    /// The battle on the token's cell, while a team is to be chosen for it.
    Ref<OrsolResponse::MapMove::Battle> encounter_;
};

}  // namespace Orsol::Map
