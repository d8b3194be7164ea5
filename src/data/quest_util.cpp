/*
 * Picks the scene in which an unfinished run goes on and builds the titles of the quest scenes.
 * `PrepareResume` leaves its choice in the `GameData` arguments, so it has to run before the scene
 * it returns is opened.
 */
#include "data/quest_util.h"

#include "data/game_data.h"

namespace QuestUtil {
namespace {

std::string ShortName(Const::QuestType type) {
    static constexpr std::array kNames{"",           "メイン",         "スペシャル", "メンバー", "特異点ゲート",
                                       "星片の回廊", "タワークエスト", "模擬戦"};
    // The names stand at the numeric values of `QuestType`. A negative value turns into a huge
    // index here, so one test catches both ends.
    const auto index = static_cast<std::size_t>(type);
    return index < kNames.size() ? kNames[index] : "";
}

}  // namespace

bool IsMapRun(std::string_view battleId) { return battleId.empty() || battleId == "0"; }

Kp::SceneID PrepareResume(const std::string& battleId) {
    if (IsMapRun(battleId)) {
        GameData::mapArgument.Type = MapBeginRequest::RootType::Resume;
        return Kp::SceneID::MAP;
    }
    GameData::battle2Argument.Type = BattleBeginRequest::BattleType::Resume;
    GameData::battle2Argument.BattleId = battleId;
    return Kp::SceneID::BATTLE2;
}

std::string GetMissionSceneTitle(Const::QuestType type) {
    using enum Const::QuestType;
    return ShortName(type) + (type == Main || type == Event || type == Chara ? "ミッション" : "");
}

std::string GetStageSceneTitle(Const::QuestType type) { return ShortName(type) + " ＞ ステージ選択"; }

}  // namespace QuestUtil
