/*
 * Lends out instances of templates and takes them back for reuse. Each template has a shelf of
 * idle instances: Spawn takes a live one from it or makes a new one, and Despawn puts it back, or
 * destroys it where recycling is off. The Recycled component on an instance links it to its
 * template and tells whether it is idle.
 */
#include "core/ResourceManager.h"

#include "core/MemoryUtility.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(Recycled)
MEMBERS(ResourceManager)

ResourceManager& ResourceManager::Instance() {
    if (!_instance || _instance->IsDying())
        _instance = &Application::Instance()->GetWorld().Create("~ResourceManager").Add<ResourceManager>();
    return *_instance;
}
void ResourceManager::DestroySingleton() {
    if (_instance) _instance->Object().Destroy();
    _instance = nullptr;
}
bool ResourceManager::UseRecycling() { return !MemoryUtility::IsLowMemory(); }

// The reference holds until a shelf for another template is added, which may move the vector's
// elements.
ResourceManager::Shelf& ResourceManager::ShelfOf(const Ptr<const Template>& prefab) {
    for (Shelf& shelf : _shelves)
        if (shelf.prefab == prefab) return shelf;
    return _shelves.emplace_back(prefab);
}

GameObject& ResourceManager::Make(const Ptr<const Template>& prefab) {
    GameObject& made = prefab->Instantiate(GetWorld());
    Recycled& recycled = made.Add<Recycled>();
    recycled.prefab = prefab;
    recycled.position = made.LocalPosition();
    recycled.rotation = made.LocalRotation();
    recycled.scale = made.LocalScale();
    ++ShelfOf(prefab).count;
    return made;
}

GameObject* ResourceManager::Spawn(const Ptr<const Template>& prefab, GameObject* parent) {
    GameObject* instance = Spawn(prefab, {}, {});
    if (instance && parent) {
        instance->SetParent(parent);
        instance->SetPosition({});
        instance->SetRotation({});
    }
    return instance;
}

GameObject* ResourceManager::Spawn(const Ptr<const Template>& prefab, Vec3 position, Quat rotation) {
    if (!prefab) return nullptr;
    GameObject* instance = nullptr;
    auto& idle = ShelfOf(prefab).idle;
    while (!instance && !idle.empty()) {
        // Idle instances may have been destroyed in the meantime; those are dropped from the shelf
        // until a live one turns up.
        if (idle.back() && !idle.back()->IsDying()) instance = idle.back().Get();
        idle.pop_back();
    }
    if (!instance) instance = &Make(prefab);
    Recycled& recycled = *instance->Get<Recycled>();
    recycled.idle = false;
    instance->SetParent(nullptr);
    instance->SetPosition(position);
    instance->SetRotation(rotation);
    // The last user may have changed the scale, so it is set back to the template's.
    instance->SetLocalScale(recycled.scale);
    instance->SetActive(true);
    return instance;
}

void ResourceManager::PutAway(GameObject& instance, Recycled& recycled) {
    // Set before the event, so that a listener which despawns the instance again finds it idle and
    // doesn't shelve it twice.
    recycled.idle = true;
    recycled.Despawned();
    instance.SetActive(false);
    instance.SetParent(&Object());
    // Comes last, so a listener of Despawned that spawns the same template can't be given this
    // instance while it is still being put away.
    ShelfOf(recycled.prefab).idle.push_back(&instance);
}

void ResourceManager::Despawn(GameObject* instance) {
    if (!_instance || !instance || instance->IsDying()) return;
    Recycled* recycled = instance->Get<Recycled>();
    if (recycled && UseRecycling()) {
        if (!recycled->idle) _instance->PutAway(*instance, *recycled);
        return;
    }
    if (recycled) recycled->Despawned();
    instance->SetActive(false);
    instance->Destroy();
}

bool ResourceManager::IsSpawned(const GameObject* instance) {
    if (!_instance || !instance) return false;
    const Recycled* recycled = instance->Get<Recycled>();
    // Without recycling nothing is marked idle, so any instance counts as spawned.
    return !UseRecycling() || (recycled && !recycled->idle);
}

void ResourceManager::Preload(const Ptr<const Template>& prefab, int count, const Func<void(GameObject&)>& callback) {
    if (!prefab) return;
    const size_t held = ShelfOf(prefab).count;
    if (held >= MaxPreloadCount) return;
    // The count includes instances in use: asked for 10 with 4 held it makes 6, and asked for 3
    // with 5 held it still makes 1.
    for (int missing = std::max(1, count - int(held)); missing > 0; --missing) {
        GameObject& made = Make(prefab);
        if (callback) callback(made);
        // Raises Despawned as well, so a listener that the callback adds hears it once before the
        // first use.
        PutAway(made, *made.Get<Recycled>());
    }
}

}  // namespace game
