#pragma once

#include "engine/core/text.h"

namespace engine {

/// Follows a "<" that opens no tag. The text's reader drops it.
inline constexpr std::string_view kNoTagMark = "\u200B";

/// Makes a player's own words safe to put inside a text that has tags: they read as they were written.
inline std::string Literal(std::string_view words) { return Replace(words, "<", "<" + std::string(kNoTagMark)); }

}  // namespace engine
