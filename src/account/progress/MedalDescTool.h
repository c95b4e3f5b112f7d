#pragma once

#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/MedalUtil.h"
#include "text/Localizer.h"

namespace game {

/// The words about medals, by what they were won in and their grade. Empty for a category without medals.
struct MedalDescTool {
    static String GetMedalName(int32_t medalType) { return Words("MedalName_{0}_{1}", medalType); }
    static String GetMedalDesc(int32_t medalType) { return Words("MedalDesc_{0}_{1}", medalType); }

private:
    static String Words(std::string_view format, int32_t medalType) {
        const int32_t category = MedalUtil::GetCategory(medalType);
        const MedalBalanceData* data = BalanceManager::GetMedalBalanceData();
        if (!data || !data->FindData(category)) return Empty;
        return Localizer::LT(Format(format, MedalCategoryType(category), MedalUtil::GetGrade(medalType)));
    }
};

}  // namespace game
