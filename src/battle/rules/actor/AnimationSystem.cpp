/*
 * Keeps an actor's animation state in step with the animator that plays it. A request is first
 * mapped to a variant the model has, then starts a cross-fade recorded as the next state; the
 * listener on the actor's object reports which state was really entered, and Entered makes that
 * the current one and raises the change event. Init has to run first, because the body and
 * animator it stores are used throughout. The update event sets the playing speed anew, and the
 * time event measures how long the state has lasted and releases a reserved change.
 */
#include "battle/rules/actor/AnimationSystem.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/ModelData.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "engine/model/Animator.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"

namespace game {

using Utility = AnimationStateUtility;

/// Hears which state the animator enters.
class AnimationStateListener : public Component, public AnimationListener {
    COMPONENT(AnimationStateListener, Component)
public:
    void OnStateEntered(const ModelState& state) override {
        if (actor) system->Entered(Utility::Parse(state.name));
    }
    Ref<IActor> actor;  // who has the figure now
    AnimationSystem* system = nullptr;
};
MEMBERS(AnimationStateListener)

void AnimationSystem::Init(IActor& actor) {
    _body = &actor;
    _animator = actor.Object().Get<Animator>();
    // An object may already carry a listener from earlier use, so both of its fields are set again
    // here.
    auto& listener = actor.Object().GetOrAdd<AnimationStateListener>();
    listener.actor = &actor;
    listener.system = this;
    if (_animator && BattleManualUpdator::IsActivating()) {  // blows depend on states: they too go by the battle's steps
        _animator->SetEnabled(false);
        BattleManualUpdator::Instance().ActorsStepped.Add(&actor, [this](float seconds) {
            if (_animator) _animator->Step(seconds);
        });
    }
    SetNormalState(AnimationNormalState::Battle);
    ActorEvents& events = actor.Events();
    events.Died.Add([this](IActor&, IActor*) { SetSpeed(1); });
    events.Revived.Add([this](IActor&) { ForceChangeState(State::Stay1); });
    // Speed is written anew on this event, so a value given to SetSpeed lasts until the next one,
    // and a new multiplier takes effect here.
    events.Update.Add([this, &all = ActorManager::Instance()] {
        const bool stands = all.ShouldStopByFocusTime(*_body) || _body->ConditionSystem().Has(ActorConditionType::Frozen);
        SetSpeed(stands ? 0 : SpeedOf(_curState) * _speedMultiplier);
    });
    events.TimeUpdate.Add([this](float seconds, bool canUpdate) { OnTimeUpdate(seconds, canUpdate); });
}

bool AnimationSystem::IsAnimatorPlayable() const { return _animator && _animator->IsPlayable(); }
float AnimationSystem::Speed() const { return _animator ? _animator->Player().Speed() : 1; }
void AnimationSystem::SetSpeed(float value) {
    if (_animator) _animator->Player().SetSpeed(value);
}
float AnimationSystem::CurStateNormalizedElapsedTime() const { return _animator ? _animator->Player().NormalizedTime() : 0; }
bool AnimationSystem::IsInTransition() const { return IsAnimatorPlayable() && _animator->Player().IsInTransition(); }
void AnimationSystem::SetBool(std::string_view name, bool value) {
    if (IsAnimatorPlayable()) _animator->Player().SetBool(name, value);
}

// Maps a request to a state the model can play. While walking in battle, a request for Run1 gives
// Walk1, or NWalk1 if the model lacks that; in the normal stance the preference is reversed.
// States that are neither stay nor movement have one form, so the swap leaves them alone.
AnimationStateType AnimationSystem::ValidateTargetState(State type) const {
    const game::ModelData& model = _body->ModelData();
    State battle = type, normal = type;
    if (Utility::IsStayState(type)) {
        battle = State::Stay1;
        normal = State::NStay1;
    } else if (Utility::IsMovingState(type)) {
        const bool runs = _walkingState == AnimationWalkingState::Running;
        battle = runs ? State::Run1 : State::Walk1;
        normal = runs ? State::NRun1 : State::NWalk1;
    }
    if (_normalState == AnimationNormalState::Normal) std::swap(battle, normal);
    return model.HasState(battle) ? battle : model.HasState(normal) ? normal : State::None;
}

bool AnimationSystem::CanChangeState(State type) const {
    if (!_enabled || !IsAnimatorPlayable()) return false;
    const State target = ValidateTargetState(type);
    if (target == State::None || target == _nextState || (_body->IsDead() && target != State::Die1)) return false;
    // A lower number is the stronger priority, and equals may replace each other. The comparison
    // is with the current state, not with one still being faded to.
    return Utility::GetPriority(_curState) >= Utility::GetPriority(target);
}
bool AnimationSystem::ChangeState(State type) {
    if (!CanChangeState(type)) return false;
    FadeTo(ValidateTargetState(type));
    return true;
}
// Skips the checks for enabling, death and priority, but still needs a playable animator and a
// variant the model has.
void AnimationSystem::ForceChangeState(State type) {
    const State target = IsAnimatorPlayable() ? ValidateTargetState(type) : State::None;
    if (target != State::None) FadeTo(target);
}
void AnimationSystem::FadeTo(State type) {
    _nextState = type;
    _animator->CrossFade(Utility::Str(type), 0.1f);
}
void AnimationSystem::ResetState(State type, float normalizedTime) {
    const State target = IsAnimatorPlayable() ? ValidateTargetState(type) : State::None;
    if (target == State::None) return;
    // Recorded before playing: when the listener then reports the same state, Entered finds no
    // change and does not raise the event twice.
    Entered(target);
    _animator->Play(Utility::Str(target), normalizedTime);
    if (target == State::Down1 || target == State::CriDamage1) LoseOrders();
}
bool AnimationSystem::ChangeFacial(std::string_view stateName) const {
    // The return value tells whether the name was a face, not whether a figure was there to show
    // it, so callers stop either way.
    if (Utility::Parse(stateName) != State::Facial) return false;
    if (Figure* figure = _body->Object().Get<Figure>()) figure->ChangeFacial(stateName);
    return true;
}
void AnimationSystem::ResetState(std::string_view stateName, float normalizedTime) {
    if (!IsAnimatorPlayable() || ChangeFacial(stateName)) return;
    const State type = Utility::Parse(stateName);
    if (type != State::Social) return ResetState(type, normalizedTime);
    // Gestures share one State value, so the clip is played by its full name and the state is
    // recorded only if the animator took it.
    if (_animator->Play(stateName, normalizedTime)) Entered(type);
}
void AnimationSystem::ForceChangeState(std::string_view stateName) {
    if (!IsAnimatorPlayable() || ChangeFacial(stateName)) return;
    const State type = Utility::Parse(stateName);
    if (type != State::Social) return ForceChangeState(type);
    if (_animator->CrossFade(stateName)) _nextState = type;
}
/// Where orders travel, those that he has given are void once he lies there.
void AnimationSystem::LoseOrders() const {
    if (!BattleServer::Of(*_body) || !_body->HasControlAuthority()) return;
    _body->AISystem().Restart();
    _body->AISystem().CancelReservedAction(true, true);
    _body->ControlSystem().DeleteAllCommand();
}
// The delay counts from entry into the current state, not from this call: two seconds into a
// state, a delay of 0.5 is already due. Repeating the reserved type keeps the first delay, and
// None cancels.
void AnimationSystem::ReserveChangeState(State type, float delay) {
    if (type == _reserveState) return;
    _reserveState = type;
    _reserveStateDelay = delay;
}

void AnimationSystem::Entered(State type) {
    const State previous = std::exchange(_curState, type);
    _nextState = State::None;
    // Entering the same state again ends the pending fade but keeps the reservation and the
    // elapsed time.
    if (previous == type) return;
    // Cleared before the event is raised, so that a handler can reserve a follow-up without losing
    // it here.
    _reserveState = State::None;
    _curStateElapsedTime = 0;
    _body->Events().AnimationStateChanged(*_body, previous, type);
}

void AnimationSystem::OnTimeUpdate(float seconds, bool canUpdate) {
    if (!canUpdate) return;
    _curStateElapsedTime += seconds;
    // The reservation is taken out before the attempt, so it is spent even if ChangeState refuses.
    if (_reserveState != State::None && _curStateElapsedTime >= _reserveStateDelay) ChangeState(std::exchange(_reserveState, State::None));
}

float AnimationSystem::SpeedOf(State type) const {
    const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
    const ActorParameterBase& parameter = _body->Parameter();
    const float own = _body->ModelData().GetAnimationSpeed(type);
    if (!rules || !parameter.IsValid()) return own;
    const auto rate = [&](ActorAbilityType ability, float least, float most) {
        return Clamp(parameter.GetFinalAbility(ability), least, most) / 100;
    };
    if (Utility::IsAttackState(type)) {
        // One clip fills the time between two blows.
        const float usual = parameter.HasRaceTag(int32_t(RaceTag::Melee)) ? 0.9f : parameter.HasRaceTag(int32_t(RaceTag::Range)) ? 1.3f : 1;
        const float clip = _body->ModelData().GetAnimationLength(type),
                    faster = rate(ActorAbilityType::AtkSpdRate, rules->minAtkSpdRate, rules->maxAtkSpdRate);
        float delay = _body->ModelData().attackDelay;
        if (!parameter.IsHero()) delay = std::max(delay, clip);
        // A gain divides the delay and a loss lengthens it in proportion: from 2 seconds, a rate
        // of +1 gives 1 second and -0.5 gives 3.
        delay = faster > 0 ? delay / (faster + 1) : delay - delay * faster;
        // For a non-hero with a 2 second clip, a delay of 1.5 is first raised to 2; at a rate of
        // 0.25 it becomes 1.6, so the clip plays at 2 / 1.6 = 1.25 times its own speed.
        return own * (parameter.IsHero() ? usual : std::max(usual, clip)) / delay;
    }
    if (Utility::IsMovingState(type) && parameter.GetFinalAbility(ActorAbilityType::MoveSpdRate) > 0)
        return _body->ModelData().GetAnimationSpeed(State::Run1) *
               (1 + rate(ActorAbilityType::MoveSpdRate, rules->minMoveSpdRate, rules->maxMoveSpdRate));
    return own;
}

void AnimationSystem::SetWalkingState(AnimationWalkingState value) {
    _walkingState = value;
    Revalidate();
}
void AnimationSystem::SetNormalState(AnimationNormalState value) {
    _normalState = value;
    const game::ModelData& model = _body->ModelData();
    // The flag follows the variant the model really has: the normal stance needs NStay1, and a
    // model without Stay1 stays flagged as normal even in battle.
    SetBool("normal", value == AnimationNormalState::Normal ? model.HasState(State::NStay1) : !model.HasState(State::Stay1));
    Revalidate();
}
void AnimationSystem::Revalidate() {
    // A fade under way is judged by its target, since the current state is about to be left.
    const State present = _nextState != State::None ? _nextState : _curState;
    if (const State fitting = ValidateTargetState(present); present != State::None && fitting != present) ChangeState(fitting);
}

}  // namespace game
