#include <algorithm>
#include <limits>

#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/mind/PathFinder.h"
#include "battle/rules/mind/TreeTools.h"
#include "battle/rules/mind/WarningInfoUtil.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"

// Where minds go.

namespace game {
namespace {

using State = AnimationStateType;
using Utility = AnimationStateUtility;

constexpr float There = 0.15f;

Vec3 Flat(Vec3 v) { return v * Vec3{1, 0, 1}; }
Vec3 FlatWay(Vec3 from, Vec3 to, Vec3 otherwise) {
    const Vec3 way = Flat(to - from);
    return Length(way) > 0 ? Normalized(way) : Normalized(Flat(otherwise));
}
TaskStatus StatusOf(MoveResult result) {
    return result == MoveResult::Success ? TaskStatus::Running : result == MoveResult::Arrived ? TaskStatus::Success : TaskStatus::Failure;
}
bool IsTurning(const IActor& actor) {
    const auto* character = dynamic_cast<const Character*>(&actor);
    return character && character->IsDoingLookAt();
}

/// A task that leaves nobody walking towards a point that it chose.
struct Walk : TreeTask {
    void Start(IActor&) override { executed = false; }
    void End(IActor& body) override { Halt(body); }

protected:
    MoveResult Go(IActor& body, Vec3 to, MoveType type) {
        const MoveResult result = body.ActionSystem().MoveTo(to, type, false);
        executed |= result == MoveResult::Success;
        return result;
    }
    void Halt(IActor& body) {
        if (std::exchange(executed, false) && body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
    }
    bool executed = false;
};

// ---- towards somebody ----

/// Follows somebody at a distance, behind him or ahead.
struct MoveToTarget : Walk {
    String target;
    bool frontAdvance = false;
    float minFollowRange = 1, maxFollowRange = 3;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr float Angles[] = {0, 20, -20, 30, -30, 40, -40, 50, -50, 60};
        Walk::Start(body);
        place = body.Position();
        untilNext = rest = 0;
        angle = Angles[BattleRandom::Range(0, int32_t(std::size(Angles)))];
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float BetweenChoices = 0.3f, LeastSpread = 1.5f, Ahead = 10;
        const IActor* leader = TargetNamed(target, *variables).target.Get();
        if (!leader || leader->IsDead() || leader == &body) return TaskStatus::Failure;
        if (rest > 0) {
            rest -= seconds;
            return TaskStatus::Running;
        }
        if ((untilNext -= seconds) <= 0) {
            untilNext = BetweenChoices;
            const float away = (minFollowRange + std::max(minFollowRange + LeastSpread, maxFollowRange)) * 0.5f;
            const Vec3 side = MathHelper::RotateVector(leader->Forward() * (frontAdvance ? 1.0f : -1.0f), angle);
            NavPathStatus status;
            const Vec3 reached =
                PathFinder::SamplePositionWithPathValidation(body.Position(), leader->Position() + side * away, 10, &status);
            place = status == NavPathStatus::Complete ? reached : body.Position();
        }
        if (MathHelper::Distance2D(body.Position(), place) > There) {
            Go(body, place, MoveType::Follow);
            return TaskStatus::Running;
        }
        if (leader->ActionSystem().IsMoving()) return TaskStatus::Running;
        Halt(body);
        body.LookAt(leader->Position() + leader->Forward() * Ahead, false);
        rest = BattleRandom::Range(0.6f, 0.8f);
        return TaskStatus::Running;
    }
    Vec3 place;
    float untilNext = 0, rest = 0, angle = 0;
};
TREE_TASK(MoveToTarget, target, frontAdvance, minFollowRange, maxFollowRange)

/// Goes until the target can be reached with an action.
struct MoveToActionTarget : Walk {
    String type, actionTarget = "$actionTarget";
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        elapsed = 0;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float GivesUp = 5, Inside = 0.9f, Stands = 0.7f;
        const ActionTarget& aim = TargetNamed(actionTarget, *variables);
        const IActor* target = aim.target.Get();
        if (aim.type == ActionTargetType::Position || aim.type == ActionTargetType::Direction) return TaskStatus::Success;  // from here
        if (!target || target->IsDead() || (elapsed += seconds) > GivesUp) return TaskStatus::Failure;
        if (target == &body) return TaskStatus::Success;
        const State action = ActionNamed(type, *variables);
        const RuntimeActionData* data = body.ActionSystem().ActionData();
        // The next blow of a row may reach less far than the first.
        const float range = Utility::IsAttackState(action) ? body.ActionSystem().DefaultAttackRange()
                            : data                         ? data->GetMaxActionRange(action)
                                                           : 0;
        if (range <= 0) return TaskStatus::Success;  // works from anywhere
        if (MathHelper::ActorDistanceWithRadius(body.Position(), *target) <= range * Inside) {
            Halt(body);
            return TaskStatus::Success;
        }
        const Vec3 way = FlatWay(target->Position(), body.Position(), body.Forward() * -1.0f);
        Go(body, target->Position() + way * (target->Radius() + range * Stands), MoveType::Normal);
        return TaskStatus::Running;
    }
    float elapsed = 0;
};
TREE_TASK(MoveToActionTarget, type, actionTarget)

/// To his place beside somebody, and then he looks where that one looks.
template <class Task>
TaskStatus KeepPlace(Task& task, IActor& body, const IActor& leader, Vec3 place) {
    if (MathHelper::Distance2D(body.Position(), place) > There) {
        task.Go(body, place, MoveType::Formation);
        return TaskStatus::Running;
    }
    if (leader.ActionSystem().IsMoving()) return TaskStatus::Running;
    task.Halt(body);
    if (!IsTurning(leader)) body.LookAt(body.Position() + leader.Forward() * 2.0f, false);
    return TaskStatus::Running;
}

struct MoveToController : Walk {
    static const engine::RecordType Type;
    using Walk::Go, Walk::Halt;
    TaskStatus Update(IActor& body, float) override {
        const IActor* leader = body.HasGroup() ? body.Group().ControlActor() : nullptr;
        if (!leader || leader == &body || body.AISystem().GetTarget(true) || body.AISystem().HasReservedAction(true, false))
            return TaskStatus::Failure;
        if (Stage::CurrentMode().GetAutoBattleModeOfActor(body) != AutoBattleModeType::Manual && !leader->ControlSystem().HasMoveCommand())
            return TaskStatus::Failure;
        return KeepPlace(*this, body, *leader, body.AISystem().GetFormationPosition(false));
    }
};
TREE_TASK(MoveToController)

/// The company goes on to where the next ones will come from, who leads it ahead.
struct MoveToNextWave : Walk {
    static const engine::RecordType Type;
    using Walk::Go, Walk::Halt;
    TaskStatus Update(IActor& body, float) override {
        const Stage* stage = Stage::Instance();
        const std::optional<Vec3> goal = stage ? stage->NextWavePosition(body.Position()) : std::nullopt;
        if (!goal || ActorManager::Instance().HasEnemy(body) || !CanBeLed(body)) return TaskStatus::Failure;
        const IActor* anchor = body.HasGroup() ? body.Group().Anchor() : nullptr;
        if (anchor && anchor != &body) return KeepPlace(*this, body, *anchor, body.AISystem().GetFormationPosition(false));
        const Vec3 to = PathFinder::SamplePosition(*goal, 5);
        return body.ActionSystem().IsAt(to) ? TaskStatus::Success : StatusOf(Go(body, to, MoveType::Formation));
    }
};
TREE_TASK(MoveToNextWave)

struct MoveToKeepPoint : Walk {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        return StatusOf(Go(body, PathFinder::SamplePosition(body.Group().KeepPos, 3), MoveType::Normal));
    }
};
TREE_TASK(MoveToKeepPoint)

