/*
 * Turns paths into templates and templates into instances, as long as a camera exists in the
 * world. Paths go through LoadPrefab and its cache, and the ResourceManager makes the instances
 * and takes them back. Pooling effects get their PoolingEffect attached on the way, while normal
 * ones are handed out bare.
 */
#include "battle/show/effect/EffectLoader.h"

#include "battle/show/effect/PoolingEffect.h"
#include "core/ResourceManager.h"
#include "engine/app/Application.h"
#include "engine/base/Dict.h"
#include "engine/object/Asset.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {
namespace {

Dict<String, Ptr<const Template>>& CachedPrefabs() {
    static Dict<String, Ptr<const Template>> cached;
    return cached;
}

bool SomebodyLooks() { return Application::Instance()->GetWorld().Service<SceneSystem>().CameraFor("") != nullptr; }

GameObject* Spawn(const Ptr<const Template>& prefab) {
    return prefab && SomebodyLooks() ? ResourceManager::Instance().Spawn(prefab) : nullptr;
}

}  // namespace

Ptr<const Template> EffectLoader::LoadPrefab(const String& path) {
    if (path.empty()) return nullptr;
    // Find tells a path that was never tried from one that was stored as null, so a failed load is
    // not repeated until ClearCache.
    if (const auto* known = CachedPrefabs().Find(path)) return *known;
    const Ptr<const Template> prefab = LoadAsset<const Template>(path);
    CachedPrefabs().Add(path, prefab);
    return prefab;
}
void EffectLoader::ClearCache() { CachedPrefabs().clear(); }

PoolingEffect* EffectLoader::SpawnPoolingEffectByPath(const String& path) {
    // Asks for the camera before loading, so that a world without one does not even read the
    // template; Spawn asks again for callers that bring their own.
    return SomebodyLooks() ? SpawnPoolingEffectByPrefab(LoadPrefab(path)) : nullptr;
}
PoolingEffect* EffectLoader::SpawnPoolingEffectByPrefab(const Ptr<const Template>& prefab) {
    GameObject* instance = Spawn(prefab);
    return instance ? &PoolingEffect::Attach(*instance) : nullptr;
}
GameObject* EffectLoader::SpawnNormalEffectByPath(const String& path) { return Spawn(LoadPrefab(path)); }
void EffectLoader::Despawn(GameObject* instance) { ResourceManager::Despawn(instance); }
bool EffectLoader::IsSpawned(const GameObject* instance) { return ResourceManager::IsSpawned(instance); }

void EffectLoader::Preload(const String& path, int count) {
    // Attaches the PoolingEffect while the instances are made, ahead of their first use.
    if (const Ptr<const Template> prefab = SomebodyLooks() ? LoadPrefab(path) : nullptr)
        ResourceManager::Instance().Preload(prefab, count, [](GameObject& made) { PoolingEffect::Attach(made); });
}
void EffectLoader::PreloadBattleCommonEffect() { Preload("Effect/Common/Effect_Common_HeroDeath_01", 5); }

}  // namespace game
