/*
 * Answers questions about the running adventure: which behaviour of an entity can run, where the
 * main quest leads, which map point gives the reward of a repeat stage and from where to teleport
 * into an area. The methods mostly start at Story() and follow its relations between quests,
 * entities and world points, while world data comes through the team's adventure and may be null.
 * A missing link ends in null, 0 or an empty result, which callers have to check. Nearly all of it
 * only reads; the exception is GetRepeatStageData, which also writes a stage into the shared stage
 * table.
 */
#include "screens/adventure/AdventureContextHelper.h"

#include <algorithm>

#include "account/adventure/AdventureConditionChecker.h"
#include "account/adventure/AdventureCoreUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "ui/UIPopupBase.h"

namespace game {
namespace {

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

const WorldData* World() {
    const Ptr<AdventureSchema>& adventure = Team().adventure;
    return adventure ? adventure->GetWorldData() : nullptr;
}

int32_t AreaOf(const Entity& entity) { return AdventureCoreUtil::GetMajorAreaFromLocationDataArray(entity.Data().locations, 0); }

// A relation counts as a battle when its action opens the adventure entry popup. The first in the
// manager's order is taken.
const EntityAndQuestRelation* FirstBattle(const Quest& quest) {
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(quest))
        if (relation.actionData->type == EntityActionType::ShowAdventureEntryPopup) return &relation;
    return nullptr;
}

}  // namespace

// ---- behaviours ----

bool AdventureContextHelper::CanRunLightActions(bool exceptExclusiveAction) {
    // AdventureSurroundings::current is used without a check, so it has to be set before this is
    // called. An open popup blocks light actions even on a free field.
    return AdventureSurroundings::current->IsFieldFree(exceptExclusiveAction) && !UIPopupBase::GetLastPopup();
}

// Looks at what the referred entity is doing now, not at the behaviour the event belongs to, so
// the answer can change from one call to the next. Events of other kinds are turned away before
// refEntityId is read as an entity id.
bool AdventureContextHelper::IsEventByExclusiveAction(const AdventureEventData& evt) {
    if (!AdventureEventTypeExtension::IsEntityEvent(evt.type) && !AdventureEventTypeExtension::IsEntityFlagEvent(evt.type)) return false;
    const Ptr<Entity> entity = Story().EntityManager().GetEntityById(evt.refEntityId);
    return entity && AdventureCoreUtil::BehaviorContainsExclusiveAction(entity->CurrentBehaviorData());
}

// The first behaviour in data order that passes wins, and conditions are evaluated only once type
// and caller fit. A caller of 0 in the data stands for the entity itself: on entity 7 such a
// behaviour answers to callerEntityId 7 only, while one that names 12 answers to 12.
const EntityBehaviorData* AdventureContextHelper::GetEntityRunnableBehaviorByEventType(const Entity& entity, AdventureEventType eventType,
                                                                                       int32_t callerEntityId) {
    if (!AdventureEventTypeExtension::IsEntityEvent(eventType)) return nullptr;
    for (const EntityBehaviorData& behavior : entity.Data().behaviors) {
        const int32_t caller = behavior.evt.refEntityId;
        if (behavior.evt.type == eventType && (caller == callerEntityId || (caller == 0 && callerEntityId == entity.EntityId())) &&
            AdventureConditionChecker::Evaluate(behavior.conditions, {Story(), nullptr, &entity}))
            return &behavior;
    }
    return nullptr;
}

// An empty filter lets every objective type through. Null means either that the entity has no
// objective context or that its type isn't in the filter.
const QuestObjectiveTargetContext* AdventureContextHelper::GetEntityQuestObjectiveTargetContextForType(
    const Entity& entity, std::span<const QuestObjectiveData_Type> filterTypes) {
    const QuestObjectiveTargetContext* context = entity.DynamicContext();
    if (!context || filterTypes.empty()) return context;
    return std::ranges::find(filterTypes, context->objectiveData->type) != filterTypes.end() ? context : nullptr;
}
const QuestObjectiveTargetContext* AdventureContextHelper::GetEntityQuestObjectiveTargetContextForSearchOrGathering(const Entity& entity) {
    // Delivery passes as well, though the method's name doesn't mention it.
    static constexpr QuestObjectiveData_Type types[] = {QuestObjectiveData_Type::Search, QuestObjectiveData_Type::Gathering,
                                                        QuestObjectiveData_Type::Delivery};
    return GetEntityQuestObjectiveTargetContextForType(entity, types);
}

