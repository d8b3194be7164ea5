#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

// clang-format off

/// What challenges can ask for. Data files hold the numbers and saved accounts the names, so neither may change.
/// `LogIn` counts days, `SpendAp` points, `Vote` votes, and the others each thing done, drawn, sold or given.
ENGINE_ENUM(Deed,
    LogIn = 1, ReadStory = 2, GoOnDate = 3, EditTeam = 4, SpendAp = 5, Share = 6,
    WinBattle = 10, ClearStage = 11, ClearEventStage = 12, WinRaid = 13, BorrowSupporter = 14, ClearMap = 15,
    PowerUpCostume = 20, LimitBreakCostume = 21, SellCostume = 22, StoreCostume = 23,
    GiveMemberGift = 30, LimitBreakMember = 31, ChangeOutfit = 32, Exchange = 33,
    DrawLottery = 40, ReceiveGift = 41,
    AskFriend = 50, Vote = 51,
    PostRoom = 60, VisitRoom = 61, LikeRoom = 62, FollowPlayer = 63, BuyRoomItem = 64)

// clang-format on

/// The endpoint that does the deed calls this. A refusal later in the request takes it back with all else.
void CountDeed(Player& player, Deed deed, int times = 1);
int DeedsEver(Player& player, Deed deed);
int DeedsToday(Player& player, Deed deed);

}  // namespace sandbox
