#pragma once

#include "data/CommonRecords.h"
#include "data/Enums.h"
#include "data/RecordBasics.h"

namespace game {

enum class EquipCollectionTabViewType : int32_t { Normal, SetArmor, RunePack };
const EnumType* EnumNames(const EquipCollectionTabViewType*);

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

enum class ItemBuffStepType : int32_t { VeryLow, Low, Normal, High, VeryHigh, SuperHigh, UltraHigh };
const EnumType* EnumNames(const ItemBuffStepType*);

enum class ItemFlag : int32_t { None, NotEnchantable };
const EnumType* EnumNames(const ItemFlag*);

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

enum class ItemRarityType : int32_t { R1 = 1, R2, R3, R4, R5, R6, R7, R8 };
const EnumType* EnumNames(const ItemRarityType*);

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

struct ItemBalanceData : BalanceData {
    Dict<int32_t, Ptr<ItemData>> itemDataMap = Empty;
    Dict<int32_t, Ptr<ItemHeroBonusData>> itemHeroBonusMap = Empty;
    Dict<int32_t, Ptr<ItemSetBonusData>> itemSetBonusMap = Empty;
    Dict<int32_t, Ptr<ItemExclusiveBonusData>> itemExclusiveBonusMap = Empty;
    Dict<int32_t, Ptr<ItemRuneBonusData>> itemRuneBonusMap = Empty;
    Dict<int32_t, Ptr<ItemTalismanBonusData>> itemTalismanBonusMap = Empty;
    List<Ptr<ItemBuffStepData>> itemBuffStepDatas = Empty;
    List<Ptr<ItemRarityStepData>> itemRarityStepDatas = Empty;
    List<Ptr<ItemRarityStepData>> exclusiveItemRarityStepDatas = Empty;
    List<Ptr<ItemRarityStepData>> petItemRarityStepDatas = Empty;
    List<Ptr<ItemLevelStepData>> itemLevelStepDatas = Empty;
    List<Ptr<ItemBuffOpPotentialRankData>> itemBuffOpPotentialRankDatas = Empty;
    int32_t itemSetBonusPotential = 0;
    int32_t itemElStonePotential = 0;
    int32_t itemPetPotential = 0;
    int32_t itemPotentialMin = 0;
    int32_t itemPotentialMax = 0;
    List<Ptr<ItemPotentialTableData>> itemPotentialTableDatas = Empty;
    List<Ptr<Tuple2>> runeSkillLevelRangeByRarity = Empty;
    List<Ptr<Tuple2>> talismanSkillLevelRangeByRarity = Empty;
    List<int32_t> itemExtraBuffOpCountAtLevels = Empty;
    List<Ptr<ItemSellPriceData>> itemSellPriceDatas = Empty;
    List<Ptr<ItemExchangeData>> itemExchangeDatas = Empty;
    List<Ptr<ItemCraftData>> itemCraftDatas = Empty;
    List<Ptr<AlchemyData>> alchemyDatas = Empty;
    List<Ptr<AlchemyAmountBonusData>> alchemyAmountBonusDatas = Empty;
    Ptr<AlchemyImmediateData> alchemyImmediateData;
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
    float matExpWeight = 0;
    float elStoneMatExpWeight = 0;
    float petMatExpWeight = 0;
    List<Ptr<ItemEnchantRarityData>> equipEnchantRarityDatas = Empty;
    List<Ptr<ItemEnchantRarityData>> exclusiveEquipEnchantRarityDatas = Empty;
    Ptr<ItemEnchantCostData> equipEnchantCostData;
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

    ItemBalanceData();
    static const RecordType Type;
};

struct ItemData {
    int32_t itemType = 0;
    int32_t kindType = 0;
    int32_t shapeType = 0;
    int32_t reqRoleType = INT32_MAX;
    int32_t reqPositionType = INT32_MAX;
    int32_t exclusiveRaceType = 0;
    int32_t grade = 0;
    int32_t minRarity = 0;
    int32_t maxRarity = 0;
    int32_t expAmount = 0;
    int32_t flag = 0;
    int32_t matchingTag = INT32_MAX;
    List<Ptr<ItemBuffOpData>> buffOps = Empty;
    List<Ptr<ItemSkillOpData>> skillOps = Empty;
    List<int32_t> heroBonusTypes = Empty;
    List<int32_t> setBonusTypes = Empty;
    int32_t exclusiveBonusType = 0;
    List<int32_t> runeReqHeroTypes = Empty;
    int32_t runeBonusType = 0;
    int32_t runeKindType = 0;
    List<int32_t> talismanReqHeroTypes = Empty;
    int32_t talismanBonusType = 0;
    List<int32_t> elStoneReqHeroTypes = Empty;
    int32_t petRaceType = 0;
    Ptr<ItemActorGrowTicketData> actorGrowTicketData;

    static const RecordType Type;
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

struct ItemBuffStepData {
    float weight = 0;

    static const RecordType Type;
};

struct ItemRarityStepData {
    float weight = 0;

    static const RecordType Type;
};

struct ItemLevelStepData {
    int32_t levelCap = 0;
    float weight = 0;

    static const RecordType Type;
};

struct ItemBuffOpPotentialRankData {
    int32_t rank = 0;
    int32_t rate = 0;

    static const RecordType Type;
};

struct ItemPotentialTableData {
    int32_t type = 0;
    List<Ptr<ItemPotentialTableChanceData>> chanceDatas = Empty;

    static const RecordType Type;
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

    ItemExchangeData();
    static const RecordType Type;
};

struct ItemAwakeningData {
    int32_t reqRarity = 0;
    int32_t maxAwkLevel = 0;
    int32_t maxAwkMileage = 0;
    List<Ptr<ItemAwakeningItemData>> itemDatas;

    static const RecordType Type;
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
};

struct ItemBuffOpData {
    int32_t groupId = -1;
    int32_t abilityType = -1;
    int32_t buffStepType = 0;
    float amountBase = 0;
    float minWeight = 0.7f;

    static const RecordType Type;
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

struct ItemPotentialTableChanceData {
    int32_t chance = 0;
    int32_t kindType = 0;
    int32_t rarity = 0;
    Ptr<Tuple2> range;
    int32_t variance = 0;

    static const RecordType Type;
};

struct ItemAwakeningItemData {
    int32_t itemType = 0;
    List<Ptr<ItemAwakeningLevelData>> awkLevelDatas;

    static const RecordType Type;
};

struct EquipCollectionCategoryData {
    String categoryNameKey;
    String collectionRateKey;
    List<Ptr<EquipCollectionTabData>> tabs;

    static const RecordType Type;
};

struct ItemAwakeningLevelData {
    int32_t awkLevel = 0;
    List<Ptr<GameResourceData>> costs;
    List<int32_t> chanceByMatAwkLevels;
    List<int32_t> mileageByMatAwkLevels;
    bool reqSameActorBonusRaceForSameItemCost = false;
    List<Ptr<ItemBuffOpData>> buffOps;

    static const RecordType Type;
};

struct EquipCollectionTabData {
    int32_t tabIndex = 0;
    int32_t tabViewType = 0;
    String tabNameKey;
    List<int32_t> tabItemTypes;
    List<Ptr<EquipCollectionEquipGroupData>> groups;

    static const RecordType Type;
};

struct EquipCollectionEquipGroupData {
    int32_t groupId = 0;
    String groupNameKey;
    String groupDescKey;
    List<int32_t> itemTypes;

    static const RecordType Type;
};

}  // namespace game
