#pragma once

#include <optional>
#include <span>

#include "account/adventure/EntityActionHandler.h"
#include "account/adventure/EntityData.h"
#include "account/adventure/Quest.h"

namespace game {

class EntityManager;

/// How an action ties an entity to a quest.
struct EntityAndQuestRelation {
    enum Flag { EntityIsStarter = 1, EntityIsCompleter = 2 };

    Ptr<game::Entity> entity;
    game::Quest* quest = nullptr;
    const EntityActionData* actionData = nullptr;
    int32_t flag = 0;

    bool HasFlag(int32_t bits) const { return (flag & bits) != 0; }
};

/// Something that stands in the story's world. It answers events with its behaviours, and says how it looks and where it stands now.
///
/// Its flags are kept by the account, its local flags only as long as it is there.
class Entity : public std::enable_shared_from_this<Entity> {
public:
    /// Whether others hear of an event too.
    enum class PropagateType { All, None };

    /// A behaviour that was chosen and hasn't begun.
    struct PendingBehaviorInfo {
        Ptr<Entity> entity;
        AdventureEventType eventType = AdventureEventType::None;
        int32_t callerEntityId = 0;
        PropagateType propagateType = PropagateType::All;
        IEntityActionHandlerCallback finishCallback;
        const EntityBehaviorData* behavior = nullptr;
        bool consumed = false;  // somebody took it over, and starts it when it suits him

        void Start() const;
    };

    /// `dynamicId` 0: the one of the data. `schema` is null for templates.
    Entity(EntityManager& manager, const EntityData& data, Ptr<EntitySchema> schema, int32_t dynamicId = 0,
           std::optional<QuestObjectiveTargetContext> dynamicContext = {});

    int32_t EntityId() const { return _entityId; }
    bool IsDynamic() const { return _entityId < 0; }
    bool IsRepeat() const { return isRepeat; }
    const EntityData& Data() const { return _entityData; }
    const Ptr<EntitySchema>& Schema() const { return _entitySchema; }
    EntityManager& Manager() const { return _entityManager; }
    AdventureMainSystem& MainSystem() const;
    /// Null for what is no quest's target.
    const QuestObjectiveTargetContext* DynamicContext() const { return _dynamicContext ? &*_dynamicContext : nullptr; }

    // ---- flags: who listens is told when the manager lets the events go ----
    void SetFlag(int32_t bits);
    void UnsetFlag(int32_t bits);
    void SetLocalFlag(int32_t bits);
    void UnsetLocalFlag(int32_t bits);
    void SetInitialState();
    bool CheckFlagAll(int32_t bits) const { return _entitySchema && (_entitySchema->flag & bits) == bits; }
    bool CheckFlagAny(int32_t bits) const { return _entitySchema && (_entitySchema->flag & bits) != 0; }
    bool CheckLocalFlagAll(int32_t bits) const { return (_entityLocalFlag & bits) == bits; }
    bool CheckLocalFlagAny(int32_t bits) const { return (_entityLocalFlag & bits) != 0; }
    int32_t EntityLocalFlag() const { return _entityLocalFlag; }
    void SetEntityLocalFlag(int32_t bits) { _entityLocalFlag = bits; }  // nobody is told

    // ---- events: the first behaviour that fits answers, unless a more important one runs ----
    std::optional<PendingBehaviorInfo> RunBehaviorWithEntityEvent(AdventureEventType type, IEntityActionHandlerCallback finishCallback,
                                                                  bool startImmediately);
    std::optional<PendingBehaviorInfo> RunBehaviorWithEntityEvent(AdventureEventType type, int32_t callerEntityId,
                                                                  PropagateType propagateType, IEntityActionHandlerCallback finishCallback);
    void RunBehaviorWithEntityFlagEvent(AdventureEventType type, int32_t flag) {
        RunBehaviorWithEntityFlagEvent(type, _entityId, flag, PropagateType::All);
    }
    void RunBehaviorWithEntityFlagEvent(AdventureEventType type, int32_t callerEntityId, int32_t flag, PropagateType propagateType);
    void RunBehaviorWithEntitySelfTimerEvent(AdventureEventType type, int32_t timerId);
    void RunBehaviorWithQuestEvent(AdventureEventType type, int32_t questId);
    void RunBehaviorWithQuestStepEvent(AdventureEventType type, int32_t questId, int32_t stepId);
    void RunBehaviorWithRaidEvent(AdventureEventType type, int32_t raidType);
    /// Events that none of its behaviours wait for need not be brought.
    bool ListensTo(uint32_t eventBit) const { return (eventBits & eventBit) != 0; }

