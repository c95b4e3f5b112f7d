/*
 * Runs one entity of the adventure: it picks the behaviour that answers an event, carries out its
 * actions in turn, and works out from conditions how and where the entity is now. An event goes
 * through Choose to RunBehaviorActions, and from there Step calls itself through each action's
 * answer until End. Flags, the current behaviour and its revision number are the state these
 * share. The queries further down rest on the same condition check, Holds, and mostly take the
 * first entry in data order that passes.
 */
#include "account/adventure/Entity.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "account/adventure/AdventureConditionChecker.h"
#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"

namespace game {

using Events = AdventureEventTypeExtension;

// A dynamicId other than 0 replaces the static id, so several entities can share one EntityData
// and still be told apart.
Entity::Entity(EntityManager& manager, const EntityData& data, Ptr<EntitySchema> schema, int32_t dynamicId,
               std::optional<QuestObjectiveTargetContext> dynamicContext)
    : _entityManager(manager),
      _entityData(data),
      _entitySchema(std::move(schema)),
      _entityId(dynamicId ? dynamicId : data.staticEntityId),
      _dynamicContext(std::move(dynamicContext)),
      isRepeat(data.name.find("_Repeat_") != String::npos) {
    // Gathers the event types that occur in the data, so Choose can turn down the others without
    // walking the behaviours.
    for (const EntityBehaviorData& behavior : data.behaviors) eventBits |= Events::BitOf(behavior.evt.type);
}

AdventureMainSystem& Entity::MainSystem() const { return _entityManager.MainSystem(); }

bool Entity::Holds(const List<AdventureConditionData>& conditions, std::span<const AdventureConditionData_Type> ignored) const {
    return AdventureConditionChecker::Evaluate(conditions, {MainSystem(), nullptr, this, ignored});
}

// ---- flags ----

void Entity::ReserveFlagEvent(AdventureEventType type, int32_t bits) { _entityManager.ReserveEntityFlagEvent(_entityId, type, bits); }
// The bits change before the event is reserved, so conditions checked for that event see the new
// flag. The event carries the bits asked for, even those that were set already.
void Entity::SetFlag(int32_t bits) {
    _entitySchema->flag |= bits;
    ReserveFlagEvent(AdventureEventType::OnSetEntityFlag, bits);
}
void Entity::UnsetFlag(int32_t bits) {
    _entitySchema->flag &= ~bits;
    ReserveFlagEvent(AdventureEventType::OnUnsetEntityFlag, bits);
}
// Local flags live in this object, the others in the entity's schema.
void Entity::SetLocalFlag(int32_t bits) {
    _entityLocalFlag |= bits;
    ReserveFlagEvent(AdventureEventType::OnSetEntityLocalFlag, bits);
}
void Entity::UnsetLocalFlag(int32_t bits) {
    _entityLocalFlag &= ~bits;
    ReserveFlagEvent(AdventureEventType::OnUnsetEntityLocalFlag, bits);
}
// Clears both kinds of flag without reserving an event, so no behaviour answers the reset.
void Entity::SetInitialState() {
    _entitySchema->flag = 0;
    _entityLocalFlag = 0;
}

// ---- which behaviour answers ----

static void MustBe(bool fits, AdventureEventType type) {
    // Each kind of event is matched by other fields of its data. Without this check a wrong type
    // would be compared by ids that mean something else.
    if (!fits) throw std::logic_error("event " + std::to_string(int32_t(type)) + " is of another kind");
}

// The first behaviour in data order wins, whatever its priority; that counts only against one
// already running. Conditions are checked last, after type and ids fit.
template <class F>
const EntityBehaviorData* Entity::Choose(AdventureEventType type, F&& fits) const {
    if (!ListensTo(Events::BitOf(type))) return nullptr;
    for (const EntityBehaviorData& behavior : _entityData.behaviors)
        if (behavior.evt.type == type && fits(behavior.evt) && Holds(behavior.conditions)) return &behavior;
    return nullptr;
}

// Does not check the conditions again: the choice made when this was created stands. The event is
// passed on even if RunBehaviorActions refuses because another behaviour is running.
void Entity::PendingBehaviorInfo::Start() const {
    entity->RunBehaviorActions(*behavior, finishCallback);
    if (propagateType == PropagateType::All) entity->MainSystem().PropagateEntityEvent(entity->EntityId(), eventType);
}

// With startImmediately false nothing runs or is passed on until the caller calls Start on the
// result. An empty result means no behaviour fits; the finish callback is then dropped without a
// call.
std::optional<Entity::PendingBehaviorInfo> Entity::RunBehaviorWithEntityEvent(AdventureEventType type,
                                                                              IEntityActionHandlerCallback finishCallback,
                                                                              bool startImmediately) {
    auto pending = RunBehaviorWithEntityEvent(type, _entityId, PropagateType::All, std::move(finishCallback));
    if (pending && startImmediately) pending->Start();
    return pending;
}
std::optional<Entity::PendingBehaviorInfo> Entity::RunBehaviorWithEntityEvent(AdventureEventType type, int32_t callerEntityId,
                                                                              PropagateType propagateType,
                                                                              IEntityActionHandlerCallback finishCallback) {
    MustBe(Events::IsEntityEvent(type), type);
    const EntityBehaviorData* behavior = Choose(type, [&](const AdventureEventData& evt) {
        // A 0 means the entity itself. For entity 12, its own event fits 12 or 0, while an event
        // of entity 30 fits only 30.
        return evt.refEntityId == callerEntityId || (evt.refEntityId == 0 && callerEntityId == _entityId);
    });
    if (!behavior) return {};
    // Holds the entity by shared pointer, so a start put off until later still finds it. The
    // entity must therefore itself be owned by a shared pointer.
    return PendingBehaviorInfo{shared_from_this(), type, callerEntityId, propagateType, std::move(finishCallback), behavior};
}

void Entity::RunBehaviorWithEntityFlagEvent(AdventureEventType type, int32_t callerEntityId, int32_t flag, PropagateType propagateType) {
    MustBe(Events::IsEntityFlagEvent(type), type);
    // All the flag bits the behaviour names must be among those of the event: bits 6 fit a
    // behaviour that names 2, but not one that names 3. One that names 0 fits any bits.
    const EntityBehaviorData* behavior = Choose(type, [&](const AdventureEventData& evt) {
        return (evt.refEntityId == callerEntityId || (evt.refEntityId == 0 && callerEntityId == _entityId)) &&
               (flag & evt.entityFlag) == evt.entityFlag;
    });
    if (behavior) RunBehaviorActions(*behavior, nullptr);
    // Passed on even when no behaviour here answered, unlike the entity events above, which travel
    // only with a behaviour that was found.
    if (propagateType == PropagateType::All) MainSystem().PropagateEntityFlagEvent(_entityId, type, flag);
}
void Entity::RunBehaviorWithEntitySelfTimerEvent(AdventureEventType type, int32_t timerId) {
    MustBe(Events::IsEntityTimerEvent(type), type);
    if (const auto* behavior = Choose(type, [&](const AdventureEventData& evt) { return evt.timerId == timerId; }))
        RunBehaviorActions(*behavior, nullptr);
}
void Entity::RunBehaviorWithQuestEvent(AdventureEventType type, int32_t questId) {
    MustBe(Events::IsQuestEvent(type), type);
    if (const auto* behavior = Choose(type, [&](const AdventureEventData& evt) { return evt.refQuestId == questId; }))
        RunBehaviorActions(*behavior, nullptr);
}
void Entity::RunBehaviorWithQuestStepEvent(AdventureEventType type, int32_t questId, int32_t stepId) {
    MustBe(Events::IsQuestStepEvent(type), type);
    // Authors name the quest or the step: either is enough.
    if (const auto* behavior =
            Choose(type, [&](const AdventureEventData& evt) { return evt.refQuestId == questId || evt.stepId == stepId; }))
        RunBehaviorActions(*behavior, nullptr);
}
void Entity::RunBehaviorWithRaidEvent(AdventureEventType type, int32_t raidType) {
    MustBe(Events::IsRaidEvent(type), type);
    if (const auto* behavior = Choose(type, [&](const AdventureEventData& evt) { return evt.raidType == raidType; }))
        RunBehaviorActions(*behavior, nullptr);
}

// ---- running a behaviour ----

/// The actions of one behaviour, one by one, each when the one before has answered.
struct Entity::BehaviorRun {
    // Keeps the entity alive while an action has yet to answer.
    Ptr<Entity> entity;
    std::weak_ptr<const void> story;  // signed out meanwhile: whatever answers then finds nobody
    IEntityActionHandlerCallback finishCallback;
    // Compared with the entity's number at each step; a difference means that a newer run has
    // taken over.
    int32_t revisionId = 0;
    // Set once the end handler is being told of this run, so that a late answer does not tell it
    // again.
    bool endTold = false;
    EntityActionHandlerContext context;  // of the action that runs
};

// Returns false, without calling finishCallback, if the running behaviour has to be let finish. A
// lower number is more urgent: while priority 3 runs, 3 and 5 are refused and 2 takes over.
// Lifetime events get through whatever the priority.
bool Entity::RunBehaviorActions(const EntityBehaviorData& behavior, IEntityActionHandlerCallback finishCallback) {
    if (_currentBehavior && _currentBehavior->priority <= behavior.priority && !Events::IsEntityLifetimeEvent(behavior.evt.type))
        return false;
    AdventureMainSystem& system = MainSystem();
    // Told before _currentBehavior changes, so during this call the entity still shows the
    // behaviour that is about to be replaced.
    system.OnRunBehaviorActions(*this, behavior);
    _currentBehavior = &behavior;

    const auto run = std::make_shared<BehaviorRun>();
    run->entity = shared_from_this();
    run->story = system.Life();
    run->finishCallback = std::move(finishCallback);
    // The new number makes the run before this one stop at its next answer; nothing is cancelled
    // at once.
    run->revisionId = ++_currentBehaviorRevisionId;
    EntityActionHandlerContext& context = run->context;
    context.owner = run->entity;
    context.behavior = &behavior;
    // One before the first action, which is how Step recognises the start.
    context.curActionIdx = -1;
    context.maxActionIdx = int32_t(behavior.actions.size()) - 1;
    for (int32_t i = 0; i <= context.maxActionIdx; ++i) {
        const EntityActionType type = behavior.actions[size_t(i)].type;
        if (type == EntityActionType::ShowCutscene) context.indicesShowCutscene.push_back(i);
        else if (type == EntityActionType::Teleport) context.indicesTeleport.push_back(i);
        else if (type == EntityActionType::CompleteQuest) context.indicesCompleteQuest.push_back(i);
    }
    // Only the first teleport is looked at, and its target's place is taken as it is now, before
    // any action has run. A missing target or one without a location counts as the same area.
    if (!context.indicesTeleport.empty()) {
        const int32_t targetId = behavior.actions[size_t(context.indicesTeleport[0])].refEntityId;
        const Ptr<Entity> target = _entityManager.GetEntityById(targetId);
        const Ptr<const EntityLocationData> location = target ? target->DesiredLocationData() : nullptr;
        context.isTeleportToDifferentArea = location && location->areaId != system.PlayContext().CurrentAreaId();
    }
    // Must be set before the first Step: actions may answer within the call and reach the end
    // there, where EndBehaviorActions looks for this run.
    currentRun = run;
    Step(run, IEntityActionHandlerResult::Ok);
    return true;
}

// Called once to start and then with each action's answer. With two actions the index goes from -1
// to 0 to 1, and the answer to the second one ends the run. A behaviour without actions ends at
// once with Ok, and the begin handler is not asked.
void Entity::Step(const Ptr<BehaviorRun>& run, IEntityActionHandlerResult result) {
    // Comes before MainSystem is touched. The finish callback is not called in this case.
    if (run->story.expired()) return;
    AdventureMainSystem& system = MainSystem();
    EntityActionHandlerContext& context = run->context;
    // Leaves _currentBehavior alone, as it now belongs to the newer run.
    if (run->revisionId != _currentBehaviorRevisionId) return End(*run, IEntityActionHandlerResult::Stop, false);  // another has begun
    if (result == IEntityActionHandlerResult::Stop || context.curActionIdx >= context.maxActionIdx) return End(*run, result, true);
    // Asked once, before the first action. A refusal ends the run as stopped.
    if (context.curActionIdx < 0 && !system.HandleBeginEntityBehaviorEntityAction(*this, *context.behavior))
        return End(*run, IEntityActionHandlerResult::Stop, true);

    const int32_t index = ++context.curActionIdx;
    context.curAction = &context.behavior->actions[size_t(index)];
    // A copy, because a nested Step moves the index and curAction of the shared context while the
    // handler may still be reading it.
    const EntityActionHandlerContext now = context;  // the answer may come within the call, and with it the next action
    system.HandleEntityAction(now, [run](IEntityActionHandlerResult answer) { run->entity->Step(run, answer); });
}

/// The handler hears of the end once, even when the field was left long ago and the actions have run on since.
void Entity::End(BehaviorRun& run, IEntityActionHandlerResult result, bool clearBehaviorMembers) {
    if (!run.endTold) return EndBehaviorActions(run.context.behavior, run.finishCallback, result, clearBehaviorMembers);
    if (clearBehaviorMembers) _currentBehavior = nullptr;
    if (run.finishCallback) run.finishCallback(result);
}

// Also serves a caller that has no behaviour at hand: null then means the current one, and the
// callback passed along is not used. The run's own finish callback still follows when its pending
// action answers, through End.
void Entity::EndBehaviorActions(const EntityBehaviorData* behavior, const IEntityActionHandlerCallback& callback,
                                IEntityActionHandlerResult result, bool clearBehaviorMembers) {
    const IEntityActionHandlerCallback finish = behavior ? callback : nullptr;
    if (!behavior) behavior = _currentBehavior;
    if (!behavior) return;
    // Marked before the handlers below are called, so an answer that arrives during them finds the
    // end already told.
    if (const Ptr<BehaviorRun> run = currentRun.lock(); run && run->context.behavior == behavior) run->endTold = true;
    // Cleared before the handlers, so one of them can start a new behaviour without being refused
    // for priority, and that new one is not wiped afterwards.
    if (clearBehaviorMembers) _currentBehavior = nullptr;
    MainSystem().HandleEndEntityBehaviorEntityAction(*this, *behavior, result == IEntityActionHandlerResult::Stop);
    if (finish) finish(result);
}

// Fills the caller's buffer in data order and stops when it is full, so the count never exceeds
// its size. Only behaviours with refEntityId 0 are taken; one that names an entity, even this one,
// is left out. A type that is no entity event makes the whole answer 0.
int32_t Entity::GetRunnableBehaviorsByEventTypesNonAlloc(BehaviorBuffer results, std::span<const AdventureEventType> eventTypes) const {
    if (results.empty() || !std::ranges::all_of(eventTypes, Events::IsEntityEvent)) return 0;
    int32_t count = 0;
    for (const EntityBehaviorData& behavior : _entityData.behaviors) {
        if (size_t(count) == results.size()) break;
        if (std::ranges::find(eventTypes, behavior.evt.type) != eventTypes.end() && behavior.evt.refEntityId == 0 &&
            Holds(behavior.conditions))
            results[size_t(count++)] = &behavior;
    }
    return count;
}
int32_t Entity::GetRunnableBehaviorsWithActionButtonNonAlloc(BehaviorBuffer results) const {
    static constexpr AdventureEventType types[] = {AdventureEventType::OnClickActionButton, AdventureEventType::OnEnterEntitySensor};
    const int32_t count = GetRunnableBehaviorsByEventTypesNonAlloc(results, types);
    // Only the first behaviour found decides. If merely coming near sets it off and it does not
    // teleport, the answer is 0 even when a button behaviour follows it, though the buffer stays
    // filled.
    const bool isSensorOnly = count > 0 && results[0]->evt.type == AdventureEventType::OnEnterEntitySensor &&
                              AdventureCoreUtil::EntityActionIndexOfActionType(results[0]->actions, EntityActionType::Teleport) < 0;
    return isSensorOnly ? 0 : count;
}

// ---- what it is like now ----

template <class T>
const T* Entity::FirstThatHolds(const List<T>& list) const {
    for (const T& item : list)
        if (Holds(item.conditions)) return &item;
    return nullptr;
}
const EntityAppearanceData* Entity::DesiredAppearanceData() const { return FirstThatHolds(_entityData.appearances); }
const EntityAnimationData* Entity::DesiredAnimationData() const { return FirstThatHolds(_entityData.animations); }
const EntityTimerData* Entity::DesiredTimerData() const { return FirstThatHolds(_entityData.timers); }

/// The data's own, which outlives whoever asks.
static Ptr<const EntityLocationData> Shared(const EntityLocationData& data) { return {Ptr<void>(), &data}; }

// Places of another usage are passed over even if their conditions hold. Null means that the
// entity has no place at present.
Ptr<const EntityLocationData> Entity::DesiredLocationData() const {
    for (const EntityLocationData& location : _entityData.locations)
        if (location.usage == EntityLocationData_Usage::Normal && Holds(location.conditions))
            return isRepeat ? RepeatLocation(Shared(location)) : Shared(location);
    return nullptr;
}

/// Around the entity of the main quest that is repeated, each kind in a direction of its own.
Ptr<const EntityLocationData> Entity::RepeatLocation(const Ptr<const EntityLocationData>& own) const {
    if (AdventureCoreUtil::GetMajorAreaFromLocationDataArray(_entityData.locations, -1) != MainSystem().PlayContext().CurrentAreaId() ||
        !_entityManager.IsRepeatEntity(_entityId))
        return own;
    const EntityManager::RepeatRelationInfo relation = _entityManager.GetAreaRepeatReferenceEntityRelation(0);
    if (!relation.quest) return own;
    // The place is worked out once for each pair of entity and point and then reused, so callers
    // get the same object until the reference changes.
    if (relation.entity.get() == _repeatRefEntity && relation.pointData->uid == _repeatRefPointUid) return _repeatLocationData;
    _repeatRefEntity = relation.entity.get();
    _repeatRefPointUid = relation.pointData->uid;

    const List<EntityLocationData>& places = relation.entity->Data().locations;
    const auto spot = std::ranges::find(places, EntityLocationData_Usage::RepeatQuestEntityLocation, &EntityLocationData::usage);
    const auto location = std::make_shared<EntityLocationData>();
    // A place made for this purpose is used as it stands, without the shift below.
    if (spot != places.end()) {
        *location = *spot;
    } else {
        // Without a place that holds now, the last one listed stands in for it.
        if (const auto reference = relation.entity->DesiredLocationData()) *location = *reference;
        else if (!places.empty()) *location = places.back();
        const int32_t type = RepeatAreaAndType().type;
        // Angles of 60, 180 and 300 degrees, a third of a circle apart, at a distance of 1.5. Type
        // 0 moves x by about 1.3 and z by 0.75; type 1 leaves x nearly as it is and moves z by
        // -1.5. Other types, -1 included, take the third angle.
        const double angle = type == 0 ? 1.0471975803375244 : type == 1 ? 3.1415927410125732 : 5.235987663269043;
        location->x += float(std::sin(angle)) * 1.5f;
        location->z += float(std::cos(angle)) * 1.5f;
        location->patrolRange = own->patrolRange == 0 ? 1 : own->patrolRange;
    }
    // Position comes from the reference, but the way of standing and walking stays this entity's
    // own.
    location->type = own->type;
    location->rot = own->rot;
    location->usePatrolWalkAnim = own->usePatrolWalkAnim;
    location->patrolSpeedFactor = own->patrolSpeedFactor;
    location->patrolIdleTime = own->patrolIdleTime;
    location->lockRot = own->lockRot;
    return _repeatLocationData = location;
}

// The first entry popup in the data decides; later ones are not looked at. Without one both values
// are -1.
Entity::AreaAndType Entity::RepeatAreaAndType() const {
    for (const EntityBehaviorData& behavior : _entityData.behaviors)
        for (const EntityActionData& action : behavior.actions)
            if (action.type == EntityActionType::ShowAdventureEntryPopup) {
                const auto [area, type] = AdventureCoreUtil::GetRepeatAreaAndType(action.refWorldPointUid);
                return {area, type};
            }
    return {-1, -1};
}

bool Entity::IsOnLifetime() const {
    // A template is present only under a negative id. Without lifetimes an entity is never
    // present, while a lifetime entry still has to pass its conditions below.
    if ((_entityData.isTemplate && _entityId >= 0) || _entityData.lifetimes.empty()) return false;
    if (isRepeat && (!_entityManager.IsRepeatEntity(_entityId) || RepeatAreaAndType().area != MainSystem().PlayContext().CurrentAreaId() ||
                     !_entityManager.GetAreaRepeatReferenceEntityRelation(0).quest))
        return false;
    // At least one related quest must belong to a special group that is open. The condition is
    // checked against the group's first quest, not the related one.
    if (_entityData.type == EntityType::SpecialQuest) {
        static const AdventureConditionData isOpen = [] {
            AdventureConditionData condition;
            condition.type = AdventureConditionData_Type::RelatedSpecialQuestOpen;
            return condition;
        }();
        const bool any = std::ranges::any_of(GetRelatedQuestIds(true), [&](int32_t id) {
            const Quest* quest = MainSystem().QuestManager().GetQuestById(id);
            return quest && quest->Group().Data().type == QuestGroupData_Type::SpecialQuest &&
                   AdventureConditionChecker::Evaluate(isOpen, {MainSystem(), quest->Group().GetFirstQuest(), this});
        });
        if (!any) return false;
    }
    return FirstThatHolds(_entityData.lifetimes) != nullptr;
}

// ---- quests ----

const std::vector<int32_t>& Entity::GetRelatedQuestIds(bool deep) const {
    auto& cached = deep ? _relatedQuestIdsDeep : _relatedQuestIdsNormal;
    if (cached) return *cached;
    std::vector<int32_t> ids;
    const auto add = [&](int32_t id) {
        if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    };
    for (const EntityAndQuestRelation& relation : MainSystem().RelationManager().GetEntityAndQuestRelations(*this))
        add(relation.quest->Data().questId);
    const auto addAll = [&](const auto& list) {
        for (const auto& item : list)
            for (const AdventureConditionData& condition : item.conditions) {
                const ConditionKind kind = KindOf(condition.type);
                if (kind != ConditionKind::QuestState && kind != ConditionKind::QuestRange && kind != ConditionKind::Quest &&
                    kind != ConditionKind::QuestStep)
                    continue;
                add(condition.refQuestId);
                if (kind == ConditionKind::QuestRange) add(condition.refQuestId2);
            }
    };
    // Deep adds the quests that the entity's conditions look at to those it is related to. A range
    // gives two ids, and duplicates are dropped.
    if (deep) {
        addAll(_entityData.lifetimes);
        addAll(_entityData.appearances);
        addAll(_entityData.locations);
        addAll(_entityData.animations);
        addAll(_entityData.behaviors);
        addAll(_entityData.timers);
    }
    return cached.emplace(std::move(ids));
}

// Takes the quest from the first runnable behaviour, which is left in buffer[0] for the caller, or
// null there if none can run. With withHeadMark, the quest is returned only if it is ready to
// begin or can be completed.
Quest* Entity::GetProgressiveQuest(bool withHeadMark, BehaviorBuffer buffer) const {
    const EntityBehaviorData* own = nullptr;
    // One slot of its own serves when the caller wants no behaviour back, as the search returns
    // nothing for an empty buffer.
    if (buffer.empty()) buffer = {&own, 1};
    buffer[0] = nullptr;
    static constexpr AdventureEventType types[] = {AdventureEventType::OnClickActionButton, AdventureEventType::OnEnterEntitySensor,
                                                   AdventureEventType::OnLeaveEntitySensor};
    if (GetRunnableBehaviorsByEventTypesNonAlloc(buffer.first(1), types) == 0 || buffer[0]->actions.empty()) return nullptr;

    int32_t questId = 0;
    const int32_t action =
        AdventureCoreUtil::EntityActionIndexOfActionTypes(buffer[0]->actions, EntityActionTypeExtension::QuestProgressiveActionTypes);
    if (action >= 0) questId = buffer[0]->actions[size_t(action)].refQuestId;
    if (questId == 0) {  // somebody who takes the party elsewhere and ends a quest with it, once the team is ready
        const auto [behaviorIdx, actionIdx] =
            AdventureCoreUtil::EntityBehaviorAndActionIndexOfActionType(_entityData.behaviors, EntityActionType::CompleteQuest);
        // The behaviour that completes the quest must also teleport; otherwise there is no quest
        // to show.
        if (behaviorIdx < 0) return nullptr;
        const List<EntityActionData>& actions = _entityData.behaviors[size_t(behaviorIdx)].actions;
        if (AdventureCoreUtil::EntityActionIndexOfActionType(actions, EntityActionType::Teleport) < 0) return nullptr;
        using enum AdventureConditionData_Type;
        // Team level and cleared raids are left out of this check, so the quest is found even
        // while only those conditions fail. It is enough that one behaviour of the entity passes.
        static constexpr AdventureConditionData_Type ignored[] = {TeamLevelIsEq, TeamLevelIsLt, TeamLevelIsGt, RaidEverCleared};
        if (std::ranges::none_of(_entityData.behaviors, [&](const auto& behavior) { return Holds(behavior.conditions, ignored); }))
            return nullptr;
        questId = actions[size_t(actionIdx)].refQuestId;
    }
    Quest* quest = MainSystem().QuestManager().GetQuestById(questId);
    if (!quest || !withHeadMark || quest->GetState() == QuestStateType::Ready || quest->CanComplete()) return quest;
    return nullptr;
}

// Returns the first relation whose action has this type, or null.
const EntityAndQuestRelation* Entity::GetRelationWithAction(EntityActionType type) const {
    for (const EntityAndQuestRelation& relation : MainSystem().RelationManager().GetEntityAndQuestRelations(*this))
        if (relation.actionData->type == type) return &relation;
    return nullptr;
}

}  // namespace game
