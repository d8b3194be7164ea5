#include "kp/json.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/engine.h"

namespace Kp {
namespace {

using Document = nlohmann::ordered_json;

// As many arrays and objects may be open at once; opening one more throws.
constexpr std::size_t kMaxDepth = 64;

/// Builds the value while the text is read, and so stops at the limits before it has cost anything.
class Builder {
public:
    explicit Builder(std::size_t maxValues) : maxValues_(maxValues) {}

    // Empties the builder, so it is for one call after the parse.
    Json Take() { return std::move(root_); }

    bool null() { return Add({}); }
    bool boolean(bool value) { return Add(value); }
    bool number_integer(std::int64_t value) { return Add(value); }
    // Whole numbers are kept as `int64_t`. A larger one, from 9223372036854775808 on, becomes a
    // double and may lose its last digits.
    bool number_unsigned(std::uint64_t value) {
        return value > INT64_MAX ? Add(static_cast<double>(value)) : Add(value);
    }
    bool number_float(double value, const std::string& /*text*/) { return Add(value); }
    bool string(std::string& value) { return Add(std::move(value)); }
    bool binary(Document::binary_t&) { return false; }
    bool start_array(std::size_t) { return Open(Json::Array()); }
    bool end_array() { return Close(); }
    bool start_object(std::size_t) { return Open(Json::Object()); }
    // The key waits in its object's level while the member's value, perhaps a whole nested
    // container, is built above it.
    bool key(std::string& name) {
        open_.back().key = std::move(name);
        return true;
    }
    bool end_object() { return Close(); }
    // The library reports a number too large for a double as `out_of_range`; everything else
    // counts as malformed. The token and the library's own message are left out, since they would
    // quote the text.
    [[noreturn]] bool parse_error(std::size_t byte, const std::string& /*token*/, const Document::exception& error) {
        if (dynamic_cast<const Document::out_of_range*>(&error)) throw DataError("a JSON number is out of range");
        throw DataError(Format("malformed JSON at byte {0}", byte));
    }

private:
    /// An array or object that has not ended, and the key of the member to come.
    struct Level {
        Json::Value container;
        std::string key;
    };

    // The container joins its parent only in `Close`, when it is complete.
    bool Open(Json::Value container) {
        if (open_.size() == kMaxDepth) throw DataError("the JSON is nested too deeply");
        open_.push_back({std::move(container), {}});
        return true;
    }

    bool Close() {
        Json::Value container = std::move(open_.back().container);
        // The level has to go before `Add` is called, because `Add` puts the value into whatever
        // level is then on top.
        open_.pop_back();
        if (auto* items = std::get_if<Json::Array>(&container)) return Add(std::move(*items));
        return Add(std::move(std::get<Json::Object>(container)));
    }

    // Puts a finished value into the innermost open container, or makes it the root when none is
    // open. Containers count as values too: {"a":[1,2]} counts four, namely 1, 2, the array and
    // the object.
    bool Add(Json value) {
        if (++count_ > maxValues_) throw DataError("the JSON holds too many values");
        if (open_.empty())
            root_ = std::move(value);
        else if (auto* items = std::get_if<Json::Array>(&open_.back().container))
            items->push_back(std::move(value));
        else
            std::get<Json::Object>(open_.back().container).emplace_back(std::move(open_.back().key), std::move(value));
        return true;
    }

