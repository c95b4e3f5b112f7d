#include <algorithm>
#include <cstdlib>

#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ControlSystem.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/mind/TreeTools.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"

// What minds do: blows, skills, the player's orders.

namespace game {

using State = AnimationStateType;
using Utility = AnimationStateUtility;

float NumberNamed(const String& text, const TreeVariables& variables, float otherwise) {
    if (text.empty()) return otherwise;
    if (IsVariable(text)) {
        const float* value = variables.numbers.Find(text.View().substr(1));
        return value ? *value : otherwise;
    }
    return std::strtof(text.data(), nullptr);
}

bool CanBeLed(const IActor& body) {
    const IActionSystem& action = body.ActionSystem();
    if (action.IsInMovingCC() || action.IsInActionMove() || body.ConditionSystem().CantCommandActorByConditions()) return false;
    const State state = body.AnimationSystem().CurState();
    return Utility::IsStayState(state) || Utility::IsMovingState(state) || body.AnimationSystem().CanChangeState(State::Stay1);
}

namespace {

struct Idle : TreeTask {
    String minTimeoutSec = "0", maxTimeoutSec = "0";  // both -1: until something else takes its place
    bool lookEnemy = true;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr float Unit = 0.3f;
        const float min = NumberNamed(minTimeoutSec, *variables, 0), max = NumberNamed(maxTimeoutSec, *variables, 0);
        left = min == -1 && max == -1 ? -1 : MathHelper::BattleRandomAsUnit(min, max, Unit);
        if (body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        if (left >= 0 && (left -= seconds) < 0) return TaskStatus::Success;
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
        ActionTarget& chosen = TargetNamed(actionTarget, *variables);
        chosen = {};
        if (!pendingActionTarget.empty())
            if (const ActionTarget& pending = TargetNamed(pendingActionTarget, *variables)) {
                chosen = pending;
                return TaskStatus::Success;
            }
        const Skill* skill = body.SkillSystem().GetBindingSkill(ActionNamed(type, *variables));
        IActor* target = skill ? AIUtil::GetTargetOfSkill(body, *skill) : body.AISystem().GetTarget(true);
        if (!target) return TaskStatus::Failure;
        chosen = {ActionTargetType::Actor, target, {}};
        return TaskStatus::Success;
    }
};
TREE_TASK(SelectActionTarget, type, actionTarget, pendingActionTarget)

struct GetControlGroupAnchor : TreeTask {
    String storeResult;
    static const engine::RecordType Type;
    TaskStatus Update(IActor&, float) override {
        const ActorGroup* group = Stage::PlayerGroup();
        IActor* anchor = group ? group->Anchor() : nullptr;
        TargetNamed(storeResult, *variables) = anchor ? ActionTarget{ActionTargetType::Actor, anchor, {}} : ActionTarget();
        return TaskStatus::Success;
    }
};
TREE_TASK(GetControlGroupAnchor, storeResult)

/// Who charmed or frightened him.
struct GetConditionInvoker : TreeTask {
    ActorConditionType ConditionType = ActorConditionType::None;
    String storeResult;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        IActor* invoker = body.ConditionSystem().GetInvoker(ConditionType);
        TargetNamed(storeResult, *variables) = invoker ? ActionTarget{ActionTargetType::Actor, invoker, {}} : ActionTarget();
        return Said(invoker != nullptr);
    }
};
TREE_TASK(GetConditionInvoker, ConditionType, storeResult)

// ---- blows and skills ----

/// Begins an action and stays with it until its animation lets go.
struct ExecuteAction : TreeTask {
    String type, actionTarget = "$actionTarget";
    bool byForceRequest = false, resetPendingAction = false;
    static const engine::RecordType Type;
    void Start(IActor&) override {
        elapsed = 0;
        began = State::None;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float GivesUp = 2;
        elapsed += seconds;
        const IAnimationSystem& animation = body.AnimationSystem();
        if (began != State::None) {
            const auto category = Utility::Category(began);
            const bool plays = Utility::Category(animation.CurState()) == category || Utility::Category(animation.NextState()) == category;
            return plays ? TaskStatus::Running : TaskStatus::Success;
        }
        const State action = ActionNamed(type, *variables);
        if (action == State::None || elapsed > GivesUp) return TaskStatus::Failure;
        if (!body.ActionSystem().CanExecute(action, byForceRequest)) return TaskStatus::Running;
        began = action;
        body.Exec(&ExecuteActionCmd::Create(body, action, TargetNamed(actionTarget, *variables)));
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        if (resetPendingAction) MindOf(body).EndReserved();
    }
    float elapsed = 0;
    State began = State::None;
};
TREE_TASK(ExecuteAction, type, actionTarget, byForceRequest, resetPendingAction)

/// What was ordered can't be done.
struct DropReservedAction : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        MindOf(body).EndReserved();
        return TaskStatus::Success;
    }
};
TREE_TASK(DropReservedAction)

