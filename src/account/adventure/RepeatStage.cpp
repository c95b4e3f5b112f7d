/*
 * Assembles a stage for repeated battles out of two others: the fight comes from `source`, the pay
 * from `reward`. Both are cloned first and the changes are made on the clones. Levels are weighted
 * by the balance of the source, amounts by the balance of the reward stage. Which rewards are
 * favoured depends on repeatType: hero experience and gold change in amount, items in chance.
 */
#include <algorithm>
#include <cmath>

#include "account/adventure/AdventureCoreUtil.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/base/Math.h"
#include "engine/record/Copy.h"

// Repeated battles: enemies of a fought stage, rewards of the next, for one kind of them above all.

namespace game {
namespace {

enum RepeatType { ForHeroExp, ForGold, ForItems };

constexpr int32_t FirstStageWithIntruders = 104010;

/// Halves go to the even neighbour.
int32_t Weighted(int32_t value, float weight) { return engine::exact::ToInt(std::nearbyint(double(float(value) * weight))); }

void ApplyRepeatSpawnUnitDataList(const StageRepeatBalanceData& balance, const List<Ptr<SpawnUnitData>>& units) {
    for (const Ptr<SpawnUnitData>& unit : units) {
        if (!unit->level) continue;
        unit->level->x = Weighted(unit->level->x, balance.weightMobLevel);
        unit->level->y = Weighted(unit->level->y, balance.weightMobLevel);
    }
}

void ApplyRepeatRewardGenDataList(int32_t repeatType, const StageRepeatBalanceData& balance, List<Ptr<RewardGenData>>& rewardGens) {
    // Materials go whatever the repeatType. Null entries go with them, which lets the loops below
    // use the rewards unchecked.
    std::erase_if(rewardGens, [](const Ptr<RewardGenData>& reward) {
        return !reward ||
               (reward->type == int32_t(GameResourceType::Item) && reward->item && ItemTypeUtil::IsMaterial(reward->item->itemType));
    });
    const auto weigh = [&](GameResourceType type, float weight) {
        for (const Ptr<RewardGenData>& reward : rewardGens) {
            if (reward->type != int32_t(type) || !reward->point) continue;
            reward->point->min = Weighted(reward->point->min, weight);
            reward->point->max = Weighted(reward->point->max, weight);
        }
    };
    if (repeatType == ForHeroExp) weigh(GameResourceType::HeroExp, balance.weightHexp);
    if (repeatType == ForGold) weigh(GameResourceType::Gold, balance.weightGold);
    // No amount changes here; every Gotcha reward gets the same chance in place of its own.
    if (repeatType == ForItems)
        for (const Ptr<RewardGenData>& reward : rewardGens)
            if (reward->type == int32_t(GameResourceType::Gotcha)) reward->chance = 1000;
}

}  // namespace

Ptr<StageData> AdventureCoreUtil::GetRepeatStageData(int32_t repeatType, const StageData& source, const StageData& reward,
                                                     int32_t stageId) {
    const Ptr<StageData> stage = Clone(source);
    stage->stageId = stageId;
    stage->stageType = StageType::Normal;
    stage->squadConstraint = nullptr;
    if (source.repeatBalanceData)
        for (const auto* units : {&stage->enemies, &stage->bosses, &stage->escortTargets})
            ApplyRepeatSpawnUnitDataList(*source.repeatBalanceData, *units);

    const Ptr<StageData> paid = Clone(reward);
    stage->rewardGens = std::move(paid->rewardGens);
    stage->rewardGensForSweep = std::move(paid->rewardGensForSweep);
    // These still come from the source, whose rewards are not to be paid here.
    stage->rewardGensForPerfectRank.clear();
    // Weights of 1 leave amounts as they are, so a reward stage without a balance still loses its
    // materials.
    const StageRepeatBalanceData balance = reward.repeatBalanceData ? *reward.repeatBalanceData : StageRepeatBalanceData{1, 1, 1, 1, 1, 1};
    for (auto* rewards : {&stage->rewardGens, &stage->rewardGensForSweep}) ApplyRepeatRewardGenDataList(repeatType, balance, *rewards);

    // The id of the source decides, not the new stageId. Below the limit the stage keeps the
    // breakIntoData it was cloned with.
    if (source.stageId >= FirstStageWithIntruders)
        stage->breakIntoData = std::make_shared<StageBreakIntoData>(StageBreakIntoData{.cooltime = 20,
                                                                                       .actorKeepTime = 25,
                                                                                       .canReuseActor = false,
                                                                                       .maxActorNum = 1,
                                                                                       .canAddActorByDead = false,
                                                                                       .spawnDist = 5,
                                                                                       .maxCount = 3});
    // Victory is the one condition that stays; null objectives are dropped too.
    std::erase_if(stage->rankObjectives, [](const auto& objective) {
        return !objective || objective->condition != int32_t(GameObjectiveConditionType::StageVictory);
    });
    return stage;
}

}  // namespace game