// ---- quests ----

/// The group's far end counts only as a direct neighbour.
static Quest* NearestShown(Quest* quest, int32_t direction) {
    // A quest that isn't marked to be ignored stands for itself, so the direction matters only for
    // ignored ones.
    if (!quest->Data().ignoreQuestAutoPathFind) return quest;
    const QuestGroup& group = quest->Group();
    const int32_t end = direction < 0 ? 0 : group.CountQuests() - 1;
    int32_t index = quest->Index();
    if (index == end) return nullptr;
    // Direction has to be 1 or -1, since the loop stops by comparing with the end. In a group of
    // five, going up from index 1 looks at 2 and 3 but not at 4, while going up from 3 does look
    // at 4.
    do {
        Quest* next = group.GetQuestAt(index += direction);
        if (!next->Data().ignoreQuestAutoPathFind) return next;
    } while (index != end && index + direction != end);
    return nullptr;
}
// Tries the wanted direction first and the opposite one only if that finds nothing. Null when
// neither way has a quest to show.
Quest* AdventureContextHelper::GetRepQuest(Quest* quest, int32_t direction) {
    if (!quest) return nullptr;
    Quest* found = NearestShown(quest, direction);
    return found ? found : NearestShown(quest, -direction);
}

Ptr<const EntityLocationData> AdventureContextHelper::GetMainQuestLocationData(const Quest& quest, bool runnableEntity) {
    static constexpr AdventureEventType events[] = {AdventureEventType::OnClickActionButton, AdventureEventType::OnEnterEntitySensor,
                                                    AdventureEventType::OnLeaveEntitySensor};
    for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(quest)) {
        // One slot is enough, because only a count of zero matters here; the behaviour itself
        // isn't used.
        const EntityBehaviorData* buffer[1];
        if (runnableEntity && relation.entity->GetRunnableBehaviorsByEventTypesNonAlloc(buffer, events) == 0) continue;
        if (const auto location = relation.entity->DesiredLocationData()) return location;
    }
    return nullptr;
}

// Falls back to area 1 with no quest. Completed quests are remembered but passed over, so the
// first unfinished quest with a location wins, and if all are completed the last one with a
// location stays. Say a completed quest lies in area 3 and the next, unfinished, in area 4: the
// answer is 4, or 5 if the first of its entities that can run something and has a location is in
// area 5.
AdventureContextHelper::AreaAndQuest AdventureContextHelper::GetMainQuestAreaId() {
    AreaAndQuest found{1, nullptr};
    const QuestGroup* group = Story().QuestManager().GetMainQuestGroup();
    if (!group) return found;
    for (Quest* quest : group->Quests()) {
        const auto location = GetMainQuestLocationData(*quest, false);
        if (!location) continue;
        found = {location->areaId, quest};
        if (quest->GetState() == QuestStateType::Completed) continue;
        if (const auto now = GetMainQuestLocationData(*quest, true)) found.areaId = now->areaId;
        break;
    }
    return found;
}

std::vector<Quest*> AdventureContextHelper::ListAllSubQuests() {
    std::vector<Quest*> all;
    Story().QuestManager().ForEachQuestGroup([&](const QuestGroup& group) {
        if (group.Data().type == QuestGroupData_Type::SubQuest) all.insert(all.end(), group.Quests().begin(), group.Quests().end());
    });
    return all;
}

// The area is that of the first battle found in quest order. Groups of another type, and groups
// without a battle, give 0.
int32_t AdventureContextHelper::GetArealQuestGroupAreaId(const QuestGroup& group) {
    if (group.Data().type != QuestGroupData_Type::ArealQuest) return 0;
    for (const Quest* quest : group.Quests())
        if (const EntityAndQuestRelation* battle = FirstBattle(*quest)) return AreaOf(*battle->entity);
    return 0;
}
QuestGroup* AdventureContextHelper::GetArealQuestGroup(int32_t areaId) {
    return Story().QuestManager().FindQuestGroup([&](const QuestGroup& group) {
        if (group.Data().type != QuestGroupData_Type::ArealQuest) return false;
        for (const Quest* quest : group.Quests())
            for (const EntityAndQuestRelation& relation : Story().RelationManager().GetEntityAndQuestRelations(*quest)) {
                const int32_t area = AreaOf(*relation.entity);
                // The first battle whose area has a local part settles the whole group: the return
                // leaves the lambda whether or not the area matches, and later battles aren't
                // compared. GetArealQuestGroupAreaId has no such filter on the local part.
                if (relation.actionData->type == EntityActionType::ShowAdventureEntryPopup && AdventureCoreUtil::GetAreaLocal(area) > 0)
                    return area == areaId;
            }
        return false;
    });
}

