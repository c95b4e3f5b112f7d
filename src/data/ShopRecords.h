/*
 * Holds the shop's data in two families: rows of rules, mostly named Data, and the Schema records
 * that keep what a team or guild has done with them. A ShopData row leads to its groups, their
 * candidate tables and the products in those, and a product id is the path through these three
 * lists. Its openData and resetData say when the shop is open and how its goods are renewed.
 * Methods on the rows take counts and times from the Schema side as arguments, so the rows
 * themselves stay unchanged. Since ids are positions, reordering a list changes what existing ids
 * mean.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

enum class CashShopGrowRewardCondType : int32_t { None, TeamLevel, WorldPointClear };
// The unnamed pointer only selects the overload by its type, so the names of an enum can be asked
// for without having a value of it.
const EnumType* EnumNames(const CashShopGrowRewardCondType*);

// The numbers run on from 0 to SeasonPass, which is 20. A name put in between moves those behind
// it up to there, while Event01 to Event03 (101 to 103) and Unused keep theirs.
enum class CashShopProductType : int32_t {
    Crystal,
    Starter,
    Special,
    Daily,
    ActorCard,
    Material,
    Equip,
    Rune,
    Grow01,
    Enchant,
    Repurchase,
    AwkActor,
    Refine,
    CostumeCoin,
    Grow02,
    Promotion,
    Smith,
    Craft,
    Ad,
    ActorGrow,
    SeasonPass,
    Event01 = 101,
    Event02,
    Event03,
    Unused = 9999
};
const EnumType* EnumNames(const CashShopProductType*);

enum class CashShopPurchaseType : int32_t { InApp, AdMob };
const EnumType* EnumNames(const CashShopPurchaseType*);

enum class PromoType : int32_t { Costume, Package, Hyperlink };
const EnumType* EnumNames(const PromoType*);

enum class ShopForceOpenCondType : int32_t { CompleteQuest };
const EnumType* EnumNames(const ShopForceOpenCondType*);

// Always is 0 on purpose of use: a ShopOpenCond left at its defaults means a shop without a limit
// on its opening time.
enum class ShopOpenCondType : int32_t { Always, Random };
const EnumType* EnumNames(const ShopOpenCondType*);

enum class ShopRewardGroupUnlockCondType : int32_t {
    AlwaysUnlock,
    ClearAreaId,
    HasActor,
    ClearRaid,
    ClearGuildRaid,
    GuildLevel,
    GuildWarRank
};
const EnumType* EnumNames(const ShopRewardGroupUnlockCondType*);

// The numbers are set one by one and have gaps. No name has 0, so a shopType field left at its
// default stands for none of these, not for None, which is -1.
enum class ShopType : int32_t {
    None = -1,
    Honor = 1,
    Wanderer = 10,
    Costume = 20,
    Mileage = 30,
    GuildPub = 41,
    Raid = 50,
    Glory = 60,
    HonorGotcha = 70,
    PetGotcha = 80,
    Event = 90,
    Dev = 100,
    Gold = 2000,
    Energy = 3000
};
const EnumType* EnumNames(const ShopType*);

enum class SpecialShopPackageProductType : int32_t { Gold, Crystal, Energy, Repurchase, CostumeCoin, Admob };
const EnumType* EnumNames(const SpecialShopPackageProductType*);

// Declarations are enough here because the structs below hold these types through Ptr; code that
// looks inside one needs its full definition.
class MersenneTwister;
struct AdmobAdUnit;
struct CashShopAccumEventRewardUnitData;
struct CashShopGrowRewardCondData;
struct CashShopGrowRewardData;
struct GameResourceData;
struct MailSubRewardCondData;
struct MailSubRewardData;
struct MonthlyShopSlotData;
struct MonthlyShopSlotRewardGroupData;
struct MonthlyShopSlotRewardTableData;
struct MonthlyShopSlotSchema;
struct MonthlyShopSlotSelectiveCostData;
struct PlanSchema;
struct PromoData;
struct RewardGenData;
struct ShopForceOpenCond;
struct ShopOpenCond;
struct ShopOpenData;
struct ShopProductCandidateTableData;
struct ShopResetData;
struct ShopRewardGroupData;
struct ShopRewardGroupUnlockCond;
struct TeamSchema;
struct Tuple2;

// Both look-ups hand out plain pointers to rows that promoDatas owns, so they must not outlive the
// table.
struct PromoBalanceData : BalanceData {
    List<Ptr<PromoData>> promoDatas = Empty;

    static const RecordType Type;

    const PromoData* FindPromoDataById(int32_t id) const;
    List<const PromoData*> GetPromoDatasByType(int32_t promoType) const;
};

// The rules of one shop. Parts held by Ptr may be null, and the methods read that as a rule of its
// own: no resetData or no openData means closed, no reset costs means no reset by hand.
struct ShopData {
    int32_t shopType = 0;
    // A group's index is the upper part of its products' ids, so groups may be added at the end
    // but not moved.
    List<Ptr<ShopRewardGroupData>> groups = Empty;
    List<Ptr<ShopForceOpenCond>> forceOpenConds = Empty;
    Ptr<ShopOpenData> openData;
    Ptr<ShopResetData> resetData;
    // With -1 CalcTotalBuyCount reports 0 whatever has been bought.
    int32_t maxTotalBuyCnt = 0;
    // When null, the count of purchases does not lapse.
    Ptr<PlanSchema> totalBuyCntResetPlan;
    Ptr<PlanSchema> eventPlan;
    int64_t eventDelay = 0;
    int32_t eventBonusRate = 0;
    int32_t maxEventBuyCnt = 0;
    String imageUrl;

    // Needs both the refresh plan's dates and the opening condition to hold; lastOpenTime matters
    // only when the condition is not Always.
    bool IsOpened(int64_t lastOpenTime, int64_t curServerTick) const;
    bool CanRefreshByPlan() const;
    // Gives 0 instead of totalBuyCnt once a new period of totalBuyCntResetPlan has begun since the
    // last change; the stored count is left as it is.
    int32_t CalcTotalBuyCount(int32_t totalBuyCnt, int64_t lastTotalBuyCntChangeTime, int64_t curServerTick) const;

    // ---- a product's id is its place: group, table of the group, product of the table. Nothing stands at ids below 0 ----
    static constexpr int32_t MakeProductId(int32_t groupIdx, int32_t tableIdx, int32_t productIdx) {
        // Group 2, table 1, product 3 gives 2 * 65536 + 1 * 256 + 3 = 131331. Table and product
        // have 8 bits each, so an index of 256 would wrap to 0; groups up to 32767 keep the id
        // from going negative.
        return int32_t(uint32_t(groupIdx) << 16 | (uint32_t(tableIdx) & 0xFF) << 8 | (uint32_t(productIdx) & 0xFF));
    }
    // Shifts without sign: 131331 gives 2, but -1 would give 65535, which is why the look-ups
    // refuse negative ids first.
    static constexpr int32_t GetGroupIdx(int32_t productId) { return int32_t(uint32_t(productId) >> 16); }
    // The mask removes the group's bits: 131331 >> 8 is 513, and 513 & 0xFF is 1.
    static constexpr int32_t GetTableIdx(int32_t productId) { return productId >> 8 & 0xFF; }
    static constexpr int32_t GetProductIdx(int32_t productId) { return productId & 0xFF; }

    // Null for a negative id or a group index outside the table; the table and product parts of
    // the id are not checked.
    const ShopRewardGroupData* FindGroupDataByProductId(int32_t productId) const;
    const RewardGenData* GetRewardGenDataByProductId(int32_t productId) const;
    const ShopRewardGroupData* FindShopRewardGroupData(std::string_view groupKey) const;
    // The index of the first group with this key, or -1.
    int32_t FindShopRewardGroupIdx(std::string_view groupKey) const;
    /// Of the next piece while so many are left: each may cost more than the one before.
    Ptr<GameResourceData> GetPriceByProductId(int32_t productId, int32_t remainedStock, int64_t timestamp,
                                              bool excludeDiscountRate = false) const;
    bool IsValidTimeRange(int32_t productId, int64_t timestamp) const;
    bool IsValidDiscountTimeRange(int32_t productId, int64_t timestamp) const;
    bool CanSelectEquipOps(int32_t productId) const;
    /// The team has come far enough for it.
    bool IsUnlockedProduct(int32_t productId, const TeamSchema& team) const;

    // True when at least one cost is listed; it does not look at how many resets have been made.
    bool CanResetManually() const;
    bool CanResetCntResetByPlan() const;
    /// Null when it costs nothing.
    Ptr<GameResourceData> GetManuallyResetCost(int32_t resetCnt) const;
    /// New goods of all groups. Empty when a group has fewer with a chance than it should show.
    List<Ptr<GameResourceData>> RandomProducts(MersenneTwister& random) const;

    static const RecordType Type;
};

struct MonthlyShopData {
    Ptr<PlanSchema> monthlyPlan;
    List<Ptr<MonthlyShopSlotData>> slotDatas;
    Ptr<AdmobAdUnit> admobAdUnit;

    const MonthlyShopSlotData* FindSlotDataById(int32_t slotId) const;

    static const RecordType Type;
};

// An offer of the cash shop. A row left at its defaults reads as InApp and Crystal, since both
// enums start at 0.
struct CashShopProductData {
    CashShopPurchaseType purchaseType = CashShopPurchaseType();
    CashShopProductType type = CashShopProductType();
    int32_t groupId = 0;
    String productId;
    // Ids by channel, for channels that use another than productId; GetProductId falls back on
    // productId.
    Dict<int32_t, String> productIdMap;
    int32_t reqTeamLevel = 0;
    int64_t beginTime = 0;
    int64_t endTime = 0;
    int32_t maxBuyCnt = 0;
    Ptr<PlanSchema> buyCntResetPlan;
    bool hasDailyReward = false;
    int32_t dailyRewardDuration = 0;
    Ptr<PlanSchema> dailyRewardPlan;
    bool hasGrowReward = false;
    List<Ptr<CashShopGrowRewardData>> growRewards = Empty;
    String dispName;
    String dispDesc1;
    String dispDesc2;
    String dispDesc3;
    String dispDesc4;
    String dispDesc5;
    String dispPrice;
    String iconSpriteName;
    String bannerImageUrl;
    String popupImageUrl;
    int32_t unlockSeasonPassType = 0;
    List<Ptr<RewardGenData>> rewardGens = Empty;
    List<Ptr<RewardGenData>> dailyRewardGens = Empty;
    List<Ptr<MailSubRewardData>> subRewards = Empty;
    int32_t firstBuyBonusRate = 0;
    int32_t defaultBonusRate = 0;
    int32_t accumEventPoint = 0;
    Ptr<AdmobAdUnit> admobAdUnit;

    /// As the channel knows it.
    String GetProductId(int32_t channel) const { return productIdMap.ValueOf(channel, productId); }
    /// Its place among all products: the order in which they are shown.
    int32_t GetIdx() const { return _idx; }
    // To be called once the products are in their final order; until then GetIdx gives 0 for this
    // product.
    void SetIdx(int32_t idx) { _idx = idx; }
    // Not in the field list in ShopRecords.cpp, so it does not come with the data.
    int32_t _idx = 0;

    static const RecordType Type;
};

struct SpecialShopPackageProductData {
    int32_t type = 0;
    int32_t resourceType = 0;
    String cashShopProductId;
    String mainIconSpriteName;
    String dispDesc;
    String dispAmount;

    static const RecordType Type;
};

// Both shop types start at 0, which no ShopType has, so they need to be filled in before they mean
// a shop.
struct SpecialShopExtendProductData {
    int32_t extendedShopType = 0;
    int32_t orgShopType = 0;
    String orgGroupKey;

    static const RecordType Type;
};

// Unlike most type fields, eventType is a bare number here: its field list ties it to no enum.
struct CashShopAccumEventData {
    Ptr<PlanSchema> eventResetPlan;
    List<Ptr<CashShopAccumEventRewardUnitData>> rewardUnits;
    int32_t eventType = 0;
    String imageUrl;

    static const RecordType Type;
};

struct CouponData {
    String type;
    bool isPublic = false;
    String title;
    String msg;
    int64_t startTime = 0;
    int64_t endTime = 0;
    List<Ptr<RewardGenData>> rewardGenDatas;

    static const RecordType Type;
};

struct PromoData {
    int32_t promoType = 0;
    // Searched for, not used as an index: rows may stand in any order, and the first one counts if
    // an id occurs twice.
    int32_t id = 0;
    Ptr<PlanSchema> plan;
    String imageUrl;
    List<int32_t> raceAndCostumeTypes;
    List<String> packageIds;
    Dict<String, String> urlByLanguage;

    static const RecordType Type;
};

// One shelf of a shop. Its times and discount apply to all products whose id carries its index.
struct ShopRewardGroupData {
    String groupKey;
    String iconSpriteName;
    // A table's index is the middle byte of a product id, so only the first 256 can be addressed.
    List<Ptr<ShopProductCandidateTableData>> productCandidateTables = Empty;
    int32_t count = 0;
    int32_t dispBonusAmount = 0;
    int32_t dispPriority = 0;
    // From startTime up to but not including endTime. If either is 0, there is no limit at either
    // end.
    int64_t startTime = 0;
    int64_t endTime = 0;
    // Percent taken off the price: 20 turns 1500 into 1200. Below 1 there is no discount, whatever
    // the times say.
    int32_t discountRate = 0;
    int64_t discountStartTime = 0;
    int64_t discountEndTime = 0;
    bool canSelectEquipOps = false;
    // Made by the constructor, so it is there even when the data leave it out.
    Ptr<ShopRewardGroupUnlockCond> unlockCond;

    ShopRewardGroupData();
    static const RecordType Type;
};

struct ShopForceOpenCond {
    // 0 is CompleteQuest, the only kind, so new conditions need just their quest name.
    int32_t forceOpenCondType = 0;
    String questName;

    static List<Ptr<ShopForceOpenCond>> CreateCompleteQuestConds(const List<String>& questNames);

    static const RecordType Type;
};

struct ShopOpenData {
    // Null counts as always open.
    Ptr<ShopOpenCond> cond;
    // A length of time, added to the last opening; ignored for shops that are always open.
    int64_t openTime = 0;
    int32_t openCnt = 0;
    Ptr<PlanSchema> openCntResetPlan;

    // How the kinds of shops open.
    static Ptr<ShopOpenData> CreateNormalShopOpenData();
    // The same as a normal shop: open at any time within its refresh plan.
    static Ptr<ShopOpenData> CreateInnShopOpenData() { return CreateNormalShopOpenData(); }
    static Ptr<ShopOpenData> CreateGoldShopOpenData() { return CreateNormalShopOpenData(); }
    static Ptr<ShopOpenData> CreateWandererShopOpenData(int32_t chance, int64_t openTime, int32_t openCnt,
                                                        const Ptr<PlanSchema>& openCntResetPlan);

    static const RecordType Type;
};

struct ShopResetData {
    // Has two uses: its start and end dates bound the time the shop is open, and its repeat type
    // decides whether goods are renewed by plan.
    Ptr<PlanSchema> refreshPlan;
    // The cost of each further reset, by the number already made; the last one holds for all later
    // resets.
    List<Ptr<GameResourceData>> manuallyResetCosts;
    // -1 keeps the first cost for every reset.
    int32_t manuallyResetCnt = 0;
    Ptr<PlanSchema> manuallyResetCntResetPlan;

    // How the kinds of shops get new goods. Without a cost there is no reset by hand.
    static Ptr<ShopResetData> CreateNormalShopResetData(const Ptr<PlanSchema>& refreshPlan, const Ptr<GameResourceData>& resetCost);
    static Ptr<ShopResetData> CreateGoldShopResetData(const Ptr<PlanSchema>& refreshPlan, const Ptr<GameResourceData>& resetCost) {
        return CreateNormalShopResetData(refreshPlan, resetCost);
    }
    static Ptr<ShopResetData> CreateInnShopResetData(const Ptr<PlanSchema>& refreshPlan, int32_t resetCnt,
                                                     const Ptr<PlanSchema>& resetCntResetPlan,
                                                     const List<Ptr<GameResourceData>>& resetCosts);
    // Empty, so without costs there is no reset by hand, and without a plan no refresh by plan.
    static Ptr<ShopResetData> CreateWandererShopResetData() { return std::make_shared<ShopResetData>(); }

    static const RecordType Type;
};

struct MonthlyShopSlotData {
    // Order counts: the first table whose time it is wins, and the last also serves when none
    // fits.
    List<Ptr<MonthlyShopSlotRewardTableData>> rewardTables;
    int32_t stock = 0;
    int64_t expireTime = 0;
    int32_t maxResetCountByFree = 0;
    int32_t maxResetCountByAd = 0;
    int32_t maxResetCountByCost = 0;
    List<Ptr<GameResourceData>> resetCosts;
    Ptr<PlanSchema> resetCountResetPlan;
    // A cost id is an index into this list, so entries must keep their places.
    List<Ptr<MonthlyShopSlotSelectiveCostData>> selectiveCosts;

    const MonthlyShopSlotSelectiveCostData* FindSelectiveCostDataByCostId(int32_t costId) const;
    /// The table whose time it is; outside all times the last one.
    const MonthlyShopSlotRewardTableData* FindRewardTableByTick(int64_t curServerTick) const;

    static const RecordType Type;
};

struct CashShopGrowRewardData {
    int32_t idx = 0;
    Ptr<CashShopGrowRewardCondData> condData;
    List<Ptr<RewardGenData>> rewardGens = Empty;

    CashShopGrowRewardData();
    static const RecordType Type;
};

struct MailSubRewardData {
    Ptr<MailSubRewardCondData> condData;
    List<Ptr<RewardGenData>> rewardGens;

    static const RecordType Type;
};

struct CashShopAccumEventRewardUnitData {
    int32_t accumPoint = 0;
    List<Ptr<RewardGenData>> rewardGens;

    static const RecordType Type;
};

// What a team or guild has done in one shop. The counts are as last stored and may belong to a
// period that has ended, so ask the Calc methods for those that count now.
struct ShopSchema {
    String _id = NilId;
    String teamId = NilId;
    String guildId = NilId;
    int32_t type = 0;
    int64_t lastRefreshTime = 0;
    List<Ptr<GameResourceData>> products = Empty;
    int64_t lastOpenTime = 0;
    int64_t lastResetTime = 0;
    // Compared by period, not by age: CalcTotalBuyCount drops the count when this lies in an
    // earlier period than the present.
    int64_t lastTotalBuyCntChangeTime = 0;
    int32_t openCnt = 0;
    int32_t resetCnt = 0;
    int32_t totalBuyCnt = 0;
    int32_t eventBuyCnt = 0;
    int64_t lastEventResetTime = 0;

    Ptr<GameResourceData> GetProductByProductId(int32_t productId) const;
    // What counts now: each has a period of its own.
    int32_t CalcOpenCnt(int64_t curServerTick) const;
    int32_t CalcResetCnt(int64_t curServerTick) const;
    int32_t CalcTotalBuyCnt(int64_t curServerTick) const;

    static const RecordType Type;
};

struct MonthlyShopSchema {
    String teamId;
    List<Ptr<MonthlyShopSlotSchema>> slots;
    int64_t lastRefreshTime = 0;

    // Gives a changeable slot with shared ownership, where FindSlotDataById gives a read-only row.
    Ptr<MonthlyShopSlotSchema> FindSlotById(int32_t slotId) const;

    static const RecordType Type;
};

struct CashShopProductSchema {
    String teamId = NilId;
    String productId = NilId;
    int64_t lastBuyTime = 0;
    int64_t lastBuyCntResetTime = 0;
    int32_t buyCnt = 0;
    int64_t dailyRewardEndTime = 0;
    int64_t lastDailyRewardTime = 0;
    int64_t lastFirstBuyTime = 0;
    List<int32_t> growRewarded;

    static const RecordType Type;
};

struct CashShopAccumEventSchema {
    String teamId = NilId;
    int32_t type = 0;
    int32_t accumPoint = 0;
    List<int32_t> rewarded = Empty;

    static const RecordType Type;
};

struct ShopProductCandidateTableData {
    int32_t chance = 0;
    // A product's index is the lowest byte of its id, so only the first 256 can be addressed.
    List<Ptr<RewardGenData>> products;

    static const RecordType Type;
};

struct ShopRewardGroupUnlockCond {
    // Says which of the fields below matter; 0 is AlwaysUnlock.
    int32_t condType = 0;
    int32_t areaId = 0;
    int32_t race = 0;
    int32_t raidType = 0;
    int32_t level = 0;
    int32_t rank = 0;

    static const RecordType Type;
};

struct ShopOpenCond {
    // 0 is Always; CreateWandererShopOpenData sets Random along with the chance.
    int32_t condType = 0;
    int32_t chance = 0;

    static const RecordType Type;
};

struct MonthlyShopSlotRewardTableData {
    // Its latest time range decides whether this table is the current one.
    Ptr<PlanSchema> plan;
    List<Ptr<MonthlyShopSlotRewardGroupData>> rewardGroups;

    static const RecordType Type;
};

struct MonthlyShopSlotSelectiveCostData {
    Ptr<GameResourceData> cost;
    List<Ptr<Tuple2>> discountChances;

    static const RecordType Type;
};

struct CashShopGrowRewardCondData {
    int32_t condType = 0;
    int32_t var1 = 0;
    int32_t var2 = 0;

    static const RecordType Type;
};

struct MailSubRewardCondData {
    // A bare number that the field list ties to no enum, unlike condType in the conditions above.
    int32_t condType = 0;
    int32_t race = 0;

    static const RecordType Type;
};

struct MonthlyShopSlotSchema {
    int32_t slotId = 0;
    Ptr<GameResourceData> product;
    int32_t resetCntByFree = 0;
    int32_t resetCntByAd = 0;
    int32_t resetCntByCost = 0;
    int64_t lastResetTime = 0;
    List<Ptr<Tuple2>> costDisRates;

    int32_t GetDiscountRateByCostId(int32_t costId) const;  // in percent

    static const RecordType Type;
};

struct MonthlyShopSlotRewardGroupData {
    int32_t chance = 0;
    List<Ptr<RewardGenData>> rewardCandidates;

    static const RecordType Type;
};

}  // namespace game
