#pragma once

#include "core/Game.h"
#include "engine/object/Template.h"

namespace game {

class PoolingEffect;

/// Puts effects into the world by the paths of their templates. Where no camera looks, as in battles that are only reckoned, there are
/// none.
struct EffectLoader {
    /// Null when there is none; that is remembered too.
    static Ptr<const Template> LoadPrefab(const String& path);
    static void ClearCache();

    static PoolingEffect* SpawnPoolingEffectByPath(const String& path);
    static PoolingEffect* SpawnPoolingEffectByPrefab(const Ptr<const Template>& prefab);
    /// The caller ends it by Despawn.
    static GameObject* SpawnNormalEffectByPath(const String& path);
    static void Despawn(GameObject* instance);
    static bool IsSpawned(const GameObject* instance);

    static void Preload(const String& path, int count);
    static void PreloadBattleCommonEffect();
};

}  // namespace game
