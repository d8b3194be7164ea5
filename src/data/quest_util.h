#pragma once

#include <string>

#include "data/const.h"
#include "data/scene_id.h"

namespace QuestUtil {

/// An unfinished run without a battle id is one on the map board.
bool IsMapRun(std::string_view battleId);
/// Fills the hand-over that resumes an unfinished run, and returns the scene that takes it.
Kp::SceneID PrepareResume(const std::string& battleId);

std::string GetMissionSceneTitle(Const::QuestType type);
std::string GetStageSceneTitle(Const::QuestType type);

}  // namespace QuestUtil
