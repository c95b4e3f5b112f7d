#include <algorithm>
#include <cctype>
#include <limits>
#include <utility>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ControlSystem.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/mind/TreeTools.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/WarningInfoUtil.h"
#include "battle/rules/stage/Stage.h"
#include "data/BalanceManager.h"
#include "data/Enums.h"
#include "data/StageRecords.h"

// What minds ask themselves. A question is answered at once.

namespace game {

RECORD_ENUM_NAMED(ActorGroup::AIType, "ActorGroup.AIType", Attack_Concentrate, Attack_Free, Assemble, FollowControlActor, KeepPoint, Idle,
                  Wander, MoveByAround)

bool IsBusy(const IActor& body) {
    return body.ActionSystem().IsInMovingCC() || body.ActionSystem().IsInActionMove() ||
           body.ConditionSystem().CantCommandActorByConditions();
}

namespace {

/// A question without settings.
#define TREE_QUESTION(C, ...)                                                           \
    struct C : TreeTask {                                                               \
        static const engine::RecordType Type;                                           \
        TaskStatus Update(IActor& body, float) override { return Said((__VA_ARGS__)); } \
    };                                                                                  \
    TREE_TASK(C)

AutoBattleModeType ModeOf(const IActor& body) { return Stage::CurrentMode().GetAutoBattleModeOfActor(body); }
StageLayout* Layout() {
    const Stage* stage = Stage::Instance();
    return stage ? stage->Layout() : nullptr;
}
bool IsThreatened(const IActor& body) { return ActorManager::Instance().HasEnemy(body); }
bool IsFurther(const IActor& body, const IActor* from, float distance) {
    return from && MathHelper::ActorDistanceWithRadius(body.Position(), *from) > distance;
}

/// His mode has no post for him, and lets him look no further than around himself.
bool WaitsForFoes(IActor& body) {
    const std::optional<GameMode::HeroWatch> watch = Stage::CurrentMode().WatchOf(body);
    return watch && !watch->center && watch->reach < std::numeric_limits<float>::max();
}

// ---- what there is ----

TREE_QUESTION(HasTarget, body.AISystem().GetTarget(true) != nullptr)
TREE_QUESTION(HasEnemy, IsThreatened(body))
TREE_QUESTION(HasAIPattern, body.AISystem().HasAIPattern())
TREE_QUESTION(HasUserCommand, body.ControlSystem().HasUserCommand())
TREE_QUESTION(ShouldWaitForFoes, WaitsForFoes(body))
TREE_QUESTION(IsControlActor, body.IsControlled())
TREE_QUESTION(IsAnchor, body.HasGroup() && body.Group().Anchor() == &body)
TREE_QUESTION(IsSlave, SummonSlave::MasterOf(body) != nullptr)
TREE_QUESTION(IsInMovingCC, body.ActionSystem().IsInMovingCC())
TREE_QUESTION(IsStay, body.AnimationSystem().NextState() == AnimationStateType::None &&
                          (AnimationStateUtility::IsStayState(body.AnimationSystem().CurState()) ||
                           AnimationStateUtility::IsMovingState(body.AnimationSystem().CurState())))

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

struct HasCondition : TreeTask {
    ActorConditionType type = ActorConditionType::None;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.ConditionSystem().Has(type)); }
};
TREE_TASK(HasCondition, type)

struct HasTargetCondition : TreeTask {
    ActorConditionType type = ActorConditionType::None;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const IActor* target = body.AISystem().GetTarget(true);
        return Said(target && target->ConditionSystem().Has(type));
    }
};
TREE_TASK(HasTargetCondition, type)

struct HasGroupAI : TreeTask {
    ActorGroup::AIType type = ActorGroup::AIType::Idle;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.HasGroup() && body.Group().HasGroupAI(type)); }
};
TREE_TASK(HasGroupAI, type)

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

/// For whom he can begin a skill now; null: nobody. No chest is worth a great one.
IActor* TargetIfReady(IActor& body, const Skill& skill) {
    if (!body.ActionSystem().CanExecute(skill.NextAnimation(), false)) return nullptr;
    IActor* target = AIUtil::GetTargetOfSkill(body, skill);
    if (target && skill.IsUltimateSlot() && ActorTypeUtil::IsNonCharacterType(target->ActorType)) return nullptr;
    return target && AIUtil::CanUseSkillByKeepPoint(body, skill.NextAnimation(), target) ? target : nullptr;
}

