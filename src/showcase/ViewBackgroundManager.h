#pragma once

#include "core/Singleton.h"
#include "engine/object/Routine.h"
#include "showcase/ViewBackground.h"

namespace game {

/// Owns the stages behind screens: shows one at a time by its name, and keeps the one before it ready, hidden.
///
/// Whatever concerns heroes and cameras is done to the current background, and does nothing while there is none.
class ViewBackgroundManager : public Component, public Singleton<ViewBackgroundManager> {
    COMPONENT(ViewBackgroundManager, Component)
public:
    static constexpr const char* ObjectName = "~ViewBackgroundManager";
    static constexpr bool DiesWithItsScene = true;

    /// An empty name shows none. `callback` hears once, also when nothing changes or there is no such background; unless the background is
    /// a scene of its own, that is inside this call. Of several changes asked for during another one the last counts.
    void ChangeBackground(const String& name, Func<void()> callback = nullptr);
    /// What a screen does with its stage in OnCleanup: nobody stands there any more, and none is shown.
    static void Leave() {
        if (HasInstance()) Instance().ChangeBackground(Empty);
    }
    bool IsChanging() const { return _isChanging; }
    ViewBackground* Current() const { return _current.Get(); }

    Character* CreateActor(int32_t i, const Ptr<ActorSchema>& actorSchema, bool showAppear, TeamFlagType teamFlag, int32_t equipPresetIdx);
    void DestroyActor(const Character* actor);
    void ReparentActor(Character& actor, int32_t i);
    void AttachEffectToActor(const String& actorId, const String& effectPath);
    void ClearActors();
    Character* FindActorByRaceType(int32_t raceType) const;
    /// Who is touched moves, unless busy with something already.
    void PlayGesture(int32_t raceType) const;
    Character* FindActorById(const String& id) const;
    const List<Ref<Character>>* GetActors() const;
    GameObject* GetActorPosition(int32_t i) const;
    SceneCamera* GetCamera(int32_t i) const;
    void ChangeBgMatBlendVlaue(float value, bool force, const String& baseTextureKey, const String& blendTextureKey);
    void ChangeBgMat(const String& textureKey) { ChangeBgMatBlendVlaue(0, true, textureKey, textureKey); }

    void UnloadAllViewBackgrounds();
    /// The scene that holds a background; null for those that are templates.
    static String GetRequiredLevelName(const String& name);

protected:
    void OnCreate() override;

private:
    Routine ChangeBackgroundInternal();
    void LeaveCurrent();
    ViewBackground* Load(const String& name) const;
    ViewBackground* TakeFromScene(const String& sceneName) const;
    void DestroyOldViewBackgrounds();

    Dict<String, Ref<ViewBackground>> _viewBackgrounds;
    Ref<ViewBackground> _current;
    String wanted;  // the name asked for last
    List<Func<void()>> whenChanged;
    bool _isChanging = false;
};

}  // namespace game
