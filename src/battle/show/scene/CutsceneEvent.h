#pragma once

#include "battle/rules/stage/BattleViewParam.h"
#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Routine.h"
#include "engine/timeline/Timeline.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// On a stage: a scene of the story that belongs there. The scene itself is loaded when it is played.
class CutsceneEvent : public Component {
    COMPONENT(CutsceneEvent, Component)
public:
    enum class CutsceneType : int32_t { Normal, Intro, Outro };  // by itself, before a lamp's battle, after it

    String cutsceneName;  // of the scene, and of the object in it that has the timeline
    CutsceneType cutsceneType = CutsceneType::Normal;
    int32_t pointUid = 0;  // of the lamp
    bool pauseDefaultMusic = true;

    Timeline* Cutscene() const { return _cutscene.Get(); }
    /// -1: its point isn't on the account's road.
    int32_t StageId() const;
    /// Whether the player has lit the lamp before.
    bool IsPointCleared() const;

    /// Reports false when there is no such scene, or no timeline in it.
    Routine LoadCutscene(bool forceReload, Func<void(bool)> loadCompleteCallback);
    void Unload();

private:
    Ref<Timeline> _cutscene;
};
const EnumType* EnumNames(const CutsceneEvent::CutsceneType*);

/// A battle's screen that only plays a scene, and goes back.
struct CutsceneOnly : BattleFeature {
    explicit CutsceneOnly(String name) : cutsceneName(std::move(name)) {}
    String cutsceneName;
    static std::shared_ptr<BattleViewParam> MakeParam(const String& cutsceneName, const String& levelName);
};

/// Makes the events below it known.
class CutsceneEventGroup : public Component {
    COMPONENT(CutsceneEventGroup, Component)
public:
    const std::vector<Ref<CutsceneEvent>>& Events() const { return _events; }

protected:
    void OnCreate() override;

private:
    std::vector<Ref<CutsceneEvent>> _events;
};

/// Beside the timeline of a scene: it stays off until it is played.
class CutsceneHelper : public Component {
    COMPONENT(CutsceneHelper, Component)
public:
    static Timeline* Find(const String& cutsceneName);

protected:
    void OnCreate() override;

private:
    static inline PerWorld<std::vector<Ref<Timeline>>> loadedCutscenes;
};

/// A scene has one camera at a time: whichever was switched on last.
class CutsceneCamera : public Component {
    COMPONENT(CutsceneCamera, Component)
public:
    static SceneCamera* LastEnabledCamera();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline PerWorld<std::vector<Ref<SceneCamera>>> _enabledCameras;
};

}  // namespace game
