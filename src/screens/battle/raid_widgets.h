#pragma once

#include "screens/battle/hud.h"

/// What only raids show.
namespace orsol::battle2 {

/// Counts the raid's time down, in real seconds, and stays at zero.
class Timer : public HudPiece {
public:
    /// `finished` runs only for a negative time.
    void Set(const Battle::Raid& raid, Action finished = nullptr);
    void Bind(Fields& f) override { f("valueText", value_); }

private:
    Routine CountDown(int seconds);

    Handle<Text> value_;
    engine::RoutineHandle countdown_;
};

/// Shows the latest lines, as many as fit.
class RaidLogs : public HudPiece {
public:
    void Set(const Battle::Raid& raid);
    void Bind(Fields& f) override { f("valueText", value_); }

private:
    Handle<Text> value_;
};

class RaidPoint : public HudPiece {
public:
    void Show(int point);
    void Bind(Fields& f) override { f("valueText", point_); }

private:
    Handle<Text> point_;
    engine::RoutineHandle hiding_;
};

/// The count of participants.
class Entrant : public HudPiece {
public:
    void Set(const Battle::Raid& raid) { value_->text = Format("{0}/{1}", raid.count, raid.maxCount); }
    void Bind(Fields& f) override { f("valueText", value_); }

private:
    Handle<Text> value_;
};

}  // namespace orsol::battle2
