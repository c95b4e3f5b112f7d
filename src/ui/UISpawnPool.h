#pragma once

#include "core/Game.h"
#include "engine/object/Event.h"
#include "engine/object/Template.h"

namespace game {

/// On every instance that a pool has made: which template it is, and whether somebody has it.
class UIPooled : public Component {
    COMPONENT(UIPooled, Component)
public:
    Ptr<const Template> prefab;
    bool idle = false;
    Event<> Spawned, Despawned;
};

/// The shared store of instances of templates: lists, badges and floating texts take theirs from it. The view root carries one; the
/// earliest that is enabled serves.
class UISpawnPool : public Component {
    COMPONENT(UISpawnPool, Component)
public:
    static UISpawnPool* Instance();
    /// Active, below nothing in particular yet: the caller places it. Null without a pool or template.
    static GameObject* Spawn(const Ptr<const Template>& prefab, GameObject* parent = nullptr);
    /// A second return does nothing; an object that no pool made is destroyed.
    static void Despawn(GameObject* instance);
    static void DespawnAllChildren(GameObject& parent);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    GameObject& Shelf();
    Ref<GameObject> _spawnPool;
    Dict<String, List<Ref<GameObject>>> idle;  // by the template's path
};

}  // namespace game
