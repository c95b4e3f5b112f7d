/*
 * Leaf tasks of a behaviour tree, through which a mind finds targets, waits, strikes, uses skills
 * and carries out the player's orders. They pass results on through the shared `variables`: one
 * task stores a target, number or text under a name, and a later one reads it by that name, so the
 * finders have to run before the deeds that use their result. The short tasks finish within one
 * Update(), while the long ones set up their state in Start(), return Running from Update() and
 * tidy up in End(). Blows and skills are sent off as commands through Exec(), and later updates
 * watch the animation states to learn whether they took effect.
 */
#include <algorithm>
#include <cstdlib>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ControlSystem.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/mind/TreeTools.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"

// What minds do: blows, skills, the player's orders.

namespace game {

using State = AnimationStateType;
using Utility = AnimationStateUtility;

// Empty text and a variable that nobody has set both give `otherwise`. Any other text goes to
// strtof, so "0.5" gives 0.5, but words that are no number give 0 and not `otherwise`.
float NumberNamed(const String& text, const TreeVariables& variables, float otherwise) {
    if (text.empty()) return otherwise;
    if (IsVariable(text)) {
        const float* value = variables.numbers.Find(text.View().substr(1));
        return value ? *value : otherwise;
    }
    return std::strtof(text.data(), nullptr);
}

// Being busy rules him out before his animation is asked. After that, standing or walking is
// enough, and in any other state it depends on whether the animation would let him go back to
// Stay1 now.
bool CanBeLed(const IActor& body) {
    if (IsBusy(body)) return false;
    const State state = body.AnimationSystem().CurState();
    return Utility::IsStayState(state) || Utility::IsMovingState(state) || body.AnimationSystem().CanChangeState(State::Stay1);
}

namespace {

// Stands for a random time, or without end, and meanwhile keeps his face to his target.
struct Idle : TreeTask {
    String minTimeoutSec = "0", maxTimeoutSec = "0";  // both -1: until something else takes its place
    bool lookEnemy = true;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr float Unit = 0.3f;
        const float min = NumberNamed(minTimeoutSec, *variables, 0), max = NumberNamed(maxTimeoutSec, *variables, 0);
        // Only both bounds at exactly -1 mean no end. A `left` of -1 then fails the `left >= 0`
        // test in Update(), so it is never counted down.
        left = min == -1 && max == -1 ? -1 : MathHelper::BattleRandomAsUnit(min, max, Unit);
        // A walk begun by an earlier task would otherwise carry him on while he is meant to stand.
        if (body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        // Time is up only below zero: with 0.5 left and steps of 0.25 the first two updates reach
        // 0.25 and 0, and the third ends it. A negative `left` reads as endless from then on, so
        // Start() has to draw a new one before the task is used again.
        if (left >= 0 && (left -= seconds) < 0) return TaskStatus::Success;
        // He turns only out of a standing state, so that other animations keep their direction.
        const IActor* target =
            lookEnemy && Utility::IsStayState(body.AnimationSystem().CurState()) ? body.AISystem().GetTarget(true) : nullptr;
        if (target) body.LookAt(target->Position(), false);
        return TaskStatus::Running;
    }
    float left = 0;
};
TREE_TASK(Idle, minTimeoutSec, maxTimeoutSec, lookEnemy)

// ---- whom it is about ----

/// Whom an action is for: the one named with it, or whom the mind finds.
struct SelectActionTarget : TreeTask {
    String type, actionTarget = "$actionTarget", pendingActionTarget;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        // A pending target that is named but turns out to be empty isn't a failure; the search
        // below then takes over.
        ActionTarget chosen = pendingActionTarget.empty() ? ActionTarget() : TargetNamed(pendingActionTarget, *variables);
        if (!chosen) {
            // An action with a skill bound to it lets the skill decide whom it suits. Without one,
            // the mind's own target is taken.
            const Skill* skill = body.SkillSystem().GetBindingSkill(ActionNamed(type, *variables));
            chosen = AsActor(skill ? AIUtil::GetTargetOfSkill(body, *skill) : body.AISystem().GetTarget(true));
        }
        // Written even when nobody was found, so that a target from an earlier round doesn't
        // linger under this name.
        TargetNamed(actionTarget, *variables) = chosen;
        return Said(bool(chosen));
    }
};
TREE_TASK(SelectActionTarget, type, actionTarget, pendingActionTarget)

/// A deed that finds somebody and writes him into `storeResult`. It fails where that matters to the rules after it.
#define TREE_FINDER(C, FAILS, ...)                                         \
    struct C : TreeTask {                                                  \
        String storeResult;                                                \
        static const engine::RecordType Type;                              \
        TaskStatus Update([[maybe_unused]] IActor& body, float) override { \
            IActor* found = __VA_ARGS__;                                   \
            TargetNamed(storeResult, *variables) = AsActor(found);         \
            return Said(!(FAILS) || found);                                \
        }                                                                  \
    };                                                                     \
    TREE_TASK(C, storeResult)

TREE_FINDER(GetTarget, false, body.AISystem().GetTarget(true))
TREE_FINDER(GetAnchor, false, body.HasGroup() ? body.Group().Anchor() : nullptr)
TREE_FINDER(GetControlGroupAnchor, false, Stage::PlayerGroup() ? Stage::PlayerGroup()->Anchor() : nullptr)
TREE_FINDER(GetEscortTarget, true, ActorManager::Instance().FindActorByTag(EscortTargetActor))
TREE_FINDER(GetMaster, true, SummonSlave::MasterOf(body))

/// Who charmed or frightened him.
struct GetConditionInvoker : TreeTask {
    ActorConditionType ConditionType = ActorConditionType::None;
    String storeResult;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        IActor* invoker = body.ConditionSystem().GetInvoker(ConditionType);
        // The variable is overwritten before the result is reported, so a failure also clears
        // whoever stood there.
        TargetNamed(storeResult, *variables) = AsActor(invoker);
        return Said(invoker != nullptr);
    }
};
TREE_TASK(GetConditionInvoker, ConditionType, storeResult)

