#pragma once

#include <memory>
#include <optional>

#include "battle/rules/actor/ActionTarget.h"
#include "battle/rules/actor/AnimationState.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Ease.h"

namespace engine {
class GameObject;
}

namespace game {

class ActionTask;
class BehaviorTree;
class Brain;
class Condition;
class IActor;
class RuntimeActionData;
class Skill;
class SkillConstraintContext;
struct KillBonusStack;
struct RaceData_AIPatternStateData;
struct UserCommand;
struct WarningInfo;
enum class AIPatternStateType : int32_t;
enum class ActorConditionType : int32_t;
enum class ConditionKeepType : int32_t;

/// The records of timed actions, see battle/rules/skill/ActionArg.h.
namespace ActionArg {
struct Header;
struct Hit;
struct Move;
struct Swallow;
struct Absorb;
struct ShowChild;
struct HideChild;
struct ReservePosition;
struct ShowWarningMark;
struct Effect;
}  // namespace ActionArg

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
    /// Grows or shrinks to that size, stays so, and goes back to its own.
    virtual void PlayScale(float /*scale*/, float /*fadeIn*/, float /*duration*/, float /*fadeOut*/) {}
    /// Shines by itself: from one power to the other, without end when it goes there and back. What plays under the same key goes on.
    virtual void StartEmissionAnimation(const String& /*key*/, float /*from*/, float /*to*/, float /*duration*/, Ease, bool /*pingpong*/) {}
    virtual void Blink(float /*duration*/, Func<void()> done) { done(); }
};

class ISoundSystem : public ActorSystem {
public:
    virtual void PlaySound(const String& /*clipName*/, bool /*loop*/, bool /*use2D*/) {}
    virtual void StopAllLoopSound() {}
};

class IEffectSystem : public ActorSystem {
public:
    virtual bool Enabled() const { return false; }
    virtual void SetEnabled(bool) {}
    virtual void SetNoEffectOnDie(bool) {}
    virtual void PlayEffect(const ActionArg::Effect&) {}
    virtual GameObject* PlayEffect(const String& /*path*/, bool /*worldSpace*/) { return nullptr; }
    virtual void StopEffect(const String& /*name*/, bool /*immediate*/) {}
    virtual void StopAllEffectForcefully() {}
    virtual void PlayBuffDebuffMarkEffect(bool /*isBuff*/) {}
    virtual void Clear() {}
};

/// How an actor acts: its blows and skills, its walks and the moves that others force on it.
class IActionSystem : public ActorSystem {
public:
    virtual const RuntimeActionData* ActionData() const { return nullptr; }
    virtual void SetDieAnimationStateType(AnimationStateType) {}
    virtual bool IsMoving() const { return false; }
    virtual float DefaultAttackRange() const { return 0; }
    virtual AnimationStateType NextDefaultAttackState() const { return AnimationStateType::None; }
    virtual const game::ActionTarget* ActionTarget() const { return nullptr; }
    /// Milliseconds of the battle's clock.
    virtual int64_t LastActionTime() const { return 0; }
    virtual bool DontDestroyAfterDie() const { return false; }
    virtual void SetDontDestroyAfterDie(bool) {}
    virtual void SetDontValidateActionTarget(bool) {}
    virtual bool IsAttackExecuted() const { return false; }
    virtual bool IsActionExecutedInCurrentState(const ActionArg::Header&) const { return false; }
    virtual bool HasValidActionTargetFor(AnimationStateType) const { return false; }

    virtual bool CanExecute(AnimationStateType, bool /*byForceRequest*/) const { return false; }
    virtual bool ExecuteAction(AnimationStateType, int64_t /*time*/, const game::ActionTarget&, std::optional<Vec3> /*reservePosition*/) {
        return false;
    }
    virtual bool BeginCharge(AnimationStateType /*nextState*/, float /*maxTime*/) { return false; }
    virtual void StartDown() {}
    virtual void StopDown() {}

    virtual bool CanMove() const { return false; }
    /// Whether he can walk while he does that: some skills go on meanwhile.
    virtual bool IsMovable(AnimationStateType) const { return false; }
    virtual MoveResult MoveTo(Vec3 /*dest*/, MoveType, bool /*userCommand*/) { return MoveResult::Fail; }
    virtual void Stop() {}
    virtual void ForceStop() {}
    virtual bool IsAt(Vec3 /*dest*/) const { return false; }
    virtual bool IsOverlapMoveTarget(Vec3 /*pos*/, float /*radius*/) const { return false; }
    virtual bool IsInMovingCC() const { return false; }
    virtual bool IsInActionMove() const { return false; }

    virtual std::optional<Vec3> GetReservedPosition() const { return {}; }
    virtual std::optional<Vec3> GetReservePosition(const ActionArg::ReservePosition&) const { return {}; }
    virtual void ReservePosition(const ActionArg::ReservePosition&) {}

