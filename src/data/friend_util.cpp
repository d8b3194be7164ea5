/*
 * Prepares friends for display. The list is first filtered by the element of the lead costume,
 * then sorted by a key that is built for each friend from the chosen priority. Invitation ids are
 * split into short groups for reading.
 */
#include "data/friend_util.h"

#include "data/costume_util.h"
#include "data/key_sort.h"

namespace FriendUtil {
namespace {

using Const::PriorityFlags;
using Friend = Ref<OrsolResponse::Friend>;

// The parts of a key are compared in turn, so later ones only break ties. With the level priority,
// two leads of level 50 are ordered by element id, and within one element the higher possession id
// comes first.
SortKey PriorityKey(const Friend& player, PriorityFlags priority) {
    const auto& lead = *player->userCostume;
    const auto level = Descending(lead.level), newest = Descending(lead.possessionId);
    const auto by = [&](int value) { return SortKey{Descending(value), lead.elementId, newest}; };
    switch (priority) {
        case PriorityFlags::TotalPower:
            return by(CostumeUtil::TotalPower(lead.hp, lead.atk));
        case PriorityFlags::Level:
            return by(lead.level);
        case PriorityFlags::HP:
            return by(lead.hp);
        case PriorityFlags::ATK:
            return by(lead.atk);
        case PriorityFlags::Rarity:
            return {Descending(lead.rarity), level, lead.elementId, newest};
        case PriorityFlags::Elements:
            return {lead.elementId, level, newest};
        case PriorityFlags::Rank:
            return {Descending(player->rank)};
        case PriorityFlags::LastPlayTime:
            return {Descending(player->lastPlayTimeInt)};
        default:
            // An empty key makes all friends equal, and the stable sort then keeps the order
            // given.
            return {};
    }
}

}  // namespace

List<Friend> SortFriendList(const List<Friend>& friends, const FriendSortArgments& settings) {
    const auto elements = settings.GetEnableElementID();
    const auto shown = friends.Where(
        [&](const Friend& player) { return std::ranges::count(elements, player->userCostume->elementId) > 0; });
    return SortedByKey(shown, [&](const Friend& player) { return PriorityKey(player, settings.PriorityFlag); });
}

std::string GetIDforDisplay(std::string_view id) {
    constexpr int kGroupLength = 3;
    std::vector<std::string> groups;
    // Counts characters, not bytes. The last group may be shorter: "ABCDEFGH" becomes "ABC DEF
    // GH", and an empty id stays empty.
    for (int first = 0; first < engine::CharacterCount(id); first += kGroupLength)
        groups.push_back(engine::Substring(id, first, kGroupLength));
    return engine::Join(groups, " ");
}

}  // namespace FriendUtil
