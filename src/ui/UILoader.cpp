#include "ui/UILoader.h"

#include "engine/app/Application.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/ui/Atlas.h"

namespace game {
namespace {

struct CacheDesc {
    Ptr<const void> prefab;
    double time;
};
Dict<String, CacheDesc> _cachedPrefabs;

constexpr double KeptSeconds = 600;

double Now() { return Application::Instance() ? Application::Instance()->GetWorld().Clock().time : 0; }

std::string FileName(std::string_view path) {
    const size_t slash = path.find_last_of('/');
    if (slash != std::string_view::npos) path.remove_prefix(slash + 1);
    return std::string(path.substr(0, path.rfind('.')));
}

template <class T>
Ptr<T> Load(const char* bundle, const String& path) {
    if (CacheDesc* known = _cachedPrefabs.Find(path)) {
        known->time = Now();
        return std::static_pointer_cast<T>(known->prefab);
    }
    const Ptr<T> loaded = LoadAsset<T>(std::string(bundle) + "/" + FileName(path.View()));
    _cachedPrefabs.Add(path, {loaded, Now()});
    return loaded;
}

template <class F>
void RemoveIf(F&& unwanted) {
    List<String> keys;
    for (const auto& [key, desc] : _cachedPrefabs)
        if (unwanted(desc)) keys.push_back(key);
    for (const String& key : keys) _cachedPrefabs.Remove(key);
}

}  // namespace

Ptr<const Template> UILoader::LoadPrefab(const String& path) { return Load<const Template>("ui/prefab", path); }
Ptr<const Template> UILoader::LoadPopupPrefab(const String& path) { return Load<const Template>("ui/popup", path); }
Ptr<const Template> UILoader::LoadFromResource(const String& path) { return LoadAsset<const Template>(path); }
Ptr<Atlas> UILoader::LoadAtlas(const String& path) { return std::const_pointer_cast<Atlas>(Load<const Atlas>("ui/atlas", path)); }

GameObject* UILoader::Instantiate(const String& path) {
    const Ptr<const Template> prefab = LoadPrefab(path);
    return prefab ? &prefab->Instantiate(Application::Instance()->GetWorld()) : nullptr;
}

void UILoader::ClearCache() { _cachedPrefabs.clear(); }
void UILoader::ClearUnusedCache() {
    RemoveIf([now = Now()](const CacheDesc& desc) { return now - desc.time > KeptSeconds; });
}
void UILoader::ForgetMissing() {
    RemoveIf([](const CacheDesc& desc) { return !desc.prefab; });
}

}  // namespace game
