/*
 * Tests a team's quests and achievements against the conditions of a hero's level, and puts
 * together the price of an awakening; a level without a row counts as not satisfied, and its price
 * is null.
 */
#include "account/adventure/AdventureQuests.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"

// What must be done before a hero can take the next step, and what awakening costs.

namespace game {

bool ActorAttrData::IsAllConditionsSatisfied(const TeamSchema& team, int32_t level) const {
    for (const int32_t aid : GetReqAids(level))
        if (!AchievementContSchemaUtil::IsReached(team, aid)) return false;
    // An empty list of achievements passes the loop, so the row itself must be there too. Rows are
    // counted from 0: level 1 is entry 0, level 5 is entry 4.
    return reqAidsByLevel.At(int64_t(level) - 1) != nullptr;
}

bool ActorAwakeningConditionData::IsSatisfied(const TeamSchema& team) const {
    switch (ActorAwakeningConditionType(condType)) {
        case ActorAwakeningConditionType::CompleteQuest:
            return AdventureQuests::Of(team).IsQuestCompleted(questName);
        case ActorAwakeningConditionType::CompleteAchievement:
            return AchievementContSchemaUtil::IsReached(team, aid);
    }
    // A type that the switch doesn't name is never satisfied.
    return false;
}
bool ActorAwakeningData::IsAllCondtionsSatisfied(int32_t awkLevel, const TeamSchema& team) const {
    const List<Ptr<ActorAwakeningConditionData>>* conditions = condsByLevel.At(awkLevel);
    // No row means no, but an empty row means yes, since nothing in it can fail.
    if (!conditions) return false;
    for (const Ptr<ActorAwakeningConditionData>& condition : *conditions)
        if (condition && !condition->IsSatisfied(team)) return false;
    return true;
}

GameResources ActorAwakeningTempleData::MakeCosts(int32_t raceType, int32_t awkLevel) const {
    const GameResources* others = costsByLevel.At(awkLevel);
    const int32_t* cards = reqActorCardAmountsByLevel.At(awkLevel);
    if (!others || !cards) return nullptr;
    // A copy: the cards are appended to it, and the table's own list must stay as it is.
    GameResources costs(others->begin(), others->end());
    costs.push_back(GameResourceDataUtil::MakeMaterialCost(ItemTypeUtil::ToActorCardType(raceType), *cards));
    return costs;
}

}  // namespace game
