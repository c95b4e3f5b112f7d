/*
 * Turns records into a byte stream and back by walking the member lists that describe their
 * classes. CompiledReader and CompiledWriter are mirror images: a record goes through its marker,
 * its members and those of its base class, and each value through a switch over its kind that
 * calls itself for what lies within. A change to one side needs the same change on the other,
 * since nothing in the stream tells where a value starts. Damaged data throw midway and may leave
 * a record partly filled.
 */
#include "engine/record/Compiled.h"

#include <cstring>

namespace engine {
namespace {

constexpr int32_t RecordMarker = 9999;
constexpr uint8_t ValueMarker = 99;

/// Names as the messages of damaged data have them.
std::string ShortName(const Type& type) {
    // Without a dot rfind gives npos, and npos + 1 wraps to 0, so the whole name stays; "a.b.Item"
    // becomes "Item".
    const auto last = [](std::string_view name) { return std::string(name.substr(name.rfind('.') + 1)); };
    switch (type.kind) {
        case Kind::Bool:
            return "Boolean";
        case Kind::Int32:
            return "Int32";
        case Kind::Int64:
            return "Int64";
        case Kind::Float:
            return "Single";
        case Kind::Double:
            return "Double";
        case Kind::String:
            return "String";
        case Kind::Enum:
            return last(type.enumeration()->name);
        case Kind::Record:
        case Kind::RecordPtr:
            return last(type.record->name);
        case Kind::List:
            return "List<" + ShortName(*type.element) + "> ";
        case Kind::Dict:
            return "Dictionary<" + ShortName(*type.key) + ", " + ShortName(*type.element) + "> ";
        default:
            return "?";
    }
}

[[noreturn]] void Invalid(int marker, const std::string& what) {
    throw CompiledError("Invalid checksum(" + std::to_string(marker) + ") for " + what);
}

/// The fewest bytes that one value can take: so many elements can't be there when less is left.
size_t Least(const Type& type) {
    // A null record is its marker of 4 bytes, a null text, list or dictionary its single one. The
    // result must never be 0, because Count divides by it.
    switch (type.kind) {
        case Kind::Int32:
        case Kind::Float:
        case Kind::Enum:
        case Kind::Record:
        case Kind::RecordPtr:
            return 4;
        case Kind::Int64:
        case Kind::Double:
            return 8;
        default:
            return 1;
    }
}

}  // namespace

const uint8_t* CompiledReader::Take(size_t count) {
    // Compared with what is left before `at` moves, so a huge count can't carry the pointer past
    // the end. The result points into the bytes given to the reader, which must outlive it.
    if (count > Left()) throw CompiledError("the data end within a value");
    const uint8_t* from = at;
    at += count;
    return from;
}

template <class T>
T CompiledReader::Raw() {
    T value;
    std::memcpy(&value, Take(sizeof(T)), sizeof(T));
    return value;
}

bool CompiledReader::Marker(const Type& type) {
    const uint8_t marker = Raw<uint8_t>();
    if (marker != 0 && marker != ValueMarker) Invalid(marker, ShortName(type));
    return marker != 0;
}

size_t CompiledReader::Count(const Type& element, size_t keySize) {
    // Checked before memory is made for the elements. With 100 bytes left, a dictionary from Int32
    // to Int64 takes at least 8 + 4 bytes an entry, so 8 entries pass and 9 throw.
    const int32_t count = Raw<int32_t>();
    if (count < 0 || size_t(count) > Left() / (Least(element) + keySize))
        throw CompiledError("a count of " + std::to_string(count) + " elements that can't be there");
    return size_t(count);
}

std::string CompiledReader::ReadPlainText() {
    uint64_t size = 0;
    // Seven bits a byte, the lowest first, with the high bit set while more follow: AC 02 is 0x2C
    // + (2 << 7) = 300.
    for (int group = 0;; ++group) {
        const uint8_t byte = Raw<uint8_t>();
        // The fifth byte may add only three bits to the 28 before it: the size stays below 2^31,
        // and as its high bit is refused too, the loop ends here at the latest.
        if (group == 4 && (byte & 0xF8)) throw CompiledError("a text's length is damaged");
        size |= uint64_t(byte & 0x7F) << (7 * group);
        if (!(byte & 0x80)) break;
    }
    const uint8_t* text = Take(size_t(size));
    return {reinterpret_cast<const char*>(text), size_t(size)};
}

bool CompiledReader::ReadRecord(const RecordType& type, void* record) {
    const int32_t marker = Raw<int32_t>();
    if (marker == 0) return false;
    if (marker != RecordMarker) {
        const std::string_view name = type.name;
        Invalid(marker, std::string(name.substr(name.rfind('.') + 1)));
    }
    ReadMembers(type, record);
    return true;
}

// Own members come before those of the base class. One that is JsonOnly isn't in the stream and
// keeps the value it had.
void CompiledReader::ReadMembers(const RecordType& type, void* record) {
    for (const Member& member : type.members)
        if (member.carried != Carried::JsonOnly) ReadValue(*member.type, member.In(record));
    if (type.base) ReadMembers(*type.base, record);
}

void CompiledReader::ReadValue(const Type& type, void* value) {
    switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = Raw<uint8_t>() != 0;
            break;
        case Kind::Int32:
        case Kind::Enum:
        case Kind::Float:
            std::memcpy(value, Take(4), 4);
            break;
        case Kind::Int64:
        case Kind::Double:
            std::memcpy(value, Take(8), 8);
            break;
        case Kind::String:
            if (Marker(type)) *static_cast<String*>(value) = ReadPlainText();
            else *static_cast<String*>(value) = nullptr;
            break;
        case Kind::Record:
            // The result is dropped: an embedded record can't be null, so a stored null leaves it
            // as it was.
            ReadRecord(*type.record, value);
            break;
        case Kind::RecordPtr:
            // Looked at before a record is made: most null ones stand in long lists.
            if (Left() >= 4 && std::memcmp(at, "\0\0\0\0", 4) == 0) {
                at += 4;
                type.ptr->reset(value);
            } else {
                ReadRecord(*type.record, type.ptr->make(value));
            }
            break;
        case Kind::List: {
            // Before the marker is looked at, so that a stored null leaves a null list and old
            // elements are gone.
            type.list->reset(value);
            if (!Marker(type)) break;
            const size_t count = Count(*type.element, 0);
            type.list->resize(value, count);
            for (size_t i = 0; i < count; ++i) ReadValue(*type.element, type.list->at(value, i));
            break;
        }
        case Kind::Dict: {
            type.dict->reset(value);
            if (!Marker(type)) break;
            type.dict->makeEmpty(value);
            const size_t count = Count(*type.element, Least(*type.key));
            for (size_t i = 0; i < count; ++i) {
                String text;
                int64_t number = 0;
                // The key is read here first, because its place in the dictionary comes only with
                // add. One that is no text must be a plain value of at most eight bytes.
                void* key = type.key->kind == Kind::String ? static_cast<void*>(&text) : &number;
                ReadValue(*type.key, key);
                if (type.key->kind == Kind::String && text.IsNull()) throw CompiledError("a dictionary's key is absent");
                void* place = type.dict->add(value, key);
                if (!place) throw CompiledError("a dictionary holds one key twice");
                ReadValue(*type.element, place);
            }
            break;
        }
        default:
            throw CompiledError("no compiled form");
    }
}

