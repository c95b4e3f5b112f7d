#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace content {

/// A value of a layout's file: JSON that also takes `// comments` and commas before a closing bracket. Unlike engine::Json it knows its
/// line, and can be changed.
struct Value {
    enum class Kind : uint8_t { Null, Bool, Number, Text, List, Object };
    Kind kind = Kind::Null;
    std::string name;  // under which it stands in its object
    std::string text;  // of a text; of others as written
    std::vector<Value> items;
    std::shared_ptr<const std::string> file;
    int line = 0;

    /// Throws with the place of what is wrong.
    static Value Read(std::string_view text, const std::string& file);
    static Value Load(const std::string& path, const std::string& shownAs);

    /// Standing where another one does.
    static Value OfText(std::string name, std::string text, const Value& at);

    bool IsNull() const { return kind == Kind::Null; }
    bool IsText() const { return kind == Kind::Text; }
    bool IsNumber() const { return kind == Kind::Number; }
    bool IsList() const { return kind == Kind::List; }
    bool IsObject() const { return kind == Kind::Object; }
    bool IsTrue() const { return kind == Kind::Bool && text == "true"; }
    bool IsFalse() const { return kind == Kind::Bool && text == "false"; }
    double Number(double otherwise = 0) const { return IsNumber() ? std::stod(text) : otherwise; }
    std::string Text(const std::string& otherwise = {}) const { return IsText() ? text : otherwise; }

    const Value& operator[](std::string_view wanted) const;  // null when there is none
    bool Has(std::string_view wanted) const { return &(*this)[wanted] != &Nothing(); }
    void Set(const Value& value);  // under its own name
    void Remove(std::string_view wanted);

    std::string Place() const { return (file ? *file : std::string()) + ":" + std::to_string(line); }
    std::string ToJson() const;

private:
    static const Value& Nothing();
};

}  // namespace content
