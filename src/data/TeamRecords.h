#pragma once

#include "core/RecordBasics.h"
#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"
#include "data/TeamParts.h"

namespace game {

enum class ContinentType : int32_t { None, Asia, Europe, Africa, America, Etc };
const EnumType* EnumNames(const ContinentType*);

class AdventureQuests;
struct CountryIndex;
enum class NamePolicy : int32_t;
enum class ItemCraftType : int32_t;
struct AchievementContSchema;
struct ActorSchema;
struct AdventureSchema;
struct AlchemySchema;
struct BagExtendSchema;
struct CashShopAccumEventSchema;
struct CashShopProductSchema;
struct ChatSchema;
struct ChessActorSchema;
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
struct GotchaData;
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
struct StageData;
struct SurvivalPvpEntrySchema;
struct TeamCampData;
struct TeamPlazaData;
struct TeamPointMaxAmountData;
struct TeamSchema;
struct Tuple2;
struct UnlockSchema;
struct WorldBossEntrySchema;
struct WorldPointData;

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

/// How often a team has bought a point resource.
struct ResourceBuySchema {
    int32_t type = 0;
    int32_t cnt = 0;
    int64_t cntResetTime = 0;
};

/// A company: everything that a player owns. What a new feature keeps with it is a TeamPart of its own, not a member here.
struct TeamSchema : TeamParts {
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

    /// Purchase counters of point resources. Servers don't send them.
    List<Ptr<ResourceBuySchema>> resBuys = Empty;

    /// How far the team has come in the story, as whoever plays or keeps the account knows it: see AdventureQuests::Of. Never sent.
    Ptr<const AdventureQuests> quests;

    // ---- building: server answers carry the records of all their teams side by side ----
    struct ServerBulkDatas;  // account/team/ServerBulkDatas.h
    /// Takes this team's own records out of an answer. What the answer lacks ends empty, or as a beginner has it.
    void SetupServerBulkDatas(const ServerBulkDatas& bulkDatas);
    /// Points are made from the world's description; what the record says of each is laid over them.
    void SetupAdventure(const Ptr<AdventureSchema>& adventure, const List<Ptr<WorldPointData>>& worldPoints);
    bool SetupFlagPvpEntry(const Ptr<FlagPvpEntrySchema>& entry);  // false for an entry of no league
    void SetupSurvivalPvpEntry(const Ptr<SurvivalPvpEntrySchema>& entry) { survivalPvpEntry = entry; }
    // Records of another guild are none of ours.
    void SetupGuild(const Ptr<GuildSchema>& guild);
    void SetupGuildSquares(const List<Ptr<GuildSquareSchema>>& guildSquares);
    void SetupGuildShops(const List<Ptr<ShopSchema>>& guildShops);
    /// Heroes that a stage lends for its battles, in the squad -1. False when it lends none.
    bool SetupPredefinedSquad(const StageData* stageData);
    void ResetPredefinedSquad();

    // ---- heroes and squads; null for what is not there ----
    Ptr<ActorSchema> FindActor(std::string_view uid) const;
    Ptr<ActorSchema> FindActorByRaceType(int32_t raceType) const;
    List<Ptr<ActorSchema>> FindActorsByRaceType(int32_t raceType) const;
    List<Ptr<ActorSchema>> FindActorsByActorIds(const List<String>& actorIds) const;
    /// Without the heroes that a stage lends.
    Ptr<ActorSchema> FindOwnActorByRaceType(int32_t raceType) const;
    int32_t GetOwnActorCount() const;
    int32_t GetPossibleMaxActorGradeByRaceType(int32_t raceType) const;
    void AddActor(const Ptr<ActorSchema>& actor);
    void RemoveActorById(std::string_view actorId);

    Ptr<SquadSchema> GetSquad(int32_t idx) const;
    void AddSquad(const Ptr<SquadSchema>& squad);
    void RemoveSquad(int32_t idx);
    String FindControlActorId(int32_t squadIdx) const;  // empty when there is none
    int32_t GetCurrentFlagPvpDefSquadIdx() const;

