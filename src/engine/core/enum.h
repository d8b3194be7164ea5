#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Declares an enumeration whose names are known at run time. Explicit values must be integer literals.
#define ENGINE_ENUM(Name, ...)             \
    enum class Name : int { __VA_ARGS__ }; \
    constexpr const char* EnumDeclaration(Name) { return #__VA_ARGS__; }

/// `ENGINE_ENUM` for use inside a class.
#define ENGINE_MEMBER_ENUM(Name, ...)      \
    enum class Name : int { __VA_ARGS__ }; \
    friend constexpr const char* EnumDeclaration(Name) { return #__VA_ARGS__; }

namespace engine {

class EnumTable {
public:
    struct Entry {
        std::string name;
        int value;
    };
    explicit EnumTable(std::string_view declaration);
    std::string Name(int value) const;
    std::optional<int> Find(std::string_view name, bool ignoreCase) const;

    std::vector<Entry> entries;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) {
    EnumDeclaration(value);
};

template <NamedEnum E>
const EnumTable& EnumTableOf() {
    static const EnumTable table(EnumDeclaration(E{}));
    return table;
}

/// The member's name, or the number in decimal when the value has none.
template <NamedEnum E>
std::string EnumName(E value) {
    return EnumTableOf<E>().Name(static_cast<int>(value));
}

/// Takes names only, not numbers.
template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view name, bool ignoreCase = false) {
    if (auto value = EnumTableOf<E>().Find(name, ignoreCase)) return static_cast<E>(*value);
    return std::nullopt;
}

/// All members, in the order of their declaration.
template <NamedEnum E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (const auto& entry : EnumTableOf<E>().entries) values.push_back(static_cast<E>(entry.value));
    return values;
}

}  // namespace engine