TREE_QUESTION(HasReadySkill, std::ranges::any_of(body.SkillSystem().ControllSkills(),
                                                 [&body](const Skill* skill) { return TargetIfReady(body, *skill) != nullptr; }))

/// What small skills leave of his mana once his great one waits for nothing else. In a long fight it would never come again.
float ManaForGreatSkill(const IActor& body) {
    Skill* great = body.SkillSystem().UltimateSkill();
    return great && great->Level() > 0 && great->CoolDownGauge() >= 1 && great->CanUseByAi() ? great->Data().mpCost : 0;
}

/// Picks a skill that is ready and somebody for it; one that has been begun goes on first.
struct CheckSkillAndTargetByRand : TreeTask {
    String selectSkillType = "$skill", actionTarget = "$actionTarget";  // both are written
    float greatInNeed = 1;  // his great skill waits until one of his group has no more than this share of his health
    static const engine::RecordType Type;
    bool WritesVariables() const override { return true; }
    TaskStatus Update(IActor& body, float) override {
        ready.clear();
        const float left = body.CurMp() - ManaForGreatSkill(body);
        for (Skill* skill : body.SkillSystem().ControllSkills()) {
            if (greatInNeed < 1 && skill->IsUltimateSlot() && !IsAnybodyInNeed(body)) continue;
            if (!skill->IsUltimateSlot() && skill->GradationTimeLeft() <= 0 && skill->Data().mpCost > std::max(0.0f, left)) continue;
            IActor* target = TargetIfReady(body, *skill);
            if (!target) continue;
            if (skill->IsGradatingCombo()) return Choose(*skill, target);
            ready.emplace_back(skill, target);
        }
        if (ready.empty()) return TaskStatus::Failure;
        const auto& [skill, target] = ready[size_t(BattleRandom::Range(0, int32_t(ready.size())))];
        return Choose(*skill, target);
    }
    bool IsAnybodyInNeed(IActor& body) const {
        return std::ranges::any_of(body.Group().Actors(),
                                   [this](const auto& one) { return one && !one->IsDead() && one->CurHpRatio() <= greatInNeed; });
    }
    TaskStatus Choose(const Skill& skill, IActor* target) {
        variables->actions[selectSkillType.View().substr(1)] = skill.NextAnimation();
        TargetNamed(actionTarget, *variables) = AsActor(target);
        return TaskStatus::Success;
    }
    std::vector<std::pair<Skill*, IActor*>> ready;
};
TREE_TASK(CheckSkillAndTargetByRand, selectSkillType, actionTarget, greatInNeed)

/// Whether an action can begin now, for a target of its own or the one named with it.
struct CanExecuteAction : TreeTask {
    String type, pendingActionTarget;
    bool checkActionTarget = false, byForceRequest = false;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const AnimationStateType state = ActionNamed(type, *variables);
        if (!body.ActionSystem().CanExecute(state, byForceRequest)) return TaskStatus::Failure;
        const Skill* skill = body.SkillSystem().GetBindingSkill(state);
        if (checkActionTarget && !TargetNamed(pendingActionTarget, *variables) && !(skill && AIUtil::GetTargetOfSkill(body, *skill)))
            return TaskStatus::Failure;
        return Said(AIUtil::CanUseSkillByKeepPoint(body, state, nullptr));
    }
};
TREE_TASK(CanExecuteAction, type, pendingActionTarget, checkActionTarget, byForceRequest)

