#pragma once

#include "data/Enums.h"
#include "data/RecordBasics.h"

namespace game {

enum class ItemCraftCondType : int32_t { Achievement, TeamLevel, HuntLevel, CookLevel, AlchemyLevel, TeamActionPoint };
const EnumType* EnumNames(const ItemCraftCondType*);

enum class ItemCraftType : int32_t { ExclusiveWeapon, Meal, Alchemy, RareEquipment };
const EnumType* EnumNames(const ItemCraftType*);

struct AlchemyActorSlotSchema;
struct ExpTableData;
struct GameResourceData;
struct ItemCraftCondData;
struct ItemDisassembleRewardData;
struct ItemDisassembleRuneExtraRewardData;
struct ItemMixRarityData;
struct ItemPotentialEnchantChanceByMaterialPoten;
struct ItemPotentialEnchantChanceData;
struct ItemPotentialEnchantItemData;
struct ItemPotentialEnchantRankData;
struct PlanSchema;
struct RewardGenData;
struct RuneUpgradeExtraCostData;
struct Tuple2;

struct ItemCraftData {
    int32_t targetItemType = 0;
    List<int32_t> selectableItemTypes;
    Ptr<Tuple2> amountRange;
    int32_t craftType = 0;
    int32_t craftExp = 0;
    List<Ptr<GameResourceData>> basicCosts;
    List<int32_t> customItemCostTypes;
    int32_t customItemCostRarity = 0;
    int32_t customItemCostLevel = 0;
    int32_t customItemCostAwkLevel = 0;
    List<Ptr<ItemCraftCondData>> condDatas;
    bool canSelectItemBonusOps = false;
    bool canSelectRaceTypeOps = false;
    List<Ptr<GameResourceData>> itemHeroBonusSelectCost;
    List<Ptr<GameResourceData>> itemRaceTypeSelectCost;
    int32_t maxCraftCount = 0;
    Ptr<PlanSchema> craftCountResetPlan;

    static const RecordType Type;
};

struct AlchemyData {
    int32_t craftExp = 0;
    int32_t gameResourceType = 0;
    int32_t itemType = 0;
    List<Ptr<GameResourceData>> costs;
    List<Ptr<RewardGenData>> rewardGens;
    Ptr<Tuple2> amountRange;
    List<Ptr<ItemCraftCondData>> condDatas;
    List<Ptr<Tuple2>> slots;
    int64_t craftTime = 0;
    int32_t maxSlotCount = 0;
    int32_t maxAmountBonusRate = 0;

    static const RecordType Type;
};

struct AlchemyAmountBonusData {
    int32_t grade = 0;
    int32_t awkLevel = 0;
    int32_t increaseRate = 0;

    static const RecordType Type;
};

struct AlchemyImmediateData {
    int64_t remainedTime = 0;
    List<Ptr<GameResourceData>> costs;

    static const RecordType Type;
};

struct AlchemySlotData {
    Ptr<Tuple2> levelRange;
    int32_t count = 0;

    static const RecordType Type;
};

struct ItemUpgradeCommonData {
    List<Ptr<RuneUpgradeExtraCostData>> runeExtraCostDatas;

    static const RecordType Type;
};

struct ItemUpgradeData {
    int32_t matItemType = 0;
    int32_t matItemRarity = 0;
    int32_t matItemLevel = 0;
    List<Ptr<GameResourceData>> baseCosts;

    static const RecordType Type;
};

struct ItemEnchantRarityData {
    int32_t rarity = 0;
    int32_t enchantMaxLevel = 0;
    int32_t initialMatExp = 0;
    Ptr<ExpTableData> expTable;
    int32_t initialNumBuffOp = 0;
    int32_t initialNumHeroBuffOp = 0;
    int32_t initialNumElStoneBuffOp = 0;

    ItemEnchantRarityData();
    static const RecordType Type;
};

struct ItemEnchantCostData {
    List<float> goldWeightPerRarity;

    static const RecordType Type;
};

struct EnchantStoneExpData {
    int32_t rarity = 0;
    int32_t exp = 0;

    static const RecordType Type;
};

struct ItemEnchantMatUsableData {
    int32_t itemKindType = 0;
    List<int32_t> usableKindTypes;

    static const RecordType Type;
};

struct ItemDisassembleCommonData {
    List<Ptr<GameResourceData>> costs;
    List<Ptr<ItemDisassembleRuneExtraRewardData>> runeExtraRewardDatas;

    static const RecordType Type;

    /// Rewards by the role of the rune's hero.
    const Dict<int32_t, List<Ptr<RewardGenData>>>* FindRuneExtraRewardGensMap(int32_t rarity) const;
};

struct ItemDisassembleData {
    int32_t targetItemType = 0;
    List<Ptr<ItemDisassembleRewardData>> rewardDatas;

