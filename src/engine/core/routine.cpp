/*
 * Runs coroutines as jobs in one process-wide list, stepped by the frame loop. A job is enlisted,
 * then each `Pass` resumes it if its current wait is over, until it finishes, fails, is stopped or
 * loses its owner. Ending only marks a job and frees its coroutine; `Sweep` later takes it off the
 * list. Timers are ordinary routines built on the same path.
 */
#include "engine/core/routine.h"

#include "engine/core/time.h"

namespace engine {

Wait NextFrame() { return {Wait::Kind::Frame}; }
Wait EndOfFrame() { return {Wait::Kind::EndOfFrame}; }
Wait Seconds(float scaled) { return {Wait::Kind::Scaled, Time::Now() + scaled}; }
Wait RealSeconds(float unscaled) { return {Wait::Kind::Unscaled, Time::UnscaledNow() + unscaled}; }

bool detail::Thread::IsDue(bool endOfFrame) const {
    // An end-of-frame wait is due only in the end-of-frame pass, and any other wait only in the
    // normal one.
    if (endOfFrame != WaitsForEndOfFrame()) return false;
    if (!wait) return true;
    // Rounding must not make a wait of exactly n frames last n + 1.
    constexpr double kSlack = 1e-5;
    switch (wait->kind) {
        case Wait::Kind::Scaled:
            return Time::Now() + kSlack >= wait->until;
        case Wait::Kind::Unscaled:
            return Time::UnscaledNow() + kSlack >= wait->until;
        case Wait::Kind::Condition:
            return wait->condition();
        default:
            return true;
    }
}

// Entering and leaving an awaited routine both come back here, so a long chain of them needs no stack.
void detail::Thread::Resume() {
    // The old wait lives in the coroutine's frame and is gone once that goes on. The loop stops
    // when a new wait is set or the outermost routine finishes, which leaves `innermost` null.
    wait = nullptr;
    while (innermost && !wait) innermost.resume();
}

struct RoutineHandle::Job {
    Owner owner;
    Routine routine;
    const void* group = nullptr;
    std::int64_t lastFrame = -1;
    bool ended = false;
    bool suspended = false;
    bool stepping = false;

    bool IsRunning() const { return !ended && !suspended && owner.IsAlive(); }

    void End() {
        ended = true;
        // A coroutine must not be destroyed while it runs, so a job stopped from inside is freed
        // by `RoutineRunner::Step` afterwards.
        if (!stepping) routine = {};
    }
};

bool RoutineHandle::IsRunning() const { return job_ && job_->IsRunning(); }

void RoutineHandle::Stop() {
    // The copy keeps the job alive, as destroying the routine may destroy this very handle.
    if (const auto job = job_) job->End();
}

void RoutineHandle::Resume() {
    if (job_) job_->suspended = false;
}

Wait RoutineHandle::operator co_await() const {
    // Held weakly, so that a waiting routine does not count as a holder in `Sweep`. A suspended
    // job also ends the wait.
    const auto ended = [watched = std::weak_ptr(job_)] {
        const auto job = watched.lock();
        return !job || !job->IsRunning();
    };
    return Until(ended);
}

std::vector<std::shared_ptr<RoutineHandle::Job>>& RoutineRunner::Jobs() {
    static auto* const jobs = new std::vector<std::shared_ptr<RoutineHandle::Job>>;
    return *jobs;
}

RoutineHandle RoutineRunner::Enlist(Owner owner, Routine routine, const void* group) {
    RoutineHandle handle;
    handle.job_ = std::make_shared<RoutineHandle::Job>(std::move(owner), std::move(routine), group);
    Jobs().push_back(handle.job_);
    return handle;
}

RoutineHandle RoutineRunner::Start(Owner owner, Routine routine) {
    return Enlist(std::move(owner), std::move(routine), nullptr);
}

RoutineHandle RoutineRunner::StartNow(Owner owner, Routine routine, const void* group) {
    auto handle = Enlist(std::move(owner), std::move(routine), group);
    Step(*handle.job_, false);
    return handle;
}

void RoutineRunner::Step(RoutineHandle::Job& job, bool endOfFrame) {
    if (!job.IsRunning() || job.stepping) return;
    // Keeps the normal pass from stepping a routine again in the frame in which `StartNow` already
    // did.
    job.lastFrame = Time::FrameCount();
    job.stepping = true;
    // Stays false when the step throws, so a failed routine ends.
    bool more = false;
    Guarded("a routine", [&] { more = job.routine.Step(endOfFrame); });
    job.stepping = false;
    if (!more || job.ended) job.End();
}

void RoutineRunner::Pass(bool endOfFrame) {
    auto& jobs = Jobs();
    const std::int64_t frame = Time::FrameCount();
    // The count is fixed up front, so routines started during the pass wait for the next one.
    // Indices survive the list growing.
    for (std::size_t i = 0, count = jobs.size(); i < count; ++i)
        if (endOfFrame || jobs[i]->lastFrame != frame) Step(*jobs[i], endOfFrame);
}

void RoutineRunner::StopGroup(const void* group) {
    for (std::size_t i = 0, count = Jobs().size(); i < count; ++i)
        if (Jobs()[i]->group == group) Jobs()[i]->End();
}

void RoutineRunner::SuspendGroup(const void* group) {
    for (const auto& job : Jobs())
        if (job->group == group) job->suspended = true;
}

// Ending a routine runs its locals' destructors, which may start others: hence the indices.
void RoutineRunner::Sweep() {
    auto& jobs = Jobs();
    // A suspended job whose only reference is this list has no handle left that could resume it.
    for (std::size_t i = 0; i < jobs.size(); ++i)
        if (!jobs[i]->owner.IsAlive() || (jobs[i]->suspended && jobs[i].use_count() == 1)) jobs[i]->End();
    std::erase_if(jobs, [](const auto& job) { return job->ended; });
}

void RoutineRunner::StopAll() {
    // The size is read anew each time, so routines started by destructors on the way are ended
    // too.
    for (std::size_t i = 0; i < Jobs().size(); ++i) Jobs()[i]->End();
    Jobs().clear();
}

namespace {

Routine Timer(float seconds, bool repeat, Action action) {
    double due = Time::Now();
    do {
        // Counting from when it was due keeps a repeating timer from drifting; a long stall is not caught up on.
        due = std::max(due + seconds, Time::Now());
        // A half-second timer due at 10.0 that fires at 10.02 is next due at 10.5 and waits 0.48.
        // If it fires at 12.0 instead, it is due at once and goes on in the next frame.
        co_await Seconds(static_cast<float>(due - Time::Now()));
        action();
    } while (repeat);
}

RoutineHandle StartTimer(float seconds, bool repeat, const Action& action) {
    // Starting now runs `Timer` to its first wait, so the time counts from this call and not from
    // the next pass.
    return RoutineRunner::StartNow(action.GetOwner(), Timer(seconds, repeat, action));
}

}  // namespace

RoutineHandle After(float seconds, Action action) { return StartTimer(seconds, false, action); }
RoutineHandle Every(float seconds, Action action) { return StartTimer(seconds, true, action); }

}  // namespace engine
