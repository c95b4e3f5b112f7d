/*
 * Describes the draw records to the record system: a RECORD line lists by name the fields of a
 * struct declared in the header, and RECORD_OF also names its base, BalanceData. HOLDS marks an
 * int32_t field whose number belongs to an enum, as with gotchaSetId, which is a GotchaID just
 * like gotchaId. A field added to a struct has to be added to its line here as well to be part of
 * the record.
 */
#include "data/GotchaRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// The private index is not listed, because it is derived from these lists and built from them on
// demand.
RECORD_OF(GotchaBalanceData, BalanceData, gotchas, gotchaBoosts, specialGotchaGroups, specialGotchaBonusGroups, boostExtendDuration,
          maxMultipleGotchaCnt)
RECORD(GotchaCoinChargeData, costs)
RECORD(PetCoinChargeData, costs, chargeAmount)
RECORD(GotchaData, HOLDS(showType, GotchaShowType), HOLDS(gotchaId, GotchaID), HOLDS(gotchaSetId, GotchaID), rank, unlockDuration, table,
       guaranteeTable, costs, countRange, guaranteeChances, isOnlyFreePick, freePickNum, freePickInterval, freePickCntResetPlan,
       startPickableTime, endPickableTime, eventTitle, eventDesc, eventDesc2, canSelectHeroCandidates, selectableHeroCandidates,
       shouldShowChanceInfo, canItemPick, itemPickableRarities, itemPickNum, itemPickChancePerItem, eventPopupBannerUrl)
RECORD(GotchaBoostData, boostId, startDate, endDate, gotchaData, desc)
RECORD(SpecialGotchaGroupData, groupId, gotchaIds, imageUrl)
RECORD(SpecialGotchaBonusGroupData, gotchaId, bonusDatas)
RECORD(GotchaUnitTableData, groupPacks, groupChances, distributionFactor)
RECORD(SpecialGotchaBonusData, count, chance, gotchaId, modelPrefabName)
RECORD(GotchaItemPickSchema, _id, teamId, gotchaId, units)
RECORD(GotchaUnitGroupPackData, maxCount, groups, rarityGroup)
RECORD(GotchaItemPickUnitSchema, rarity, itemType, hero)
RECORD(GotchaUnitGroup, chance, units)

}  // namespace game
