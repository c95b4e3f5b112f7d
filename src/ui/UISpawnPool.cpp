/*
 * Lends out instances of templates and takes them back for reuse. Spawn and Despawn use the first
 * enabled pool of the world: one takes a waiting instance from the list under the template's path
 * or makes a new one, the other switches it off, puts it on an inactive shelf and lists it.
 * UIPooled goes with each instance and holds the template, which leads back to the list, and the
 * idle flag, which stops a second return.
 */
#include "ui/UISpawnPool.h"

#include <utility>

#include "core/MemoryUtility.h"
#include "engine/base/Log.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {
namespace {

PerWorld<List<UISpawnPool*>> _instances;
constexpr size_t KeptOnSmallDevices = 10;

}  // namespace

MEMBERS(UIPooled)
MEMBERS(UISpawnPool)

UISpawnPool* UISpawnPool::Instance() { return _instances->empty() ? nullptr : _instances->front(); }
// Added at the end, so a pool that was disabled and enabled again stands behind the others.
void UISpawnPool::OnEnable() { _instances->push_back(this); }
void UISpawnPool::OnDisable() { std::erase(*_instances, this); }

GameObject& UISpawnPool::Shelf() {
    static int uid = 0;
    // Made at first need, and made again if the earlier shelf has been destroyed.
    if (!_spawnPool) {
        _spawnPool = &GetWorld().Create("UISpawn" + std::to_string(uid++), &Object());
        _spawnPool->SetActive(false);
    }
    return *_spawnPool;
}

GameObject* UISpawnPool::Spawn(const Ptr<const Template>& prefab, GameObject* parent) {
    UISpawnPool* pool = Instance();
    if (!prefab) return nullptr;
    if (!pool) {
        static bool isTold = false;
        // Told once in a run, as every further Spawn would repeat it.
        if (!std::exchange(isTold, true)) LogError("no UISpawnPool stands in the scene: lists stay empty (" + prefab->Path() + ")");
        return nullptr;
    }
    auto& ready = pool->idle[prefab->Path()];
    while (!ready.empty()) {
        const Ref<GameObject> instance = ready.back();
        ready.pop_back();
        // Somebody may have destroyed the instance while it waited; such entries are dropped and
        // the next is tried.
        if (!instance || instance->IsDying()) continue;
        UIPooled& pooled = *instance->Get<UIPooled>();
        if (pooled.prefab != prefab) {  // read anew since: it may have changed
            instance->Destroy();
            continue;
        }
        // Moved before it is switched on, so it wakes under its new parent. Spawned fires last,
        // when the instance is ready for use.
        instance->SetParent(parent ? parent : &pool->Object(), true);
        pooled.idle = false;
        instance->SetActive(true);
        pooled.Spawned();
        return instance.Get();
    }
    GameObject& made = prefab->Instantiate(pool->GetWorld(), parent ? parent : &pool->Object());
    made.SetActive(true);
    // Spawned doesn't fire for a new instance: its UIPooled has only just been added, so nobody
    // can have subscribed.
    made.Add<UIPooled>().prefab = prefab;
    return &made;
}

void UISpawnPool::Despawn(GameObject* instance) {
    UISpawnPool* pool = Instance();
    if (!instance || !pool || instance->IsDying()) return;
    UIPooled* pooled = instance->Get<UIPooled>();
    if (!pooled) return instance->Destroy();
    if (pooled->idle) return;
    // Set before the event, so a listener that returns the instance again is stopped by the check
    // above.
    pooled->idle = true;
    pooled->Despawned();
    instance->SetActive(false);
    auto& ready = pool->idle[pooled->prefab->Path()];
    // Counted for each template path: with ten waiting, the eleventh is destroyed, but only while
    // memory is low.
    if (MemoryUtility::IsLowMemory() && ready.size() >= KeptOnSmallDevices) return instance->Destroy();
    instance->SetParent(&pool->Shelf(), true);
    ready.push_back(instance);
}

void UISpawnPool::DespawnAllChildren(GameObject& parent) {
    // Runs backwards, because Despawn can take the child out of this very list.
    for (size_t i = parent.Children().size(); i-- > 0;) Despawn(parent.Children()[i].get());
}

}  // namespace game
