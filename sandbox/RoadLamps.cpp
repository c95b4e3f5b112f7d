/*
 * Finds out from the caller's own record whether the lamps along a road of quests are lit. Both
 * questions look up the road and leave the answer to IsLastLit, which looks at one lamp only and,
 * where a stretch has none, goes on to the roads it depends on. Whatever is on no road counts as
 * open.
 */
#include "sandbox/RoadLamps.h"

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "data/AdventureRecords.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

bool IsLit(const Caller& caller, int32_t lamp) {
    const Ptr<AdventureSchema>& road = caller.Team().adventure;
    const Ptr<WorldPointSchema> own = road ? road->GetWorldPoint(lamp) : nullptr;
    return own && own->GetRank(0) != 0;
}

/// Backwards from there: each lamp was fought for only once the one before it was lit.
bool IsLastLit(const Caller& caller, const QuestGroupData& road, size_t count) {
    // Quests without a lamp are passed over; the first lamp found going back decides alone.
    while (count > 0)
        if (const int32_t lamp = caller.Story().LampOf(road.quests[--count].questId)) return IsLit(caller, lamp);
    // No lamp so far: the road's first quest may require quests of other roads, whose lamps are
    // asked for in turn. This ends only if roads don't require each other in a circle.
    return std::ranges::all_of(road.quests.empty() ? List<AdventureConditionData>(Empty) : road.quests[0].requirements,
                               [&](const AdventureConditionData& condition) {
        return condition.type != AdventureConditionData_Type::IfQuestCompleted || RoadLamps::AreLit(caller, condition.refQuestId);
    });
}

}  // namespace

bool RoadLamps::AreLit(const Caller& caller, int32_t questId) {
    if (!caller.IsForStrangers()) return true;
    for (const QuestGroupData& road : caller.Story().questGroupDatas) {
        const auto quest = std::ranges::find(road.quests, questId, &QuestData::questId);
        // One more than the index, so that the quest's own lamp counts; IsReached passes the bare
        // index and leaves it out.
        if (quest != road.quests.end()) return IsLastLit(caller, road, size_t(quest - road.quests.begin()) + 1);
    }
    return true;
}

bool RoadLamps::IsReached(const Caller& caller, int32_t pointUid) {
    if (!caller.IsForStrangers()) return true;
    for (const QuestGroupData& road : caller.Story().questGroupDatas)
        for (size_t i = 0; i < road.quests.size(); ++i)
            if (caller.Story().LampOf(road.quests[i].questId) == pointUid) return IsLastLit(caller, road, i);
    return true;
}

}  // namespace game
