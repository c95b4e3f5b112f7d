/*
 * Adds 32 to the bytes A to Z, whatever the locale; the comparison lowers both sides byte by byte
 * and makes no copies.
 */
#include "engine/base/LetterCase.h"

#include <algorithm>

namespace engine {

static char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = Lower(c);
    return lower;
}

bool SameIgnoringCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

}  // namespace engine
