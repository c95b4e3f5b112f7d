#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Tag for values that exist and are empty: `String name = Empty;`. Without it a String, List or Dict starts as null.
struct EmptyTag {};
inline constexpr EmptyTag Empty;

/// UTF-8 text that knows null from empty, since messages and stored files do. Null reads as empty everywhere else.
class String : public std::string {
public:
    String() = default;
    String(std::nullptr_t) {}
    String(EmptyTag) : isNull(false) {}
    String(const char* text) : std::string(text ? text : ""), isNull(text == nullptr) {}
    String(std::string_view text) : std::string(text), isNull(false) {}
    String(const std::string& text) : std::string(text), isNull(false) {}
    String(std::string&& text) : std::string(std::move(text)), isNull(false) {}

    bool IsNull() const { return isNull && empty(); }

    /// Length in 16-bit units, which is what stored limits and messages count.
    size_t Length16() const;

    /// Same text; null equals empty. Records tell them apart through their type table.
    friend bool operator==(const String& a, const String& b) { return a.View() == b.View(); }
    friend bool operator==(const String& a, const char* b) { return a.View() == std::string_view(b ? b : ""); }
    friend bool operator==(const String& a, const std::string& b) { return a.View() == std::string_view(b); }
    friend bool operator==(const String& a, std::string_view b) { return a.View() == b; }

    std::string_view View() const { return {data(), size()}; }

private:
    bool isNull = true;
};

}  // namespace engine

template <>
struct std::hash<engine::String> {
    size_t operator()(const engine::String& s) const noexcept { return std::hash<std::string_view>()(s.View()); }
};