    Json root_;
    std::vector<Level> open_;
    const std::size_t maxValues_;
    std::size_t count_ = 0;
};

struct ToDocument {
    Document operator()(const Json::Array& items) const {
        auto array = Document::array();
        for (const auto& item : items) array.push_back(std::visit(*this, item.Get()));
        return array;
    }
    Document operator()(const Json::Object& members) const {
        auto object = Document::object();
        // Assigning by key leaves one member for equal keys, with the last value, just as
        // `operator[]` reads them: {"a":1,"a":3} is written as {"a":3}.
        for (const auto& [key, member] : members) object[key] = std::visit(*this, member.Get());
        return object;
    }
    // Takes null, truth values, numbers and texts; the overloads above are the better match for
    // containers.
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

// Goes through the shortest decimal text, so 0.1f is stored as 0.1. Plain widening would store and
// write 0.10000000149011612.
Json::Json(float value) {
    char digits[32];
    double widened = 0;
    std::from_chars(digits, std::to_chars(digits, std::end(digits), value).ptr, widened);
    value_ = widened;
}

Json::Json(Vec3 value) : value_(Object{{"x", value.x}, {"y", value.y}, {"z", value.z}}) {}

Json Json::Parse(std::string_view text, std::size_t maxValues) {
    Builder builder(maxValues);
    // The returned flag is not needed, because the builder reports malformed text and exceeded
    // limits by throwing. Anything but white space after the value is malformed too.
    Document::sax_parse(text, &builder);
    return builder.Take();
}

std::string Json::Dump() const {
    // Writes a single line. Bytes that are not valid UTF-8 become replacement characters, where
    // the library's default would throw.
    return std::visit(ToDocument{}, value_).dump(-1, ' ', false, Document::error_handler_t::replace);
}

// A member that holds null is present too, which `operator[]` cannot tell from a missing one.
bool Json::Has(std::string_view key) const {
    return std::ranges::any_of(AsObject(), [&](const auto& member) { return member.first == key; });
}

const Json& Json::operator[](std::string_view key) const {
    // Static, because a reference to it is returned. It is null and not an empty object, so
    // looking up a further key in a missing member throws.
    static const Json missing;
    const auto& members = AsObject();
    // Of equal keys the last one counts.
    const auto found = std::find_if(members.rbegin(), members.rend(), [&](const auto& m) { return m.first == key; });
    return found == members.rend() ? missing : found->second;
}

bool Json::AsBool() const {
    // Text that is not a truth value is then tried as a number, and throws if it is none.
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
    // Integers and texts do not pass through a double, which is exact only up to 2^53.
    if (const auto* integer = std::get_if<std::int64_t>(&value_)) return *integer;
    if (const auto* text = std::get_if<std::string>(&value_)) return Converted(engine::ParseInt64(*text));
    // With the default rounding mode 2.5 gives 2 and 3.5 gives 4.
    const double rounded = std::nearbyint(AsDouble());
    // Casting a double of 2^63 or more would be undefined. The test is negated so that NaN, for
    // which every comparison is false, is refused as well.
    if (!(std::abs(rounded) < 0x1p63)) throw DataError("a JSON number is out of range");
    return static_cast<std::int64_t>(rounded);
}

float Json::AsFloat() const {
    const auto number = static_cast<float>(AsDouble());
    // A double such as 1e39 is beyond the range of a float.
    if (!std::isfinite(number)) throw DataError("a JSON number is out of range");
    return number;
}

double Json::AsDouble() const {
    if (IsNull()) return 0;
    if (const auto* number = std::get_if<double>(&value_)) return *number;
    if (const auto* integer = std::get_if<std::int64_t>(&value_)) return static_cast<double>(*integer);
    if (const auto* truth = std::get_if<bool>(&value_)) return *truth;
    // What is left is text or a container; `Container` throws for the latter.
    return Converted(engine::ParseFloat(Container<std::string>(value_)));
}

std::string Json::AsString() const {
    if (IsNull()) return "";
    if (const auto* number = std::get_if<double>(&value_)) return engine::ToString(*number);
    if (const auto* integer = std::get_if<std::int64_t>(&value_)) return engine::ToString(*integer);
    if (const auto* truth = std::get_if<bool>(&value_)) return engine::ToString(*truth);
    return Container<std::string>(value_);
}

// A missing component reads as zero: {"x":1} gives (1, 0, 0).
Vec3 Json::AsVector3() const {
    if (IsNull()) return Vec3(0);
    return {(*this)["x"].AsFloat(), (*this)["y"].AsFloat(), (*this)["z"].AsFloat()};
}

// Unlike the readers of plain values, this and `AsObject` do not accept null as empty.
const Json::Array& Json::AsArray() const { return Container<Array>(value_); }

const Json::Object& Json::AsObject() const { return Container<Object>(value_); }

}  // namespace Kp
