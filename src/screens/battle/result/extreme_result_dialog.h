#pragma once

#include "data/records/battle_result.h"
#include "ui/popups/base_dialog.h"

namespace orsol::battle2 {

/// The points that a battle of an extreme stage has earned.
class ExtremeResultDialog : public Orsol::UI::BaseDialog {
public:
    using Extreme = OrsolResponse::BattleResult::Extreme;

    /// The caller shows it.
    static Handle<ExtremeResultDialog> Create(const Extreme& extreme);
    /// Highlights anything but "0".
    static std::string GetTextColor(const std::string& text);

    void Init(const Extreme& extreme);
    void Bind(Fields& f) override;

private:
    Handle<Text> clearPointText_, firstClearText_, damagePointText_, hpBonusText_, totalPointText_;
    Handle<Text> nowPointText_, nowRankText_;
};

}  // namespace orsol::battle2
