#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

// clang-format off

/// What logins have paid since the player was last at home. Each further login tells of it again.
struct LoginNews {
    static constexpr const char* kTopic = "login_news";
    RECORD_FIELDS(
        (int, bonuses, "bonuses")  // the latest days of the login bonus
        (int, supports, "supports")  // returned by friends
    )
};

// clang-format on

/// Counts today, unless that was done. The next login pays its bonus.
void Attend(Player& player);

}  // namespace sandbox
