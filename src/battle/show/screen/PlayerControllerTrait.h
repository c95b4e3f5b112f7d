#pragma once

#include <memory>

#include "battle/rules/actor/ActionTarget.h"
#include "battle/rules/actor/AnimationState.h"
#include "engine/object/Ref.h"

namespace game {

class ActorGroup;
class Skill;

enum class PlayerControllerTraitType : int32_t { None, Pause, Touch, Joystick, Drag };

/// What fingers on the ground mean: the road on foot knows no enemies, and on a square one looks at others.
enum class ControlMode : int32_t { Battle, NonBattle, Plaza };

/// Whom the player leads. Shared by the controller and its trait, which reads it anew each time.
struct ControlContext {
    std::shared_ptr<ActorGroup> group;
    ControlMode mode = ControlMode::Battle;
    IActor* Actor() const;
};

/// How fingers become orders. The controller has one at a time, made anew for each change.
class PlayerControllerTrait : public Living {
public:
    explicit PlayerControllerTrait(const ControlContext& context) : ctx(context) {}
    virtual ~PlayerControllerTrait() = default;

    virtual PlayerControllerTraitType TraitType() const { return PlayerControllerTraitType::None; }
    virtual void Startup() {}
    virtual void Cleanup() {}
    virtual void Update() {}

    virtual void PressDefaultAttack() {}
    virtual void ReleaseDefaultAttack() {}
    /// The finger rests on the attack button.
    virtual bool HoldsAttack() const { return false; }
    // A finger on a skill's button doesn't steer.
    virtual void PrepareSkill(Skill&, int /*touchId*/) {}
    virtual void CancelPreparingSkill() {}
    /// False: it has been aimed otherwise, or was given up.
    virtual bool IsPreparingSkill(const Skill&) const { return true; }

    virtual void OnControlActorChanged(IActor* /*previous*/, IActor* /*next*/) {}
    virtual Vec3 GetControlDirection() const { return {}; }
    virtual bool IsTryingMove() const { return false; }

    static std::unique_ptr<PlayerControllerTrait> Make(PlayerControllerTraitType type, const ControlContext& context);

protected:
    const ControlContext& ctx;
};

}  // namespace game
