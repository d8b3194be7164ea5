#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/enum.h"

namespace engine {

/// One argument of `Format`. Borrows text, so it lives for the call only.
class FormatArgument {
public:
    struct Enumerator {
        const EnumTable* table;
        int value;
    };

    FormatArgument(bool v) : value(v) {}
    FormatArgument(const char& v) : value(std::string_view(&v, 1)) {}
    FormatArgument(float v) : value(v) {}
    FormatArgument(double v) : value(v) {}
    FormatArgument(const char* v) : value(std::string_view(v)) {}
    FormatArgument(std::string_view v) : value(v) {}
    FormatArgument(const std::string& v) : value(std::string_view(v)) {}
    template <std::integral I>
    FormatArgument(I v) : value(static_cast<std::int64_t>(v)) {}
    template <NamedEnum E>
    FormatArgument(E v) : value(Enumerator{&EnumTableOf<E>(), static_cast<int>(v)}) {}

    std::variant<bool, std::int64_t, float, double, std::string_view, Enumerator> value;
};

std::string FormatList(std::string_view pattern, std::initializer_list<FormatArgument> arguments);

/// Composite formatting, independent of the locale: `{0}`, `{0,4}`, `{0,-4}`, `{0:D2}`, `{0:X2}`, `{0:F1}`, `{0:N0}`,
/// `{0:#,0}`, `{0:0.00}`, `{{` and `}}`. Floats show at most 7 significant digits, truth values "True" or "False",
/// enumerations their name. A malformed pattern throws `UsageError`.
template <class... Args>
std::string Format(std::string_view pattern, const Args&... arguments) {
    return FormatList(pattern, {FormatArgument(arguments)...});
}

template <class T>
std::string ToString(const T& value) {
    return Format("{0}", value);
}

}  // namespace engine