/// Whether that is the present entry of his pattern; "Skill" is any of his skills, whose animation `selectState` then has. Some entries say
/// from where to act.
struct CheckCurrentAIPatternStateType : TreeTask {
    String targetAIPatternType, selectState = "$skill", actionTarget = "$place";  // both are written
    static const engine::RecordType Type;
    bool WritesVariables() const override { return true; }
    TaskStatus Update(IActor& body, float) override {
        ActionTarget& place = TargetNamed(actionTarget, *variables);
        place = {};
        const RaceData_AIPatternStateData* entry = body.AISystem().GetCurrentAIPatternStateData();
        if (!entry || !Names(entry->type)) return TaskStatus::Failure;
        const AnimationStateType state = AIPatternStateTypeUtil::GetAnimStateType(entry->type);
        if (state != AnimationStateType::None) {
            variables->actions[selectState.View().substr(1)] = state;
            place = PlaceFor(body, *entry, state);
        }
        return TaskStatus::Success;
    }
    bool Names(AIPatternStateType type) const {
        if (targetAIPatternType == "Skill") return AIPatternStateTypeUtil::IsSkill(type);
        const char* name = EnumNames(&type)->NameOf(int32_t(type));
        const auto lower = [](unsigned char c) { return std::tolower(c); };
        return name && std::ranges::equal(std::string_view(name), targetAIPatternType.View(), {}, lower, lower);
    }
    static ActionTarget PlaceFor(const IActor& body, const RaceData_AIPatternStateData& entry, AnimationStateType state) {
        if (entry.targetType == -1) return {};
        const Skill* skill = body.SkillSystem().GetBindingSkill(state);
        const IActor* nearest =
            skill ? ActorFinder::FindNearestActorInRange(
                        {.actor = body, .targetType = TargetType(entry.targetType), .primaryTarget = body.AISystem().GetTarget(true)},
                        body.Position(), std::numeric_limits<float>::max())
                  : nullptr;
        if (!nearest) return {};
        const Vec3 way = Normalized((nearest->Position() - body.Position()) * Vec3{1, 0, 1}) * (entry.directionType == 1 ? -1.0f : 1.0f);
        const float share =
            entry.maxNormalizedDist == -1 ? entry.minNormalizedDist : BattleRandom::Range(entry.minNormalizedDist, entry.maxNormalizedDist);
        return {ActionTargetType::Position, {}, body.Position() + way * (AIUtil::ModifyActionRange(skill->GetActionRange()) * share)};
    }
};
TREE_TASK(CheckCurrentAIPatternStateType, targetAIPatternType, selectState, actionTarget)

/// He stands where an enemy's great blow will fall, and has noticed it.
struct ShouldEscape : TreeTask {
    float notices = 0;  // seconds after the mark has appeared
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const Skill* skill = body.SkillSystem().GetBindingSkill(body.AnimationSystem().CurState());
        if (skill && skill->Data().aiMoveType != 0 && body.CurHpRatio() > skill->Data().aiMoveHpRatioIgnoringEscapeMove)
            return TaskStatus::Failure;
        const WarningInfo* danger =
            body.ConditionSystem().CantCommandActorByConditions() ? nullptr : WarningInfoUtil::FindDanger(body, body.Position());
        return Said(danger && (danger->arg->duration - danger->duration >= notices || IsShown(body)));
    }
    /// Who leads by hand stands beside the marks, or is on his way out: his friends look to him.
    static bool IsShown(IActor& body) {
        const IActor* leader = body.HasGroup() ? body.Group().ControlActor() : nullptr;
        if (!leader || leader == &body || leader->IsDead() || ModeOf(body) != AutoBattleModeType::Manual) return false;
        const UserCommand* order = leader->ControlSystem().GetCommand();
        const bool walks = order && order->type != UserCommand::Kind::Wait;
        return !WarningInfoUtil::FindDanger(*leader, walks ? order->pos : leader->Position());
    }
};
TREE_TASK(ShouldEscape, notices)

/// Also before he has noticed it.
TREE_QUESTION(IsUnderMark, WarningInfoUtil::FindDanger(body, body.Position()) != nullptr)

bool IsFreeOfMarks(const IActor* target, const IActor& butOf) {
    return target && !WarningInfoUtil::FindDanger(*target, target->Position(), &butOf);
}
/// No other's great blow is about to fall where his target stands.
TREE_QUESTION(IsTargetFreeOfMarks, IsFreeOfMarks(body.AISystem().GetTarget(true), body))

/// Hurt, and by now too weak for his tactics.
struct ShouldFallback : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        return Said(sense.WasHurt(body) && !GameModeUtility::IsFlagPvp(Stage::CurrentMode().Type) && body.AISystem().CanFallback());
    }
    HurtSense sense;
};
TREE_TASK(ShouldFallback)

TREE_QUESTION(ShouldAssemble, body.HasGroup() && body.Group().HasGroupAI(ActorGroup::AIType::Assemble) && body.Group().Anchor() != &body)

struct ShouldMoveBySkillAI : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const Skill* skill = body.SkillSystem().GetBindingSkill(body.AnimationSystem().CurState());
        return Said(skill && skill->Data().aiMoveType != 0 && !body.IsControlled() &&
                    !body.ConditionSystem().CantCommandActorByConditions());
    }
};
TREE_TASK(ShouldMoveBySkillAI)

