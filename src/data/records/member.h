#pragma once

#include "data/records/reply.h"

// clang-format off

/// Things a character hands over to the player.
struct OrsolResponse::ReceivedGift {
    RECORD_FIELDS(
        (List<int>, gem, "gem", kEmptyList)
        (List<int>, gold, "gold", kEmptyList)
        (RefList<UserCostume>, costumes, "costumes", kEmptyList)
        (RefList<LotGiftItem>, items, "items", kEmptyList)
    )
};

/// The member-details reply.
struct OrsolResponse::MemberDetails {
    RECORD_FIELDS(
        // rewards by character level: level as decimal text → array of reward texts
        (LooseMap<std::string>, levelBonusList, "level_bonus_list")
        (int, limitbreakFlag, "limitbreak_flag")
        (int, background, "background")
    )
};

/// Result of a character limit break.
struct OrsolResponse::LimitbreakCharaResult {
    RECORD_FIELDS(
        (Ref<UserChara>, userChara, "user_chara")  // the character after the limit break
        (RefList<UseItem>, useItemList, "use_item_list")
        (int, requireGold, "require_gold")
    )
};

/// Rewards of character level-ups; list entries run one per level gained.
struct OrsolResponse::MemberLevelupBonus {
    RECORD_FIELDS(
        (List<std::string>, bonusText, "bonus_text", kEmptyList)
        (List<int>, friendPoint, "friend_point", kEmptyList)  // friend points per level gained
        (List<int>, gem, "gem", kEmptyList)
        (List<int>, gold, "gold", kEmptyList)
        (RefList<UserCostume>, costumes, "costumes", kEmptyList)
        (RefList<GiftModelCostume>, modelCostumes, "model_costumes", kEmptyList)
        (RefList<LotGiftItem>, items, "items", kEmptyList)
        (List<std::string>, charaQuests, "chara_quest", kEmptyList)  // names of character quests unlocked
        (List<std::string>, charaScenarios, "chara_scenario", kEmptyList)  // names of character stories unlocked
    )
};

/// Result of giving an item to a character.
struct OrsolResponse::MemberGiftResult {
    RECORD_FIELDS(
        (int, reaction, "reaction")
        (Ref<UserChara>, userChara, "user_chara")  // the character after the gift
        (int, favoriteFlag, "favorite_flag")  // 1 = the item was a favourite
        (Ref<MemberLevelupBonus>, levelupBonus, "levelup_bonus")  // rewards of level-ups (empty lists when none)
    )
};

/// A model costume of a character.
struct OrsolResponse::MemberModelCostume {
    RECORD_FIELDS(
        (int, costumeId, "costume_id")
        (std::string, name, "name")
        (int, costumeType, "costume_type")
        (int, costumeIcon, "costume_icon")
        (int, poseId, "pose_id")
        (int, actionId, "face_id")
    )
};

/// Result of changing a character's model costume.
struct OrsolResponse::ChangeCostumeResult {
    RECORD_FIELDS(
        (int, reaction, "reaction")
    )
};

/// A running character-present campaign.
struct OrsolResponse::MemberPresentCampaign {
    RECORD_FIELDS(
        (int, type, "campaign_type")  // `Const::MemberPresentCampaignType`
        (int, id, "campaign_id")
        (std::string, title, "title")
        (List<int>, charaId, "chara_id", kEmptyList)
        (int, count, "count")
    )
};

/// Result of receiving a character's campaign present.
struct OrsolResponse::GetMemberPresentResult {
    RECORD_FIELDS(
        (std::string, script, "script")
        (Ref<ReceivedGift>, gift, "gift")  // what the character hands over
    )
};

/// Result of a sudden home event.
struct OrsolResponse::SuddenEventResult {
    RECORD_FIELDS(
        (std::string, script, "script")
    )
};

/// Result of the home character's happiness gift.
struct OrsolResponse::HappyGiftResult {
    RECORD_FIELDS(
        (std::string, script, "script")
        (Ref<UserChara>, userChara, "user_chara")
        (Ref<ReceivedGift>, gift, "gift")  // what the character hands over
        (Ref<MemberLevelupBonus>, levelupBonus, "levelup_bonus")
    )
};

/// Result of a member limit break.
struct OrsolResponse::LimitbreakMemberResult {
    RECORD_FIELDS(
        (int, levelupMemberSkill, "levelup_member_skill")
    )
};

/// A character's favourite gift item.
struct OrsolResponse::Favorites {
    RECORD_FIELDS(
        (int, charaId, "chara_id")
        (int, itemId, "item_id")
        (float, rate, "rate")  // bonus rate of that item
    )
};

// clang-format on