    virtual void Hit(const ActionArg::Hit&, Vec3 /*targetPos*/) {}
    virtual void Shove(IActor* /*attacker*/, Vec3 /*origin*/, Vec3 /*dir*/, float /*dist*/, float /*duration*/, Ease,
                       AnimationStateType /*damageState*/) {}
    virtual void Airborne(IActor* /*attacker*/, float /*duration*/) {}
    virtual void Swallow(const ActionArg::Swallow&) {}
    virtual void Absorb(const ActionArg::Absorb&) {}
    virtual void ShowChild(const ActionArg::ShowChild&) {}
    virtual void HideChild(const ActionArg::HideChild&) {}
    virtual void ShowWarningMark(const ActionArg::ShowWarningMark&, float /*addDuration*/) {}
    virtual void AddWarningInfo(const WarningInfo&) {}
    virtual const List<WarningInfo>* GetWarningInfos() const { return nullptr; }
    virtual void PlayNullMove(IActor* /*invoker*/, NullMoveType, Vec3 /*targetPos*/, float /*duration*/, Ease, AnimationStateType) {}
    virtual void PlayActionMove(const ActionArg::Move&, Vec3 /*targetPos*/, IActor* /*target*/) {}

    /// The actor's one task of class T: a walk, a rush, a charge.
    template <class T>
    T* Task(bool createIfMissing) {
        return static_cast<T*>(
            FindTask(&KindOfTask<T>, createIfMissing ? +[]() -> std::unique_ptr<ActionTask> { return std::make_unique<T>(); } : nullptr));
    }
    virtual void StopAllTasks() {}

protected:
    using MakeTask = std::unique_ptr<ActionTask> (*)();
    using TaskKind = const char*;  // only an address: asked for so often that comparing types' names would tell
    template <class T>
    static constexpr char KindOfTask = 0;
    virtual ActionTask* FindTask(TaskKind, MakeTask) { return nullptr; }
};

class ISkillSystem : public ActorSystem {
public:
    virtual bool Enabled() const { return false; }
    virtual void SetEnabled(bool) {}
    virtual void ResetSkills() {}
    virtual const std::vector<Skill*>& ActiveSkills() const { return None(); }
    /// Those with a button.
    virtual const std::vector<Skill*>& ControllSkills() const { return None(); }
    virtual const std::vector<Skill*>& AwkSkills() const { return None(); }
    virtual Skill* UltimateSkill() const { return nullptr; }
    /// The skill that plays this state.
    virtual Skill* GetBindingSkill(AnimationStateType) const { return nullptr; }
    virtual Skill* GetDummySkill() const { return nullptr; }
    virtual Skill* FindSkill(int32_t /*type*/) const { return nullptr; }
    virtual bool HasHealOpSkill() const { return false; }
    virtual int CountSkillTag(int32_t /*tag*/, bool /*friendTarget*/, bool /*enemyTarget*/, bool /*selfTarget*/) const { return 0; }
    virtual game::SkillConstraintContext* SkillConstraintContext() const { return nullptr; }
    virtual bool CanUseAutoSkill(const Skill&) const { return false; }

private:
    static const std::vector<Skill*>& None() {
        static const std::vector<Skill*> none;
        return none;
    }
};

/// What somebody suffers from or enjoys for a while.
class IConditionSystem : public ActorSystem {
public:
    virtual bool Add(ActorConditionType, IActor* /*invoker*/, float /*value*/, ConditionKeepType, int32_t /*keepValue*/, int32_t /*tag*/,
                     const KillBonusStack* /*finish*/ = nullptr) {  // what he gets when it ends
        return false;
    }
    virtual void RemoveAll() {}
    virtual void Remove(ActorConditionType, IActor* /*invoker*/, int32_t /*tag*/) {}
    virtual bool Has(ActorConditionType) const { return false; }
    virtual IActor* GetInvoker(ActorConditionType) const { return nullptr; }
    virtual float GetValue(ActorConditionType) const { return 0; }
    virtual bool CantMoveByConditions() const { return false; }
    virtual bool CantCommandActorByConditions() const { return false; }
    virtual bool CantExecuteSkillByConditions() const { return false; }
    virtual void ForEach(const Func<void(const Condition&)>&) const {}
};

/// What the player has told this actor to do.
class IControlSystem : public ActorSystem {
public:
    virtual void CommandSleep(float /*duration*/, bool /*deletePrevCommand*/) {}
    virtual void DeleteAllCommand() {}
    virtual void DeleteCommand(const UserCommand&) {}
    virtual bool CommandMoveTo(Vec3 /*targetPos*/) { return false; }
    virtual bool CommandAttack(IActor& /*target*/) { return false; }
    virtual bool HasUserCommand() const { return false; }
    virtual const UserCommand* GetCommand() const { return nullptr; }
    virtual bool ExecuteSkill(Skill&, IActor* /*target*/) { return false; }
    virtual bool HasMoveCommand() const { return false; }
    virtual bool IsTryingMoveControl() const { return false; }
};

