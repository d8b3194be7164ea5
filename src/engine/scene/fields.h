#pragma once

#include "engine/assets/asset.h"
#include "engine/core/enum.h"
#include "engine/scene/event.h"

namespace engine {

class Fields;

/// How layouts and `Node::Clone` handle a field of one C++ type. Only the functions of its kind are set.
struct FieldType {
    enum class Kind { Value, Asset, Reference, List, Record, Event };
    Kind kind;
    /// Value, Asset. False when the text is no such value or names no such asset.
    bool (*parse)(void* field, std::string_view text, AssetSource& source) = nullptr;
    void (*copy)(void* field, const void* from) = nullptr;
    /// Reference. `point` takes a node, or a component, and is false when that holds nothing of the field's type.
    bool (*point)(void* field, Tracked& target) = nullptr;
    Tracked* (*target)(const void* field) = nullptr;
    /// List.
    const FieldType* element = nullptr;
    std::size_t (*size)(const void* field) = nullptr;
    void (*resize)(void* field, std::size_t size) = nullptr;
    void* (*at)(void* field, std::size_t index) = nullptr;
    /// Record.
    void (*bind)(void* field, Fields& fields) = nullptr;
};

template <class T>
const FieldType& FieldTypeOf();

/// What a component shows to layouts:
///
///     void Counter::Bind(Fields& f) {
///         f("label", label);             // Handle<Text>: must be bound, by attribute or by a node called "label"
///         f("step", step);               // a plain value: keeps its initial value when the layout gives none
///         f.Optional("badge", badge);
///         f.Handler("OnClickAdd", this, &Counter::OnClickAdd);
///     }
///
/// A field is a bool, int, float, std::string, Vec2/3/4, Color, Rect, Curve, named enumeration, `Handle` to a node or
/// component, `Ref` to an asset, `Event`, a struct with its own `Bind(Fields&)`, or a std::vector of any of these.
class Fields {
public:
    struct Field {
        std::string_view name;
        void* address;
        const FieldType* type;
        bool required;
    };
    struct NamedHandler {
        std::string_view name;
        std::function<void(const HandlerArgument&)> call;
        bool takesText;
    };

    /// References, assets, records and lists of them are required; plain values, their lists and events are not.
    template <class T>
    void operator()(std::string_view name, T& field) {
        Add(name, AddressOf(field), FieldTypeOf<T>(), true);
    }
    template <class T>
    void Optional(std::string_view name, T& field) {
        Add(name, AddressOf(field), FieldTypeOf<T>(), false);
    }

    /// `method` takes nothing, or one bool, int, float, std::string, enumeration or `Handle` to a component. It
    /// may be a routine, which is then started.
    template <class Self, class C, class R, class... Arg>
    void Handler(std::string_view name, Self* self, R (C::*method)(Arg...)) {
        static_assert(sizeof...(Arg) <= 1);
        handlers.push_back({name,
                            [self, method]([[maybe_unused]] const HandlerArgument& argument) {
                                Invoke(self, method, Convert<std::decay_t<Arg>>(argument)...);
                            },
                            (std::is_same_v<std::decay_t<Arg>, std::string> || ...)});
    }

    const Field* FindField(std::string_view name) const;
    const NamedHandler* FindHandler(std::string_view name) const;

    std::vector<Field> fields;
    std::vector<NamedHandler> handlers;

private:
    void Add(std::string_view name, void* address, const FieldType& type, bool required);
    static float NumberOf(const HandlerArgument& argument);
    static int IntegerOf(const HandlerArgument& argument);

    template <class T>
    static void* AddressOf(T& field) {
        if constexpr (std::is_base_of_v<EventBase, T>)
            return static_cast<EventBase*>(&field);
        else
            return &field;
    }

