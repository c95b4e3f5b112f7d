#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/object/Event.h"
#include "engine/object/Template.h"

namespace game {

/// On every instance that ResourceManager has made.
class Recycled : public Component {
    COMPONENT(Recycled, Component)
public:
    Ptr<const Template> prefab;
    Vec3 position, scale;  // as the template has them
    Quat rotation;
    bool idle = false;
    Event<> Despawned;  // by whomever
};

/// Makes and removes instances of templates for what comes and goes in the world: effects, pickups, marks. They are used again, except on
/// devices with little memory.
class ResourceManager : public Component {
    COMPONENT(ResourceManager, Component)
public:
    static constexpr size_t MaxPreloadCount = 30;  // of one template

    static ResourceManager& Instance();
    static void DestroySingleton();
    static bool UseRecycling();

    /// At the origin, or below `parent`. Null without a template.
    GameObject* Spawn(const Ptr<const Template>& prefab, GameObject* parent = nullptr);
    GameObject* Spawn(const Ptr<const Template>& prefab, Vec3 position, Quat rotation);
    static void Despawn(GameObject* instance);
    static bool IsSpawned(const GameObject* instance);
    /// Makes idle instances ahead of use; at least one, unless there are plenty.
    void Preload(const Ptr<const Template>& prefab, int count, const Func<void(GameObject&)>& callback);

private:
    struct Shelf {
        Ptr<const Template> prefab;
        std::vector<Ref<GameObject>> idle;
        size_t count = 0;  // with those in use
    };
    Shelf& ShelfOf(const Ptr<const Template>& prefab);
    GameObject& Make(const Ptr<const Template>& prefab);
    void PutAway(GameObject& instance, Recycled& recycled);

    static inline PerWorld<Ref<ResourceManager>> _instance;
    std::vector<Shelf> _shelves;
};

}  // namespace game
