/*
 * Declares the item part of the balance data: the enums, one struct per kind of row, and
 * ItemBalanceData, which holds the rows and answers questions about them. Rows refer to each other
 * by integer type, and the Find methods turn such a number into a pointer to the row. Those
 * pointers don't own anything, so they are valid only while the balance data keep the row. After
 * the rows are filled, PostProcess builds the index that look-ups use. Many fields keep enum
 * values as plain int32_t, and the record lists in the source file tie them to their enums.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

enum class EquipCollectionTabViewType : int32_t { Normal, SetArmor, RunePack };
// The pointer type tells the overloads apart, so one function name serves all the enums here.
const EnumType* EnumNames(const EquipCollectionTabViewType*);

// Invalid is -2, so None is -1, Primary 0, Layer01 1 and Layer09 9. Max becomes 10, the number of
// groups from Primary on, and moves along when a layer is added before it.
enum class ItemBuffOpGroupID : int32_t {
    Invalid = -2,
    None,
    Primary,
    Layer01,
    Layer02,
    Layer03,
    Layer04,
    Layer05,
    Layer06,
    Layer07,
    Layer08,
    Layer09,
    Max
};
const EnumType* EnumNames(const ItemBuffOpGroupID*);

/// Rolls that stand for an end of an option's range. Items never carry them.
enum class ItemOpSeed : int32_t { Min = -2, Max };

// FindBuffStepData uses these values as positions in itemBuffStepDatas. A value put in the middle
// would shift the rows of all that follow.
enum class ItemBuffStepType : int32_t { VeryLow, Low, Normal, High, VeryHigh, SuperHigh, UltraHigh };
const EnumType* EnumNames(const ItemBuffStepType*);

// Tested as bits by ItemData::IsNotEnchantable, so a further flag needs a power of two of its own:
// the next is 2, and the one after it 4, not 3.
enum class ItemFlag : int32_t { None, NotEnchantable };
const EnumType* EnumNames(const ItemFlag*);

// Rows store these numbers, so existing ones must keep their value. Entries without a number
// continue from the one before: Meal is 24, RuneMain 34, ElStoneSub 37 and EventShopCost 44. A new
// kind is best placed where it doesn't push its successors on.
enum class ItemKindType : int32_t {
    None,
    NormalWeapon,
    BodyArmor,
    Accessory,
    Talisman,
    HeadArmor,
    SubArmor,
    Treasure,
    ExcWeapon,
    Pet,
    EvolutionMat = 20,
    RaidMat,
    CraftMat,
    ExpPotion,
    Meal,
    ActorCard = 29,
    GotchaTicket,
    Emblem,
    EventGotchaMat,
    Emoticon,
    RuneMain,
    RuneSub,
    ElStoneMain,
    ElStoneSub,
    EnchantStoneWeapon = 40,
    EnchantStoneArmor,
    EnchantStoneAccessory,
    EnchantStoneRune,
    EventShopCost,
    ActorGrowTicket = 50,
    ChessActorRewardTicket = 60
};
const EnumType* EnumNames(const ItemKindType*);

// Starts at 1, so code that uses a rarity as a list position subtracts 1, as CalcEnchantGoldCost
// does. R8 agrees with GetMaxRarity, and the two have to change together.
enum class ItemRarityType : int32_t { R1 = 1, R2, R3, R4, R5, R6, R7, R8 };
const EnumType* EnumNames(const ItemRarityType*);

// The Devil kinds lie in blocks of a hundred, each framed by a start and an end value that are not
// types themselves. The starts of B, C and D have no number because they follow the previous end:
// 1199 + 1 is 1200. Changing an end value would therefore move the whole next block.
enum class ItemRuneKindType : int32_t {
    None,
    Magic_A = 11,
    Magic_B = 21,
    Magic_C = 31,
    Magic_D = 41,
    Magic_E = 51,
    Magic_01 = 61,
    Magic_02,
    Magic_03,
    Magic_04,
    Devil_Start = 1100,
    Devil_A_Type_1,
    Devil_A_Type_2,
    Devil_A_Type_3,
    Devil_A_Type_4,
    Devil_A_End = 1199,
    Devil_B_Start,
    Devil_B_Type_1,
    Devil_B_Type_2,
    Devil_B_Type_3,
    Devil_B_Type_4,
    Devil_B_End = 1299,
    Devil_C_Start,
    Devil_C_Type_1,
    Devil_C_Type_2,
    Devil_C_Type_3,
    Devil_C_End = 1399,
    Devil_D_Start,
    Devil_D_Type_1,
    Devil_D_Type_2,
    Devil_D_Type_3,
    Devil_D_Type_4,
    Devil_D_End = 1499
};
const EnumType* EnumNames(const ItemRuneKindType*);

// Runs from 0 to 21 without gaps, so a shape inserted in the middle would renumber the ones after
// it.
enum class ItemShapeType : int32_t {
    None,
    Sword,
    Axe,
    Mace,
    Knuckle,
    Lance,
    Bow,
    Staff,
    Fan,
    Orb,
    Necklace,
    Ring,
    Brooch,
    Helmet,
    Armor,
    Shoes,
    Shield,
    Rune,
    Treasure,
    Talisman,
    ElStone,
    Pet
};
const EnumType* EnumNames(const ItemShapeType*);

// Declarations are enough here, since the members hold these types through Ptr or refer to them.
// Code that looks inside one must include the header that defines it.
struct ItemIndex;
struct EquipCollectionIndex;
struct ShopRewardGroupData;
struct ItemSchema;
struct AlchemySchema;
struct TeamSchema;
struct MailSchema;
// The underlying type makes the enum usable by value before its definition, and it must be the
// same there.
enum class CashShopProductType : int32_t;
struct AlchemyAmountBonusData;
struct AlchemyData;
struct AlchemyImmediateData;
struct AlchemySlotData;
struct CashShopAccumEventData;
struct CashShopProductData;
struct CouponData;
struct EnchantStoneExpData;
struct EquipCollectionCategoryData;
struct EquipCollectionData;
struct EquipCollectionEquipGroupData;
struct EquipCollectionTabData;
class MersenneTwister;
struct GameResourceData;
struct GotchaCoinChargeData;
struct ItemActorGrowTicketData;
struct ItemAwakeningData;
struct ItemAwakeningItemData;
struct ItemAwakeningLevelData;
struct ItemBuffOpData;
struct ItemBuffOpPotentialRankData;
struct ItemBuffStepData;
struct ItemCraftData;
struct ItemData;
struct ItemDisassembleCommonData;
struct ItemDisassembleData;
struct ItemElStoneBonusData;
struct ItemEnchantCostData;
struct ItemEnchantMatUsableData;
struct ItemEnchantRarityData;
struct ItemExchangeData;
struct ItemExclusiveBonusData;
struct ItemExclusiveOpData;
struct ItemHeroBonusData;
struct ItemLevelStepData;
struct ItemMixData;
struct ItemOpChangeData;
struct ItemPotentialEnchantData;
struct ItemPotentialTableChanceData;
struct ItemPotentialTableData;
struct ItemRarityStepData;
struct ItemRuneBonusData;
struct ItemRuneOpData;
struct ItemSellPriceData;
struct ItemSetBonusData;
struct ItemSkillOpData;
struct ItemTalismanBonusData;
struct ItemTalismanOpData;
struct ItemUpgradeCommonData;
struct ItemUpgradeData;
struct MonthlyShopData;
struct PetCoinChargeData;
struct PlanSchema;
struct RecommendedEquipData;
struct RewardGenData;
struct ShopData;
struct SpecialShopExtendProductData;
struct SpecialShopPackageProductData;
struct Tuple2;

// Holds the rows as public fields and the rules as const methods. Lists are used in two ways: some
// are searched by a key inside the row, others are addressed by position. Sorting or thinning out
// a list of the second sort changes its meaning.
struct ItemBalanceData : BalanceData {
    Dict<int32_t, Ptr<ItemData>> itemDataMap = Empty;
    Dict<int32_t, Ptr<ItemHeroBonusData>> itemHeroBonusMap = Empty;
    Dict<int32_t, Ptr<ItemSetBonusData>> itemSetBonusMap = Empty;
    Dict<int32_t, Ptr<ItemExclusiveBonusData>> itemExclusiveBonusMap = Empty;
    Dict<int32_t, Ptr<ItemRuneBonusData>> itemRuneBonusMap = Empty;
    Dict<int32_t, Ptr<ItemTalismanBonusData>> itemTalismanBonusMap = Empty;
    // The position is the ItemBuffStepType; the row itself holds just a weight and can't tell its
    // step.
    List<Ptr<ItemBuffStepData>> itemBuffStepDatas = Empty;
    // Addressed by step type. FindRarityStepData chooses among this list and the next two: pets
    // first, then items with an exclusive bonus, and this one for the rest.
    List<Ptr<ItemRarityStepData>> itemRarityStepDatas = Empty;
    List<Ptr<ItemRarityStepData>> exclusiveItemRarityStepDatas = Empty;
    List<Ptr<ItemRarityStepData>> petItemRarityStepDatas = Empty;
    // Must ascend by levelCap, because GetTotalAbilityWeightByLevel takes each cap as the start of
    // the next row.
    List<Ptr<ItemLevelStepData>> itemLevelStepDatas = Empty;
    // Must ascend by rate, because the rank search stops at the first rate above the given
    // percentage.
    List<Ptr<ItemBuffOpPotentialRankData>> itemBuffOpPotentialRankDatas = Empty;
    int32_t itemSetBonusPotential = 0;
    int32_t itemElStonePotential = 0;
    int32_t itemPetPotential = 0;
    // With itemPotentialMax, the limits to which GetPotentialRange cuts the ranges of the chance
    // rows.
    int32_t itemPotentialMin = 0;
    int32_t itemPotentialMax = 0;
    List<Ptr<ItemPotentialTableData>> itemPotentialTableDatas = Empty;
    List<Ptr<Tuple2>> runeSkillLevelRangeByRarity = Empty;
    List<Ptr<Tuple2>> talismanSkillLevelRangeByRarity = Empty;
    // Enchant levels that bring one more option each. GetBuffOpCount counts those not above the
    // highest level of the rarity, so their order doesn't matter, and a level listed twice counts
    // twice.
    List<int32_t> itemExtraBuffOpCountAtLevels = Empty;
    List<Ptr<ItemSellPriceData>> itemSellPriceDatas = Empty;
    List<Ptr<ItemExchangeData>> itemExchangeDatas = Empty;
    List<Ptr<ItemCraftData>> itemCraftDatas = Empty;
    // Searched from the front. For resources other than items, the first row of the resource type
    // decides, whatever its itemType.
    List<Ptr<AlchemyData>> alchemyDatas = Empty;
    // One list for two keys: rows are found by grade for heroes that aren't awakened and by
    // awkLevel for the others.
    List<Ptr<AlchemyAmountBonusData>> alchemyAmountBonusDatas = Empty;
    Ptr<AlchemyImmediateData> alchemyImmediateData;
    // Keep these rows in ascending order of level; GetUnlockedAlchemySlotLevel returns the start
    // of the first range with enough slots.
    List<Ptr<AlchemySlotData>> alchemySlotDatas = Empty;
    Ptr<ItemUpgradeCommonData> itemUpgradeCommonData;
    List<Ptr<ItemUpgradeData>> itemUpgradeDatas = Empty;
    List<Ptr<ShopData>> shopDatas = Empty;
    Ptr<MonthlyShopData> monthlyShopData;
    List<Ptr<CashShopProductData>> cashShopProductDatas = Empty;
    int32_t cashShopDailyRewardMailDuration = 0;
    Ptr<PlanSchema> cashShopFirstBuyResetPlan;
    int64_t cashShopDDayCountStartTime = 0;
    Ptr<PlanSchema> cashShopProductNotifierPlan;
    List<Ptr<SpecialShopPackageProductData>> specialShopPackageProductDatas = Empty;
    List<Ptr<SpecialShopExtendProductData>> specialShopExtendProductDatas = Empty;
    Ptr<PlanSchema> cashShopMileageEventPlan;
    int32_t cashShopMileageEventBonusRate = 0;
    int64_t cashShopMileageEventDelay = 0;
    Ptr<CashShopAccumEventData> cashShopAccumEvent;
    String cashShopBannerUrl;
    Ptr<PlanSchema> cashShopBannerPlan;
    List<Ptr<Tuple2>> kindTypeToBagId = Empty;
    List<Ptr<Tuple2>> baseBagSizes = Empty;
    List<Ptr<Tuple2>> maxBagExtendCounts = Empty;
    List<Ptr<Tuple2>> bagSizeIncAmounts = Empty;
    List<List<Ptr<GameResourceData>>> bagExtendCosts = Empty;
    int32_t defaultMaxStackableCnt = 0;
    List<Ptr<Tuple2>> maxStackableCnts = Empty;
    List<Ptr<Tuple2>> itemGradeRangeDatas = Empty;
    // Share of the experience gathered by a material that is passed on when it is consumed. This
    // one applies to materials that are neither ElStones nor pets, which have the two weights
    // below.
    float matExpWeight = 0;
    float elStoneMatExpWeight = 0;
    float petMatExpWeight = 0;
    // Each of the four enchant families has rarity rows, a cost row and minimum grades. Equipment
    // has a second rarity list for exclusive pieces, but one cost row, as FamilyOf knows no
    // exclusive family.
    List<Ptr<ItemEnchantRarityData>> equipEnchantRarityDatas = Empty;
    List<Ptr<ItemEnchantRarityData>> exclusiveEquipEnchantRarityDatas = Empty;
    Ptr<ItemEnchantCostData> equipEnchantCostData;
    // The first entry belongs to grade 1, as in the other three minimum grade lists.
    List<int32_t> equipEnchantMatMinGradeDatas = Empty;
    List<Ptr<ItemEnchantRarityData>> runeEnchantRarityDatas = Empty;
    Ptr<ItemEnchantCostData> runeEnchantCostData;
    List<int32_t> runeEnchantMatMinGradeDatas = Empty;
    List<Ptr<ItemEnchantRarityData>> petEnchantRarityDatas = Empty;
    Ptr<ItemEnchantCostData> petEnchantCostData;
    List<int32_t> petEnchantMatMinGradeDatas = Empty;
    List<Ptr<ItemEnchantRarityData>> elStoneEnchantRarityDatas = Empty;
    Ptr<ItemEnchantCostData> elStoneEnchantCostData;
    List<int32_t> elStoneEnchantMatMinGradeDatas = Empty;
    // Found by the maxRarity of the stone's template, not by the rarity of the single stone.
    List<Ptr<EnchantStoneExpData>> enchantStoneExpDatas = Empty;
    List<Ptr<ItemEnchantMatUsableData>> itemEnchantMatUsableDatas = Empty;
    Ptr<ItemDisassembleCommonData> itemDisassembleCommonData;
    Dict<int32_t, Ptr<ItemDisassembleData>> itemDisassembleMap = Empty;
    Ptr<ItemAwakeningData> itemAwakeningData;
    Ptr<ItemOpChangeData> itemOpChangeData;
    Ptr<ItemPotentialEnchantData> itemPotentialEnchantData;
    List<Ptr<ItemMixData>> itemMixDatas = Empty;
    List<Ptr<ItemElStoneBonusData>> itemElStoneBonusDatas = Empty;
    List<Ptr<RecommendedEquipData>> recommendedEquipDatas = Empty;
    List<Ptr<CouponData>> couponDatas = Empty;
    List<Ptr<Tuple2>> runeCostByRarity = Empty;
    Ptr<EquipCollectionData> equipCollectionData;
    Ptr<GotchaCoinChargeData> gotchaCoinChargeData;
    Ptr<PetCoinChargeData> petCoinChargeData;

    // Fills in the sub-records that start with an object; the remaining ones stay null until they
    // are set.
    ItemBalanceData();
    static const RecordType Type;

    // ---- templates and bonuses; null for what the data don't know ----
    const ItemData* FindItemData(int32_t itemType) const;
    List<const ItemData*> FindItemDatasByKindType(ItemKindType kindType) const;
    /// Item types by rarity: of weapons, armours or accessories. Null for every other kind.
    const Dict<int32_t, List<int32_t>>* FindCachedItemRarityTypes(ItemKindType kindType) const;
    const List<int32_t>& CachedEquipItemType() const;
    const ItemHeroBonusData* FindHeroBonusData(int32_t bonusType) const;
    const ItemSetBonusData* FindSetBonusData(int32_t bonusType) const;
    const ItemExclusiveBonusData* FindExclusiveBonusData(int32_t bonusType) const;
    const ItemRuneBonusData* FindRuneBonusData(int32_t bonusType) const;
    const ItemTalismanBonusData* FindTalismanBonusData(int32_t bonusType) const;

    // ---- rarity and grade ----
    static constexpr int32_t GetMaxRarity() { return 8; }
    const Tuple2* FindItemGradeRange(int32_t rarity) const;
    int32_t GetMaxGradeByRarity(int32_t rarity) const;
    // The top grade of the highest rarity, taken from its grade range and not from a constant, so
    // it follows the data.
    int32_t GetMaxRarityMaxGrade() const { return GetMaxGradeByRarity(GetMaxRarity()); }
    // Rarity comes first here and in FindEnchantMaxLevel, while most growth methods take the item
    // type first. Both are int32_t, so the compiler won't notice a swap.
    const ItemEnchantRarityData* FindEnchantRarityData(int32_t rarity, int32_t itemType) const;
    int32_t FindEnchantMaxLevel(int32_t rarity, int32_t itemType) const;

    // ---- prices, bags and stacks ----
    const ItemSellPriceData* FindItemSellPriceData(ItemKindType kindType) const;
    int32_t FindItemSellPrice(ItemKindType kindType, int32_t rarity) const;
    int32_t FindSellPrice(int32_t itemType, int32_t rarity) const;
    int32_t GetBagIdByItemType(int32_t itemType) const;
    int32_t GetBagIdByItemKindType(ItemKindType kindType) const;
    int32_t GetMaxBagExtendCnt(int32_t bagId) const;
    /// -1: without limit.
    int32_t CalcBagSize(int32_t bagId, int32_t extendCnt) const;
    List<int32_t> GetBagIds() const;
    /// Of the next extension after `extendCnt`. Null when there is none.
    const List<Ptr<GameResourceData>>* GetBagExtendCost(int32_t extendCnt) const;
    int32_t GetMaxStackableCnt(int32_t itemType) const;

    // ---- the equipment collection ----
    bool IsCompoundCollectionItem(int32_t itemType) const;
    bool IsEquipCollectionItem(int32_t itemType) const;
    bool IsRuneCollectionItem(int32_t itemType) const;
    bool IsCompoundCollectionItemInCategory(int32_t categoryIndex, int32_t itemType) const;
    bool IsEquipCollectionItemInCategory(int32_t categoryIndex, int32_t itemType) const;
    bool IsRuneCollectionItemInCategory(int32_t categoryIndex, int32_t itemType) const;

    // ---- shops ----
    struct CostumeProduct {
        // Both pointers refer to rows held elsewhere and start as null.
        const ShopRewardGroupData* groupData = nullptr;
        const RewardGenData* rewardGenData = nullptr;
    };
    const ShopData* FindShopData(int32_t shopType) const;
    List<const SpecialShopExtendProductData*> FindSpecialShopExtendProductDatas(int32_t shopType) const;
    CostumeProduct FindCostumeShopProductData(int32_t raceType, int32_t costumeType) const;
    List<const CashShopProductData*> FindAllCashShopProductDataByType(CashShopProductType type) const;
    const CashShopProductData* FindCashShopProductData(std::string_view productId) const;
    const CouponData* FindCouponData(std::string_view type) const;
    Ptr<MailSchema> MakeCouponRewardsMail(std::string_view type) const;

    // ---- other rows ----
    const ItemExchangeData* FindExchangeData(int32_t exchangeId) const;
    /// The first recipe that makes this type, or lets the player choose it.
    const ItemCraftData* FindCraftData(int32_t itemType) const;
    /// Kinds of items that may feed one of `itemKindType`.
    const List<int32_t>* FindUsableMatTypes(ItemKindType itemKindType) const;
    const ItemMixData* FindItemMixData(ItemKindType kindType) const;
    const ItemElStoneBonusData* FindItemElStoneBonusData(int32_t itemType) const;
    int32_t GetRuneCostByRarity(int32_t rarity) const;
    Tuple2 GetRuneSkillLevelRangeByRarity(int32_t rarity) const;
    Tuple2 GetTalismanSkillLevelRangeByRarity(int32_t rarity) const;

    // ---- options: how many, how strong ----
    /// At the highest enchant level.
    int32_t GetBuffOpCount(int32_t itemType, int32_t rarity) const;
    int32_t FindHeroBonusBuffOpCount(int32_t itemType, int32_t rarity) const;
    int32_t FindElStoneBonusBuffOpCount(int32_t itemType, int32_t rarity) const;
    // Addressed by position, so stepType is an ItemBuffStepType value.
    const ItemBuffStepData* FindBuffStepData(int32_t stepType) const;
    const ItemRarityStepData* FindRarityStepData(int32_t itemType, int32_t stepType) const;
    // Counts from level 1, which itself has a weight of 0, as has anything below it.
    float GetTotalAbilityWeightByLevel(int32_t level) const;
    const ItemPotentialTableData* FindPotentialTableData(int32_t potentialTableType) const;
    /// Lowest and highest potential in thousandths; (-1, -1) when the table has none for such an item.
    Tuple2 GetPotentialRange(int32_t itemType, int32_t itemRarity, int32_t potentialTableType) const;
    /// `rate` from 0 to 1.
    int32_t CalcItemBuffOpPotentialRank(float rate) const;

    // ---- growth: what the client shows before it asks, and applies after the answer ----
    int32_t CalcRequiredEnchantExpAmount(int32_t itemType, int32_t grade, int32_t rarity, int32_t level) const;
    /// What one piece of a material gives.
    int32_t CalcEnchantMaterialExpAmount(int32_t itemType, int32_t grade, int32_t rarity, int32_t level) const;
    // Multiplies by the count of each stack, unlike CalcEnchantMaterialExpAmount, which values a
    // single piece.
    int32_t CalcEnchantTotalMaterialExpAmount(int32_t itemType, const List<Ptr<ItemSchema>>& matItems) const;
    // The rarity and type are those of the item being enchanted, not of the material.
    int32_t CalcEnchantGoldCost(int32_t itemType, int32_t expAmount, int32_t rarity) const;
    /// Experience beyond the highest level costs nothing.
    int32_t CalcEnchantCostResult(const List<Ptr<ItemSchema>>& itemList, int32_t type, int32_t rarity, int32_t level, int32_t exp) const;
    // The lowest grade a material may have for an item of this grade, by the family of the item.
    int32_t FindEnchantMatMinGrade(int32_t itemType, int32_t grade) const;
    // Has no default values, so an object made without braces holds undefined numbers.
    struct LevelAndExp {
        int32_t level, exp;
    };
    // Takes the highest level from the caller, so that CalcNewItemLevelAndExp can ask for one
    // level more than the enchant row names.
    LevelAndExp CalcEnchantNewLevelAndExp(int32_t itemType, int32_t grade, int32_t rarity, int32_t curLevel, int32_t maxLevel,
                                          int32_t curExp, int32_t incExp) const;
    /// Below the top grade of its rarity an item reaches one level more, which the server turns into a grade.
    LevelAndExp CalcNewItemLevelAndExp(int32_t itemType, int32_t grade, int32_t rarity, int32_t oldLevel, int32_t oldExp,
                                       int32_t incExp) const;
    // True when the grade rose, or when the item ends at maxLevel with the top grade of its
    // rarity. itemType plays no part in this overload.
    bool IsMaxEnchant(int32_t itemType, int32_t rarity, int32_t maxLevel, int32_t beforeGrade, int32_t afterGrade,
                      int32_t afterLevel) const;
    bool IsMaxEnchant(const ItemSchema& source) const;
    /// The same item before and after an enchant, in either order.
    bool IsMaxEnchant(const ItemSchema& source, const ItemSchema& compare) const;

    // NoData is tested first, so NotEnoughLevel means that an upgrade exists and the item is still
    // too low for it.
    enum class CanUpgradeItemResult { Ok, NoData, NotEnoughLevel };
    const ItemUpgradeData* FindItemUpgradeData(int32_t matItemType, int32_t matItemRarity) const;
    CanUpgradeItemResult CanUpgradeItem(int32_t itemType, int32_t itemRarity, int32_t itemLevel) const;
    bool CanEnchantItem(int32_t itemType) const;

    const ItemDisassembleData* FindItemDisassembleData(int32_t targetItemType) const;
    /// Of one item, whatever it is.
    const List<Ptr<GameResourceData>>& GetItemDisassembleCosts() const;
    /// Null when one of them can't be taken apart, or nothing comes of it.
    List<Ptr<GameResourceData>> DisassembleItems(const List<Ptr<ItemSchema>>& items, MersenneTwister& random) const;

    const AlchemyData* FindAlchemyData(GameResourceType gameResourceType, int32_t itemType) const;
    // The result is a percentage for one hero; the totals below add these up and then apply the
    // cap.
    int32_t FindAlchemyAmountBonus(int32_t grade, int32_t awkLevel) const;
    /// In percent, of the heroes as their slots recorded them.
    int32_t GetAlchemyTotalAmountBonus(const AlchemySchema& schema) const;
    /// The same with the heroes as the account has them now.
    int32_t GetAlchemyTotalAmountBonus(const AlchemySchema& schema, const TeamSchema& teamSchema) const;
    /// How often `alchemyImmediateData.costs` are due when so many milliseconds are left.
    int64_t GetAlchemyImmediateCostCount(int64_t remainedTime) const;
    List<Ptr<GameResourceData>> GetAlchemyImmediateCosts(int64_t remainedTime) const;
    int32_t GetUnlockedAlchemySlotCount(int32_t level) const;
    // The player level that opens the slot, with slotIdx counted from 0; 0 when no row opens it.
    int32_t GetUnlockedAlchemySlotLevel(int32_t slotIdx) const;

    /// Builds what look-ups use. Throws when two rows claim the same place.
    void PostProcess();

private:
    const ItemIndex& Index() const;
    // Shared by both totals, so the preview by slots and the one by team end at the same limit. It
    // takes 64 bits so that the sum is cut before it is narrowed.
    int32_t CapAlchemyBonus(const AlchemySchema& schema, int64_t bonus) const;

    // Derived from the rows above and not part of the record.
    Cached<ItemIndex> index;
};

// The template of an item type, shared by all items of that type. What differs between single
// items, such as level, count and rolled rarity, stands in ItemSchema.
struct ItemData {
    int32_t itemType = 0;
    int32_t kindType = 0;
    int32_t shapeType = 0;
    // Starts at INT32_MAX, as do reqPositionType and matchingTag, while the other integers here
    // start at 0. A 0 in these three has therefore been set on purpose by the data.
    int32_t reqRoleType = INT32_MAX;
    int32_t reqPositionType = INT32_MAX;
    int32_t exclusiveRaceType = 0;
    int32_t grade = 0;
    int32_t minRarity = 0;
    // For enchant stones this also picks the row that says how much experience the stone gives.
    int32_t maxRarity = 0;
    // Not what the item gives as enchant material; CalcEnchantMaterialExpAmount works that out
    // from the enchant rows.
    int32_t expAmount = 0;
    // A set of ItemFlag bits, not a single value, so test it with a mask.
    int32_t flag = 0;
    int32_t matchingTag = INT32_MAX;
    List<Ptr<ItemBuffOpData>> buffOps = Empty;
    List<Ptr<ItemSkillOpData>> skillOps = Empty;
    List<int32_t> heroBonusTypes = Empty;
    List<int32_t> setBonusTypes = Empty;
    // 0 means none. Any other value also moves the item to exclusiveItemRarityStepDatas for its
    // rarity weight.
    int32_t exclusiveBonusType = 0;
    List<int32_t> runeReqHeroTypes = Empty;
    int32_t runeBonusType = 0;
    int32_t runeKindType = 0;
    List<int32_t> talismanReqHeroTypes = Empty;
    int32_t talismanBonusType = 0;
    List<int32_t> elStoneReqHeroTypes = Empty;
    int32_t petRaceType = 0;
    // Starts as null, so test it before asking CanGrow.
    Ptr<ItemActorGrowTicketData> actorGrowTicketData;

    static const RecordType Type;

    // The mask leaves other bits out of account, so an item with further flags is still
    // recognised.
    bool IsNotEnchantable() const { return flag & int32_t(ItemFlag::NotEnchantable); }
};

struct ItemHeroBonusData {
    int32_t bonusType = 0;
    List<Ptr<ItemBuffOpData>> buffOps;
    int32_t matchingTag = 0;
    int32_t reqGrade = 0;
    int32_t reqRarity = 0;
    List<int32_t> reqHeroRaceTypes;

    static const RecordType Type;
};

struct ItemSetBonusData {
    int32_t bonusType = 0;
    List<Ptr<ItemBuffOpData>> buffOps;

    static const RecordType Type;
};

struct ItemExclusiveBonusData {
    int32_t bonusType = 0;
    // Null until the data supply one, as are runeOp and talismanOp in the two structs below.
    Ptr<ItemExclusiveOpData> exclusiveOp;

    static const RecordType Type;
};

struct ItemRuneBonusData {
    int32_t bonusType = 0;
    Ptr<ItemRuneOpData> runeOp;

    static const RecordType Type;
};

struct ItemTalismanBonusData {
    int32_t bonusType = 0;
    Ptr<ItemTalismanOpData> talismanOp;

    static const RecordType Type;
};

// Carries no key of its own: which step it describes follows from its place in itemBuffStepDatas.
struct ItemBuffStepData {
    float weight = 0;

    static const RecordType Type;
};

// Used by three lists, for ordinary, exclusive and pet items, and likewise known by its position
// alone.
struct ItemRarityStepData {
    float weight = 0;

    static const RecordType Type;
};

struct ItemLevelStepData {
    // The last level to which this weight applies. The row begins at the cap of the row before, or
    // at level 1 for the first one.
    int32_t levelCap = 0;
    float weight = 0;

    static const RecordType Type;
};

struct ItemBuffOpPotentialRankData {
    int32_t rank = 0;
    // In whole percent, although CalcItemBuffOpPotentialRank takes its rate from 0 to 1. The rank
    // holds for percentages below this rate; one that equals it moves on to the next row.
    int32_t rate = 0;

    static const RecordType Type;
};

struct ItemPotentialTableData {
    int32_t type = 0;
    List<Ptr<ItemPotentialTableChanceData>> chanceDatas = Empty;

    static const RecordType Type;

    // Empty when no row fits, which GetPotentialRange turns into (-1, -1).
    List<const ItemPotentialTableChanceData*> GetChanceDatasByKindTypeAndRarity(int32_t kindType, int32_t rarity) const;
};

struct ItemSellPriceData {
    int32_t kindType = 0;
    List<int32_t> sellPriceDatas;

    static const RecordType Type;
};

struct ItemExchangeData {
    int32_t exchangeId = 0;
    List<Ptr<GameResourceData>> costs = Empty;
    Ptr<RewardGenData> rewardGen;

    // Gives rewardGen an object, so it isn't null in a new row.
    ItemExchangeData();
    static const RecordType Type;
};

struct ItemAwakeningData {
    int32_t reqRarity = 0;
    int32_t maxAwkLevel = 0;
    int32_t maxAwkMileage = 0;
    List<Ptr<ItemAwakeningItemData>> itemDatas;

    static const RecordType Type;

    const ItemAwakeningItemData* FindItemData(int32_t itemType) const;  // null: such items can't be awakened
};

struct ItemElStoneBonusData {
    int32_t itemType = 0;
    List<Ptr<ItemBuffOpData>> buffOps;

    static const RecordType Type;
};

struct RecommendedEquipData {
    int32_t heroType = 0;
    List<Ptr<Tuple2>> recommEquipList = Empty;

    static const RecordType Type;
};

struct EquipCollectionData {
    List<Ptr<EquipCollectionCategoryData>> categories;

    static const RecordType Type;

    // A category belongs to the kind with which its name key begins; the compound list holds those of every category.
    const List<const EquipCollectionCategoryData*>& EquipCategories() const;
    const List<const EquipCollectionCategoryData*>& RuneCategories() const;
    const List<const EquipCollectionCategoryData*>& ElStoneCategories() const;
    const List<const EquipCollectionCategoryData*>& PetCategories() const;
    // Sorted; a type that stands in two tabs stands here twice.
    const List<int32_t>& CompoundItemTypes() const;
    const List<int32_t>& EquipItemTypes() const;
    const List<int32_t>& RuneItemTypes() const;
    const List<int32_t>& ElStoneItemTypes() const;
    const List<int32_t>& PetItemTypes() const;
    /// Keys of the categories on which a collection screen opens; empty when there is none.
    String EquipStartupCategoryNameKey() const;
    String RuneStartupCategoryNameKey() const;
    String ElStoneStartupCategoryNameKey() const;
    String PetStartupCategoryNameKey() const;

private:
    // Lets ItemBalanceData reach the private Index() for its own collection questions.
    friend struct ItemBalanceData;
    const EquipCollectionIndex& Index() const;
    // Worked out from the categories and not part of the record.
    Cached<EquipCollectionIndex> index;
};

// One possible option of an item type. It holds the base strength; the actual amount depends on
// the rarity, level and roll of the item that carries it.
struct ItemBuffOpData {
    // Starts at -1, which is ItemBuffOpGroupID::None; 0 would already mean Primary.
    int32_t groupId = -1;
    int32_t abilityType = -1;
    // Position of the weight in itemBuffStepDatas. A row that leaves it out counts as VeryLow.
    int32_t buffStepType = 0;
    float amountBase = 0;
    float minWeight = 0.7f;

    static const RecordType Type;

    /// What the option is worth on such an item. `seed` is its roll, or one of ItemOpSeed.
    float GetAmount(int32_t itemType, int32_t rarity, int32_t level, int32_t seed) const;
    /// As players see it: shares to one decimal, points whole, both cut.
    static float AdjustValue(int32_t abilityType, float value);
};

struct ItemSkillOpData {
    int32_t groupId = 0;
    int32_t skillId = 0;
    int32_t level = 0;
    int32_t chance = 0;

    static const RecordType Type;
};

struct ItemActorGrowTicketData {
    int32_t growAwkLevel = 0;

    static const RecordType Type;

    // The ticket must lead strictly higher: one for awakening level 3 works on a hero at 2 but not
    // on one already at 3.
    bool CanGrow(int32_t curAwkLevel) const { return curAwkLevel < growAwkLevel; }
    /// The hero's state after the ticket's use; it stays when the ticket is too low.
    void GrowActor(int32_t& grade, int32_t& encLevel, int32_t& encExp, int32_t& awkLevel) const;
};

struct ItemExclusiveOpData {
    int32_t skillType = 0;
    int32_t level = 0;

    static const RecordType Type;
};

struct ItemRuneOpData {
    int32_t skillType = 0;

    static const RecordType Type;
};

struct ItemTalismanOpData {
    int32_t skillType = 0;

    static const RecordType Type;
};

// One row of a potential table, valid for a single kind and rarity. Several rows may fit the same
// item; GetPotentialRange then spans all of their ranges.
struct ItemPotentialTableChanceData {
    int32_t chance = 0;
    int32_t kindType = 0;
    int32_t rarity = 0;
    // x is the low end and y the high end. A row without a range is passed over by
    // GetPotentialRange.
    Ptr<Tuple2> range;
    int32_t variance = 0;

    static const RecordType Type;
};

struct ItemAwakeningItemData {
    int32_t itemType = 0;
    List<Ptr<ItemAwakeningLevelData>> awkLevelDatas;

    static const RecordType Type;

    const ItemAwakeningLevelData* FindLevelData(int32_t awkLevel) const;
};

struct EquipCollectionCategoryData {
    String categoryNameKey;
    String collectionRateKey;
    List<Ptr<EquipCollectionTabData>> tabs;

    static const RecordType Type;

    bool IsEquipCategory() const;
    bool IsRuneCategory() const;
    bool IsElStoneCategory() const;
    bool IsPetCategory() const;
    /// Of all tabs, sorted.
    const List<int32_t>& CategoryItemTypes() const;

private:
    // Gathered from the tabs and kept here, so it is no part of the record.
    Cached<List<int32_t>> itemTypes;
};

struct ItemAwakeningLevelData {
    // The row is found by this value through FindLevelData, not by its position in awkLevelDatas.
    int32_t awkLevel = 0;
    List<Ptr<GameResourceData>> costs;
    List<int32_t> chanceByMatAwkLevels;
    List<int32_t> mileageByMatAwkLevels;
    bool reqSameActorBonusRaceForSameItemCost = false;
    List<Ptr<ItemBuffOpData>> buffOps;

    static const RecordType Type;

    // By the material's own awakening level; beyond the list its last entry counts.
    int32_t GetChance(int32_t matItemAwkLevel) const;  // in thousandths
    int32_t GetIncMileage(int32_t matItemAwkLevel) const;
    // Takes the generator by reference, so a draw moves on the caller's random sequence.
    bool GetAwkLevelUpResultRandomly(int32_t matItemAwkLevel, MersenneTwister& random) const;
};

struct EquipCollectionTabData {
    int32_t tabIndex = 0;
    // Holds an EquipCollectionTabViewType; the default 0 is Normal.
    int32_t tabViewType = 0;
    String tabNameKey;
    List<int32_t> tabItemTypes;
    List<Ptr<EquipCollectionEquipGroupData>> groups;

    static const RecordType Type;

    /// The first group that holds the type.
    const EquipCollectionEquipGroupData* FindGroup(int32_t itemType) const;
};

// One named group of item types within a tab. FindGroup goes through the groups in their order, so
// a type listed in two of them belongs to the earlier one.
struct EquipCollectionEquipGroupData {
    int32_t groupId = 0;
    String groupNameKey;
    String groupDescKey;
    List<int32_t> itemTypes;

    static const RecordType Type;
};

}  // namespace game
