/*
 * Shows a raid's countdown, the end of its log and the points gained.
 */
#include "screens/battle/raid_widgets.h"

#include <ranges>

namespace orsol::battle2 {
namespace {

constexpr float kPointSeconds = 2;

}  // namespace

ENGINE_COMPONENT_AS(Timer, "RaidTimer");
ENGINE_COMPONENT(RaidLogs);
ENGINE_COMPONENT(RaidPoint);
ENGINE_COMPONENT_AS(Entrant, "RaidEntrantCount");

void Timer::Set(const Battle::Raid& raid, Action finished) {
    countdown_.Stop();
    if (raid.seconds < 0) return finished();
    countdown_ = engine::RoutineRunner::StartNow(this, CountDown(raid.seconds));
}

// Counts against a fixed end time, so uneven frames add no drift. Rounding up keeps the last
// second on show until it is over. 3725 reads 01:02:05.
Routine Timer::CountDown(int seconds) {
    const double end = engine::Time::UnscaledNow() + seconds;
    for (int left = seconds;; left = std::max(engine::ToInt(std::ceil(end - engine::Time::UnscaledNow())), 0)) {
        value_->text = Format("{0:D2}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60);
        if (left == 0) co_return;
        co_await engine::NextFrame();
    }
}

// Adds lines from the end of the log until the text overflows, then puts back the last text that
// fitted: with room for two of A, B and C, it shows B and C. The first line tried stays even if it
// is too long.
void RaidLogs::Set(const Battle::Raid& raid) {
    std::string fitting;
    for (const auto& line : raid.logs.Items() | std::views::reverse) {
        value_->text = engine::Trim(line + "\n" + fitting);
        if (value_->Overflows() && !fitting.empty()) break;
        fitting = value_->text;
    }
    value_->text = fitting;
}

// Stopping the old timer gives new points their full two seconds.
void RaidPoint::Show(int point) {
    hiding_.Stop();
    point_->text = Format("+{0}pt", point);
    SetActive(true);
    hiding_ = engine::After(kPointSeconds, {this, [this] { Hide(); }});
}

}  // namespace orsol::battle2
