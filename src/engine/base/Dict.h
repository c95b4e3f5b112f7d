#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <vector>

#include "engine/base/String.h"

namespace engine {

/// A dictionary that keeps the order in which entries came, also when others go, and finds in constant time.
///
/// 'First match' rules and seeded draws depend on that order. Knows null from empty, as List does. A look-up changes nothing, so several
/// threads may search one dictionary at a time.
template <class K, class V>
class Dict {
public:
    struct Entry {
        K key;
        V value;
    };

    Dict() = default;
    Dict(std::nullptr_t) {}
    Dict(EmptyTag) : isNull(false) {}
    Dict(std::initializer_list<Entry> items) : isNull(false) {
        for (const Entry& item : items) Add(item.key, item.value);
    }

    bool IsNull() const { return isNull && entries.empty(); }
    bool empty() const { return entries.empty(); }
    size_t size() const { return entries.size(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

    template <class Q>
    V* Find(const Q& key) {
        const uint32_t at = IndexOf(key);
        return at == None ? nullptr : &entries[at].value;
    }
    template <class Q>
    const V* Find(const Q& key) const {
        const uint32_t at = IndexOf(key);
        return at == None ? nullptr : &entries[at].value;
    }
    template <class Q>
    bool Contains(const Q& key) const {
        return IndexOf(key) != None;
    }
    /// The value, or `otherwise` when there is none.
    template <class Q>
    V ValueOf(const Q& key, V otherwise = V()) const {
        const V* found = Find(key);
        return found ? *found : otherwise;
    }

    /// False when the key is there already; the entry then stays as it is.
    bool Add(const K& key, V value) {
        if (Contains(key)) return false;
        entries.push_back({key, std::move(value)});
        isNull = false;
        if (entries.size() * 2 > slots.size()) Index();
        else Put(uint32_t(entries.size() - 1));
        return true;
    }

    V& operator[](const K& key) {
        if (V* found = Find(key)) return *found;
        Add(key, V());
        return entries.back().value;
    }

    template <class Q>
    bool Remove(const Q& key) {
        const uint32_t at = IndexOf(key);
        if (at == None) return false;
        entries.erase(entries.begin() + at);
        Index();
        return true;
    }

    void clear() {
        entries.clear();
        slots.clear();
    }
    void reserve(size_t count) { entries.reserve(count); }

private:
    static constexpr uint32_t None = UINT32_MAX;
    static constexpr size_t SmallSize = 8;  // below it a walk is faster than a hash

    static size_t Hash(std::string_view key) { return std::hash<std::string_view>()(key); }
    template <class Q>
    static size_t Hash(const Q& key)
        requires(!std::is_convertible_v<const Q&, std::string_view>)
    {
        return size_t(std::hash<Q>()(key) * 0x9E3779B97F4A7C15ull >> 17);
    }

    template <class Q>
    uint32_t IndexOf(const Q& key) const {
        if (entries.size() <= SmallSize) {
            for (uint32_t i = 0; i < entries.size(); ++i)
                if (entries[i].key == key) return i;
            return None;
        }
        for (size_t at = Hash(key) & (slots.size() - 1);; at = (at + 1) & (slots.size() - 1)) {
            if (slots[at] == None) return None;
            if (entries[slots[at]].key == key) return slots[at];
        }
    }

    void Index() {
        slots.clear();
        if (entries.size() <= SmallSize) return;
        size_t count = 32;
        while (count < entries.size() * 2) count *= 2;
        slots.assign(count, None);
        for (uint32_t i = 0; i < entries.size(); ++i) Put(i);
    }
    void Put(uint32_t entry) {
        size_t at = Hash(entries[entry].key) & (slots.size() - 1);
        while (slots[at] != None) at = (at + 1) & (slots.size() - 1);
        slots[at] = entry;
    }

    std::vector<Entry> entries;
    std::vector<uint32_t> slots;  // by hash: the entries of a large dictionary
    bool isNull = true;
};

}  // namespace engine
