/*
 * Keeps, for one thread, the name tables through which quests, entities and world points are
 * looked up. A constructor walks the story, fills three tables by way of Add and then calls Use,
 * which points the thread's three pointers at them. EnumNames hands out whatever those pointers
 * hold at the moment, and the destructor sets them back to the empty tables.
 */
#include "account/adventure/AdventureNames.h"

#include "data/AdventureRecords.h"
#include "engine/json/Json.h"
#include "engine/record/Type.h"

namespace game {
namespace {

// Empty tables rather than null pointers, so EnumNames has a table to return even when no
// AdventureNames exists.
constexpr EnumType noQuests{"quest", {}}, noEntities{"entity", {}}, noPoints{"world point", {}};
thread_local const EnumType *questNames = &noQuests, *entityNames = &noEntities, *pointNames = &noPoints;

}  // namespace

// The argument only selects the overload; its value is not read.
const EnumType* EnumNames(const QuestName*) { return questNames; }
const EnumType* EnumNames(const EntityName*) { return entityNames; }
const EnumType* EnumNames(const WorldPointName*) { return pointNames; }

void AdventureNames::Table::Add(std::string_view name, int32_t id) {
    // A deque leaves its strings in place as it grows, so the pointers from c_str stay good. In a
    // vector, short strings would move and take their characters with them.
    if (!name.empty()) names.push_back({texts.emplace_back(name).c_str(), id});
}

// Comes last in both constructors, when the lists are complete. A constructor that throws earlier
// leaves the thread's pointers as they were.
void AdventureNames::Use() {
    quests.type = {noQuests.name, quests.names};
    entities.type = {noEntities.name, entities.names};
    points.type = {noPoints.name, points.names};
    questNames = &quests.type;
    entityNames = &entities.type;
    pointNames = &points.type;
}
// Must run on the thread that built the object, as the pointers are per thread. It restores the
// empty tables, not those of an earlier object.
AdventureNames::~AdventureNames() {
    questNames = &noQuests;
    entityNames = &noEntities;
    pointNames = &noPoints;
}

AdventureNames::AdventureNames(const Json& story) {
    for (const Json& group : story["questGroupDatas"])
        for (const Json& quest : group["quests"]) quests.Add(quest["name"].Text(), quest["questId"].Int());
    for (const Json& group : story["entityGroupDatas"])
        for (const Json& entity : group["entities"]) entities.Add(entity["name"].Text(), entity["staticEntityId"].Int());
    for (const Json& point : story["pointDatas"]) points.Add(point["name"].Text(), point["uid"].Int());
    Use();
}

AdventureNames::AdventureNames(const AdventureCoreData& story) {
    for (const QuestGroupData& group : story.questGroupDatas)
        for (const QuestData& quest : group.quests) quests.Add(quest.name, quest.questId);
    for (const EntityGroupData& group : story.entityGroupDatas)
        for (const EntityData& entity : group.entities) entities.Add(entity.name, entity.staticEntityId);
    for (const Ptr<WorldPointData>& point : story.pointDatas) points.Add(point->name, point->uid);
    Use();
}

}  // namespace game
