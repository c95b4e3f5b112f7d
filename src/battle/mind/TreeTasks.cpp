/*
 * Gives the steps of behaviour trees: some answer a question with Success or Failure, others act
 * on a body over several updates and return Running until they are done. The steps here don't call
 * one another but hand on what they found through the tree's variables, chiefly the target
 * "actionTarget" and the actions "skill" and "pendingAction". Whatever sets these has to run
 * before MoveToActionTarget, ExecuteAction or ProcessDefaultAttack, which read them. Steps that
 * measure time set their clocks in Start, so Start must come before the first Update.
 */
#include <algorithm>
#include <utility>

#include "battle/MathHelper.h"
#include "battle/actor/ActorGroup.h"
#include "battle/actor/ActorManager.h"
#include "battle/actor/BattleTime.h"
#include "battle/actor/ControlSystem.h"
#include "battle/mind/AISystem.h"
#include "battle/mind/AIUtil.h"
#include "battle/mind/PathFinder.h"
#include "battle/skill/ActionData.h"
#include "battle/skill/ExecuteActionCmd.h"
#include "battle/skill/Skill.h"
#include "battle/stage/Stage.h"
#include "engine/record/Record.h"

// The steps of which minds are made. Their names and fields stand in the trees' files.

namespace game {
namespace {

using State = AnimationStateType;
using Utility = AnimationStateUtility;

TaskStatus Said(bool yes) { return yes ? TaskStatus::Success : TaskStatus::Failure; }
// The cast isn't checked at run time, so this holds only for a body whose mind really is an
// AISystem.
AISystem& MindOf(IActor& body) { return static_cast<AISystem&>(body.AISystem()); }

/// An action by its own name, or by that of a variable: "$skill".
State ActionNamed(const String& name, TreeVariables& variables) {
    // For "$skill" the first character is dropped and "skill" is looked up among the variables; a
    // name without the sign is parsed as an action.
    return name.View().starts_with('$') ? variables.actions[name.View().substr(1)] : Utility::Parse(name.View());
}

// ---- questions ----

struct HasReservedAction : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        // CurrentReserved is read only after this has said that there is an order.
        if (!body.AISystem().HasReservedAction(true, false)) return TaskStatus::Failure;
        const AISystem::Reserved& reserved = MindOf(body).CurrentReserved();
        // The order is copied into the variables, so that later steps reach its action as
        // "$pendingAction" and its target as "actionTarget".
        variables->actions["pendingAction"] = reserved.state;
        variables->targets["actionTarget"] = reserved.target;
        return TaskStatus::Success;
    }
};
TREE_TASK(HasReservedAction)

struct HasUserCommand : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.ControlSystem().HasUserCommand()); }
};
TREE_TASK(HasUserCommand)

struct HasTarget : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.AISystem().GetTarget(true) != nullptr); }
};
TREE_TASK(HasTarget)

struct IsControlActor : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.IsControlled()); }
};
TREE_TASK(IsControlActor)

struct CheckAutoBattleMode : TreeTask {
    bool isManual = false, isSemiAuto = false, isFullAuto = false;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const AutoBattleModeType mode = Stage::CurrentMode().GetAutoBattleModeOfActor(body);
        // The three fields are alternatives: with isManual and isSemiAuto set, either mode
        // succeeds. With none set the step fails in every mode.
        return Said((isManual && mode == AutoBattleModeType::Manual) || (isSemiAuto && mode == AutoBattleModeType::SemiAuto) ||
                    (isFullAuto && mode == AutoBattleModeType::FullAuto));
    }
};
TREE_TASK(CheckAutoBattleMode, isManual, isSemiAuto, isFullAuto)

/// Picks a skill that is ready and somebody for it.
struct CheckSkillAndTargetByRand : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        std::vector<std::pair<Skill*, IActor*>> ready;
        for (Skill* skill : body.SkillSystem().ControllSkills()) {
            // A skill enters the draw only if it can be executed now and somebody is found for it,
            // so the pair that is drawn needs no second check here.
            if (!body.ActionSystem().CanExecute(skill->NextAnimation(), false)) continue;
            if (IActor* target = AIUtil::GetTargetOfSkill(body, *skill)) ready.emplace_back(skill, target);
        }
        if (ready.empty()) return TaskStatus::Failure;
        // The index relies on Range leaving out its upper bound: with three pairs it has to give
        // 0, 1 or 2. The empty list has been turned away before, as there would be nothing to
        // draw.
        const auto& [skill, target] = ready[size_t(BattleRandom::Range(0, int32_t(ready.size())))];
        variables->actions["skill"] = skill->NextAnimation();
        variables->targets["actionTarget"] = {ActionTargetType::Actor, target, {}};
        return TaskStatus::Success;
    }
};
TREE_TASK(CheckSkillAndTargetByRand)