// ---- out of the way, around, about ----

/// Shifts his ground around whom he fights, with pauses.
struct MoveByAround : Walk {
    String minTimeoutSec = "0", maxTimeoutSec = "0";  // both -1: until it fails
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr float Unit = 0.5f;
        Walk::Start(body);
        const float min = NumberNamed(minTimeoutSec, *variables, 0), max = NumberNamed(maxTimeoutSec, *variables, 0);
        endless = min == -1 && max == -1;
        left = endless ? 0 : std::max(Unit, MathHelper::BattleRandomAsUnit(min, max, Unit));
        turn = float(BattleRandom::Range(25, 50));
        pause = 0;
        place.reset();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const IActor* target = body.AISystem().GetTarget(true);
        if (!target || body.MoveSpeed() <= 0) return TaskStatus::Failure;
        if (!endless && (left -= seconds) < 0) return TaskStatus::Success;
        if (pause > 0) {
            pause -= seconds;
            body.LookAt(target->Position(), false);
            return TaskStatus::Running;
        }
        if (!place) place = Around(body, *target);
        const bool isMeant = target->AISystem().GetTarget(true) == &body && body.AISystem().GetFriendCount() > 0;
        if (!isMeant && MathHelper::Distance2D(body.Position(), *place) > There && Go(body, *place, MoveType::Follow) != MoveResult::Fail)
            return TaskStatus::Running;
        Halt(body);
        body.LookAt(target->Position(), false);
        place.reset();
        pause = BattleRandom::Range(1.0f, 1.5f);
        return TaskStatus::Running;
    }
    Vec3 Around(const IActor& body, const IActor& enemy) const {
        const float touching = enemy.Radius() + body.Radius();
        const float reach = AIUtil::ModifyActionRange(body.ActionSystem().DefaultAttackRange()) + enemy.Radius();
        const float far = std::max(reach, touching + 1), away = touching + (far - touching) * 0.7f;
        const Vec3 way = MathHelper::RotateVector(FlatWay(enemy.Position(), body.Position(), body.Forward() * -1.0f), turn);
        return AIUtil::GetNotOverlappedPos(body, body.Position(), enemy.Position(), way, away, turn, turn);
    }
    float left = 0, turn = 0, pause = 0;
    bool endless = false;
    std::optional<Vec3> place;
};
TREE_TASK(MoveByAround, minTimeoutSec, maxTimeoutSec)

