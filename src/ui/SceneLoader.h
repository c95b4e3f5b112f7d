#pragma once

#include "core/Singleton.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"

namespace game {

/// Loads scenes, replacing the loaded ones or beside them. Frees what the old world held before the new one comes.
class SceneLoader : public Component, public Singleton<SceneLoader> {
    COMPONENT(SceneLoader, Component)
public:
    static constexpr const char* ObjectName = "~SceneLoader";

    void Load(const List<String>& sceneNames, bool allAdditive, Func<void(float)> progress, Func<void()> complete);
    /// One scene at once, without clean-up. False when there is no such scene.
    bool LoadScene(const String& sceneName, bool additive);

    Event<> onBeginLoad;
    /// The outgoing world's caches: actors, models, effects, sounds.
    Event<> onReleaseCaches;
    Event<> onSceneLoadComplete;

private:
    Routine Run(List<String> sceneNames, bool allAdditive, Func<void(float)> progress, Func<void()> complete);
};

}  // namespace game
