#pragma once

#include <future>

#include "engine/core/routine.h"
#include "engine/core/time.h"

namespace engine {

/// Starts work that would hold up a frame on a thread of its own. Like a `Worker`'s job, it touches nothing of the
/// scene and does not log. It is always finished: dropping the future waits for it.
template <class Job>
auto InBackground(Job job) {
    return std::async(std::launch::async, std::move(job));
}

/// Whether to take a job's outcome in this frame: once it is there, however late. Only a stepped clock waits for it,
/// and always from the frame `due`, so that a play is the same on any machine.
template <class T>
bool IsDue(const std::future<T>& job, std::int64_t due) {
    if (Clock::IsInjected()) return Time::FrameCount() >= due;
    return job.wait_for(std::chrono::seconds(0)) != std::future_status::timeout;
}

/// Lets the game go on until the job is due, on a stepped clock after `frames` frames. Passes on its result or what it
/// threw.
template <class T>
Task<T> ResultAfter(int frames, std::future<T> job) {
    const std::int64_t due = Time::FrameCount() + frames;
    do co_await NextFrame();
    while (!IsDue(job, due));
    co_return job.get();
}

}  // namespace engine
