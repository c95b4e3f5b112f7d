/*
 * Holds the entities of a running story, makes more from templates during play, and works out what
 * the server has to be told. Setup splits the data into standing entities and templates; anything
 * made later passes through RegisterDynamicEntity under a number below 0. The map by id owns the
 * entities and a list of references serves the walks, so Add and UnregisterDynamicEntity change
 * both together. Sync compares live states with the copies in _originalEntitySchemaMap, which
 * Setup fills first and each Sync brings up to date.
 */
#include "account/adventure/EntityManager.h"

#include <algorithm>
#include <stdexcept>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "core/MersenneTwister.h"
#include "data/AdventureSyncContext.h"
#include "engine/record/Copy.h"

namespace game {

// The sent schemas must be in the map before entities are built, because CloneOrNewEntitySchema
// looks them up there. With a null `adventureSchema` each entity starts from a fresh state that
// has only its id.
void EntityManager::Setup(const AdventureCoreData& coreData, const AdventureSchema* adventureSchema) {
    if (adventureSchema)
        for (const Ptr<EntitySchema>& schema : adventureSchema->entities)
            if (schema) _originalEntitySchemaMap.Add(schema->eid, schema);
    for (const EntityGroupData& group : coreData.entityGroupDatas)
        for (const EntityData& data : group.entities) {
            const int32_t id = data.staticEntityId;
            // Templates live in a map of their own, so one may have the same number as a standing
            // entity; only two of the same kind clash.
            if (!data.isTemplate) {
                Add(std::make_shared<Entity>(*this, data, CloneOrNewEntitySchema(id)));
                usedIds.insert(id);
            } else if (!_templateEntityMap.Add(id, std::make_shared<Entity>(*this, data, nullptr))) {
                throw std::runtime_error("the story has two entities " + std::to_string(id) + " to make others from");
            }
        }
}

Ptr<EntitySchema> EntityManager::CloneOrNewEntitySchema(int32_t entityId) const {
    // A clone, so that play changes the entity's own state and Sync still has the sent one to
    // compare with.
    if (const Ptr<EntitySchema>* sent = _originalEntitySchemaMap.Find(entityId)) return Clone(*sent);
    const auto schema = std::make_shared<EntitySchema>();
    schema->eid = entityId;
    return schema;
}

void EntityManager::Add(const Ptr<Entity>& entity) {
    // Checked before the list grows: a refused id leaves map and list alike.
    if (!_entityMap.Add(entity->EntityId(), entity))
        throw std::runtime_error("the story has two entities " + std::to_string(entity->EntityId()));
    // Only a reference; the map's pointer keeps the entity alive.
    _entities.push_back(*entity);
}

// ---- what is made while playing ----

Ptr<Entity> EntityManager::RegisterDynamicEntity(int32_t staticEntityId, int32_t dynamicEntityId,
                                                 std::optional<QuestObjectiveTargetContext> dynamicContext) {
    const Ptr<Entity> model = GetTemplateEntityById(staticEntityId);
    // Numbers from 0 up are left to the data, so they are refused here.
    if (!model || dynamicEntityId >= 0) return nullptr;
    // The state is looked up by the dynamic number, not the template's: an entity made again as
    // -57 gets back what was sent for -57.
    const auto entity =
        std::make_shared<Entity>(*this, model->Data(), CloneOrNewEntitySchema(dynamicEntityId), dynamicEntityId, dynamicContext);
    Add(entity);
    // NewId has already put its numbers in usedIds, so the insert succeeds only for a number from
    // elsewhere. Its target is noted then, and GetQuestObjectiveTargetDynamicEntityId later
    // answers with that same number.
    if (usedIds.insert(dynamicEntityId).second && dynamicContext && !entity->IsRepeat())
        targetIds.emplace(std::tuple(dynamicContext->quest->Data().questId, dynamicContext->stepData->id, dynamicContext->objectiveData->id,
                                     dynamicContext->activeTargetIdx),
                          dynamicEntityId);
    return entity;
}

bool EntityManager::UnregisterDynamicEntity(int32_t entityId) {
    // Comes before the lookup, since a repeat entry may have no entity yet. ClearRepeatEntities
    // counts on the entry going in either case, or its loop would never end.
    std::erase_if(RepeatEntities, [&](const RepeatEntity& repeat) { return repeat.entityId == entityId; });
    const Ptr<Entity> entity = GetEntityById(entityId);
    if (!entity) return false;
    // A walk in progress may still hold a reference to it; ForEachEntity lets go once no walk is
    // left.
    if (_entityForEachStack.IsWalking()) _removedEntities.push_back(entity);
    std::erase_if(_entities, [&](const Entity& other) { return &other == entity.get(); });
    // The number stays in usedIds, so NewId won't hand it out again.
    return _entityMap.Remove(entityId);
}

int32_t EntityManager::NewId(MersenneTwister& random) {
    int32_t id;
    // The insert tests and reserves the number in one step. 0 is drawn again, as
    // RegisterDynamicEntity wants a number below it.
    do id = -random.Next();
    while (id == 0 || !usedIds.insert(id).second);
    return id;
}
int32_t EntityManager::GetQuestObjectiveTargetDynamicEntityId(int32_t questId, int32_t stepId, int32_t objectiveId, int32_t targetIdx,
                                                              MersenneTwister& random) {
    // The 0 is a placeholder, replaced at once when the target is new.
    const auto [known, isNew] = targetIds.try_emplace({questId, stepId, objectiveId, targetIdx}, 0);
    if (isNew) known->second = NewId(random);
    else random.Next();
    return known->second;
}

// ---- repeated battles ----

void EntityManager::RegisterRepeatEntity(int32_t repeatType) { RepeatEntities.push_back({NewId(MersenneTwister::Instance()), repeatType}); }
void EntityManager::ClearRepeatEntities() {
    while (!RepeatEntities.empty()) UnregisterDynamicEntity(RepeatEntities.back().entityId);
}
Ptr<Entity> EntityManager::CreateRepeatEntity(int32_t entityId, int32_t repeatType) {
    const Ptr<Entity> model = GetRepeatTemplateEntity(repeatType);
    return model ? RegisterDynamicEntity(model->EntityId(), entityId) : nullptr;
}
Ptr<Entity> EntityManager::GetRepeatTemplateEntity(int32_t repeatType) const {
    const int32_t area = _adventureMainSystem.PlayContext().CurrentAreaId();
    for (const auto& [id, entity] : _templateEntityMap) {
        if (!entity->IsRepeat()) continue;
        const Entity::AreaAndType repeat = entity->RepeatAreaAndType();
        if (repeat.area == area && repeat.type == repeatType) return entity;
    }
    return nullptr;
}
int32_t EntityManager::IndexOfRepeatEntity(int32_t entityId) const {
    const auto found = std::ranges::find(RepeatEntities, entityId, &RepeatEntity::entityId);
    return found == RepeatEntities.end() ? -1 : int32_t(found - RepeatEntities.begin());
}

const WorldPointData* EntityManager::GetRepeatSourcePointData() const {
    std::set<int32_t> seen;  // two quests may share a point, and lead to each other for ever
    // Goes from point to point while each is a sub-point whose first quest is completed. If 7 is
    // such a point and leads to main point 9, the answer is 9. A circle, or a chain that breaks
    // off, gives null.
    for (int32_t uid = repeatPointUid; uid != 0 && seen.insert(uid).second;) {
        const WorldPointData* point = _adventureMainSystem.GetWorldPointData(uid);
        if (!point || !point->isSubPoint) return point;
        const auto relations = _adventureMainSystem.RelationManager().GetWorldPointRelation(uid);
        if (relations.empty()) break;
        if (relations[0].quest->GetState() != QuestStateType::Completed) return point;
        const WorldPointRelation* next = _adventureMainSystem.QuestManager().GetNextMainQuestWorldPointRelation(
            relations[0].quest, [](const WorldPointData&) { return true; });
        uid = next ? next->worldPointUid : 0;
    }
    return nullptr;
}

EntityManager::RepeatRelationInfo EntityManager::GetAreaRepeatReferenceEntityRelation(int32_t areaId) const {
    if (areaId == 0) areaId = _adventureMainSystem.PlayContext().CurrentAreaId();
    const WorldPointData* source = GetRepeatSourcePointData();
    if (!source || source->areaId != areaId) return {};
    for (const WorldPointRelation& relation : _adventureMainSystem.RelationManager().GetWorldPointRelation(source->uid))
        if (relation.quest->Group().Data().type == QuestGroupData_Type::MainQuest) return {relation.quest, relation.entity, source};
    return {};
}

// ---- events ----

int32_t EntityManager::PropagateReservedEntityFlagEvents() {
    // The list is emptied before anything is sent, so events reserved by a handler wait for the
    // next call and don't disturb this loop.
    const std::vector<EntityFlagEvent> events = std::exchange(_reservedEntityFlagEvents, {});
    for (const EntityFlagEvent& event : events) _adventureMainSystem.PropagateEntityFlagEvent(event.entityId, event.eventType, event.flag);
    return int32_t(events.size());
}

void EntityManager::OnPendingEntityBehavior(Entity::PendingBehaviorInfo& pending) {
    if (AdventureCoreUtil::BehaviorContainsExclusiveAction(pending.behavior)) RunBehavior(pending);
    // A handler of RunBehavior may have set `consumed`; then starting it is no longer done here.
    if (!pending.consumed) pending.Start();
}

// ---- the server ----

bool EntityManager::Sync(AdventureSyncContext& context, AdventureSchema& adventureSchema) {
    for (const auto& [id, sent] : _originalEntitySchemaMap) {
        const Ptr<Entity>* entity = _entityMap.Find(id);
        if (!entity || IsRepeatEntity(id) || (*entity)->Schema()->IsInitialState()) context.remEntityIds.push_back(id);
    }
    std::vector<const EntitySchema*> changed;
    for (const Entity& entity : _entities) {
        const EntitySchema& state = *entity.Schema();
        if (state.IsInitialState() || IsRepeatEntity(entity.EntityId())) continue;
        const Ptr<EntitySchema>* sent = _originalEntitySchemaMap.Find(state.eid);
        // Only the flag decides whether a state that was sent before counts as changed.
        if (sent && (*sent)->flag == state.flag) continue;
        // A change travels as removal plus addition: 12 sent with flag 1 and now at 2 is in both
        // lists.
        if (sent) context.remEntityIds.push_back(state.eid);
        changed.push_back(&state);
    }
    // Waits until the walks above are through, as it erases from the map they read, and precedes
    // the additions, so the old entry is gone before the new one comes.
    for (const int32_t id : context.remEntityIds) {
        adventureSchema.RemoveEntitySchemaById(id);
        _originalEntitySchemaMap.Remove(id);
    }
    for (const EntitySchema* state : changed) {
        context.addEntities.push_back(Clone(*state));
        // A second clone, shared by the schema and the baseline but not by the context.
        const Ptr<EntitySchema> sent = Clone(*state);
        adventureSchema.AddEntitySchema(sent);
        _originalEntitySchemaMap.Add(sent->eid, sent);
    }
    return !context.remEntityIds.empty() || !context.addEntities.empty();
}

}  // namespace game
