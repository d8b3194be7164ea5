#pragma once

#include "data/records/item.h"
#include "data/records/member.h"
#include "data/records/player.h"
#include "data/stares_list_type.h"

namespace MemberRules {

/// The background entry that imports a picture.
inline constexpr int READ_BG_NO = 100000;

/// The member whom the member screens are about. A refresh of the member list replaces her record, so ask again.
Ref<OrsolResponse::UserChara> ChosenMember();

/// The total experience at which an affection level begins.
int LevelStart(int level);

struct LevelReward {
    int level = 0;
    std::vector<std::string> texts;
};
/// The levels still to come, then those reached; each in ascending order.
std::vector<LevelReward> OrderLevelRewards(const OrsolResponse::MemberDetails& details, int level);

/// The gifts that the player holds.
RefList<OrsolResponse::UserItem> GiftItems();
/// How many times its experience a gift is worth to her.
float GiftRate(int charaId, int itemId);

/// The poses, faces or backgrounds that the viewer offers for her: those of her level, then those owned.
RefList<OrsolResponse::Stares> GetSelectableStaresList(const OrsolResponse::UserChara& chara, StaresListType type);

}  // namespace MemberRules
