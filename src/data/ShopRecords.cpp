/*
 * Describes the shop enums and records to the record engine: enum names first, then the field list
 * of each struct in ShopRecords.h. HOLDS marks a plain int32_t field whose number belongs to an
 * enum, so the struct keeps the number while the description knows the enum. A field that already
 * has an enum type, such as purchaseType in CashShopProductData, goes without the mark. A field
 * added to a struct has to be named here too, or the description does not know it.
 */
#include "data/ShopRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"
#include "engine/render/Renderer.h"

namespace game {

// These lists give names without numbers; the numbers stand in the header. Place and number need
// not agree: in ShopType, Wanderer stands third but is 10, and None is -1. An enumerator added,
// renamed or removed in the header has to be changed here as well.
RECORD_ENUM(CashShopGrowRewardCondType, None, TeamLevel, WorldPointClear)
RECORD_ENUM(CashShopProductType, Crystal, Starter, Special, Daily, ActorCard, Material, Equip, Rune, Grow01, Enchant, Repurchase, AwkActor,
            Refine, CostumeCoin, Grow02, Promotion, Smith, Craft, Ad, ActorGrow, SeasonPass, Event01, Event02, Event03, Unused)
RECORD_ENUM(CashShopPurchaseType, InApp, AdMob)
RECORD_ENUM(PromoType, Costume, Package, Hyperlink)
RECORD_ENUM(ShopForceOpenCondType, CompleteQuest)
RECORD_ENUM(ShopOpenCondType, Always, Random)
RECORD_ENUM(ShopRewardGroupUnlockCondType, AlwaysUnlock, ClearAreaId, HasActor, ClearRaid, ClearGuildRaid, GuildLevel, GuildWarRank)
RECORD_ENUM(ShopType, None, Honor, Wanderer, Costume, Mileage, GuildPub, Raid, Glory, HonorGotcha, PetGotcha, Event, Dev, Gold, Energy)
RECORD_ENUM(SpecialShopPackageProductType, Gold, Crystal, Energy, Repurchase, CostumeCoin, Admob)

RECORD_OF(PromoBalanceData, BalanceData, promoDatas)
RECORD(ShopData, HOLDS(shopType, ShopType), groups, forceOpenConds, openData, resetData, maxTotalBuyCnt, totalBuyCntResetPlan, eventPlan,
       eventDelay, eventBonusRate, maxEventBuyCnt, imageUrl)
RECORD(MonthlyShopData, monthlyPlan, slotDatas, admobAdUnit)
RECORD(CashShopProductData, purchaseType, type, groupId, productId, productIdMap, reqTeamLevel, beginTime, endTime, maxBuyCnt,
       buyCntResetPlan, hasDailyReward, dailyRewardDuration, dailyRewardPlan, hasGrowReward, growRewards, dispName, dispDesc1, dispDesc2,
       dispDesc3, dispDesc4, dispDesc5, dispPrice, iconSpriteName, bannerImageUrl, popupImageUrl,
       HOLDS(unlockSeasonPassType, SeasonPassType), rewardGens, dailyRewardGens, subRewards, firstBuyBonusRate, defaultBonusRate,
       accumEventPoint, admobAdUnit)
RECORD(SpecialShopPackageProductData, HOLDS(type, SpecialShopPackageProductType), HOLDS(resourceType, GameResourceType), cashShopProductId,
       mainIconSpriteName, dispDesc, dispAmount)
RECORD(SpecialShopExtendProductData, HOLDS(extendedShopType, ShopType), HOLDS(orgShopType, ShopType), orgGroupKey)
RECORD(CashShopAccumEventData, eventResetPlan, rewardUnits, eventType, imageUrl)
RECORD(CouponData, type, isPublic, title, msg, startTime, endTime, rewardGenDatas)
RECORD(PromoData, HOLDS(promoType, PromoType), id, plan, imageUrl, raceAndCostumeTypes, packageIds, urlByLanguage)
ShopRewardGroupData::ShopRewardGroupData() : unlockCond(std::make_shared<ShopRewardGroupUnlockCond>()) {}
// The constructor above is written here because the header declares it before
// ShopRewardGroupUnlockCond is complete, and make_shared needs the whole type. A new group thus
// starts with a condition whose condType is 0, AlwaysUnlock, so a group that names no condition is
// open to everyone.
RECORD(ShopRewardGroupData, groupKey, iconSpriteName, productCandidateTables, count, dispBonusAmount, dispPriority, startTime, endTime,
       discountRate, discountStartTime, discountEndTime, canSelectEquipOps, unlockCond)
RECORD(ShopForceOpenCond, HOLDS(forceOpenCondType, ShopForceOpenCondType), questName)
RECORD(ShopOpenData, cond, openTime, openCnt, openCntResetPlan)
RECORD(ShopResetData, refreshPlan, manuallyResetCosts, manuallyResetCnt, manuallyResetCntResetPlan)
RECORD(MonthlyShopSlotData, rewardTables, stock, expireTime, maxResetCountByFree, maxResetCountByAd, maxResetCountByCost, resetCosts,
       resetCountResetPlan, selectiveCosts)
CashShopGrowRewardData::CashShopGrowRewardData() : condData(std::make_shared<CashShopGrowRewardCondData>()) {}
// Same reason for the constructor above: CashShopGrowRewardCondData is only declared where the
// header needs it. The condition it makes has condType 0, which is None. MailSubRewardData has no
// such constructor, so its condData starts out null.
RECORD(CashShopGrowRewardData, idx, condData, rewardGens)
RECORD(MailSubRewardData, condData, rewardGens)
RECORD(CashShopAccumEventRewardUnitData, accumPoint, rewardGens)
RECORD(ShopSchema, _id, teamId, guildId, HOLDS(type, ShopType), lastRefreshTime, products, lastOpenTime, lastResetTime,
       lastTotalBuyCntChangeTime, openCnt, resetCnt, totalBuyCnt, eventBuyCnt, lastEventResetTime)
RECORD(MonthlyShopSchema, teamId, slots, lastRefreshTime)
RECORD(CashShopProductSchema, teamId, productId, lastBuyTime, lastBuyCntResetTime, buyCnt, dailyRewardEndTime, lastDailyRewardTime,
       lastFirstBuyTime, growRewarded)
RECORD(CashShopAccumEventSchema, teamId, type, accumPoint, rewarded)
RECORD(ShopProductCandidateTableData, chance, products)
RECORD(ShopRewardGroupUnlockCond, HOLDS(condType, ShopRewardGroupUnlockCondType), areaId, race, raidType, level, rank)
RECORD(ShopOpenCond, HOLDS(condType, ShopOpenCondType), chance)
RECORD(MonthlyShopSlotRewardTableData, plan, rewardGroups)
RECORD(MonthlyShopSlotSelectiveCostData, cost, discountChances)
RECORD(CashShopGrowRewardCondData, HOLDS(condType, CashShopGrowRewardCondType), var1, var2)
RECORD(MailSubRewardCondData, condType, race)
RECORD(MonthlyShopSlotSchema, slotId, product, resetCntByFree, resetCntByAd, resetCntByCost, lastResetTime, costDisRates)
RECORD(MonthlyShopSlotRewardGroupData, chance, rewardCandidates)

}  // namespace game
