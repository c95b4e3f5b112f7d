/*
 * Lists the names and fields of the feature records and looks up whether a mode is open.
 */
#include "data/FeatureRecords.h"

#include "data/Rows.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(FeatureType, None, ManorDefense, WorldBoss, Tournament, SurvivalPvp, Dominion, GuildWar, Chess)

RECORD_OF(FeatureBalanceData, BalanceData, opened)
RECORD(FeatureData, HOLDS(type, FeatureType), stable, development)

bool FeatureBalanceData::IsOpend(FeatureType type, bool isStable) const {
    if (type == FeatureType::None) return true;
    const FeatureData* row = FindRow(opened, &FeatureData::type, type);
    // A mode without a row leaves `row` null, so that is tested before either flag is read.
    return row && (isStable ? row->stable : row->development);
}

}  // namespace game
