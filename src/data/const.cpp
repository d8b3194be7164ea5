/*
 * Turns a quest type number into its display name by position in a fixed table, with a range check
 * before the access.
 */
#include "data/const.h"

std::string Const::Name(int questType) {
    // The position is the QuestType value, so a new type needs its name at the matching place.
    static constexpr std::array kNames{"",
                                       "メインミッション",
                                       "スペシャルミッション",
                                       "メンバーミッション",
                                       "特異点ゲート",
                                       "星片の回廊",
                                       "虚空の討伐戦",
                                       "模擬戦"};
    return questType >= 0 && questType < std::ssize(kNames) ? kNames[questType] : "";
}
