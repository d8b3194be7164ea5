/*
 * Parses JSON text into a simdjson tree and fills an untyped target from it, with a `Type`
 * description as the guide. `ReadValue` writes scalars in place and hands records to `ReadRecord`
 * and references, lists and maps to `ReadContainer`, which call it again for what they hold. The
 * key travels along only to name the field in a `ReadError`. After such an error the target keeps
 * whatever was read before it.
 */
#include <simdjson.h>

#include <cstring>

#include "data/record_io.h"

namespace record {
namespace {

using Element = simdjson::dom::element;
using Kind = Type::Kind;

/// Far beyond the deepest record.
constexpr std::size_t kMaxDepth = 64;
/// An entry of a map costs far more than another value, and the largest map lists the lotteries.
constexpr int kMaxMapEntries = 10'000;

class Reader {
public:
    void ReadValue(const Type& type, void* target, Element value, std::string_view key);

private:
    void ReadRecord(const Type& type, void* target, simdjson::dom::object object);
    void ReadLooseList(const Type& type, void* target, simdjson::dom::array array, std::string_view key);
    void ReadContainer(const Type& type, void* target, Element value, std::string_view key);

    // Counts over the whole document, nested maps included, so many small maps use up the same
    // limit as one large map.
    int mapEntries_ = 0;
};

[[noreturn]] void Mismatch(std::string_view key) { throw ReadError(Format("\"{0}\" has the wrong type", key)); }

/// Null gives zero or empty.
template <class T>
T Scalar(Element value, std::string_view key) {
    T result{};
    // On failure `get` leaves `result` at its initial zero or empty value, which is what null then
    // returns. A number written as 3.0 is a double to simdjson and does not fit an integer field.
    if (value.get(result) && !value.is_null()) Mismatch(key);
    return result;
}

template <class T>
T Container(Element value, std::string_view key) {
    T result;
    if (value.get(result)) Mismatch(key);
    return result;
}

bool IsInt(Element value) { return value.is_int64() && std::in_range<int>(value.get_int64().value_unsafe()); }

void Reader::ReadRecord(const Type& type, void* target, simdjson::dom::object object) {
    const std::vector<Field>& fields = type.fields();
    // Keys mostly come in the order of the fields, so each search starts behind the last match.
    std::size_t next = 0;
    // With fields a, b, c and keys a, c, b, the searches take 1, 2 and 2 tries, the last one
    // wrapping round to the start. An unknown key tries every field once and leaves `next` where
    // it was.
    for (const auto [key, value] : object) {
        for (std::size_t tried = 0; tried < fields.size(); ++tried) {
            const Field& field = fields[next];
            if (++next == fields.size()) next = 0;
            if (field.key != key) continue;
            ReadValue(*field.type, static_cast<char*>(target) + field.offset, value, field.key);
            break;
        }
    }
}

void Reader::ReadLooseList(const Type& type, void* target, simdjson::dom::array array, std::string_view key) {
    type.start(target, array.size());
    // Entries are tested before `add`, so a rejected one leaves no default entry behind. Null is
    // left out here, whereas a plain list of numbers reads it as 0.
    for (const Element entry : array)
        if (type.element->kind == Kind::Text ? entry.is_string() : IsInt(entry))
            ReadValue(*type.element, type.add(target, {}), entry, key);
}

void Reader::ReadContainer(const Type& type, void* target, Element value, std::string_view key) {
    // Null leaves a list absent, while an empty array goes through `start` and leaves it present
    // without entries.
    if (value.is_null()) return type.drop(target);
    // `add` puts a new object into the reference, so other holders of the previous one see no
    // change.
    if (type.kind == Kind::Reference) return ReadValue(*type.element, type.add(target, {}), value, key);
    if (type.kind == Kind::List) {
        const auto array = Container<simdjson::dom::array>(value, key);
        type.start(target, array.size());
        // `add` returns a pointer into the list's vector, which a later `add` may move, so each
        // entry is filled before the next is made.
        for (const Element entry : array) ReadValue(*type.element, type.add(target, {}), entry, key);
        return;
    }
    // Clearing first makes the JSON replace the map's former entries instead of merging with them.
    type.drop(target);
    for (const auto [name, entry] : Container<simdjson::dom::object>(value, key)) {
        if (++mapEntries_ > kMaxMapEntries) throw ReadError("it holds too many records");
        if (type.kind == Kind::Map)
            ReadValue(*type.element, type.add(target, name), entry, key);
        else if (entry.is_array())
            ReadLooseList(*type.element, type.add(target, name), entry.get_array().value_unsafe(), key);
    }
}

void Reader::ReadValue(const Type& type, void* target, Element value, std::string_view key) {
    switch (type.kind) {
        case Kind::Int: {
            const auto wide = Scalar<std::int64_t>(value, key);
            if (!std::in_range<int>(wide)) Mismatch(key);
            // The field may be an enumeration.
            const int number = static_cast<int>(wide);
            // `Description` admits only enumerations based on int, so the sizes match. Copying the
            // bytes avoids writing to an enumeration through an int pointer.
            std::memcpy(target, &number, sizeof number);
            return;
        }
        case Kind::Long:
            *static_cast<std::int64_t*>(target) = Scalar<std::int64_t>(value, key);
            return;
        case Kind::Float: {
            const double number = Scalar<double>(value, key);
            // A double such as 1e39 has no float counterpart, and converting it would be
            // undefined.
            if (std::abs(number) > std::numeric_limits<float>::max()) Mismatch(key);
            *static_cast<float*>(target) = static_cast<float>(number);
            return;
        }
        case Kind::Bool:
            *static_cast<bool*>(target) = Scalar<bool>(value, key);
            return;
        // The view points into the parser's memory, which ends with `Read`, so the field takes a
        // copy.
        case Kind::Text:
            *static_cast<std::string*>(target) = Scalar<std::string_view>(value, key);
            return;
        case Kind::Record:
            return ReadRecord(type, target, Container<simdjson::dom::object>(value, key));
        default:
            return ReadContainer(type, target, value, key);
    }
}

}  // namespace

void Read(const Type& type, void* target, std::string_view json) {
    simdjson::dom::parser parser;
    Element root;
    // Allocating ahead of the parse is what sets the depth limit. Deeper nesting fails there,
    // which also bounds the recursion of `ReadValue`.
    simdjson::error_code error = json.empty() ? simdjson::EMPTY : parser.allocate(json.size(), kMaxDepth);
    if (!error) error = parser.parse(json.data(), json.size()).get(root);
    if (error) throw ReadError(simdjson::error_message(error));
    Reader().ReadValue(type, target, root, "the document");
}

}  // namespace record
