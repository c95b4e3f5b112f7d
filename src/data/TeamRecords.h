#pragma once

#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"
#include "data/RecordBasics.h"

namespace game {

enum class ContinentType : int32_t { None, Asia, Europe, Africa, America, Etc };
const EnumType* EnumNames(const ContinentType*);

struct CountryIndex;
enum class NamePolicy : int32_t;
struct AchievementContSchema;
struct ActorSchema;
struct AdventureSchema;
struct AlchemySchema;
struct BagExtendSchema;
struct CashShopAccumEventSchema;
struct CashShopProductSchema;
struct ChatSchema;
struct ChessSchema;
struct CountryData;
struct DailyAchievementEventSchema;
struct DominionSchema;
struct DuelSchema;
struct ExpTableData;
struct ExpeditionSchema;
struct FlagPvpEntrySchema;
struct FriendCommonRewardRewardSchema;
struct FriendSchema;
struct GameNoticeSchema;
struct GotchaItemPickSchema;
struct GuildInvitationSchema;
struct GuildSchema;
struct GuildSquareSchema;
struct HuntersNotebookSchema;
struct InnSchema;
struct ItemCraftSchema;
struct ItemSchema;
struct JumpingEventSchema;
struct LocalizedMsgSchema;
struct MailSchema;
struct MailSubRewardData;
struct ManorDefenseSchema;
struct MedalSchema;
struct MiniGameSchema;
struct MissionSchema;
struct MissionSetSchema;
struct MonthlyShopSchema;
struct PlanSchema;
struct RaidSchema;
struct RewardGenData;
struct RozoSupportSchema;
struct SeasonPassSchema;
struct ShopSchema;
struct SpecialDailyRewardSchema;
struct SpecialGrowRewardSchema;
struct SpecialQuestMatrixSchema;
struct SpecialQuestPackSchema;
struct SquadSchema;
struct SquadSlotSchema;
struct SurvivalPvpEntrySchema;
struct TeamCampData;
struct TeamPlazaData;
struct TeamPointMaxAmountData;
struct TeamSchema;
struct Tuple2;
struct UnlockSchema;
struct WorldBossEntrySchema;

struct TeamBalanceData : BalanceData {
    int32_t maxLevel = 0;
    Ptr<ExpTableData> expTableData;
    int32_t maxCookLevel = 0;
    Ptr<ExpTableData> cookExpTableData;
    int32_t maxAlcLevel = 0;
    Ptr<ExpTableData> alcExpTableData;
    int32_t maxEnergyIncPerLevel = 0;
    int32_t maxEnergyBase = 0;
    int32_t maxEnergyLimit = 0;
    int32_t rechargeEnergyTime = 0;
    List<Ptr<Tuple2>> energyRechargeAmountByLevelUp = Empty;
    int32_t minTeamNameLengthNarrow = 0;
    int32_t maxTeamNameLengthNarrow = 0;
    int32_t minTeamNameLengthWide = 0;
    int32_t maxTeamNameLengthWide = 0;
    int32_t minTeamDescLength = 0;
    int32_t maxTeamDescLength = 0;
    int32_t teamNameChangeCrystalCost = 0;
    int32_t defaultMaxActorNumInSquad = 0;
    List<Ptr<Tuple2>> minActorNumInSquads = Empty;
    List<Ptr<Tuple2>> maxActorNumInSquads = Empty;
    int32_t soloHighMissionDegree = 0;
    Ptr<TeamSchema> initialTeamData;
    int32_t maxFriendIncLevelSpan = 0;
    int32_t maxFriendIncLevelAmt = 0;
    int32_t maxFriendBase = 0;
    int32_t maxFriendLimit = 0;
    Ptr<PlanSchema> friendshipSendResetPlan;
    List<Ptr<RewardGenData>> rewardGensForFriendship;
    int32_t maxFriendCommonRewardCount = 0;
    int32_t getFriendCommonRewardDelay = 0;
    int32_t maxInviterNum = 0;
    int32_t recommendFriendLowerRaidDegreeRange = 0;
    int32_t recommendFriendUpperRaidDegreeRange = 0;
    int64_t recommendFriendActiveTimeDuration = 0;
    int32_t recommendFriendNum = 0;
    int64_t recommendFriendRefreshInterval = 0;
    int64_t removeFriendDelay = 0;
    int64_t autoRemoveFriendDelay = 0;
    Ptr<PlanSchema> dailyLoginResetPlan;
    Ptr<PlanSchema> teamCreateNumResetPlan;
    int32_t maxTeamCreateNum = 0;
    List<Ptr<TeamPointMaxAmountData>> pointMaxAmountDatas = Empty;
    List<Ptr<TeamCampData>> teamCampDatas = Empty;
    List<Ptr<TeamPlazaData>> teamPlazaDatas = Empty;
    List<String> defaultTeamDescKeys = Empty;
    List<Ptr<CountryData>> countryDatas = Empty;

