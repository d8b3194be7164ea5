/*
 * Collects the fields and handlers that a component declares, finds them by name, and turns layout
 * text into their values. Each parser returns whether the text was understood, and the overloads
 * let vectors and enums build on the parsers for single numbers.
 */
#include "engine/scene/fields.h"

namespace engine {
namespace {

// A list is judged by its innermost element, so a list of plain values needs no binding.
bool NeedsBinding(const FieldType& type) {
    if (type.kind == FieldType::Kind::List) return NeedsBinding(*type.element);
    return type.kind != FieldType::Kind::Value && type.kind != FieldType::Kind::Event;
}

template <class T>
bool Assign(T& value, const std::optional<T>& parsed) {
    // Text that cannot be parsed leaves the old value, such as a default, in place.
    if (parsed) value = *parsed;
    return parsed.has_value();
}

/// One number stands for all the components.
template <int N>
bool ParseVector(std::string_view text, glm::vec<N, float>& value) {
    const auto words = Split(text, " \n", false);
    if (words.size() != N && words.size() != 1) return false;
    // With a single word the index is always 0, so "2" fills a Vec3 with (2, 2, 2). Two words for
    // a Vec3 have been refused above.
    for (int i = 0; i < N; ++i)
        if (!ParseField(words[i % words.size()], value[i])) return false;
    return true;
}

}  // namespace

void Fields::Add(std::string_view name, void* address, const FieldType& type, bool required) {
    fields.push_back({name, address, &type, required && NeedsBinding(type)});
}

const Fields::Field* Fields::FindField(std::string_view name) const {
    const auto found = std::ranges::find(fields, name, &Field::name);
    return found == fields.end() ? nullptr : &*found;
}

// From the back, so that a derived class's handler hides its base's.
const Fields::NamedHandler* Fields::FindHandler(std::string_view name) const {
    // This relies on an override of `Bind` calling its base first, which puts the derived handlers
    // last.
    const auto found = std::ranges::find(handlers.rbegin(), handlers.rend(), name, &NamedHandler::name);
    return found == handlers.rend() ? nullptr : &*found;
}

float Fields::NumberOf(const HandlerArgument& argument) {
    if (const auto* number = std::get_if<float>(&argument)) return *number;
    // Whole numbers and flags count as numbers too, so true gives 1. Anything else throws in
    // `IntegerOf`.
    return static_cast<float>(IntegerOf(argument));
}

int Fields::IntegerOf(const HandlerArgument& argument) {
    if (const auto* number = std::get_if<int>(&argument)) return *number;
    if (const auto* flag = std::get_if<bool>(&argument)) return *flag;
    if (const auto* number = std::get_if<float>(&argument)) return ToInt(*number);
    throw UsageError("the handler needs a number");
}

bool ParseField(std::string_view text, bool& value) { return Assign(value, ParseBool(text)); }
bool ParseField(std::string_view text, int& value) { return Assign(value, ParseInt(text)); }
bool ParseField(std::string_view text, float& value) { return Assign(value, ParseFloat(text)); }
bool ParseField(std::string_view text, Vec2& value) { return ParseVector(text, value); }
bool ParseField(std::string_view text, Vec3& value) { return ParseVector(text, value); }
bool ParseField(std::string_view text, Vec4& value) { return ParseVector(text, value); }
bool ParseField(std::string_view text, Color& value) { return Assign(value, Color::Parse(text)); }
bool ParseField(std::string_view text, Curve& value) { return Assign(value, Curve::Parse(text)); }

bool ParseField(std::string_view text, std::string& value) {
    value = Replace(text, "\\n", "\n");
    return true;
}

bool ParseField(std::string_view text, Rect& value) {
    // Parsed aside, so the rectangle changes only when all four numbers are good.
    Vec4 numbers;
    if (!ParseVector(text, numbers)) return false;
    value = {numbers.x, numbers.y, numbers.z, numbers.w};
    return true;
}

bool ParseEnumField(std::string_view text, const EnumTable& table, int& value) {
    // The number is tried first, while a minus sign still counts. Only then are hyphens dropped,
    // so "top-left" is looked up as "topleft".
    return Assign(value, ParseInt(text)) || Assign(value, table.Find(Replace(text, "-", ""), true));
}

}  // namespace engine
