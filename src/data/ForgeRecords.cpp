/*
 * Lists the enum names and record fields of crafting, alchemy, upgrading, enchanting,
 * disassembling and mixing. Each RECORD names the fields of its struct in the header's order, so a
 * field added, renamed or removed there needs the same change here. The header only declares the
 * types that its pointers and lists refer to; the includes here bring in full definitions, which
 * ItemEnchantRarityData's constructor needs to make its ExpTableData.
 */
#include "data/ForgeRecords.h"

#include "data/CommonRecords.h"
#include "data/ExpRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// The last entry pairs the enumerator with a text of its own, "__TeamActionPoint", that differs
// from its name in the code. Both enums are listed in the order of their declarations, which gives
// the values from 0 on.
RECORD_ENUM(ItemCraftCondType, Achievement, TeamLevel, HuntLevel, CookLevel, AlchemyLevel, (TeamActionPoint, "__TeamActionPoint"))
RECORD_ENUM(ItemCraftType, ExclusiveWeapon, Meal, Alchemy, RareEquipment)

RECORD(ItemCraftData, targetItemType, selectableItemTypes, amountRange, HOLDS(craftType, ItemCraftType), craftExp, basicCosts,
       customItemCostTypes, customItemCostRarity, customItemCostLevel, customItemCostAwkLevel, condDatas, canSelectItemBonusOps,
       canSelectRaceTypeOps, itemHeroBonusSelectCost, itemRaceTypeSelectCost, maxCraftCount, craftCountResetPlan)
RECORD(AlchemyData, craftExp, HOLDS(gameResourceType, GameResourceType), itemType, costs, rewardGens, amountRange, condDatas, slots,
       craftTime, maxSlotCount, maxAmountBonusRate)
RECORD(AlchemyAmountBonusData, grade, awkLevel, increaseRate)
RECORD(AlchemyImmediateData, remainedTime, costs)
RECORD(AlchemySlotData, levelRange, count)
RECORD(ItemUpgradeCommonData, runeExtraCostDatas)
RECORD(ItemUpgradeData, matItemType, matItemRarity, matItemLevel, baseCosts)
ItemEnchantRarityData::ItemEnchantRarityData() : expTable(std::make_shared<ExpTableData>()) {}
// HOLDS, used above and below for craftType, gameResourceType and condType, names the enum behind
// a field that the header declares as a plain int32_t. `rarity` and the other fields of this
// record are listed without one.
RECORD(ItemEnchantRarityData, rarity, enchantMaxLevel, initialMatExp, expTable, initialNumBuffOp, initialNumHeroBuffOp,
       initialNumElStoneBuffOp)
RECORD(ItemEnchantCostData, goldWeightPerRarity)
RECORD(EnchantStoneExpData, rarity, exp)
RECORD(ItemEnchantMatUsableData, itemKindType, usableKindTypes)
RECORD(ItemDisassembleCommonData, costs, runeExtraRewardDatas)
RECORD(ItemDisassembleData, targetItemType, rewardDatas)
RECORD(ItemOpChangeData, maxDurability, reqDurability, maxDurabilityChargeCnt, durabilityChargeCosts, failureMileage, maxMileage,
       specialOpChangeCostsByItemTypes, specialOpChangeCostsByRuneRoleTypes, normalOpChangeCostsByItemTypes,
       normalOpChangeCostsByRuneRoleTypes)
RECORD(ItemPotentialEnchantData, maxDurability, reqDurability, maxDurabilityChargeCnt, durabilityChargeCosts, itemDatas)
RECORD(ItemMixData, kindType, rarityDatas)
RECORD(ItemCraftCondData, HOLDS(condType, ItemCraftCondType), aid, level)
RECORD(RuneUpgradeExtraCostData, matItemRarity, runeExtraCostsByRoleType)
RECORD(ItemDisassembleRuneExtraRewardData, reqRarity, runeExtraRewardGensByRoleType)
RECORD(ItemDisassembleRewardData, reqRarity, rewardGens)
RECORD(ItemPotentialEnchantItemData, itemType, rankDatas)
RECORD(ItemMixRarityData, matRarity, reqMatNum, costs, resultItemRarityType, resultItemLevelType, materialLevelCondType,
       resultItemTypeAndChances)
RECORD(ItemCraftSchema, teamId, itemType, cnt, lastCraftTime)
RECORD(AlchemySchema, teamId, slotIdx, gameResourceType, itemType, tryCnt, immediateCnt, lastCraftStartTime, slots)
RECORD(ItemPotentialEnchantRankData, potenRange, reqRarity, reqAwkLevel, costs, reqSameItemCost, reqSameActorBonusRaceForSameItemCost,
       chanceByMaterialTable)
RECORD(AlchemyActorSlotSchema, idx, race, grade, awkLevel)
RECORD(ItemPotentialEnchantChanceByMaterialPoten, potenRange, chanceTable)
RECORD(ItemPotentialEnchantChanceData, chance, incRange)

}  // namespace game
