/*
 * Turns a record in memory into JSON text and copies one record over another, both driven by a
 * runtime Type description instead of code per record. Write builds a JSON tree by recursion and
 * then prints it, while Copy walks the same descriptions with two addresses. Record fields are
 * reached by offset; lists, references and keyed containers go through the callbacks of their
 * Type.
 */
#include <cstring>
#include <nlohmann/json.hpp>

#include "data/record_io.h"

namespace record {
namespace {

using Json = nlohmann::ordered_json;
using Kind = Type::Kind;

bool IsAbsent(const Type& type, const void* value) { return type.isPresent && !type.isPresent(value); }

template <class T>
T Load(const void* source) {
    T value;
    std::memcpy(&value, source, sizeof value);
    return value;
}

Json ToValue(const Type& type, const void* source) {
    if (IsAbsent(type, source)) return nullptr;
    Json json = type.kind == Kind::List ? Json::array() : Json::object();
    switch (type.kind) {
        case Kind::Int:
            return Load<int>(source);
        case Kind::Long:
            return Load<std::int64_t>(source);
        case Kind::Float:
            return Load<float>(source);
        case Kind::Bool:
            return Load<bool>(source);
        case Kind::Text:
            return *static_cast<const std::string*>(source);
        case Kind::Record:
            for (const Field& field : type.fields()) {
                const void* value = static_cast<const char*>(source) + field.offset;
                // An absent field is left out only if it starts absent; otherwise the recursive
                // call writes it as null.
                if (!field.startsAbsent || !IsAbsent(*field.type, value))
                    json[std::string(field.key)] = ToValue(*field.type, value);
            }
            return json;
        default:
            type.forEach(source, [&](std::string_view key, const void* entry) {
                Json value = ToValue(*type.element, entry);
                // A reference becomes its entry itself, without a wrapper: one holding 5 gives 5,
                // while a list holding 5 gives [5].
                if (type.kind == Kind::Reference)
                    json = std::move(value);
                else if (type.kind == Kind::List)
                    json.push_back(std::move(value));
                else
                    json[std::string(key)] = std::move(value);
            });
            return json;
    }
}

}  // namespace

std::string Write(const Type& type, const void* source) {
    // Invalid UTF-8 in a string is replaced with U+FFFD; the default handler would throw instead.
    return ToValue(type, source).dump(-1, ' ', false, Json::error_handler_t::replace);
}

void Copy(const Type& type, void* target, const void* source) {
    switch (type.kind) {
        case Kind::Int:
            std::memcpy(target, source, sizeof(int));
            return;
        case Kind::Long:
            std::memcpy(target, source, sizeof(std::int64_t));
            return;
        case Kind::Float:
            std::memcpy(target, source, sizeof(float));
            return;
        case Kind::Bool:
            std::memcpy(target, source, sizeof(bool));
            return;
        case Kind::Text:
            *static_cast<std::string*>(target) = *static_cast<const std::string*>(source);
            return;
        case Kind::Record:
            for (const Field& field : type.fields())
                Copy(*field.type, static_cast<char*>(target) + field.offset,
                     static_cast<const char*>(source) + field.offset);
            return;
        default:
            // Dropping comes before the source is read, so an absent source leaves the target
            // dropped, and the two must not be the same object.
            type.drop(target);
            if (IsAbsent(type, source)) return;
            // Runs before any entry is added, so a present source without entries still starts the
            // target.
            if (type.start) type.start(target, 0);
            type.forEach(source, [&](std::string_view key, const void* entry) {
                Copy(*type.element, type.add(target, key), entry);
            });
    }
}

}  // namespace record
