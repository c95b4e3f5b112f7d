#pragma once

#include <iterator>
#include <utility>
#include <vector>

namespace engine {

/// A stable merge sort that survives any comparer, also one that contradicts itself, and gives the same order everywhere.
///
/// Many orders in this game are no strict weak order ("within 0.05 counts as equal", "b first on ties"), which the
/// library's sorts answer with undefined behaviour. `before(a, b)`: a must stand before b.
template <class Range, class Before>
void Sort(Range& range, Before before) {
    using Value = typename std::iterator_traits<decltype(std::begin(range))>::value_type;
    const auto at = std::begin(range);
    const auto count = std::end(range) - at;
    constexpr decltype(count) Run = 12;
    for (auto start = count - count; start < count; start += Run) {  // short runs by insertion
        const auto end = start + Run < count ? start + Run : count;
        for (auto i = start + 1; i < end; ++i) {
            if (!before(at[i], at[i - 1])) continue;
            Value moving = std::move(at[i]);
            auto j = i;
            do at[j] = std::move(at[j - 1]);
            while (--j > start && before(moving, at[j - 1]));
            at[j] = std::move(moving);
        }
    }
    if (count <= Run) return;
    std::vector<Value> left;
    left.reserve(size_t(count));
    for (auto width = Run; width < count; width *= 2) {
        for (auto start = count - count; start + width < count; start += 2 * width) {
            const auto middle = start + width, end = middle + width < count ? middle + width : count;
            if (!before(at[middle], at[middle - 1])) continue;
            left.assign(std::make_move_iterator(at + start), std::make_move_iterator(at + middle));
            auto l = left.begin();
            auto r = middle, to = start;
            while (l != left.end() && r < end) {
                if (before(at[r], *l)) at[to++] = std::move(at[r++]);
                else at[to++] = std::move(*l++);
            }
            while (l != left.end()) at[to++] = std::move(*l++);
        }
    }
}

}  // namespace engine
