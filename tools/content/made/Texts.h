#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Func.h"

namespace content {

enum class Face : uint8_t { Regular, Bold, Display };

/// Width of one line, in units.
using MeasureText = engine::Func<double(std::string_view text, int size, Face face)>;

/// A text as it will stand: its size and its lines.
struct FittedText {
    int size = 0;
    std::vector<std::string> lines;
    friend bool operator==(const FittedText&, const FittedText&) = default;
};

/// Makes a text fit into `width`: smaller sizes first, then up to `mostLines` lines of the smallest, then cut with "…".
/// Numbers are shortened (1,284,500 to 1.2M), never cut.
FittedText Fit(std::string_view text, double width, std::initializer_list<int> sizes, Face face, int mostLines, const MeasureText& measure);

/// Lines that break after spaces and hyphens, at soft hyphens, and between Chinese or Japanese signs, but not before closing marks.
std::vector<std::string> Wrap(std::string_view text, double width, int size, Face face, const MeasureText& measure);

/// Digits with what stands among them: 18,460 +320, 57 → 58, 02:14:36.
bool IsNumber(std::string_view text);
size_t CountSigns(std::string_view text);  // code points

}  // namespace content