class ISummonMaster : public ActorSystem {
public:
    virtual const std::vector<Ref<IActor>>* Slaves() const { return nullptr; }
    virtual void AddSlave(IActor&) {}
    virtual IActor* GetOldestSlave(int32_t /*raceType*/) const { return nullptr; }
    virtual int32_t GenSummonId() { return 0; }
    virtual int32_t CurSummonId() const { return 0; }
    virtual bool HasAnySlaveAlive() const { return false; }
};

/// What somebody says by himself now and then: texts in turn, or any of them.
struct AISpeech {
    bool selectRand = false;
    List<String> msgs = Empty;  // keys
    Vec2 startDelay;            // seconds from the least to the most
    float duration = 2;
    Vec2 repeatDelay;
    int32_t maxCount = 1;  // -1: without end
};

/// How an actor thinks: whom it means, where it goes by itself, what it will do next.
class IAISystem : public ActorSystem {
public:
    virtual bool Enabled() const { return false; }
    virtual void SetEnabled(bool) {}
    virtual float RunningTime() const { return 0; }
    virtual void Restart() {}
    virtual game::BehaviorTree* BehaviorTree() const { return nullptr; }
    virtual game::Brain* Brain() const { return nullptr; }
    virtual void ChangeAIType(int32_t /*ActorAIType*/) {}
    virtual void ChangeBehaviorTree(const String& /*name*/) {}
    /// One that the rules of his mind read: how long he strikes, rests, walks about. False: they know none of that name.
    virtual bool SetVariable(std::string_view /*name*/, float /*value*/) { return false; }

    virtual bool UseAIPattern() const { return false; }
    virtual bool HasAIPattern() const { return false; }
    virtual AIPatternStateType GetCurrentAIPatternStateType() const { return AIPatternStateType(-1); }
    virtual const RaceData_AIPatternStateData* GetCurrentAIPatternStateData() const { return nullptr; }
    virtual void ChangeToNextAIPattern() {}

    virtual IActor* GetTarget(bool /*includeLockOnTarget*/) const { return nullptr; }
    virtual IActor* GetNearestTarget(Vec3 /*basePos*/) const { return nullptr; }
    virtual IActor* GetLockOnTarget() const { return nullptr; }
    virtual IActor* GetAggroTarget() const { return nullptr; }
    virtual bool SetLockOnTarget(IActor*) { return false; }
    virtual void ResetTarget(bool /*includeLockOnTarget*/) {}
    virtual int GetEnemyCount() const { return 0; }
    virtual int GetFriendCount() const { return 0; }
    virtual int TargeterCount() const { return 0; }
    virtual int TargeterCountWithoutSlave() const { return 0; }
    virtual int MeleeTargeterCount() const { return 0; }
    virtual int MaxTargeterCount() const { return 0; }
    virtual void SetMaxTargeterCount(int) {}
    virtual void AddTargeter(IActor&) {}
    virtual void RemoveTargeter(IActor&) {}
    virtual void ClearTargeter() {}
    virtual int GetAggroPoint(const IActor&) const { return 0; }
    virtual bool AddAggroPoint(IActor&, int /*points*/) { return false; }
    virtual void ClearAllAggros() {}
    virtual int32_t TargetFlag() const { return 0; }
    virtual void SetTargetFlag(int32_t) {}
    virtual void SetForbidTargeting(float /*seconds*/) {}
    virtual bool ForbidTargeting() const { return false; }
    virtual bool IsInSight(const IActor&) const { return true; }
    /// What he says from now on.
    virtual void SetSpeech(const AISpeech&) {}
    virtual void ClearSpeech() {}

    virtual bool CanKeepDistance() const { return false; }
    virtual void ResetKeepDistanceDelay() {}
    virtual bool CanFallback() const { return false; }
    virtual void SetFallbackDelay() {}
    virtual Vec3 GetFormationPosition(bool /*anchorDirByNearEnemy*/) const { return {}; }
    virtual Vec3 GetAdventureFormationPosition() const { return {}; }

    virtual void ReserveAction(AnimationStateType, const ActionTarget&) {}
    virtual void CancelReservedAction(bool /*current*/, bool /*next*/) {}
    virtual bool HasReservedAction(bool /*current*/, bool /*next*/) const { return false; }

    virtual bool HasWayPoints() const { return false; }
    virtual void SetWayPoints(const std::vector<Vec3>&, float /*activityRadius*/) {}
    virtual bool UpdateWayPoint(Vec3& /*pos*/) { return false; }
    virtual std::optional<Vec3> GetCurWayPoint() const { return {}; }
    virtual float GetWayPointActivityRange() const { return 0; }
    virtual void SetKeepPoint(Vec3 /*pos*/, float /*range*/) {}
};

}  // namespace game
