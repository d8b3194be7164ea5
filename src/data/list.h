#pragma once

#include <algorithm>
#include <initializer_list>
#include <memory>
#include <vector>

#include "engine/core/ref.h"

/// Makes a `List` that is present and has no entries.
struct EmptyListTag {};
inline constexpr EmptyListTag kEmptyList;

/// A list inside a record. Like a record it is shared: a copy of a `List` is the same list, and `Copy` makes another.
/// It may be absent, which tests as false and reads as empty; adding to an absent list creates it. Indices are checked.
template <class T>
class List {
public:
    using value_type = T;
    using Vector = std::vector<T>;

    List() = default;
    List(std::nullptr_t) {}
    List(EmptyListTag) : present_(true) {}
    List(Vector items) : items_(std::make_shared<Vector>(std::move(items))), present_(true) {}
    List(std::initializer_list<T> items) : List(Vector(items)) {}
    List(const List& other) : items_(other.present_ ? other.Storage() : nullptr), present_(other.present_) {}
    List& operator=(List other) {
        items_.swap(other.items_);
        present_ = other.present_;
        return *this;
    }

    explicit operator bool() const { return present_; }
    /// A list of its own with the same entries.
    List Copy() const { return present_ ? List(Items()) : List(); }

    const Vector& Items() const {
        static const Vector none;
        return items_ ? *static_cast<const Vector*>(items_.get()) : none;
    }
    operator const Vector&() const { return Items(); }
    /// For changes that the members below do not offer.
    Vector& Edit() {
        present_ = true;
        return *static_cast<Vector*>(Storage().get());
    }

    int size() const { return static_cast<int>(Items().size()); }
    bool empty() const { return Items().empty(); }
    T* begin() { return const_cast<T*>(Items().data()); }
    T* end() { return begin() + size(); }
    const T* begin() const { return Items().data(); }
    const T* end() const { return begin() + size(); }
    const T& at(std::size_t index) const { return Items().at(index); }
    T& at(std::size_t index) { return const_cast<T&>(Items().at(index)); }
    const T& operator[](std::size_t index) const { return at(index); }
    T& operator[](std::size_t index) { return at(index); }
    const T& front() const { return at(0); }
    const T& back() const { return at(Items().size() - 1); }

    bool contains(const T& value) const { return std::find(begin(), end(), value) != end(); }
    /// The first entry that matches, or a default `T`: for a list of records, an absent one.
    template <class Predicate>
    T Find(Predicate matches) const {
        const T* found = std::find_if(begin(), end(), matches);
        return found == end() ? T() : *found;
    }
    template <class Predicate>
    Vector Where(Predicate matches) const {
        Vector kept;
        std::copy_if(begin(), end(), std::back_inserter(kept), matches);
        return kept;
    }

    void push_back(T value) { Edit().push_back(std::move(value)); }
    void Append(Vector more) { Edit().insert(Edit().end(), more.begin(), more.end()); }
    /// Appends a new record and returns it.
    T AddNew() {
        push_back(engine::MakeRef<std::remove_reference_t<decltype(*T())>>());
        return back();
    }
    template <class Predicate>
    int RemoveIf(Predicate matches) {
        return present_ ? static_cast<int>(std::erase_if(Edit(), matches)) : 0;
    }
    void clear() { Edit().clear(); }

private:
    const std::shared_ptr<void>& Storage() const {
        if (!items_) items_ = std::make_shared<Vector>();
        return items_;
    }

    // Untyped and made on demand, so that declaring hundreds of list fields instantiates no vector code.
    mutable std::shared_ptr<void> items_;
    bool present_ = false;
};

template <class T>
using RefList = List<engine::Ref<T>>;
