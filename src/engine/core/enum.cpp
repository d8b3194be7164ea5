/*
 * Parses the text of an enumeration's member list once into names with values, which both lookups
 * then scan from the front.
 */
#include "engine/core/enum.h"

#include "engine/core/text.h"

namespace engine {

EnumTable::EnumTable(std::string_view declaration) {
    int next = 0;
    for (const auto& member : Split(declaration, ",")) {
        const auto sides = Split(member, "=");
        if (Trim(sides[0]).empty()) continue;
        // Base 0 also accepts hexadecimal and octal literals: "A, B = 0x10, C" gives 0, 16 and 17.
        if (sides.size() > 1) next = static_cast<int>(std::stol(sides[1], nullptr, 0));
        // A trailing underscore only keeps a name apart from a keyword.
        std::string_view name = Trim(sides[0]);
        if (name.ends_with('_')) name.remove_suffix(1);
        entries.push_back({std::string(name), next});
        // Stops at the largest value, since stepping past it would overflow.
        if (next < INT32_MAX) ++next;
    }
}

std::string EnumTable::Name(int value) const {
    // Where members share a value, the first declared gives the name.
    const auto entry = std::ranges::find(entries, value, &Entry::value);
    return entry == entries.end() ? std::to_string(value) : entry->name;
}

std::optional<int> EnumTable::Find(std::string_view name, bool ignoreCase) const {
    for (const auto& entry : entries)
        if (ignoreCase ? EqualsIgnoreCase(entry.name, name) : entry.name == name) return entry.value;
    return std::nullopt;
}

}  // namespace engine
