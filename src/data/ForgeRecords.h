/*
 * Declares the data that rules how items are made and changed, and the state kept of crafting and
 * alchemy. Rows refer to each other by shared pointers, and a finer choice is a list nested in a
 * coarser row: a potential goes from item type to rank to the material's potential to a list of
 * chances. Types named Data hold the rules, those named Schema the state. Some methods answer with
 * a null list or pointer when nothing matches, so callers must tell that from an empty result.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Enums.h"

namespace game {

// Fields hold these as plain numbers counted from 0, so a new value put in the middle would shift
// the meaning of those after it. A condition made by default has 0, which is Achievement: there is
// no value for "none".
enum class ItemCraftCondType : int32_t { Achievement, TeamLevel, HuntLevel, CookLevel, AlchemyLevel, TeamActionPoint };
// The parameter's type alone picks the overload for an enum.
const EnumType* EnumNames(const ItemCraftCondType*);

// Here too 0 is a real value: an ItemCraftData that is never filled counts as ExclusiveWeapon.
enum class ItemCraftType : int32_t { ExclusiveWeapon, Meal, Alchemy, RareEquipment };
const EnumType* EnumNames(const ItemCraftType*);

/// How a mixed item follows from what went into it.
enum class ResultItemRarityType : int32_t { SameRarityAsMat, Upgrade };
// Kept in ItemMixRarityData as an int32_t that starts at 0, which is One.
enum class ResultItemLevelType : int32_t { One, MinMaxLevelOfMats };
// 0 is None, so a row that leaves this out sets no condition.
enum class MaterialLevelCondType : int32_t { None, MaxLevel };

// Declared only, to keep this header light. Whoever looks into one of these types must include its
// definition, and so must callers of GetPotenIncRangeMinMaxWhenSuccess, which returns a Tuple2 by
// value.
class MersenneTwister;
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
struct ItemSchema;
struct PlanSchema;
struct RewardGenData;
struct RuneUpgradeExtraCostData;
struct TeamSchema;
struct Tuple2;

// One recipe: what it makes, what it costs, who may use it and how often. The three customItemCost
// fields beside customItemCostTypes describe the item that the player gives up, which is passed to
// GetCosts as `customItemCost`; its rank reaches GetRewards as a number.
struct ItemCraftData {
    int32_t targetItemType = 0;
    List<int32_t> selectableItemTypes;
    // A pointer, so it starts out null, not as a range of zeros.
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

    // Takes the team as const: asking changes nothing in it.
    bool IsAllConditionsSatisfied(const TeamSchema& team) const;
    /// How often it was made since the last reset; 0 for a recipe without a limit.
    int32_t CalcCraftCount(const TeamSchema& team, int64_t curServerTick) const;

    /// What the player chose, 0 where he chose nothing.
    struct Choice {
        int32_t heroBonusType = 0, raceType = 0;
    };
    /// `customItemCost` is the item that the player gives, if the recipe asks for one.
    List<Ptr<GameResourceData>> GetCosts(const Choice& choice, const Ptr<ItemSchema>& customItemCost, int32_t count) const;
    /// Null for a type that the recipe doesn't make. A custom item of rank 5 or more makes for better potentials.
    List<Ptr<GameResourceData>> GetRewards(int32_t selectedItemType, const Choice& choice, int32_t count, int32_t customItemCostRank,
                                           MersenneTwister& random) const;
    /// The most that may come of it: whether it would fit.
    List<Ptr<GameResourceData>> GetMaxRewards(const Choice& choice, int32_t count) const;

private:
    // Works on choices already made: the item type, the amount and the potential table come in as
    // arguments. The generator is passed by reference, so draws made here move the caller's
    // sequence on.
    List<Ptr<GameResourceData>> MakeRewards(int32_t itemType, const Choice& choice, int32_t count, int32_t amount,
                                            int32_t potentialTableType, MersenneTwister& random) const;
};

// A recipe of alchemy. Unlike ItemCraftData it has a craftTime and can name a resource type as
// well as an item type.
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

// Its `grade` and `awkLevel` are fields of AlchemyActorSlotSchema too, which describes who is in a
// slot.
struct AlchemyAmountBonusData {
    int32_t grade = 0;
    int32_t awkLevel = 0;
    int32_t increaseRate = 0;

    static const RecordType Type;
};

// A price in resources for a remaining time, held in 64 bits like the other times here.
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

// The extra cost of a rune takes two steps to find: the entry for the material's rarity, then the
// role type within that entry's dictionary.
struct ItemUpgradeCommonData {
    List<Ptr<RuneUpgradeExtraCostData>> runeExtraCostDatas;

    static const RecordType Type;
};

// MakeCosts has parameters named like the fields matItemType and matItemRarity. In its body the
// bare names mean the parameters; the fields need `this->`.
struct ItemUpgradeData {
    int32_t matItemType = 0;
    int32_t matItemRarity = 0;
    int32_t matItemLevel = 0;
    List<Ptr<GameResourceData>> baseCosts;

    static const RecordType Type;

    /// Null for an unknown type. `heroes` are those that the item is matched to.
    List<Ptr<GameResourceData>> MakeCosts(int32_t matItemType, int32_t matItemRarity, const List<int32_t>& heroes) const;
};

// The table comes with the record, so expTable isn't null after construction. A copy of the record
// shares that table through the pointer: a point added through one shows in the other.
struct ItemEnchantRarityData {
    int32_t rarity = 0;
    int32_t enchantMaxLevel = 0;
    int32_t initialMatExp = 0;
    Ptr<ExpTableData> expTable;
    int32_t initialNumBuffOp = 0;
    int32_t initialNumHeroBuffOp = 0;
    int32_t initialNumElStoneBuffOp = 0;

    // Defined in the .cpp because making an ExpTableData needs its full definition, which this
    // header doesn't have.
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

// Extra rewards of runes are nested like the extra costs in ItemUpgradeCommonData: by rarity
// first, then by role type.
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

    // Gives a bare pointer that keeps nothing alive, so don't hold it beyond the record.
    const List<Ptr<RewardGenData>>* FindRewardGens(int32_t rarity) const;
};

// Costs come in two kinds, special and normal, and each kind has one dictionary by item type and
// one by the role type of runes. A change to one kind's keys leaves the other untouched.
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

    // A rune costs more for each hero that it is matched to.
    List<Ptr<GameResourceData>> GetSpecialCosts(int32_t itemType, const List<int32_t>& raceTypes) const;
    // Takes the same arguments as GetSpecialCosts, for the other pair of dictionaries.
    List<Ptr<GameResourceData>> GetNormalCosts(int32_t itemType, const List<int32_t>& raceTypes) const;
};

// Has the same four durability fields as ItemOpChangeData, but they are separate values: a limit
// changed in one doesn't change the other.
struct ItemPotentialEnchantData {
    int32_t maxDurability = 0;
    int32_t reqDurability = 0;
    int32_t maxDurabilityChargeCnt = 0;
    List<Ptr<GameResourceData>> durabilityChargeCosts;
    List<Ptr<ItemPotentialEnchantItemData>> itemDatas;

    static const RecordType Type;

    // The first step from an item to its chances; FindRankDataByOpSeed or FindRankDataByOpRate and
    // then FindChanceTable lead on from there.
    const ItemPotentialEnchantItemData* FindItemData(int32_t itemType) const;
};

struct ItemMixData {
    int32_t kindType = 0;
    List<Ptr<ItemMixRarityData>> rarityDatas;

    static const RecordType Type;

    const ItemMixRarityData* FindMixRarityData(int32_t matRarity) const;
};

struct ItemCraftCondData {
    int32_t condType = 0;
    int32_t aid = 0;
    int32_t level = 0;

    static const RecordType Type;

    bool IsSatisfied(const TeamSchema& team) const;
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
    List<Ptr<ItemPotentialEnchantRankData>> rankDatas;  // from the lowest potential on

    static const RecordType Type;

    // Finds the rank from the seed of an option, where FindRankDataByOpRate starts from its rate.
    const ItemPotentialEnchantRankData* FindRankDataByOpSeed(int32_t seed) const;
    const ItemPotentialEnchantRankData* FindRankDataByOpRate(float rate) const;
    // In thousandths; 0 when there are no ranks.
    int32_t GetMinEnchantablePotential() const;
    int32_t GetMaxEnchantablePotential() const;
};

// The three fields ending in Type hold the mixing enums above as numbers. Left at 0 they mean the
// material's own rarity, level One and no condition on the material's level.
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
    // Starts as NilId, not as an empty string, so test for that when asking whether a team is set.
    String teamId = NilId;
    int32_t itemType = 0;
    int32_t cnt = 0;
    int64_t lastCraftTime = 0;

    static const RecordType Type;
};

struct AlchemySchema {
    String teamId = NilId;
    // -1 stands for no slot, as 0 would already be an index.
    int32_t slotIdx = -1;
    int32_t gameResourceType = 0;
    int32_t itemType = 0;
    int32_t tryCnt = 0;
    int32_t immediateCnt = 0;
    int64_t lastCraftStartTime = 0;
    // The one list in this header that is set to Empty from the start.
    List<Ptr<AlchemyActorSlotSchema>> slots = Empty;

    static const RecordType Type;
};

// Two ranges are at work: potenRange here is about the item to be enchanted, while each entry of
// chanceByMaterialTable has its own for the material.
struct ItemPotentialEnchantRankData {
    Ptr<Tuple2> potenRange;
    int32_t reqRarity = 0;
    int32_t reqAwkLevel = 0;
    List<Ptr<GameResourceData>> costs;
    bool reqSameItemCost = false;
    bool reqSameActorBonusRaceForSameItemCost = false;
    List<Ptr<ItemPotentialEnchantChanceByMaterialPoten>> chanceByMaterialTable;

    static const RecordType Type;

    /// What can come of a material of that potential. Null where the rows leave a gap.
    const List<Ptr<ItemPotentialEnchantChanceData>>* FindChanceTable(int32_t matPoten) const;
    /// (INT32_MAX, INT32_MIN) when nothing can succeed.
    Tuple2 GetPotenIncRangeMinMaxWhenSuccess(int32_t matPoten) const;
    // 250 is thus a chance of one in four.
    int32_t GetSuccessChance(int32_t matPoten) const;  // in thousandths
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
