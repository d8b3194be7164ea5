/*
 * Fills the cards that list a wave's enemies, and the dialog that stacks one card per wave. Init
 * and InitTeamSelect write the wave number and leave the rest to SetEnemies, which can also be
 * called alone for a card without a number.
 */
#include "ui/battle/wave_node.h"

#include "ui/battle/catalogs.h"
#include "ui/battle/status.h"

namespace orsol::battle {

ENGINE_COMPONENT(BattleWaveNode);
ENGINE_COMPONENT(BattleInfoDialog);

void BattleWaveNode::Enemy::Bind(Fields& f) {
    f("container", container);
    f("element", element);
    f("enemyName", name);
}

void BattleWaveNode::Bind(Fields& f) {
    // Optional, for a layout may leave the number out. On such a card SetEnemies is the call to
    // use, since the other two write to this text unchecked.
    f.Optional("waveCount", waveCount_);
    f("enemy", enemies_);
}

Handle<BattleWaveNode> BattleWaveNode::Create(int waveCount, const Wave& wave, const Handle<Node>& parent) {
    const auto card = BattleTemplates::BattleWaveNode().Instantiate(parent)->Get<BattleWaveNode>();
    card->Init(waveCount, wave);
    return card;
}

void BattleWaveNode::Init(int waveCount, const Wave& wave) {
    waveCount_->text = std::to_string(waveCount);
    SetEnemies(wave);
}

void BattleWaveNode::InitTeamSelect(int waveCount, int waveTotal, const Wave& wave) {
    // Wave 2 of 3 becomes `2<size=15>/3</size>`, with its own size for the total.
    waveCount_->text = Format("{0}<size=15>/{1}</size>", waveCount, waveTotal);
    SetEnemies(wave);
}

void BattleWaveNode::SetEnemies(const Wave& wave) {
    for (int slot = 0; slot < std::ssize(enemies_); ++slot) {
        const auto enemy = wave ? RecordAt(wave->enemies, slot) : nullptr;
        // Set for empty slots too, so a card that is filled again hides enemies left from the wave
        // before.
        enemies_[slot].container->SetActive(static_cast<bool>(enemy));
        if (!enemy) continue;
        enemies_[slot].element->sprite = BattleResources::GetEnemyElementLargeIcon(enemy->element);
        enemies_[slot].name->text = enemy->name;
    }
}

void BattleInfoDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("scroll", scroll_);
}

Handle<BattleInfoDialog> BattleInfoDialog::Create(const RefList<OrsolResponse::BattleWave>& waves) {
    const auto dialog = LoadTemplate(BattleTemplates::BattleInfoDialog())->Get<BattleInfoDialog>();
    dialog->BaseDialog::Create("WAVE情報", {Orsol::UI::ButtonArgment::Ok()});
    for (int i = 0; i < waves.size(); ++i) BattleWaveNode::Create(i + 1, waves[i], dialog->scroll_->content->GetNode());
    return dialog;
}

}  // namespace orsol::battle