/// Those who aren't led by hand keep their place beside who leads them, unless there is somebody to fight or a post to hold.
struct ShouldFollowController : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const IActor* leader = body.HasGroup() ? body.Group().ControlActor() : nullptr;
        if (!leader || leader == &body || leader->IsDead()) return TaskStatus::Failure;
        if (ModeOf(body) != AutoBattleModeType::Manual && !leader->ControlSystem().HasMoveCommand()) return TaskStatus::Failure;
        const GameModeType mode = Stage::CurrentMode().Type;
        const StageLayout* layout = Layout();
        if (mode == GameModeType::Escort || mode == GameModeType::Defense || (layout && layout->HasKeepPointMode()))
            return TaskStatus::Failure;
        const AIOption* formation = body.Group().GetGroupAIOption(AIOptionType::Group_FormationType);
        if (formation && FormationTypeUtil::Convert(formation) == FormationType::None) return TaskStatus::Failure;
        return Said(!body.ConditionSystem().CantCommandActorByConditions() && !body.AISystem().ForbidTargeting() &&
                    !body.AISystem().GetTarget(true) && !body.AISystem().HasReservedAction(true, false));
    }
};
TREE_TASK(ShouldFollowController)

struct ShouldMoveToNextWave : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        return Said(Stage::CurrentMode().SupportAutoMoveToNextWave() && ModeOf(body) != AutoBattleModeType::Manual && !IsBusy(body) &&
                    AIUtil::CanMoveToNextWave(body) && AIUtil::GetWayOn(body));
    }
};
TREE_TASK(ShouldMoveToNextWave)

/// At the Ring of Lamps. The player's own hero goes where he is led.
struct ShouldMoveToCapturePoint : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        constexpr float Inside = 0.1f;
        const StageLayout* layout = Stage::CurrentMode().Type == GameModeType::Dominion ? Layout() : nullptr;
        const CapturePoint* point = layout ? layout->GetNearestCapturePoint(body.Position()) : nullptr;
        return Said(point && MathHelper::Distance2D(point->Object().Position(), body.Position()) > point->range - Inside && !IsBusy(body) &&
                    ModeOf(body) != AutoBattleModeType::Manual);
    }
};
TREE_TASK(ShouldMoveToCapturePoint)

/// Whoever he means is so near.
struct IsTargetWithin : TreeTask {
    float range = 0;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const IActor* target = body.AISystem().GetTarget(true);
        return Said(target && !IsFurther(body, target, std::max(range, body.ActionSystem().DefaultAttackRange())));
    }
};
TREE_TASK(IsTargetWithin, range)

TREE_QUESTION(ShouldMoveToMaster, SummonSlave::MasterOf(body) && !body.ActionSystem().IsInMovingCC() &&
                                      !body.ActionSystem().IsInActionMove() && !body.AISystem().GetTarget(true) && body.MoveSpeed() > 0)

/// He walks the way that his stage has given him, until he notices somebody.
struct ShouldMoveToWayPoint : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        Vec3 next;
        return Said(body.AISystem().UpdateWayPoint(next) && !IsBusy(body) && !body.AISystem().GetTarget(true));
    }
};
TREE_TASK(ShouldMoveToWayPoint)

/// Whoever he means would fall by so many plain blows of his, and who leads by hand stands before him: those are the player's, unless he
/// only watches, or takes long. Friends who are told to take their own leave him only whom he strikes.
struct IsTargetLeftToLeader : TreeTask {
    float blows = 1, range = 2.5f;  // range: from the leader to the target
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const IActor *target = body.AISystem().GetTarget(true), *leader = body.HasGroup() ? body.Group().ControlActor() : nullptr;
        const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
        if (!target || !leader || leader == &body || leader->IsDead() || !rules || IsFurther(*leader, target, range))
            return TaskStatus::Failure;
        if (body.Group().TakesTheirOwn() && leader->AISystem().GetTarget(true) != target) return TaskStatus::Failure;
        const ActorParameterBase& own = body.Parameter();
        const auto blow = float(rules->CalcAttack(own, own.DamageType(), false, true, true, 0, nullptr));
        if (float(target->CurHp()) >= blows * blow) {
            left = nullptr;
            return TaskStatus::Failure;
        }
        return Said(!IsOutOfPatience(*leader, *target, body.AISystem().RunningTime()));
    }

