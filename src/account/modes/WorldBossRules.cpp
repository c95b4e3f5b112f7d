/*
 * Works out a world boss season's numbers from its balance rows and keeps a team's victory counts.
 * Scores come from the difficulty row, while rewards and suggested power are looked up in the
 * arena rows under a game type built from season and difficulty. The displayed guild score range
 * uses the same score formula as a real victory, so a change there changes both.
 */
#include "account/modes/WorldBossRules.h"

#include <algorithm>
#include <cmath>

#include "account/hero/ActorSchemaUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/record/Copy.h"

namespace game {
namespace {

int32_t GameTypeOf(const WorldBossData& season, int32_t difficulty) {
    return GameType::Make(GameCategoryType::WorldBoss, season.season, difficulty);
}

/// What players look for first. What isn't listed isn't shown.
constexpr GameResourceType Shown[] = {GameResourceType::BossCoin, GameResourceType::Gotcha,        GameResourceType::Item,
                                      GameResourceType::Gold,     GameResourceType::Honor,         GameResourceType::HuntScore,
                                      GameResourceType::RaidCoin, GameResourceType::UI_GuildScore, GameResourceType::GuildCoin,
                                      GameResourceType::TeamExp,  GameResourceType::GuildExp};
// The position in the list is the sort key. A type that isn't listed gets the list's length, 11,
// by which GetRewardGens recognises what to drop.
int64_t OrderOf(const RewardGenData& reward) { return std::ranges::find(Shown, GameResourceType(reward.type)) - std::begin(Shown); }

}  // namespace

int32_t WorldBossRules::MaxDegree(const WorldBossData& season) { return int32_t(season.difficulties.size()); }

int32_t WorldBossRules::CalcScore(const WorldBossData& season, int32_t difficulty, float remainTime, const List<int32_t>& bonuses) {
    const WorldBossDifficultyData* row = season.GetDifficultyData(difficulty);
    if (!row) return 0;
    // One row covers a run of difficulties that starts at its type: with type 5, difficulty 7 is
    // step 2. The step picks the clear score and raises the time factor.
    const int32_t step = difficulty - row->type;
    // A negative step becomes a huge size_t and fails the same bound check as one past the end, so
    // either gives a clear score of 0.
    const float clear = size_t(step) < row->clearScorePerStep.size() ? float(row->clearScorePerStep[size_t(step)]) : 0;
    const float factor = row->remainTimeBonusScoreFactor + row->remainTimeBonusScoreFactorByStep * float(step);
    int32_t bonus = 0;
    // An id that is given twice is paid twice, and an unknown one adds nothing.
    for (const int32_t id : bonuses)
        for (const auto& one : row->bonusScores)
            if (one->id == id) bonus += one->score;
    // Rounding down comes last, over the whole sum: clear 1000, factor 2.5, 30.5 seconds left and
    // bonus 100 make 1176.25, so 1176.
    return int32_t(std::floor(clear + (factor * remainTime + float(bonus))));
}
int32_t WorldBossRules::GetMaxGainableScore(const WorldBossData& season, int32_t difficulty) {
    List<int32_t> all = Empty;
    if (const WorldBossDifficultyData* row = season.GetDifficultyData(difficulty))
        for (const auto& one : row->bonusScores) all.push_back(one->id);
    // The best case is the whole duration left and each bonus achieved. The integer division drops
    // a started second: 90500 gives 90.
    return CalcScore(season, difficulty, float(season.gameDuration / 1000), all);
}
int32_t WorldBossRules::GetMinGainableScore(const WorldBossData& season, int32_t difficulty) {
    return CalcScore(season, difficulty, 0.1f, Empty);
}

List<Ptr<RewardGenData>> WorldBossRules::GetRewardGens(const WorldBossData& season, int32_t difficulty, bool isHelper) {
    List<Ptr<RewardGenData>> gens = ArenaRows().GetClearRewardGens(GameTypeOf(season, difficulty), isHelper, false, false, 0);
    // Leaving here keeps the score entry below from being shown for a battle that has no rewards
    // of its own.
    if (gens.empty()) return gens;
    if (!isHelper) {
        const auto score = std::make_shared<RewardGenData>();
        score->type = int32_t(GameResourceType::UI_GuildScore);
        score->chance = 1000;
        score->point = std::make_shared<PointRewardGenData>();
        score->point->min = GetMinGainableScore(season, difficulty);
        score->point->max = GetMaxGainableScore(season, difficulty);
        gens.push_back(score);
    }
    std::erase_if(gens, [](const auto& reward) { return OrderOf(*reward) == std::ssize(Shown); });
    Sort(gens, [](const auto& a, const auto& b) { return OrderOf(*a) < OrderOf(*b); });
    return gens;
}

int32_t WorldBossRules::FindRecommendDegree(const WorldBossData& season, int32_t battlePower) {
    // Goes from the last row to the first, so the first one that fits is the hardest as long as
    // the rows are in ascending order.
    for (size_t i = season.difficulties.size(); i-- > 0;) {
        const int32_t difficulty = season.difficulties[i]->type;
        const int32_t asked = ArenaRows().CalcSuggestedBattlePower(GameTypeOf(season, difficulty), -1, false);
        // The suggested power is meant for all participants, so each company is asked for its
        // share: 40000 for 4 entries is 10000. The max prevents a division by zero.
        if (battlePower >= asked / std::max(1, season.maxEntryNum)) return difficulty;
    }
    return 1;
}
WorldBossRules::Recommendation WorldBossRules::Recommend(const WorldBossData& season, const List<Ptr<ActorSchema>>& heroes) {
    std::vector<std::pair<int32_t, String>> powers;
    for (const auto& hero : heroes) powers.emplace_back(ActorSchemaUtil::CalcBattlePower(*hero, 0, 15), hero->_id);
    std::ranges::stable_sort(powers, std::greater(), [](const auto& one) { return one.first; });
    // Keeps one hero more than maxSubActorNum: 3 leaves the four strongest. Below 1 nobody is
    // kept, and the power stays 0.
    powers.resize(std::min(powers.size(), season.maxSubActorNum >= 1 ? size_t(season.maxSubActorNum) + 1 : 0));
    Recommendation recommendation;
    for (const auto& [power, id] : powers) {
        recommendation.actorIds.push_back(id);
        recommendation.battlePower += power;
    }
    recommendation.degree = FindRecommendDegree(season, recommendation.battlePower);
    return recommendation;
}

void WorldBossRules::TakeEntry(TeamSchema& team, const WorldBossEntrySchema& told) {
    const Ptr<WorldBossEntrySchema> own = team.FindWorldBossEntry(told.season);
    // For a season already known only the count and its reset time are overwritten, so the
    // account's totals survive. A new season is cloned, so the team's record is separate from the
    // one passed in.
    if (own) {
        own->successCnt = told.successCnt;
        own->successCntResetTime = told.successCntResetTime;
    } else {
        team.worldBossEntries.push_back(Clone(told));
    }
}

void WorldBossRules::CountSuccess(TeamSchema& team, int32_t number, bool isHelper, int64_t begun) {
    if (!team.FindWorldBossEntry(number)) {
        WorldBossEntrySchema first;
        first.season = number;
        TakeEntry(team, first);
    }
    WorldBossEntrySchema& entry = *team.FindWorldBossEntry(number);
    const WorldBossData* season = entry.CachedData();
    if (isHelper || !season) {
        ++entry.totalHelpCnt;
        return;
    }
    // Must come before the time is moved forward and the victory is added: otherwise an old count
    // would look current, or the new victory would be wiped with it.
    if (entry.successCntResetTime <= PlanSchemaUtil::GetPeriodStart(season->resetPlan, begun)) entry.successCnt = 0;
    // The later time stays, so a battle that began earlier but is counted later can't turn the
    // reset time back.
    entry.successCntResetTime = std::max(entry.successCntResetTime, begun);
    ++entry.successCnt;
    ++entry.totalSuccessCnt;
}

}  // namespace game
