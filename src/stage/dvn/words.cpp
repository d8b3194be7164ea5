/*
 * Turns script text into typed values and throws ScriptError, quoting the text, when it does not
 * fit. Words keeps the fields of one line; Bool and EnumValue read them through operator[], so a
 * missing field fails there before any conversion is tried.
 */
#include "stage/dvn/words.h"

namespace dvn {

std::string SourcePosition::ToString() const { return Format("{0}:{1}", file ? *file : std::string("?"), line); }

int ToInt(std::string_view text) {
    if (const auto value = engine::ParseInt(text)) return *value;
    throw ScriptError("\"{0}\" is not a whole number", text);
}

float ToFloat(std::string_view text) {
    if (const auto value = engine::ParseFloat(text)) return *value;
    throw ScriptError("\"{0}\" is not a number", text);
}

Type ToType(std::string_view name) {
    // Type::Template is reached only by the script word "Prefab"; its own name is refused below.
    if (name == "Prefab") return Type::Template;
    if (const auto type = engine::ParseEnum<Type>(name); type && type != Type::Template) return *type;
    throw ScriptError("\"{0}\" is not an object type", name);
}

OptionType ToOptionType(std::string_view name) {
    if (const auto type = engine::ParseEnum<OptionType>(engine::Replace(name, "PREFAB_", "TEMPLATE_"))) return *type;
    throw ScriptError("\"{0}\" is not an option type", name);
}

Words Words::Split(std::string_view line, std::string_view separators) {
    return Words(engine::Split(line, separators));
}

const std::string& Words::operator[](int index) const {
    if (index < 0 || index >= size()) throw ScriptError("\"{0}\" lacks field {1}", engine::Join(fields_, " "), index);
    return fields_[static_cast<std::size_t>(index)];
}

std::string Words::TextUnlessDash(int index) const {
    auto text = TextOrEmpty(index);
    // A negative number such as "-5" also starts with a dash and comes back empty, so such fields
    // need Int or Float.
    return text.starts_with('-') ? std::string() : text;
}

bool Words::Bool(int index) const {
    if (const auto value = engine::ParseBool((*this)[index])) return *value;
    throw ScriptError("\"{0}\" is neither true nor false", (*this)[index]);
}

int Words::EnumValue(int index, const engine::EnumTable& table) const {
    const auto& text = (*this)[index];
    const auto number = engine::ParseInt(text);
    Arguments names;
    // Text "2" matches the entry whose value is 2. For a word the number is empty and equals no
    // entry, so just the name can match. The first match in table order wins.
    for (const auto& entry : table.entries)
        if (entry.name == text || entry.value == number) return entry.value;
    for (const auto& entry : table.entries) names.push_back(entry.name);
    throw ScriptError("\"{0}\" is not one of {1}", text, engine::Join(names, ", "));
}

Words Words::From(int first) const {
    // A start past the end is cut to the size, so From(5) on three fields gives no fields.
    return Words(Arguments(fields_.begin() + std::min(first, size()), fields_.end()));
}

int Words::Find(std::string_view key) const {
    // Counting down makes the last match win: in "set a b a" the key "a" gives 3. Index 0 is not
    // compared, which leaves 0 free to mean none.
    for (int index = size() - 1; index > 0; --index)
        if ((*this)[index] == key) return index;
    return 0;
}

}  // namespace dvn
