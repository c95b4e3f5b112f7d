#pragma once

#include "core/Singleton.h"
#include "engine/base/Dict.h"

namespace game {

/// Marks something of a field's scene that the story shows and hides.
class ControllableSceneObject : public Component {
    COMPONENT(ControllableSceneObject, Component)
public:
    String key;  // empty: the object's name
};

/// Knows what the story may show and hide of the scene. All of it is hidden until an entity wants it.
class ControllableSceneObjectManager : public Component, public Singleton<ControllableSceneObjectManager> {
    COMPONENT(ControllableSceneObjectManager, Component)
public:
    static constexpr const char* ObjectName = "~ControllableSceneObjectManager";
    static constexpr bool DiesWithItsScene = true;

    GameObject* FindSceneObjectByKey(const String& key) const { return _sceneObjectsMap.ValueOf(key).Get(); }

protected:
    void OnCreate() override;

private:
    Dict<String, Ref<GameObject>> _sceneObjectsMap;
};

}  // namespace game
