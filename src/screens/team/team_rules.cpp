/*
 * Works out what a change to a team would give, without saving it. A deck is a flat list of slots
 * in groups of MainGroupCostumeCount, and the first slot of each group holds its main costume.
 * SlotEdit takes a copy of the deck when it is made: Judge and CanRemove decide whether a choice
 * may be offered, and Apply returns the changed copy for the caller to save.
 */
#include "screens/team/team_rules.h"

#include <set>

#include "data/game_data.h"

namespace DeckUtil {
namespace {

constexpr int kTeamSlots = MainGroupCount * MainGroupCostumeCount;

// Compares members, not costumes, so two different costumes of one member clash. Groups without a
// main are skipped.
bool HasMemberTwiceAsMain(const Slots& deck) {
    std::set<int> members;
    for (int group = 0; group < MainGroupCount; ++group) {
        const auto main = CostumeUtil::GetUserCostume(GroupSlots(deck, group).front());
        if (main && !members.insert(main->charaId).second) return true;
    }
    return false;
}

}  // namespace

int MainElementOf(const Slots& deck, int slot) {
    const auto main = CostumeUtil::GetUserCostume(GroupSlots(deck, slot / MainGroupCostumeCount).front());
    return main ? main->elementId : 0;
}

Slots MakeSupporterDeck(Const::PriorityFlags priority) {
    const auto ranked = GetCostumeSortQueryByPriority(
        GameData::userCostumeList.Where([](const auto& costume) { return costume->elementId > 0; }), priority);
    // Below the unlock rank each group gets its main only.
    const int perGroup = GameData::userData->rank < Const::UnlockRankDeckAssist ? 1 : MainGroupCostumeCount;
    Slots slots(std::max(GetUserDeck(kSupporterDeckId)->deck.size(), kTeamSlots));
    for (int group = 0; group < MainGroupCount; ++group) {
        std::vector<CostumeUtil::Costume> picks = ranked;
        // Stable, so both parts stay in ranked order: elements 2, 1, 2, 1 become 1, 1, 2, 2 for
        // group 0. Each group starts from the full ranking, so a costume may serve in several.
        std::ranges::stable_partition(picks, [&](const auto& costume) { return costume->elementId == group + 1; });
        for (int i = 0; i < std::min(perGroup, ranked.size()); ++i)
            slots[group * MainGroupCostumeCount + i] = picks[i]->possessionId;
    }
    return slots;
}

SlotEdit::SlotEdit(int deckId, int slot)
    : deckId_(deckId),
      slot_(slot),
      mainSlot_(slot - slot % MainGroupCostumeCount),
      deck_(GetUserDeck(deckId)->deck.Items()) {}

// An id whose costume the player no longer has counts as an empty slot.
int SlotEdit::Current() const { return CostumeUtil::GetUserCostume(deck_.at(slot_)) ? deck_[slot_] : 0; }

SlotEdit::Verdict SlotEdit::Judge(int possessionId) const {
    if (Current() != 0) return Current() == possessionId ? Verdict::SameCostume : Verdict::Allowed;
    // An empty slot has nothing to give in exchange.
    if (!IsSupporter() && possessionId == deck_.front()) return Verdict::FirstMainWouldLeave;
    return possessionId == deck_.at(mainSlot_) ? Verdict::MainWouldLeave : Verdict::Allowed;
}

bool SlotEdit::CanRemove() const { return Current() != 0 && (IsSupporter() ? !IsMainSlot(slot_) : slot_ != 0); }

std::optional<Slots> SlotEdit::Apply(int possessionId) const {
    if (!IsSupporter()) {
        Slots slots = DeckMakeManual(deckId_, slot_, possessionId);
        return HasMemberTwiceAsMain(slots) ? std::nullopt : std::optional(std::move(slots));
    }
    // A supporter may stand in several groups, so only a place in its own group is given up.
    Slots slots = deck_;
    // Putting 7 into the first slot of 5, 6, 7 gives 7, 6, 5. Removal is left out, as id 0 would
    // match the group's empty slots and fill them with the costume being removed.
    for (int slot = mainSlot_; slot < mainSlot_ + MainGroupCostumeCount; ++slot)
        if (possessionId != 0 && slots.at(slot) == possessionId) slots[slot] = Current();
    slots[slot_] = possessionId;
    return slots;
}

}  // namespace DeckUtil