    // ---- behaviours ----
    /// False: something at least as important runs.
    bool RunBehaviorActions(const EntityBehaviorData& behavior, IEntityActionHandlerCallback finishCallback);
    /// Without a behaviour: the current one, whose actions nevertheless run to their end, since the story hangs on them.
    void EndBehaviorActions(const EntityBehaviorData* behavior, const IEntityActionHandlerCallback& callback,
                            IEntityActionHandlerResult result, bool clearBehaviorMembers);
    const EntityBehaviorData* CurrentBehaviorData() const { return _currentBehavior; }

    using BehaviorBuffer = std::span<const EntityBehaviorData*>;
    // How many could run now; as many as there is room for are written.
    int32_t GetRunnableBehaviorsByEventTypesNonAlloc(BehaviorBuffer results, std::span<const AdventureEventType> eventTypes) const;
    int32_t GetRunnableBehaviorsByEventTypeNonAlloc(AdventureEventType type, BehaviorBuffer results) const {
        return GetRunnableBehaviorsByEventTypesNonAlloc(results, {&type, 1});
    }
    int32_t GetRunnableBehaviorsWithActionButtonNonAlloc(BehaviorBuffer results) const;

    // ---- what it is like now; null: it has none ----
    const EntityAppearanceData* DesiredAppearanceData() const;
    Ptr<const EntityLocationData> DesiredLocationData() const;
    const EntityAnimationData* DesiredAnimationData() const;
    const EntityTimerData* DesiredTimerData() const;
    /// It is there at all.
    bool IsOnLifetime() const;

    struct AreaAndType {
        int32_t area, type;
    };
    AreaAndType RepeatAreaAndType() const;
    /// `deep`: also those that its conditions ask for. Worked out once.
    const std::vector<int32_t>& GetRelatedQuestIds(bool deep) const;
    /// The quest that it would lead on now. `withHeadMark`: only one that can begin or end here. `buffer` has room for one behaviour.
    Quest* GetProgressiveQuest(bool withHeadMark, BehaviorBuffer buffer = {}) const;
    const EntityAndQuestRelation* GetRelationWithAction(EntityActionType type) const;

private:
    struct BehaviorRun;
    template <class F>
    const EntityBehaviorData* Choose(AdventureEventType type, F&& fits) const;
    bool Holds(const List<AdventureConditionData>& conditions, std::span<const AdventureConditionData_Type> ignored = {}) const;
    template <class T>
    const T* FirstThatHolds(const List<T>& list) const;
    void ReserveFlagEvent(AdventureEventType type, int32_t bits);
    void Step(const Ptr<BehaviorRun>& run, IEntityActionHandlerResult result);
    void End(BehaviorRun& run, IEntityActionHandlerResult result, bool clearBehaviorMembers);
    Ptr<const EntityLocationData> RepeatLocation(const Ptr<const EntityLocationData>& own) const;

    EntityManager& _entityManager;
    const EntityData& _entityData;
    const Ptr<EntitySchema> _entitySchema;
    const int32_t _entityId;
    const std::optional<QuestObjectiveTargetContext> _dynamicContext;
    const bool isRepeat;
    uint32_t eventBits = 0;
    int32_t _entityLocalFlag = 0;
    const EntityBehaviorData* _currentBehavior = nullptr;
    int32_t _currentBehaviorRevisionId = 0;
    std::weak_ptr<BehaviorRun> currentRun;

    mutable std::optional<std::vector<int32_t>> _relatedQuestIdsNormal, _relatedQuestIdsDeep;
    mutable const Entity* _repeatRefEntity = nullptr;
    mutable int32_t _repeatRefPointUid = 0;
    mutable Ptr<const EntityLocationData> _repeatLocationData;
};

}  // namespace game