    template <class T>
    static T Convert(const HandlerArgument& argument) {
        if constexpr (std::is_floating_point_v<T>)
            return NumberOf(argument);
        else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
            return static_cast<T>(IntegerOf(argument));
        else if constexpr (std::is_same_v<T, std::string>)
            return std::get<std::string>(argument);
        else
            return std::get<Handle<Component>>(argument)->GetComponent<std::decay_t<decltype(*T())>>();
    }
};

/// Reads a plain field from layout text. Overload it beside a type of your own to make that a field type.
bool ParseField(std::string_view text, bool& value);
bool ParseField(std::string_view text, int& value);
bool ParseField(std::string_view text, float& value);
bool ParseField(std::string_view text, std::string& value);
bool ParseField(std::string_view text, Vec2& value);
bool ParseField(std::string_view text, Vec3& value);
bool ParseField(std::string_view text, Vec4& value);
bool ParseField(std::string_view text, Color& value);
bool ParseField(std::string_view text, Rect& value);
bool ParseField(std::string_view text, Curve& value);

/// By name, in any case and with hyphens ignored ("upper-left" for UpperLeft), or by number.
bool ParseEnumField(std::string_view text, const EnumTable& table, int& value);
template <NamedEnum E>
bool ParseField(std::string_view text, E& value) {
    int number = 0;
    if (!ParseEnumField(text, EnumTableOf<E>(), number)) return false;
    value = static_cast<E>(number);
    return true;
}

namespace detail {

template <class T>
void CopyField(void* field, const void* from) {
    *static_cast<T*>(field) = *static_cast<const T*>(from);
}

template <class T>
FieldType DescribeField(T*) {
    if constexpr (std::is_base_of_v<EventBase, T>)
        return {.kind = FieldType::Kind::Event};
    else if constexpr (requires(T & record, Fields & fields) { record.Bind(fields); })
        return {.kind = FieldType::Kind::Record,
                .bind = [](void* field, Fields& fields) { static_cast<T*>(field)->Bind(fields); }};
    else
        return {.kind = FieldType::Kind::Value,
                .parse = [](void* field, std::string_view text,
                            AssetSource&) { return ParseField(text, *static_cast<T*>(field)); },
                .copy = CopyField<T>};
}

template <class T>
FieldType DescribeField(Ref<T>*) {
    return {.kind = FieldType::Kind::Asset,
            .parse =
                [](void* field, std::string_view text, AssetSource& source) {
                    auto& asset = *static_cast<Ref<T>*>(field);
                    asset = source.Load<T>(text);
                    if (!asset) asset = BuiltIn().Load<T>(text);
                    return static_cast<bool>(asset);
                },
            .copy = CopyField<Ref<T>>};
}

template <class T>
FieldType DescribeField(Handle<T>*) {
    return {.kind = FieldType::Kind::Reference,
            .copy = CopyField<Handle<T>>,
            .point =
                [](void* field, Tracked& target) {
                    auto& handle = *static_cast<Handle<T>*>(field);
                    handle = dynamic_cast<T*>(&target);
                    if constexpr (!std::is_same_v<T, Node>)
                        if (auto* node = dynamic_cast<Node*>(&target)) handle = node->Get<T>();
                    return static_cast<bool>(handle);
                },
            .target = [](const void* field) -> Tracked* { return static_cast<const Handle<T>*>(field)->Get(); }};
}

template <class T>
FieldType DescribeField(std::vector<T>*) {
    using List = std::vector<T>;
    return {.kind = FieldType::Kind::List,
            .element = &FieldTypeOf<T>(),
            .size = [](const void* field) { return static_cast<const List*>(field)->size(); },
            .resize = [](void* field, std::size_t size) { static_cast<List*>(field)->resize(size); },
            .at = [](void* field, std::size_t index) -> void* { return &(*static_cast<List*>(field))[index]; }};
}

}  // namespace detail

template <class T>
const FieldType& FieldTypeOf() {
    static const FieldType type = detail::DescribeField(static_cast<T*>(nullptr));
    return type;
}

}  // namespace engine
