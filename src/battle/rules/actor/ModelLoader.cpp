/*
 * Hands out instances of a model and takes them back for later use. A request by race is turned
 * into a model name and a costume; the loader finds or makes the pool of that name, and the pool
 * gives out an idle instance or builds one. On return, ModelData::modelName leads back to the
 * pool, and the count shared between pool and PooledModel shows that the instance is its own. That
 * count also decides whether a pool may be unloaded, so spawning, putting away and destroying must
 * each change it exactly once.
 */
#include "battle/rules/actor/ModelLoader.h"

#include <algorithm>

#include "battle/rules/actor/ModelData.h"
#include "core/MemoryUtility.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/OwnWeapon.h"
#include "data/RowOf.h"
#include "engine/model/Figure.h"
#include "engine/model/Pose.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(ModelLoader)

namespace {

constexpr Vec3 FarAway{100000, 100000, 100000};

/// Stands on every instance, and tells its pool when it goes.
class PooledModel : public Component {
    COMPONENT(PooledModel, Component)
public:
    std::shared_ptr<int32_t> spawned;  // the pool's count
    size_t components = 0;             // as the pool made it
    bool idle = false;

protected:
    void OnDestroy() override {
        // An idle instance was already taken off the count by Despawn, so deducting it here again
        // would make the pool look less used than it is. The shared pointer keeps the count alive
        // for instances that outlast their pool.
        if (!idle) --*spawned;
    }
};
MEMBERS(PooledModel)

/// Kin share a body, and each of them has a dress of its own: the first costume of its row.
int32_t Worn(const RaceData& race, int32_t costumeType) {
    return costumeType == 0 && !race.costumeDatas.empty() ? race.costumeDatas.front()->costumeType : costumeType;
}

/// A hero's blow sounds like the weapon by which he is known: the sounds have the order of the shapes. Others' blows have none of their
/// own.
int32_t ImpactSoundOf(const String& modelName) {
    constexpr int32_t None = -1;
    const ActorBalanceData* rows = BalanceManager::GetActorBalanceData();
    if (!rows) return None;
    for (const auto& [type, race] : rows->raceDataMap)
        if (race->IsHero() && race->modelName == modelName) {
            const ItemData* weapon = OwnWeapon::Of(type);
            const bool strikes =
                weapon && weapon->shapeType >= int32_t(ItemShapeType::Sword) && weapon->shapeType <= int32_t(ItemShapeType::Orb);
            // Counted from Sword: Sword itself gives 0, the shape two places after it gives 2. A
            // hero without such a weapon gets None, and the search ends with the first hero row of
            // this model.
            return strikes ? weapon->shapeType - int32_t(ItemShapeType::Sword) : None;
        }
    return None;
}

}  // namespace

// ---- a pool ----

/// Fights are reckoned with the same body for everybody. Only who towers over them has his own, and things as broad as a cart: nobody is to
/// stand within them.
ModelPool::ModelPool(String modelName, Ptr<const Model> prefab) : _modelName(std::move(modelName)), _prefab(std::move(prefab)) {
    constexpr float Towers = 3, Broad = 0.9f, Man = 1.75f, Body = 0.95f;  // a little may stick out
    if (_prefab->costumes.empty()) return;
    const Costume& costume = _prefab->costumes.front();
    const bool isThing = _prefab->bones.empty();
    float top = 0;
    std::vector<float> away;
    EachStandingPoint(*_prefab, costume, [&](const ModelPart& part, Vec3 at) {
        if (part.name == "weapon" || part.name == "offhand") return;
        top = std::max(top, at.y);
        if (at.y < Man) away.push_back(Length(Vec3{at.x, 0, at.z}));
    });
    // Leaving here keeps _height at 0, by which Make knows that the usual body applies. A model
    // without bones needs 1.75 to go on, one with bones needs 3.
    if (away.empty() || top < (isThing ? Man : Towers)) return;
    // With 100 low points this is index 95, and after nth_element none of the 95 before it lies
    // farther out. The few that stick out thus don't widen the radius.
    const auto edge = away.begin() + std::ptrdiff_t(float(away.size()) * Body);
    std::nth_element(away.begin(), edge, away.end());
    if (isThing && *edge < Broad) return;
    _radius = *edge;
    _height = top;
}