/// What the group was told, for the rules after it: nothing of that kind is 0, or no words.
#define TREE_GROUP_OPTION(C, RESULT, VARIABLES, ...)                             \
    struct C : TreeTask {                                                        \
        AIOptionType type = AIOptionType::Group_FollowControlActor_FrontAdvance; \
        String RESULT;                                                           \
        static const engine::RecordType Type;                                    \
        TaskStatus Update(IActor& body, float) override {                        \
            const AIOption* known = body.Group().GetGroupAIOption(type);         \
            const AIOption option = known ? *known : AIOption();                 \
            variables->VARIABLES[RESULT.View().substr(1)] = __VA_ARGS__;         \
            return TaskStatus::Success;                                          \
        }                                                                        \
    };                                                                           \
    TREE_TASK(C, type, RESULT)

TREE_GROUP_OPTION(GetGroupAIOption_Bool, boolResult, numbers, option.As<bool>() ? 1 : 0)
TREE_GROUP_OPTION(GetGroupAIOption_Float, floatResult, numbers, option.As<float>())
TREE_GROUP_OPTION(GetGroupAIOption_String, stringResult, texts, option.As<String>())

/// Where his group is to stay.
struct GetKeepPos : TreeTask {
    String storeResult;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        // This is a place and no actor: the actor part stays empty, and readers have to look at
        // the type. Without a group a default Vec3 is stored, and the task succeeds all the same.
        TargetNamed(storeResult, *variables) = {ActionTargetType::Position, {}, body.HasGroup() ? body.Group().GetKeepPos() : Vec3()};
        return TaskStatus::Success;
    }
};
TREE_TASK(GetKeepPos, storeResult)

/// Whoever stands nearest: an enemy, or a friend.
struct GetNearestTarget : TreeTask {
    bool enemy = true;
    String storeResult;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        // A radius meant to take in the whole field, as the finder asks for some range.
        constexpr float Anywhere = 1000;
        const ActorFinder::Query query{.actor = body, .targetType = enemy ? TargetType::Enemy : TargetType::Friend};
        // Success is returned even if nobody was found. Rules that need somebody have to look at
        // the stored target, not at this task's status.
        TargetNamed(storeResult, *variables) = AsActor(ActorFinder::FindNearestActorInRange(query, body.Position(), Anywhere));
        return TaskStatus::Success;
    }
};
TREE_TASK(GetNearestTarget, enemy, storeResult)

