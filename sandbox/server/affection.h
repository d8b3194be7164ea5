#pragma once

#include "data/records/member.h"
#include "sandbox/server/player.h"

namespace sandbox {

/// For gifts and dates alike: adds to her experience, and gives what the levels that she gains bring.
Ref<R::MemberLevelupBonus> RaiseAffection(Player& player, int charaId, int exp);
/// The gifts that members are fond of.
const RefList<R::Favorites>& FavoriteGifts();
/// Refuses a member who has not joined.
OwnedMember& JoinedMember(Player& player, int charaId);

}  // namespace sandbox