// ---- points of the world map ----

const WorldPointData* AdventureContextHelper::GetAreaWorldPoint(int32_t areaId, int32_t openOrder) {
    if (World())
        for (const Ptr<WorldPointData>& point : World()->points)
            if (point->pointType == WorldPointType::Field && point->areaId == areaId && point->openOrder == openOrder) return point.get();
    return nullptr;
}

// A point may have several relations; the first one speaks for it.
Quest* AdventureContextHelper::GetRelatedQuestFromWorldPoint(int32_t pointUid) {
    const auto relations = Story().RelationManager().GetWorldPointRelation(pointUid);
    return relations.empty() ? nullptr : relations[0].quest;
}

// The search starts beside the source, so the source itself is never the answer. It ends when
// GetQuestAt gives null, and direction must not be 0 or it would stay on one quest. Only the first
// relation of each quest is considered, and a quest whose point is of the wrong kind is stepped
// over.
const WorldPointRelation* AdventureContextHelper::GetNextMainQuestWorldPointRelation(const Quest* source, int32_t direction,
                                                                                     SpotType spotType) {
    if (!source || !World()) return nullptr;
    for (int32_t i = source->Index() + direction; const Quest* quest = source->Group().GetQuestAt(i); i += direction) {
        const auto relations = Story().RelationManager().GetWorldPointRelation(*quest);
        const WorldPointData* point = relations.empty() ? nullptr : World()->GetWorldPointData(relations[0].worldPointUid);
        if (point && (spotType == SpotType::Any || point->isSubPoint == (spotType == SpotType::Sub))) return &relations[0];
    }
    return nullptr;
}

// A main point is its own reward point. A sub point passes the reward on to the next main point
// along the main quest, and the result is null if none follows. Without a source the repeat source
// of the entity manager is used.
const WorldPointData* AdventureContextHelper::GetRepeatRewardPointData(const WorldPointData* source) {
    if (!source) source = Story().EntityManager().GetRepeatSourcePointData();
    if (!source || !source->isSubPoint) return source;
    const WorldPointRelation* next = GetNextMainQuestWorldPointRelation(source->uid, 1, SpotType::Main);
    return next ? World()->GetWorldPointData(next->worldPointUid) : nullptr;
}
// Both ids are set or both are 0. A stage that isn't a repeat stage gives zeros silently, whereas
// a missing source or reward point is logged too.
AdventureContextHelper::SourceAndReward AdventureContextHelper::GetRepeatSourceAndRewardStageIds(int32_t repeatStageId) {
    if (!AdventureCoreUtil::IsRepeatStage(repeatStageId)) return {0, 0};
    const WorldPointData* source = Story().EntityManager().GetRepeatSourcePointData();
    const WorldPointData* reward = source ? GetRepeatRewardPointData(source) : nullptr;
    if (!source) LogError("모험 반복퀘 참조 포인트 없음, stageId = " + std::to_string(repeatStageId));
    else if (!reward) LogError("모험 반복퀘 보상 포인트 없음, stageId = " + std::to_string(repeatStageId));
    else return {source->stageId, reward->stageId};
    return {0, 0};
}

