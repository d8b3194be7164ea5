#pragma once

#include <concepts>
#include <cstdint>
#include <variant>

#include "engine/core/math.h"
#include "kp/crypt.h"

namespace Kp {

/// A value of a small JSON document. The readers of plain values convert between numbers, truth values and texts that
/// hold them, and read null as zero or empty. Any other mismatch throws `DataError`.
class Json {
public:
    using Array = std::vector<Json>;
    /// In the order of the document.
    using Object = std::vector<std::pair<std::string, Json>>;
    using Value = std::variant<std::nullptr_t, bool, std::int64_t, double, std::string, Array, Object>;

    Json() = default;
    Json(bool value) : value_(value) {}
    template <std::integral I>
    Json(I value) : value_(static_cast<std::int64_t>(value)) {}
    /// Written with the fewest digits that read back to it.
    Json(float value);
    Json(double value) : value_(value) {}
    Json(const char* value) : value_(std::string(value)) {}
    Json(std::string value) : value_(std::move(value)) {}
    Json(Array value) : value_(std::move(value)) {}
    Json(Object value) : value_(std::move(value)) {}
    /// An object of "x", "y" and "z".
    Json(engine::Vec3 value);

    /// The fullest room file has some 17,000, and no other document comes near it.
    static constexpr std::size_t kMaxValues = 25'000;

    /// Throws `DataError`, which quotes nothing of the text, also as soon as that holds more values.
    static Json Parse(std::string_view text, std::size_t maxValues = kMaxValues);
    std::string Dump() const;

    const Value& Get() const { return value_; }
    bool IsNull() const { return value_.index() == 0; }
    bool Has(std::string_view key) const;
    /// A member of an object; null when it is missing.
    const Json& operator[](std::string_view key) const;

    bool AsBool() const;
    /// A fraction is rounded, halves to even.
    int AsInt() const;
    std::int64_t AsInt64() const;
    float AsFloat() const;
    double AsDouble() const;
    std::string AsString() const;
    engine::Vec3 AsVector3() const;
    const Array& AsArray() const;
    const Object& AsObject() const;

private:
    Value value_;
};

}  // namespace Kp

/// For records with `static T FromJson(const Kp::Json&)` and `Kp::Json ToJson() const`.
class JsonHelper {
public:
    template <class T>
    static T FromJson(std::string_view json) {
        return T::FromJson(Kp::Json::Parse(json));
    }
    /// Reads a bare array. One that is too long throws `DataError` before any of its entries has been read.
    template <class T>
    static std::vector<T> ListFromJson(std::string_view json, std::size_t maxEntries = Kp::Json::kMaxValues) {
        const auto document = Kp::Json::Parse(json);
        if (document.AsArray().size() > maxEntries) throw Kp::DataError("a JSON list is too long");
        std::vector<T> list;
        for (const auto& item : document.AsArray()) list.push_back(T::FromJson(item));
        return list;
    }
    template <class T>
    static std::string ToJson(const T& record) {
        return record.ToJson().Dump();
    }
    template <class T>
    static std::string ToJson(const std::vector<T>& list) {
        Kp::Json::Array items;
        for (const auto& record : list) items.push_back(record.ToJson());
        return Kp::Json(std::move(items)).Dump();
    }
};
