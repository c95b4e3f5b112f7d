/*
 * Settles battles at points of the adventure's map: which stage is fought, what it costs and what
 * it counts for. Cost and counting both depend on whether the point belongs to a hero's story that
 * the team has completed before, which is found by following the story's quests to the people who
 * lead into the battle. End gathers costs and counts in a Deal for its caller to carry out, and
 * itself touches only the team's support.
 */
#include "account/adventure/AdventureBattle.h"

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureCoreUtil.h"
#include "account/economy/Deal.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/progress/AchievementEvents.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"

namespace game {

// Both ids are brought into the form with 0 as second part before they are compared, so ids that
// agree in that form pass as the point's stage. The row returned is that of the id asked for.
const StageData* AdventureBattle::StageAt(const WorldPointData& point, int32_t stageId) {
    const bool isThere = StageBalanceData::MakeAdventureStageId(stageId, 0) == StageBalanceData::MakeAdventureStageId(point.stageId, 0);
    return isThere ? RowOf::Stage(stageId) : nullptr;
}

/// Somebody whom the group's quests are about leads into the battle at that point.
static bool IsFoughtFor(const AdventureCoreData& story, const QuestGroupData& group, int32_t pointUid) {
    const auto leadsThere = [pointUid](const EntityData& entity) {
        return std::ranges::any_of(entity.behaviors, [pointUid](const EntityBehaviorData& behavior) {
            return std::ranges::count(behavior.actions, pointUid, &EntityActionData::refWorldPointUid) > 0;
        });
    };
    const auto isTarget = [&group](const EntityData& entity) {
        for (const QuestData& quest : group.quests)
            for (const QuestStepData& step : quest.steps)
                for (const QuestObjectiveData& objective : step.objectives)
                    if (std::ranges::count(objective.targets, entity.staticEntityId, &QuestObjectiveTargetData::refEntityId) > 0)
                        return true;
        return false;
    };
    // One and the same person must pass both tests: somebody who leads there and somebody else
    // whom a quest is about don't make a match together.
    return std::ranges::any_of(story.entityGroupDatas, [&](const EntityGroupData& people) {
        return std::ranges::any_of(people.entities, [&](const EntityData& entity) { return leadsThere(entity) && isTarget(entity); });
    });
}

/// A hero's story that is fought there, and that has been told before or not.
static bool BelongsToStory(const TeamSchema& team, const AdventureCoreData& story, int32_t pointUid, bool onlyTold) {
    for (const auto& told : SpecialQuestRows().stories)
        for (const auto& chapter : told->packs) {
            // A chapter that the team has no record of can't match. With `onlyTold`, one that was
            // never completed drops out too: at a count of 0 a battle is of the story but no
            // replay, and from 1 on it is both.
            const Ptr<SpecialQuestPackSchema> own = team.FindSpecialQuestPackSchema(chapter->packType);
            if (!own || (onlyTold && own->completedCnt == 0)) continue;
            // The team's record holds only ids of groups, so the groups themselves are looked up
            // in this story. An id that isn't among them is passed over.
            for (const QuestGroupData& group : story.questGroupDatas)
                if (own->gids.Contains(group.groupId) && IsFoughtFor(story, group, pointUid)) return true;
        }
    return false;
}
bool AdventureBattle::IsOfStory(const TeamSchema& team, const AdventureCoreData& story, int32_t pointUid) {
    return BelongsToStory(team, story, pointUid, false);
}
bool AdventureBattle::IsStoryReplay(const TeamSchema& team, const AdventureCoreData& story, int32_t pointUid) {
    return BelongsToStory(team, story, pointUid, true);
}

int32_t AdventureBattle::GetEnergyCost(const TeamSchema& team, const AdventureCoreData& story, int32_t pointUid, const StageData& stage) {
    return IsStoryReplay(team, story, pointUid) ? 0 : stage.energyCost;
}

Deal AdventureBattle::End(TeamSchema& team, const AdventureCoreData& story, const WorldPointData& point, const StageData& stage,
                          const AdventureBattleResult& result, const GameResources& rewards, bool isPerfectNow, int64_t now) {
    Deal deal{.cause = AnalyticsActionType::EndAdventureBattle, .actorIds = result.survivorIds, .showsHeroes = true};
    // Never more than the team has: a stage for 10 takes 7 from a team with 7 left, so a battle
    // already fought can still be settled.
    const int32_t energy = std::min(GetEnergyCost(team, story, point.uid, stage), team.GetCurEnergy(now));
    if (energy > 0) deal.costs.push_back(GameResourceDataUtil::MakePointCost(GameResourceType::Energy, energy));
    // A lost battle ends here with its energy charged, a replay with nothing charged. The caller
    // mustn't raise the chapter's completedCnt before this, or the first victory would pass for a
    // replay and count for nothing.
    if (result.rank == 0 || IsStoryReplay(team, story, point.uid)) return deal;
    deal.counts = AchievementEvents::OfAdventureWon(point, stage, result.rank, result.kills, result.heroRaces, isPerfectNow);
    // Reached only by victories that count, so defeats and replays don't use up any support. A
    // team may have none.
    if (team.support) {
        const auto kind = int32_t(RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(point));
        RozoSupportBuffUtil::CheckAndIncBuffApplyCountAndRecordHistory(*team.support, kind, now, rewards);
    }
    return deal;
}

}  // namespace game
