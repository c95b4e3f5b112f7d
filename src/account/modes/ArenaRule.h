#pragma once

#include "data/ArenaRecords.h"
#include "data/StageRecords.h"

namespace game {

enum class ClearConditionType : int32_t { Score, KillBoss, KillHero };

/// All that holds in one arena game. It is never sent: every party works it out from the game's type, its boss and its seed
/// (ArenaBalanceData::GetRule), and all must come to the same. Times are in milliseconds. Points are copies of the data's.
struct ArenaRule {
    int32_t gameType = 0;  // see GameType
    int32_t stageId = 0;
    String levelName;
    int32_t customLayoutId = 0;
    int32_t startDelay = 0;
    int32_t gameDuration = 0;  // from the end of the start delay
    int32_t prepareDuration = 0;
    int32_t winScore = 0;  // below 1: nobody wins by score
    ClearConditionType clearCondition = ClearConditionType::Score;
    int32_t maxEntryNum = 0;
    int32_t maxSubActorNum = 0;  // heroes that one may add; negative: only who opened the game adds them, in free places
    int32_t reqEntryNum = 0;
    int32_t killScore = 0;
    float killHpRecoveryRate = 0;
    int32_t multiKillTimeout = 0;
    bool useMatchMaking = false;
    bool checkReceipt = false;
    int32_t revivePosType = 0;  // Arena_RevivePositionType
    int32_t reviveType = 0;     // Arena_ReviveType
    int32_t reviveDuration = 0;
    int32_t botAutoReviveDelay = 0;
    int32_t freeReviveCount = 0;
    int32_t maxReviveCount = 0;
    int32_t round = 0;  // 0: a single game
    int32_t roundStartDelay = 0;
    int32_t roundDuration = 0;
    bool allowSameHero = false;
    bool allowSameRole = false;
    bool fillBot = false;
    bool isPvp = false;
    int32_t escapePenaltyDuration = 0;
    bool canUseMyHeroBot = false;
    bool canUseUserBot = false;
    float remainTimeBonusScoreFactor = 0;
    float suggesstedBpFactor = 1;
    int32_t fixedSuggestedBp = 0;  // 0: worked out
    bool useFogOfWar = false;
    int32_t clearScore = 0;
    int32_t defaultMmr = 0;
    Ptr<SquadConstraint> squadConstraint = std::make_shared<SquadConstraint>();
    Ptr<ActorParameterTableData> actorParameterTable;
    List<int32_t> levelUpExpTable = Empty;
    float levelUpRecoveryHpRatio = 0;
    List<Ptr<HeroBuffData>> heroBuffs = Empty;
    List<Ptr<KillBuffData>> multiKillBonus = Empty;
    List<Ptr<SpawnPointData>> spawnPoints = Empty;
    List<Ptr<StartPointData>> startPoints = Empty;
    List<Ptr<CapturePointData>> capturePoints = Empty;
    List<Ptr<WarpPointData>> warpPoints = Empty;
    List<Ptr<DamageAreaData>> damageAreas = Empty;
    List<Ptr<StageTriggerData>> triggers = Empty;
    List<Ptr<SetActorAIPointData>> setActorAIPoints = Empty;
    List<Ptr<GameResourceData>> costs = Empty;
    List<Ptr<ArenaBonusScoreData>> bonusScores = Empty;
    List<Ptr<ArenaSupplyData>> supplies = Empty;
    List<Ptr<ArenaStrongPointData>> strongPoints = Empty;

    // The first that fits; null when none does.
    const SpawnPointData* GetBossSpawnPoint() const;
    int32_t GetBossRaceType() const;  // 0: no boss
    const GameResourceData* GetRequireCost(GameResourceType resType) const;
    const CapturePointData* GetCapturePoint(std::string_view pointName) const;
    const StartPointData* GetStartPoint(int32_t flagType) const;
    const SpawnPointData* GetSpawnPoint(int32_t guid) const;
    const SpawnPointData* GetSpawnPointByName(std::string_view name) const;
    bool HasSquadConstraint() const;
    /// To leave a level that heroes reach in the game.
    int32_t GetExp(int32_t level) const { return levelUpExpTable.ValueAt(level); }
};

struct ArenaRuleUtil {
    /// Null without a row for the degree. `randBoss` is the boss's race; the seed decides the rest of the company.
    static Ptr<ArenaRule> CreateRule(const RaidCardData& source, int32_t degree, int32_t randBoss, int32_t randSeed);
    static Ptr<ArenaRule> CreateRule(const DuelData& source);
    static Ptr<ArenaRule> CreateRule(const DominionData& source);
    /// Null when the season has no such difficulty.
    static Ptr<ArenaRule> CreateRule(const WorldBossData& source, int32_t difficulty);
};

}  // namespace game
