#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace content {

/// JSON as it was written: numbers and words keep their signs. It points into the text that it was read from.
struct JsonText {
    std::string_view name, text;  // both with their quotes; the text is empty in lists and records
    char bracket = 0;             // '{', '[', or 0
    std::vector<JsonText> members;

    /// Also a row that is some record's member: `"21": {...}`. Throws what is wrong, and in which line.
    static JsonText Read(std::string_view json);
    /// What isn't there has neither text nor members.
    const JsonText& operator[](std::string_view name) const;
    /// Without a blank.
    std::string Compact() const;
};

/// Rows as their authors read, review and merge them: each record on a line of its own, and what would be too long for a line broken by its
/// members.
std::string FormatRows(std::string_view json);
/// One row of such a file, so many blanks further in.
std::string FormatRow(std::string_view json, size_t indent);

}  // namespace content
