#pragma once

#include "sandbox/server/battle.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/panel_fight.h"

/// The battle for one encounter of a map run. Only the latest is kept.
namespace sandbox {

// clang-format off
struct PanelBattle {
    RECORD_FIELDS(
        (std::string, id, "id")
        (int, questId, "quest_id")
        (int, stageId, "stage_id")
        (int, wave, "wave")  // from 0
        (PanelFight, fight, "fight")
        (R::BattleCommand::End::Result, pending, "pending")  // the team choice or the continue that it waits for
        (Ref<RaidState>, raid, "raid")  // absent outside raids; its logs are those not yet sent
        (Outcome, outcome, "outcome")
    )
};
// clang-format on

/// Absent before the first. One whose raid has run out of time, or whose run was given up, has been marked as lost, and
/// so has one whose run is left out, until that is back.
Ref<PanelBattle> LatestPanelBattle(Player& player);
/// Whether the data files still have all that the latest is fought with, as a battle for that encounter.
bool IsBattleIntact(Player& player, const EncounterRow& encounter);

/// Whether a request to an endpoint that both battles share means a panel battle.
bool IsForPanelBattle(const Call& call);
/// Refuses an id that names another than the latest.
PanelBattle& FindPanelBattle(Player& player, std::string_view battleId);

// The panel battle's side of those endpoints.
void BeginPanelBattle(Call& call);
void ContinuePanelBattle(Call& call);
void RetirePanelBattle(Call& call);
void RescuePanelBattle(Call& call);
void ListPanelEntrants(Call& call);

}  // namespace sandbox
