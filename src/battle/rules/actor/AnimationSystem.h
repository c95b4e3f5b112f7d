#pragma once

#include "battle/rules/actor/ActorSystem.h"
#include "engine/object/Ref.h"

namespace engine {
class Animator;
}

namespace game {

/// Drives the animator of an actor's model: which state may follow which, which variant fits, and how fast it plays.
class AnimationSystem : public IAnimationSystem {
public:
    void Init(IActor& actor) override;
    bool IsAnimatorPlayable() const override;
    bool Enabled() const override { return _enabled; }
    void SetEnabled(bool on) override { _enabled = on; }
    float Speed() const override;
    void SetSpeed(float value) override;
    void SetSpeedMultiplier(float value) override { _speedMultiplier = value; }

    State CurState() const override { return _curState; }
    State NextState() const override { return _nextState; }
    State ReservedState() const override { return _reserveState; }
    float CurStateElapsedTime() const override { return _curStateElapsedTime; }
    float CurStateNormalizedElapsedTime() const override;
    bool IsInTransition() const override;
    bool IsMoving() const override { return AnimationStateUtility::IsMovingState(_curState); }

    void ResetState(State type, float normalizedTime) override;
    bool CanChangeState(State type) const override;
    bool ChangeState(State type) override;
    void ForceChangeState(State type) override;
    /// By the clip's name: of gestures a figure has several, and faces change beside whatever else it does.
    void ResetState(std::string_view stateName, float normalizedTime);
    void ForceChangeState(std::string_view stateName);
    void ReserveChangeState(State type, float delay) override;

    AnimationWalkingState WalkingState() const override { return _walkingState; }
    void SetWalkingState(AnimationWalkingState value) override;
    AnimationNormalState NormalState() const override { return _normalState; }
    void SetNormalState(AnimationNormalState value) override;
    void SetBool(std::string_view name, bool value) override;

    /// The animator has entered a state.
    void Entered(State type);

private:
    /// The variant of it that fits how the actor stands and moves; None when the model has none.
    State ValidateTargetState(State type) const;
    void Revalidate();
    float SpeedOf(State type) const;
    void OnTimeUpdate(float seconds, bool canUpdate);
    void FadeTo(State type);
    void LoseOrders() const;
    /// True: that was a face.
    bool ChangeFacial(std::string_view stateName) const;

    IActor* _body = nullptr;
    Ref<Animator> _animator;
    bool _enabled = true;
    float _speedMultiplier = 1;
    State _curState = State::None, _nextState = State::None, _reserveState = State::None;
    float _reserveStateDelay = 0, _curStateElapsedTime = 0;
    AnimationWalkingState _walkingState = AnimationWalkingState::Running;
    AnimationNormalState _normalState = AnimationNormalState::Battle;
};

}  // namespace game
