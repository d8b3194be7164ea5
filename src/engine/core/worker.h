#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <thread>

namespace engine {

/// A thread that does jobs one after another, for work that would hold up a frame. A job touches nothing of the scene
/// and does not log. `IsDue` tells when the game takes its outcome.
class Worker {
public:
    Worker() = default;
    /// Does the jobs that are left.
    ~Worker();

    /// The future passes on what the job throws.
    std::future<void> Post(std::function<void()> job);

private:
    void Run();

    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::pair<std::function<void()>, std::promise<void>>> jobs_;
    bool closing_ = false;
    std::thread thread_;
};

}  // namespace engine
