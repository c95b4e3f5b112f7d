#pragma once

#include <cstdint>

#include "text/Localizer.h"

namespace game {

/// The words about manors that are defended, their towers and hired hands.
struct ManorDefenseDescTool {
    static String BuildManorName(int32_t type) { return Localizer::LT(Format("ManorDefenseManorName_{0}", type)); }
    static String BuildManorNumName(int32_t type) { return Format(Localizer::LT("code.manordefensedesctool.1"), type); }
    /// Players count degrees from 1.
    static String BuildManorDegreeName(int32_t degree) { return Format(Localizer::LT("code.manordefensedesctool.2"), degree + 1); }
    static String BuildTowerDesc(int32_t raceType) { return Localizer::LT(Format("ManorDefenseTowerDesc_{0}", raceType)); }
    static String BuildMercenaryDesc(int32_t raceType) { return Localizer::LT(Format("ManorDefenseMercenaryDesc_{0}", raceType)); }
};

}  // namespace game
