/*
 * Counts how many steps of enchanting or skill training a team can pay for in a row, and sums up
 * the price of several levels at once. Both counts go step by step through RunningCosts, which
 * tests the whole sum so far and not the single step. They end at the hero's own limit or at the
 * first step that is too dear.
 */
#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/SkillSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/SkillRecords.h"

// How far an account can let its heroes grow. Costs add up: a step counts only if all steps before it are paid as well.

namespace game {
namespace {

/// The costs so far, each kind in one record, however many steps there are.
class RunningCosts {
public:
    RunningCosts(const ActorSchema& actor, const TeamSchema& team, int64_t tick) : actor(actor), team(team), tick(tick) {}

    // The step is added before the test and stays in the sum even when the answer is false, so a
    // caller must stop there. With 25 cards and 10 for a step, the sums 10 and 20 pass and 30
    // fails: two steps. Merging each time keeps the list short.
    bool CanPayAnother(int32_t cards, const GameResources& costs) {
        total.push_back(GameResourceDataUtil::MakeMaterialCost(ItemTypeUtil::ToActorCardType(actor.race), cards));
        total.insert(total.end(), costs.begin(), costs.end());
        total = GameResourceDataUtil::MergeGameResources(total);
        return GameResourceDataUtil::CanPayCosts(total, team, tick);
    }

private:
    const ActorSchema& actor;
    const TeamSchema& team;
    int64_t tick;
    GameResources total = Empty;
};

}  // namespace

int32_t ActorBalanceData::CalcEnchantTimesByCosts(const ActorSchema& actor, const TeamSchema& team, int64_t curServerTick) const {
    const ActorEnchantData* row = GetEnchantData(actor.grade);
    const int32_t most = CalcRemainedEnchantTimes(actor.grade, actor.encLevel, actor.encExp);
    RunningCosts costs(actor, team, curServerTick);
    int32_t times = 0;
    while (times < most && costs.CanPayAnother(row->reqCardNum, row->costs)) ++times;
    return times;
}

Ptr<SkillLevelUpCostData> SkillBalanceData::MakeMergedActorSkillLevelUpCostData(int32_t level, int32_t count) const {
    const List<const SkillLevelUpCostData*> rows = FindActorSkillLevelUpCostDatas(level, count);
    // A null list gives null, but an empty one gives a record that costs nothing.
    if (rows.IsNull()) return nullptr;
    const auto merged = std::make_shared<SkillLevelUpCostData>();
    for (const SkillLevelUpCostData* row : rows) {
        // Gaps are passed over, so the sum may cover fewer than `count` levels.
        if (!row) continue;
        merged->reqActorCardNum += row->reqActorCardNum;
        merged->costs.insert(merged->costs.end(), row->costs.begin(), row->costs.end());
    }
    merged->costs = GameResourceDataUtil::MergeGameResources(merged->costs);
    return merged;
}

int32_t SkillBalanceData::GetMaxSkillLevelUpCount(const TeamSchema& team, const ActorSchema& actor, int32_t skillType,
                                                  int64_t curServerTick) const {
    const SkillData* skill = FindSkillData(skillType);
    if (!skill) return 0;
    const Ptr<SkillSchema> own = actor.FindSkillById(skill->skillId);
    // A skill that the hero has no record of starts from the default level of his race.
    const int32_t level = own ? own->level : GetDefaultSkillLevel(actor.race, skillType);
    const int32_t most = SkillSchemaUtil::GetMaxActorSkillLevel(skill->skillId, actor);
    RunningCosts costs(actor, team, curServerTick);
    int32_t count = 0;
    for (; level + count < most; ++count) {
        // The row at a level is the price of leaving it: from level 3 to a limit of 6, rows 3, 4
        // and 5 are read, and the count is 3 at most. A missing row ends the count like one that
        // can't be paid.
        const Ptr<SkillLevelUpCostData>* row = actorSkillLevelupCostDatas.At(int64_t(level) + count);
        if (!row || !*row || !costs.CanPayAnother((*row)->reqActorCardNum, (*row)->costs)) break;
    }
    return count;
}

GameResources ChessBalanceData::MakeLevelUpChessActorCosts(int32_t raceType, int32_t curLevel, int32_t incLevel) const {
    const LevelUpCosts costs = CalcLevelUpChessActorCosts(curLevel, incLevel);
    // Cards belong to one race, so their cost names it; tokens are the same for all.
    return {GameResourceDataUtil::MakePointCost(GameResourceType::ChessActorCard, costs.cards, raceType),
            GameResourceDataUtil::MakePointCost(GameResourceType::ChessToken, costs.tokens)};
}

}  // namespace game
