#pragma once

#include "text/Localizer.h"

namespace game {

/// The words about packs of special quests.
struct SpecialQuestDescTool {
    /// A battle pack is named by what is fought for, once it was accepted.
    static String BuildName(int32_t questPackType);
    static String BuildDesc(int32_t questPackType) { return Localizer::LT(Format("SpecialQuestDesc_{0}", questPackType)); }
    static String BuildSubTitle(int32_t questPackType) { return Localizer::LT(Format("SpecialQuestSubTitle_{0}", questPackType)); }
};

}  // namespace game
