#pragma once

#include "account/adventure/EntityManager.h"
#include "account/adventure/PlayContext.h"
#include "account/adventure/QuestManager.h"
#include "account/adventure/RelationManager.h"

namespace game {

/// Hears of everything that happens in the story.
class IAdventureEventHandler {
public:
    virtual ~IAdventureEventHandler() = default;
    virtual void OnEnityEvent(AdventureEventType, int32_t /*entityId*/) {}
    virtual void OnEnityFlagEvent(AdventureEventType, int32_t /*entityId*/, int32_t /*flag*/) {}
    virtual void OnQuestEvent(AdventureEventType, int32_t /*questId*/) {}
    virtual void OnQuestStepEvent(AdventureEventType, int32_t /*questId*/, int32_t /*stepId*/) {}
    virtual void OnQuestObjectiveEvent(AdventureEventType, int32_t /*questId*/, int32_t /*stepId*/, int32_t /*objectiveId*/) {}
    virtual void OnRaidEvent(AdventureEventType, int32_t /*raidType*/, bool /*isFirstOpen*/) {}
};

/// The story's rules. They draw nothing: the field raises events and does what entities do; the rules say which behaviour answers, what
/// comes of it, and what the server has to know.
///
/// Begins anew with every sign-in, and with it everything that was registered here. All on the main thread.
class AdventureMainSystem {
public:
    /// Without a story until Init: whoever asks after the sign-out, for a screen that is about to go, finds nothing.
    AdventureMainSystem();
    static AdventureMainSystem& Instance();
    /// There is one, and it has its data.
    static bool HasInstance();
    static void DestroySystem();

    using WorldPointLookup = Func<const WorldPointData*(int32_t pointUid)>;
    /// `adventureSchema` may be null: nothing has happened yet. Throws when the data can't be played.
    void Init(Ptr<AdventureCoreData> coreData, const Ptr<AdventureSchema>& adventureSchema, WorldPointLookup getWorldPointData);

    const AdventureCoreData& CoreData() const { return *_coreData; }
    game::EntityManager& EntityManager() const { return *_entityManager; }
    game::QuestManager& QuestManager() const { return *_questManager; }
    const game::AreaManager& AreaManager() const { return *_areaManager; }
    game::RelationManager& RelationManager() const { return *_relationManager; }
    game::PlayContext& PlayContext() const { return *_playContext; }
    const WorldPointData* GetWorldPointData(int32_t pointUid) const { return _GetWorldPointData ? _GetWorldPointData(pointUid) : nullptr; }

    void SetEntityActionHandler(IEntityActionHandler* handler) { _actionHandler = handler; }
    /// Who is added twice hears twice. Whoever goes takes himself away first.
    void AddEventHandler(IAdventureEventHandler& handler) { _eventHandlers.push_back(&handler); }
    void RemoveEventHandler(IAdventureEventHandler& handler);

    // Entities answer first, then the handlers hear.
    void PropagateEntityEvent(int32_t entityId, AdventureEventType type);
    void PropagateEntityFlagEvent(int32_t entityId, AdventureEventType type, int32_t flag);
    void PropagateQuestEvent(int32_t questId, AdventureEventType type);
    void PropagateQuestStepEvent(int32_t questId, AdventureEventType type, int32_t stepId);
    void PropagateQuestObjectiveEvent(int32_t questId, AdventureEventType type, int32_t stepId, int32_t objectiveId);
    void PropagateRaidEvent(AdventureEventType type, int32_t raidType, bool isFirstOpen);

    /// Told before a behaviour begins.
    Event<Entity&, const EntityBehaviorData&> OnRunBehaviorActions;

    // ---- from the entities to the handler of their actions ----
    bool HandleBeginEntityBehaviorEntityAction(Entity& entity, const EntityBehaviorData& behavior) {
        return !_actionHandler || _actionHandler->OnBeginEntityBehavior(entity, behavior);
    }
    void HandleEndEntityBehaviorEntityAction(Entity& entity, const EntityBehaviorData& behavior, bool stopped) {
        if (_actionHandler) _actionHandler->OnEndEntityBehavior(entity, behavior, stopped);
    }
    /// Without a handler nothing is done, and the behaviour waits for ever.
    void HandleEntityAction(const EntityActionHandlerContext& context, const IEntityActionHandlerCallback& callback) {
        if (_actionHandler) _actionHandler->OnEntityAction(context, callback);
    }

    /// What changed since the last time, for the server; null when nothing did. `adventureSchema` is the account's copy and follows.
    Ptr<AdventureSyncContext> Sync(AdventureSchema& adventureSchema);

    /// Ends with this story: whoever comes back later tests it before he touches anything of it.
    std::weak_ptr<const void> Life() const { return _questManager; }

private:
    template <class F>
    void OfferToEntities(AdventureEventType type, F&& offer);
    template <class F>
    void Tell(F&& tell);

    Ptr<const AdventureCoreData> _coreData;
    std::unique_ptr<game::EntityManager> _entityManager;
    Ptr<game::QuestManager> _questManager;
    std::unique_ptr<game::AreaManager> _areaManager;
    std::unique_ptr<game::RelationManager> _relationManager;
    std::unique_ptr<game::PlayContext> _playContext;
    IEntityActionHandler* _actionHandler = nullptr;
    std::vector<IAdventureEventHandler*> _eventHandlers;  // null: gone during a walk
    int walking = 0;
    WorldPointLookup _GetWorldPointData;
};

}  // namespace game
