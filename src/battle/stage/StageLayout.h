#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;

/// Where the player's heroes begin, and how they look: along the object's own forward.
class StartPoint : public Component {
    COMPONENT(StartPoint, Component)
};

/// Where enemies come from: those of one of the stage's sets, once it is this one's turn.
class SpawnPoint : public Component {
    COMPONENT(SpawnPoint, Component)
public:
    int32_t setId = 1;
    float radius = 1.5f;  // around which they stand
    bool IsDone() const { return _isDone; }
    void Spawn();

private:
    bool _isDone = false;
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