    int32_t CalcBattlePowerByActorIds(const List<String>& actorIds, int32_t equipPresetIdx,
                                      const Dict<String, List<int32_t>>* actorBuffOps = nullptr) const;
    int32_t CalcSquadBattlePower(int32_t squadIdx, const Dict<String, List<int32_t>>* actorBuffOps = nullptr) const;
    int32_t CalcSquadBattlePowerOnlyMainActors(int32_t squadIdx, const Dict<String, List<int32_t>>* actorBuffOps = nullptr) const;
    int32_t CalcSquadBattlePowerOnlyBreakIntoActors(int32_t squadIdx, const Dict<String, List<int32_t>>* actorBuffOps = nullptr) const;

    // ---- items: in the bag, or worn by a hero ----
    Ptr<ItemSchema> FindItemById(std::string_view itemId) const;
    Ptr<ItemSchema> FindItemByItemType(int32_t itemType) const;
    void AddItem(const Ptr<ItemSchema>& item);
    /// Out of the bag; what a hero wears stays.
    void RemoveItemById(std::string_view itemId);
    void RemoveMaterials(const List<Ptr<Tuple2>>& typesAndCounts);
    // These count the bag alone.
    int32_t CountItemByItemType(int32_t itemType) const;
    int32_t CountItemByBagId(int32_t bagId) const;
    int32_t GetBagSize(int32_t bagId) const;  // -1: without limit

    // ---- points ----
    /// The stored amount; -1 for what is no point resource. Energy regenerates: see GetCurEnergy.
    int32_t GetGameResourcePoint(GameResourceType type) const;
    /// Null for what is no point resource of the team's own.
    int32_t* PointField(GameResourceType type);
    int32_t GetMaxEnergy() const;
    int32_t GetCurEnergy(int64_t now) const;
    bool IsFullEnergy(int64_t now) const { return GetCurEnergy(now) >= GetMaxEnergy(); }
    int64_t GetRemainedEnergyTime(int64_t now) const;  // until the next point; 0 when full
    Ptr<ResourceBuySchema> GetResourceBuySchema(int32_t resType);

    // ---- achievements and tutorials ----
    Ptr<AchievementContSchema> FindAchievementCont(int32_t type) const;
    int64_t FindAchievementValueById(int32_t aid) const;  // see AchievementContSchemaUtil
    bool IsCompletedAchievement(int32_t aid) const;
    int64_t FindAchievementSetLastResetTime(int32_t setType) const;
    int64_t FindAchievementSetStartTime(int32_t setType) const;
    bool IsClearedTutorial(int32_t id) const { return tutorials.Contains(id); }

    // ---- shops ----
    void SetShop(const Ptr<ShopSchema>& shop);
    Ptr<ShopSchema> FindShopByShopType(int32_t shopType) const;
    Ptr<CashShopProductSchema> FindCashShopProduct(std::string_view productId) const;
    void SetCashShopProduct(const Ptr<CashShopProductSchema>& src);

    // ---- friends, mail and notices ----
    Ptr<FriendSchema> FindFriend(std::string_view teamId) const;
    Ptr<FriendSchema> FindInviter(std::string_view teamId) const;
    void AddFriend(const Ptr<FriendSchema>& who);
    void RemoveFriend(std::string_view teamId);
    void RemoveInviter(std::string_view teamId);
    void RemoveAllInvalidInviters();  // those who are friends by now

