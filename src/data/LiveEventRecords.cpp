/*
 * Lists the fields of both event records for the engine, matching their structs.
 */
#include "data/LiveEventRecords.h"

#include "data/PlanRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD(ShopEventSchema, shopType, bannerUrl, startDate, endDate, eventBonusRate, maxEventBuyCnt)
RECORD(EventInfoSchema, type, subType, startDate, endDate, repeatType, timeRanges)

}  // namespace game
