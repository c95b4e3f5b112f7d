/*
 * Owns the managers of one story and carries events between them and the outside. Init replaces
 * the managers and fills them from the data. Events with an entity side are offered to the
 * entities that listen for their type, and after that the registered handlers are told. Sync
 * gathers from entities, quests and play context what the server has to know. Handlers may come
 * and go while they are being told, which the walk counter makes possible.
 */
#include "account/adventure/AdventureMainSystem.h"

#include <algorithm>

#include "account/adventure/AdventureCoreData.h"
#include "data/AdventureSyncContext.h"
#include "engine/base/Guard.h"
#include "engine/base/PerWorld.h"

namespace game {

static PerWorld<AdventureMainSystem> instance;

// Lets the AreaManager be built before there is a story. Being static, it outlives the instance
// that refers to it.
static const AdventureCoreData& NoStory() {
    static const AdventureCoreData none;
    return none;
}
AdventureMainSystem::AdventureMainSystem()
    : _entityManager(std::make_unique<game::EntityManager>(*this, 0)),
      _questManager(std::make_shared<game::QuestManager>(*this)),
      _areaManager(std::make_unique<game::AreaManager>(NoStory())),
      _relationManager(std::make_unique<game::RelationManager>(*this)),
      _playContext(std::make_unique<game::PlayContext>(*this, nullptr)) {}

AdventureMainSystem& AdventureMainSystem::Instance() { return *instance; }
bool AdventureMainSystem::HasInstance() {
    const AdventureMainSystem* system = instance.Find();
    // An instance that hasn't been through Init exists but has no data, and counts as none.
    return system && system->_coreData;
}
void AdventureMainSystem::DestroySystem() { instance.End(); }

void AdventureMainSystem::Init(Ptr<AdventureCoreData> coreData, const Ptr<AdventureSchema>& adventureSchema,
                               WorldPointLookup getWorldPointData) {
    const AdventureSchema* schema = adventureSchema.get();
    _GetWorldPointData = std::move(getWorldPointData);
    // All are there before the first is filled; those that go refer to each other no more.
    _relationManager = std::make_unique<game::RelationManager>(*this);
    _entityManager = std::make_unique<game::EntityManager>(*this, schema ? schema->repeatPointUid : 0);
    // Life() hands out weak pointers to this object, so replacing it makes those of the former
    // story expire, unless somebody else still owns it.
    _questManager = std::make_shared<game::QuestManager>(*this);
    _playContext = std::make_unique<game::PlayContext>(*this, schema);
    // Has to come before the AreaManager and both Setups, so that they all see the story as this
    // leaves it.
    game::QuestManager::FlattenMainQuestDatas(*coreData);
    _areaManager = std::make_unique<game::AreaManager>(*coreData);
    _entityManager->Setup(*coreData, schema);
    _questManager->Setup(*coreData, schema);
    // Moved last, since the lines above still use coreData. When one of them throws during a first
    // Init, _coreData stays null and HasInstance stays false.
    _coreData = std::move(coreData);
    _relationManager->BuildRelations();
}

void AdventureMainSystem::RemoveEventHandler(IAdventureEventHandler& handler) {
    const auto found = std::ranges::find(_eventHandlers, &handler);
    if (found == _eventHandlers.end()) return;
    // Erasing during a walk would shift the others: if A of A, B, C removed itself while being
    // told, B would slip to place 0 and the walk would go on with C. A null keeps the places until
    // the walk ends. One call takes away one registration, so a handler added twice needs two.
    if (walking) *found = nullptr;
    else _eventHandlers.erase(found);
}

// ---- events ----

template <class F>
void AdventureMainSystem::OfferToEntities(AdventureEventType type, F&& offer) {
    // The bit lets entities without a behaviour for this type be passed over before anything is
    // run.
    const uint32_t bit = AdventureEventTypeExtension::BitOf(type);
    _entityManager->ForEachEntity([&](Entity& entity) {
        if (entity.ListensTo(bit)) Guarded("behaviour", [&] { offer(entity); });
    });
}

/// Those that were there when it began, without those that went meanwhile.
template <class F>
void AdventureMainSystem::Tell(F&& tell) {
    ++walking;
    // The count is taken once, so a handler added meanwhile first hears the next event. Places are
    // used instead of iterators because adding may move the vector's memory.
    for (size_t i = 0, count = _eventHandlers.size(); i < count; ++i)
        if (IAdventureEventHandler* handler = _eventHandlers[i]) Guarded("story event handler", [&] { tell(*handler); });
    // A handler may cause another event, which starts a walk inside this one. The nulls stay until
    // the outermost walk is done, because the outer ones still go by place.
    if (--walking == 0) std::erase(_eventHandlers, nullptr);
}

void AdventureMainSystem::PropagateEntityEvent(int32_t entityId, AdventureEventType type) {
    OfferToEntities(type, [&](Entity& entity) {
        // The entity that the event is about doesn't answer it itself; the handlers below still
        // hear of it.
        if (entity.EntityId() == entityId) return;
        const auto pending = entity.RunBehaviorWithEntityEvent(type, entityId, Entity::PropagateType::None, nullptr);
        // The run may hand back something that still has to be started; null means there is
        // nothing to start.
        if (pending) pending->Start();
    });
    Tell([&](IAdventureEventHandler& handler) { handler.OnEnityEvent(type, entityId); });
}
void AdventureMainSystem::PropagateEntityFlagEvent(int32_t entityId, AdventureEventType type, int32_t flag) {
    // Here the entity whose flag it is isn't left out: it can answer a change of its own flag.
    OfferToEntities(type,
                    [&](Entity& entity) { entity.RunBehaviorWithEntityFlagEvent(type, entityId, flag, Entity::PropagateType::None); });
    Tell([&](IAdventureEventHandler& handler) { handler.OnEnityFlagEvent(type, entityId, flag); });
}
void AdventureMainSystem::PropagateQuestEvent(int32_t questId, AdventureEventType type) {
    OfferToEntities(type, [&](Entity& entity) { entity.RunBehaviorWithQuestEvent(type, questId); });
    Tell([&](IAdventureEventHandler& handler) { handler.OnQuestEvent(type, questId); });
}
void AdventureMainSystem::PropagateQuestStepEvent(int32_t questId, AdventureEventType type, int32_t stepId) {
    OfferToEntities(type, [&](Entity& entity) { entity.RunBehaviorWithQuestStepEvent(type, questId, stepId); });
    Tell([&](IAdventureEventHandler& handler) { handler.OnQuestStepEvent(type, questId, stepId); });
}
void AdventureMainSystem::PropagateQuestObjectiveEvent(int32_t questId, AdventureEventType type, int32_t stepId, int32_t objectiveId) {
    // Objectives are told to the handlers alone; no entity is offered this event.
    Tell([&](IAdventureEventHandler& handler) { handler.OnQuestObjectiveEvent(type, questId, stepId, objectiveId); });
}
void AdventureMainSystem::PropagateRaidEvent(AdventureEventType type, int32_t raidType, bool isFirstOpen) {
    // Entities learn the raid's type but not whether it opened for the first time; that goes to
    // the handlers.
    OfferToEntities(type, [&](Entity& entity) { entity.RunBehaviorWithRaidEvent(type, raidType); });
    Tell([&](IAdventureEventHandler& handler) { handler.OnRaidEvent(type, raidType, isFirstOpen); });
}

// ---- the server ----

Ptr<AdventureSyncContext> AdventureMainSystem::Sync(AdventureSchema& adventureSchema) {
    const auto context = std::make_shared<AdventureSyncContext>();
    // Each result is stored first, because joining the calls with || would stop at the first true
    // one: with changed entities, the quests and the play context would be missing from the
    // context and from the schema.
    const bool entities = _entityManager->Sync(*context, adventureSchema);
    const bool quests = _questManager->Sync(*context, adventureSchema);
    const bool play = _playContext->Sync(*context, adventureSchema);
    return entities || quests || play ? context : nullptr;
}

}  // namespace game
