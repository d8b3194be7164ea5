#pragma once

#include <array>
#include <cstdint>

#include "data/list.h"

/// A chain of keys, compared in order, lowest first.
using SortKey = std::array<std::int64_t, 5>;

/// A stable sort into a new list, which computes each entry's key once.
template <class T, class KeyOf>
List<T> SortedByKey(const std::vector<T>& entries, KeyOf keyOf) {
    std::vector<std::pair<SortKey, std::size_t>> order;
    order.reserve(entries.size());
    for (const T& entry : entries) order.emplace_back(keyOf(entry), order.size());
    std::sort(order.begin(), order.end());

    std::vector<T> sorted;
    sorted.reserve(entries.size());
    for (const auto& place : order) sorted.push_back(entries[place.second]);
    return sorted;
}

/// The key that puts the highest value first.
constexpr std::int64_t Descending(std::int64_t value) { return ~value; }
