#pragma once

#include "data/game_data.h"
#include "data/records/battle_result.h"

/// What follows from a result, apart from any screen.
namespace orsol::battle::result {

/// Explains what has just been unlocked.
struct HelpDialogDetail {
    std::vector<std::string> images;
    /// The teaser of the next unlock; empty after the last.
    std::string message;
};

/// By the rank reached.
const std::map<int, HelpDialogDetail>& RankHelps();
/// By the quest cleared for the first time.
const std::map<int, HelpDialogDetail>& ClearHelps();

/// The requests for those of the player's lists that the result has changed.
std::vector<NetworkConst::API> ChangedLists(const OrsolResponse::BattleResult& result);

/// Has the quest screens show the category and quest that a result leads to.
void SelectRedirectedQuest(const OrsolResponse::BattleResult::Redirect& redirect);
/// Tells the loading scene, and the screen after it, where the result leads. Without a redirect that is home.
void PrepareNextScene(const Ref<OrsolResponse::BattleResult::Redirect>& redirect, bool toUnidentifiedRaid);
/// Has the loading scene push `next` onto `stack`.
void PreparePush(std::vector<Kp::SceneID> stack, Kp::SceneID next);

}  // namespace orsol::battle::result
