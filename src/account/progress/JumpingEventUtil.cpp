/*
 * Tells which steps of a jumping event can be received, and lifts a hero to the state the event
 * promises. A step is open when it has a condition, the team has grown to it and its idx is not
 * yet among the rewarded ones. Boost changes the hero in place and returns what counts for
 * achievements; the caller has to apply that, as nothing is counted here.
 */
#include "account/progress/JumpingEventUtil.h"

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/CostumeManager.h"
#include "account/progress/AchievementEvents.h"
#include "account/progress/GrowthCondition.h"
#include "data/BalanceManager.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

namespace game {

List<Ptr<RewardGenData>> JumpingEventData::FindRewardsByRaceType(int32_t raceType) const {
    const JumpingEventEquipSetData* set = FindRow(equipSetDatas, &JumpingEventEquipSetData::raceType, raceType);
    // A race without a set of its own gets a null list.
    return set ? set->rewardGens : nullptr;
}

bool JumpingEventUtil::CanReceiveReward(const TeamSchema& team, const JumpingEventSchema& schema, int32_t idx) {
    const JumpingEventBalanceData* events = BalanceManager::GetJumpingEventBalanceData();
    const JumpingEventData* event = events ? events->FindJumpingEventData(schema.type) : nullptr;
    const JumpingEventUnitData* unit = event ? FindRow(event->unitDatas, &JumpingEventUnitData::idx, idx) : nullptr;
    return unit && unit->condData && !schema.rewarded.Contains(idx) &&
           HasGrownTo(team, unit->condData->condType, unit->condData->var1, unit->condData->var2);
}

bool JumpingEventUtil::HasRewardsToReceive(const TeamSchema& team, const JumpingEventSchema& schema) {
    const JumpingEventBalanceData* events = BalanceManager::GetJumpingEventBalanceData();
    const JumpingEventData* event = events ? events->FindJumpingEventData(schema.type) : nullptr;
    // One open step is enough; an event that is not in the data has none.
    return event && std::ranges::any_of(event->unitDatas, [&](const auto& unit) { return CanReceiveReward(team, schema, unit->idx); });
}

List<AchievementUpdater> JumpingEventUtil::Boost(TeamSchema& team, const JumpingEventData& event, int32_t race) {
    const Ptr<ActorSchema> hero = team.FindActorByRaceType(race);
    // Stops only when the hero reaches all four marks. Grade 5 and level 40 against an event's
    // grade 4 and level 50 goes on: the grade stays 5, the level becomes 50.
    if (!hero || (hero->grade >= event.actorGrade && hero->level >= event.actorLevel && hero->encLevel >= event.actorEncLevel &&
                  hero->awkLevel >= event.actorAwkLevel))
        return Empty;

    // Kept before anything is raised, because OfHeroRaised needs them next to the new state.
    const int32_t oldGrade = hero->grade, oldAwkLevel = hero->awkLevel;
    if (event.actorAwkLevel > 0) {
        hero->isTempleOpened = false;
        // Only a hero who had no awakening level changes costume; others keep what they wear.
        if (oldAwkLevel == 0) hero->costume = int32_t(CostumeType::Awakening);
        ActorSchemaUtil::SetDefaultAwkSkills(race, event.actorAwkLevel, hero->awkSkills);
    }
    hero->grade = std::max(hero->grade, event.actorGrade);
    hero->awkLevel = std::max(hero->awkLevel, event.actorAwkLevel);
    // Experience is cleared only together with a raise, so a hero already at or above the event's
    // level keeps his.
    if (hero->level < event.actorLevel) {
        hero->level = event.actorLevel;
        hero->exp = 0;
    }
    if (hero->encLevel < event.actorEncLevel) {
        hero->encLevel = event.actorEncLevel;
        hero->encExp = 0;
    }

    List<AchievementUpdater> updaters = AchievementEvents::OfHeroRaised(*hero, oldGrade, oldAwkLevel);
    // Reports the level reached, not the levels gained: a rise from 12 to 50 says 50.
    updaters.push_back(AchievementProgressUpdater::CreateActorLevel(race, hero->level));
    return updaters;
}

}  // namespace game