/// A number for the rules after it.
struct BattleRandomInt : TreeTask {
    String min = "0", max = "0", storeResult;
    // The draw leaves out its upper bound, so this adds one to it: 1 and 3 give 1 or 2, and with
    // `inclusive` 1, 2 or 3.
    bool inclusive = false;
    static const engine::RecordType Type;
    TaskStatus Update(IActor&, float) override {
        const auto number = [this](const String& text) { return exact::ToInt(NumberNamed(text, *variables, 0)); };
        // The leading sign of the name is cut off, just as NumberNamed() does when it reads, so
        // both meet at the same key.
        variables->numbers[storeResult.View().substr(1)] = float(BattleRandom::Range(number(min), number(max) + int32_t(inclusive)));
        return TaskStatus::Success;
    }
};
TREE_TASK(BattleRandomInt, min, max, storeResult, inclusive)

// ---- small things ----

/// A deed that is done at once.
#define TREE_DEED(C, ...)                                 \
    struct C : TreeTask {                                 \
        static const engine::RecordType Type;             \
        TaskStatus Update(IActor& body, float) override { \
            __VA_ARGS__;                                  \
            return TaskStatus::Success;                   \
        }                                                 \
    };                                                    \
    TREE_TASK(C)

TREE_DEED(StopAction, body.ActionSystem().Stop())
TREE_DEED(ResetTarget, body.AISystem().ResetTarget(true))
TREE_DEED(ChangeToNextAIPattern, body.AISystem().ChangeToNextAIPattern())
/// What was ordered can't be done.
TREE_DEED(DropReservedAction, body.AISystem().CancelReservedAction(true, false))

struct LookTarget : TreeTask {
    String target;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        // Only an actor can be looked at. A bare position, such as GetKeepPos stores, leaves him
        // facing as he was, and that counts as success too.
        if (const IActor* seen = TargetNamed(target, *variables).target.Get()) body.LookAt(seen->Position(), false);
        return TaskStatus::Success;
    }
};
TREE_TASK(LookTarget, target)

/// Until he has turned to what something else has shown him.
struct TurnAction : TreeTask {
    String actionTarget = "$actionTarget";
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return IsTurning(body) ? TaskStatus::Running : TaskStatus::Success; }
};
TREE_TASK(TurnAction, actionTarget)

/// Thinks everything over from the beginning, once a second at most.
struct RestartAI : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        constexpr float Pause = 1;
        const double now = body.GetWorld().Clock().time;
        // A tree may come by here on every update. After a restart at 10.0 a visit at 10.8 does
        // nothing, and one at 11.2 restarts again.
        if (now - last <= Pause) return TaskStatus::Success;
        // Noted before the restart, so that the pause already holds for whatever Restart() sets
        // going.
        last = now;
        body.AISystem().Restart();
        return TaskStatus::Success;
    }
    // There is no Start() to clear it, so the pause also holds from one run of the task to the
    // next.
    double last = 0;
};
TREE_TASK(RestartAI)

// ---- blows and skills ----

/// Begins an action and stays with it until its animation lets go.
struct ExecuteAction : TreeTask {
    String type, actionTarget = "$actionTarget";
    bool byForceRequest = false;             // an order: where it can't be done now, it is tried for a while
    bool resetPendingAction = false;         // and then the order is done with
    bool execGradSkillSequentially = false;  // a combo to its end
    bool changeToNextAIPattern = false;
    static const engine::RecordType Type;
    // `begun` is left alone on purpose of the combo check: Begin() compares it with the new action
    // to see whether a combo from the run before goes on.
    void Start(IActor& body) override {
        entry.Begin(body);
        phase = Phase::None;
        elapsed = 0;
        retry = false;
    }
    // Goes from None, where the action is tried, to Executed, where the command is out but not yet
    // seen, and to Waiting once the animation has shown up. When it no longer plays after that,
    // the step is over.
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float GivesUp = 2;
        elapsed += seconds;
        if (phase == Phase::None) return Begin(body, elapsed <= GivesUp);
        if (Plays(body)) {
            phase = Phase::Waiting;
            return TaskStatus::Running;
        }
        // The command may still be on its way.
        if (phase == Phase::Executed) return elapsed > GivesUp || !IsFree(body) ? TaskStatus::Failure : TaskStatus::Running;
        // Reached only from Waiting: the animation was seen and has ended.
        const Skill* skill = body.SkillSystem().GetBindingSkill(begun);
        if (!skill || !DoesAllSteps(body) || !skill->IsGradatingCombo() || !skill->AutoUseByAi) return TaskStatus::Success;
        // The next step of the combo is begun like a new action on the following update, with two
        // full seconds of its own.
        phase = Phase::None;
        elapsed = 0;
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        if (resetPendingAction) body.AISystem().CancelReservedAction(true, false);
        // This has to follow the cancelling above, which would otherwise throw away the new
        // reservation. The target is left empty, because the old one is what was lost.
        if (retry) body.AISystem().ReserveAction(begun, {});
        if (changeToNextAIPattern) entry.End(body);
    }

