#include "data/CommonRecords.h"

#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(FeatureType, None, ManorDefense, WorldBoss, Tournament, SurvivalPvp, Dominion, GuildWar, Chess)

RECORD(BalanceData)
RECORD_OF(FeatureBalanceData, BalanceData, opened)
RECORD_OF(BalanceVersion, BalanceData, version, date)
RECORD(FeatureData, HOLDS(type, FeatureType), stable, development)
RECORD(Tuple2f, x, y)
RECORD(Tuple2, x, y)
RECORD(ExpTableData, initialVal, pts, isZeroBased)
RECORD(AccExpTableData, initialVal, inflectPts, isZeroBased)
RECORD(AdmobAdUnit, ios, aos)
RECORD(ExpTablePtData, absVal, level, weight)
RECORD(LongExpInflectPt, x, y)
RECORD(LocalizedMsgSchema, code, title, msg)

}  // namespace game
