#pragma once

#include "screens/battle/actor.h"

namespace orsol::battle2 {

/// The strip of those who act next. Its first five images are its places, head first; newcomers start from the other
/// five.
class ActionOrder : public Component {
public:
    /// Empties the strip.
    void Init();
    /// Slides to the new order. An entry that is missing or names nobody leaves its place empty.
    engine::RoutineHandle Next(const ActorTable& actors, std::vector<int> next);

    bool IsExecuting() const { return shift_.IsRunning(); }
    /// Who headed the last order; -1 before the first.
    int CurrentIndex() const { return currentIndex_; }

    void Bind(Fields& f) override { f("icons", icons_); }

private:
    static constexpr int kSlots = 2 * MAX_ORDER_COUNT;
    /// For each slot, the one whose home it travels to; it shrinks away without one.
    using Moves = std::array<std::optional<int>, kSlots>;
    struct Home {
        Vec3 position;
        Vec2 size;
    };

    void OnCreate() override;
    Moves Plan(const ActorTable& actors, const std::vector<int>& next);
    Routine Shift(ActorTable actors, std::vector<int> next);
    /// Puts a slot that share of the way to another's home.
    void Place(int slot, int toward, float t);
    void ShowIcon(int slot, const Ref<Actor>& actor);

    std::vector<Handle<Image>> icons_;
    std::vector<Home> homes_;
    std::vector<int> prev_;
    engine::RoutineHandle shift_;
    int currentIndex_ = -1;
};

}  // namespace orsol::battle2
