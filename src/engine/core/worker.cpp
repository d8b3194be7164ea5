/*
 * Runs posted jobs in order on one thread, which the first Post starts and the destructor joins
 * after the queue has drained.
 */
#include "engine/core/worker.h"

namespace engine {

Worker::~Worker() {
    {
        const std::lock_guard lock(mutex_);
        closing_ = true;
    }
    wake_.notify_one();
    if (thread_.joinable()) thread_.join();
}

std::future<void> Worker::Post(std::function<void()> job) {
    const std::lock_guard lock(mutex_);
    if (!thread_.joinable()) thread_ = std::thread(&Worker::Run, this);
    // Notifying before the job is queued works because the lock is held until both are done.
    wake_.notify_one();
    return jobs_.emplace_back(std::move(job), std::promise<void>()).second.get_future();
}

void Worker::Run() {
    for (;;) {
        std::unique_lock lock(mutex_);
        wake_.wait(lock, [this] { return closing_ || !jobs_.empty(); });
        if (jobs_.empty()) return;
        auto [job, done] = std::move(jobs_.front());
        jobs_.pop_front();
        lock.unlock();
        try {
            // Destroys the job and what it captured before the future becomes ready.
            std::exchange(job, nullptr)();
            done.set_value();
        } catch (...) {
            done.set_exception(std::current_exception());
        }
    }
}

}  // namespace engine
