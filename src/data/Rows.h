#pragma once

#include <algorithm>
#include <cstdint>

#include "data/CommonRecords.h"

namespace game {

// Look-ups in tables of rows. Tables may be absent and be asked for anything, but no row in them is: BalanceManager takes none such.

/// The first row whose `key` is `value`; null when there is none.
template <class Row, class Owner, class Key, class Value>
const Row* FindRow(const List<Ptr<Row>>& rows, Key Owner::* key, const Value& value) {
    for (const Ptr<Row>& row : rows) {
        if constexpr (std::is_enum_v<Key> || std::is_enum_v<Value>) {
            if (int64_t((*row).*key) == int64_t(value)) return row.get();
        } else {
            if ((*row).*key == value) return row.get();
        }
    }
    return nullptr;
}

/// The same in a table that holds its rows by value.
template <class Row, class Owner, class Key, class Value>
const Row* FindRow(const List<Row>& rows, Key Owner::* key, const Value& value) {
    for (const Row& row : rows)
        if (row.*key == value) return &row;
    return nullptr;
}

template <class Row, class Key, class Value>
const Row* FindRow(const Dict<Key, Ptr<Row>>& rows, const Value& key) {
    const Ptr<Row>* found = rows.Find(key);
    return found ? found->get() : nullptr;
}

/// Null outside the table.
template <class Row>
const Row* RowAt(const List<Ptr<Row>>& rows, int64_t index) {
    const Ptr<Row>* found = rows.At(index);
    return found ? found->get() : nullptr;
}

/// The index brought into the table; `Otherwise` alone when the table is empty.
template <class T>
T ValueNear(const List<T>& values, int64_t index, T otherwise = T()) {
    if (values.empty()) return otherwise;
    return *values.At(std::clamp<int64_t>(index, 0, int64_t(values.size()) - 1));
}
template <class Row>
const Row* RowNear(const List<Ptr<Row>>& rows, int64_t index) {
    return RowAt(rows, std::clamp<int64_t>(index, 0, int64_t(rows.size()) - 1));
}

/// Pairs used as a table from x to y; the first pair counts.
inline int32_t PairValue(const List<Ptr<Tuple2>>& pairs, int32_t x, int32_t otherwise = 0) {
    const Tuple2* found = FindRow(pairs, &Tuple2::x, x);
    return found ? found->y : otherwise;
}

}  // namespace game