private:
    enum class Phase : uint8_t { None, Executed, Waiting };

    TaskStatus Begin(IActor& body, bool hasTime) {
        const State action = ActionNamed(type, *variables);
        const Skill* skill = body.SkillSystem().GetBindingSkill(action);
        const ActionTarget& aim = TargetNamed(actionTarget, *variables);
        // Has to be worked out before `begun` is overwritten on the next line, or each action
        // would look like its own continuation.
        const bool goesOn = begun == action && skill && skill->IsGradatingCombo() && DoesAllSteps(body);
        begun = action;
        // A target of type Actor may have vanished since it was stored, so the reference is
        // checked as well. Places have no actor and pass.
        if (!aim || (aim.type == ActionTargetType::Actor && !aim.target)) {
            // A combo that loses its target midway is reserved again in End(); a first step simply
            // fails.
            retry = goesOn;
            return TaskStatus::Failure;
        }
        // A skill names the animation that is due next, which for a combo can differ from the
        // action it is bound to.
        const State next = skill ? skill->NextAnimation() : action;
        // What can't be done yet is tried again on later updates if it was ordered or continues a
        // combo: after 1.5 seconds it still runs, after 2.1 it fails. Anything else fails at once,
        // as does an action of None.
        if (!body.ActionSystem().CanExecute(next, byForceRequest))
            return action != State::None && hasTime && (byForceRequest || goesOn) ? TaskStatus::Running : TaskStatus::Failure;
        phase = Phase::Executed;
        // The command gets its own two seconds to become visible, however long the tries before it
        // took.
        elapsed = 0;
        body.Exec(&ExecuteActionCmd::Create(body, next, aim));
        return TaskStatus::Running;
    }
    /// Who gathers strength for it has begun.
    bool Plays(const IActor& body) const {
        // Categories are compared and not states, since the animation that was sent may be another
        // step than `begun`.
        const auto isOfIt = [category = Utility::Category(begun)](State state) {
            return state == State::Charge1 || Utility::Category(state) == category;
        };
        // The next state counts too, so that an animation about to take over is already taken as
        // playing.
        return isOfIt(body.AnimationSystem().CurState()) || isOfIt(body.AnimationSystem().NextState());
    }
    // Asked while a command is on its way. An attack counts as free because an earlier blow may
    // still be running out; any state beyond these three means that something else has taken hold
    // of him, and the action fails without waiting.
    static bool IsFree(const IActor& body) {
        const State state = body.AnimationSystem().CurState();
        return Utility::IsStayState(state) || Utility::IsMovingState(state) || Utility::IsAttackState(state);
    }
    // The current pattern has the first word: 1 means yes, and any other value but 0 means no.
    // With 0, or without a pattern, the task's own field decides.
    bool DoesAllSteps(const IActor& body) const {
        const RaceData_AIPatternStateData* pattern = body.AISystem().GetCurrentAIPatternStateData();
        return pattern && pattern->execGradSkillSequentially != 0 ? pattern->execGradSkillSequentially == 1 : execGradSkillSequentially;
    }

    Phase phase = Phase::None;
    float elapsed = 0;
    // The action last tried, kept beyond the end of a run.
    State begun = State::None;
    bool retry = false;
    PatternEntry entry;
};
TREE_TASK(ExecuteAction, type, actionTarget, byForceRequest, resetPendingAction, execGradSkillSequentially, changeToNextAIPattern)

