/*
 * Judges and cleans what players write for others. Cleaned drops unwanted letters, Are accepts a
 * text only if Cleaned would leave it unchanged, and IsName adds stricter rules for names. Both
 * Judge methods ask for the form first and then whether the name is reserved or in use, so a
 * malformed name is Invalid even if somebody has it.
 */
#include "sandbox/PublicWords.h"

#include <algorithm>
#include <iterator>

#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "sandbox/Likeness.h"
#include "sandbox/RoadNames.h"

namespace game {
namespace {

// Both ends belong to it: {0x61C, 0x61C} is a single letter.
struct Range {
    uint32_t first, last;
};
template <size_t N>
bool IsIn(const Range (&ranges)[N], uint32_t letter) {
    return std::ranges::any_of(ranges, [letter](const Range& range) { return range.first <= letter && letter <= range.last; });
}
constexpr Range Unseen[] = {{0, 0x1F},        {0x7F, 0x9F},     {0x61C, 0x61C},   {0x200E, 0x200F},
                            {0x2028, 0x202E}, {0x2066, 0x206F}, {0xFEFF, 0xFEFF}, {0xFFF9, 0xFFFD}};
/// What joins or dresses other letters, and blanks that aren't one: two names would look alike. The number sign begins a name's number.
constexpr Range NotInNames[] = {{'#', '#'},       {0xA0, 0xA0},     {0xAD, 0xAD},     {0x1100, 0x11FF}, {0x1680, 0x1680},
                                {0x180B, 0x180E}, {0x2000, 0x200D}, {0x202F, 0x202F}, {0x205F, 0x2064}, {0x3000, 0x3000},
                                {0x3164, 0x3164}, {0xE000, 0xF8FF}, {0xFE00, 0xFE0F}, {0xFFA0, 0xFFA0}, {0xE0000, 0x10FFFF}};

/// Which script somebody writes, and so how long his name may be, the client knows.
bool IsName(const String& name) {
    const TeamBalanceData& rules = TeamRows();
    if (!PublicWords::Are(name, rules.minTeamNameLengthWide, rules.maxTeamNameLengthNarrow)) return false;
    // NextCharacter moves `at` past the letter it returns, so the loop has no step of its own.
    for (size_t at = 0; at < name.size();)
        if (IsIn(NotInNames, engine::NextCharacter(name.View(), at))) return false;
    // Single blanks between words are allowed, but none at the ends and no two together.
    return !name.starts_with(" ") && !name.ends_with(" ") && name.View().find("  ") == std::string_view::npos;
}
bool IsReserved(const String& name) {
    return HasLikeWord(name.View(), "operator") || HasLikeWord(name.View(), "운영자") || RoadNames::AreTheirs(name.View());
}

}  // namespace

String PublicWords::Cleaned(const String& text, bool mayBreak) {
    std::string kept;
    for (size_t at = 0; at < text.size();) {
        const size_t begin = at;
        const uint32_t letter = engine::NextCharacter(text.View(), at);
        const bool isBreak = mayBreak && (letter == '\n' || letter == '\r');
        // The letter's bytes are copied as they stand, from `begin` to where NextCharacter
        // stopped, so a text without unwanted letters comes out equal to the original. Are depends
        // on that.
        if (isBreak || !IsIn(Unseen, letter)) kept += text.View().substr(begin, at - begin);
    }
    return kept;
}
bool PublicWords::Are(const String& text, int32_t least, int32_t most, bool mayBreak) {
    // The limits are for Length16, not for the bytes that size() counts.
    const auto length = int32_t(text.Length16());
    return length >= least && length <= most && Cleaned(text, mayBreak) == text;
}

PublicWords::Name PublicWords::JudgeForHouse(const Caller& caller, const String& name) {
    if (!IsName(name)) return Name::Invalid;
    const Ptr<HouseState> named = caller.Houses().FindNamed(name.View());
    // A house may change how its own name is written, but the very same name again is Taken.
    // Reserved words are refused in either case.
    const bool isOwn = named && named->guild->_id == caller.Team().guildId && named->guild->name != name;
    return IsReserved(name) || (named && !isOwn) ? Name::Taken : Name::Free;
}
PublicWords::Name PublicWords::JudgeForCompany(const Caller& caller, const String& name) {
    if (!IsName(name)) return Name::Invalid;
    // The company's own id is handed over as the exception only if somebody is signed in and the
    // name differs from the present one.
    const String own = caller.IsSignedIn() && caller.Team().name != name ? caller.Team()._id : String(Empty);
    return IsReserved(name) || caller.GetAccounts().HasNameLike(name, own) ? Name::Taken : Name::Free;
}

}  // namespace game
