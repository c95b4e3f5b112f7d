#pragma once

#include <memory>
#include <vector>

#include "battle/rules/actor/IActor.h"
#include "engine/base/PerWorld.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneCamera.h"

namespace game::FogOfWar {

class Bush;
class Unit;

/// Where a ray of sight ends: at an obstacle, or as far as one sees.
struct ObstacleInfo {
    bool hit = false;
    Vec3 point;
    float dst = 0, angle = 0;  // degrees
};

/// What one member of a side sees. It stands on an object of its own below the actor.
class Vision : public Component {
    COMPONENT(Vision, Component)
public:
    float viewRadius = 5, viewAngle = 360;  // around the way it looks
    float viewDepth = 0;                    // how far into an obstacle one sees
    int32_t meshResolution = 16;            // rays around, and one more
    int32_t edgeResolveIterations = 1;      // looks closer where an obstacle ends
    float edgeDstThreshold = 0;

    static Vision& Attach(GameObject& target, TeamFlagType team);
    static void Detach(GameObject& target);

    TeamFlagType TeamFlag() const { return _teamFlag; }
    bool CanSee(const Unit& unit) const;
    void UpdateVisibleTargets();
    /// The outline of what is seen, in the world; the last point is the first one again where it sees all around.
    const std::vector<Vec3>& UpdateFieldOfView();
    ObstacleInfo FindObstacles(float globalAngle) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void AddEdge(ObstacleInfo low, ObstacleInfo high);

    TeamFlagType _teamFlag = TeamFlagType::None;
    std::vector<Ref<GameObject>> _visibleTargets;
    std::vector<Vec3> _outline;
};

/// Somebody or something that can be out of sight.
class Unit : public Component {
    COMPONENT(Unit, Component)
public:
    bool IsVisible() const { return _visible; }
    void SetVisible(bool value);
    TeamFlagType TeamFlag() const;
    void EnterBush(Bush& bush);
    void LeaveBush(Bush& bush);
    const std::vector<Ref<Bush>>& Bushes() const { return _bushes; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    bool _visible = true;
    std::vector<Ref<Bush>> _bushes;
};

/// Hides who stands in it from everybody who has nobody in there. Its Collider is the place.
class Bush : public Component {
    COMPONENT(Bush, Component)
public:
    const std::vector<Ref<Unit>>& Units() const { return _units; }
    /// Looks who has come and gone.
    void Look();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<Ref<Unit>> _units;
    Contacts _contacts;
};

/// Knows who sees whom, and hides from the player what his side doesn't see. It looks again after each frame.
class VisibleManager : public Component {
    COMPONENT(VisibleManager, Component)
public:
    /// Whose eyes the player has; None: nobody's.
    TeamFlagType VisibleTeamFlag = TeamFlagType::None;

    static VisibleManager& Instance();
    /// Everybody sees everybody where there is no fog.
    static bool IsVisible(TeamFlagType observer, const IActor& target);
    /// Neither in the fog nor, for whoever leads somebody against him, in hiding.
    static bool ShowsToPlayer(const IActor& target);
    bool IsVisible(TeamFlagType observer, const Unit& target) const;
    void UpdateVisibility();
    /// Looks who sees whom now. Stages do it in each of their steps.
    static void Refresh();

protected:
    void OnLateUpdate() override;

private:
    friend class Vision;
    friend class Unit;
    friend class Bush;
    friend class FogProjector;
    /// Grounds are made where no game runs.
    static VisibleManager& Of(World& world);
    static inline PerWorld<Ref<VisibleManager>> _instance;
    std::vector<Vision*> _visions;
    std::vector<Unit*> _units;
    std::vector<Bush*> _bushes;
};

/// Darkens the ground that the player's side doesn't see. Battles with fog have one.
class FogProjector : public Drawable {
    COMPONENT(FogProjector, Drawable)
public:
    static constexpr float HalfSize = 50;  // of the ground that it covers
    float blendSpeed = 10, updateDelay = 0.1f;
    Color color{0.05f, 0.06f, 0.16f, 0.62f};

    static FogProjector* Instance() { return _instance.Get(); }
    static FogProjector& CreateProjector();
    void Collect(SceneItems& items) override;
    /// How dark the ground is there now, from 0 to 1.
    float DarknessAt(Vec3 place) const;

protected:
    void OnCreate() override { _instance = this; }
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    static constexpr int Cells = 128;
    void Render();

    static inline PerWorld<Ref<FogProjector>> _instance;
    std::vector<float> _old, _new;  // darkness by cell
    float _blend = 1, _sinceRender = 1;
    Renderer* _renderer = nullptr;
    Texture _texture;
    Mesh _ground;
    Material _material;
};

/// Fog lies over the battle from now on, for all who fight and will come: each sees what is around him, and the player what that side sees.
void Begin(TeamFlagType playersSide);

}  // namespace game::FogOfWar
