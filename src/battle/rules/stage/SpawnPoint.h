#pragma once

#include <vector>

#include "battle/rules/actor/AnimationState.h"
#include "battle/rules/actor/HpBarType.h"
#include "core/Game.h"
#include "data/LayoutRecords.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace game {

class IActor;
struct GameCharacterCreateParam;
struct SpawnUnitData;
enum class AIAggressionTacticsType : int32_t;
enum class AITargetTacticsType : int32_t;

enum class SpawnGrade : int32_t { Normal, Elite };
const EnumType* EnumNames(const SpawnGrade*);

/// Where enemies come from, chests, and whom one has to guard. Who they are is the stage's matter (StageUnits.h); the point says when, how
/// often and as what they come.
///
/// It is asked to begin by a trigger, by a script, or by itself (OnStart), and then spawns until its number is used up. Switched off, it
/// never spawns again; who is there stays.
class SpawnPoint : public Component {
    COMPONENT(SpawnPoint, Component)
public:
    struct BuffInfo {
        int32_t abilityType = 0, value = 0;
        static const RecordType Type;
    };
    struct ExtraSkillInfo {
        int32_t skillType = 0, skillLevel = 1;
        static const RecordType Type;
    };

    int32_t guid = 0;  // 0: nobody asks for it by number
    String pointName;
    int32_t id = 0;
    int32_t groupId = 0;  // those who come together; lower ones have their turn first
    String tags;
    List<ConstraintInfo> constraints = Empty;  // which of the stage's units
    int32_t spawnCount = 1;                    // spawns of all its units; Unlimited: for as long as it is active
    SpawnMethod spawnMethod = SpawnMethod::OnAllDead;
    SpawnType spawnType = SpawnType::Normal;
    SpawnGrade spawnGrade = SpawnGrade::Normal;
    float spawnDelay = 0, spawnInterval = 0;
    float range = 3;  // around which they stand, by chance
    bool useStartAngle = false;
    float startAngle = 0;
    bool useFixedPos = false;  // on rings instead, each farther out than the last
    float incfixedPosRange = 0.6f, incFixedPosAngle = 120;
    float keepRange = 0;  // how far to the sides of their way they notice somebody
    AnimationStateType startState = AnimationStateType::None, dieState = AnimationStateType::None;
    bool useEliteRimEffect = false;
    HpBarType hpBarType = HpBarType::Auto;
    ChestType chestType = ChestType::Normal;
    bool useEnableAIEffect = false;
    String enableAIEffect;
    Vec3 enablAIEffectOffset, enablAIEffectScale{1, 1, 1};
    bool spawnAsMinion = false;
    TeamFlagType teamFlag = TeamFlagType::Blue;
    int32_t aiLayer = -1;  // of the stage's groups that they join
    String aiActorKey;
    AIAggressionTacticsType aiAggressionTactics;
    AITargetTacticsType aiTargetTactics;
    int32_t maxTargeterCount = 0;
    float forbidTargetingTime = 0;
    bool disableAI = false;  // they only stand there
    List<BuffInfo> buffDatas = Empty;
    List<ExtraSkillInfo> extraSkillInfos = Empty;

    SpawnPoint();
    void Init();
    void ActivateOnStart();

    // ---- asked for by triggers and scripts ----
    void Activate();
    void Deactivate();
    /// Nobody comes any more, but it tells nobody of it.
    void Expires();
    /// Once more, now. False: nobody comes.
    bool TrySpawn() { return Spawn(spawnDelay, nullptr); }
    void EnableAI();
    void DisableAI();
    void SetCantBeTarget(bool cant);
    void SelfDestruct();

    bool IsActive() const { return _isActive; }
    bool WasActivated() const { return _remaining != Never; }
    bool IsCleared() const { return _isCleared; }  // all have gone, and no more are due
    bool IsExpired() const { return _isExpired; }
    int32_t SpawnedCount() const { return _spawned; }  // actors, so far
    /// Those who live.
    const std::vector<Ref<IActor>>& Actors() const { return _actors; }
    /// From its activation to its last spawn.
    float GetActivatingTimeLength() const;
    List<Ptr<SpawnUnitData>> GetSpawnUnitDatas() const;

    Event<SpawnPoint&> ActivatedEvent, DeactivatedEvent, ClearEvent;
    Event<SpawnPoint&, int32_t, const SpawnUnitData&, IActor&> SpawnEvent;  // the number: of the spawns that are still to come
    Event<IActor&> HpChangedEvent;

    /// As a server tells it to one who comes later.
    void SyncWithServer(bool activated, bool cleared, int32_t spawnedCount);
    /// Somebody who came in another way belongs to it from now on.
    void RegisterActor(IActor& actor, bool onSpawn);

private:
    static constexpr int32_t Unlimited = -1, Never = INT32_MIN;  // activated

    bool Spawn(float delay, Func<void()> placed);
    void SpawnAgain(float delay);
    void Place(int32_t spawnIdx, const List<Ptr<SpawnUnitData>>& units);
    GameCharacterCreateParam ParamOf(const SpawnUnitData& unit) const;
    bool CreateActor(const GameCharacterCreateParam& param, int32_t spawnIdx, const SpawnUnitData& unit);
    void Leave(const IActor& actor);

    bool _isActive = false, _isCleared = false, _isExpired = false;
    int32_t _remaining = Never, _spawned = 0, _pending = 0;
    std::vector<Ref<IActor>> _actors;
};

/// A step of the way that those walk who come from the spawn point above it.
class AIWaypointPath : public Component {
    COMPONENT(AIWaypointPath, Component)
public:
    int32_t index = 0;
};
struct AIWaypointPathUtil {
    /// The point itself and the markers below it; nothing when there are none.
    static std::vector<Vec3> BuildWaypoints(const Component& point);
};

}  // namespace game
