#pragma once

#include "data/records/map.h"
#include "ui/battle/result_screen.h"

namespace Orsol::Map {

/// The result of a cleared map, over the board.
class ResultEffect : public orsol::battle::result::ResultScreen {
public:
    using Result = OrsolResponse::MapMove::Result;

    struct Achievement {
        Handle<Image> plate;
        /// What it gives, shown until it is won.
        Handle<Image> icon, rarity;
        /// Shines while it is being awarded.
        Handle<Image> effect;
        Handle<Text> caption;

        void Bind(Fields& f);
    };

    static Handle<ResultEffect> Create(Ref<Result> data);
    /// An absent achievement hides the plate.
    static void InitAchievement(const Achievement& obj, const Ref<Result::Achievement>& data);

    /// Opens the popups one after the other. After the OK button it calls `finished` and destroys itself.
    void Show(Action finished) { StartRoutine(ShowRoutine(std::move(finished))); }
    void OkButtonClicked();
    void Finish() { isFinished_ = true; }

    void Bind(Fields& f) override;

private:
    void Init(Ref<Result> data);
    Routine ShowRoutine(Action finished);
    /// Does nothing unless this run has won it. `obj` is null for one that has no plate.
    static Routine Award(const Achievement* obj, Ref<Result::Achievement> won);

    Handle<Text> questName_, stageName_, getGold_;
    Achievement complete_;
    std::vector<Achievement> achievements_;
    Ref<Result> data_;
    bool isFinished_ = false;
};

}  // namespace Orsol::Map
