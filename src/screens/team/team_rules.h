#pragma once

#include "data/costume_util.h"
#include "data/deck_util.h"

/// The rules of the team screens. They read the session and change nothing.
namespace DeckUtil {

/// The element of the main costume of a slot's group; 0 without one.
int MainElementOf(const Slots& deck, int slot);

/// Gives each element's group its best costumes, and makes up a shortfall from the best of all.
Slots MakeSupporterDeck(Const::PriorityFlags priority);

/// The change of one slot of a team or of the supporter team. A possession id of 0 stands for removing the costume.
class SlotEdit {
public:
    enum class Verdict { Allowed, SameCostume, FirstMainWouldLeave, MainWouldLeave };

    SlotEdit(int deckId, int slot);

    /// The costume now in the slot; 0 for none.
    int Current() const;
    Verdict Judge(int possessionId) const;
    bool CanRemove() const;
    /// The whole slot list after the change; absent when two mains of a team would be the same member.
    std::optional<Slots> Apply(int possessionId) const;

private:
    bool IsSupporter() const { return deckId_ == kSupporterDeckId; }

    int deckId_, slot_, mainSlot_;
    Slots deck_;
};

}  // namespace DeckUtil
