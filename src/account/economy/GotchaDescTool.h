/*
 * Turns the ids of draws, sets and groups, and the kinds of chance info, into localised text. A
 * method joins a fixed word with the number or name to make a key, then looks it up with
 * Localizer::LT, or with LTOr and Empty to fall back on where the text is optional. Nothing is
 * stored, so calls can come in any order.
 */
#pragma once

#include "data/GotchaRecords.h"
#include "text/Words.h"

namespace game {

// The values are indexes into the names in OfChance. A new kind needs its name there at the same
// place and the bound of 3 raised, or it is looked up by its number.
enum class GotchaChanceInfoType : int32_t { Tier, Potential, Bonus };

/// The words about draws. Keys name a draw as the data do.
struct GotchaDescTool {
    static String BuildName(GotchaID id) { return Localizer::LT(Format("GotchaName_{0}", id)); }
    static String BuildDesc(GotchaID id) { return Localizer::LT(Format("GotchaDesc_{0}", id)); }
    static String BuildEventName(GotchaID id) { return Localizer::LT(Format("EventGotchaName_{0}", id)); }
    static String BuildEventDesc(GotchaID id) { return Localizer::LT(Format("EventGotchaDesc_{0}", id)); }
    static String BuildEventDesc2(GotchaID id) { return Localizer::LT(Format("EventGotchaDesc2_{0}", id)); }
    static String BuildGotchaGuaranteeDesc(GotchaID id) { return Localizer::LT(Format("GotchaGuaranteeDesc_{0}", id)); }
    static String BuildGotchaSetName(GotchaID setId) { return Localizer::LT(Format("GotchaSetName_{0}", setId)); }
    static String BuildGotchaSetDesc(GotchaID) { return Empty; }
    static String BuildSpecialGotchaGroupName(int32_t groupId) { return Localizer::LT(Format("SpecialGotchaGroupName_{0}", groupId)); }

    // Only some have these; the others are left without.
    static String BuildSubDesc(GotchaID id) { return LTOr(Format("GotchaSubDesc_{0}", id), Empty); }
    static String BuildTag(GotchaID id) { return LTOr(Format("GotchaTag_{0}", id), Empty); }
    static String BuildChanceInfoTitle(GotchaChanceInfoType type) { return OfChance("GotchaChanceInfoTitle_", type); }
    static String BuildChanceInfoSubTitle(GotchaChanceInfoType type) { return OfChance("GotchaChanceInfoSubTitle_", type); }

private:
    // Potential is 1, so the title key becomes "GotchaChanceInfoTitle_Potential". A value outside
    // the three, such as 7, gives "GotchaChanceInfoTitle_7" instead of reading past the names.
    static String OfChance(const char* words, GotchaChanceInfoType type) {
        constexpr const char* names[] = {"Tier", "Potential", "Bonus"};
        const int32_t index = int32_t(type);
        const bool isKnown = index >= 0 && index < 3;
        return LTOr(words + (isKnown ? std::string(names[index]) : std::to_string(index)), Empty);
    }
};

}  // namespace game
