#pragma once

#include "data/list.h"
#include "engine/engine.h"

/// A JSON object whose member names are the keys, in the order read.
template <class T>
using TextMap = engine::OrderedMap<std::string, T>;

/// An object of arrays that the server may fill freely: members that are no arrays, and entries that are no `T`, are
/// left out instead of failing the reply.
template <class T>
struct LooseMap : TextMap<List<T>> {};

/// Declares a record's fields, each as `(type, name, "key")` or `(type, name, "key", initial value)`, one after the
/// other without commas. data/record_io.h reads, writes and copies any such record.
///
/// A type is int, std::int64_t, float, bool, std::string, an enumeration, a record, `Ref`, `List` or `TextMap`.
/// An absent key leaves the initial value; null makes a `Ref` or `List` absent and anything else zero or empty.
#define RECORD_FIELDS(fields) DERIVED_RECORD_FIELDS(::record::NoBase, fields)

#define DERIVED_RECORD_FIELDS(Base, fields)                   \
    RECORD_CLOSE(RECORD_DECLARE_A fields)                     \
    template <class Visitor>                                  \
    void VisitFields([[maybe_unused]] Visitor& visit) const { \
        ::record::VisitBase<Base>(*this, visit);              \
        RECORD_CLOSE(RECORD_VISIT_A fields)                   \
    }

// Each pair of macros takes turns at eating the sequence; `RECORD_CLOSE` removes the name that is left over.
#define RECORD_DECLARE_A(type, name, key, ...) \
    type name{__VA_ARGS__};                    \
    RECORD_DECLARE_B
#define RECORD_DECLARE_B(type, name, key, ...) \
    type name{__VA_ARGS__};                    \
    RECORD_DECLARE_A
#define RECORD_DECLARE_A_END
#define RECORD_DECLARE_B_END
#define RECORD_VISIT_A(type, name, key, ...) \
    visit(key, name);                        \
    RECORD_VISIT_B
#define RECORD_VISIT_B(type, name, key, ...) \
    visit(key, name);                        \
    RECORD_VISIT_A
#define RECORD_VISIT_A_END
#define RECORD_VISIT_B_END
#define RECORD_CLOSE(...) RECORD_CLOSE_EXPANDED(__VA_ARGS__)
#define RECORD_CLOSE_EXPANDED(...) __VA_ARGS__##_END

namespace record {

struct NoBase;

template <class Base, class Record, class Visitor>
void VisitBase([[maybe_unused]] const Record& record, [[maybe_unused]] Visitor& visit) {
    if constexpr (!std::is_same_v<Base, NoBase>) static_cast<const Base&>(record).VisitFields(visit);
}

}  // namespace record
