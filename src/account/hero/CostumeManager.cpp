/*
 * Decides whether a team may wear a costume, by the costume's row in the data of its race. The
 * combined number is split into race and costume. The first costume and owned ones pass at once;
 * others pass only if the caller accepts earned ones and the conditions hold.
 */
#include "account/hero/CostumeManager.h"

#include "account/adventure/AdventureQuests.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/RaceUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"

namespace game {

// Null for an unknown race as well as for a costume that the race doesn't have; both callers then
// answer no.
static const RaceData_CostumeData* FindData(int32_t raceAndCostume) {
    const RaceData* race = RowOf::Race(RaceTypeUtil::GetRaceType(raceAndCostume));
    return race ? race->FindCostumeData(RaceTypeUtil::GetCostumeType(raceAndCostume)) : nullptr;
}

bool CostumeManager::IsWearable(const TeamSchema& team, int32_t raceAndCostume, bool includeConditionCheck) {
    const RaceData_CostumeData* data = FindData(raceAndCostume);
    if (!data) return false;
    if (data->costumeType == int32_t(CostumeType::Default) || team.costumes.Contains(raceAndCostume)) return true;
    return includeConditionCheck && IsAllConditionsSatisfied(team, raceAndCostume);
}

bool CostumeManager::IsAllConditionsSatisfied(const TeamSchema& team, int32_t raceAndCostume) {
    const RaceData_CostumeData* data = FindData(raceAndCostume);
    if (!data || data->condDatas.empty()) return false;
    for (const Ptr<RaceData_CostumeCondData>& cond : data->condDatas)
        if (cond && !IsSatisfied(*cond, RaceTypeUtil::GetRaceType(raceAndCostume), team)) return false;
    return true;
}

bool CostumeManager::IsSatisfied(const RaceData_CostumeCondData& cond, int32_t raceType, const TeamSchema& team) {
    // May be null: that fails the awakening and grade conditions, while quests and achievements
    // are looked up for the team alone.
    const Ptr<ActorSchema> hero = team.FindActorByRaceType(raceType);
    switch (CostumeCondType(cond.condType)) {
        case CostumeCondType::AwkLevel:
            return hero && hero->awkLevel >= cond.awkLevel;
        case CostumeCondType::Grade:
            return hero && hero->grade >= cond.grade;
        case CostumeCondType::Quest:
            return AdventureQuests::Of(team).IsQuestCompleted(cond.questName);
        case CostumeCondType::Achievement:
            return AchievementContSchemaUtil::IsReached(team, cond.aid);
    }
    // A condition type without a case above is never met, so its costume can't be earned.
    return false;
}

}  // namespace game
