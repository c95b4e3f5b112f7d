#pragma once

#include "text/Localizer.h"

namespace game {

struct InnRelationCondData;
struct RozoSupportBuffData;

struct InnDescTool {
    static String BuildInnInteractionDesc(int32_t type) { return Localizer::LT(Format("InnInteraction_{0}", type)); }
    /// What a guest waits for.
    static String BuildInnRelationCondDesc(const InnRelationCondData& data);
};

struct FoodDescTool {
    static String GetFoodCategoryName(int32_t foodCategoryType) { return Localizer::LT(Format("FoodCategoryName_{0}", foodCategoryType)); }
};

/// What cheers the company on in adventures.
struct RozoSupportDescTool {
    static String BuildName(int32_t supportType) { return Localizer::LT(Format("RozoSupportName_{0}", supportType)); }
    static String BuildBuffContentsName(int32_t contentsType) { return Localizer::LT(Format("RozoSupportBuffContents_{0}", contentsType)); }
    static String BuildIconName(int32_t supportType) { return Format("SupportIcon_{0}", supportType); }
    /// "Attack +15%"; `color` (a ColorType) for the bonus, 0: none.
    static String BuildBuffDesc(const RozoSupportBuffData& data, int32_t color);
};

}  // namespace game
