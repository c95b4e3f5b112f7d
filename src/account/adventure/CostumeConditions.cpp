/*
 * Decides whether one condition for a costume is met. The condition's type selects which of its
 * fields count and what they are compared with, and a type without a case is not satisfied.
 */
#include "account/adventure/CostumeConditions.h"

#include "account/adventure/AdventureQuests.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"

namespace game {

bool CostumeConditions::IsSatisfied(const RaceData_CostumeCondData& cond, int32_t raceType, const TeamSchema& team) {
    switch (CostumeCondType(cond.condType)) {
        case CostumeCondType::AwkLevel: {
            const Ptr<ActorSchema> hero = team.FindActorByRaceType(raceType);
            // A hero the team does not have fails. The level is a minimum: awkLevel 3 meets a
            // condition of 2 or 3, but not of 4.
            return hero && hero->awkLevel >= cond.awkLevel;
        }
        case CostumeCondType::Grade: {
            const Ptr<ActorSchema> hero = team.FindActorByRaceType(raceType);
            return hero && hero->grade >= cond.grade;
        }
        case CostumeCondType::Quest:
            return AdventureQuests::current->IsQuestCompleted(cond.questName);
        case CostumeCondType::Achievement: {
            const AchievementBalanceData* achievements = BalanceManager::GetAchievementBalanceData();
            const AchievementData* data = achievements ? achievements->FindAchievementDataById(cond.aid) : nullptr;
            const int64_t value = data ? team.FindAchievementValueById(cond.aid) : 0;
            // An achievement waiting to be completed counts as well as a completed one. The test
            // of data comes first because IsWaitComplete needs the record, and an id without a
            // record fails.
            return data && (AchievementContSchemaUtil::IsCompleted(value) || AchievementContSchemaUtil::IsWaitComplete(value, *data));
        }
    }
    return false;
}

}  // namespace game