    TeamBalanceData();
    static const RecordType Type;

    struct CalcEnergyResult {
        int32_t newEnergy;
        int64_t newLastEnergyTime;
        int32_t energyDeltaByTime, energyDeltaByInc, energyDeltaByLevelUp;
    };

    int32_t CalcMaxExp(int32_t teamLevel) const;
    int32_t CalcMaxEnergy(int32_t teamLevel) const;
    int32_t CalcEnergyRechargeAmountByLevelUp(int32_t from, int32_t to) const;
    /// Time recharges up to the cap; rewards and risen levels go beyond it. `incFirst`: the increment came before the time did.
    CalcEnergyResult CalcEnergy(int32_t oldLevel, int32_t curLevel, int32_t energy, int64_t lastEnergyTime, int64_t currentServerTick,
                                int32_t incEnergy, bool incFirst) const;
    int32_t CalcMaxFriendNum(int32_t teamLevel) const;
    /// INT32_MAX: as many as one likes.
    int32_t GetMaxGameResourcePointAmount(GameResourceType type) const;
    /// Null outside seasons.
    const TeamCampData* GetTeamCampData(int64_t timestamp) const;
    Tuple2 GetTeamNameLengthRange(NamePolicy policy) const;
    /// By name; null for a continent without countries.
    const List<const CountryData*>* GetCountryDatasByContinent(ContinentType continent) const;
    /// The country "NIL" stands for all that are not listed.
    const CountryData* GetCountryDataByCode(std::string_view code) const;
    /// Builds what look-ups use. Throws when two countries have one code.
    void PostProcess();

private:
    const CountryIndex& Index() const;
    Cached<CountryIndex> index;
};

struct TeamSchema {
    String _id = NilId;
    int64_t createdTime = 0;
    int64_t deletedAt = 0;
    int32_t nameChangeCnt = 0;
    String name = Empty;
    String nameNo = Empty;
    String desc = Empty;
    String country = Empty;
    int64_t lastActiveTime = 0;
    int32_t progress = 0;
    bool isAI = false;
    String repActorId = NilId;
    String repPetId = NilId;
    int32_t curRozoCos = 0;
    int32_t curRozoPet = 0;
    int32_t level = 0;
    int32_t exp = 0;
    int32_t cookLevel = 0;
    int32_t cookExp = 0;
    int32_t alcLevel = 0;
    int32_t alcExp = 0;
    int32_t energy = 0;
    int64_t lastEnergyTime = 0;
    int32_t gold = 0;
    int32_t crystal = 0;
    int32_t mileage = 0;
    int32_t honor = 0;
    int32_t guildCoin = 0;
    int32_t bossCoin = 0;
    int32_t raidCoin = 0;
    int32_t costumeCoin = 0;
    int32_t gloryCoin = 0;
    int32_t gotchaCoin = 0;
    int32_t petCoin = 0;
    int32_t chessFreeCoin = 0;
    int32_t chessPaidCoin = 0;
    int32_t chessToken = 0;
    List<Ptr<ActorSchema>> actors = Empty;
    List<Ptr<SquadSchema>> squads = Empty;
    List<Ptr<ItemSchema>> items = Empty;
    List<Ptr<MailSchema>> mails = Empty;
    List<Ptr<MailSchema>> guildMails = Empty;
    List<Ptr<GameNoticeSchema>> gameNotices = Empty;
    List<Ptr<MissionSetSchema>> missionSets = Empty;
    List<Ptr<MissionSchema>> missions = Empty;
    List<Ptr<ExpeditionSchema>> expeditions = Empty;
    List<int32_t> achievementSets = Empty;
    List<Ptr<AchievementContSchema>> achievementConts = Empty;
    List<Ptr<UnlockSchema>> forceUnlocks = Empty;
    Ptr<AdventureSchema> adventure;
    Ptr<RaidSchema> raid;
    List<Ptr<ShopSchema>> shops = Empty;
    Ptr<MonthlyShopSchema> monthlyShop;
    List<Ptr<FriendSchema>> friends = Empty;
    List<Ptr<FriendSchema>> inviters = Empty;
    List<int32_t> tutorials = Empty;
    List<Ptr<FlagPvpEntrySchema>> flagPvpEntries = Empty;
    Ptr<SurvivalPvpEntrySchema> survivalPvpEntry;
    int32_t dailyRewardCnt = 0;
    int64_t dailyRewardTime = 0;
    int64_t dailyLoginTime = 0;
    List<int32_t> gotchas = Empty;
    Ptr<InnSchema> inn;
    List<Ptr<BagExtendSchema>> bagExtendCnts = Empty;
    List<Ptr<ItemCraftSchema>> crafts = Empty;
    List<Ptr<AlchemySchema>> alchemies = Empty;
    Ptr<RozoSupportSchema> support;
    List<Ptr<SpecialQuestPackSchema>> specialQuestPacks = Empty;
    List<Ptr<SpecialQuestMatrixSchema>> specialQuestMatrices = Empty;
    List<int32_t> costumes = Empty;
    List<Ptr<CashShopProductSchema>> cashShopProducts = Empty;
    String guildId;
    String guildApplId;
    List<Ptr<GuildInvitationSchema>> guildInv;
    int64_t guildJoinAllowTime = 0;
    Ptr<DuelSchema> duel;
    Ptr<DominionSchema> dominion;
    List<Ptr<SpecialDailyRewardSchema>> spDailyRewards = Empty;
    List<Ptr<SpecialGrowRewardSchema>> spGrowRewards = Empty;
    Ptr<CashShopAccumEventSchema> cashShopAccumEvent;
    List<Ptr<MiniGameSchema>> miniGames = Empty;
    int64_t lastActorRankPostTime = 0;
    bool hideActorRankDetail = false;
    int32_t oldHelpCnt = 0;
    Ptr<GuildSchema> guild;
    List<Ptr<GuildSquareSchema>> guildSquares = Empty;
    List<Ptr<ShopSchema>> guildShops = Empty;
    Ptr<ManorDefenseSchema> manorDefense;
    Ptr<ChatSchema> chat;
    List<Ptr<WorldBossEntrySchema>> worldBossEntries = Empty;
    bool isCashShopBlocked = false;
    List<Ptr<HuntersNotebookSchema>> huntersNotebooks = Empty;
    int32_t cashShopAgreementState = 0;
    List<Ptr<MedalSchema>> medals = Empty;
    List<Ptr<GotchaItemPickSchema>> gotchaPicks = Empty;
    List<Ptr<FriendCommonRewardRewardSchema>> friendCommonRewardRewards = Empty;
    Ptr<ChessSchema> chess;
    List<Ptr<SeasonPassSchema>> seasonPasses = Empty;
    List<Ptr<JumpingEventSchema>> jumpingEvents = Empty;
    List<Ptr<DailyAchievementEventSchema>> dailyAchievementEvents = Empty;

