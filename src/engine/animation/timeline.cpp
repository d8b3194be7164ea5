/*
 * Runs a clock and brings nodes to the state that belongs to its time. Transforms and activations
 * follow from the time alone, so Apply sets them anew on each call. Clips are events: given the
 * previous time, Apply starts those whose start was passed since then; without one it treats the
 * call as a jump and starts the latest clip of each target. Play, SetRunningTime and the wrap of a
 * loop are such jumps.
 */
#include "engine/animation/timeline.h"

#include "engine/animation/animator.h"

namespace engine {
namespace {

using Keys = std::vector<Timeline::Key>;

// Needs at least one key, in order of time. Outside the keys the nearest one holds; between keys
// at 1 and 3, a time of 2.5 gives a share of 0.75, which the later key's curve may reshape.
Vec3 Evaluate(const Keys& keys, float time) {
    const auto next = std::ranges::find_if(keys, [&](const auto& key) { return key.time > time; });
    if (next == keys.begin()) return next->value;
    const auto& last = *std::prev(next);
    if (next == keys.end()) return last.value;
    const float share = InverseLerp(last.time, next->time, time);
    return glm::mix(last.value, next->value, next->ease.keys.empty() ? share : next->ease.Evaluate(share));
}

}  // namespace

ENGINE_COMPONENT(Timeline);

float Timeline::Duration() const {
    if (duration_ > 0) return duration_;
    float end = 0;
    for (const auto& track : transforms)
        for (const Keys* keys : {&track.position, &track.rotation, &track.scale})
            for (const Key& key : *keys) end = std::max(end, key.time);
    // A span without an end counts by its start alone, or its default end of 1e9 would become the
    // duration.
    for (const auto& span : activations) end = std::max(end, span.to < Activation().to ? span.to : span.from);
    for (const auto& clip : clips) end = std::max(end, clip.start + clip.length);
    return end;
}

void Timeline::Play() {
    playing_ = true;
    time_ = 0;
    // Passing 0 as the previous time instead would leave out the clips that start at 0.
    Apply(std::nullopt);
}

void Timeline::Rewind() {
    playing_ = false;
    time_ = 0;
    // The previous time equals the current one here, so no clip counts as newly entered.
    Apply(0.f);
}

void Timeline::SetRunningTime(float seconds) {
    time_ = Clamp(seconds, 0, Duration());
    Apply(std::nullopt);
}

void Timeline::OnStart() {
    if (autoplay && !playing_) Play();
}

void Timeline::OnUpdate() {
    if (!playing_) return;
    const float duration = Duration(), previous = std::exchange(time_, time_ + Time::Delta());
    if (time_ < duration) return Apply(previous);
    // The overshoot carries into the next round: with a duration of 4, a time of 4.1 goes on at
    // 0.1.
    if (loop && duration > 0) return SetRunningTime(Repeat(time_, duration));
    time_ = duration;
    playing_ = false;
    Apply(previous);
    // Comes last, with `playing_` already cleared, so a handler may call Play to start again.
    onFinished();
}

void Timeline::Apply(std::optional<float> previousTime) {
    for (const auto& [target, position, rotation, scale] : transforms) {
        if (!target) continue;
        if (!position.empty()) target->SetLocalPosition(Evaluate(position, time_));
        if (!rotation.empty()) target->SetLocalEuler(Evaluate(rotation, time_));
        if (!scale.empty()) target->SetLocalScale(Evaluate(scale, time_));
    }
    for (const auto& activation : activations) {
        if (!activation.target) continue;
        // All spans of a target are asked together, so one that is over cannot switch off what
        // another keeps on. The end is exclusive: with spans 0 to 2 and 2 to 4, the second takes
        // over at 2.
        activation.target->SetActive(std::ranges::any_of(activations, [&](const Activation& span) {
            return span.target == activation.target && span.from <= time_ && time_ < span.to;
        }));
    }
    for (const auto& clip : clips) {
        if (!clip.target || clip.start > time_ || (previousTime && clip.start <= *previousTime)) continue;
        // With clips at 1 and 3 on one target, a jump to 5 starts only the one at 3. Its length is
        // not looked at, so it starts even when it would be over by then.
        const bool replaced = std::ranges::any_of(clips, [&](const TimelineClip& other) {
            return other.target == clip.target && other.start > clip.start && other.start <= time_;
        });
        if (!replaced) PlayClip(clip, time_, InverseLerp(clip.start, clip.start + clip.length, time_));
    }
}

void Timeline::PlayClip(const TimelineClip& clip, float time, float) {
    // A clip entered 0.2 s late with a fade of 0.5 s passes on 0.3 s of fade and 0.2 s elapsed.
    const float elapsed = time - clip.start;
    if (const auto animator = clip.target->GetInChildren<Animator>())
        animator->CrossFade(clip.state, clip.fade - elapsed, elapsed);
}

void TimelineClip::Bind(Fields& f) {
    f("target", target);
    f("start", start);
    f("length", length);
    f("state", state);
    f("motion", motion);
    f("fade", fade);
}

void Timeline::Key::Bind(Fields& f) {
    f("time", time);
    f("value", value);
    f("ease", ease);
}

void Timeline::TransformTrack::Bind(Fields& f) {
    f("target", target);
    f.Optional("positionKey", position);
    f.Optional("rotationKey", rotation);
    f.Optional("scaleKey", scale);
}

void Timeline::Activation::Bind(Fields& f) {
    f("target", target);
    f("from", from);
    f("to", to);
}

void Timeline::Bind(Fields& f) {
    f("duration", duration_);
    f("autoplay", autoplay);
    f("loop", loop);
    f.Optional("transform", transforms);
    f.Optional("activation", activations);
    f.Optional("clip", clips);
    f("onFinished", onFinished);
    f.Handler("Play", this, &Timeline::Play);
}

}  // namespace engine
