#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace engine {
class GameObject;
class World;
}  // namespace engine

namespace game {

/// Puts models of figures and things into the world.
struct ModelLoader {
    static bool CanSpawnByModelName(const String& modelName);
    /// An object with the figure and what battles know of it; null when there is no such model.
    static GameObject* SpawnByModelName(const String& modelName, int32_t costumeType = 0);
    /// A race in one of its costumes; in its own clothes where the model hasn't that costume.
    static GameObject* SpawnByRaceType(int32_t raceType, int32_t costumeType);
};

}  // namespace game
