/*
 * Turns the data of a raid, duel, dominion or world boss into one flat rule for a single game.
 * GetRule splits the game type into category, sub type and difficulty, finds the row and hands it
 * to the matching CreateRule, which copies the settings and clones the points so that later
 * changes stay with the rule. The random choices of a raid come from the given seed alone, so
 * equal arguments over equal data give an equal rule. The suggested battle power is read from such
 * a rule, either as a fixed value or worked out from its boss.
 */
#include "account/modes/ArenaRule.h"

#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/GameType.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "engine/base/Log.h"
#include "engine/record/Copy.h"

namespace game {
namespace {

// Appends clones and drops null rows, so loops over a rule's lists need no null check for the
// rows. The target is not cleared first.
template <class T>
void CopyTo(List<Ptr<T>>& to, const List<Ptr<T>>& from) {
    for (const Ptr<T>& row : from)
        if (row) to.push_back(Clone(*row));
}

// Sets only x, the part that CalcSuggestedBattlePower reads as the level.
Ptr<Tuple2> Level(int32_t level) {
    const auto range = std::make_shared<Tuple2>();
    range->x = level;
    return range;
}

/// Any element, drawn by a generator of its own; null when there is none.
template <class T>
const T* Pick(const List<T>& from, int32_t seed) {
    // The generator is made anew from the seed, so the result does not depend on how many draws
    // came before: the same seed over a list of the same length gives the same index. The check
    // for an empty list must come first, or the upper bound would be -1.
    return from.empty() ? nullptr : &from[size_t(MersenneTwister(seed).Next(0, int32_t(from.size()) - 1))];
}
// Adding as unsigned avoids signed overflow, which is undefined: 2147483647 + 1 becomes
// -2147483648.
int32_t Sum(int32_t a, int64_t b) { return int32_t(uint32_t(a) + uint32_t(b)); }  // seeds wrap

/// Who comes to the boss's help at one point: one unit for each of its phases.
void AddSlaves(SpawnPointData& point, const RaidCardDegreeData& degree, size_t phases, int32_t randSeed, size_t position) {
    point.spawnCount = -1;
    for (size_t i = 0; i < phases; ++i) {
        // The choice between the two sets leaves out the position, so at a given phase all helper
        // points of a level agree on it. The seed for the unit adds the position, so the points
        // can still differ: with seed 100, phase 1 and position 3 the set is chosen by 101 and the
        // unit by 104.
        const bool slave = MersenneTwister(Sum(randSeed, int64_t(i))).Next(0, 100) < 51;
        const int32_t seed = Sum(randSeed, int64_t(i + position));
        const Ptr<SpawnUnitData>* unit = Pick(slave ? degree.slaveSet : degree.midBossSet, seed);
        // An empty set or a null entry costs only this phase its unit. The later phases go on, and
        // the point then has fewer units than there are phases.
        if (!unit || !*unit) {
            LogError(std::string("failed to get ") + (slave ? "slave" : "midboss") + " spawn unit. Seed:" + std::to_string(seed));
            continue;
        }
        point.spawnUnits.push_back(Clone(**unit));
        // The level is written to the clone, as the drawn unit belongs to the card's data and may
        // be drawn again.
        point.spawnUnits.back()->level = Level(degree.slaveLevel);
        if (slave) point.spawnUnits.back()->spawnCount = degree.slaveSpawnCount;
    }
}

}  // namespace

// ---- questions ----

const SpawnPointData* ArenaRule::GetBossSpawnPoint() const {
    return FindRow(spawnPoints, &SpawnPointData::spawnType, int32_t(SpawnType::Boss));
}
int32_t ArenaRule::GetBossRaceType() const {
    const SpawnPointData* point = GetBossSpawnPoint();
    const SpawnUnitData* boss = point ? RowAt(point->spawnUnits, 0) : nullptr;
    // 0 stands both for no boss point and for a boss point without units.
    return boss ? boss->raceType : 0;
}
const GameResourceData* ArenaRule::GetRequireCost(GameResourceType resType) const {
    return FindRow(costs, &GameResourceData::type, int32_t(resType));
}
const CapturePointData* ArenaRule::GetCapturePoint(std::string_view pointName) const {
    return FindRow(capturePoints, &CapturePointData::name, pointName);
}
const StartPointData* ArenaRule::GetStartPoint(int32_t flagType) const { return FindRow(startPoints, &StartPointData::teamFlag, flagType); }
const SpawnPointData* ArenaRule::GetSpawnPoint(int32_t guid) const { return FindRow(spawnPoints, &SpawnPointData::guid, guid); }
const SpawnPointData* ArenaRule::GetSpawnPointByName(std::string_view name) const {
    return FindRow(spawnPoints, &SpawnPointData::name, name);
}
bool ArenaRule::HasSquadConstraint() const {
    const SquadConstraint* limits = squadConstraint.get();
    // A rule starts with an empty constraint object, so its presence says nothing. One filter that
    // is set is enough.
    return limits && (!limits->roleTypesFilter.empty() || !limits->raceTypesFilter.empty() || limits->damageTypeFilter != 0 ||
                      limits->raceTagFilter != 0);
}

// ---- the four kinds of games ----

Ptr<ArenaRule> ArenaRuleUtil::CreateRule(const RaidCardData& source, int32_t degree, int32_t randBoss, int32_t randSeed) {
    const RaidCardDegreeData* row = source.GetDegreeData(degree);
    // The level here and the phases below are drawn with the same unchanged seed, so lists of
    // equal length give the same index for both.
    const Ptr<RaidLevelData>* level = row ? Pick(row->levelSet, randSeed) : nullptr;
    if (!level || !*level) return nullptr;  // nowhere to play

    const auto rule = std::make_shared<ArenaRule>();
    rule->gameType = GameType::Make(GameCategoryType::Raid, source.type, degree);
    rule->levelName = (*level)->name;
    rule->gameDuration = source.gameDuration;
    rule->winScore = source.winScore;
    rule->maxEntryNum = source.maxEntryNum;
    rule->maxSubActorNum = -1;
    rule->prepareDuration = source.prepareDuration;
    rule->revivePosType = source.revivePosType;
    rule->reviveType = source.reviveType;
    rule->reviveDuration = source.reviveDuration;
    rule->botAutoReviveDelay = source.botAutoReviveDelay;
    rule->maxReviveCount = source.maxReviveCount;
    rule->freeReviveCount = source.freeReviveCount;
    rule->startDelay = source.startDelay;
    rule->clearScore = source.clearScore;
    rule->allowSameHero = rule->allowSameRole = true;
    rule->canUseMyHeroBot = rule->canUseUserBot = true;
    rule->clearCondition = ClearConditionType::KillBoss;
    rule->fixedSuggestedBp = row->suggestedBattlePower;

    // Shares of the boss's health at which it pauses and calls for help.
    const List<float>* phases = Pick(row->spawnPhaseSet, randSeed);
    // The index runs over the level's own list, null and left-out points included, since it goes
    // into the seeds of the helpers. Counting only the points that are kept would change which
    // units are drawn.
    for (size_t i = 0; i < (*level)->spawnPoints.size(); ++i) {
        if (!(*level)->spawnPoints[i]) continue;
        const Ptr<SpawnPointData> point = Clone(*(*level)->spawnPoints[i]);
        // Units placed in the level are dropped, as the boss and the helpers come from the degree
        // row. Points of other spawn types stay in the rule, but without units.
        point->spawnUnits = Empty;
        if (point->spawnType == int32_t(SpawnType::Boss)) {
            point->aiTargetTactics = int32_t(AITargetTacticsType::Auto);
            const SpawnUnitData* boss = FindRow(row->bossSet, &SpawnUnitData::raceType, randBoss);
            if (!boss) {
                if (randBoss >= 0)
                    LogError("failed to find boss spawn unit. Type:" + std::to_string(randBoss));  // else nobody asked for one
                // Without a matching boss the whole point is left out, so GetBossSpawnPoint finds
                // nothing and GetBossRaceType gives 0.
                continue;
            }
            point->spawnUnits.push_back(Clone(*boss));
            point->spawnUnits.back()->level = Level(row->bossLevel);
            // The length of this same list sets the number of helpers below: with shares of 0.7
            // and 0.3, each slave point gets up to two units. Without phases it gets none.
            if (phases) point->spawnPhases = *phases;
        } else if (point->spawnType == int32_t(SpawnType::Slave)) {
            AddSlaves(*point, *row, phases ? phases->size() : 0, randSeed, i);
        }
        rule->spawnPoints.push_back(point);
    }
    CopyTo(rule->startPoints, (*level)->startPoints);
    return rule;
}

Ptr<ArenaRule> ArenaRuleUtil::CreateRule(const DuelData& source) {
    const auto rule = std::make_shared<ArenaRule>();
    // Duels have no degrees, so the difficulty within the game type is 0.
    rule->gameType = GameType::Make(GameCategoryType::Duel, source.type, 0);
    rule->maxEntryNum = rule->reqEntryNum = 2;
    rule->prepareDuration = source.prepareDuration;
    rule->levelName = source.levelName;
    rule->round = source.round;
    rule->roundStartDelay = source.roundStartDelay;
    // Time is set for each round. gameDuration keeps its default of 0.
    rule->roundDuration = source.roundDuration;
    rule->clearCondition = ClearConditionType::KillHero;
    rule->startDelay = 1;
    rule->allowSameHero = rule->allowSameRole = true;
    rule->isPvp = true;
    CopyTo(rule->heroBuffs, source.heroBuffs);
    CopyTo(rule->startPoints, source.startPoints);
    return rule;
}

Ptr<ArenaRule> ArenaRuleUtil::CreateRule(const DominionData& source) {
    const auto rule = std::make_shared<ArenaRule>();
    rule->gameType = GameType::Make(GameCategoryType::Dominion, source.type, 0);
    rule->maxEntryNum = source.maxEntryNum;
    rule->levelName = source.levelName;
    rule->prepareDuration = source.prepareDuration;
    rule->gameDuration = source.gameDuration;
    rule->reviveType = source.reviveType;
    // One duration serves both, so bots come back after the same time as players.
    rule->reviveDuration = rule->botAutoReviveDelay = source.reviveDuration;
    rule->maxReviveCount = source.maxReviveCount;
    rule->killScore = source.killScore;
    rule->killHpRecoveryRate = source.killHpRecoveryRate;
    rule->multiKillTimeout = source.multiKillTimeout;
    rule->winScore = source.winScore;
    rule->startDelay = source.startDelay;
    rule->allowSameHero = source.allowSameHero;
    rule->allowSameRole = source.allowSameRole;
    rule->fillBot = source.fillBot;
    rule->escapePenaltyDuration = source.escapePenaltyDuration;
    rule->defaultMmr = source.defaultMmr;
    rule->useMatchMaking = true;
    rule->isPvp = true;
    rule->useFogOfWar = true;
    rule->actorParameterTable = source.actorParameterTable;
    if (source.maxLevel > 0) {
        rule->levelUpRecoveryHpRatio = source.levelUpRecoveryHpRatio;
        // One entry for each level from 2 on, so a maxLevel of 5 gives four entries, with level 2
        // at index 0. Without an experience table the entries are 0, but the length holds. A
        // maxLevel of 0 or less leaves the list empty and the recovery ratio at 0.
        for (int32_t level = 2; level <= source.maxLevel; ++level)
            rule->levelUpExpTable.push_back(source.levelUpExpTable ? source.levelUpExpTable->CalcMaxExp(level) : 0);
    }
    CopyTo(rule->spawnPoints, source.spawnPoints);
    CopyTo(rule->startPoints, source.startPoints);
    CopyTo(rule->capturePoints, source.capturePoints);
    CopyTo(rule->strongPoints, source.strongPoints);
    CopyTo(rule->multiKillBonus, source.multiKillBonus);
    CopyTo(rule->heroBuffs, source.heroBuffs);
    CopyTo(rule->warpPoints, source.warpPoints);
    CopyTo(rule->damageAreas, source.damageAreas);
    return rule;
}

Ptr<ArenaRule> ArenaRuleUtil::CreateRule(const WorldBossData& source, int32_t difficulty) {
    const WorldBossDifficultyData* row = source.GetDifficultyData(difficulty);
    // Only the first step shapes the rule. A difficulty without steps is treated like one that
    // does not exist.
    const WorldBossDifficultyStepData* step = row ? RowAt(row->steps, 0) : nullptr;
    if (!step) return nullptr;

    const auto rule = std::make_shared<ArenaRule>();
    rule->gameType = GameType::Make(GameCategoryType::WorldBoss, source.season, difficulty);
    rule->levelName = row->levelName;
    rule->customLayoutId = step->customLayoutId;
    rule->gameDuration = source.gameDuration;
    rule->startDelay = source.startDelay;
    rule->maxEntryNum = source.maxEntryNum;
    rule->maxSubActorNum = source.maxSubActorNum;
    rule->reviveType = source.reviveType;
    rule->reviveDuration = source.reviveDuration;
    rule->prepareDuration = source.prepareDuration;
    rule->maxReviveCount = source.maxReviveCount;
    rule->freeReviveCount = source.freeReviveCount;
    rule->botAutoReviveDelay = source.botAutoReviveDelay;
    rule->allowSameRole = source.allowSameRole;
    rule->allowSameHero = source.allowSameHero;
    rule->remainTimeBonusScoreFactor = row->remainTimeBonusScoreFactor;
    rule->stageId = row->stageId;
    rule->suggesstedBpFactor = row->suggesstedBpFactor;
    rule->canUseMyHeroBot = rule->canUseUserBot = true;
    rule->clearCondition = ClearConditionType::KillBoss;
    // Without limits in the data the rule keeps the empty object it was made with, so the pointer
    // is not null here.
    if (source.squadConstraint) rule->squadConstraint = Clone(*source.squadConstraint);
    // Fixed for every world boss, unlike in raids, where the card decides.
    rule->revivePosType = int32_t(Arena_RevivePositionType::Current);
    rule->fixedSuggestedBp = step->fixedSuggestedBp;
    // Index 0 belongs to the first step, the one taken above.
    rule->clearScore = row->clearScorePerStep.ValueAt(0);
    CopyTo(rule->bonusScores, row->bonusScores);
    CopyTo(rule->spawnPoints, step->spawnPoints);
    // Works on the rule's own points, so it must come after they are copied. Each unit gets its
    // own clone of the step's level, so that changing one later leaves the others alone.
    for (const Ptr<SpawnPointData>& point : rule->spawnPoints)
        for (const Ptr<SpawnUnitData>& unit : point->spawnUnits) {
            unit->level = Clone(step->enemyLevel);
            // Buffs for the unit's race are added after those it has, not in their place: two of
            // its own and three from the step make five.
            if (const auto* more = FindRow(step->stepBuffOpDatas, &WorldBossDifficultyStepBuffOpData::raceType, unit->raceType))
                unit->buffOps.insert(unit->buffOps.end(), more->buffOps.begin(), more->buffOps.end());
        }
    CopyTo(rule->startPoints, step->startPoints);
    CopyTo(rule->setActorAIPoints, step->setActorAIPoints);
    CopyTo(rule->triggers, step->triggers);
    CopyTo(rule->supplies, source.supplies);
    return rule;
}

// ---- by a game's type ----

Ptr<ArenaRule> ArenaBalanceData::GetRule(int32_t gameType, int32_t randBoss, int32_t randSeed) const {
    // Only raids use the boss and the seed. Dominions and duels ignore the difficulty as well.
    const int32_t type = GameType::GetSubType(gameType), difficulty = GameType::GetDifficulty(gameType);
    switch (GameType::GetCategory(gameType)) {
        case GameCategoryType::Dominion: {
            const DominionData* row = FindDominionData(type);
            return row ? ArenaRuleUtil::CreateRule(*row) : nullptr;
        }
        case GameCategoryType::Duel: {
            const DuelData* row = FindDuelData(type);
            return row ? ArenaRuleUtil::CreateRule(*row) : nullptr;
        }
        case GameCategoryType::WorldBoss: {
            const WorldBossData* row = FindWorldBossData(type);
            return row ? ArenaRuleUtil::CreateRule(*row, difficulty) : nullptr;
        }
        case GameCategoryType::Raid:
            // A missing raid card leads to the blank rule below, while a card without the asked
            // degree gives null, as does a missing row of the other kinds. Callers have to be
            // ready for both.
            if (const RaidCardData* row = FindRaidCardData(type)) return ArenaRuleUtil::CreateRule(*row, difficulty, randBoss, randSeed);
            break;
        case GameCategoryType::None:
            break;
    }
    return std::make_shared<ArenaRule>();  // screens rely on one, also of a card that has gone
}

int32_t ArenaBalanceData::CalcSuggestedBattlePower(int32_t gameType, int32_t randSeed, bool useAvg) const {
    using Calculator = SuggestedTeamBattlePowerCalculator;
    const Ptr<ArenaRule> rule = GetRule(gameType, -1, randSeed);
    if (!rule) return 0;
    // A fixed value wins and is returned whole, before useAvg is looked at.
    if (rule->fixedSuggestedBp > 0) return rule->fixedSuggestedBp;
    const SpawnPointData* point = rule->GetBossSpawnPoint();
    const SpawnUnitData* boss = point ? RowAt(point->spawnUnits, 0) : nullptr;
    if (!boss) return 0;
    // A boss without a level range counts as level 0.
    const int32_t level = boss->level ? boss->level->x : 0;
    int32_t power = 0;
    if (GameType::GetCategory(gameType) == GameCategoryType::WorldBoss)
        power = Calculator::CalcForWorldBoss(rule->maxEntryNum, rule->maxSubActorNum, level, boss->raceType, rule->suggesstedBpFactor);
    else if (GameType::GetCategory(gameType) == GameCategoryType::Raid)
        power = exact::ToInt(float(Calculator::CalcForRaid(rule->maxEntryNum, level, boss->raceType)) * rule->suggesstedBpFactor);
    // Whole division drops the rest: 1000 for three entries is 333. The check on maxEntryNum
    // prevents a division by zero.
    return useAvg && rule->maxEntryNum > 0 ? power / rule->maxEntryNum : power;
}

}  // namespace game