/// Those who aren't led by hand keep up with who leads them, unless there is somebody to fight.
struct ShouldFollowController : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        constexpr float TooFar = 1;
        const IActor* anchor = body.HasGroup() ? body.Group().Anchor() : nullptr;
        // The anchor himself never follows, nor does anybody follow a dead one. Following begins
        // beyond 1, while MoveToController stops within 0.3; the gap keeps a body near its place
        // from starting and stopping all the time.
        return Said(anchor && anchor != &body && !anchor->IsDead() &&
                    MathHelper::Distance2D(body.Position(), body.AISystem().GetFormationPosition(false)) > TooFar);
    }
};
TREE_TASK(ShouldFollowController)

struct ShouldMoveToNextWave : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const Stage* stage = Stage::Instance();
        // Only the group's anchor leads on to the next wave, and only once no enemy is left for
        // him; the others can keep up through ShouldFollowController.
        return Said(stage && body.HasGroup() && body.Group().Anchor() == &body && Stage::CurrentMode().SupportAutoMoveToNextWave() &&
                    !ActorManager::Instance().HasEnemy(body) && stage->NextWavePosition(body.Position()));
    }
};
TREE_TASK(ShouldMoveToNextWave)

// ---- deeds ----

struct Idle : TreeTask {
    float minTime = 0.2f, maxTime = 0.2f;  // below 0: until something else takes its place
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        // Any negative minTime becomes -1, the mark for waiting without end. Equal bounds are
        // taken as they are, so the defaults give exactly 0.2 without a draw.
        left = minTime < 0 ? -1 : minTime == maxTime ? minTime : BattleRandom::Range(minTime, maxTime);
        if (body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
    }
    TaskStatus Update(IActor&, float seconds) override {
        if (left < 0) return TaskStatus::Running;
        // Held at 0, because a negative rest stands for waiting without end. With 0.5 left, an
        // update of 0.3 leaves 0.2 and goes on; another 0.3 gives 0 and Success.
        left = std::max(0.0f, left - seconds);
        return left > 0 ? TaskStatus::Running : TaskStatus::Success;
    }
    float left = 0;
};
TREE_TASK(Idle, minTime, maxTime)

/// Goes until the target can be reached with an action.
struct MoveToActionTarget : TreeTask {
    String type;  // an action, or "$skill"
    static const engine::RecordType Type;
    void Start(IActor&) override { elapsed = 0; }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float GivesUp = 5, Inside = 0.9f;
        const ActionTarget& aim = variables->targets["actionTarget"];
        const IActor* target = aim.target.Get();
        if (aim.type == ActionTargetType::Position || aim.type == ActionTargetType::Direction) return TaskStatus::Success;  // from here
        // The clock runs only while there is a living target, since the tests before it end the
        // condition early. After more than 5 seconds of walking the step fails, so that an
        // unreachable target doesn't hold the tree.
        if (!target || target->IsDead() || (elapsed += seconds) > GivesUp) return TaskStatus::Failure;
        if (target == &body) return TaskStatus::Success;
        const State action = ActionNamed(type, *variables);
        // May be null; the range is then 0 unless the action is an attack, and the step succeeds
        // where the body stands.
        const RuntimeActionData* data = body.ActionSystem().ActionData();
        // The next blow of a row may reach less far than the first.
        const float range = Utility::IsAttackState(action) ? body.ActionSystem().DefaultAttackRange()
                            : data                         ? data->GetMaxActionRange(action)
                                                           : 0;
        if (range <= 0) return TaskStatus::Success;  // works from anywhere
        const float distance = MathHelper::ActorDistanceWithRadius(body.Position(), *target);
        // Halts a little inside the range, so that a small move of the target doesn't put it out
        // of reach at once: with range 2 the walk ends at 1.8.
        if (distance <= range * Inside) {
            if (body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
            return TaskStatus::Success;
        }
        // The flat direction from the target towards the body. It puts the goal on the side from
        // which the body comes, and leaving out the height keeps slopes from shortening it.
        const Vec3 way = Normalized((body.Position() - target->Position()) * Vec3{1, 0, 1});
        // With radius 0.5 and range 2 the goal lies 0.5 + 1.4 = 1.9 from the target's centre. It
        // is worked out anew on each update and so follows a target that moves.
        body.ActionSystem().MoveTo(target->Position() + way * (target->Radius() + range * 0.7f), MoveType::Normal, false);
        return TaskStatus::Running;
    }
    float elapsed = 0;
};
TREE_TASK(MoveToActionTarget, type)

