#include <algorithm>

#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/mind/TreeTools.h"
#include "battle/rules/mind/WarningInfoUtil.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "data/Enums.h"

// What minds ask themselves. A question is answered at once.

namespace game {

RECORD_ENUM_NAMED(ActorGroup::AIType, "ActorGroup.AIType", Attack_Concentrate, Attack_Free, Assemble, FollowControlActor, KeepPoint, Idle,
                  Wander, MoveByAround)

namespace {

bool IsBusy(const IActor& body) {
    return body.ActionSystem().IsInMovingCC() || body.ActionSystem().IsInActionMove() ||
           body.ConditionSystem().CantCommandActorByConditions();
}
AutoBattleModeType ModeOf(const IActor& body) { return Stage::CurrentMode().GetAutoBattleModeOfActor(body); }

// ---- what there is ----

struct HasReservedAction : TreeTask {
    static const engine::RecordType Type;
    bool WritesVariables() const override { return true; }
    TaskStatus Update(IActor& body, float) override {
        if (!body.AISystem().HasReservedAction(true, false)) return TaskStatus::Failure;
        const AISystem::Reserved& reserved = MindOf(body).CurrentReserved();
        variables->actions["pendingAction"] = reserved.state;
        variables->targets["pendingActionTarget"] = reserved.target;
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

struct HasCondition : TreeTask {
    ActorConditionType type = ActorConditionType::None;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.ConditionSystem().Has(type)); }
};
TREE_TASK(HasCondition, type)

struct HasGroupAI : TreeTask {
    ActorGroup::AIType type = ActorGroup::AIType::Idle;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.HasGroup() && body.Group().HasGroupAI(type)); }
};
TREE_TASK(HasGroupAI, type)

struct IsControlActor : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.IsControlled()); }
};
TREE_TASK(IsControlActor)

struct CheckAutoBattleMode : TreeTask {
    bool isManual = false, isSemiAuto = false, isFullAuto = false;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const AutoBattleModeType mode = ModeOf(body);
        return Said((isManual && mode == AutoBattleModeType::Manual) || (isSemiAuto && mode == AutoBattleModeType::SemiAuto) ||
                    (isFullAuto && mode == AutoBattleModeType::FullAuto));
    }
};
TREE_TASK(CheckAutoBattleMode, isManual, isSemiAuto, isFullAuto)

// ---- what to do ----

/// Picks a skill that is ready and somebody for it.
struct CheckSkillAndTargetByRand : TreeTask {
    String selectSkillType = "$skill", actionTarget = "$actionTarget";  // both are written
    static const engine::RecordType Type;
    bool WritesVariables() const override { return true; }
    TaskStatus Update(IActor& body, float) override {
        ready.clear();
        for (Skill* skill : body.SkillSystem().ControllSkills()) {
            if (!body.ActionSystem().CanExecute(skill->NextAnimation(), false)) continue;
            if (IActor* target = AIUtil::GetTargetOfSkill(body, *skill)) ready.emplace_back(skill, target);
        }
        if (ready.empty()) return TaskStatus::Failure;
        const auto& [skill, target] = ready[size_t(BattleRandom::Range(0, int32_t(ready.size())))];
        variables->actions[selectSkillType.View().substr(1)] = skill->NextAnimation();
        TargetNamed(actionTarget, *variables) = {ActionTargetType::Actor, target, {}};
        return TaskStatus::Success;
    }
    std::vector<std::pair<Skill*, IActor*>> ready;
};
TREE_TASK(CheckSkillAndTargetByRand, selectSkillType, actionTarget)

/// He stands where an enemy's great blow will fall.
struct ShouldEscape : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const Skill* skill = body.SkillSystem().GetBindingSkill(body.AnimationSystem().CurState());
        if (skill && skill->Data().aiMoveType != 0 && body.CurHpRatio() > skill->Data().aiMoveHpRatioIgnoringEscapeMove)
            return TaskStatus::Failure;
        return Said(!body.ConditionSystem().CantCommandActorByConditions() && WarningInfoUtil::FindDanger(body, body.Position()));
    }
};
TREE_TASK(ShouldEscape)

/// Hurt, and by now too weak for his tactics.
struct ShouldFallback : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        return Said(sense.WasHurt(body) && !GameModeUtility::IsFlagPvp(Stage::CurrentMode().Type) && body.AISystem().CanFallback());
    }
    HurtSense sense;
};
TREE_TASK(ShouldFallback)

struct ShouldAssemble : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        return Said(body.HasGroup() && body.Group().HasGroupAI(ActorGroup::AIType::Assemble) && body.Group().Anchor() != &body);
    }
};
TREE_TASK(ShouldAssemble)

struct ShouldMoveBySkillAI : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        if (body.IsControlled() || body.ConditionSystem().CantCommandActorByConditions()) return TaskStatus::Failure;
        const Skill* skill = body.SkillSystem().GetBindingSkill(body.AnimationSystem().CurState());
        return Said(skill && skill->Data().aiMoveType != 0);
    }
};
TREE_TASK(ShouldMoveBySkillAI)

/// Those who aren't led by hand keep their place beside who leads them, unless there is somebody to fight.
struct ShouldFollowController : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const IActor* leader = body.HasGroup() ? body.Group().ControlActor() : nullptr;
        if (!leader || leader == &body || leader->IsDead()) return TaskStatus::Failure;
        if (ModeOf(body) != AutoBattleModeType::Manual && !leader->ControlSystem().HasMoveCommand()) return TaskStatus::Failure;
        return Said(!body.ConditionSystem().CantCommandActorByConditions() && !body.AISystem().ForbidTargeting() &&
                    !body.AISystem().GetTarget(true) && !body.AISystem().HasReservedAction(true, false));
    }
};
TREE_TASK(ShouldFollowController)

struct ShouldMoveToNextWave : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const Stage* stage = Stage::Instance();
        return Said(stage && Stage::CurrentMode().SupportAutoMoveToNextWave() && ModeOf(body) != AutoBattleModeType::Manual &&
                    !IsBusy(body) && !ActorManager::Instance().HasEnemy(body) && stage->NextWavePosition(body.Position()));
    }
};
TREE_TASK(ShouldMoveToNextWave)

/// Too far from the point that his group was told to hold.
struct IsOverDistWithKeepPoint : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        constexpr float There = 0.15f;
        const ActorGroup& group = body.Group();
        const float distance = MathHelper::Distance2D(body.Position(), group.KeepPos);
        if (distance > std::max(There, group.KeepRange)) return TaskStatus::Success;
        return Said(distance > There && !ActorManager::Instance().HasEnemy(body));
    }
};
TREE_TASK(IsOverDistWithKeepPoint)

}  // namespace
}  // namespace game