struct MoveByWander : Walk {
    float range = 3;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        place = PathFinder::GetRandomPosition(body.Position(), range);
    }
    TaskStatus Update(IActor& body, float) override { return StatusOf(Go(body, place, MoveType::Normal)); }
    Vec3 place;
};
TREE_TASK(MoveByWander, range)

/// Out from under a great blow that an enemy has announced.
struct MoveByEscape : Walk {
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr float Longest = 5;
        Walk::Start(body);
        left = Longest;
        place.reset();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const WarningInfo* danger = WarningInfoUtil::FindDanger(body, body.Position());
        if ((left -= seconds) <= 0 || (!danger && !place)) return TaskStatus::Success;
        if (!place) place = Safe(body, *danger);
        if (Go(body, *place, MoveType::Normal) != MoveResult::Success) place.reset();
        return TaskStatus::Running;
    }
    /// The nearest spot that no mark covers, straight away from its middle before to the sides.
    static Vec3 Safe(const IActor& body, const WarningInfo& danger) {
        constexpr float Turn = 45, Step = 2;
        const Vec3 from = body.Position(), away = FlatWay(WarningInfoUtil::GetCenterPoint(danger), from, {0, 0, 1});
        const float range = std::max(Step, std::max(danger.radius, danger.length));
        for (float distance = Step; distance < range + Step; distance += Step)
            for (const float angle : {0.0f, Turn, -Turn, 2 * Turn, -2 * Turn, 3 * Turn, -3 * Turn}) {
                NavPathStatus status;
                const Vec3 to = from + MathHelper::RotateVector(away, angle) * std::min(distance, range);
                const Vec3 reached = PathFinder::SamplePositionWithPathValidation(from, to, 1, &status);
                if (status != NavPathStatus::Invalid && !WarningInfoUtil::FindDanger(body, reached)) return reached;
            }
        return PathFinder::SamplePositionWithPathValidation(from, from + away * range, range);
    }
    float left = 0;
    std::optional<Vec3> place;
};
TREE_TASK(MoveByEscape)

/// To the point where the player called them together.
struct MoveByAssemble : Walk {
    float assembleRange = 1, waitDelay = 3;  // seconds there, unless somebody strikes
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        const std::optional<Vec3> called = body.Group().AssemblePos;
        place = PathFinder::GetRandomPositionInCircle(called.value_or(body.AISystem().GetFormationPosition(true)), assembleRange);
        waited = 0;
        arrived = done = false;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float Close = 0.5f;
        if (!body.Group().Anchor() || !CanBeLed(body)) return TaskStatus::Failure;
        if (arrived) {
            done = (waited += seconds) >= waitDelay || sense.WasHurt(body);
            return done ? TaskStatus::Success : TaskStatus::Running;
        }
        if (MathHelper::Distance2D(body.Position(), place) > Close && Go(body, place, MoveType::Normal) != MoveResult::Arrived) {
            body.AISystem().ResetTarget(true);
            return TaskStatus::Running;
        }
        arrived = true;
        sense.Reset(body);
        Halt(body);
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        Walk::End(body);
        if (body.HasGroup() && (done || !body.Group().AssembleUntilSuccess)) body.Group().RemoveGroupAI(ActorGroup::AIType::Assemble);
    }
    Vec3 place;
    float waited = 0;
    bool arrived = false, done = false;
    HurtSense sense;
};
TREE_TASK(MoveByAssemble, assembleRange, waitDelay)

