#pragma once

#include <concepts>
#include <memory>

#include "engine/core/error.h"

namespace engine {

/// A shared, possibly absent reference to a record or an asset. Using an absent one throws `UsageError`.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(std::shared_ptr<T> target) : target_(std::move(target)) {}
    template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other) : target_(other.Shared()) {}

    T* Get() const { return target_.get(); }
    const std::shared_ptr<T>& Shared() const { return target_; }
    T& operator*() const {
        if (!target_) ThrowEmpty("absent reference", typeid(T*));
        return *target_;
    }
    T* operator->() const { return &**this; }
    explicit operator bool() const { return target_ != nullptr; }

    /// Absent when the target is not a `U`.
    template <class U>
    Ref<U> As() const {
        return std::dynamic_pointer_cast<U>(target_);
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.target_ == b.target_; }

private:
    std::shared_ptr<T> target_;
};

template <class T, class... Args>
Ref<T> MakeRef(Args&&... args) {
    return std::make_shared<T>(std::forward<Args>(args)...);
}

}  // namespace engine
