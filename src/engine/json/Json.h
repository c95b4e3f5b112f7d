#pragma once

#include <cstdint>
#include <cstring>
#include <iterator>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {

/// A parsed JSON text, read-only. Values lie one behind the other in their document, and whoever keeps a reference to one also keeps
/// the document: the `Ptr` from `Parse` or `Load`.
///
/// Missing members, wrong kinds and indexes outside read as null, 0, "" and empty, so that hostile or old files need no tests
/// at every step. Long lists and objects are walked by `for`: an index or a name is looked for from the first element on.
class Json {
public:
    enum class Kind : uint8_t { Null, Bool, Int, Double, Text, List, Object };
    class Iterator;

    /// Null when the text is no JSON; `error` then says what is wrong and where, without quoting the text.
    static Ptr<const Json> Parse(std::string_view text, String* error = nullptr);
    /// The same from a file; the path stands in the error.
    static Ptr<const Json> Load(const String& path, String* error = nullptr);

    Json() = default;  // null
    Json(const Json&) = delete;
    Json& operator=(const Json&) = delete;

    Kind GetKind() const { return kind; }
    bool IsNull() const { return kind == Kind::Null; }
    bool IsNumber() const { return kind == Kind::Int || kind == Kind::Double; }
    bool IsText() const { return kind == Kind::Text; }
    bool IsList() const { return kind == Kind::List; }
    bool IsObject() const { return kind == Kind::Object; }

    bool Bool(bool otherwise = false) const { return kind == Kind::Bool ? small != 0 : otherwise; }
    /// Whole numbers also from quoted text, as 64-bit ones travel.
    int64_t Int64(int64_t otherwise = 0) const;
    int32_t Int(int32_t otherwise = 0) const;  // saturates
    double Double(double otherwise = 0) const;
    float Float(float otherwise = 0) const { return float(Double(otherwise)); }
    std::string_view Text(std::string_view otherwise = {}) const { return kind == Kind::Text ? Letters() : otherwise; }

    /// Elements of a list or values of an object, in the file's order.
    size_t size() const { return IsList() || IsObject() ? count : 0; }
    Iterator begin() const;
    Iterator end() const;
    const Json& operator[](size_t index) const;
    const Json& operator[](int index) const { return (*this)[size_t(index)]; }
    const Json& operator[](std::string_view name) const;
    const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    bool Has(std::string_view name) const;
    /// The name under which this value stands in its object.
    std::string_view Name() const { return toName ? (this - toName)->Letters() : std::string_view(); }

private:
    friend class JsonReader;
    static const Json& Nothing();
    std::string_view Letters() const { return {reinterpret_cast<const char*>(this + 1), count}; }
    template <class T>
    T Large() const {
        T value;
        std::memcpy(&value, static_cast<const void*>(this + 1), sizeof value);
        return value;
    }
    static size_t CellsOf(size_t letters) { return (letters + sizeof(Json) - 1) / sizeof(Json); }
    const Json* AfterText() const { return this + 1 + CellsOf(count); }
    const Json* After() const {
        switch (kind) {
            case Kind::Text:
                return AfterText();
            case Kind::List:
            case Kind::Object:
                return this + Large<uint64_t>();
            default:
                return this + (isLarge ? 2 : 1);
        }
    }

    // A cell of the document. What is longer follows it: a text's letters, a large number, or the number of cells that a container fills
    // and then its elements. In an object a text with the name lies before each value, and an empty one behind the last.
    Kind kind = Kind::Null;
    bool isLarge = false;  // a number that takes a cell of its own
    uint16_t toName = 0;   // cells back to the name
    union {
        int32_t small = 0;
        uint32_t count;  // letters or elements
    };
};

class Json::Iterator {
public:
    using value_type = Json;
    using reference = const Json&;
    using pointer = const Json*;
    using difference_type = std::ptrdiff_t;
    using iterator_category = std::forward_iterator_tag;

    Iterator() = default;
    explicit Iterator(const Json* at) : at(at) {}
    const Json& operator*() const { return *at; }
    const Json* operator->() const { return at; }
    Iterator& operator++() {
        const Json* next = at->After();
        at = at->toName ? next->AfterText() : next;
        return *this;
    }
    Iterator operator++(int) {
        const Iterator before = *this;
        ++*this;
        return before;
    }
    bool operator==(const Iterator&) const = default;

private:
    const Json* at = nullptr;
};

inline Json::Iterator Json::begin() const { return Iterator(IsObject() ? (this + 2)->AfterText() : IsList() ? this + 2 : After()); }
inline Json::Iterator Json::end() const { return Iterator(After()); }

/// Writes JSON text piece by piece. Commas, quotes and (when asked for) lines and indents come by themselves.
class JsonWriter {
public:
    /// `lineBreak` empty: compact.
    explicit JsonWriter(std::string_view lineBreak = {}) : lineBreak(lineBreak) {}

    JsonWriter& BeginObject() { return Open('{'); }
    JsonWriter& EndObject() { return Close('}'); }
    JsonWriter& BeginList() { return Open('['); }
    JsonWriter& EndList() { return Close(']'); }
    JsonWriter& Name(std::string_view name);

    JsonWriter& Null() { return Raw("null"); }
    JsonWriter& Bool(bool value) { return Raw(value ? "true" : "false"); }
    JsonWriter& Int(int64_t value);
    /// Quoted unless a double holds it exactly: peers read numbers as doubles.
    JsonWriter& Int64(int64_t value);
    JsonWriter& Float(float value);  // shortest form that reads back the same; null for what is no number
    JsonWriter& Double(double value);
    JsonWriter& Text(std::string_view value);
    JsonWriter& Raw(std::string_view json);  // a finished value

    const std::string& Result() const { return out; }
    std::string Take() { return std::move(out); }

private:
    JsonWriter& Open(char c);
    JsonWriter& Close(char c);
    void Before();
    void NewLine();
    void Quoted(std::string_view value);

    std::string out, lineBreak;
    int depth = 0;
    bool first = true, named = false;
};

}  // namespace engine
