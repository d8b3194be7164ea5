#pragma once

#include "data/records/quest.h"
#include "sandbox/server/stages.h"

namespace sandbox {

/// The achievements of a map stage, for its plate in the stage list.
Ref<R::MapStageInfo> DescribeMapStage(Player& player, const StageRow& stage);

}  // namespace sandbox