/// Strikes the target again and again, as long as it can be reached, and for no longer than its time. In a pattern so many blows, to the
/// one with whom he began.
struct ProcessDefaultAttack : TreeTask {
    String actionTarget = "$actionTarget", minTimeoutSec = "-1", maxTimeoutSec = "-1";  // both -1: without end
    bool changeToNextAIPattern = false;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr float Unit = 0.5f;
        // A bound that can't be found counts as -1, so two missing variables also mean without
        // end.
        const float min = NumberNamed(minTimeoutSec, *variables, -1), max = NumberNamed(maxTimeoutSec, *variables, -1);
        endless = min == -1 && max == -1;
        left = endless ? 0 : MathHelper::BattleRandomAsUnit(min, max, Unit);
        blows = 0;
        ordered = 0;
        mostBlows = Endless;
        // A blow that is already under way at the start isn't counted as one of his.
        last = body.AnimationSystem().CurState();
        if (!changeToNextAIPattern) return;
        entry.Begin(body);
        const RaceData_AIPatternStateData* pattern = body.AISystem().GetCurrentAIPatternStateData();
        // The pattern's duration is read as a number of blows here. Without one both ends are 0,
        // and the count stays Endless.
        const auto [least, most] = pattern && pattern->duration ? *pattern->duration : Tuple2f();
        // A duration of 2 to 4 draws 2, 3 or 4. If the ends are the wrong way round, as 5 and 3,
        // the smaller serves as the lower one and 3 is drawn.
        if (most >= 1) mostBlows = BattleRandom::Range(exact::ToInt(std::min(least, most)), exact::ToInt(most) + 1);
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const State current = body.AnimationSystem().CurState(), next = body.AnimationSystem().NextState();
        // The exchange stands first so that `last` is brought up to date on every update, whether
        // or not the new state is an attack.
        const bool begins = std::exchange(last, current) != current && Utility::IsAttackState(current);
        if (begins) ++blows;
        const bool strikes = Utility::IsAttackState(current) || Utility::IsAttackState(next);
        left -= seconds;
        // The wait for an ordered blow ends as soon as a blow is seen to begin; until then it runs
        // down.
        ordered = strikes && begins ? 0 : ordered - seconds;
        // A blow in progress is played out before the task succeeds, but no further one is
        // ordered.
        if (!GoesOn(body, strikes)) return strikes ? TaskStatus::Running : TaskStatus::Success;
        const State blow = body.ActionSystem().NextDefaultAttackState();
        // A blow that is next in line isn't in `blows` yet, so it is added here. With 3 at most, 2
        // counted and one coming, nothing more is ordered.
        const bool isLast = mostBlows != Endless && blows + int(Utility::IsAttackState(next)) >= mostBlows;
        if (isLast || ordered > 0 || !body.ActionSystem().CanExecute(blow, false)) return TaskStatus::Running;
        body.Exec(&ExecuteActionCmd::Create(body, blow, TargetNamed(actionTarget, *variables)));
        // With a battle server the command may take a while to show in the animation. Without this
        // wait each update until then could order the same blow again.
        if (BattleServer::Of(body)) ordered = Travels;
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        if (changeToNextAIPattern) entry.End(body);
    }
    // Tells whether further blows are wanted. Update() still lets a running one finish when the
    // answer is no.
    bool GoesOn(IActor& body, bool strikes) const {
        constexpr float Margin = 0.1f, Inside = 0.8f;
        const IActor* target = TargetNamed(actionTarget, *variables).target.Get();
        if (!target || !ActorExtensions::CanBeRecognizedForTargetBy(*target, body, false) || (!endless && left < 0)) return false;
        // Outside a pattern he follows the mind's choice and stops when it changes. Within one he
        // stays with the target he began with.
        if (!changeToNextAIPattern && body.AISystem().GetTarget(true) != target) return false;
        if (body.IsControlled() && body.ModelData().IsInterruptable(body.AnimationSystem().CurState())) return false;
        // While the last blow is still playing this doesn't end it; the test for `isLast` in
        // Update() is what keeps another from following.
        if (mostBlows != Endless && blows >= mostBlows && !strikes) return false;
        const float distance = MathHelper::ActorDistanceWithRadius(body.Position(), *target);
        // With a range of 2 he goes on up to a distance of 2.1. With a radius of 0.5, a target at
        // 0.4 or nearer during a blow breaks the chain; between blows closeness doesn't matter, so
        // he can begin anew from there.
        return distance <= body.ActionSystem().DefaultAttackRange() + Margin && !(strikes && distance <= Inside * body.Radius());
    }

    static constexpr int32_t Endless = -1;
    static constexpr float Travels = 2;  // seconds at most, until a blow that was ordered is seen
    float left = 0, ordered = 0;
    bool endless = true;
    int32_t blows = 0, mostBlows = Endless;
    State last = State::None;
    PatternEntry entry;
};
TREE_TASK(ProcessDefaultAttack, actionTarget, minTimeoutSec, maxTimeoutSec, changeToNextAIPattern)

