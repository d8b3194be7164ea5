#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// UTF-8 text. Invalid bytes read as U+FFFD; nothing depends on the locale.
namespace engine {

/// Reads the character at byte `position` (which must be inside the text) and moves past it.
char32_t NextCharacter(std::string_view text, std::size_t& position);
void AppendCharacter(std::string& text, char32_t character);
std::u32string ToUtf32(std::string_view text);
std::string ToUtf8(std::u32string_view text);

int CharacterCount(std::string_view text);
int Utf16Length(std::string_view text);
/// Counts in characters; a range past the end is cut short.
std::string Substring(std::string_view text, int first, int count = INT32_MAX);

/// Includes the ideographic space U+3000.
bool IsWhiteSpace(char32_t character);
std::string_view Trim(std::string_view text);
std::string_view TrimStart(std::string_view text);
std::string_view TrimEnd(std::string_view text);
/// Drops line breaks and all other control characters.
std::string WithoutControls(std::string_view text);

/// Only the ASCII letters change.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

bool Contains(std::string_view text, std::string_view piece);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
/// Splits at each of the ASCII `separators`.
std::vector<std::string> Split(std::string_view text, std::string_view separators, bool keepEmpty = true);
std::string Join(std::span<const std::string> pieces, std::string_view separator);

/// The whole text must be the value; white space around it and a leading '+' are allowed.
std::optional<int> ParseInt(std::string_view text);
std::optional<std::int64_t> ParseInt64(std::string_view text);
/// Refuses infinities and not-a-number.
std::optional<float> ParseFloat(std::string_view text);
/// "true" or "false" in any case.
std::optional<bool> ParseBool(std::string_view text);

/// Binary data. It shares its type with text, so the two pass through ciphers, files and requests without copies.
using Bytes = std::string;

}  // namespace engine
