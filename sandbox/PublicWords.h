#pragma once

#include "sandbox/Sandbox.h"

namespace game {

/// What players write for others to read: names, mottos, notices, lines of the chat.
struct PublicWords {
    /// Without letters that control, hide or turn the line around. Only a notice has several lines.
    static String Cleaned(const String& text, bool mayBreak = false);
    /// Nothing of that kind is in it, and its length is within the range.
    static bool Are(const String& text, int32_t least, int32_t most, bool mayBreak = false);

    enum class Name { Free, Taken, Invalid };
    /// A name for a house or a company. Nobody calls himself the operator, or like those of the road. Two companies' names differ by more
    /// than marks and letters that look alike. One's own may be written otherwise, and that of an abandoned company is free.
    static Name JudgeForHouse(const Caller& caller, const String& name);
    static Name JudgeForCompany(const Caller& caller, const String& name);
};

}  // namespace game
