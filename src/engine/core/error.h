#pragma once

#include <stdexcept>
#include <string_view>
#include <typeinfo>

namespace engine {

/// A mistake in the program: an empty handle or an absent record was used.
class UsageError : public std::logic_error {
public:
    using std::logic_error::logic_error;
};

/// Damaged or missing content. The message names the file, and the line where there is one.
class LoadError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

[[noreturn]] void ThrowEmpty(const char* what, const std::type_info& pointerType);

/// Logs the exception being handled and tells the failure handler. Call only inside a catch block.
void ReportCurrentException(std::string_view where) noexcept;

/// Sets what runs after an exception was caught and logged: the game's way back to a safe screen.
void SetFailureHandler(void (*handler)());

/// Runs `body`; an exception is reported instead of passed on. Returns whether it ran to its end.
template <class F>
bool Guarded(std::string_view where, F&& body) noexcept {
    try {
        body();
        return true;
    } catch (...) {
        ReportCurrentException(where);
        return false;
    }
}

}  // namespace engine
