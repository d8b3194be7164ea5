#pragma once

#include <memory>

namespace Kp {

namespace detail {
void ClearOnReset(std::shared_ptr<void>& slot);
}

/// Base of an interface through which a layer calls upward. The client connects one implementation after each reset.
template <class Interface>
class Port {
public:
    virtual ~Port() = default;

    static void Connect(std::shared_ptr<Interface> implementation) {
        detail::ClearOnReset(slot_);
        slot_ = std::move(implementation);
    }
    /// Borrowed for the current call; null while nothing is connected.
    static Interface* Find() { return static_cast<Interface*>(slot_.get()); }

private:
    static inline std::shared_ptr<void> slot_;
};

}  // namespace Kp