bool ModelPool::Contains(const GameObject& instance) const {
    const PooledModel* pooled = instance.Get<PooledModel>();
    // Comparing the pointers, not the numbers, tells apart two pools of the same name: an instance
    // left over from an unloaded pool isn't taken into its successor.
    return pooled && pooled->spawned == _spawned;
}

GameObject& ModelPool::Make(World& world) {
    GameObject& object = world.Create(_modelName);
    Figure& figure = object.Add<Figure>();
    figure.followsWhenAsked = true;
    figure.SetModel(_prefab);
    ModelData& data = object.Add<ModelData>();
    data.modelName = _modelName;
    data.impactSound = ImpactSoundOf(_modelName);
    if (_height > 0) {
        data.radius = _radius;
        data.height = _height;
        data.large = true;
    }
    PooledModel& pooled = object.Add<PooledModel>();
    pooled.spawned = _spawned;
    // Has to come after the last Add, as Despawn takes a larger number for something added from
    // outside.
    pooled.components = object.Components().size();
    return object;
}

GameObject& ModelPool::Spawn(World& world, int32_t costumeType) {
    GameObject* object = nullptr;
    // Idle instances may have been destroyed meanwhile, so empty references are dropped until a
    // living one turns up or the queue is empty.
    while (!object && !_despawned.empty()) {
        object = _despawned.front().Get();
        _despawned.pop_front();
    }
    if (object) {
        object->SetParent(nullptr, true);
        object->SetLocalPosition({});
        object->SetActive(true);
        object->Get<PooledModel>()->idle = false;
    } else {
        object = &Make(world);
    }
    ++*_spawned;
    object->Get<Figure>()->SetCostume(costumeType);
    return *object;
}

void ModelPool::Despawn(GameObject& instance, GameObject& home) {
    PooledModel& pooled = *instance.Get<PooledModel>();
    if (pooled.idle) return;
    // idle is still false here, so OnDestroy takes the instance off the count; deducting before
    // this line would count it twice.
    if (instance.Components().size() > pooled.components) return instance.Destroy();
    pooled.idle = true;
    --*_spawned;
    instance.SetActive(false);
    instance.SetParent(&home, true);
    instance.SetLocalPosition(FarAway);
    instance.SetLocalRotation({});
    instance.SetLocalScale(1);
    Figure& figure = *instance.Get<Figure>();
    figure.look = {};
    figure.ChangeFacial({});
    figure.Hold({});
    figure.GetAnimator().Player().SetModel(_prefab.get());  // at rest again
    figure.PlaceBones();
    _despawned.push_back(&instance);
}

void ModelPool::Clear() {
    for (const Ref<GameObject>& instance : _despawned)
        if (instance) instance->Destroy();
    _despawned.clear();
}

// ---- the loader ----

ModelPool* ModelLoader::PoolOf(const String& modelName) {
    if (const auto* known = _pools.Find(modelName)) return known->get();
    Ptr<const Model> prefab = LoadAsset<const Model>(modelName);
    if (!prefab) return nullptr;
    return (_pools[modelName] = std::make_unique<ModelPool>(modelName, std::move(prefab))).get();
}

bool ModelLoader::CanSpawnByModelName(const String& modelName) { return LoadAsset<const Model>(modelName) != nullptr; }

GameObject* ModelLoader::SpawnByModelName(const String& modelName, int32_t costumeType) {
    ModelLoader& self = Instance();
    ModelPool* pool = self.PoolOf(modelName);
    return pool ? &pool->Spawn(self.GetWorld(), costumeType) : nullptr;
}

GameObject* ModelLoader::SpawnByType(int32_t raceType, int32_t costumeType) {
    const RaceData* race = RowOf::Race(raceType);
    return race ? SpawnByModelName(race->modelName, Worn(*race, costumeType)) : nullptr;
}