/// To a friend's side, where the fewest enemies are.
struct MoveByFallback : Walk {
    float fallbackTimeout = 5, waitDelay = 2;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        elapsed = 0;
        waits = spoke = false;
        friendly = nullptr;
        int fewest = std::numeric_limits<int>::max();
        const auto enemies = [&](Vec3 around) { return int(ActorFinder::FindActorsInRange({.actor = body}, around, 2).size()); };
        for (IActor* other : ActorFinder::FindActorsInRange({.actor = body, .targetType = TargetType::Friend, .flag = ActorFinder::None},
                                                            body.Position(), std::numeric_limits<float>::max()))
            if (const int count = enemies(other->Position()); count < fewest) {
                fewest = count;
                friendly = other;
            }
        if (!friendly) return;
        fewest = std::numeric_limits<int>::max();
        for (float angle = 0; angle < 360; angle += 30) {
            const Vec3 beside = MathHelper::RotateVector({0, 0, 1}, angle) * 2.0f;
            if (const int count = enemies(friendly->Position() + beside); count < fewest) {
                fewest = count;
                side = beside;
            }
        }
    }
    TaskStatus Update(IActor& body, float seconds) override {
        if (!friendly || !CanBeLed(body)) return TaskStatus::Failure;
        elapsed += seconds;
        if (waits) return elapsed >= waitDelay || sense.WasHurt(body) ? TaskStatus::Success : TaskStatus::Running;
        if (!std::exchange(spoke, true) && body.TeamFlag == TeamFlagType::Red) body.Events().Said(body, "code.fallbackmove.1");
        const Vec3 to = PathFinder::SamplePositionWithPathValidation(friendly->Position(), friendly->Position() + side, 2);
        if (elapsed < fallbackTimeout && Go(body, to, MoveType::Normal) != MoveResult::Arrived) return TaskStatus::Running;
        waits = true;
        elapsed = 0;
        sense.Reset(body);
        Halt(body);
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        Walk::End(body);
        body.AISystem().SetFallbackDelay();
    }
    Ref<IActor> friendly;
    Vec3 side;
    float elapsed = 0;
    bool waits = false, spoke = false;
    HurtSense sense;
};
TREE_TASK(MoveByFallback, fallbackTimeout, waitDelay)

/// Some skills go on while he walks: after his enemy, or away from him.
struct MoveBySkillAI : Walk {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        enum Kind { None, Attack, Escape, MoveToSelf, MoveToFriend };
        constexpr float LeastReach = 2.5f;
        const State state = body.AnimationSystem().CurState();
        const Skill* skill = body.SkillSystem().GetBindingSkill(state);
        if (body.IsControlled()) return TaskStatus::Failure;
        if (!skill) return Said(executed);
        const int32_t kind = skill->Data().aiMoveType;
        if (kind == None || kind == MoveToSelf) return TaskStatus::Success;
        const TargetType whom = kind == MoveToFriend ? TargetType::Friend : TargetType::Enemy;
        const IActor* target =
            ActorFinder::FindNearestActorInRange({.actor = body, .targetType = whom}, body.Position(), std::numeric_limits<float>::max());
        if (!target) return TaskStatus::Running;
        const Vec3 from = body.Position(), away = FlatWay(target->Position(), from, target->Forward());
        if (kind == Escape) {
            Go(body, PathFinder::SamplePositionWithPathValidation(from, from + away * body.MoveSpeed(), body.MoveSpeed()),
               MoveType::Normal);
            return TaskStatus::Running;
        }
        const RuntimeActionData* data = body.ActionSystem().ActionData();
        const float reach = std::max(LeastReach, data ? data->GetMaxActionRange(state) : 0);
        if (MathHelper::Distance2D(from, target->Position()) > reach)
            Go(body, PathFinder::SamplePosition(target->Position() + away * (reach * 0.5f), 2), MoveType::Normal);
        return TaskStatus::Running;
    }
};
TREE_TASK(MoveBySkillAI)

}  // namespace
}  // namespace game
