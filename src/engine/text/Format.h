#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/DateTime.h"
#include "engine/base/String.h"

namespace engine {

struct EnumType;
const EnumType* EnumNames(const void*);  // the fallback of all that have names: none

/// A value for a text's placeholder: nothing, a number, a truth, a text, a date or a member of an enumeration.
/// It keeps a copy, so that it can be handed on.
class FormatValue {
public:
    FormatValue() = default;  // reads as an empty text
    FormatValue(std::nullptr_t) {}
    FormatValue(const char* value) : kind(Kind::Text), text(value ? value : "") {}
    FormatValue(std::string_view value) : kind(Kind::Text), text(value) {}
    FormatValue(std::string value) : kind(Kind::Text), text(std::move(value)) {}
    FormatValue(DateTime value) : kind(Kind::Date), whole(value.WallMs()) {}
    FormatValue(float value) : kind(Kind::Float), real(value) {}
    FormatValue(double value) : kind(Kind::Double), real(value) {}
    template <std::integral T>
    FormatValue(T value)
        : kind(std::is_same_v<T, bool> ? Kind::Truth
               : std::is_signed_v<T>   ? Kind::Signed
                                       : Kind::Unsigned),
          bits(sizeof(T) * 8) {
        whole = int64_t(value);
    }
    template <class E>
        requires std::is_enum_v<E>
    FormatValue(E value) : kind(Kind::Signed), bits(32), whole(int64_t(value)), names(EnumNames(static_cast<const E*>(nullptr))) {}

    /// The value alone, written as a placeholder's pattern says: Text("N0").
    String Text(std::string_view pattern = {}) const;
    void AppendTo(std::string& out, std::string_view pattern) const;

private:
    enum class Kind : uint8_t { None, Signed, Unsigned, Float, Double, Truth, Text, Date };
    Kind kind = Kind::None;
    uint8_t bits = 64;  // of a whole number, for X
    union {
        int64_t whole = 0;
        double real;
    };
    const EnumType* names = nullptr;
    std::string text;
};

/// Fills the placeholders of a text that was loaded, and so may be wrong: `{0}`, `{1,5}` (at least five wide; -5: filled up on the
/// right), `{0:N0}`. "{{" and "}}" are plain braces. Everyone reads the same digits, whatever the device's language.
///
///     N0 1,234        F1 12.5        P0 45% (of 0.45)        D2 07        X8 0000002A
///     0 a digit or zero, # a digit or nothing, ',' between digits groups thousands, ';' parts patterns for above, below and exactly 0
///     yyyy yy MM M dd d HH H hh h mm m ss s tt (AM or PM), for dates
///
/// Numbers are rounded as one does by hand: 0.125 with two decimals is 0.13, although its binary form may lie lower.
/// Single-precision numbers have seven digits.
///
/// Appends to `out`. False when a placeholder is broken or names a value that isn't there; it then stands in the text as written.
bool FormatTo(std::string& out, std::string_view format, std::span<const FormatValue> values);

template <class... Values>
String Format(std::string_view format, const Values&... values) {
    std::string out;
    const FormatValue all[] = {FormatValue(values)..., FormatValue()};
    FormatTo(out, format, {all, sizeof...(values)});
    return out;
}

}  // namespace engine
