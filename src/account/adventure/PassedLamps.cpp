#include "account/adventure/PassedLamps.h"

#include <algorithm>
#include <vector>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/WorldMap.h"
#include "data/PlanSchemaUtil.h"

namespace game {
namespace {

/// 0: it is done without a lamp.
int32_t LampOf(const AdventureCoreData& story, const QuestData& quest) {
    for (const EntityGroupData& group : story.entityGroupDatas)
        for (const EntityData& entity : group.entities)
            for (const EntityBehaviorData& behavior : entity.behaviors)
                for (const EntityActionData& action : behavior.actions)
                    if (action.type == EntityActionType::ShowAdventureEntryPopup && action.refQuestId == quest.questId)
                        return action.refWorldPointUid;
    return 0;
}

}  // namespace

void PassedLamps::Light(const AdventureCoreData& story, std::string_view lastQuest, int32_t rank, int64_t now, AdventureSchema& road) {
    for (const QuestGroupData& group : story.questGroupDatas) {
        const auto last = std::ranges::find(group.quests, lastQuest, [](const QuestData& quest) { return quest.name.View(); });
        if (group.type != QuestGroupData_Type::MainQuest || last == group.quests.end()) continue;
        std::vector<Ptr<WorldPointSchema>> passed;
        for (auto quest = group.quests.begin(); quest <= last; ++quest)
            if (const Ptr<WorldPointSchema> lamp = road.GetWorldPoint(LampOf(story, *quest))) passed.push_back(lamp);
        for (size_t i = 0; i < passed.size(); ++i) {
            if (passed[i]->GetRank(0) > 0) continue;
            passed[i]->SetRank(rank, 0);
            passed[i]->lastBattleTime = now - int64_t(passed.size() - i) * PlanSchemaUtil::OneDay;
        }
    }
}

}  // namespace game
