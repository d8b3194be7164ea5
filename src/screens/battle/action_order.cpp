/*
 * Animates a strip of icons from one turn order to the next. Next pads or trims the new order and
 * starts Shift, which asks Plan where each image travels, slides the images there, then puts them
 * back home and redraws the places. Only that last step changes prev_, so a stopped shift leaves
 * the last finished order as the starting point.
 */
#include "screens/battle/action_order.h"

namespace orsol::battle2 {

ENGINE_COMPONENT(ActionOrder);

void ActionOrder::OnCreate() {
    // Read before Place moves anything; Place needs a home for each slot.
    for (const auto& icon : icons_) homes_.push_back({icon->GetNode().LocalPosition(), icon->GetRect().Size()});
}

void ActionOrder::Init() {
    shift_.Stop();
    prev_.clear();
    for (int slot = 0; slot < kSlots; ++slot) {
        Place(slot, slot, 0);
        ShowIcon(slot, nullptr);
    }
}

engine::RoutineHandle ActionOrder::Next(const ActorTable& actors, std::vector<int> next) {
    next.resize(MAX_ORDER_COUNT, -1);
    shift_.Stop();
    return shift_ = engine::RoutineRunner::StartNow(this, Shift(actors, std::move(next)));
}

// Matches entries one to one, as an actor may appear twice. With all alive, prev_ 3,1,2,4,5 and
// next 1,6,2,4,3, slots 1, 2 and 3 go to places 0, 2 and 3. Slot 4 finds no place and heads for
// slot 5's home; slots 5 and 6 bring in actors 3 and 6.
ActionOrder::Moves ActionOrder::Plan(const ActorTable& actors, const std::vector<int>& next) {
    Moves moves;
    std::array<bool, MAX_ORDER_COUNT> taken{};
    // The head has acted, so it is never carried over.
    for (int slot = 1; slot < std::ssize(prev_); ++slot) {
        const auto actor = FindActor(actors, prev_[slot]);
        if (!actor || actor->data.curHp < 1) continue;
        int place = 0;
        while (place < MAX_ORDER_COUNT && (next[place] != prev_[slot] || taken[place])) ++place;
        if (place < MAX_ORDER_COUNT) taken[place] = true;
        moves[slot] = place;
    }
    for (int place = MAX_ORDER_COUNT - 1, entry = MAX_ORDER_COUNT; place >= 0; --place) {
        if (taken[place]) continue;
        ShowIcon(entry, FindActor(actors, next[place]));
        moves[entry++] = place;
    }
    return moves;
}

Routine ActionOrder::Shift(ActorTable actors, std::vector<int> next) {
    constexpr float kSeconds = 0.1f;
    const Moves moves = Plan(actors, next);
    for (float elapsed = 0; elapsed < kSeconds; elapsed += engine::Time::Delta()) {
        for (int slot = 0; slot < kSlots; ++slot) {
            if (moves[slot])
                Place(slot, *moves[slot], elapsed / kSeconds);
            else
                icons_.at(slot)->GetNode().SetLocalScale(Vec3(1 - elapsed / kSeconds));
        }
        co_await engine::NextFrame();
    }
    for (int slot = 0; slot < kSlots; ++slot) Place(slot, slot, 0);
    for (int place = 0; place < MAX_ORDER_COUNT; ++place) ShowIcon(place, FindActor(actors, next[place]));
    currentIndex_ = next.front();
    prev_ = std::move(next);
}

void ActionOrder::Place(int slot, int toward, float t) {
    Node& node = icons_.at(slot)->GetNode();
    node.GetRect().SetSize(engine::Lerp(homes_.at(slot).size, homes_.at(toward).size, t));
    node.SetLocalPosition(engine::Lerp(homes_.at(slot).position, homes_.at(toward).position, t));
    // Undoes the shrinking of a slot that had no move.
    node.SetLocalScale(Vec3(1));
}

void ActionOrder::ShowIcon(int slot, const Ref<Actor>& actor) {
    Image& icon = *icons_.at(slot);
    icon.sprite = actor ? actor->orderIcon : nullptr;
    icon.color.a = icon.sprite ? 1 : 0;
}

}  // namespace orsol::battle2