    static const RecordType Type;

    const List<Ptr<RewardGenData>>* FindRewardGens(int32_t rarity) const;
};

struct ItemOpChangeData {
    int32_t maxDurability = 0;
    int32_t reqDurability = 0;
    int32_t maxDurabilityChargeCnt = 0;
    List<Ptr<GameResourceData>> durabilityChargeCosts;
    int32_t failureMileage = 0;
    int32_t maxMileage = 0;
    Dict<int32_t, List<Ptr<GameResourceData>>> specialOpChangeCostsByItemTypes;
    Dict<int32_t, List<Ptr<GameResourceData>>> specialOpChangeCostsByRuneRoleTypes;
    Dict<int32_t, List<Ptr<GameResourceData>>> normalOpChangeCostsByItemTypes;
    Dict<int32_t, List<Ptr<GameResourceData>>> normalOpChangeCostsByRuneRoleTypes;

    static const RecordType Type;
};

struct ItemPotentialEnchantData {
    int32_t maxDurability = 0;
    int32_t reqDurability = 0;
    int32_t maxDurabilityChargeCnt = 0;
    List<Ptr<GameResourceData>> durabilityChargeCosts;
    List<Ptr<ItemPotentialEnchantItemData>> itemDatas;

    static const RecordType Type;
};

struct ItemMixData {
    int32_t kindType = 0;
    List<Ptr<ItemMixRarityData>> rarityDatas;

    static const RecordType Type;
};

struct ItemCraftCondData {
    int32_t condType = 0;
    int32_t aid = 0;
    int32_t level = 0;

    static const RecordType Type;
};

struct RuneUpgradeExtraCostData {
    int32_t matItemRarity = 0;
    Dict<int32_t, List<Ptr<GameResourceData>>> runeExtraCostsByRoleType;

    static const RecordType Type;
};

struct ItemDisassembleRuneExtraRewardData {
    int32_t reqRarity = 0;
    Dict<int32_t, List<Ptr<RewardGenData>>> runeExtraRewardGensByRoleType;

    static const RecordType Type;
};

struct ItemDisassembleRewardData {
    int32_t reqRarity = 0;
    List<Ptr<RewardGenData>> rewardGens;

    static const RecordType Type;
};

struct ItemPotentialEnchantItemData {
    int32_t itemType = 0;
    List<Ptr<ItemPotentialEnchantRankData>> rankDatas;

    static const RecordType Type;
};

struct ItemMixRarityData {
    int32_t matRarity = 0;
    int32_t reqMatNum = 0;
    List<Ptr<GameResourceData>> costs;
    int32_t resultItemRarityType = 0;
    int32_t resultItemLevelType = 0;
    int32_t materialLevelCondType = 0;
    List<Ptr<Tuple2>> resultItemTypeAndChances;

    static const RecordType Type;
};

struct ItemCraftSchema {
    String teamId = NilId;
    int32_t itemType = 0;
    int32_t cnt = 0;
    int64_t lastCraftTime = 0;

    static const RecordType Type;
};

struct AlchemySchema {
    String teamId = NilId;
    int32_t slotIdx = -1;
    int32_t gameResourceType = 0;
    int32_t itemType = 0;
    int32_t tryCnt = 0;
    int32_t immediateCnt = 0;
    int64_t lastCraftStartTime = 0;
    List<Ptr<AlchemyActorSlotSchema>> slots = Empty;

    static const RecordType Type;
};

struct ItemPotentialEnchantRankData {
    Ptr<Tuple2> potenRange;
    int32_t reqRarity = 0;
    int32_t reqAwkLevel = 0;
    List<Ptr<GameResourceData>> costs;
    bool reqSameItemCost = false;
    bool reqSameActorBonusRaceForSameItemCost = false;
    List<Ptr<ItemPotentialEnchantChanceByMaterialPoten>> chanceByMaterialTable;

    static const RecordType Type;
};

struct AlchemyActorSlotSchema {
    int32_t idx = 0;
    int32_t race = 0;
    int32_t grade = 0;
    int32_t awkLevel = 0;

    static const RecordType Type;
};

struct ItemPotentialEnchantChanceByMaterialPoten {
    Ptr<Tuple2> potenRange;
    List<Ptr<ItemPotentialEnchantChanceData>> chanceTable;

    static const RecordType Type;
};

struct ItemPotentialEnchantChanceData {
    int32_t chance = 0;
    Ptr<Tuple2> incRange;

    static const RecordType Type;
};

}  // namespace game
