#pragma once

#include "data/const.h"

/// The item that stands for a reward: the currency's, or `id` for an item. 0, whose icon is blank, for any other type.
constexpr int RewardItemId(Const::RewardType type, int id) {
    switch (type) {
        case Const::RewardType::Gold:
            return int(Const::ItemID::Gold);
        case Const::RewardType::FriendPoint:
            return int(Const::ItemID::FriendPoint);
        case Const::RewardType::Gem:
            return int(Const::ItemID::Gem);
        case Const::RewardType::Item:
            return id;
        default:
            return 0;
    }
}
