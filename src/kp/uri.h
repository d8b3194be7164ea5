#pragma once

#include <string>
#include <string_view>

/// Percent-encoding of UTF-8 text.
class RFC3986Uri {
public:
    static constexpr std::string_view UnreservedCharacters = "-._~";
    static constexpr std::string_view ReservedCharacters = "-._~:/?#[]@!$&'()*+,;=";

    static std::string EscapeDataString(std::string_view text);
    static std::string EscapeUriString(std::string_view text);
    /// ASCII letters, digits and the characters of `keep` stay.
    static std::string PercentEncodeString(std::string_view text, std::string_view keep);
    static std::string HexEscape(char32_t character);
};

namespace Kp {
/// Form encoding: like `EscapeDataString`, but a space becomes '+'.
std::string EscapeURL(std::string_view text);
}  // namespace Kp
