#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/callback.h"

namespace engine {

/// What a suspended routine waits for. Made by the functions below and passed to `co_await`.
struct Wait {
    enum class Kind { Frame, EndOfFrame, Scaled, Unscaled, Condition };
    Kind kind = Kind::Frame;
    double until = 0;
    std::function<bool()> condition = nullptr;

    bool await_ready() const { return kind == Kind::Condition && condition(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> routine) {
        routine.promise().thread->wait = this;
    }
    void await_resume() const {}
};

Wait NextFrame();
Wait EndOfFrame();
/// Both span at least one frame, also for 0.
Wait Seconds(float scaled);
Wait RealSeconds(float unscaled);
/// Goes on at once when the condition already holds; otherwise it is tested every frame.
/// Capture by reference, `[&]`: g++ 12 destroys what a lambda inside a `co_await` expression holds by value twice.
template <class F>
Wait Until(F&& condition) {
    static_assert(std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<F>, "capture with [&]");
    return {Wait::Kind::Condition, 0, std::forward<F>(condition)};
}
template <class F>
Wait While(F&& condition) {
    Wait wait = Until(std::forward<F>(condition));
    wait.condition = std::not_fn(std::move(wait.condition));
    return wait;
}

namespace detail {

/// A routine and the chain of routines that it awaits.
struct Thread {
    std::coroutine_handle<> innermost;
    const Wait* wait = nullptr;

    bool WaitsForEndOfFrame() const { return wait && wait->kind == Wait::Kind::EndOfFrame; }
    bool IsDue(bool endOfFrame) const;
    void Resume();
};

struct PromiseBase {
    struct Final : std::suspend_always {
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> routine) noexcept {
            routine.promise().thread->innermost = routine.promise().caller;
        }
    };
    std::suspend_always initial_suspend() noexcept { return {}; }
    Final final_suspend() noexcept { return {}; }
    void unhandled_exception() { failure = std::current_exception(); }

    Thread own;
    Thread* thread = &own;
    std::coroutine_handle<> caller;
    std::exception_ptr failure;
};

template <class T>
struct PromiseResult : PromiseBase {
    void return_value(T value) { result = std::move(value); }
    T Take() { return std::move(*result); }
    std::optional<T> result;
};

template <>
struct PromiseResult<void> : PromiseBase {
    void return_void() {}
    void Take() {}
};

}  // namespace detail

/// A resumable routine with a result. It does nothing until it is started, stepped or awaited; awaiting it runs it at
/// once, as part of the caller. Write it as a member or free function that takes its arguments by value, never as a
/// capturing lambda, and name braced temporaries and lambdas that capture by value before a `co_await`
/// expression that would contain them.
template <class T>
class [[nodiscard]] Task {
public:
    struct promise_type : detail::PromiseResult<T> {
        Task get_return_object() {
            auto frame = std::coroutine_handle<promise_type>::from_promise(*this);
            this->own.innermost = frame;
            return Task(frame);
        }
    };

    Task() = default;
    Task(Task&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
    Task& operator=(Task other) noexcept {
        std::swap(frame_, other.frame_);
        return *this;
    }
    ~Task() {
        if (frame_) frame_.destroy();
    }

    bool IsDone() const { return !frame_ || frame_.done(); }

    /// Steps the routine by hand if its wait is over; returns whether it has more to do. Passes on its exception.
    /// The task must outlive the call.
    bool Step() { return !IsDone() && Step(frame_.promise().own.WaitsForEndOfFrame()); }

    bool await_ready() const { return !frame_; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> caller) {
        auto& promise = frame_.promise();
        promise.caller = caller;
        promise.thread = caller.promise().thread;
        promise.thread->innermost = frame_;
    }
    T await_resume() {
        if (!frame_) ThrowEmpty("empty routine", typeid(Task*));
        if (frame_.promise().failure) std::rethrow_exception(frame_.promise().failure);
        return frame_.promise().Take();
    }

private:
    friend class RoutineRunner;
    explicit Task(std::coroutine_handle<promise_type> frame) : frame_(frame) {}

    bool Step(bool endOfFrame) {
        if (IsDone()) return false;
        auto& promise = frame_.promise();
        if (promise.own.IsDue(endOfFrame)) promise.own.Resume();
        if (promise.failure) std::rethrow_exception(promise.failure);
        return !frame_.done();
    }

    std::coroutine_handle<promise_type> frame_;
};

using Routine = Task<void>;

/// Refers to a started routine or timer. Dropping it stops nothing. `co_await` waits until it no longer runs.
class RoutineHandle {
public:
    bool IsRunning() const;
    explicit operator bool() const { return IsRunning(); }
    /// Ends it for good. Safe on an unset handle and from inside the routine itself, which then runs up to its next
    /// wait.
    void Stop();
    /// Lets a suspended routine go on from where it waited, if its owner still lives.
    void Resume();
    Wait operator co_await() const;

private:
    friend class RoutineRunner;
    struct Job;
    std::shared_ptr<Job> job_;
};

/// Steps every started routine once a frame, in the order in which they were started.
class RoutineRunner {
public:
    /// Takes the first step inside the call.
    static RoutineHandle StartNow(Owner owner, Routine routine, const void* group = nullptr);
    /// Takes the first step on the next pass. The routine ends with its owner, whether that is active or not.
    static RoutineHandle Start(Owner owner, Routine routine);

    static void StopGroup(const void* group);
    static void SuspendGroup(const void* group);

    /// For the frame loop.
    static void Pass(bool endOfFrame);
    /// Frees the routines that can never run again.
    static void Sweep();
    static void StopAll();

private:
    static std::vector<std::shared_ptr<RoutineHandle::Job>>& Jobs();
    static RoutineHandle Enlist(Owner owner, Routine routine, const void* group);
    static void Step(RoutineHandle::Job& job, bool endOfFrame);
};

/// Timers on scaled time. They end with the callback's owner.
RoutineHandle After(float seconds, Action action);
RoutineHandle Every(float seconds, Action action);

namespace detail {
template <class Read, class Changed>
Routine WatchValue(Read read, Changed changed) {
    for (auto last = read();;) {
        changed(last);
        do co_await NextFrame();
        while (read() == last);
        last = read();
    }
}
}  // namespace detail

/// Calls `changed(value)` now, and in every frame in which `read()` differs from the frame before.
template <class Read, class Changed>
RoutineHandle Watch(Owner owner, Read read, Changed changed) {
    return RoutineRunner::StartNow(std::move(owner), detail::WatchValue(std::move(read), std::move(changed)));
}

/// Lets a routine wait for a callback. Copies share one value.
///
///     Pending<int> choice;
///     dialog->onChosen = choice.Setter();
///     const int chosen = co_await choice.Get();
template <class T = bool>
class Pending {
public:
    void Set(T value) const { *value_ = std::move(value); }
    /// `Args` is the callback's parameter type where that is not `T` itself, such as `const T&`.
    template <class Arg = T>
    Callback<Arg> Setter() const {
        return {Owner::Forever(), [self = *this](Arg value) { self.Set(value); }};
    }
    /// For a callback that carries no value: sets a default `T`.
    template <class... Args>
    Callback<Args...> Signal() const {
        return {Owner::Forever(), [self = *this] { self.Set(T{}); }};
    }
    Task<T> Get() const { return Await(value_); }

private:
    static Task<T> Await(std::shared_ptr<std::optional<T>> value) {
        while (!value->has_value()) co_await NextFrame();
        co_return **value;
    }

    std::shared_ptr<std::optional<T>> value_ = std::make_shared<std::optional<T>>();
};

}  // namespace engine
