#pragma once

#include <optional>
#include <vector>

#include "arena/net/ArenaExtensions.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"

namespace game {
struct KillRewardData;
struct SpawnPointData;
struct SpawnUnitData;
}  // namespace game

namespace game::Arena::Virtual {

class Actor;
class World;

/// Where monsters, bosses, chests and slaves come from, and what it is worth to kill them.
///
/// Delays are in seconds. Whatever waits comes to nothing once the battle is over.
class SpawnPoint {
public:
    SpawnPoint(World& world, Ptr<const SpawnPointData> data);

    /// What whoever comes from there has to lose, as his server counts it.
    static int32_t HealthOf(int32_t gameType, const SpawnPointData& point, const SpawnUnitData& unit);

    int32_t Id() const;
    const String& Name() const;  // by which kills earn a bonus
    const std::vector<Actor*>& Actors() const { return _actors; }
    bool IsActivated() const { return _activated; }
    bool IsCleared() const { return _cleared; }
    int32_t SpawnedCount() const { return _spawnedCount; }

    // For strongholds, before the battle begins.
    NetActorType actorType;
    bool isImmortal = false;  // whoever comes from now on
    std::vector<Func<void(Actor&)>> actorSpawned, actorDied;

    /// When the places of the battle have been built; when it begins.
    void Init();
    void Start();
    void Activate(float delay, bool notify);
    void Deactivate(bool notify);
    /// By request. False for a point that sends by itself.
    bool SpawnManually(float delay, std::optional<Vec2> pos = {}, std::optional<float> angle = {});
    /// Each call uses up one unit. False when nobody has come.
    bool SpawnSlave(Actor& master);
    void EnableAi(float delay, bool state);
    void EnableCantBeTarget(float delay, bool state);
    void SelfDestruct(float delay);

    /// Monsters that nobody has fought for ten seconds recover.
    void Recovery(float seconds);
    void OnActorDie(Actor& actor, Actor* killer, const std::vector<Actor*>& assistors);
    void OnActorGone(Actor& actor);

private:
    void _Activate(bool notify);
    void _TrySpawn();
    int32_t _Spawn(std::optional<Vec2> pos, std::optional<float> angle, Actor* master);
    void _SpawnUnit(const SpawnUnitData& unit, std::optional<Vec2> pos, std::optional<float> angle, Actor* master);
    void ProcessReward(Actor& killer, const std::vector<Actor*>& assistors, Vec2 at);
    void After(float delay, Func<void()> then);
    std::vector<Actor*> Living() const;

    World& _world;
    Ptr<const SpawnPointData> _data;
    bool _activated = false, _cleared = false;
    int32_t _spawnedCount = 0;  // waves
    size_t usedUnits = 0;       // by slaves
    std::vector<Actor*> _actors;
    Ptr<const KillRewardData> _curReward;
    float sinceRecovery = 0;
};

}  // namespace game::Arena::Virtual