/// What was ordered can't be done.
struct DropReservedAction : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        MindOf(body).EndReserved();
        return TaskStatus::Success;
    }
};
TREE_TASK(DropReservedAction)

/// Begins an action and stays with it until its animation lets go.
struct ExecuteAction : TreeTask {
    String type;
    bool byForceRequest = false, resetPendingAction = false;
    static const engine::RecordType Type;
    void Start(IActor&) override {
        elapsed = 0;
        // None means that the action hasn't been ordered yet; Update uses it to tell waiting from
        // watching.
        began = State::None;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float GivesUp = 2;
        elapsed += seconds;
        IAnimationSystem& animation = body.AnimationSystem();
        if (began != State::None) {
            const auto category = Utility::Category(began);
            // The next state counts too, as the animation may still be passing over into the
            // action. Categories are compared instead of states, so a follow-up of the same
            // category keeps the step running.
            const bool plays = Utility::Category(animation.CurState()) == category || Utility::Category(animation.NextState()) == category;
            return plays ? TaskStatus::Running : TaskStatus::Success;
        }
        const State action = ActionNamed(type, *variables);
        const ActionTarget aim = variables->targets["actionTarget"];
        // The limit of 2 seconds covers only the wait until the action may begin. Once it has
        // begun, the branch above returns first, and a long animation isn't cut off.
        if (action == State::None || elapsed > GivesUp) return TaskStatus::Failure;
        if (!body.ActionSystem().CanExecute(action, byForceRequest)) return TaskStatus::Running;
        // Set together with the command, so that the next update watches the animation instead of
        // ordering the action again.
        began = action;
        body.Exec(&ExecuteActionCmd::Create(body, action, aim));
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        // Stands in End and not beside the Success above, so the order is also dropped when the
        // action could never begin.
        if (resetPendingAction) MindOf(body).EndReserved();
    }
    float elapsed = 0;
    State began = State::None;
};
TREE_TASK(ExecuteAction, type, byForceRequest, resetPendingAction)

/// Strikes the target again and again, as long as it can be reached.
struct ProcessDefaultAttack : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const ActionTarget& aim = variables->targets["actionTarget"];
        const IActor* target = aim.target.Get();
        const State current = body.AnimationSystem().CurState(), next = body.AnimationSystem().NextState();
        const bool strikes = Utility::IsAttackState(current) || Utility::IsAttackState(next);
        const float reach = body.ActionSystem().DefaultAttackRange();
        const bool inReach = target && !target->IsDead() && MathHelper::ActorDistanceWithRadius(body.Position(), *target) <= reach;
        // Out of reach, or when the mind has turned to somebody else, no new blow is ordered, but
        // one under way may finish: Running while an attack plays or comes next, then Success.
        // This step never fails.
        if (!inReach || body.AISystem().GetTarget(true) != target) return strikes ? TaskStatus::Running : TaskStatus::Success;
        const State blow = body.ActionSystem().NextDefaultAttackState();
        // While the next blow isn't allowed yet, the step just stays Running and asks again on the
        // following update.
        if (body.ActionSystem().CanExecute(blow, false)) body.Exec(&ExecuteActionCmd::Create(body, blow, aim));
        return TaskStatus::Running;
    }
};
TREE_TASK(ProcessDefaultAttack)

struct SelectTarget : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        IActor* target = body.AISystem().GetTarget(true);
        // Written even when nobody is found, so that a former target doesn't stay behind for the
        // steps that read it.
        variables->targets["actionTarget"] = {ActionTargetType::Actor, target, {}};
        return Said(target != nullptr);
    }
};
TREE_TASK(SelectTarget)

