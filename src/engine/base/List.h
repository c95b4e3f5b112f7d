#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "engine/base/String.h"

namespace engine {

/// A vector that knows null from empty. Null reads as empty, so loops need no test.
template <class T>
class List : public std::vector<std::conditional_t<std::is_same_v<T, bool>, uint8_t, T>> {  // a vector of bool has no elements to point at
    using Base = std::vector<std::conditional_t<std::is_same_v<T, bool>, uint8_t, T>>;
    using Item = typename Base::value_type;

public:
    List() = default;
    List(std::nullptr_t) {}
    List(EmptyTag) : isNull(false) {}
    List(std::initializer_list<Item> items) : Base(items), isNull(false) {}
    List(Base items) : Base(std::move(items)), isNull(false) {}
    template <class It>
    List(It first, It last) : Base(first, last), isNull(false) {}
    static List Sized(size_t count) { return List(Base(count)); }

    bool IsNull() const { return isNull && this->empty(); }

    /// The element, or null when the index lies outside. For indexes that come from data.
    const Item* At(int64_t index) const { return index >= 0 && size_t(index) < this->size() ? this->data() + index : nullptr; }
    Item* At(int64_t index) { return index >= 0 && size_t(index) < this->size() ? this->data() + index : nullptr; }

    /// The element, or `otherwise` when the index lies outside.
    T ValueAt(int64_t index, T otherwise = T()) const {
        const Item* found = At(index);
        return found ? *found : otherwise;
    }

    bool Contains(const T& value) const {
        for (const Item& item : *this)
            if (item == value) return true;
        return false;
    }

private:
    bool isNull = true;
};

}  // namespace engine
