/*
 * Turns amounts of the game's currencies into text and finds their names and sprites. The sprites
 * come from one table with a row per type, searched forwards by type and backwards by sprite name.
 * Gold is the exception, as its large sprite depends on the amount. Amounts are written in full,
 * or shortened by one shared helper with limits that depend on the option and the language. The
 * same helper serves the short form that is installed for ShortNumber.
 */
#include "text/GameResourceDescTool.h"

#include <algorithm>

#include "core/SystemLanguageUtil.h"
#include "data/Enums.h"
#include "data/Purses.h"
#include "engine/base/Hook.h"
#include "engine/text/Format.h"
#include "engine/text/ShortNumber.h"
#include "text/Localizer.h"
#include "text/Words.h"

namespace game {
namespace {

// A null `large` means that the sprite depends on the amount; an empty `small` means that there is
// no small one.
struct Icons {
    GameResourceType type;
    const char *large, *small;
};
// The order matters where rows share a sprite, since TypeOfPointSpr returns the first match.
constexpr Icons icons[] = {
    {GameResourceType::Energy, "Item_Icon_Energy", "Main_Icon_TopBar_Energy"},
    {GameResourceType::Gold, nullptr, "Main_Icon_Buy_Gold"},  // by its amount
    {GameResourceType::Crystal, "Item_Icon_Crystal", "Main_Icon_Buy_Crystal"},
    {GameResourceType::Mileage, "Item_Icon_Mileage", "Main_Icon_Buy_Mileage"},
    {GameResourceType::Honor, "Item_Icon_Honor", "Main_Icon_TopBar_PVPCoin"},
    {GameResourceType::BossCoin, "Item_Icon_WorldBossCoin", "Main_Icon_TopBar_WorldBossCoin"},
    {GameResourceType::RaidCoin, "Item_Icon_RaidCoin", "Main_Icon_TopBar_RaidCoin"},
    {GameResourceType::CostumeCoin, "Item_Icon_CostumeCoin", "Main_Icon_TopBar_CostumeCoin"},
    {GameResourceType::GuildCoin, "Item_Icon_GuildCoin", ""},
    {GameResourceType::GCoin, "Item_Icon_GCoin", ""},
    {GameResourceType::GuildScore, "Item_Icon_GuildScore", ""},
    {GameResourceType::UI_GuildScore, "Item_Icon_GuildScore", ""},
    {GameResourceType::UI_GainableGuildScore, "Item_Icon_GuildScore", ""},
    {GameResourceType::HuntScore, "Item_Icon_HuntScore", ""},
    {GameResourceType::GloryCoin, "Item_Icon_Glory", "Main_Icon_Topbar_GloryCoin"},
    {GameResourceType::GotchaCoin, "Item_Icon_GotchaCoin", "Main_Icon_Topbar_GotchaCoin"},
    {GameResourceType::PetCoin, "Item_Icon_PetCoin", "Main_Icon_TopBar_PetCoin"},
    {GameResourceType::ChessFreeCoin, "Item_Icon_ChessFreeCoin", "Main_Icon_Topbar_ChessFreeCoin"},
    {GameResourceType::ChessPaidCoin, "Item_Icon_ChessPaidCoin", "Main_Icon_Topbar_ChessPaidCoin"},
    {GameResourceType::ChessToken, "Item_Icon_ChessToken", "Main_Icon_Topbar_ChessToken"},
    {GameResourceType::TeamExp, "Item_Icon_TeamExp", ""},
    {GameResourceType::HunterExp, "Item_Icon_HunterExp", ""},
};

// Has to stay constexpr, because the static_assert below calls it while compiling.
constexpr const Icons* FindIcons(GameResourceType type) {
    for (const Icons& row : icons)
        if (row.type == type) return &row;
    return nullptr;
}
// A purse added without a row above stops the build here, so FindIcons can't return null for one.
static_assert(std::ranges::all_of(Purses, [](const Purse& purse) { return FindIcons(purse.type); }), "each money has its picture above");

/// One digit after the point, cut and not rounded: nobody is shown more than he has.
String Shortened(int64_t value, int64_t unit, const char* letter) {
    // 123,456,789 in units of 1,000 gives 123,456 and a rest of 789; 789 / 100 is 7, so it reads
    // "123,456.7K". The unit must be at least 10, or the inner division gives a zero divisor.
    return Format("{0:N0}.{1}{2}", value / unit, value % unit / (unit / 10), letter);
}

/// For labels without room for all digits.
const Fills shortNumbers([] {
    ShortNumber::write = [](int64_t value) {
        const auto inUnits = [value](int64_t unit, const char* letter) {  // 4.2K, but 60K
            // The digit after the point is shown only below ten units and only if it isn't 0:
            // 4,250 gives "4.2K", 4,050 gives "4K" and 60,500 gives "60K".
            return value / unit < 10 && value % unit >= unit / 10 ? Shortened(value, unit, letter)
                                                                  : Format("{0:N0}{1}", value / unit, letter);
        };
        // The localized text supplies the unit's sign, so no letter is passed. Amounts below one
        // unit give an empty string, here as in the other languages.
        if (Localizer::CurLanguage() == SystemLanguageId::Korean)  // 1.8만, but 12만
            return value < 10'000 ? String(Empty) : Format(Localizer::LT("code.moneydesctool.1"), inUnits(10'000, ""));
        // 999,999 is still "999K" and 1,000,000 becomes "1M". There is no larger unit, so
        // 2,500,000,000 reads "2,500M".
        return value < 1'000 ? String(Empty) : value < 1'000'000 ? inUnits(1'000, "K") : inUnits(1'000'000, "M");
    };
});

}  // namespace

