/*
 * Registers the plan records, so that generic record code can reach their fields by name.
 */
#include "data/PlanRecords.h"

#include "data/CommonRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// The structs keep state, repeatType and a condition's type as plain int32_t, and HOLDS ties each
// to its enum below. A field left out of a RECORD list is not among the members that such code
// walks.
RECORD_ENUM(PlanConditionType, TeamLevel, TeamCreatedDate, NotJoinedAnyPlans, TeamIds)
RECORD_ENUM(PlanRepeatType, None, Daily, Weekly, Monthly, Hourly)
RECORD_ENUM(PlanStateType, Close, Open, Test)

RECORD(PlanSchema, _id, type, name, desc, isUniqueType, HOLDS(state, PlanStateType), startDate, endDate, HOLDS(repeatType, PlanRepeatType),
       timeRanges, waitTime, conds, actionName, actionData)
RECORD(PlanTimeRangeSchema, start, end)
RECORD(PlanConditionSchema, HOLDS(type, PlanConditionType), teamLevelMin, teamLevelMax, teamCreatedTimeMin, teamCreatedTimeMax, planIds,
       teamIds)
RECORD(PlanActionData, pubMailSchema, pushData, promoData)
RECORD(PubMailSchema, sender, title, msg, relativeExpire, rewardGens)
RECORD(PlanPushActionData, title, text, locals)
RECORD(PromoActionData, imageUrl, action, param)

}  // namespace game
