/*
 * Answers whether a mode is open from its row's flag for stable or development.
 */
#include "data/Rows.h"

namespace game {

bool FeatureBalanceData::IsOpend(FeatureType type, bool isStable) const {
    if (type == FeatureType::None) return true;
    const FeatureData* row = FindRow(opened, &FeatureData::type, type);
    return row && (isStable ? row->stable : row->development);
}

}  // namespace game
