#pragma once

#include <concepts>
#include <cstddef>
#include <new>
#include <utility>

#include "engine/core/error.h"

namespace engine {

class Tracked;
template <class T>
class Handle;

/// A weak token for something's lifetime. Deferred work names one and is dropped once it has ended.
/// Converts from `this` and from any handle. Main thread only.
class Owner {
public:
    /// An owner that is already gone.
    Owner() = default;
    Owner(const Tracked* target);
    template <class T>
    Owner(const Handle<T>& handle) : Owner(handle.owner_) {}
    Owner(const Owner& other) : life_(other.life_) {
        if (life_) ++life_->references;
    }
    Owner(Owner&& other) noexcept : life_(std::exchange(other.life_, nullptr)) {}
    Owner& operator=(Owner other) noexcept {
        std::swap(life_, other.life_);
        return *this;
    }
    ~Owner() {
        if (life_) Release();
    }

    /// For work that captures only values, shared state and handles, and so may run at any time.
    static Owner Forever();

    bool IsAlive() const { return life_ && life_->alive; }

private:
    friend class Tracked;
    struct Life {
        int references = 1;
        bool alive = true;
    };
    void Release() noexcept;

    Life* life_ = nullptr;
};

/// Base of everything that a `Handle` can point to or that can own a callback. A copy has a life of its own.
class Tracked {
public:
    Tracked();
    Tracked(const Tracked&) : Tracked() {}
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked() { EndLife(); }

    bool IsAlive() const { return self_.IsAlive(); }

protected:
    /// Empties every handle to this object ahead of its destructor.
    void EndLife() { self_.life_->alive = false; }

private:
    friend class Owner;
    Owner self_;
};

inline Owner::Owner(const Tracked* target) : Owner(target ? target->self_ : Owner()) {}

/// A member that owns callbacks on behalf of a plain object. `Renew` drops all that were given out so far.
class Scope {
public:
    Scope() = default;
    Scope(const Scope&) {}
    Scope& operator=(const Scope&) { return *this; }
    operator Owner() const { return &token_; }
    void Renew() {
        token_.~Tracked();
        new (&token_) Tracked;
    }

private:
    Tracked token_;
};

/// A weak reference: empty once its target is destroyed. Using an empty one throws `UsageError`.
template <class T>
class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* target) : target_(target), owner_(static_cast<const Tracked*>(target)) {}
    Handle(T& target) : Handle(&target) {}
    template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Handle(const Handle<U>& other)
        : target_(other.Get()), owner_(other) {}

    /// Borrowed for the current call only; null when empty.
    T* Get() const { return owner_.IsAlive() ? target_ : nullptr; }
    T& operator*() const {
        if (!owner_.IsAlive()) ThrowEmpty("empty handle", typeid(T*));
        return *target_;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return owner_.IsAlive(); }

    /// Empty when the target is not a `U`.
    template <class U>
    Handle<U> As() const {
        return dynamic_cast<U*>(Get());
    }

    friend bool operator==(const Handle& a, const Handle& b) { return a.Get() == b.Get(); }

private:
    friend class Owner;
    T* target_ = nullptr;
    Owner owner_;
};

}  // namespace engine
