#pragma once

#include <future>

#include "engine/core/routine.h"

namespace engine {

/// Starts work that would hold up a frame on a thread of its own. Like a `Worker`'s job, it touches nothing of the
/// scene and does not log. It is always finished: dropping the future waits for it.
template <class Job>
auto InBackground(Job job) {
    return std::async(std::launch::async, std::move(job));
}

/// Lets `frames` frames pass, then waits for what is left of the job, and passes on its result or what it threw. The
/// game thus goes on in the same frame on any machine.
template <class T>
Task<T> ResultAfter(int frames, std::future<T> job) {
    for (; frames > 0; --frames) co_await NextFrame();
    co_return job.get();
}

}  // namespace engine
