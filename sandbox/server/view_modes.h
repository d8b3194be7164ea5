#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

// clang-format off

/// What the member viewer and the room editor offer. A row of member_views.json stands for one row a member, with her
/// "id" and the number id × 1000 + "no"; a row of room_items.json is taken as it is. No number may occur twice.
///
/// "type" is 1 pose, 2 face, 3 background, 4 monster or 5 object. "use_flag" is 0 for both screens, 1 for rooms only
/// and 2 for the viewer only. A row with a "level" is open once the member "id" has that level; one without must be
/// owned. "category" is the editor's tab.
struct ViewModeRow : R::Stares {
    DERIVED_RECORD_FIELDS(R::Stares,
        (bool, starter, "starter")  // every player owns it
    )
};

// clang-format on

const RefList<ViewModeRow>& ViewModes();
/// An unknown number throws.
const ViewModeRow& FindViewMode(int no);
/// The numbers of the starter rows and of those that the player has been given.
List<int> OwnedRoomItems(const Player& player);

}  // namespace sandbox
