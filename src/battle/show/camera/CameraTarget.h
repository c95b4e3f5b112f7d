#pragma once

#include "battle/rules/actor/ActorSystem.h"
#include "engine/object/Component.h"

namespace game {

/// While active, something that the battle's camera may follow.
class CameraTarget : public Component {
    COMPONENT(CameraTarget, Component)
public:
    virtual bool ShouldFollow() const = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

/// One of the player's heroes. Followed is the one whom the others follow.
class CameraTargetForPlayer : public CameraTarget {
    COMPONENT(CameraTargetForPlayer, CameraTarget)
public:
    bool ShouldFollow() const override;

    /// Who leads the player's heroes now.
    static IActor* Leader();
};

/// Gives the heroes whom the player can steer their CameraTargetForPlayer, as long as they live.
class CameraSystem : public ActorSystem {
public:
    void Init(IActor& actor) override;
    void AttachCameraTarget();
    void DetachCameraTarget();

private:
    IActor* _body = nullptr;
    Ref<CameraTargetForPlayer> _cameraTarget;
};

}  // namespace game
