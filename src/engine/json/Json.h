#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {

/// A parsed JSON text, read-only. Values point into it: whoever keeps a value keeps the document.
///
/// Missing members, wrong kinds and indexes outside read as null, 0, "" and empty, so that hostile or old files need no tests
/// at every step.
class Json {
public:
    enum class Kind : uint8_t { Null, Bool, Int, Double, Text, List, Object };

    /// Null when the text is no JSON; `error` then says what is wrong and where, without quoting the text.
    static Ptr<const Json> Parse(std::string_view text, String* error = nullptr);
    /// The same from a file; the path stands in the error.
    static Ptr<const Json> Load(const String& path, String* error = nullptr);

    Kind GetKind() const { return kind; }
    bool IsNull() const { return kind == Kind::Null; }
    bool IsNumber() const { return kind == Kind::Int || kind == Kind::Double; }
    bool IsText() const { return kind == Kind::Text; }
    bool IsList() const { return kind == Kind::List; }
    bool IsObject() const { return kind == Kind::Object; }

    bool Bool(bool otherwise = false) const { return kind == Kind::Bool ? number != 0 : otherwise; }
    /// Whole numbers also from quoted text, as 64-bit ones travel.
    int64_t Int64(int64_t otherwise = 0) const;
    int32_t Int(int32_t otherwise = 0) const;  // saturates
    double Double(double otherwise = 0) const;
    float Float(float otherwise = 0) const { return float(Double(otherwise)); }
    std::string_view Text(std::string_view otherwise = {}) const { return kind == Kind::Text ? text : otherwise; }

    /// Elements of a list or values of an object, in the file's order.
    size_t size() const { return items.size(); }
    const Json* begin() const { return items.data(); }
    const Json* end() const { return items.data() + items.size(); }
    const Json& operator[](size_t index) const { return index < items.size() ? items[index] : Nothing(); }
    const Json& operator[](int index) const { return (*this)[size_t(index)]; }
    const Json& operator[](std::string_view name) const;
    const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    bool Has(std::string_view name) const;
    /// The name under which this value stands in its object.
    std::string_view Name() const { return name; }

private:
    friend struct JsonBuilder;
    static const Json& Nothing();

    Kind kind = Kind::Null;
    union {
        int64_t number = 0;
        double real;
    };
    std::string_view text, name;
    std::vector<Json> items;
};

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
