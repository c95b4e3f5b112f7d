#include "battle/view/ModelLoader.h"
#include "client/Client.h"
#include "content/ContentFiles.h"
#include "content/PrefabLoader.h"
#include "engine/object/Asset.h"
#include "ui/SceneLoader.h"

namespace game {
namespace {

const StartupHook loose(100, "loose assets", [](Client&) {
    PrefabLoader::ClearCache();
    AssetLoader<const Template>::load = PrefabLoader::Load;
    AssetLoader<Template>::load = [](const String& path) { return std::const_pointer_cast<Template>(PrefabLoader::Load(path)); };
    ContentFiles::whenChanged.Add(PrefabLoader::ClearCache);
    SceneLoader::Instance().onReleaseCaches.Add([] {
        if (ModelLoader::HasInstance()) ModelLoader::Instance().UnloadAllModels();
    });
});

}  // namespace
}  // namespace game
