#pragma once

#include "data/records/panel_battle.h"
#include "ui/popups/base_dialog.h"

namespace orsol::battle {

/// A card with the enemies of one wave. An absent wave has none, and enemies beyond the card's slots are left out.
class BattleWaveNode : public Component {
public:
    using Wave = Ref<OrsolResponse::BattleWave>;

    static Handle<BattleWaveNode> Create(int waveCount, const Wave& wave, const Handle<Node>& parent);

    void Init(int waveCount, const Wave& wave);
    void InitTeamSelect(int waveCount, int waveTotal, const Wave& wave);
    void SetEnemies(const Wave& wave);

    void Bind(Fields& f) override;

private:
    struct Enemy {
        Handle<Node> container;
        Handle<Image> element;
        Handle<Text> name;
        void Bind(Fields& f);
    };

    Handle<Text> waveCount_;
    std::vector<Enemy> enemies_;
};

/// The enemies of every wave.
class BattleInfoDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<BattleInfoDialog> Create(const RefList<OrsolResponse::BattleWave>& waves);
    void Bind(Fields& f) override;

private:
    Handle<ScrollRect> scroll_;
};

}  // namespace orsol::battle