    Ptr<MailSchema> FindMailByKey(std::string_view key) const;
    Ptr<MailSchema> FindGuildMailByKey(std::string_view key) const;
    void AddNewMails(const List<Ptr<MailSchema>>& newMails);
    void AddNewGuildMails(const List<Ptr<MailSchema>>& newMails);
    void RemoveOldMails(int64_t now);
    void RemoveOldGuildMails(int64_t now);
    void RemoveNoticeMails();
    Ptr<GameNoticeSchema> FindGameNoticeById(std::string_view id) const;
    int32_t FindGameNoticeIndexById(std::string_view id) const;
    void AddNewGameNotices(const List<Ptr<GameNoticeSchema>>& notices);  // one sent again takes the old one's place, at the end
    void RemoveOldGameNotices(int64_t now);

    // ---- missions ----
    Ptr<MissionSetSchema> GetMissionSet(int32_t missionSetType);  // made when missing, as are the next ones
    Ptr<MissionSchema> GetMission(int32_t missionType);
    Ptr<RaidSchema> GetRaid();
    Ptr<ManorDefenseSchema> GetManorDefense();
    List<Ptr<MedalSchema>>& GetMedals();
    Ptr<ExpeditionSchema> GetExpedition(int64_t uid) const;
    /// A count from an earlier period doesn't count. `zeroIfClosed`: 0 outside the mission's hours.
    static int32_t GetRemainedMissionBattleCnt(const MissionSchema& mission, int64_t now, bool zeroIfClosed);
    static int32_t GetRemainedMissionSetBattleCnt(const MissionSetSchema& set, int64_t now);

    // ---- gacha ----
    int64_t FindGotchaLastPickTimeById(int32_t gotchaId) const;
    int32_t FindGotchaFreePickCnt(const GotchaData& gotchaData, int64_t now) const;
    Ptr<GotchaItemPickSchema> FindGotchaItemPick(int32_t gotchaId) const;

    // ---- crafts and the alchemy workshop ----
    Ptr<ItemCraftSchema> FindCraftSchema(int32_t itemType) const;
    int32_t GetCraftLevel(ItemCraftType craftType) const;
    Ptr<AlchemySchema> FindAlchemySchema(int32_t slotIdx) const;
    List<Ptr<AlchemySchema>> FindAlchemySchemaList(int32_t gameResourceType, int32_t itemType) const;
    String GetAlchemySlotActorId(int32_t slotIdx, int32_t idx) const;
    int32_t GetAssignedAlchemySlotIdx(int32_t race) const;  // -1: none
    int32_t GetAlchemyRewardCount(int32_t slotIdx, int64_t now) const;

    // ---- one record of each kind ----
    Ptr<SpecialQuestPackSchema> FindSpecialQuestPackSchema(int32_t type) const;
    Ptr<SpecialQuestMatrixSchema> FindSpecialQuestMatrixSchema(int32_t matrixId) const;
    Ptr<FlagPvpEntrySchema> FindFlagPvpEntry(int32_t type) const;
    Ptr<SpecialDailyRewardSchema> FindSpecialDailyRewardSchema(int32_t type) const;
    Ptr<SpecialGrowRewardSchema> FindSpecialGrowRewardSchema(int32_t type) const;
    Ptr<MiniGameSchema> FindMiniGameSchema(int32_t type) const;
    Ptr<HuntersNotebookSchema> GetHuntersNoteBook(int32_t type) const;
    Ptr<JumpingEventSchema> FindJumpingEventSchema(int32_t type) const;
    Ptr<SeasonPassSchema> FindSeasonPass(int32_t type) const;
    Ptr<WorldBossEntrySchema> FindWorldBossEntry(int32_t season) const;
    Ptr<DailyAchievementEventSchema> FindDailyAchievementEvent(int32_t setType) const;
    Ptr<ChessActorSchema> FindChessActorByRaceType(int32_t raceType) const;
    void AddNewChessActor(int32_t raceType, int32_t level, int32_t cardNum);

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

