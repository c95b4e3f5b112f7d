/*
 * Loads templates by path from JSON and keeps them in a cache, misses included, from which
 * ClearUnusedCache drops what has gone unused for more than KeptSeconds. AutoLoadPrefab uses Load
 * to fill its object when it is created.
 */
#include "content/PrefabLoader.h"

#include "content/ContentFiles.h"
#include "engine/app/Application.h"
#include "engine/base/Dict.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"

namespace game {
namespace {

struct CacheDesc {
    Ptr<const Template> prefab;  // null: there was none
    double time;                 // of the last use
};
Dict<String, CacheDesc> _cachedPrefabs;

constexpr double KeptSeconds = 600;

double Now() { return Application::Instance() ? Application::Instance()->GetWorld().Clock().time : 0; }

Ptr<const Template> Read(const String& path) {
    String file = "template/" + path + ".json";
    // What is built in for the time before the content is the same popup.
    constexpr std::string_view BuiltIn = "_Prefab/";
    // With no content file for "_Prefab/Shop", "template/ui/popup/Shop.json" is read instead.
    if (path.starts_with(BuiltIn) && !ContentFiles::Exists(file)) file = "template/ui/popup/" + path.substr(BuiltIn.size()) + ".json";
    const std::optional<std::string> text = ContentFiles::Read(file);
    if (!text) {
        LogInfo("no template " + path);  // whoever can't do without says so
        return nullptr;
    }
    String error;
    // Load goes along, so whatever Template::Read fetches through it is cached as well.
    if (const Ptr<const Json> json = Json::Parse(*text, &error)) return Template::Read(json, path, PrefabLoader::Load);
    LogError("template " + path + ": " + error);
    return nullptr;
}

}  // namespace

Ptr<const Template> PrefabLoader::Load(const String& path) {
    // A null prefab counts as known: a missing or damaged template isn't read again until its
    // entry is dropped.
    if (CacheDesc* known = _cachedPrefabs.Find(path)) {
        known->time = Now();
        return known->prefab;
    }
    // Read may call Load again and add entries, so this path is added only afterwards.
    const Ptr<const Template> read = Read(path);
    _cachedPrefabs.Add(path, {read, Now()});
    return read;
}

void PrefabLoader::ClearCache() { _cachedPrefabs.clear(); }

void PrefabLoader::ClearUnusedCache() {
    // Paths are gathered first, because removing entries inside the loop could upset the
    // iteration.
    List<String> unused;
    for (const auto& [path, desc] : _cachedPrefabs)
        if (Now() - desc.time > KeptSeconds) unused.push_back(path);
    for (const String& path : unused) _cachedPrefabs.Remove(path);
}

MEMBERS(AutoLoadPrefab, path)

void AutoLoadPrefab::OnCreate() {
    for (const auto& child : Object().Children()) child->Destroy();
    // An empty path or a missing template isn't an error here; nothing is put in the children's
    // place.
    if (const Ptr<const Template> prefab = path.empty() ? nullptr : PrefabLoader::Load(path)) prefab->Instantiate(GetWorld(), &Object());
}

}  // namespace game
