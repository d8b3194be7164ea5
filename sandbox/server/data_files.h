#pragma once

#include "data/record_io.h"

namespace sandbox {

/// Reads one of the data files, such as "quests", into a record or a list of them. Throws `LoadError` with the file
/// and, for one that is no JSON, the line.
void ReadDataFile(std::string_view name, const record::Type& type, void* target);

template <class T>
T ReadDataFile(std::string_view name) {
    T rows{};
    ReadDataFile(name, record::kTypeOf<T>, &rows);
    return rows;
}

struct ListedDataFile {
    std::string name;
    const record::Type* type;
    std::function<const void*()> read;
    void (*check)() = nullptr;
};
std::vector<ListedDataFile>& ListedDataFiles();

/// A topic's own data file, declared at namespace scope: `const DataFile<GiftRows> Rows{"gifts"};`. It is read once,
/// and `CheckDataFiles` looks up the ids in it. `check` throws `LoadError` for another mistake.
template <class T>
class DataFile {
public:
    explicit DataFile(std::string name, void (*check)() = nullptr) : name_(std::move(name)) {
        ListedDataFiles().push_back({name_, &record::kTypeOf<T>, [this] { return &(*this)(); }, check});
    }
    DataFile(const DataFile&) = delete;
    ~DataFile() {
        std::erase_if(ListedDataFiles(), [this](const auto& file) { return file.name == name_; });
    }

    const T& operator()() const {
        if (!rows_) rows_ = ReadDataFile<T>(name_);
        return *rows_;
    }

private:
    const std::string name_;
    mutable std::optional<T> rows_;
};

/// Throws `LoadError` with each slip in the data files that would else surface in play, such as an id that names
/// nothing.
void CheckDataFiles();

/// The row with that `id`; absent when there is none.
template <class T>
Ref<T> ById(const RefList<T>& rows, int id) {
    return rows.Find([id](const Ref<T>& row) { return row->id == id; });
}

/// The row of that file whose `key` is `id`, for an id that no request has named. There is none when it was mistyped in
/// another data file, or when the row was taken out and an account still holds it.
template <class T, class Id>
const T& RowOf(std::string_view file, const RefList<T>& rows, Id id, const auto& key) {
    const auto row = rows.Find([&](const Ref<T>& one) { return std::invoke(key, *one) == id; });
    if (!row) throw engine::LoadError(Format("{0}.json has no row {1}", file, int(id)));
    return *row;
}
template <class T>
const T& RowOf(std::string_view file, const RefList<T>& rows, int id) {
    return RowOf(file, rows, id, &T::id);
}

}  // namespace sandbox
