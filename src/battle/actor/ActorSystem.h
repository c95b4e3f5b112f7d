#pragma once

#include "battle/actor/AnimationState.h"
#include "engine/base/Math.h"

namespace game {

class IActor;

/// One concern of an actor: how it moves, thinks, sounds, is drawn. Added once (IActor::AddSystem) and gone with its actor.
///
/// The interfaces below answer as an actor does that lacks the system: nothing there, nothing happens. So nobody has to test for one,
/// and an actor without a system has the interface's own object.
class ActorSystem {
public:
    virtual ~ActorSystem() = default;
    /// Subscribes to the actor's events.
    virtual void Init(IActor&) {}
};

class IAnimationSystem : public ActorSystem {
public:
    using State = AnimationStateType;
    virtual bool IsAnimatorPlayable() const { return true; }
    virtual bool Enabled() const { return false; }
    virtual void SetEnabled(bool) {}  // off: no state may be asked for
    virtual float Speed() const { return 0; }
    virtual void SetSpeed(float) {}
    virtual void SetSpeedMultiplier(float) {}

    virtual State CurState() const { return State::None; }
    virtual State NextState() const { return State::None; }
    virtual State ReservedState() const { return State::None; }
    virtual float CurStateElapsedTime() const { return 0; }
    virtual float CurStateNormalizedElapsedTime() const { return 0; }
    virtual bool IsInTransition() const { return false; }
    virtual bool IsMoving() const { return false; }

    /// Jumps there at once.
    virtual void ResetState(State, float /*normalizedTime*/) {}
    virtual bool CanChangeState(State) const { return false; }
    /// Fades there, if the present state may be interrupted by it.
    virtual bool ChangeState(State) { return false; }
    virtual void ForceChangeState(State) {}
    /// Once the present state has run so long.
    virtual void ReserveChangeState(State, float /*delay*/) {}

    virtual AnimationWalkingState WalkingState() const { return AnimationWalkingState::Running; }
    virtual void SetWalkingState(AnimationWalkingState) {}
    virtual AnimationNormalState NormalState() const { return AnimationNormalState::Battle; }
    virtual void SetNormalState(AnimationNormalState) {}
    virtual void SetBool(std::string_view, bool) {}
};

class IRenderingSystem : public ActorSystem {
public:
    virtual bool Enabled() const { return false; }
    virtual void SetEnabled(bool) {}
    /// "appear", "die" ...; gives the seconds it takes.
    virtual float Dissolve(const String& /*type*/) { return 0; }
    virtual bool IsDissolved() const { return false; }
    virtual void SetTintColor(Color, float /*transitionTime*/ = 0) {}
    virtual void SetDefaultTintColor(Color) {}
    virtual void Fade(bool /*dark*/) {}
    /// Lights the edges for a moment: a hit, a healing.
    virtual void SetRimEffectColor(Color, float /*duration*/) {}
    virtual void SetShadowActive(bool) {}
};

class ISoundSystem : public ActorSystem {
public:
    virtual void PlaySound(const String& /*clipName*/, bool /*loop*/, bool /*use2D*/) {}
    virtual void StopAllLoopSound() {}
};

class IAISystem : public ActorSystem {
public:
    virtual bool Enabled() const { return false; }
    virtual void SetEnabled(bool) {}
    virtual void Restart() {}
    virtual IActor* GetTarget(bool /*includeLockOnTarget*/) const { return nullptr; }
    virtual IActor* GetLockOnTarget() const { return nullptr; }
    virtual bool SetLockOnTarget(IActor*) { return false; }
    virtual bool IsInSight(const IActor&) const { return true; }
};

}  // namespace game
