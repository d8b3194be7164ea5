/*
 * Decodes, measures, cuts and parses UTF-8 held in byte strings. NextCharacter is the one decoder:
 * counting, slicing, trimming and converting step through text with it, so they agree on where a
 * character ends and how broken bytes count. Searching, splitting, replacing and changing case
 * work on plain bytes. The number and bool parsers trim first and return an empty optional unless
 * the whole rest is a value.
 */
#include "engine/core/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }
bool IsScalar(char32_t c) { return c <= 0x10FFFF && (c < 0xD800 || c > 0xDFFF); }

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    // from_chars takes a minus but no plus, so one plus is dropped here. "+-5" keeps its plus and
    // is refused instead of being read as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Stopping early counts as failure: "12px" leaves end at the "p". A number too large for T,
    // such as 2147483648 for int, comes back as an error.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

}  // namespace

char32_t NextCharacter(std::string_view text, std::size_t& position) {
    const auto lead = static_cast<unsigned char>(text.at(position++));
    if (lead < 0x80) return lead;
    // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only begin overlong forms, and
    // leads above 0xF4 would pass U+10FFFF.
    if (lead < 0xC2 || lead > 0xF4) return kReplacement;

    const int following = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    // The mask keeps the lead's 5, 4 or 3 payload bits. For E2 82 AC the value grows from 2 to
    // 0x82 to 0x20AC.
    char32_t character = lead & (0x3F >> following);
    for (int i = 0; i < following; ++i) {
        // The offending byte is not consumed and becomes the next lead: E2 41 yields U+FFFD, then
        // "A".
        if (position >= text.size() || (text[position] & 0xC0) != 0x80) return kReplacement;
        character = character << 6 | (text[position++] & 0x3F);
    }
    // The smallest value that needs each length. E0 80 80 decodes to 0, below 0x800, and so reads
    // as U+FFFD.
    constexpr char32_t kLeast[] = {0, 0x80, 0x800, 0x10000};
    return character >= kLeast[following] && IsScalar(character) ? character : kReplacement;
}

void AppendCharacter(std::string& text, char32_t character) {
    if (!IsScalar(character)) character = kReplacement;
    const int following = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    constexpr unsigned kLead[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(kLead[following] | character >> 6 * following);
    for (int i = following - 1; i >= 0; --i) text += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
}

std::u32string ToUtf32(std::string_view text) {
    std::u32string result;
    for (std::size_t position = 0; position < text.size();) result += NextCharacter(text, position);
    return result;
}

std::string ToUtf8(std::u32string_view text) {
    std::string result;
    for (const char32_t character : text) AppendCharacter(result, character);
    return result;
}

int CharacterCount(std::string_view text) {
    int count = 0;
    for (std::size_t position = 0; position < text.size(); ++count) NextCharacter(text, position);
    return count;
}

int Utf16Length(std::string_view text) {
    int count = 0;
    for (std::size_t position = 0; position < text.size();) count += NextCharacter(text, position) > 0xFFFF ? 2 : 1;
    return count;
}

// Steps by characters but cuts by bytes: first 1 and count 1 in "añb" take bytes 1 and 2. A
// negative first acts as 0, and a count of 0 or less gives an empty string.
std::string Substring(std::string_view text, int first, int count) {
    std::size_t begin = 0;
    for (; first > 0 && begin < text.size(); --first) NextCharacter(text, begin);
    std::size_t end = begin;
    for (; count > 0 && end < text.size(); --count) NextCharacter(text, end);
    return std::string(text.substr(begin, end - begin));
}

bool IsWhiteSpace(char32_t c) {
    if (c < 0x80) return c == ' ' || (c >= '\t' && c <= '\r');
    return c == 0x85 || c == 0xA0 || c == 0x1680 || (c >= 0x2000 && c <= 0x200A) || c == 0x2028 || c == 0x2029 ||
           c == 0x202F || c == 0x205F || c == 0x3000;
}

std::string_view TrimStart(std::string_view text) {
    for (std::size_t next = 0; !text.empty() && IsWhiteSpace(NextCharacter(text, next)); next = 0)
        text.remove_prefix(next);
    return text;
}

std::string_view TrimEnd(std::string_view text) {
    while (!text.empty()) {
        std::size_t last = text.size() - 1;
        while (last > 0 && (text[last] & 0xC0) == 0x80) --last;
        std::size_t end = last;
        // The last character must reach exactly to the end. After a space followed by a stray
        // 0x80, decoding stops one byte short, so nothing is trimmed.
        if (!IsWhiteSpace(NextCharacter(text, end)) || end != text.size()) break;
        text = text.substr(0, last);
    }
    return text;
}

std::string_view Trim(std::string_view text) { return TrimEnd(TrimStart(text)); }

std::string WithoutControls(std::string_view text) {
    std::string result(text);
    // Taking the byte as unsigned keeps those of multi-byte characters, which as signed chars
    // would be negative and fall below the space.
    std::erase_if(result, [](unsigned char c) { return c < ' ' || c == 0x7F; });
    return result;
}

std::string ToLower(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), Lower);
    return result;
}

std::string ToUpper(std::string_view text) {
    std::string result(text);
    for (char& c : result)
        if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
    return result;
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

bool Contains(std::string_view text, std::string_view piece) { return text.find(piece) != std::string_view::npos; }

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    std::string result;
    // An empty `from` would be found at 0 for ever, so it leaves the text as it is. Inserted text
    // is not searched again.
    for (std::size_t at; !from.empty() && (at = text.find(from)) != std::string_view::npos;) {
        result.append(text.substr(0, at)).append(to);
        text.remove_prefix(at + from.size());
    }
    return result.append(text);
}

std::vector<std::string> Split(std::string_view text, std::string_view separators, bool keepEmpty) {
    std::vector<std::string> pieces;
    for (;;) {
        const std::size_t at = text.find_first_of(separators);
        // Without a separator `at` is npos and the piece is all that remains. Empty text therefore
        // gives one empty piece, or none without keepEmpty.
        if (const auto piece = text.substr(0, at); keepEmpty || !piece.empty()) pieces.emplace_back(piece);
        if (at == std::string_view::npos) return pieces;
        text.remove_prefix(at + 1);
    }
}

std::string Join(std::span<const std::string> pieces, std::string_view separator) {
    std::string result;
    // Goes by the address of the first piece, not by an empty result, so that {"", "a"} joins to
    // ",a".
    for (const auto& piece : pieces) result.append(&piece == pieces.data() ? "" : separator).append(piece);
    return result;
}

std::optional<int> ParseInt(std::string_view text) { return ParseNumber<int>(text); }
std::optional<std::int64_t> ParseInt64(std::string_view text) { return ParseNumber<std::int64_t>(text); }

std::optional<float> ParseFloat(std::string_view text) {
    const auto value = ParseNumber<float>(text);
    return value && std::isfinite(*value) ? value : std::nullopt;
}

std::optional<bool> ParseBool(std::string_view text) {
    text = Trim(text);
    if (EqualsIgnoreCase(text, "true")) return true;
    if (EqualsIgnoreCase(text, "false")) return false;
    return std::nullopt;
}

}  // namespace engine
