#include "kp/json.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/engine.h"

namespace Kp {
namespace {

using Document = nlohmann::ordered_json;

constexpr int kMaxDepth = 64;

Json FromDocument(const Document& value) {
    if (value.is_boolean()) return value.get<bool>();
    if (value.is_number_unsigned() && value.get<std::uint64_t>() > INT64_MAX) return value.get<double>();
    if (value.is_number_integer()) return value.get<std::int64_t>();
    if (value.is_number()) return value.get<double>();
    if (value.is_string()) return value.get<std::string>();
    if (value.is_array()) {
        Json::Array items;
        for (const auto& item : value) items.push_back(FromDocument(item));
        return items;
    }
    if (!value.is_object()) return {};
    Json::Object members;
    for (const auto& [key, member] : value.items()) members.emplace_back(key, FromDocument(member));
    return members;
}

struct ToDocument {
    Document operator()(const Json::Array& items) const {
        auto array = Document::array();
        for (const auto& item : items) array.push_back(std::visit(*this, item.Get()));
        return array;
    }
    Document operator()(const Json::Object& members) const {
        auto object = Document::object();
        for (const auto& [key, member] : members) object[key] = std::visit(*this, member.Get());
        return object;
    }
    Document operator()(const auto& plain) const { return plain; }
};

template <class T>
T Converted(std::optional<T> value) {
    if (!value) throw DataError("a JSON value is of the wrong kind");
    return *value;
}

template <class T>
const T& Container(const Json::Value& value) {
    const auto* container = std::get_if<T>(&value);
    if (!container) throw DataError("a JSON value is of the wrong kind");
    return *container;
}

}  // namespace

Json::Json(float value) {
    char digits[32];
    double widened = 0;
    std::from_chars(digits, std::to_chars(digits, std::end(digits), value).ptr, widened);
    value_ = widened;
}

Json::Json(Vec3 value) : value_(Object{{"x", value.x}, {"y", value.y}, {"z", value.z}}) {}

Json Json::Parse(std::string_view text) {
    const auto limitDepth = [](int depth, Document::parse_event_t, Document&) {
        if (depth > kMaxDepth) throw DataError("the JSON is nested too deeply");
        return true;
    };
    try {
        return FromDocument(Document::parse(text, limitDepth));
    } catch (const Document::parse_error& error) {
        throw DataError(Format("malformed JSON at byte {0}", error.byte));
    } catch (const Document::exception&) {
        throw DataError("a JSON number is out of range");
    }
}

std::string Json::Dump() const {
    return std::visit(ToDocument{}, value_).dump(-1, ' ', false, Document::error_handler_t::replace);
}

bool Json::Has(std::string_view key) const {
    return std::ranges::any_of(AsObject(), [&](const auto& member) { return member.first == key; });
}

const Json& Json::operator[](std::string_view key) const {
    static const Json missing;
    for (const auto& [name, member] : AsObject())
        if (name == key) return member;
    return missing;
}

bool Json::AsBool() const {
    if (const auto* text = std::get_if<std::string>(&value_))
        if (const auto truth = engine::ParseBool(*text)) return *truth;
    return AsDouble() != 0;
}

int Json::AsInt() const {
    const auto number = AsInt64();
    if (!std::in_range<int>(number)) throw DataError("a JSON number is out of range");
    return static_cast<int>(number);
}

std::int64_t Json::AsInt64() const {
    if (const auto* integer = std::get_if<std::int64_t>(&value_)) return *integer;
    if (const auto* text = std::get_if<std::string>(&value_)) return Converted(engine::ParseInt64(*text));
    const double rounded = std::nearbyint(AsDouble());
    if (!(std::abs(rounded) < 0x1p63)) throw DataError("a JSON number is out of range");
    return static_cast<std::int64_t>(rounded);
}

float Json::AsFloat() const {
    const auto number = static_cast<float>(AsDouble());
    if (!std::isfinite(number)) throw DataError("a JSON number is out of range");
    return number;
}

double Json::AsDouble() const {
    if (IsNull()) return 0;
    if (const auto* number = std::get_if<double>(&value_)) return *number;
    if (const auto* integer = std::get_if<std::int64_t>(&value_)) return static_cast<double>(*integer);
    if (const auto* truth = std::get_if<bool>(&value_)) return *truth;
    return Converted(engine::ParseFloat(Container<std::string>(value_)));
}

std::string Json::AsString() const {
    if (IsNull()) return "";
    if (const auto* number = std::get_if<double>(&value_)) return engine::ToString(*number);
    if (const auto* integer = std::get_if<std::int64_t>(&value_)) return engine::ToString(*integer);
    if (const auto* truth = std::get_if<bool>(&value_)) return engine::ToString(*truth);
    return Container<std::string>(value_);
}

Vec3 Json::AsVector3() const {
    if (IsNull()) return Vec3(0);
    return {(*this)["x"].AsFloat(), (*this)["y"].AsFloat(), (*this)["z"].AsFloat()};
}

const Json::Array& Json::AsArray() const { return Container<Array>(value_); }

const Json::Object& Json::AsObject() const { return Container<Object>(value_); }

}  // namespace Kp