void ModelLoader::Despawn(GameObject* instance) {
    if (!instance || instance->IsDying()) return;
    const ModelData* data = instance->Get<ModelData>();
    // Without a loader, without ModelData or without a pool of that name the instance is
    // destroyed. The loader's own object serves as home, so idle ones hang below it.
    const auto* pool = data && HasInstance() ? Instance()._pools.Find(data->modelName) : nullptr;
    if (pool && (*pool)->Contains(*instance)) (*pool)->Despawn(*instance, Instance().Object());
    else instance->Destroy();
}

bool ModelLoader::IsLoadedPrefab(int32_t raceType) const {
    const RaceData* race = RowOf::Race(raceType);
    return race && _pools.Contains(race->modelName);
}

void ModelLoader::PreloadForBattle(int32_t raceType, int32_t costumeType, int32_t count) {
    List<int32_t> done;
    if (!MemoryUtility::IsLowMemory()) Preload(raceType, costumeType, count, done);
}

void ModelLoader::OnUpdate() {
    if (_soon.empty()) return;
    // Copied, because pop_front destroys the entry. One request a frame spreads the work.
    const auto [race, costume] = _soon.front();
    _soon.pop_front();
    PreloadForBattle(race, costume, 1);
}

/// Each race once: some summon their own kind.
void ModelLoader::Preload(int32_t raceType, int32_t costumeType, int32_t count, List<int32_t>& done) {
    const RaceData* race = RowOf::Race(raceType);
    // An unknown race, one already in done and a missing model all end in a null pool, and so in
    // nothing missing.
    ModelPool* pool = race && std::find(done.begin(), done.end(), raceType) == done.end() ? PoolOf(race->modelName) : nullptr;
    const int32_t missing = pool ? count - pool->DespawnedCount() : 0;
    if (missing < 1) return;
    done.push_back(raceType);
    List<GameObject*> made;
    // This equals count. Spawn uses up the idle ones first, so with 2 idle and a count of 5 it
    // takes five calls to build the 3 missing. They are put away only after the last is made, or
    // Spawn could hand the same one out again.
    const int32_t wanted = pool->DespawnedCount() + missing;
    while (int32_t(made.size()) < wanted) made.push_back(&pool->Spawn(GetWorld(), Worn(*race, costumeType)));
    for (GameObject* instance : made) pool->Despawn(*instance, Object());
    ModelPreloadedEvent(raceType, Worn(*race, costumeType));
    if (!summonsOf) return;
    // Summons are reckoned for the missing ones alone: 3 missing that may bring 2 each ask for 6.
    for (const auto& [summoned, each] : summonsOf(raceType, costumeType)) Preload(summoned, costumeType, each * missing, done);
}

// ---- what stays loaded ----

int32_t ModelLoader::GetManualModelRefCnt(const String& modelName) const {
    const int32_t* count = _manualModelRef.Find(modelName);
    return count ? *count : 0;
}

bool ModelLoader::IsUnused(const String& modelName, const ModelPool& pool) const {
    return pool.SpawnedCount() == 0 && GetManualModelRefCnt(modelName) <= 0;
}

void ModelLoader::UnloadUnusedModels() {
    List<String> names;
    // The names are copied first, since removing a pool while walking _pools would upset the loop.
    for (const auto& [name, pool] : _pools) names.push_back(name);
    UnloadUnusedTargetModels(names);
}

void ModelLoader::UnloadUnusedTargetModels(const List<String>& modelNames) {
    for (const String& name : modelNames) {
        const auto* pool = _pools.Find(name);
        if (!pool || !IsUnused(name, **pool)) continue;
        (*pool)->Clear();
        _pools.Remove(name);
    }
}

void ModelLoader::UnloadAllModels() {
    for (const auto& [name, pool] : _pools) pool->Clear();
    _pools.clear();
}

void ModelLoader::SetDontDestroyOnLoad() {
    const Ref<GameObject> former = Object().Parent();
    // Released from the parent before that is destroyed, or the loader would go with it.
    Object().SetParent(nullptr);
    GetWorld().Keep(Object());
    if (former) former->Destroy();
}
void ModelLoader::UnsetDontDestroyOnLoad() { Object().SetParent(&GetWorld().Create("ModelLoaderDestroyer")); }

}  // namespace game
