/*
 * Builds the dialog that breaks down the points of an extreme battle. Create loads the prefab,
 * sets the title and OK button and fills the texts through Init. The battle's total is summed here
 * from its four parts, while the overall points and the ranking come straight from the record.
 */
#include "screens/battle/result/extreme_result_dialog.h"

#include "screens/battle/battle_assets.h"

namespace orsol::battle2 {

ENGINE_COMPONENT(ExtremeResultDialog);

void ExtremeResultDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("clearPointText", clearPointText_);
    f("firstClearText", firstClearText_);
    f("damagePointText", damagePointText_);
    f("hpBonusText", hpBonusText_);
    f("totalPointText", totalPointText_);
    f("nowPointText", nowPointText_);
    f("nowRankText", nowRankText_);
}

Handle<ExtremeResultDialog> ExtremeResultDialog::Create(const Extreme& extreme) {
    const auto dialog =
        LoadTemplate(BattleCache::GetTemplate("Prefabs/ExtremeResultDialog"))->Get<ExtremeResultDialog>();
    // The base class has to be named, because this class's own static Create hides it.
    dialog->BaseDialog::Create("獲得討伐ポイント", {Orsol::UI::ButtonArgment::Ok()});
    dialog->Init(extreme);
    return dialog;
}

std::string ExtremeResultDialog::GetTextColor(const std::string& text) {
    // Compares the text, not a number, so only exactly "0" stays plain; "150" turns lime.
    return text == "0" ? text : Format("<color=lime>{0}</color>", text);
}

void ExtremeResultDialog::Init(const Extreme& extreme) {
    std::int64_t total = 0;
    for (const auto& [text, points] : {std::pair(clearPointText_, extreme.clearPoint),
                                       {firstClearText_, extreme.firstPoint},
                                       {damagePointText_, extreme.enemyPoint},
                                       {hpBonusText_, extreme.memberPoint}}) {
        // Parts of 100, 0, 50 and 20 give a total of 170, with only the 0 left uncoloured.
        text->text = GetTextColor(engine::ToString(points));
        total += points;
    }
    totalPointText_->text = GetTextColor(engine::ToString(total));
    nowPointText_->text = engine::ToString(extreme.totalPoint);
    nowRankText_->text = engine::ToString(extreme.ranking);
}

}  // namespace orsol::battle2
