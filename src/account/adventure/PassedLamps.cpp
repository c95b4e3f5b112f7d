/*
 * Finds a main quest group that holds the given quest, gathers the lamps of its quests up to and
 * including that one, and gives the unlit ones a rank and a battle time in the past.
 */
#include "account/adventure/PassedLamps.h"

#include <algorithm>
#include <vector>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/WorldMap.h"
#include "data/PlanSchemaUtil.h"

namespace game {

void PassedLamps::Light(const AdventureCoreData& story, std::string_view lastQuest, int32_t rank, int64_t now, AdventureSchema& road) {
    for (const QuestGroupData& group : story.questGroupDatas) {
        const auto last = std::ranges::find(group.quests, lastQuest, [](const QuestData& quest) { return quest.name.View(); });
        if (group.type != QuestGroupData_Type::MainQuest || last == group.quests.end()) continue;
        std::vector<Ptr<WorldPointSchema>> passed;
        for (auto quest = group.quests.begin(); quest <= last; ++quest)
            if (const Ptr<WorldPointSchema> lamp = road.GetWorldPoint(story.LampOf(quest->questId))) passed.push_back(lamp);
        // With three lamps the times are three, two and one days before now. A lamp that burns
        // already is skipped but still takes up its day.
        for (size_t i = 0; i < passed.size(); ++i) {
            if (passed[i]->GetRank(0) > 0) continue;
            passed[i]->SetRank(rank, 0);
            passed[i]->lastBattleTime = now - int64_t(passed.size() - i) * PlanSchemaUtil::OneDay;
        }
    }
}

}  // namespace game
