#pragma once

#include <string>
#include <string_view>

namespace AccountExtensions {

/// A test of syntax only.
bool IsValidEmail(std::string_view address);
/// A made-up display name.
std::string GetRandomName();

}  // namespace AccountExtensions
