/*
 * Holds what one actor's fighting needs from tick to tick: read-only action data shared with
 * others, the present target, the time run in the current animation, and lists of tasks, behaviors
 * and warning marks. Public methods take orders and answer questions about that state, while the
 * private ones are given either a change of animation state or a span of seconds. Tasks and
 * behaviors are owned here and die with the system. The actor, the executed steps and the skills
 * are bare pointers, so they have to outlive their entries.
 */
#pragma once

#include "battle/rules/actor/ActorSystem.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/ActionTask.h"
#include "battle/rules/skill/ActorBehavior.h"

namespace game {

/// How an actor acts: begins a blow when it may, fires the steps of the animation that plays, hits, walks and is pushed about.
class ActionSystem : public IActionSystem {
public:
    static constexpr float StoppingDistance = 0.1f;

    // The body pointer starts as null and no constructor takes an actor, so this comes before any
    // call that needs the body.
    void Init(IActor& actor) override;
    // Null as long as no data is held. The pointer is only lent: it lasts while some owner of the
    // shared data does.
    const RuntimeActionData* ActionData() const override { return _actionData.get(); }

    // ---- blows and skills ----
    bool CanExecute(AnimationStateType state, bool byForceRequest) const override;
    // The type needs its game:: prefix, since inside this class the plain name ActionTarget means
    // the method below.
    bool ExecuteAction(AnimationStateType state, int64_t time, const game::ActionTarget& target,
                       std::optional<Vec3> reservePosition) override;
    // Null when the stored target tests false, so callers have to check. Otherwise it points at
    // the member itself, and a later SetActionTarget changes what the holder of the pointer sees.
    const game::ActionTarget* ActionTarget() const override { return _actionTarget ? &_actionTarget : nullptr; }
    // No override, so it can be reached only through this class and not through IActionSystem.
    void SetActionTarget(const game::ActionTarget& target) { _actionTarget = target; }
    int64_t LastActionTime() const override { return _lastActionTime; }
    bool IsAttackExecuted() const override { return _attackExecuted; }
    bool IsActionExecutedInCurrentState(const ActionArg::Header& arg) const override;
    bool HasValidActionTargetFor(AnimationStateType state) const override;
    float DefaultAttackRange() const override;
    AnimationStateType NextDefaultAttackState() const override;
    std::optional<Vec3> GetReservedPosition() const override { return _reservedPosition; }
    std::optional<Vec3> GetReservePosition(const ActionArg::ReservePosition& arg) const override;
    void Hit(const ActionArg::Hit& arg, Vec3 targetPos) override;

    bool BeginCharge(AnimationStateType nextState, float maxTime) override;
    void StartDown() override;
    void StopDown() override;
    void Airborne(IActor* attacker, float duration) override;
    // AbsorbBehavior::Create keeps the address of the argument it is given, as
    // SwallowBehavior::Create does. Arguments must therefore outlive the behavior; a temporary
    // won't do.
    void Absorb(const ActionArg::Absorb& arg) override;
    void Swallow(const ActionArg::Swallow& arg) override;

    // ---- warning marks ----
    void ShowWarningMark(const ActionArg::ShowWarningMark& arg, float addDuration) override;
    void AddWarningInfo(const WarningInfo& info) override;
    // Never null, even without marks, and it follows later changes because it points at the
    // member.
    const List<WarningInfo>* GetWarningInfos() const override { return &_warningInfos; }

    // ---- walks and pushes ----
    bool CanMove() const override;
    bool IsMovable(AnimationStateType state) const override;
    MoveResult MoveTo(Vec3 dest, MoveType moveType, bool userCommand) override;
    void Stop() override;
    void ForceStop() override;
    bool IsMoving() const override;
    bool IsAt(Vec3 dest) const override;
    bool IsOverlapMoveTarget(Vec3 pos, float radius) const override;
    bool IsInMovingCC() const override;
    bool IsInActionMove() const override;
    void PlayNullMove(IActor* invoker, NullMoveType type, Vec3 targetPos, float duration, Ease ease,
                      AnimationStateType damageState) override;
    void PlayActionMove(const ActionArg::Move& arg, Vec3 targetPos, IActor* target) override;
    void Shove(IActor* attacker, Vec3 origin, Vec3 dir, float dist, float duration, Ease ease, AnimationStateType damageState) override;
    void StopAllTasks() override;

    /// Which steps of animations are left out: whoever only plays his part on a road or in a scene may do without their effects.
    enum class IgnoreType : int32_t { None, All, AllExceptChangeState };
    IgnoreType Ignores = IgnoreType::None;
    static void Ignore(IActor& actor, IgnoreType what);

    void SetDieAnimationStateType(AnimationStateType state) override { _dieState = state; }
    bool DontDestroyAfterDie() const override { return _dontDestroyAfterDie; }
    void SetDontDestroyAfterDie(bool value) override { _dontDestroyAfterDie = value; }
    void SetDontValidateActionTarget(bool value) override { _dontValidateActionTarget = value; }

protected:
    ActionTask* FindTask(TaskKind kind, MakeTask make) override;

private:
    void OnStateChanged(AnimationStateType previous, AnimationStateType next);
    void OnTimeUpdate(float seconds);
    void UpdateAttackDelay(float seconds);
    void FireSteps(float seconds);
    void FireStepsBetween(float from, float to);
    // When ActorBehavior::Update returns false, others may still be held or half drawn in. Stop or
    // Interrupt has to follow before the behavior is destroyed, as its destructor frees nobody.
    void UpdateBehaviors(float seconds);
    bool HasBehavior(const String& key) const;
    // A template without a body here: its definition must be visible wherever it is called.
    template <class Ends>
    void EndWarnings(const Ends& ends);

    struct KnownTask {
        // The task sits behind a unique_ptr, so its address stays the same when the vector grows
        // and moves its entries.
        TaskKind kind;
        std::unique_ptr<ActionTask> task;
    };
    IActor* _body = nullptr;
    std::shared_ptr<const RuntimeActionData> _actionData;
    std::vector<KnownTask> _tasks;
    game::ActionTarget _actionTarget;
    // Empty means that nothing is reserved, which keeps the zero position usable as a real place.
    std::optional<Vec3> _reservedPosition;
    AnimationStateType _lastActionState = AnimationStateType::None, _attackState = AnimationStateType::None,
                       _dieState = AnimationStateType::None;
    int64_t _lastActionTime = 0;
    float _clipTime = 0;     // of the present animation, as fast as it plays
    float _roundLength = 0;  // after which it begins anew; 0: it doesn't
    uint32_t _stateRun = 0;  // counts animations
    std::vector<const ActionArg::Header*> _executed;
    List<WarningInfo> _warningInfos = Empty;
    std::vector<const Skill*> _warningSkills;  // whose end is listened for
    // Held by base class, so deletion relies on ActorBehavior's virtual destructor. Stop may
    // change the actor's animation state, so a walk through this list must reckon with that.
    std::vector<std::unique_ptr<ActorBehavior>> _behaviors;
    int _downCounter = 0;
    float _attackDelay = 0, _wholeAttackDelay = 0;
    float _sinceMove = 0;  // that was ordered: seconds
    bool _attackExecuted = false, _dontDestroyAfterDie = false, _dontValidateActionTarget = false;
};

}  // namespace game
