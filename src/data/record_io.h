#pragma once

#include "data/record.h"

struct OrsolResponse;

/// JSON and deep copies for anything declared with `RECORD_FIELDS`, and for lists, maps and references of it.
/// The templates here only describe a type; one reader, one writer and one copier walk the descriptions.
namespace record {

/// The text is no JSON, or a value does not fit its field. The message names the key.
class ReadError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct Type;

struct Field {
    std::string_view key;
    std::size_t offset;
    const Type* type;
    /// Whether leaving the key out reads back as absent.
    bool startsAbsent;
};

/// How to handle a value through an untyped pointer. References, lists and maps are all containers of `element`.
struct Type {
    enum class Kind { Int, Long, Float, Bool, Text, Record, Reference, List, Map, LooseMap };
    using EntryVisitor = std::function<void(std::string_view key, const void* entry)>;

    Kind kind;
    const std::vector<Field>& (*fields)() = nullptr;

    const Type* element = nullptr;
    bool (*isPresent)(const void* container) = nullptr;
    /// Leaves the container absent.
    void (*drop)(void* container) = nullptr;
    /// Makes a new list, with room for `count` entries.
    void (*start)(void* container, std::size_t count) = nullptr;
    /// Returns a new default entry. Only maps use the key.
    void* (*add)(void* container, std::string_view key) = nullptr;
    void (*forEach)(const void* container, const EntryVisitor& visit) = nullptr;
};

void Read(const Type& type, void* target, std::string_view json);
std::string Write(const Type& type, const void* source);
void Copy(const Type& type, void* target, const void* source);

template <class T>
struct Description {
    static const std::vector<Field>& Fields();
    static constexpr Type Make() {
        using enum Type::Kind;
        if constexpr (std::is_same_v<T, int>)
            return {Int};
        else if constexpr (std::is_enum_v<T>) {
            static_assert(std::is_same_v<std::underlying_type_t<T>, int>);
            return {Int};
        } else if constexpr (std::is_same_v<T, std::int64_t>)
            return {Long};
        else if constexpr (std::is_same_v<T, float>)
            return {Float};
        else if constexpr (std::is_same_v<T, bool>)
            return {Bool};
        else if constexpr (std::is_same_v<T, std::string>)
            return {Text};
        else
            return {Record, &Fields};
    }
};

template <class T>
inline constexpr Type kTypeOf = Description<T>::Make();

template <class T>
const std::vector<Field>& Description<T>::Fields() {
    static const std::vector<Field> fields = [] {
        std::vector<Field> found;
        const T sample{};
        auto add = [&]<class F>(std::string_view key, const F& field) {
            const Type& type = kTypeOf<F>;
            const std::size_t offset = reinterpret_cast<const char*>(&field) - reinterpret_cast<const char*>(&sample);
            found.push_back({key, offset, &type, type.isPresent && !type.isPresent(&field)});
        };
        sample.VisitFields(add);
        return found;
    }();
    return fields;
}

template <class T>
struct Description<Ref<T>> {
    static constexpr Type Make() {
        return {.kind = Type::Kind::Reference,
                .element = &kTypeOf<T>,
                .isPresent = [](const void* self) { return bool(*static_cast<const Ref<T>*>(self)); },
                .drop = [](void* self) { *static_cast<Ref<T>*>(self) = nullptr; },
                .add = [](void* self, std::string_view) -> void* {
                    return (*static_cast<Ref<T>*>(self) = MakeRef<T>()).Get();
                },
                .forEach = [](const void* self,
                              const Type::EntryVisitor& visit) { visit({}, static_cast<const Ref<T>*>(self)->Get()); }};
    }
};

template <class T>
struct Description<List<T>> {
    static constexpr Type Make() {
        return {.kind = Type::Kind::List,
                .element = &kTypeOf<T>,
                .isPresent = [](const void* self) { return bool(*static_cast<const List<T>*>(self)); },
                .drop = [](void* self) { *static_cast<List<T>*>(self) = nullptr; },
                .start =
                    [](void* self, std::size_t count) {
                        auto& list = *static_cast<List<T>*>(self) = kEmptyList;
                        if (count > 0) list.Edit().reserve(count);
                    },
                .add = [](void* self, std::string_view) -> void* {
                    return &static_cast<List<T>*>(self)->Edit().emplace_back();
                },
                .forEach =
                    [](const void* self, const Type::EntryVisitor& visit) {
                        for (const T& entry : *static_cast<const List<T>*>(self)) visit({}, &entry);
                    }};
    }
};

template <class Map, class T>
constexpr Type DescribeMap(Type::Kind kind) {
    return {.kind = kind,
            .element = &kTypeOf<T>,
            .drop = [](void* self) { static_cast<Map*>(self)->clear(); },
            .add = [](void* self, std::string_view key) -> void* {
                return &((*static_cast<Map*>(self))[std::string(key)] = T{});
            },
            .forEach =
                [](const void* self, const Type::EntryVisitor& visit) {
                    for (const auto& [key, entry] : *static_cast<const Map*>(self)) visit(key, &entry);
                }};
}

template <class T>
struct Description<TextMap<T>> {
    static constexpr Type Make() { return DescribeMap<TextMap<T>, T>(Type::Kind::Map); }
};

template <class T>
struct Description<LooseMap<T>> {
    static constexpr Type Make() { return DescribeMap<LooseMap<T>, List<T>>(Type::Kind::LooseMap); }
};

/// Throws `ReadError`. Unknown keys are ignored.
template <class T>
T FromJson(std::string_view json) {
    T value{};
    Read(kTypeOf<T>, &value, json);
    return value;
}

template <class T>
std::string ToJson(const T& value) {
    return Write(kTypeOf<T>, &value);
}

/// A copy that shares nothing with its source.
template <class T>
T DeepCopy(const T& source) {
    T copy{};
    Copy(kTypeOf<T>, &copy, &source);
    return copy;
}

/// For whole replies use these two, which describe all the reply records once for the whole program. Whoever answers
/// may be a stranger, so a reply far beyond the largest throws too.
Ref<OrsolResponse> ReadReply(std::string_view json);
std::string WriteReply(const OrsolResponse& reply);

}  // namespace record
