#include "app/scene_control_helper.h"
#include "data/game_data.h"

namespace {

/// The battle scene hosts either of the two battles. `GameData::battleArgument` names a panel battle only when the map
/// board has just written it, or when that battle is come back to; on any other way in it is a leftover.
class BattleScene : public Component {
public:
    void Bind(Fields& f) override {
        f("battle", battle_);
        f("panelBattle", panelBattle_);
    }

private:
    void OnCreate() override {
        const bool fromMap = SceneControlHelper::GetOldSceneID() == Kp::SceneID::MAP;
        const bool poppedBackTo = SceneControlHelper::GetPopBeforeSceneID() != Kp::SceneID::NON_SCENE;
        if (!fromMap && !poppedBackTo) GameData::battleArgument = {};
        const bool isPanelBattle = GameData::battleArgument.Type != BattleBeginRequest::BattleType{};
        engine::Instantiate(isPanelBattle ? panelBattle_ : battle_);
    }

    /// Names rather than templates, so that only the battle that runs is loaded.
    std::string battle_, panelBattle_;
};

ENGINE_COMPONENT(BattleScene);

}  // namespace
