#pragma once

#include "data/records/player.h"
#include "engine/engine.h"

/// Costumes as they are at their highest level, for a screen that advertises some. Each is fetched once.
class MaxParamCostumes {
public:
    /// Opens that costume's status popup. Start it on the component that holds this.
    Routine GetMaxParamCostume(int costumeId, int charaId);

private:
    std::map<int, Ref<OrsolResponse::UserCostume>> recommendCostumeData_;
    std::map<int, Ref<OrsolResponse::UserChara>> recommendCostumeCharaData_;
};
