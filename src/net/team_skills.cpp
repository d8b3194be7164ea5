/*
 * Fetches a deck's team skill details from the server, either for one team through a callback or
 * for all teams through a task that waits for each reply before it sends the next request.
 */
#include "net/team_skills.h"

#include "data/deck_util.h"
#include "data/game_data.h"
#include "net/member_endpoints.h"
#include "net/network_manager.h"
#include "net/request_chain.h"

namespace DeckUtil {

void GetTeamSkillDetails(int deckId, int teamIndex, const std::string& supporterId,
                         Callback<bool, TeamSkills> callback) {
    const auto answered = [callback](const ResponseData& response) {
        if (response.IsOk()) return callback(true, response.Data->teamSkillDetails);
        NetworkManager::ShowCommonErrorDialog(response);
        callback(false, nullptr);
    };
    NetworkAPI::GetTeamSkillDetails(deckId, teamIndex, supporterId, {callback.GetOwner(), answered});
}

Task<List<TeamSkills>> GetTeamSkillDetails(int deckId, std::string supporterId) {
    const std::array unlockRanks{1, GameData::deckTeamBUnlockLevel, GameData::deckTeamCUnlockLevel};
    List<TeamSkills> teams;
    for (int team = 0; team < Const::DeckTeamCount; ++team) {
        if (GameData::userData->rank < unlockRanks[team]) {
            // Keeps an entry's index equal to its team's: at a rank that opens only team A, the
            // result still has entries for B and C.
            teams.push_back(TeamSkills::Vector(MainGroupCostumeCount));
            continue;
        }
        const Reply reply =
            co_await Request([&](auto done) { NetworkAPI::GetTeamSkillDetails(deckId, team, supporterId, done); });
        // Drops the teams already fetched, so the caller gets the whole list or nothing.
        if (!reply || !reply->teamSkillDetails) co_return nullptr;
        teams.push_back(reply->teamSkillDetails);
    }
    co_return teams;
}

}  // namespace DeckUtil
