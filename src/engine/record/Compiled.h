#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/record/Type.h"

namespace engine {

/// The compiled form of records: a plain little-endian stream without names or lengths. What stands at each point follows from the
/// member list of the class alone.
///
/// Hostile bytes end in a CompiledError, never in a crash or in memory for elements that can't be there.
class CompiledError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class CompiledReader {
public:
    explicit CompiledReader(std::span<const uint8_t> bytes) : at(bytes.data()), end(bytes.data() + bytes.size()) {}

    /// A record with its marker. False when null is stored.
    bool ReadRecord(const RecordType& type, void* record);
    template <class T>
    Ptr<T> Read() {
        const auto record = std::make_shared<T>();
        return ReadRecord(T::Type, record.get()) ? record : nullptr;
    }
    void ReadValue(const Type& type, void* value);
    /// A text without marker, as file fronts have it.
    std::string ReadPlainText();

    size_t Left() const { return size_t(end - at); }

private:
    template <class T>
    T Raw();
    const uint8_t* Take(size_t count);
    bool Marker(const Type& type);
    size_t Count(const Type& element, size_t keySize);
    void ReadMembers(const RecordType& type, void* record);

    const uint8_t* at;
    const uint8_t* end;
};

class CompiledWriter {
public:
    void WriteRecord(const RecordType& type, const void* record);  // null: the marker alone
    template <class T>
    void Write(const T* record) {
        WriteRecord(T::Type, record);
    }
    void WriteValue(const Type& type, const void* value);
    void WritePlainText(std::string_view text);

    const std::vector<uint8_t>& Bytes() const { return bytes; }
    std::vector<uint8_t> Take() { return std::move(bytes); }

private:
    template <class T>
    void Raw(T value);
    void WriteMembers(const RecordType& type, const void* record);

    std::vector<uint8_t> bytes;
};

}  // namespace engine