// ---- writing ----

template <class T>
void CompiledWriter::Raw(T value) {
    const size_t size = bytes.size();
    bytes.resize(size + sizeof(T));
    std::memcpy(bytes.data() + size, &value, sizeof(T));
}

void CompiledWriter::WritePlainText(std::string_view text) {
    size_t size = text.size();
    // The cast keeps eight bits, and the high one is overwritten by the sign that more follow; the
    // shift by 7 brings it again in the next byte. 300 becomes AC 02, a length of 0 the single
    // byte 00.
    for (; size >= 0x80; size >>= 7) Raw(uint8_t(size | 0x80));
    Raw(uint8_t(size));
    bytes.insert(bytes.end(), text.begin(), text.end());
}

void CompiledWriter::WriteRecord(const RecordType& type, const void* record) {
    // Both sides are 32 bits wide, so null is four zero bytes, which ReadValue looks for ahead of
    // a RecordPtr.
    Raw(record ? RecordMarker : 0);
    if (record) WriteMembers(type, record);
}

void CompiledWriter::WriteMembers(const RecordType& type, const void* record) {
    for (const Member& member : type.members)
        if (member.carried != Carried::JsonOnly) WriteValue(*member.type, member.In(record));
    if (type.base) WriteMembers(*type.base, record);
}

void CompiledWriter::WriteValue(const Type& type, const void* value) {
    switch (type.kind) {
        case Kind::Bool:
            Raw(uint8_t(*static_cast<const bool*>(value)));
            break;
        case Kind::Int32:
        case Kind::Enum:
            Raw(*static_cast<const int32_t*>(value));
            break;
        case Kind::Float:
            Raw(*static_cast<const float*>(value));
            break;
        case Kind::Int64:
            Raw(*static_cast<const int64_t*>(value));
            break;
        case Kind::Double:
            Raw(*static_cast<const double*>(value));
            break;
        case Kind::String: {
            const String& text = *static_cast<const String*>(value);
            // uint8_t(0) keeps the expression one byte wide; with a plain 0 it would be an int,
            // and Raw would write four bytes.
            Raw(text.IsNull() ? uint8_t(0) : ValueMarker);
            if (!text.IsNull()) WritePlainText(text.View());
            break;
        }
        case Kind::Record:
            WriteRecord(*type.record, value);
            break;
        case Kind::RecordPtr:
            WriteRecord(*type.record, type.ptr->get(value));
            break;
        case Kind::List: {
            const bool isNull = type.list->isNull(value);
            Raw(isNull ? uint8_t(0) : ValueMarker);
            if (isNull) break;
            const size_t count = type.list->size(value);
            // Written for an empty list too: that is five bytes, a null one just its marker.
            Raw(int32_t(count));
            for (size_t i = 0; i < count; ++i) WriteValue(*type.element, type.list->at(const_cast<void*>(value), i));
            break;
        }
        case Kind::Dict: {
            const bool isNull = type.dict->isNull(value);
            Raw(isNull ? uint8_t(0) : ValueMarker);
            if (isNull) break;
            const size_t count = type.dict->size(value);
            Raw(int32_t(count));
            for (size_t i = 0; i < count; ++i) {
                WriteValue(*type.key, type.dict->keyAt(value, i));
                WriteValue(*type.element, type.dict->valueAt(const_cast<void*>(value), i));
            }
            break;
        }
        default:
            throw CompiledError("no compiled form");
    }
}

}  // namespace engine
