/*
 * Turns percent escapes into bytes in one pass, so its own output is not decoded again: %2541
 * becomes %41.
 */
#include "engine/platform/url.h"

#include <charconv>

namespace engine {

std::string PercentDecode(std::string_view escaped) {
    std::string plain;
    for (std::size_t i = 0; i < escaped.size(); ++i) {
        unsigned char byte = 0;
        const char* digits = escaped.data() + i + 1;
        // Both digits must be consumed, so %4G stays as it is.
        const bool isEscape = escaped[i] == '%' && i + 2 < escaped.size() &&
                              std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
        plain += isEscape ? static_cast<char>(byte) : escaped[i];
        if (isEscape) i += 2;
    }
    return plain;
}

}  // namespace engine
