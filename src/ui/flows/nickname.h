#pragma once

#include <string>

/// The player's own name, as the first run and the options take it.
namespace Nickname {

/// Whether the name holds a pair of rich-text tags.
bool HasMarkup(const std::string& name);
/// False for such a name; the player is then told why it is refused.
bool Check(const std::string& name);

}  // namespace Nickname
