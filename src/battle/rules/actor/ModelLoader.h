#pragma once

#include <deque>

#include "core/Singleton.h"
#include "engine/base/Dict.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/object/Event.h"

namespace engine {
struct Model;
}

namespace game {

/// The instances of one model: those in use, and idle ones far away that wait to be used again.
class ModelPool {
public:
    ModelPool(String modelName, Ptr<const Model> prefab);

    int32_t SpawnedCount() const { return *_spawned; }
    int32_t DespawnedCount() const { return int32_t(_despawned.size()); }
    bool Contains(const GameObject& instance) const;
    /// An object with the figure and what battles know of it, below nothing. The first returned is the first to go out again.
    GameObject& Spawn(World& world, int32_t costumeType);
    /// Puts it away below `home`. One to which somebody has added more, a fighter's behaviour say, is destroyed instead.
    void Despawn(GameObject& instance, GameObject& home);
    void Clear();  // the idle ones

private:
    GameObject& Make(World& world);

    String _modelName;
    Ptr<const Model> _prefab;
    float _radius = 0, _height = 0;                                    // of a giant's body; 0: it is as large as people are
    std::shared_ptr<int32_t> _spawned = std::make_shared<int32_t>(0);  // instances count themselves: most are simply destroyed
    std::deque<Ref<GameObject>> _despawned;
};

/// Puts models of figures and things into the world, keeps them ready, and forgets those that nobody uses any more. It ends with its
/// scene, unless it is told to stay.
class ModelLoader : public Component, public Singleton<ModelLoader> {
    COMPONENT(ModelLoader, Component)
public:
    static constexpr const char* ObjectName = "~ModelLoader";
    static constexpr bool DiesWithItsScene = true;

    static bool CanSpawnByModelName(const String& modelName);
    /// Null when there is no such model.
    static GameObject* SpawnByModelName(const String& modelName, int32_t costumeType = 0);
    /// A race in one of its costumes; in its own clothes where the model hasn't that costume.
    static GameObject* SpawnByType(int32_t raceType, int32_t costumeType);
    /// Back into its pool. An instance that came from elsewhere is destroyed.
    static void Despawn(GameObject* instance);
    bool IsLoadedPrefab(int32_t raceType) const;

    /// Sees to it that so many are idle before the fight begins, with all that they summon. Small devices keep nothing ready.
    void PreloadForBattle(int32_t raceType, int32_t costumeType, int32_t count);
    /// One, in one of the next frames: whoever is announced while people look on doesn't hold them up.
    void PreloadSoon(int32_t raceType, int32_t costumeType) { _soon.push_back({raceType, costumeType}); }
    Event<int32_t, int32_t> ModelPreloadedEvent;  // race and costume
    /// How many of which race one of a race may summon. Set by whoever lets fighters summon.
    static inline Func<Dict<int32_t, int32_t>(int32_t raceType, int32_t costumeType)> summonsOf;

    // ---- what stays loaded ----
    int32_t GetManualModelRefCnt(const String& modelName) const;
    void IncManualModelRef(const String& modelName) { ++_manualModelRef[modelName]; }
    void DecManualModelRef(const String& modelName) { --_manualModelRef[modelName]; }
    /// All that were used, are not now, and that nobody holds by a reference.
    void UnloadUnusedModels();
    void UnloadUnusedTargetModels(const List<String>& modelNames);
    void UnloadAllModels();
    void SetDontDestroyOnLoad();
    void UnsetDontDestroyOnLoad();

protected:
    void OnUpdate() override;

private:
    ModelPool* PoolOf(const String& modelName);  // null when there is no such model
    bool IsUnused(const String& modelName, const ModelPool& pool) const;
    void Preload(int32_t raceType, int32_t costumeType, int32_t count, List<int32_t>& done);

    Dict<String, std::unique_ptr<ModelPool>> _pools;  // by model, whose file each keeps loaded
    Dict<String, int32_t> _manualModelRef;
    std::deque<std::pair<int32_t, int32_t>> _soon;  // race and costume
};

}  // namespace game
