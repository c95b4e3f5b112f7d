/*
 * Finds interface templates and atlases by bare file name: the folders and extension of a path are
 * dropped and the folder of the kind is put in front, except in LoadFromResource, which hands its
 * path on as it is.
 */
#include "ui/UILoader.h"

#include "content/PrefabLoader.h"
#include "engine/app/Application.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/ui/Atlas.h"

namespace game {
namespace {

/// By the file name at the end of the path, in the folder of its kind.
template <class T>
Ptr<T> Load(const char* folder, const String& path) {
    std::string_view name = path;
    // Without a slash npos + 1 wraps round to 0 and nothing is cut. "Ui/Popup/MessagePopup" loaded
    // as a popup becomes "ui/popup/MessagePopup"; a name without a dot stays whole.
    name.remove_prefix(name.find_last_of('/') + 1);
    return LoadAsset<T>(std::string(folder) + "/" + std::string(name.substr(0, name.rfind('.'))));
}

}  // namespace

Ptr<const Template> UILoader::LoadPrefab(const String& path) { return Load<const Template>("ui/prefab", path); }
Ptr<const Template> UILoader::LoadPopupPrefab(const String& path) { return Load<const Template>("ui/popup", path); }
Ptr<const Template> UILoader::LoadFromResource(const String& path) { return LoadAsset<const Template>(path); }
Ptr<Atlas> UILoader::LoadAtlas(const String& path) { return Load<Atlas>("ui/atlas", path); }

GameObject* UILoader::Instantiate(const String& path) {
    const Ptr<const Template> prefab = LoadPrefab(path);
    return prefab ? &prefab->Instantiate(Application::Instance()->GetWorld()) : nullptr;
}

void UILoader::ClearCache() { PrefabLoader::ClearCache(); }
void UILoader::ClearUnusedCache() { PrefabLoader::ClearUnusedCache(); }

}  // namespace game
