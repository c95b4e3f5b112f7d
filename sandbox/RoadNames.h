#pragma once

#include <string>
#include <string_view>

#include "engine/base/LetterCase.h"
#include "engine/base/String.h"

namespace game {

/// Companies and houses that nobody plays are called the same on every machine. Servers know them by their English names; whoever reads
/// Korean is told the Korean ones, on the last step of whatever goes out.
struct RoadNames {
    static String OfRival(size_t number);
    static constexpr size_t Neighbours = 90;
    static String OfNeighbour(size_t number);

    /// The name itself when it is none of theirs.
    static String InKorean(const String& name);
    /// Both are names by which somebody may ask for it, whatever the capitals.
    static bool IsCalled(const String& name, std::string_view asked) {
        return engine::SameIgnoringCase(name, asked) || InKorean(name) == asked;
    }

    /// The name as somebody looks for it: nobody minds capitals, and in Korean many leave the blanks out.
    static std::string Sought(std::string_view name);
    /// It is the one that is looked for, in either language.
    static bool IsMeant(const String& name, std::string_view asked) {
        return Sought(name) == Sought(asked) || Sought(InKorean(name)) == Sought(asked);
    }

    /// One of them is called so, in either language, whatever the capitals.
    static bool AreTheirs(std::string_view name);

    /// An answer or a word of the chat, in JSON. Names there may have a number: "Paper Kites#31".
    static std::string JsonInKorean(std::string_view json);
    /// A message of the live servers.
    static std::string MessageInKorean(std::string_view message);
};

}  // namespace game
