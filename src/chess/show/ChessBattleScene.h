#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// The table: where the pieces of both sides stand on it, and from where it is looked at. Content makes it from the table of places.
class ChessBattleScene : public Component {
    COMPONENT(ChessBattleScene, Component)
public:
    /// Null where there is no table.
    static ChessBattleScene* Instance();

    void Setup(int32_t leftTeamClientId, int32_t leftTeamActorNum, int32_t rightTeamActorNum);
    struct Place {
        Vec3 position;
        Quat rotation;
    };
    /// In two lines, the leader in front; both sides face the middle.
    Place GetBodyPosAndRot(int32_t clientId, int32_t order) const;

    float fov = 30, distance = 17.5f, height = 9;
    List<Ref<SceneCamera>> startCameras = Empty;

protected:
    void OnCreate() override;

private:
    float distanceFromOrigin = 4, frontLineSideSpan = 3, backLineSideSpan = 2.6f, backSpan = 2.6f;
    int32_t _leftTeamClientId = 0, _leftTeamActorNum = 5, _rightTeamActorNum = 5;
};

/// How blows and turns are shown.
namespace ChessBattlePlayerConfig {
inline constexpr float effectRimDelay = 0.06f, effectRimFadeDuration = 0.25f;
inline constexpr float actorShakeIntensity = 0.15f, actorShakeFrequency = 12, actorShakeDuration = 0.3f;
inline constexpr float cameraShakeIntensity = 0.15f, cameraShakeDecay = 0.5f, cameraShakeDuration = 0.3f;
inline constexpr float focusSmoothTime = 0.4f, startAnimDuration = 2;
}  // namespace ChessBattlePlayerConfig

}  // namespace game
