#pragma once

#include "engine/engine.h"
#include "stage/dvn/types.h"

namespace dvn {

/// A line that cannot be carried out. The interpreter catches it and fails that one script.
class ScriptError : public std::runtime_error {
public:
    template <class... Args>
    explicit ScriptError(std::string_view pattern, const Args&... arguments)
        : std::runtime_error(Format(pattern, arguments...)) {}
};

using Arguments = std::vector<std::string>;

/// Script arguments from numbers, truth values, enumerations and texts: `Args(1, charaId, true)`.
template <class... Values>
Arguments Args(const Values&... values) {
    return {engine::ToString(values)...};
}

/// Where a line was written.
struct SourcePosition {
    Ref<const std::string> file;
    int line = 0;
    std::string ToString() const;
};

struct ScriptLine {
    /// Without the blanks and tabs before it. An ideographic space there is part of a message's text.
    std::string_view Content() const {
        return std::string_view(text).substr(std::min(text.find_first_not_of(" \t"), text.size()));
    }

    std::string text;
    SourcePosition position;
    /// How many includes lie between the line and the script's own file.
    int depth = 0;
};
using ScriptLines = std::vector<ScriptLine>;

/// These throw `ScriptError` when the text is no such value.
int ToInt(std::string_view text);
float ToFloat(std::string_view text);
Type ToType(std::string_view name);
OptionType ToOptionType(std::string_view name);

/// The fields of a script line; field 0 is the line's word. A missing or malformed field throws `ScriptError`.
class Words {
public:
    Words() = default;
    Words(std::initializer_list<std::string> fields) : fields_(fields) {}
    explicit Words(std::vector<std::string> fields) : fields_(std::move(fields)) {}
    /// Empty fields are kept.
    static Words Split(std::string_view line, std::string_view separators = "\t ");

    int size() const { return static_cast<int>(fields_.size()); }
    auto begin() const { return fields_.begin(); }
    auto end() const { return fields_.end(); }
    auto begin() { return fields_.begin(); }
    auto end() { return fields_.end(); }
    const std::string& operator[](int index) const;
    /// Empty when the line is shorter.
    std::string TextOrEmpty(int index) const { return index < size() ? (*this)[index] : std::string(); }
    /// Also empty when the field starts with "-", which scripts write for "none".
    std::string TextUnlessDash(int index) const;

    int Int(int index) const { return ToInt((*this)[index]); }
    float Float(int index) const { return ToFloat((*this)[index]); }
    bool Bool(int index) const;
    Type ObjectType(int index) const { return ToType((*this)[index]); }
    /// By exact name, or by the number of a member.
    template <engine::NamedEnum E>
    E Enum(int index) const {
        return static_cast<E>(EnumValue(index, engine::EnumTableOf<E>()));
    }

    /// The fields from `first` on.
    Words From(int first) const;
    const Arguments& All() const { return fields_; }
    /// The index of the last field after the word that equals `key`; 0 when there is none.
    int Find(std::string_view key) const;
    bool Has(std::string_view key) const { return Find(key) != 0; }

private:
    int EnumValue(int index, const engine::EnumTable& table) const;

    std::vector<std::string> fields_;
};

}  // namespace dvn
