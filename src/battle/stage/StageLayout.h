#pragma once

#include "battle/actor/HpBarType.h"
#include "core/Game.h"
#include "data/LayoutRecords.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;
struct SpawnUnitData;

/// Where the player's heroes begin, and how they look: along the object's own forward.
class StartPoint : public Component {
    COMPONENT(StartPoint, Component)
};

/// Where enemies come from: those of one of the stage's sets, or its boss. Waves take their turn; a script calls for them by name.
class SpawnPoint : public Component {
    COMPONENT(SpawnPoint, Component)
public:
    int32_t setId = 1;
    SpawnType spawnType = SpawnType::Normal;
    int32_t spawnCount = 1;  // how often; the next ones come when all before have fallen. Below 0: for as long as it is active
    float spawnDelay = 0;    // seconds until the next ones
    float radius = 1.5f;     // around which they stand
    bool disableAI = false;  // they only stand there
    HpBarType hpBarType = HpBarType::Auto;

    bool IsDone() const { return _isDone; }      // it had its turn
    bool IsActive() const { return _isActive; }  // and more will come from it
    int32_t SpawnedCount() const { return _spawned; }
    void Activate();
    /// Whoever is there stays.
    void Deactivate();
    /// Those who live.
    const std::vector<Ref<IActor>>& Actors() const { return _actors; }

private:
    List<Ptr<SpawnUnitData>> Units() const;
    void Spawn();
    void Leave(const IActor& actor);

    bool _isDone = false, _isActive = false;
    int32_t _remaining = 0, _spawned = 0;
    std::vector<Ref<IActor>> _actors;
};

/// One way to play a scene: start, and where enemies come from, in the order of the tree.
class StageLayout : public Component {
    COMPONENT(StageLayout, Component)
public:
    int32_t modeType = 0;
    int32_t customLayoutId = 0;

    StartPoint* GetFirstStartPoint() const;
    std::vector<SpawnPoint*> SpawnPoints() const;
    SpawnPoint* NextSpawnPoint() const;
};

}  // namespace game
