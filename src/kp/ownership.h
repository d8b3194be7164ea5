#pragma once

#include <memory>
#include <utility>

namespace Kp {

/// Says who moves an animated value: the last one to take it over. Whoever moved it before stops where it is.
class Ownership {
public:
    /// Kept for as long as the movement lasts. False once another has taken the value over or set it, or it is gone.
    class Claim {
    public:
        Claim() = default;
        explicit operator bool() const { return held_ && *held_; }

    private:
        friend class Ownership;
        explicit Claim(std::shared_ptr<bool> held) : held_(std::move(held)) {}
        std::shared_ptr<bool> held_;
    };

    Ownership() = default;
    Ownership(const Ownership&) = delete;
    Ownership& operator=(const Ownership&) = delete;
    ~Ownership() { End(); }

    [[nodiscard]] Claim Take() {
        End();
        const auto held = std::make_shared<bool>(true);
        mover_ = held;
        return Claim(held);
    }
    /// For one who only sets the value. Returns whether it was being moved.
    bool End() {
        const auto held = std::exchange(mover_, {}).lock();
        if (held) *held = false;
        return !!held;
    }
    bool IsMoving() const { return !mover_.expired(); }
    /// Whoever moves `other` moves this value from now on.
    void Inherit(Ownership& other) {
        End();
        std::swap(mover_, other.mover_);
    }

private:
    std::weak_ptr<bool> mover_;
};

}  // namespace Kp
