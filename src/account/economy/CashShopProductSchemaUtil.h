#pragma once

#include "account/economy/Deal.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"

namespace game {

/// The message of a mail that delivers what was bought, as JSON.
struct CashShopRewardMailData {
    static constexpr const char *Title = "$CashShopReward", *Tag = "CashShopProduct";
    String productId;
    bool isDailyReward = false;
    int32_t day = 0;
    bool isGrowReward = false;
    int32_t rewardIdx = 0;

    /// Null when the mail is none of these, or its message can't be read.
    static Ptr<CashShopRewardMailData> Of(const MailSchema& mail);
    static const RecordType Type;
};

/// Whether a team can buy a product now, or why not.
enum class CashShopSaleState {
    Ok,
    NoProductData,
    Preparing,
    Expired,
    BlockedInGroup,
    NotEndDailyReward,  // what was bought still pays, day by day
    NotEnoughBuyCnt,
    NotEndGrowReward,  // what was bought still pays, as the team grows
    AlreadyBoughtGrowReward
};

/// What may be bought for money now, and what comes of it. A product without data is neither on sale yet nor any longer.
class CashShopProductSchemaUtil {
public:
    static CashShopSaleState GetSaleState(std::string_view productId, const TeamSchema& team, int64_t timestamp);
    static bool IsProductPreparing(std::string_view productId, int64_t timestamp);
    static bool IsProductExpired(std::string_view productId, int64_t timestamp);
    static bool HasDailyReward(std::string_view productId);
    static bool HasGrowReward(std::string_view productId);

    /// Whether another one may be bought. Then the last two are those of the running period.
    static bool CheckBuyCnt(std::string_view productId, int64_t timestamp, int64_t lastBuyTime, int64_t& lastBuyCntResetTime,
                            int32_t& buyCnt);
    /// Another product of its group that the team has still runs.
    static bool IsBlockedInGroup(std::string_view productId, int64_t timestamp, const List<Ptr<CashShopProductSchema>>& products);
    static bool HasFirstBuyBonus(std::string_view productId, int64_t timestamp, int64_t lastFirstBuyTime);
    /// How much longer the product earns more mileage; 0: it doesn't.
    static int64_t GetMileageBonusTime(std::string_view productId, int64_t timestamp);
    static bool HasMileageBonus(std::string_view productId, int64_t timestamp) { return GetMileageBonusTime(productId, timestamp) > 0; }

    /// When the next product comes or goes, or purchases bring more or less than now.
    static int64_t GetNextChange(int64_t timestamp);

    /// What a purchase gives now: more amber by the product's own bonuses, and more mileage while that event runs.
    static List<Ptr<RewardGenData>> BuildRewardGenDatasThatIsAppliedCashShopEvent(std::string_view productId,
                                                                                  const List<Ptr<RewardGenData>>& sources,
                                                                                  int64_t timestamp, int64_t lastFirstBuyTime);

    struct DailyRewardTimes {
        int64_t dailyRewardEndTime, lastDailyRewardTime;
    };
    static DailyRewardTimes CalcDailyRewardTimes(std::string_view productId, int64_t timestamp);
    static const CashShopGrowRewardData* GetGrowRewardData(std::string_view productId, int32_t rewardIdx);
    static List<Ptr<RewardGenData>> GetGrowRewardGens(std::string_view productId, int32_t rewardIdx);  // null for an unknown step

    /// How many cards of a hero of the buyer's choice are in it; 0: none.
    static int32_t GetActorCardWildCardCount(std::string_view productId);
    static bool HasActorCardWildCard(std::string_view productId) { return GetActorCardWildCardCount(productId) > 0; }
    static bool DoesSupportActorRaceTypeForActorCardWildCard(int32_t raceType);

    // Null for an unknown product, and when cards are to be chosen but not of a hero that can be.
    static Ptr<MailSchema> MakeRewardsMail(std::string_view productId, int32_t actorCardRaceType);
    static Ptr<MailSchema> MakeDailyRewardsMail(std::string_view productId, int32_t day, int64_t timestamp);
    static Ptr<MailSchema> MakeGrowRewardsMail(std::string_view productId, int32_t rewardIdx);
    /// Only money that is looked for at once. Such a letter needn't be opened by hand.
    static bool IsPlainMoney(const MailSchema& mail);
    /// Of a package that brings nothing else, now or later: it is never looked for among the letters.
    static bool GoesIntoPurse(std::string_view productId);
};

/// Points that purchases add up to while the event runs, and what they are worth.
class CashShopAccumEventSchemaUtil {
public:
    /// Each period adds up anew. Both sides see to it before a purchase, and when the player comes home.
    static void Renew(TeamSchema& team, int64_t timestamp);
    /// What a period that is over would still have given: the next Renew forgets it.
    static List<Ptr<RewardGenData>> LeftBehind(const TeamSchema& team, int64_t timestamp);
    /// Adds a purchase's points. False when they don't count.
    static bool ApplyCashShopAccumEvent(std::string_view productId, int64_t timestamp, int32_t& accumPoint);
    /// Null when nothing is given at exactly so many points.
    static List<Ptr<GameResourceData>> MakeRewards(int32_t accumPoint, int32_t randSeed);
    static bool HasRewardsToGet(const CashShopAccumEventSchema& schema, int64_t curServerTick);
    /// The event runs, and the gift at exactly so many points waits.
    static bool CanTake(const CashShopAccumEventSchema& schema, int32_t accumPoint, int64_t curServerTick);
    static Deal Take(CashShopAccumEventSchema& schema, int32_t accumPoint);
    static bool IsCompleteAllUnit(const CashShopAccumEventSchema& schema);
};

}  // namespace game
