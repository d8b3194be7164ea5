#include "data/game_data.h"

namespace {

/// The battle scene hosts either of the two battles, and the hand-over says which. The map board's panel battle is
/// chosen while `GameData::battleArgument` names one, so that battle clears the record once it is left for good.
class BattleScene : public Component {
public:
    void Bind(Fields& f) override {
        f("battle", battle_);
        f.Optional("panelBattle", panelBattle_);
    }

private:
    void OnCreate() override {
        (panelBattle_ && GameData::battleArgument.Check() ? panelBattle_ : battle_)->Instantiate();
    }

    Ref<engine::Template> battle_, panelBattle_;
};

ENGINE_COMPONENT(BattleScene);

}  // namespace
