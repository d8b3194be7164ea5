#pragma once

#include "data/scene_id.h"
#include "ui/battle/result_screen.h"
#include "ui/widgets/fader.h"

namespace orsol::battle::result {

/// The result scene: fetches the result that `GameData::battleResultArgument` names, shows it, and opens its popups one
/// after the other. The OK button appears after the last.
class BattleResultManager : public ResultScreen {
public:
    void OkButtonClicked();
    void DeckButtonClicked() { TakeShortcut(Kp::SceneID::DECKMAKE2); }
    void PowerUpButtonClicked() { TakeShortcut(Kp::SceneID::COSTUMEPOWERUP); }
    void GachaButtonClicked() { TakeShortcut(Kp::SceneID::GACHATOP); }
    void OtherDeckButtonClicked();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine Fetch();
    /// For when there is nothing to show and nowhere to go: says so, over the OK button.
    void OfferWayOut();
    Routine Process();
    void Fill();
    void TakeShortcut(Kp::SceneID scene);

    Handle<Text> questName_, winText_;
    std::vector<Handle<Text>> itemList_;
    Handle<Node> noRewardObject_, loseUI_, otherDeckObject_, rewardList_;
    std::vector<Handle<Node>> uiList_;
    Handle<Node> failureNotice_;
    Handle<Orsol::Map::Fader> fader_;

    /// Blank until the reply has come.
    Ref<BattleResult> result_ = MakeRef<BattleResult>();
    bool redirectToUnidentifiedRaid_ = false;
};

}  // namespace orsol::battle::result