/// Strikes the target again and again, as long as it can be reached, and for no longer than its time.
struct ProcessDefaultAttack : TreeTask {
    String actionTarget = "$actionTarget", minTimeoutSec = "-1", maxTimeoutSec = "-1";  // both -1: without end
    static const engine::RecordType Type;
    void Start(IActor&) override {
        constexpr float Unit = 0.5f;
        const float min = NumberNamed(minTimeoutSec, *variables, -1), max = NumberNamed(maxTimeoutSec, *variables, -1);
        endless = min == -1 && max == -1;
        left = endless ? 0 : MathHelper::BattleRandomAsUnit(min, max, Unit);
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const State current = body.AnimationSystem().CurState(), next = body.AnimationSystem().NextState();
        const bool strikes = Utility::IsAttackState(current) || Utility::IsAttackState(next);
        left -= seconds;
        if (!GoesOn(body)) return strikes ? TaskStatus::Running : TaskStatus::Success;
        const State blow = body.ActionSystem().NextDefaultAttackState();
        if (body.ActionSystem().CanExecute(blow, false))
            body.Exec(&ExecuteActionCmd::Create(body, blow, TargetNamed(actionTarget, *variables)));
        return TaskStatus::Running;
    }
    bool GoesOn(IActor& body) const {
        constexpr float Margin = 0.1f;
        const IActor* target = TargetNamed(actionTarget, *variables).target.Get();
        if (!target || target->IsDead() || body.AISystem().GetTarget(true) != target || (!endless && left < 0)) return false;
        return MathHelper::ActorDistanceWithRadius(body.Position(), *target) <= body.ActionSystem().DefaultAttackRange() + Margin;
    }
    float left = 0;
    bool endless = true;
};
TREE_TASK(ProcessDefaultAttack, actionTarget, minTimeoutSec, maxTimeoutSec)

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
        if (first && first->type == UserCommand::Kind::Wait) body.ActionSystem().Stop();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const UserCommand* order = body.ControlSystem().GetCommand();
        if (!order || (command && command != order)) return TaskStatus::Failure;
        command = order;
        elapsed += seconds;
        if (order->type == UserCommand::Kind::Wait) {
            if (sense.WasHurt(body)) return TaskStatus::Failure;  // nobody stands and takes it
            return order->waitTime < 0 || elapsed < order->waitTime ? TaskStatus::Running : TaskStatus::Success;
        }
        if (body.ActionSystem().IsAt(order->pos)) return TaskStatus::Success;
        const MoveResult result = body.ActionSystem().MoveTo(order->pos, Pace(body), true);
        if (result == MoveResult::Success) {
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
    const UserCommand* command = nullptr;
    float elapsed = 0;
    HurtSense sense;
};
TREE_TASK(ProcessUserCommand, sleepTime, toleranceTimeOfFailure)

}  // namespace
}  // namespace game
