/*
 * Runs each fade as a routine that sets the cover's alpha frame by frame, then calls back. A
 * running number tells an opening whether a newer fade has begun before it hides the cover.
 */
#include "ui/widgets/fader.h"

namespace Orsol::Map {

ENGINE_COMPONENT(Fader);

void Fader::Bind(Fields& f) {
    f("image", image_);
    f("duration", duration_);
}

void Fader::Start(bool opens, Action finished) {
    StopAllRoutines();
    SetActive(true);
    StartRoutine(Fade(opens, std::move(finished)));
}

Routine Fader::Fade(bool opens, Action finished) {
    const int thisFade = ++latestFade_;
    const auto show = [&](float progress) {
        image_->color = engine::Color::Black().WithAlpha(opens ? 1 - progress : progress);
    };
    for (float elapsed = 0; elapsed < duration_; elapsed += engine::Time::Delta()) {
        show(elapsed / duration_);
        co_await engine::NextFrame();
    }
    // The loop ends before progress reaches 1, and a zero duration skips it.
    show(1);
    co_await engine::NextFrame();
    finished();
    // The callback may have begun the next fade.
    if (opens && thisFade == latestFade_) SetActive(false);
}

}  // namespace Orsol::Map
