#pragma once

#include <algorithm>
#include <cstring>
#include <span>
#include <stdexcept>

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace game {

/// Reads or writes the story's file: each record names its members once, in the file's order, for both.
///
///     void AreaData::Transfer(AdventureFile& file) { file(areaId, startX, startZ); }
///
/// Records, lists and texts begin with markers. Hostile bytes end in an Error, never in a crash or in memory for what can't be there.
class AdventureFile {
public:
    class Error : public std::runtime_error {
    public:
        using std::runtime_error::runtime_error;
    };

    AdventureFile() = default;  // writes
    explicit AdventureFile(std::span<const uint8_t> source) : isReading(true), at(source.data()), end(source.data() + source.size()) {}

    template <class... T>
    void operator()(T&... values) {
        (Value(values), ...);
    }
    /// A whole number stored as yes or no.
    void Flag(int32_t& value);
    /// For a record whose type is none of those that the file knows.
    [[noreturn]] static void Unknown(const char* record, int32_t type);

    bool IsReading() const { return isReading; }
    std::vector<uint8_t> Take() { return std::move(written); }

private:
    template <class T>
    void Value(T& value) {
        if constexpr (std::is_enum_v<T> || std::is_arithmetic_v<T>) {
            static_assert(sizeof(T) == 4);
            Bytes(&value, 4);
        } else {
            Marker(ObjectMarker);
            value.Transfer(*this);
        }
    }
    void Value(bool& value);
    void Value(String& value);
    template <class T>
    void Value(List<T>& list) {
        Marker(ArrayMarker);
        int32_t count = int32_t(list.size());
        Value(count);
        if (!isReading) {
            for (T& item : list) Item(item);
            return;
        }
        if (count < 0 || size_t(count) > size_t(end - at) / 4)
            throw Error("a list is longer than its file");  // no item is smaller than 4 bytes
        list = Empty;
        list.reserve(std::min(size_t(count), size_t(end - at) / sizeof(T) + 1));
        for (int32_t i = 0; i < count; ++i) Item(list.emplace_back());
        if constexpr (requires { T::Check(list); }) T::Check(list);
    }
    template <class T>
    void Item(T& item) {
        Value(item);
    }
    template <class T>
    void Item(Ptr<T>& item) {
        if (isReading) item = std::make_shared<T>();
        if (!item) throw Error("a record is absent");
        Marker(ObjectMarker);
        TransferRecord(*this, *item);
    }

    static constexpr uint8_t ObjectMarker[] = {0xDE, 0xAD, 0xCC, 0xE0};
    static constexpr uint8_t ArrayMarker[] = {0xDE, 0xAD, 0xCC, 0xE1};
    static constexpr uint8_t StringMarker[] = {0xCC, 0xE2};

    void Marker(std::span<const uint8_t> marker);
    void Bytes(void* value, size_t count) {
        if (!isReading) {
            const auto* from = static_cast<const uint8_t*>(value);
            written.insert(written.end(), from, from + count);
            return;
        }
        if (count > size_t(end - at)) throw Error("the file ends too early");
        std::memcpy(value, at, count);
        at += count;
    }

    const bool isReading = false;
    const uint8_t* at = nullptr;
    const uint8_t* end = nullptr;
    std::vector<uint8_t> written;
};

}  // namespace game