    static const RecordType Type;
};

struct TeamPointMaxAmountData {
    int32_t pointType = 0;
    int32_t maxAmount = 0;

    static const RecordType Type;
};

struct TeamCampData {
    int64_t startTime = 0;
    int64_t endTime = 0;
    String sceneName;
    String bgmPath;

    static const RecordType Type;
};

struct TeamPlazaData {
    int64_t startTime = 0;
    int64_t endTime = 0;
    String sceneName;

    static const RecordType Type;
};

struct CountryData {
    String code;
    String name;
    ContinentType continent = ContinentType();

    static const RecordType Type;
};

struct SquadSchema {
    String _id = NilId;
    String teamId = NilId;
    int32_t idx = 0;
    List<Ptr<SquadSlotSchema>> slots = Empty;
    List<String> breakIntoSlots = Empty;
    bool active = false;

    static const RecordType Type;
};

struct MailSchema {
    String _id = NilId;
    String teamId = NilId;
    String guildId = NilId;
    String sender = Empty;
    String title = Empty;
    String msg = Empty;
    List<Ptr<LocalizedMsgSchema>> locals;
    String tag = Empty;
    int64_t expire = 0;
    List<Ptr<RewardGenData>> rewardGens = Empty;
    List<Ptr<MailSubRewardData>> subRewards = Empty;
    int32_t analyticsActionType = 0;

    static const RecordType Type;
};

struct GameNoticeSchema {
    String _id = NilId;
    int32_t order = 0;
    int32_t state = 0;
    bool open = false;
    String title = Empty;
    String msg = Empty;
    List<Ptr<LocalizedMsgSchema>> locals;
    int64_t startDate = 0;
    int64_t endDate = 0;
    int64_t lastUpdateTime = 0;
    int64_t lastNotifyTime = 0;

    static const RecordType Type;
};

struct FriendSchema {
    String id = NilId;
    int64_t time = 0;
    int64_t lastFriendshipSendTime = 0;

    static const RecordType Type;
};

struct BagExtendSchema {
    int32_t bagId = 0;
    int32_t cnt = 0;

    static const RecordType Type;
};

struct ChatSchema {
    String teamId = NilId;
    int32_t freeShoutTicketCount = 0;
    int64_t freeShoutTicketChargeStartTime = 0;
    String paidShoutToken = Empty;
    int32_t paidShoutStep = 0;

    static const RecordType Type;
};

struct FriendCommonRewardRewardSchema {
    String id;
    String friendId;
    int32_t gameType = 0;
    int64_t expireTime = 0;

    static const RecordType Type;
};

struct SquadSlotSchema {
    String actorId = NilId;
    bool isControlActor = false;
    int32_t aiAggressionTactics = 5;
    int32_t aiTargetTactics = 5;
    int32_t xy = 0;

    static const RecordType Type;
};

}  // namespace game