// Builds the repeat stage for a point from three rows: the stage of the reference point, the stage
// that gives its reward, and the target's, which supplies the id. It also needs a main quest in
// play. If anything is missing it gives null before the table is touched.
const StageData* AdventureContextHelper::GetRepeatStageData(int32_t dstPointUid) {
    const Quest* main = Story().QuestManager().GetPlayingMainQuest();
    const EntityManager::RepeatRelationInfo reference = Story().EntityManager().GetAreaRepeatReferenceEntityRelation(0);
    if (!main || !reference.quest || !World()) return nullptr;
    const StageBalanceData& stages = StageRows();
    const auto stageOf = [&](const WorldPointData* point) { return point ? stages.FindStageData(point->stageId) : nullptr; };
    const StageData* source = stageOf(reference.pointData);
    const StageData* reward = stageOf(GetRepeatRewardPointData(reference.pointData));
    const StageData* target = stageOf(World()->GetWorldPointData(dstPointUid));
    if (!source || !reward || !target) return nullptr;
    const int32_t type = AdventureCoreUtil::GetRepeatAreaAndType(dstPointUid).type;
    // The stage must be stored before the lookup below, which reads it back under the same id.
    // Other readers of the stage table see it from then on as well.
    stages.SetRepeatStage(AdventureCoreUtil::GetRepeatStageData(type, *source, *reward, target->stageId));
    return stages.FindStageData(target->stageId);
}

// ---- ways between areas ----

std::vector<AdventureContextHelper::Teleport> AdventureContextHelper::GetAreaTeleportEntities(int32_t sourceAreaId, int32_t targetAreaId) {
    // Collects source and target entities joined by a Teleport action, judging each entity by the
    // area of its locations. Negative ids or two equal areas give an empty list. Lifetime isn't
    // checked here; GetAreaTeleportEntity does that.
    std::vector<Teleport> pairs;
    if (sourceAreaId < 0 || targetAreaId < 0 || sourceAreaId == targetAreaId) return pairs;
    Story().EntityManager().ForEachEntity([&](Entity& entity) {
        if (AreaOf(entity) != sourceAreaId) return;
        for (const EntityBehaviorData& behavior : entity.Data().behaviors)
            for (const EntityActionData& action : behavior.actions) {
                if (action.type != EntityActionType::Teleport) continue;
                const Ptr<Entity> target = Story().EntityManager().GetEntityById(action.refEntityId);
                if (!target || AreaOf(*target) != targetAreaId) continue;
                // Several behaviours or actions of one entity may lead to the same target, and
                // such a pair is listed once.
                const bool isKnown =
                    std::ranges::any_of(pairs, [&](const Teleport& pair) { return pair.source.get() == &entity && pair.target == target; });
                if (!isKnown) pairs.push_back({entity.shared_from_this(), target});
            }
    });
    return pairs;
}
// Prefers the first pair whose two ends are both on their lifetime. Failing that it still gives
// the last pair, so a result doesn't prove that the teleport is active now; with no pairs at all
// both ends are empty.
AdventureContextHelper::Teleport AdventureContextHelper::GetAreaTeleportEntity(int32_t sourceAreaId, int32_t targetAreaId) {
    const std::vector<Teleport> pairs = GetAreaTeleportEntities(sourceAreaId, targetAreaId);
    for (const Teleport& pair : pairs)
        if (pair.source->IsOnLifetime() && pair.target->IsOnLifetime()) return pair;
    return pairs.empty() ? Teleport() : pairs.back();
}

// Chooses the area from which the target would be entered and gives the arrival entity of that
// teleport. It moves nobody, and is null when no teleport joins the two areas.
Ptr<Entity> AdventureContextHelper::GetAreaJumpTeleportTargetEntity(int32_t targetAreaId) {
    const int32_t here = Story().PlayContext().CurrentAreaId();
    const int32_t mainHere = AdventureCoreUtil::GetAreaTheme(here), mainTarget = AdventureCoreUtil::GetAreaTheme(targetAreaId);
    int32_t from;
    // The order of the cases matters. A local target is entered from its theme's area, and a
    // theme's area from the local area the player is in. Otherwise a neighbour by number serves:
    // for target 3 that is 4 when the current theme is higher, else 2. Target 1 within the same
    // theme uses 2, because 1 - 1 would give 0.
    if (AdventureCoreUtil::GetAreaLocal(targetAreaId) > 0) from = mainTarget;
    else if (AdventureCoreUtil::GetAreaLocal(here) > 0 && mainHere == mainTarget) from = here;
    else if (mainHere > mainTarget) from = targetAreaId + 1;
    else if (mainHere == mainTarget && targetAreaId == 1) from = 2;
    else from = targetAreaId - 1;
    return GetAreaTeleportEntity(from, targetAreaId).target;
}

}  // namespace game
