#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

// clang-format off

/// What has been paid and not yet told of. Each login tells of it until the player is at home.
struct LoginNews {
    static constexpr const char* kTopic = "login_news";
    RECORD_FIELDS(
        (int, bonuses, "bonuses")  // the latest days of the login bonus
        (int, toldBonuses, "told_bonuses")  // how many of them the latest login has told of
        (int, supports, "supports")  // returned by friends
    )
};

// clang-format on

/// Counts today and pays its login bonus, unless that was done.
void Attend(Player& player);

}  // namespace sandbox
