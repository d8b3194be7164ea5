#pragma once

#include "data/records/event.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/top_player_plate.h"

namespace Orsol {

using RaidData = OrsolResponse::RaidSelect::PlateData;
using RaidCallback = Callback<Ref<RaidData>>;

/// One raid, as a row of a list or at the head of the detail popup. What a layout lacks is skipped.
class RaidPlate : public Component {
public:
    RaidCallback Clicked;

    void SetData(Ref<RaidData> data);
    void OnClicked() { Clicked(data_); }

    void Bind(Fields& f) override;

private:
    Handle<Image> bossIcon_, difficultyIcon_, hpGauge_;
    /// By `DifficultyType`.
    std::vector<Ref<Sprite>> difficultyIcons_;
    Handle<Text> bossName_, hostName_, number_, remainingTime_, closeTime_, questName_;
    Handle<Node> joinedIcon_, campaign_, winIcon_, loseIcon_;
    std::vector<Handle<Node>> requireBpList_;
    Ref<RaidData> data_;
};

class RewardUnit : public Component {
public:
    void Init(const RaidData::Detail::Reward& reward);
    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> quantity_;
};

/// How a finished raid went.
class RaidDetail : public UI::BaseDialog {
public:
    static Handle<RaidDetail> Create(Ref<RaidData> plateData);

    void Bind(Fields& f) override;

private:
    void Init(const Ref<RaidData>& plateData);

    Handle<RaidPlate> plate_;
    Handle<Text> point_, damage_, exp_, gold_;
    TopPlayerPlate host_, mvp_, qmvp_;
    Handle<Node> rewards_, rewardUnit_, emptyPlayer_, emptyReward_;
};

}  // namespace Orsol
