/*
 * Logs caught exceptions and offers failures to one optional process-wide handler. It also runs
 * the reset hooks that `OnReset` constructors register, and frees an owner's shared life when its
 * last reference is released. The failure handler is itself such state, so a reset hook clears it.
 */
#include <cxxabi.h>

#include <cstdlib>

#include "engine/core/handle.h"
#include "engine/core/log.h"
#include "engine/core/reset.h"

namespace engine {
namespace {

void (*failureHandler)() = nullptr;
const OnReset resetFailureHandler{[] { failureHandler = nullptr; }};

// Built on first use, because `OnReset` constants in other files may register before this file's
// globals are initialised.
std::vector<void (*)()>& ResetHooks() {
    static std::vector<void (*)()> hooks;
    return hooks;
}

std::string DescribeCurrentException() {
    try {
        throw;
    } catch (const std::exception& failure) {
        return failure.what();
    } catch (...) {
        return "unknown exception";
    }
}

}  // namespace

void ThrowEmpty(const char* what, const std::type_info& pointerType) {
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(pointerType.name(), nullptr, nullptr, nullptr), std::free);
    std::string_view target = name ? name.get() : pointerType.name();
    // The pointer type `Foo*` thus reads as `Foo` in the message.
    if (target.ends_with('*')) target.remove_suffix(1);
    throw UsageError(Format("{0} to {1}", what, target));
}

void ReportCurrentException(std::string_view where) noexcept {
    Log::Error("Failure in {0}: {1}", where, DescribeCurrentException());
    // A failure reported while the handler runs is logged but does not call it again, which could
    // recurse without end.
    static bool handling = false;
    if (!failureHandler || handling) return;
    handling = true;
    Guarded("the failure handler", failureHandler);
    handling = false;
}

void SetFailureHandler(void (*handler)()) { failureHandler = handler; }

Owner Owner::Forever() {
    static const auto* const everlasting = new Tracked;
    return everlasting;
}

void Owner::Release() noexcept {
    if (--life_->references == 0) delete life_;
}

Tracked::Tracked() { self_.life_ = new Owner::Life; }

OnReset::OnReset(void (*reset)()) { ResetHooks().push_back(reset); }

void detail::RunResetHooks() {
    for (std::size_t i = 0; i < ResetHooks().size(); ++i) Guarded("a reset", ResetHooks()[i]);
}

}  // namespace engine