String GameResourceDescTool::Point(int32_t value, Option option) {
    // Each limit is the last value that still has the shorter treatment.
    constexpr int32_t LongestInFull = 99'999'999, LongestInThousands = 999'999'999, LongestInKorean = 99'999;
    switch (option) {
        case Option::Default:
            return Format("{0:N0}", value);
        case Option::Locale:
            // Only Korean counts in ten thousands here; the other languages get the K and M form.
            if (Localizer::CurLanguage() != SystemLanguageId::Korean) return Point(value, Option::Standard);
            // 99,999 stays in full, while 123,456 passes 12 to the text, as the division drops the
            // rest.
            return value > LongestInKorean ? Format(Localizer::LT("code.moneydesctool.1"), value / 10'000) : Format("{0:N0}", value);
        case Option::Standard:
            if (value <= LongestInFull) return Format("{0:N0}", value);
            // 100,000,000 becomes "100,000.0K" and 1,000,000,000 becomes "1,000.0M".
            return value <= LongestInThousands ? Shortened(value, 1'000, "K") : Shortened(value, 1'000'000, "M");
    }
    // Reached only by a value that isn't one of the options.
    return Empty;
}

String GameResourceDescTool::Energy(int32_t current, int32_t maximum, Option option) {
    // A maximum of -1 leaves out the second part. The option shortens just the current amount; the
    // maximum is written in full.
    return maximum == -1 ? Point(current, option) : Format("{0}/{1:N0}", Point(current, option), maximum);
}

// Shortens from the same amount as Option::Standard but stays with K beyond it: 2,500,000,000
// reads "2,500,000.0K".
String GameResourceDescTool::GCoin(int64_t value) { return value < 100'000'000 ? Format("{0:N0}", value) : Shortened(value, 1'000, "K"); }

// The key holds the type's number, so renumbering the enum would pick other texts.
String GameResourceDescTool::BuildName(GameResourceType type) { return Localizer::LT(Format("GameResourceName_{0}", int32_t(type))); }

String GameResourceDescTool::BuildDesc(GameResourceType type) { return LTOr(Format("GameResourceDesc_{0}", int32_t(type)), Empty); }

String GameResourceDescTool::BuildGoldSprName(int32_t amount) {
    // A negative amount asks for the plain icon. Otherwise 99,999 gives the first sprite, 100,000
    // the second and 1,000,000 the third.
    return amount < 0 ? "Item_Icon_Gold" : amount < 100'000 ? "Item_Gold_01" : amount < 1'000'000 ? "Item_Gold_02" : "Item_Gold_03";
}
String GameResourceDescTool::BuildPointSprName(GameResourceType type, int32_t amount) {
    const Icons* row = FindIcons(type);
    return !row ? String(Empty) : row->large ? String(row->large) : BuildGoldSprName(amount);
}
String GameResourceDescTool::BuildPointSmallSprName(GameResourceType type) {
    const Icons* row = FindIcons(type);
    return row ? String(row->small) : String(Empty);
}
GameResourceType GameResourceDescTool::TypeOfPointSpr(const String& sprite) {
    // Gold's large sprites aren't in the table, so they are recognised here; its small one is
    // found below.
    if (sprite == "Item_Icon_Gold" || sprite.starts_with("Item_Gold_")) return GameResourceType::Gold;
    // Three types share the guild score sprite, and the first row, GuildScore, wins. Missing
    // sprites are skipped and can't match.
    for (const Icons& row : icons)
        if ((row.large && sprite == row.large) || (*row.small && sprite == row.small)) return row.type;
    return GameResourceType::None;
}

}  // namespace game
