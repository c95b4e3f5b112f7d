/*
 * Looks past main quests whose lamps already burn, so that others can be told of the next one.
 * Find only reads: it walks on from the quest being played, within that quest's group, and moves
 * no progress.
 */
#include "account/adventure/StoryAhead.h"

#include <algorithm>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "data/TeamRecords.h"

namespace game {

bool StoryAhead::IsLit(const TeamSchema& team, int32_t worldPointUid) {
    const Ptr<WorldPointSchema> point = team.adventure ? team.adventure->GetWorldPoint(worldPointUid) : nullptr;
    return point && point->GetRank(0) > 0 && !AdventureCoreUtil::IsRepeatPoint(worldPointUid);
}

Quest* StoryAhead::Find(const QuestManager& quests, const TeamSchema& team) {
    Quest* quest = quests.GetPlayingMainQuest();
    const auto isLit = [&](const WorldPointRelation& lamp) { return IsLit(team, lamp.worldPointUid); };
    // One lit lamp is enough to pass a quest; a quest without lamps stops the walk.
    while (quest && std::ranges::any_of(quests.MainSystem().RelationManager().GetWorldPointRelation(*quest), isLit)) {
        Quest* next = quest->Group().GetQuestAt(quest->Index() + 1);
        if (!next) break;
        quest = next;
    }
    return quest;
}

}  // namespace game
