#pragma once

#include <functional>
#include <map>
#include <set>
#include <tuple>

#include "account/adventure/AdventureForEachStack.h"
#include "account/adventure/Entity.h"
#include "engine/base/Dict.h"
#include "engine/object/Event.h"

namespace game {

class MersenneTwister;
struct AdventureCoreData;
struct AdventureSyncContext;
struct WorldPointRelation;

/// Everything that stands in the story's world.
///
/// Entities of the data have its positive numbers. What is made while playing (a quest's targets, the enemies of a repeated battle) has a
/// negative one that never stands for anything else.
class EntityManager {
public:
    EntityManager(AdventureMainSystem& mainSystem, int32_t repeatPointUid)
        : repeatPointUid(repeatPointUid), _adventureMainSystem(mainSystem) {}
    AdventureMainSystem& MainSystem() const { return _adventureMainSystem; }

    /// Throws when two entities share an id.
    void Setup(const AdventureCoreData& coreData, const AdventureSchema* adventureSchema);

    // Null when there is none.
    Ptr<Entity> GetEntityById(int32_t id) const { return _entityMap.ValueOf(id); }
    Ptr<Entity> GetTemplateEntityById(int32_t staticId) const { return _templateEntityMap.ValueOf(staticId); }
    const Dict<int32_t, Ptr<Entity>>& GetTemplateEntityMap() const { return _templateEntityMap; }

    /// Those that were there when the walk began, also when they go meanwhile. `functor` takes an Entity&.
    template <class F>
    void ForEachEntity(F&& functor, bool includeTemplateEntities = false) {
        _entityForEachStack.ForEach(_entities, functor);
        if (includeTemplateEntities)
            for (const auto& [id, entity] : _templateEntityMap) functor(*entity);
        if (!_entityForEachStack.IsWalking()) _removedEntities.clear();
    }

    /// From a template, for a number below 0. Null when either doesn't fit; throws when the number is taken.
    Ptr<Entity> RegisterDynamicEntity(int32_t staticEntityId, int32_t dynamicEntityId,
                                      std::optional<QuestObjectiveTargetContext> dynamicContext = {});
    bool UnregisterDynamicEntity(int32_t entityId);
    bool UnregisterDynamicEntity(const Entity& entity) { return entity.IsDynamic() && UnregisterDynamicEntity(entity.EntityId()); }
    /// Always the same number for the same target. Takes one from `random` in any case, so that what is drawn next doesn't depend on
    /// who asked first.
    int32_t GetQuestObjectiveTargetDynamicEntityId(int32_t questId, int32_t stepId, int32_t objectiveId, int32_t targetIdx,
                                                   MersenneTwister& random);

    // ---- repeated battles: their entities stand around that of a main quest, the last registered is the active one ----
    struct RepeatEntity {
        int32_t entityId, repeatType;
    };
    std::vector<RepeatEntity> RepeatEntities;
    int32_t repeatPointUid;
    int32_t GenerateRepeatEntityId(MersenneTwister& random) { return NewId(random); }
    void RegisterRepeatEntity(int32_t repeatType);
    bool UnregisterRepeatEntity(int32_t entityId) { return UnregisterDynamicEntity(entityId); }
    void ClearRepeatEntities();
    Ptr<Entity> CreateRepeatEntity(int32_t entityId, int32_t repeatType);
    Ptr<Entity> GetRepeatTemplateEntity(int32_t repeatType) const;
    int32_t IndexOfRepeatEntity(int32_t entityId) const;  // -1: none
    bool IsRepeatEntity(int32_t entityId) const { return IndexOfRepeatEntity(entityId) >= 0; }
    bool IsRepeatActiveEntity(int32_t entityId) const { return !RepeatEntities.empty() && RepeatEntities.back().entityId == entityId; }
    const WorldPointData* GetRepeatSourcePointData() const;
    struct RepeatRelationInfo {
        Quest* quest = nullptr;
        Ptr<game::Entity> entity;
        const WorldPointData* pointData = nullptr;
    };
    /// `areaId` 0: where the party is.
    RepeatRelationInfo GetAreaRepeatReferenceEntityRelation(int32_t areaId) const;

    // ---- events of flags wait here until an action is through ----
    struct EntityFlagEvent {
        int32_t entityId;
        AdventureEventType eventType;
        int32_t flag;
    };
    void ReserveEntityFlagEvent(int32_t entityId, AdventureEventType type, int32_t flag) {
        _reservedEntityFlagEvents.push_back({entityId, type, flag});
    }
    const std::vector<EntityFlagEvent>& GetReservedEntityFlagEvents() const { return _reservedEntityFlagEvents; }
    int32_t PropagateReservedEntityFlagEvents();

    /// Behaviours for which the field has to wait are offered here before they start.
    Event<Entity::PendingBehaviorInfo&> RunBehavior;
    void OnPendingEntityBehavior(Entity::PendingBehaviorInfo& pending);

    /// Notes what changed, and takes it as sent.
    bool Sync(AdventureSyncContext& context, AdventureSchema& adventureSchema);

private:
    Ptr<EntitySchema> CloneOrNewEntitySchema(int32_t entityId) const;
    void Add(const Ptr<Entity>& entity);
    int32_t NewId(MersenneTwister& random);

    AdventureMainSystem& _adventureMainSystem;
    Dict<int32_t, Ptr<EntitySchema>> _originalEntitySchemaMap;
    Dict<int32_t, Ptr<Entity>> _entityMap;
    Dict<int32_t, Ptr<Entity>> _templateEntityMap;
    std::vector<EntityFlagEvent> _reservedEntityFlagEvents;
    std::set<int32_t> usedIds;
    std::map<std::tuple<int32_t, int32_t, int32_t, int32_t>, int32_t> targetIds;  // by quest, step, objective and target
    std::vector<std::reference_wrapper<Entity>> _entities;                        // as _entityMap: what walks copy
    std::vector<Ptr<Entity>> _removedEntities;                                    // kept while a walk may still come to them
    AdventureForEachStack<std::reference_wrapper<Entity>> _entityForEachStack;
};

}  // namespace game
