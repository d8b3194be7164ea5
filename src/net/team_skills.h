#pragma once

#include "data/records/deck.h"

namespace DeckUtil {

using TeamSkills = RefList<OrsolResponse::TeamSkillDetails>;

/// A failure opens the common error dialog and reports false; a Retry reports again.
void GetTeamSkillDetails(int deckId, int teamIndex, const std::string& supporterId,
                         Callback<bool, TeamSkills> callback);
/// For teams A, B and C in turn; a team that the player's rank has not opened has four absent entries.
/// The result is absent when the player gives up after an error, or a reply has no list.
Task<List<TeamSkills>> GetTeamSkillDetails(int deckId, std::string supporterId);

}  // namespace DeckUtil
