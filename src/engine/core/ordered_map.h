/*
 * Keeps the pairs in a vector in insertion order, beside a hash index from each key to its
 * position there. A lookup asks the index and then reads the vector, while walking uses the vector
 * alone. Every change must therefore keep both in step.
 */
#pragma once

#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

/// A map that is walked in insertion order. Adding or erasing invalidates iterators and references; erasing is linear.
template <class K, class V>
class OrderedMap {
public:
    using value_type = std::pair<K, V>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        // For a repeated key the last value wins, at the place of the first.
        for (const auto& [key, value] : entries) (*this)[key] = value;
    }

    V& operator[](const K& key) {
        // The current size is the position a new entry is about to take; a key already present
        // keeps its own.
        auto [place, added] = index_.try_emplace(key, entries_.size());
        if (added) entries_.emplace_back(key, V{});
        return entries_[place->second].second;
    }
    V& at(const K& key) { return entries_[index_.at(key)].second; }
    const V& at(const K& key) const { return entries_[index_.at(key)].second; }
    /// Null when the key is absent.
    const V* Find(const K& key) const {
        auto place = index_.find(key);
        return place == index_.end() ? nullptr : &entries_[place->second].second;
    }
    V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    bool contains(const K& key) const { return index_.contains(key); }

    bool erase(const K& key) {
        auto place = index_.find(key);
        if (place == index_.end()) return false;
        // Copied out because erasing `place` invalidates it.
        const std::size_t position = place->second;
        index_.erase(place);
        entries_.erase(entries_.begin() + position);
        // Later entries moved down by one: after erasing position 1 of three, position 2 becomes
        // 1.
        for (auto& entry : index_)
            if (entry.second > position) --entry.second;
        return true;
    }
    void clear() {
        entries_.clear();
        index_.clear();
    }

    std::size_t size() const { return entries_.size(); }
    bool empty() const { return entries_.empty(); }
    // Values may be changed through the iterator but keys must not, as the index would keep the
    // old key.
    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    // Order counts: the same pairs added in another order compare unequal.
    bool operator==(const OrderedMap& other) const { return entries_ == other.entries_; }

private:
    std::vector<value_type> entries_;
    std::unordered_map<K, std::size_t> index_;
};

}  // namespace engine