    // What a squad is for shows in its index; ranges include both ends. SquadSchemaUtil tells.
    static constexpr int32_t PredefinedSquadIdx = -1, MainSquadIdx = 0, MainSquad1Idx = 1, MainSquad5Idx = 5;
    static constexpr int32_t FlagPvpDefXSquadIdx = 10, FlagPvpAtk1SquadIdx = 11, FlagPvpAtk2SquadIdx = 12, FlagPvpAtk3SquadIdx = 13,
                             FlagPvpDef1SquadIdx = 14, FlagPvpDef2SquadIdx = 15, FlagPvpDef3SquadIdx = 16;
    static constexpr int32_t FlagPvpGrandSquad1Idx = 20, FlagPvpGrandSquad2Idx = 21, FlagPvpGrandSquad3Idx = 22;
    static constexpr int32_t RepeatSquadIdx = 60, TournamentSquadIdx = 70, SurvivalPvpAtkSquadIdx = 80, SurvivalPvpDefSquadIdx = 81,
                             SurvivalPvpOpponentSquadIdx = 82, GuildWarBattleSquadIdx = 90, SoloLowMissionSquadIdx = 100,
                             SoloHighMissionSquadIdx = 101;
    static constexpr int32_t MissionSquadIdx_Begin = 10000, MissionSquadIdx_End = 19999;
    static constexpr int32_t CustomMainSquadIdx_Begin = 20000, CustomMainSquadIdx_End = 29999;
    static constexpr int32_t MissionMultiSqudIdx_Begin = 100000, MissionMultiSqudIdx_End = 199999;
    static constexpr int32_t AwakeningBattleMainSquadIdx_Begin = 1000000, AwakeningBattleMainSquadIdx_End = 1999999;
    static constexpr int32_t ManorDefenseBatleSquadIdx_Begin = 2000000, ManorDefenseBatleSquadIdx_End = 2999999;
    static constexpr int32_t StageDependentMainSquadIdx_Begin = 100000000, StageDependentMainSquadIdx_End = 199999999;

    Ptr<SquadSlotSchema> FindSquadSlotByActorId(std::string_view actorId) const;
    /// Places without a hero stand on no cell.
    Ptr<SquadSlotSchema> FindSquadSlotByGridXY(int32_t gridX, int32_t gridY) const;
    int32_t GetSquadSlotOrderByActorId(std::string_view actorId) const;  // -1: not in the squad
    /// A hero has one place; any number may be empty.
    void AddSquadSlotSchema(const Ptr<SquadSlotSchema>& slot);
    int32_t GetActorNum() const;
    Ptr<SquadSlotSchema> GetControlActor() const;
    bool IsControlActor(std::string_view actorId) const;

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

    // In the language of that code, else as it stands.
    const String& GetTitle(std::string_view code) const;
    const String& GetMsg(std::string_view code) const;
    /// With what only some teams get.
    List<Ptr<RewardGenData>> GetGainableRewardGens(const TeamSchema& team) const;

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

    // In the language of that code, else as it stands.
    const String& GetTitle(std::string_view code) const;
    const String& GetMsg(std::string_view code) const;
    bool IsActive(int64_t serverTick) const { return state == 1 && serverTick >= startDate; }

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

    // Shouts are free while there are tickets. Each of these first adds what has been charged meanwhile.
    int32_t GetFreeShoutTicket(int64_t serverTick);
    int32_t UseFreeShoutTicket(int64_t serverTick);  // what is left
    bool IsFreeShoutTicketCharging(int64_t serverTick);
    int64_t GetFreeShoutTicketChargeElapsed(int64_t serverTick);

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

    static constexpr int32_t InvalidGridPos = 99;

    bool IsEmpty() const { return actorId == NilId; }
    int32_t GridX() const { return xy & 0xFFFF; }
    int32_t GridY() const { return int32_t(uint32_t(xy) >> 16); }
    void SetGridXY(int32_t gridX, int32_t gridY) { xy = int32_t(uint32_t(gridY) << 16 | uint32_t(gridX)); }
    void ResetGridXY() { SetGridXY(InvalidGridPos, InvalidGridPos); }

    static const RecordType Type;
};

}  // namespace game
