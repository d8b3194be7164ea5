#pragma once

#include "data/records/lottery.h"
#include "data/records/player.h"
#include "stage/controller/abstract_touch_chara.h"

/// Stages the best costume of a draw until the player touches the screen.
class GachaAnim : public orsol::controller::AbstractTouchChara {
public:
    /// The rarest; among equals the last that is new, or else the first. Absent when the player holds none of them.
    static Ref<OrsolResponse::UserCostume> BestCostume(const RefList<OrsolResponse::LotGetCostume>& drawn);

    void InputKey(const dvn::TouchEventData& desc) override;

protected:
    void OnStart() override;

private:
    void GachaAnimFinish();
};