// ---- the player's orders ----

/// Carries out what the player ordered by hand.
struct ProcessUserCommand : TreeTask {
    float sleepTime = 2, toleranceTimeOfFailure = 5;  // he stays where he was led; a blocked walk is tried again for so long
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        command = nullptr;
        walks = false;
        elapsed = 0;
        sense.Reset(body);
        const UserCommand* first = body.ControlSystem().GetCommand();
        // An order to wait halts him at once, and not only when a walk would have ended.
        if (first && first->type == UserCommand::Kind::Wait) body.ActionSystem().Stop();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const UserCommand* order = body.ControlSystem().GetCommand();
        // Orders are told apart by their address. If another has taken the place of the one begun,
        // this run fails, so that the new one starts with fresh times.
        if (!order || (command && command != order)) return TaskStatus::Failure;
        command = order;
        elapsed += seconds;
        if (order->type == UserCommand::Kind::Wait) {
            if (sense.WasHurt(body)) return TaskStatus::Failure;  // nobody stands and takes it
            // A negative waitTime holds him until the order is gone or he is hurt.
            return order->waitTime < 0 || elapsed < order->waitTime ? TaskStatus::Running : TaskStatus::Success;
        }
        if (body.ActionSystem().IsAt(order->pos)) return TaskStatus::Success;
        const MoveResult result = body.ActionSystem().MoveTo(order->pos, Pace(body), true);
        if (result == MoveResult::Success) {
            // Each step that succeeds starts the clock again, so only an unbroken stretch of
            // blocked tries uses up `toleranceTimeOfFailure`.
            elapsed = 0;
            walks = true;
        }
        if (result == MoveResult::Arrived) return TaskStatus::Success;
        return elapsed < toleranceTimeOfFailure ? TaskStatus::Running : TaskStatus::Failure;
    }
    void End(IActor& body) override {
        // Whatever ends it, the order is done with: who is called to strike doesn't walk on afterwards.
        if (command && command == body.ControlSystem().GetCommand()) body.ControlSystem().DeleteCommand(*command);
        if (std::exchange(walks, false)) {
            body.ActionSystem().Stop();
            // He rests only if nothing else is ordered. The finished order has to be deleted
            // before this is asked, or it would itself count as one still open.
            if (body.IsControlled() && !body.ControlSystem().HasUserCommand()) body.ControlSystem().CommandSleep(sleepTime, false);
        }
        command = nullptr;
    }
    /// While nobody is near the company walks at one pace.
    static MoveType Pace(const IActor& body) {
        constexpr float Near = 9;
        return ActorFinder::FindNearestActorInRange({.actor = body}, body.Position(), Near) ? MoveType::Normal : MoveType::Formation;
    }
    bool walks = false;
    // Set by the first Update(). If the task ends before that it stays null, and End() leaves the
    // order in place.
    const UserCommand* command = nullptr;
    // For a wait, the time stood so far; for a walk, the time since the last step that succeeded.
    float elapsed = 0;
    HurtSense sense;
};
TREE_TASK(ProcessUserCommand, sleepTime, toleranceTimeOfFailure)

}  // namespace
}  // namespace game
