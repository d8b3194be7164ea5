#pragma once

#include "ui/battle/result_dialogs.h"
#include "ui/popups/new_member_information.h"

namespace orsol::battle::result {

/// What the results of a battle and of a map have in common: the reward tiles, the widgets `RankPanel` and `GaugeSkip`,
/// and the steps that open popups. Each step ends once its last popup has closed.
class ResultScreen : public Component {
public:
    void Bind(Fields& f) override;

    static Routine Open(Handle<Orsol::UI::BaseDialog> popup);
    static Routine OpenReward(const std::string& title, const BattleResult::Reward& reward);
    static Routine OpenBox(const std::string& title, const std::string& message, Vec2 size);

protected:
    using Status = Ref<BattleResult::Status>;
    using Rewards = RefList<BattleResult::Reward>;

    void OnCreate() override;

    void ShowExp(int gained, const BattleResult::Status& before);
    void AddRewards(const Rewards& rewards);

    static Routine ShowEventGains(RefList<BattleResult::EventItem> items, Ref<BattleResult::EventPoint> point);
    Routine ShowNewcomers(Rewards members, Rewards costumes);
    Routine RunGauge(Status before, Status after);
    /// Nothing unless the rank has risen.
    static Routine ShowRankUp(Status before, Status after, Rewards rewards);
    static Routine OfferFriendship(Ref<BattleResult::Supporter> supporter);

    /// Hidden at first.
    Handle<Node> okButton;

private:
    void ShowStatus(const BattleResult::Status& status);
    void SkipGauge() { gaugeSkipped_ = true; }

    Handle<Text> rank_, getExp_, remainingExp_;
    Handle<Image> expGauge_;
    Handle<Node> rewardContents_, expSkip_;
    Handle<NewMemberInformation> newMemberInformation_;
    bool gaugeSkipped_ = false;
};

}  // namespace orsol::battle::result
