#pragma once

#include "core/Game.h"
#include "engine/base/PerWorld.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;

// What scenes of the story are built from beside their figures, cameras and timeline.

/// Says whom an object of a scene stands for: a race with its costume.
class CutsceneRaceTypeObject : public Component {
    COMPONENT(CutsceneRaceTypeObject, Component)
public:
    int32_t raceType = 0;
};

/// A figure that stands for one of those who have just fought, and says nothing: where he wasn't among them, another takes his place.
/// Whoever led is always there. Who has something to say is himself, whether he has fought or not: he has caught up.
class CompanyRole : public Component {
    COMPONENT(CompanyRole, Component)
public:
    int32_t raceType = 0;
    /// Before the scene begins. Without a battle all stay whom they stand for.
    static void Cast(GameObject& scene);
    /// Heroes of the player's company come in what they wear today, unless the scene says what they wore.
    static void Dress(GameObject& scene);

private:
    void Become(const IActor& fighter);
};

/// Stands for somebody who has fallen in the fight before: he lies there until it is his turn to speak. Then he gets up, with a word of his
/// own. Who has nothing to say gets up at once.
class HelpedUp : public Component {
    COMPONENT(HelpedUp, Component)
public:
    int32_t raceType = 0;
    /// The key of that word. Empty: he stands already.
    String GetUp();

protected:
    void OnStart() override;

private:
    bool lies = true;
};

/// A place that can slide onto somebody who moves, and stay with him.
class CutsceneTarget : public Component {
    COMPONENT(CutsceneTarget, Component)
public:
    /// It is there after so many seconds of the player's own time, however slow the scene runs.
    void StartFollow(GameObject* whom, float interpolateTime);
    void StopFollow() { _followTarget = nullptr; }
    /// Where it is in this frame.
    Vec3 Place();

protected:
    void OnLateUpdate() override { Place(); }

private:
    Ref<GameObject> _followTarget;
    float _interpolateTime = 0;
    double _startTime = 0;
    Vec3 _startPosition;
};

/// Looks at a target, as a camera does that follows somebody.
class CutsceneTargetViewer : public Component {
    COMPONENT(CutsceneTargetViewer, Component)
public:
    Ref<CutsceneTarget> target;

protected:
    void OnLateUpdate() override;
};

/// Makes fighters of those below it who stand for somebody: they strike no one, and play all that belongs to their animations. They go with
/// their scene. Without a stage nobody comes.
class CutsceneCharacterGroup : public Component {
    COMPONENT(CutsceneCharacterGroup, Component)
protected:
    void OnStart() override;

private:
    void SetupCharacters();
};

/// A wall of light across the way, which nobody passes while it is on.
class Blocker : public Component {
    COMPONENT(Blocker, Component)
public:
    static constexpr float Border = 1.5f, BarrierWidth = 2.25f;
    bool deactivateOnAwake = false;

    /// How many pieces a wall of that width has, and where they stand along it.
    static std::vector<float> PlacesAlong(float width);
    // Scenes of the story do without.
    static void HideAllEffects() { SetEffectsActive(false); }
    static void ShowAllEffects() { SetEffectsActive(true); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static void SetEffectsActive(bool active);
    static inline PerWorld<std::vector<Blocker*>> _blockers;  // those that are on

    std::vector<Ref<GameObject>> _effect;
    uint32_t _obstacle = 0;  // on the ground; 0: none
};

}  // namespace game
