/*
 * Percent-encodes text byte by byte, so a character outside ASCII becomes several escapes. The
 * string functions share `PercentEncodeString` and differ in the punctuation they keep.
 */
#include "kp/uri.h"

#include "engine/engine.h"

namespace {

// The unsigned parameter keeps bytes from 0x80 up positive, so 0xE3 becomes "%E3".
void AppendEscaped(std::string& text, unsigned char byte) { text += Format("%{0:X2}", static_cast<int>(byte)); }

}  // namespace

std::string RFC3986Uri::EscapeDataString(std::string_view text) {
    return PercentEncodeString(text, UnreservedCharacters);
}

std::string RFC3986Uri::EscapeUriString(std::string_view text) { return PercentEncodeString(text, ReservedCharacters); }

std::string RFC3986Uri::PercentEncodeString(std::string_view text, std::string_view keep) {
    std::string escaped;
    for (const char c : text) {
        const bool plain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
        if (plain || keep.find(c) != std::string_view::npos)
            escaped += c;
        else
            AppendEscaped(escaped, c);
    }
    return escaped;
}

std::string RFC3986Uri::HexEscape(char32_t character) {
    std::string escaped;
    // One escape for each UTF-8 byte: U+3042 gives "%E3%81%82".
    for (const char byte : engine::ToUtf8({&character, 1})) AppendEscaped(escaped, byte);
    return escaped;
}

std::string Kp::EscapeURL(std::string_view text) {
    // A '+' in the text is already "%2B" by now, so the two stay distinct: "a+b c" gives
    // "a%2Bb+c".
    return engine::Replace(RFC3986Uri::EscapeDataString(text), "%20", "+");
}
