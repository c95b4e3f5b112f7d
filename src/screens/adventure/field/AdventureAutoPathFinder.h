#pragma once

#include <optional>
#include <vector>

#include "account/adventure/Entity.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"
#include "ui/ViewLoader.h"

namespace game {

class AdventureEntityObject;
class IActor;

/// Walks the player's hero to where a quest leads or where he pointed, through portals and into other fields, and there does what the
/// action button would.
///
/// One way at a time counts. It ends at its goal, when the player touches the field, when another begins, and when something that the
/// field waits for interrupts it.
class AdventureAutoPathFinder : public Component {
    COMPONENT(AdventureAutoPathFinder, Component)
public:
    enum class TargetType : int32_t { None, MainQuest, SubQuest, Entity };
    using Answer = Func<void(bool)>;  // a way was found, or the goal reached

    // ---- the way that counts ----
    static bool IsFinding() { return *findingType != TargetType::None; }
    static TargetType FindingType() { return *findingType; }
    static AdventureAutoPathFinder* LastFinder() { return lastFinder.Get(); }
    /// The second half of a double click falls on the field, for the button has gone: it neither stops him nor leads him elsewhere.
    static bool HasJustBegun();
    /// Null on the way to somebody who belongs to no quest.
    game::Quest* Quest() const { return _quest; }
    const std::vector<Ptr<Entity>>& Entities() const { return _entities; }  // portals in their order, then the goal
    AdventureEntityObject* CurrEntitiyObject() const;
    void SetEndCallback(Answer callback) { _endCallback = std::move(callback); }
    void Stop(bool result);
    static void StopFinding();
    /// Nobody is on his way any more, nor into another field: the story ends.
    static void EndStory();
    /// The player can't wait: the party runs the rest of the way.
    static void Hurry();

    // ---- setting out. `forceMoveArea`: into another field without asking ----
    static void StartFindingWithQuest(game::Quest& quest, bool forceMoveArea, Answer started = nullptr);
    static void StartFindingWithQuestEx(game::Quest& quest, const Ptr<Entity>& entity, AdventureEntityObject* object,
                                        const EntityBehaviorData* behavior, bool forceMoveArea, Answer started);
    static void StartFindingWithEntity(const Ptr<Entity>& entity, AdventureEntityObject* object, bool startBehavior, bool forceMoveArea,
                                       Answer started);

    // ---- where quests lead ----
    struct QuestTarget {
        Ptr<game::Entity> entity;  // null: nowhere now
        std::optional<QuestObjectiveTargetContext> context;
        AdventureEntityObject* entityObject = nullptr;  // null: it stands in another field
        const EntityBehaviorData* behavior = nullptr;
        /// Null: nowhere. What a quest puts somewhere has no place of its own, and may not be there before its field opens.
        Ptr<const EntityLocationData> Place() const;
    };
    static QuestTarget GetQuestRelatedEntityInfo(game::Quest& quest);
    /// The same, and also to whoever has something else on his mind first: one asks for one thing at a time.
    static QuestTarget WhereTo(game::Quest& quest);
    static QuestTarget GetNearestSubQuestObjectiveTargetContext(game::Quest& quest);
    struct QuestOfEntity {
        game::Quest* quest = nullptr;
        const EntityBehaviorData* behavior = nullptr;
    };
    static QuestOfEntity GetEntityRelatedQuestInfo(const Entity& entity);
    /// Who offered the quest whose target this is.
    static Ptr<Entity> GetSubQuestHostEntity(const Entity& target);

    // ---- ways on the field ----
    struct RouteEntity {
        int32_t entityId;
        const EntityBehaviorData* behavior;
    };
    struct Route {
        std::vector<RouteEntity> portals;  // none: he can walk there
        float distance = 0;
    };
    static std::optional<Route> GetRouteEntities(Vec3 source, Vec3 target);
    /// Some portal leads from one place of this field to another.
    static bool HasPortals();

    // ---- into another field; with `edits` the caller applies them ----
    static void MoveToArea(const EntityLocationData& location, Func<void()> done = nullptr, List<ViewStackUpdater>* edits = nullptr);
    static void MoveToArea(int32_t areaId, float x, float z, float rot, Func<void()> done = nullptr,
                           List<ViewStackUpdater>* edits = nullptr);
    struct Place {
        float x, z, rot;
    };
    /// One unit in front of it, looking back at it.
    static Place AdjustTeleportPositionAndRotation(Place place);

protected:
    void OnStart() override;

private:
    static void TryStartFinding(TargetType type, game::Quest* quest, const Ptr<Entity>& entity, AdventureEntityObject* object,
                                const EntityBehaviorData* behavior, bool startBehavior, bool forceMoveArea, Answer started);
    Routine Walk();
    /// False: it is over.
    bool Step();
    /// Long ways are run. Near the goal everybody falls into his own step again.
    void KeepPace(float left);
    /// The last steps lead beside whoever waits there, in our sight. Nobody tries for long.
    bool StandsInSight(IActor& leader, const AdventureEntityObject& goal);
    void OnRunBehavior(const Entity& entity, const EntityBehaviorData& behavior);

    static inline PerWorld<int32_t> currentSession;
    static inline PerWorld<TargetType> findingType;
    static inline PerWorld<double> begunAt;
    static inline PerWorld<bool> isMovingArea;
    static inline PerWorld<Ref<AdventureAutoPathFinder>> lastFinder;

    game::Quest* _quest = nullptr;
    std::vector<Ptr<Entity>> _entities;
    std::vector<const EntityBehaviorData*> _behaviorDatas;
    Ref<AdventureEntityObject> _finalEntityObject;
    bool _startFinalBehavior = false, _ended = false, _hurries = false;
    int32_t _session = 0;
    size_t _entityIndex = 0;
    std::optional<Vec3> _beside;  // the goal
    float _patience = 2;          // seconds
    float _pace = 1;              // the party's
    Answer _endCallback;
};

}  // namespace game
