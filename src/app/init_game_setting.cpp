/*
 * Sets the frame rate and the pack cache's limit once, when the root object starts.
 */
#include "app/init_game_setting.h"

#include "engine/assets/pack.h"

ENGINE_COMPONENT(InitGameSetting);

void InitGameSetting::OnStart() {
    constexpr int kFrameRate = 30;
    // 2 × 2^30 is 2147483648, one more than a signed 32-bit int holds, hence the 64-bit type.
    constexpr std::uint64_t kPackCacheLimit = std::uint64_t{2} << 30;
    engine::Time::SetTargetFrameRate(kFrameRate);
    engine::PackCache::SetLimit(kPackCacheLimit);
}
