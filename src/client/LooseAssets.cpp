/*
 * Lets templates be loaded as prefabs and drops the cached ones when content changes. Releasing
 * the scene caches clears effects and models, but not prefabs.
 */
#include "battle/rules/actor/ModelLoader.h"
#include "battle/show/effect/EffectLoader.h"
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "content/PrefabLoader.h"
#include "engine/object/Asset.h"
#include "ui/SceneLoader.h"

namespace game {
namespace {

void ClearPrefabs() {
    PrefabLoader::ClearCache();
    EffectLoader::ClearCache();
}

const StartupHook loose(100, "loose assets", [](Client&) {
    ClearPrefabs();
    AssetLoader<const Template>::load = PrefabLoader::Load;
    // Casts away const without copying: a change made through this pointer shows to whoever else
    // holds the same template.
    AssetLoader<Template>::load = [](const String& path) { return std::const_pointer_cast<Template>(PrefabLoader::Load(path)); };
    ContentFiles::whenChanged.Add(ClearPrefabs);
    SceneLoader::Instance().onReleaseCaches.Add([] {
        EffectLoader::ClearCache();
        if (ModelLoader::HasInstance()) ModelLoader::Instance().UnloadAllModels();
    });
});

}  // namespace
}  // namespace game