private:
    /// The leader has stood there for a while, and strikes nobody; or he strikes so softly that his friends would stand about for ever.
    /// Whom they have left to him for so long they don't leave to him again.
    bool IsOutOfPatience(const IActor& leader, const IActor& target, float now) {
        constexpr float Patience = 4, LongEnough = 8, Glance = 1.5f;
        const bool isIdle = !leader.AISystem().GetTarget(true) && !leader.ActionSystem().IsMoving();
        const float since = now - std::exchange(lookedAt, now);
        const bool didOther = since < 0 || since > Glance;
        if (!isIdle || didOther) busyAt = now;
        if (didOther && left.Get() != &target) leftAt = now;
        left = &target;
        return now - busyAt > Patience || now - leftAt > LongEnough;
    }
    Ref<const IActor> left;
    float lookedAt = 0, busyAt = 0, leftAt = 0;
};
TREE_TASK(IsTargetLeftToLeader, blows, range)

// ---- too far from where he belongs ----

struct IsOverDistWithAnchor : TreeTask {
    float checkDist = 0;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override { return Said(body.HasGroup() && IsFurther(body, body.Group().Anchor(), checkDist)); }
};
TREE_TASK(IsOverDistWithAnchor, checkDist)

struct IsOverDistWithControlActor : TreeTask {
    float checkDist = 0;
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        // Allies in a live battle fight with all they have: nobody has a button for their skills.
        const bool isLed = body.TeamFlag == TeamFlagType::Red && body.HasGroup() && !body.Group().HasJoined();
        return Said(isLed && IsFurther(body, body.Group().ControlActor(), checkDist));
    }
};
TREE_TASK(IsOverDistWithControlActor, checkDist)

/// From the point that his group was told to hold.
struct IsOverDistWithKeepPoint : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        constexpr float There = 0.15f;
        if (!body.CheckKeepPointDelay()) return TaskStatus::Failure;
        const ActorGroup& group = body.Group();
        return Said(!group.IsInKeepRange(body.Position()) ||
                    (MathHelper::Distance2D(body.Position(), group.GetKeepPos()) > There && !IsThreatened(body)));
    }
};
TREE_TASK(IsOverDistWithKeepPoint)

/// The one whom the heroes bring somewhere goes on, or waits for them with nobody left to fight.
struct IsOverDistWithEscortTarget : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        if (body.TeamFlag != TeamFlagType::Red || body.HasTag(EscortTargetActor)) return TaskStatus::Failure;
        const IActor* escort = ActorManager::Instance().FindActorByTag(EscortTargetActor);
        return Said(escort && (!IsThreatened(body) || (body.CheckFollowTargetDelay() && escort->ActionSystem().IsMoving())));
    }
};
TREE_TASK(IsOverDistWithEscortTarget)

/// Who defends something has left his post, or has nobody to leave it for; who is to take it hasn't come near enough.
struct IsOverDistWithDefenseTarget : TreeTask {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        const StageLayout* layout = Layout();
        if (!layout || body.ActorType == ActorType::Tower) return TaskStatus::Failure;
        const bool defends = body.TeamFlag == TeamFlagType::Red, isGuest = body.HasTag(BreakIntoActor);
        if (layout->HasKeepPointMode()) return Said(defends && !isGuest && !SummonSlave::MasterOf(body) && !IsThreatened(body));
        if (Stage::CurrentMode().Type != GameModeType::Defense) return TaskStatus::Failure;
        if (defends ? body.ActorType != ActorType::Hero || isGuest
                    : AITargetTacticsType(body.AITargetTactics) == AITargetTacticsType::DefenseTarget)
            return TaskStatus::Failure;
        const WayPoint* post = defends ? layout->GetFriendCommonDefensePoint() : layout->GetEnemyCommonDefensePoint();
        if (!post && defends) post = layout->GetFormationDefensePoint(body);
        if (!post) return TaskStatus::Failure;
        const Vec3 place = post->Object().Position();
        if (defends && !IsThreatened(body)) return TaskStatus::Success;
        if (!body.CheckFollowTargetDelay()) return TaskStatus::Failure;
        const IActor* nearest = defends ? body.AISystem().GetNearestTarget(place) : nullptr;
        return Said((nearest && MathHelper::ActorDistanceWithRadius(place, *nearest) > post->defenseMode_KeepRange) ||
                    MathHelper::Distance2D(body.Position(), place) > post->defenseMode_KeepRange);
    }
};
TREE_TASK(IsOverDistWithDefenseTarget)

}  // namespace
}  // namespace game
