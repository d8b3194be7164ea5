/*
 * Keeps a lifetime count and a count for the latest day per deed, inside the player's saved state.
 */
#include "sandbox/server/deeds.h"

namespace sandbox {
namespace {

// clang-format off
struct Tally {
    RECORD_FIELDS(
        (int, ever, "ever")
        (std::int64_t, lastDay, "last_day")
        (int, onLastDay, "on_last_day")
    )
};

struct Tallies {
    static constexpr const char* kTopic = "deeds";
    RECORD_FIELDS(
        (TextMap<Tally>, byDeed, "by_deed")
    )
};
// clang-format on

Tally& TallyOf(Player& player, Deed deed) { return player.State<Tallies>().byDeed[Format("{0}", deed)]; }

}  // namespace

void CountDeed(Player& player, Deed deed, int times) {
    // Both counts are read before the tally is overwritten. With 7 ever and 3 yesterday, doing 2
    // today stores 9 and 2, since yesterday's 3 reads as 0.
    const Tally counted{DeedsEver(player, deed) + times, player.Day(), DeedsToday(player, deed) + times};
    TallyOf(player, deed) = counted;
}

int DeedsEver(Player& player, Deed deed) { return TallyOf(player, deed).ever; }

int DeedsToday(Player& player, Deed deed) {
    const Tally& tally = TallyOf(player, deed);
    return tally.lastDay == player.Day() ? tally.onLastDay : 0;
}

}  // namespace sandbox
