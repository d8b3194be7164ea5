#pragma once

#include <string>

namespace engine {

/// Undoes percent-encoding. A percent sign that starts no escape stays.
std::string PercentDecode(std::string_view escaped);

}  // namespace engine