/// Carries out what the player ordered by hand.
struct ProcessUserCommand : TreeTask {
    float sleepTime = 2;  // he stays where he was led
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        command = nullptr;
        walks = false;
        elapsed = 0;
        const UserCommand* first = body.ControlSystem().GetCommand();
        // An order to wait ends a walk that is still going on. The order itself is only taken up
        // in Update.
        if (first && first->type == UserCommand::Kind::Wait) body.ActionSystem().Stop();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float GivesUp = 5;
        const UserCommand* order = body.ControlSystem().GetCommand();
        // Orders are told apart by their address. If another one has taken the place of that which
        // was begun, the step fails, and a new Start gives the new order its own clock.
        if (!order || (command && command != order)) return TaskStatus::Failure;
        command = order;
        elapsed += seconds;
        if (order->type == UserCommand::Kind::Wait) {
            // A negative waitTime waits until something else ends the step. With waitTime 1 and
            // updates of 0.5 the first gives Running, the second Success.
            return order->waitTime < 0 || elapsed < order->waitTime ? TaskStatus::Running : TaskStatus::Success;
        }
        const MoveResult result = body.ActionSystem().MoveTo(order->pos, MoveType::Normal, true);
        if (result == MoveResult::Success) {
            // Each successful MoveTo sets the clock back, so a long walk isn't given up; only 5
            // seconds on end without one make the step fail.
            elapsed = 0;
            walks = true;
        }
        if (result == MoveResult::Arrived) return TaskStatus::Success;
        return elapsed < GivesUp ? TaskStatus::Running : TaskStatus::Failure;
    }
    void End(IActor& body) override {
        // Whatever ends it, the order is done with: who is called to strike doesn't walk on afterwards.
        if (command && command == body.ControlSystem().GetCommand()) body.ControlSystem().DeleteCommand(*command);
        // Cleared while it is read, so that a second End without a walk neither stops the body nor
        // puts it to sleep.
        if (std::exchange(walks, false)) {
            body.ActionSystem().Stop();
            // Asked after the finished order has been deleted, so only a further order counts
            // here. If one is waiting, the pause would delay it.
            if (body.IsControlled() && !body.ControlSystem().HasUserCommand()) body.ControlSystem().CommandSleep(sleepTime, false);
        }
        // The order may have just been deleted, so its address mustn't be kept.
        command = nullptr;
    }
    bool walks = false;
    const UserCommand* command = nullptr;
    float elapsed = 0;
};
TREE_TASK(ProcessUserCommand, sleepTime)

struct MoveToController : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        constexpr float Near = 0.3f;
        const Vec3 place = body.AISystem().GetFormationPosition(false);
        // Somebody to fight ends the walk as well, with Success, and leaves the tree free to
        // choose another step.
        if (body.AISystem().GetTarget(true) || MathHelper::Distance2D(body.Position(), place) < Near) {
            if (body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
            return TaskStatus::Success;
        }
        // The place in the formation is asked for on each update, since it can shift while the
        // body is on its way.
        return body.ActionSystem().MoveTo(place, MoveType::Follow, false) == MoveResult::Fail ? TaskStatus::Failure : TaskStatus::Running;
    }
};
TREE_TASK(MoveToController)

struct MoveToNextWave : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const Stage* stage = Stage::Instance();
        const std::optional<Vec3> place = stage ? stage->NextWavePosition(body.Position()) : std::nullopt;
        // Without a stage there is no place either, which also ends here. An enemy met on the way
        // breaks off the march.
        if (!place || body.AISystem().GetTarget(true)) return TaskStatus::Success;
        const MoveResult result = body.ActionSystem().MoveTo(PathFinder::SamplePosition(*place, 5), MoveType::Normal, false);
        // Only a walk under way keeps the step running. Arriving and failing both end it with
        // Success.
        return result == MoveResult::Success ? TaskStatus::Running : TaskStatus::Success;
    }
};
TREE_TASK(MoveToNextWave)

/// Shifts his ground for a moment, around whom he fights.
struct MoveByAround : TreeTask {
    float minTime = 1, maxTime = 2;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        left = BattleRandom::Range(minTime, maxTime);
        const IActor* target = body.AISystem().GetTarget(true);
        // Without a target no walk is begun, and Update ends the step at once if the body stands
        // still.
        if (!target) return;
        // The whole-number draw gives 0 or 1, which chooses the side: 1 turns by 35 degrees, 0 by
        // -35. Turning around the target keeps the distance to it.
        const float angle = BattleRandom::Range(0, 2) ? 35.0f : -35.0f;
        goal = MathHelper::RotatePointAroundPivot(body.Position(), target->Position(), angle);
        body.ActionSystem().MoveTo(PathFinder::SamplePosition(goal, 2), MoveType::Normal, false);
    }
    TaskStatus Update(IActor& body, float seconds) override {
        // Ends with whichever comes first, the time running out or the walk coming to rest. The
        // time is taken off on each update because it stands first in the condition.
        return (left -= seconds) > 0 && body.ActionSystem().IsMoving() ? TaskStatus::Running : TaskStatus::Success;
    }
    void End(IActor& body) override {
        if (body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
    }
    float left = 0;
    Vec3 goal;
};
TREE_TASK(MoveByAround, minTime, maxTime)

}  // namespace
}  // namespace game
