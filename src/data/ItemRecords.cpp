/*
 * Registers the item enums and records with the record engine and defines the two constructors
 * that fill in sub-records. RECORD names the fields of a struct, RECORD_OF also names its base,
 * and HOLDS ties an integer field to the enum whose values it carries. The struct definitions come
 * from the header; the further includes supply complete types, which std::make_shared needs and
 * the header only declares. A field added to a struct has to be added to its list here as well if
 * the record is to know it.
 */
#include "data/ItemRecords.h"

#include "data/ForgeRecords.h"
#include "data/GotchaRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "engine/record/Record.h"

namespace game {

// These lists carry names alone; the numbers come from the enum definitions in the header.
// ItemKindType shows why that matters: Pet is 9 and EvolutionMat, its neighbour here, is 20, so a
// position in the list is not the value. A new enumerator therefore belongs in both places, under
// the same spelling. ItemOpSeed has no list because it marks special rolls and no record field is
// tied to it.
RECORD_ENUM(EquipCollectionTabViewType, Normal, SetArmor, RunePack)
RECORD_ENUM(ItemBuffOpGroupID, Invalid, None, Primary, Layer01, Layer02, Layer03, Layer04, Layer05, Layer06, Layer07, Layer08, Layer09, Max)
RECORD_ENUM(ItemBuffStepType, VeryLow, Low, Normal, High, VeryHigh, SuperHigh, UltraHigh)
RECORD_ENUM(ItemFlag, None, NotEnchantable)
RECORD_ENUM(ItemKindType, None, NormalWeapon, BodyArmor, Accessory, Talisman, HeadArmor, SubArmor, Treasure, ExcWeapon, Pet, EvolutionMat,
            RaidMat, CraftMat, ExpPotion, Meal, ActorCard, GotchaTicket, Emblem, EventGotchaMat, Emoticon, RuneMain, RuneSub, ElStoneMain,
            ElStoneSub, EnchantStoneWeapon, EnchantStoneArmor, EnchantStoneAccessory, EnchantStoneRune, EventShopCost, ActorGrowTicket,
            ChessActorRewardTicket)
RECORD_ENUM(ItemRarityType, R1, R2, R3, R4, R5, R6, R7, R8)
RECORD_ENUM(ItemRuneKindType, None, Magic_A, Magic_B, Magic_C, Magic_D, Magic_E, Magic_01, Magic_02, Magic_03, Magic_04, Devil_Start,
            Devil_A_Type_1, Devil_A_Type_2, Devil_A_Type_3, Devil_A_Type_4, Devil_A_End, Devil_B_Start, Devil_B_Type_1, Devil_B_Type_2,
            Devil_B_Type_3, Devil_B_Type_4, Devil_B_End, Devil_C_Start, Devil_C_Type_1, Devil_C_Type_2, Devil_C_Type_3, Devil_C_End,
            Devil_D_Start, Devil_D_Type_1, Devil_D_Type_2, Devil_D_Type_3, Devil_D_Type_4, Devil_D_End)
RECORD_ENUM(ItemShapeType, None, Sword, Axe, Mace, Knuckle, Lance, Bow, Staff, Fan, Orb, Necklace, Ring, Brooch, Helmet, Armor, Shoes,
            Shield, Rune, Treasure, Talisman, ElStone, Pet)

ItemBalanceData::ItemBalanceData()
    : alchemyImmediateData(std::make_shared<AlchemyImmediateData>()),
      itemUpgradeCommonData(std::make_shared<ItemUpgradeCommonData>()),
      monthlyShopData(std::make_shared<MonthlyShopData>()),
      equipEnchantCostData(std::make_shared<ItemEnchantCostData>()),
      runeEnchantCostData(std::make_shared<ItemEnchantCostData>()),
      petEnchantCostData(std::make_shared<ItemEnchantCostData>()),
      elStoneEnchantCostData(std::make_shared<ItemEnchantCostData>()),
      itemDisassembleCommonData(std::make_shared<ItemDisassembleCommonData>()),
      itemAwakeningData(std::make_shared<ItemAwakeningData>()),
      itemOpChangeData(std::make_shared<ItemOpChangeData>()),
      itemPotentialEnchantData(std::make_shared<ItemPotentialEnchantData>()),
      gotchaCoinChargeData(std::make_shared<GotchaCoinChargeData>()),
      petCoinChargeData(std::make_shared<PetCoinChargeData>()) {}
// The constructor above gives thirteen sub-records an empty object, so they can be read before any
// data arrive. The four plans, cashShopAccumEvent and equipCollectionData get none and start as
// null, so their readers have to test them. The private `index` is left out of the list because it
// is derived from the rows and is not data itself. The fields stand in the order of their
// declaration, which makes it easy to compare both lists after a change.
RECORD_OF(ItemBalanceData, BalanceData, itemDataMap, itemHeroBonusMap, itemSetBonusMap, itemExclusiveBonusMap, itemRuneBonusMap,
          itemTalismanBonusMap, itemBuffStepDatas, itemRarityStepDatas, exclusiveItemRarityStepDatas, petItemRarityStepDatas,
          itemLevelStepDatas, itemBuffOpPotentialRankDatas, itemSetBonusPotential, itemElStonePotential, itemPetPotential, itemPotentialMin,
          itemPotentialMax, itemPotentialTableDatas, runeSkillLevelRangeByRarity, talismanSkillLevelRangeByRarity,
          itemExtraBuffOpCountAtLevels, itemSellPriceDatas, itemExchangeDatas, itemCraftDatas, alchemyDatas, alchemyAmountBonusDatas,
          alchemyImmediateData, alchemySlotDatas, itemUpgradeCommonData, itemUpgradeDatas, shopDatas, monthlyShopData, cashShopProductDatas,
          cashShopDailyRewardMailDuration, cashShopFirstBuyResetPlan, cashShopDDayCountStartTime, cashShopProductNotifierPlan,
          specialShopPackageProductDatas, specialShopExtendProductDatas, cashShopMileageEventPlan, cashShopMileageEventBonusRate,
          cashShopMileageEventDelay, cashShopAccumEvent, cashShopBannerUrl, cashShopBannerPlan, kindTypeToBagId, baseBagSizes,
          maxBagExtendCounts, bagSizeIncAmounts, bagExtendCosts, defaultMaxStackableCnt, maxStackableCnts, itemGradeRangeDatas,
          matExpWeight, elStoneMatExpWeight, petMatExpWeight, equipEnchantRarityDatas, exclusiveEquipEnchantRarityDatas,
          equipEnchantCostData, equipEnchantMatMinGradeDatas, runeEnchantRarityDatas, runeEnchantCostData, runeEnchantMatMinGradeDatas,
          petEnchantRarityDatas, petEnchantCostData, petEnchantMatMinGradeDatas, elStoneEnchantRarityDatas, elStoneEnchantCostData,
          elStoneEnchantMatMinGradeDatas, enchantStoneExpDatas, itemEnchantMatUsableDatas, itemDisassembleCommonData, itemDisassembleMap,
          itemAwakeningData, itemOpChangeData, itemPotentialEnchantData, itemMixDatas, itemElStoneBonusDatas, recommendedEquipDatas,
          couponDatas, runeCostByRarity, equipCollectionData, gotchaCoinChargeData, petCoinChargeData)
RECORD(ItemData, HOLDS(itemType, ItemType), HOLDS(kindType, ItemKindType), HOLDS(shapeType, ItemShapeType),
       HOLDS(reqRoleType, ActorRoleType), HOLDS(reqPositionType, ActorPositionType), exclusiveRaceType, grade,
       HOLDS(minRarity, ItemRarityType), maxRarity, expAmount, HOLDS(flag, ItemFlag), HOLDS(matchingTag, ItemMatchingTag), buffOps,
       skillOps, heroBonusTypes, setBonusTypes, exclusiveBonusType, runeReqHeroTypes, runeBonusType, HOLDS(runeKindType, ItemRuneKindType),
       talismanReqHeroTypes, talismanBonusType, elStoneReqHeroTypes, petRaceType, actorGrowTicketData)
RECORD(ItemHeroBonusData, bonusType, buffOps, matchingTag, reqGrade, reqRarity, reqHeroRaceTypes)
RECORD(ItemSetBonusData, bonusType, buffOps)
RECORD(ItemExclusiveBonusData, bonusType, exclusiveOp)
RECORD(ItemRuneBonusData, bonusType, runeOp)
RECORD(ItemTalismanBonusData, bonusType, talismanOp)
RECORD(ItemBuffStepData, weight)
RECORD(ItemRarityStepData, weight)
RECORD(ItemLevelStepData, levelCap, weight)
RECORD(ItemBuffOpPotentialRankData, rank, rate)
RECORD(ItemPotentialTableData, HOLDS(type, ItemPotentialTableType), chanceDatas)
RECORD(ItemSellPriceData, kindType, sellPriceDatas)
ItemExchangeData::ItemExchangeData() : rewardGen(std::make_shared<RewardGenData>()) {}
// The constructor makes rewardGen, so a new exchange row holds an empty generator and not null. It
// stands here because the header only declares RewardGenData. Other single sub-records get no such
// object: exclusiveOp, runeOp, talismanOp, actorGrowTicketData and the range of a potential chance
// start as null. The caches of EquipCollectionData and EquipCollectionCategoryData are left out of
// their lists below, like the index of ItemBalanceData, since they are worked out from the listed
// fields.
RECORD(ItemExchangeData, exchangeId, costs, rewardGen)
RECORD(ItemAwakeningData, reqRarity, maxAwkLevel, maxAwkMileage, itemDatas)
RECORD(ItemElStoneBonusData, itemType, buffOps)
RECORD(RecommendedEquipData, heroType, recommEquipList)
RECORD(EquipCollectionData, categories)
RECORD(ItemBuffOpData, HOLDS(groupId, ItemBuffOpGroupID), HOLDS(abilityType, ActorAbilityType), HOLDS(buffStepType, ItemBuffStepType),
       amountBase, minWeight)
RECORD(ItemSkillOpData, groupId, skillId, level, chance)
RECORD(ItemActorGrowTicketData, growAwkLevel)
RECORD(ItemExclusiveOpData, skillType, level)
RECORD(ItemRuneOpData, skillType)
RECORD(ItemTalismanOpData, skillType)
RECORD(ItemPotentialTableChanceData, chance, kindType, rarity, range, variance)
RECORD(ItemAwakeningItemData, itemType, awkLevelDatas)
RECORD(EquipCollectionCategoryData, categoryNameKey, collectionRateKey, tabs)
RECORD(ItemAwakeningLevelData, awkLevel, costs, chanceByMatAwkLevels, mileageByMatAwkLevels, reqSameActorBonusRaceForSameItemCost, buffOps)
RECORD(EquipCollectionTabData, tabIndex, HOLDS(tabViewType, EquipCollectionTabViewType), tabNameKey, tabItemTypes, groups)
RECORD(EquipCollectionEquipGroupData, groupId, groupNameKey, groupDescKey, itemTypes)

}  // namespace game
