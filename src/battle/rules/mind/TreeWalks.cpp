/*
 * Walking tasks for a mind's behaviour tree: following, closing in for an action, keeping
 * formation, holding posts, bringing somebody along, dodging marks, gathering and falling back.
 * Start picks or clears the goal, Update is called with the seconds gone by and answers Running,
 * Success or Failure, and End cleans up. Tasks that walk derive from Walk and move the actor
 * through Go and Halt, which share the flag `executed`; a Start or End that overrides Walk's
 * therefore has to call it first. Goals are mostly put on walkable ground by PathFinder or
 * FreePlace before they are walked to. Several Ends also set a delay or drop a group order, which
 * decides how soon the tree's questions send the actor off again.
 */
#include <algorithm>
#include <limits>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/FreePlace.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/mind/AIUtil.h"
#include "battle/rules/mind/TreeTools.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/WarningInfoUtil.h"
#include "battle/rules/stage/ActorPoints.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageLayout.h"

// Where minds go.

namespace game {
// Only a Character can be in the middle of a turn, so any other kind of actor answers false.
bool IsTurning(const IActor& actor) {
    const auto* character = dynamic_cast<const Character*>(&actor);
    return character && character->IsDoingLookAt();
}

namespace {

using State = AnimationStateType;
using Utility = AnimationStateUtility;

// How near to a place counts as being there. Demanding the exact spot could keep a walker
// correcting his position without end.
constexpr float There = 0.15f;

Vec3 Flat(Vec3 v) { return v * Vec3{1, 0, 1}; }
// Direction on the ground from one point to the other. Two points that differ only in height, such
// as (1,0,1) and (1,5,1), leave no length to normalize, so `otherwise` decides then.
Vec3 FlatWay(Vec3 from, Vec3 to, Vec3 otherwise) {
    const Vec3 way = Flat(to - from);
    return Length(way) > 0 ? Normalized(way) : Normalized(Flat(otherwise));
}

/// A step further on that way he would stand where a great blow is about to fall.
bool IsMarkAhead(const IActor& body, Vec3 to) {
    constexpr float Step = 1.2f;
    // Looks a fixed 1.2 ahead, even if `to` is nearer than that. If he already stands on it, the
    // step goes where he faces.
    return WarningInfoUtil::FindDanger(body, body.Position() + FlatWay(body.Position(), to, body.Forward()) * Step) != nullptr;
}
// A walk that was accepted is still under way, so the Success of a move is Running for the tree;
// only Arrived ends the task well.
TaskStatus StatusOf(MoveResult result) {
    return result == MoveResult::Success ? TaskStatus::Running : result == MoveResult::Arrived ? TaskStatus::Success : TaskStatus::Failure;
}

/// A task that leaves nobody walking towards a point that it chose.
struct Walk : TreeTask {
    void Start(IActor&) override { executed = false; }
    // Runs however the task ends, so a task that is broken off halfway leaves no walk behind.
    void End(IActor& body) override { Halt(body); }

protected:
    MoveResult Go(IActor& body, Vec3 to, MoveType type) {
        const MoveResult result = body.ActionSystem().MoveTo(to, type, false);
        // Stays set once a walk has begun, even if a later call answers Arrived or fails;
        // otherwise Halt would forget a walk that it has to stop.
        executed |= result == MoveResult::Success;
        return result;
    }
    void Halt(IActor& body) {
        // Stops only a walk that this task began, not one from elsewhere. The flag is cleared in
        // any case, so a second Halt does nothing until Go succeeds again.
        if (std::exchange(executed, false) && body.ActionSystem().IsMoving()) body.ActionSystem().Stop();
    }
    bool executed = false;
};

// ---- towards somebody ----

/// Follows somebody at a distance, behind him or ahead.
struct MoveToTarget : Walk {
    // Where he looks while he rests: at the leader, the way the leader looks, or away from the
    // leader.
    enum class LookType : int32_t { LookTarget, LookTargetForward, LookTargetInverse };
    String target, frontAdvance = "0";
    float minFollowRange = 1, maxFollowRange = 3;
    LookType lookType = LookType::LookTargetForward;
    bool stopInRange = false;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        // One angle is drawn per start and kept, so several followers of the same leader tend to
        // spread out instead of heading for one spot.
        constexpr float Angles[] = {0, 20, -20, 30, -30, 40, -40, 50, -50, 60};
        Walk::Start(body);
        place = body.Position();
        // Zero makes the first Update choose a place at once.
        untilNext = rest = 0;
        angle = Angles[BattleRandom::Range(0, int32_t(std::size(Angles)))];
    }
    // Never answers Success: he follows until the leader is gone, dead or himself, or until the
    // tree breaks the task off.
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float BetweenChoices = 0.3f, LeastSpread = 1.5f;
        const IActor* leader = TargetNamed(target, *variables).target.Get();
        if (!leader || leader->IsDead() || leader == &body) return TaskStatus::Failure;
        // While he rests, neither distance nor place is looked at, so he sets out again only after
        // the rest has run out.
        if (rest > 0) {
            rest -= seconds;
            return TaskStatus::Running;
        }
        // Keeps the band at least 1.5 wide. With 1 and 3 it stays 1 to 3 and he aims for the
        // middle, 2 from the leader; with 1 and 2 the far end becomes 2.5 and he aims for 1.75.
        const float furthest = std::max(minFollowRange + LeastSpread, maxFollowRange);
        const float distance = MathHelper::Distance2D(body.Position(), leader->Position());
        // With `stopInRange`, anywhere inside the band is good enough and he goes straight to
        // resting. Without it he seeks his exact place every time.
        if (!stopInRange || distance <= minFollowRange || distance >= furthest) {
            if ((untilNext -= seconds) <= 0) {
                untilNext = BetweenChoices;
                const bool ahead = NumberNamed(frontAdvance, *variables, 0) != 0;
                const Vec3 side = MathHelper::RotateVector(leader->Forward() * (ahead ? 1.0f : -1.0f), angle);
                const Vec3 wanted = leader->Position() + side * ((minFollowRange + furthest) * 0.5f);
                NavPathStatus status;
                const Vec3 reached = PathFinder::SamplePositionWithPathValidation(body.Position(), wanted, 10, &status);
                // Without a complete path his own position becomes the place. He then counts as
                // arrived and tries again at a later choice, instead of running against an
                // obstacle.
                place = status == NavPathStatus::Complete ? reached : body.Position();
            }
            if (MathHelper::Distance2D(body.Position(), place) > There) {
                Go(body, place, MoveType::Follow);
                return TaskStatus::Running;
            }
            // The leader is still under way, so he doesn't settle down to rest; the next choice
            // will lead him on.
            if (leader->ActionSystem().IsMoving()) return TaskStatus::Running;
        }
        Halt(body);
        body.LookAt(LookPos(body, *leader), false);
        rest = BattleRandom::Range(0.6f, 0.8f);
        return TaskStatus::Running;
    }
    Vec3 LookPos(const IActor& body, const IActor& leader) const {
        constexpr float Far = 10;
        if (lookType == LookType::LookTarget) return leader.Position();
        // A point far ahead of the leader makes both look in nearly the same direction, although
        // they stand apart.
        if (lookType == LookType::LookTargetForward) return leader.Position() + leader.Forward() * Far;
        return body.Position() + FlatWay(leader.Position(), body.Position(), body.Forward()) * Far;
    }
    Vec3 place;
    float untilNext = 0, rest = 0, angle = 0;
};
RECORD_ENUM_NAMED(MoveToTarget::LookType, "MoveToTarget.LookType", LookTarget, LookTargetForward, LookTargetInverse)
TREE_TASK(MoveToTarget, target, frontAdvance, minFollowRange, maxFollowRange, lookType, stopInRange)

/// Goes until the target can be reached with an action: whoever is led by hand straight at him, all others to a spot around him that
/// nobody has taken.
struct MoveToActionTarget : Walk {
    String type, actionTarget = "$actionTarget";
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        elapsed = 0;
        stands = false;
        // `chosenAt` outlives a start, so that restarts can't force new choices. If the running
        // time has gone back since then, the difference would be negative and block every choice,
        // so it is set to allow one at once.
        if (chosenAt > body.AISystem().RunningTime()) chosenAt = -Again;
    }
    // Success means that the action may be tried from here, not that he has walked. Failure is
    // kept for a target that is missing or that he can't recognize.
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float LeastTime = 0.5f;
        // Who can't walk has to act from where he is.
        if (body.MoveSpeed() <= 0) return TaskStatus::Success;
        elapsed += seconds;
        // The half second counts from the start of the task, not from the halt. After a walk of
        // 0.2 seconds he stands for 0.3 more; after one of 2 seconds he is done at the next
        // Update.
        if (stands) return elapsed < LeastTime ? TaskStatus::Running : TaskStatus::Success;
        const ActionTarget& aim = TargetNamed(actionTarget, *variables);
        const IActor* target = aim.target.Get();
        // Led by hand and free to obey. A controlled actor whose conditions take his commands away
        // is treated like the others.
        const bool isSimple = body.IsControlled() && !body.ConditionSystem().CantCommandActorByConditions();
        const bool isSpot = aim.type == ActionTargetType::Position && aim.vec;
        if (aim.type == ActionTargetType::Direction || (isSpot && isSimple)) return TaskStatus::Success;  // the player has aimed from here
        if (target == &body) return TaskStatus::Success;  // also while nobody else can mean him
        // Checked at every Update, since the target may vanish or become unrecognizable on the
        // way. A spot needs no target.
        if (!isSpot && (!target || !ActorExtensions::CanBeRecognizedForTargetBy(*target, body, false))) return TaskStatus::Failure;
        const State current = body.AnimationSystem().CurState(), action = ActionNamed(type, *variables);
        const Skill* skill = body.SkillSystem().GetBindingSkill(action);
        const float reach = Reach(body, skill ? skill->NextAnimation() : action);
        // Walking is pointless or forbidden here: a skill under way holds him in place, the action
        // has no reach, or the skill itself leads him away from enemies.
        if ((Utility::IsSkillState(current) && !body.ActionSystem().IsMovable(current)) || reach <= 0 ||
            (skill && skill->Data().aiMoveType == Escape))
            return TaskStatus::Success;

        constexpr float Margin = 0.1f;
        const Vec3 center = isSpot ? *aim.vec : target->Position();
        // For an actor the bodies' size counts, for a spot only the bare distance. Choose adds the
        // target's radius to match.
        const float distance =
            isSpot ? MathHelper::Distance2D(body.Position(), center) : MathHelper::ActorDistanceWithRadius(body.Position(), *target);
        // A large target makes even a hero led by hand look for a spot around it rather than run
        // at its middle.
        const bool goesStraight = isSimple && !(target && target->ModelData().large);
        if (!goesStraight) Choose(body, target, center, reach);
        // Being at the chosen place also ends the walk, because that place may lie slightly out of
        // reach and he would otherwise never finish. With a reach of 2, he is near enough at 2.1,
        // while one who goes straight must come to 2.
        if (distance > reach + (goesStraight ? 0 : Margin) && (goesStraight || MathHelper::Distance2D(body.Position(), place) > There)) {
            Go(body, goesStraight ? center : place, MoveType::Follow);
            return TaskStatus::Running;
        }
        // He never had to walk, so the action may begin without the short stand that follows a
        // walk.
        if (!executed) return TaskStatus::Success;
        Halt(body);
        body.LookAt(center, false);
        stands = true;
        return TaskStatus::Running;
    }

private:
    // Must agree with Escape in the Kind of MoveBySkillAI, which counts up to the same 2.
    enum { Escape = 2 };  // a skill's aiMoveType
    static constexpr float Again = 0.5f;

    /// Well inside what the action reaches. The next blow of a row may reach less far than the first.
    static float Reach(const IActor& body, State action) {
        constexpr float Furthest = 5;
        const RuntimeActionData* data = body.ActionSystem().ActionData();
        // Plain attacks use the default range and other actions their own data. Without data the
        // range is 0, which Update takes as a reason not to walk if it stays so.
        const float range = Utility::IsAttackState(action) ? body.ActionSystem().DefaultAttackRange()
                            : data                         ? data->GetMaxActionRange(action)
                                                           : 0;
        // The cap brings him to within 5 even for actions that carry much further.
        return std::min(AIUtil::ModifyActionRange(range), Furthest);
    }
    /// Not more than twice a second, also when the task begins anew.
    void Choose(const IActor& body, const IActor* target, Vec3 center, float reach) {
        constexpr float Near = 3;
        const float now = body.AISystem().RunningTime();
        // A new target gets its place at once; only for the same one does the old place stay valid
        // for half a second. `place` is therefore not reset in Start.
        if (now - chosenAt < Again && chosenFor == target) return;
        chosenAt = now;
        chosenFor = target;
        // He comes from the side on which he already stands. If he stands exactly on the centre,
        // the way behind him, turned by 45 degrees, is used instead.
        const Vec3 way = FlatWay(center, body.Position(), MathHelper::RotateVector(body.Forward() * -1.0f, 45));
        // The turn is halved further out because the same angle spans a longer arc there: 30
        // degrees at 3 are about 1.6, and so are 15 degrees at 6. A reach of 2 and a radius of 0.5
        // make 2.5, hence 30, with 60 as the last argument.
        const float away = reach + (target ? target->Radius() : 0), turn = away <= Near ? 30 : 15;
        place = FreePlace::GetNotOverlappedPos(body, body.Position(), center, way, away, turn, 2 * turn);
        place = AIUtil::GetAdjustSamplePosAtAutoMode(body, place);
    }

    float elapsed = 0, chosenAt = -Again;
    const IActor* chosenFor = nullptr;  // only compared
    Vec3 place;
    bool stands = false;
};
TREE_TASK(MoveToActionTarget, type, actionTarget)

/// To his place beside somebody, and then he looks where that one looks.
template <class Task>
TaskStatus KeepPlace(Task& task, IActor& body, const IActor& leader, Vec3 place) {
    // While the leader turns on the spot, his followers hold still instead of chasing places
    // around him. The result is Running on every path, so the calling task must find its own
    // reasons to end.
    if (!leader.ActionSystem().IsMoving() && IsTurning(leader)) {
        task.Halt(body);
        return TaskStatus::Running;
    }
    if (MathHelper::Distance2D(body.Position(), place) > There) {
        task.Go(body, place, MoveType::Formation);
        return TaskStatus::Running;
    }
    // His place will move on with the leader, so he neither halts nor turns yet.
    if (leader.ActionSystem().IsMoving()) return TaskStatus::Running;
    task.Halt(body);
    // Measured from his own position, so that he looks parallel to the leader and not at a point
    // in front of him.
    body.LookAt(body.Position() + leader.Forward() * 2.0f, false);
    return TaskStatus::Running;
}

// KeepPlace calls Go and Halt from outside the class, so both are made public here although Walk
// protects them.
struct MoveToController : Walk {
    static const engine::RecordType Type;
    using Walk::Go, Walk::Halt;
    TaskStatus Update(IActor& body, float) override {
        const IActor* leader = body.HasGroup() ? body.Group().ControlActor() : nullptr;
        // ShouldFollowController asks much the same before the walk. It is asked again at each
        // Update because a target or a reserved action may turn up on the way, and fighting goes
        // first.
        if (!leader || leader == &body || body.AISystem().GetTarget(true) || body.AISystem().HasReservedAction(true, false))
            return TaskStatus::Failure;
        if (Stage::CurrentMode().GetAutoBattleModeOfActor(body) != AutoBattleModeType::Manual && !leader->ControlSystem().HasMoveCommand())
            return TaskStatus::Failure;
        return KeepPlace(*this, body, *leader, body.AISystem().GetFormationPosition(false));
    }
};
TREE_TASK(MoveToController)

/// The company goes on to where the next ones will come from, who leads it ahead. He waits for those who have fallen behind.
struct MoveToNextWave : Walk {
    static const engine::RecordType Type;
    using Walk::Go, Walk::Halt;
    void Start(IActor& body) override {
        Walk::Start(body);
        // He begins by turning and gathering the others, not by walking.
        waits = true;
        pause = 0;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const std::optional<Vec3> goal = AIUtil::GetWayOn(body);
        if (!goal || ActorManager::Instance().HasEnemy(body) || !CanBeLed(body)) return TaskStatus::Failure;
        IActor* anchor = body.HasGroup() ? body.Group().Anchor() : nullptr;
        // Everybody but the anchor just keeps his place; only the anchor goes through the steps
        // below and can finish with Success.
        if (anchor && anchor != &body) return KeepPlace(*this, body, *anchor, body.AISystem().GetFormationPosition(false));
        const Vec3 to = PathFinder::SamplePosition(*goal, 5);
        if (body.ActionSystem().IsAt(to)) return TaskStatus::Success;
        // Runs on below zero while he waits, which also measures how long he has been patient. The
        // time spent turning counts too.
        pause -= seconds;
        if (waits) {
            constexpr float Aside = 8, Patience = -3;
            // He turns towards the goal before anything else, and a turn under way isn't ordered
            // anew.
            if (MathHelper::LookAtAngleDiff(body, to) > Aside) {
                if (!IsTurning(body)) body.LookAt(to, false);
                return TaskStatus::Running;
            }
            // After a halt he stands for 0.8 seconds in any case, then up to 3 more until the
            // others are in place, and then goes without them. At the start the pause is 0, so
            // only the 3 seconds apply.
            if (pause > Patience && (pause > 0 || !HasFormationMade(body, Near, true))) return TaskStatus::Running;
            waits = false;
        }
        // Setting out asks for 1.5 while going on allows 4. With one limit for both he would stop
        // and start whenever somebody wavered around it.
        if (HasFormationMade(body, Lost, false)) return StatusOf(Go(body, to, MoveType::Formation));
        constexpr float Pause = 0.8f;
        Halt(body);
        waits = true;
        pause = Pause;
        return TaskStatus::Running;
    }

private:
    static constexpr float Near = 1.5f, Lost = 4;
    /// Whether all who can come stand about where they belong, and look where he looks.
    static bool HasFormationMade(IActor& anchor, float distance, bool andLookAhead) {
        constexpr float Aside = 30;
        // Each member is measured against his own formation place, not against the anchor. The
        // look matters only before setting out, since on the way it changes all the time.
        const auto isReady = [&](const IActor& member) {
            return MathHelper::Distance2D(member.Position(), member.AISystem().GetFormationPosition(false)) <= distance &&
                   (!andLookAhead || MathHelper::LookAtAngleDiff(member, member.Position() + anchor.Forward() * 2.0f) <= Aside);
        };
        if (!anchor.HasGroup()) return true;
        // The dead and those who can't be led now are passed over, or one stunned member would
        // hold up the whole company.
        for (const auto& member : anchor.Group().Actors())
            if (member && member.Get() != &anchor && !member->IsDead() && CanBeLed(*member) && !isReady(*member)) return false;
        return true;
    }
    bool waits = true;
    float pause = 0;
};
TREE_TASK(MoveToNextWave)

struct MoveToKeepPoint : Walk {
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        // If his way offers a point, that becomes the group's new point to hold, with the old
        // range. Otherwise he returns to the present one. Needs a group.
        if (body.AISystem().UpdateWayPoint(place)) body.AISystem().SetKeepPoint(place, body.Group().GetKeepRange());
        else place = PathFinder::SamplePosition(body.Group().GetKeepPos(), 3);
    }
    TaskStatus Update(IActor& body, float) override { return StatusOf(Go(body, place, MoveType::Normal)); }
    // Whether he arrived or was broken off, he gets 3 seconds before IsOverDistWithKeepPoint can
    // send him back; without them he could hardly fight away from the point.
    void End(IActor& body) override {
        constexpr float FightsFor = 3;
        Walk::End(body);
        body.SetKeepPointDelay(FightsFor);
    }
    Vec3 place;
};
TREE_TASK(MoveToKeepPoint)

struct MoveToWayPoint : Walk {
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float) override {
        Vec3 place;
        // The point is asked for again at every Update, so a change of his way takes effect at
        // once. Noticing somebody ends the walk, as in ShouldMoveToWayPoint.
        if (body.AISystem().GetTarget(true) || !body.AISystem().UpdateWayPoint(place)) return TaskStatus::Failure;
        return StatusOf(Go(body, place, MoveType::Normal));
    }
};
TREE_TASK(MoveToWayPoint)

// ---- posts of a mode ----

StageLayout* Layout() {
    const Stage* stage = Stage::Instance();
    return stage ? stage->Layout() : nullptr;
}
/// Of the stage's way; null past its end.
const WayPoint* WayPointAt(int32_t index) {
    // A negative index, such as the -1 of one who hasn't set out, is sorted out before the cast,
    // which would turn it into a huge number. Without a stage the answer is null as well.
    const StageLayout* layout = Layout();
    return layout && index >= 0 && size_t(index) < layout->All<WayPoint>().size() ? layout->All<WayPoint>()[size_t(index)].Get() : nullptr;
}
/// Where one can stand there.
Vec3 PlaceOf(const Component& marker) { return PathFinder::SamplePosition(marker.Object().Position(), PathFinder::Anywhere); }

/// Takes a place, stands there for a moment and then has another look around.
struct TakePost : Walk {
    void Start(IActor& body) override {
        Walk::Start(body);
        place = body.Position();
        untilNext = rest = 0;
        stands = false;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float BetweenChoices = 0.5f, Breath = 0.5f;
        // The rest after arriving ends the task with Success, so that the tree can decide afresh.
        if (stands) return (rest -= seconds) > 0 ? TaskStatus::Running : TaskStatus::Success;
        // The choice is renewed every half second, since the one he guards or the free places may
        // have moved meanwhile.
        if ((untilNext -= seconds) <= 0) {
            untilNext = BetweenChoices;
            place = Choose(body);
        }
        Go(body, place, MoveType::Follow);
        if (MathHelper::Distance2D(body.Position(), place) > There) return TaskStatus::Running;
        Halt(body);
        const Vec3 way = LookDir(body);
        // A zero direction means that the post doesn't care, and he keeps looking as he did.
        if (Length(way) > 0) body.LookAt(body.Position() + way * 2.0f, false);
        stands = true;
        rest = Breath;
        return TaskStatus::Running;
    }
    // Drops his target so that he looks for one anew from the post, and sets the delay that the
    // questions about escort and defence check before they call him back from a fight.
    void End(IActor& body) override {
        Walk::End(body);
        body.AISystem().ResetTarget(true);
        body.SetFollowTargetDealy(FightsFor(body));
    }

protected:
    // Called repeatedly, so it should give a steady answer. Who has no post returns his own
    // position, which counts as arrived at once.
    virtual Vec3 Choose(IActor& body) = 0;
    virtual Vec3 LookDir(IActor& body) const = 0;
    /// Before he looks after his post again.
    virtual float FightsFor(const IActor& body) const = 0;

private:
    Vec3 place;
    float untilNext = 0, rest = 0;
    bool stands = false;
};

struct MoveToDefenseTarget : TakePost {
    static const engine::RecordType Type;

protected:
    static bool Defends(const IActor& body) { return body.TeamFlag == TeamFlagType::Red; }
    // The post that belongs to his place in the formation comes before the common one. Null if
    // there is neither, or no layout.
    static const WayPoint* PostOf(IActor& body) {
        const StageLayout* layout = Layout();
        const WayPoint* own = layout ? layout->GetFormationDefensePoint(body) : nullptr;
        return own || !layout ? own : layout->GetFriendCommonDefensePoint();
    }
    Vec3 Choose(IActor& body) override {
        const Vec3 here = body.Position();
        if (Defends(body)) {
            const WayPoint* post = PostOf(body);
            return post ? PathFinder::SamplePositionWithPathValidation(here, post->Object().Position(), 5) : here;
        }
        const WayPoint* post = Layout() ? Layout()->GetEnemyCommonDefensePoint() : nullptr;
        if (!post) return here;
        const Vec3 goal = post->Object().Position(), way = FlatWay(goal, here, MathHelper::RotateVector(body.Forward() * -1.0f, 45));
        // At 0.7 of the keep range: with a range of 5 he aims 3.5 from the point, on his own side
        // of it. That leaves room for a neighbour to push him aside without his counting as too
        // far away again.
        const Vec3 around = goal + way * (post->defenseMode_KeepRange * 0.7f);
        const Vec3 free = FreePlace::GetNotOverlappedPos(body, here, around, way, 0.5f, 30, 180);
        return free == here ? PathFinder::SamplePosition(here, PathFinder::Anywhere) : free;
    }
    Vec3 LookDir(IActor& body) const override {
        const WayPoint* post = Defends(body) ? PostOf(body) : nullptr;
        // The direction is an angle from the z axis, so 0 looks along it. Attackers get a zero
        // vector and keep their look.
        return post ? MathHelper::RotateVector({0, 0, 1}, post->defenseMode_Dir) : Vec3{};
    }
    float FightsFor(const IActor& body) const override { return Defends(body) ? 3 : 4; }
};
TREE_TASK(MoveToDefenseTarget)

/// Beside the one whom they bring somewhere, each on his side.
struct MoveToEscortTarget : TakePost {
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        TakePost::Start(body);
        // Looked up once per start. If nobody is found, Choose and LookDir fall back on the
        // actor's own position and way.
        escort = ActorManager::Instance().FindActorByTag(EscortTargetActor);
    }

protected:
    Vec3 Choose(IActor& body) override {
        // Degrees from the way they are going, by place in the formation: the first goes ahead,
        // two at the front flanks, two behind. Everybody past the fifth shares the last side.
        constexpr float Sides[] = {0, 60, -60, 145, -145};
        if (!escort) return body.Position();
        // MoveToEsportPoint walks to the point with this index and raises it only on arrival.
        // While the escorted one moves, it is thus the point ahead of him, and the heroes are sent
        // there before him.
        const WayPoint* ahead = escort->ActionSystem().IsMoving() ? WayPointAt(escort->LastArrivedWayPointIdx) : nullptr;
        const size_t side = std::min(body.Group().GetFormationIdxOfActor(body), std::size(Sides) - 1);
        // Both radii and 1 between them: two bodies of 0.5 stand 2 apart.
        const Vec3 beside = MathHelper::RotateVector(LookDir(body), Sides[side]) * (escort->Radius() + body.Radius() + 1);
        return PathFinder::SamplePositionWithPathValidation(body.Position(), (ahead ? PlaceOf(*ahead) : escort->Position()) + beside, 5);
    }
    /// The way that they are going.
    Vec3 LookDir(IActor& body) const override {
        int32_t from = escort ? std::max(0, escort->LastArrivedWayPointIdx) : 0;
        // Past the last leg there is no next point, so the last leg's direction is kept. With 4
        // points and index 3, point 4 doesn't exist, and `from` becomes 2 for the leg from 2 to 3.
        // With fewer than two points his own look decides.
        if (!WayPointAt(from + 1)) from = Layout() ? std::max(0, int32_t(Layout()->All<WayPoint>().size()) - 2) : 0;
        const WayPoint *here = WayPointAt(from), *next = WayPointAt(from + 1);
        return here && next ? FlatWay(here->Object().Position(), next->Object().Position(), body.Forward()) : body.Forward();
    }
    float FightsFor(const IActor&) const override { return 2; }

private:
    Ref<IActor> escort;
};
TREE_TASK(MoveToEscortTarget)

/// The one who is brought goes from point to point, as long as nobody strikes him, and waits where the stage says so.
struct MoveToEsportPoint : Walk {
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        wait = 0;
        groups = Empty;
        // Blows from before the task began must not stop him.
        sense.Reset(body);
        // -1 stands for not having set out; the walk below needs a real index. It lives on the
        // actor, not in the task, so a restart goes on where he left off.
        if (body.LastArrivedWayPointIdx == -1) body.LastArrivedWayPointIdx = 0;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float Shock = 0.5f;
        const EscortPoint* end = Layout() ? Layout()->GetEscortPoint() : nullptr;
        if (!end || !body.HasTag(EscortTargetActor)) return TaskStatus::Failure;
        // A blow stops him for at least half a second, but never shortens a longer stop.
        if (sense.WasHurt(body)) wait = std::max(wait, Shock);
        // With no groups to wait for this is true at once.
        const bool isFree = std::ranges::all_of(groups, IsSpawnPointGroupClear);
        if (wait > 0 || !isFree) {
            // With a stop of 3 seconds and groups that are beaten after 10, he goes on after 13.
            if (isFree) wait -= seconds;  // he rests after the fight, not during it
            Halt(body);
            return TaskStatus::Running;
        }
        const WayPoint* next = WayPointAt(body.LastArrivedWayPointIdx);
        // Past the last way point only the end itself is left.
        const Vec3 to = next ? PlaceOf(*next) : PlaceOf(*end);
        if (MathHelper::Distance2D(body.Position(), to) > There) {
            Go(body, to, MoveType::Follow);
        } else {
            Halt(body);
            if (!next) return TaskStatus::Running;  // there
            // Wait and groups come from the point just reached, so they are read before the index
            // moves on. The next Update honours them before he takes another step.
            groups = next->escortMode_waitSpawnGroupIds;
            wait = next->escortMode_stopTime;
            ++body.LastArrivedWayPointIdx;
        }
        return TaskStatus::Running;
    }
    static bool IsSpawnPointGroupClear(int32_t groupId) {
        // Layout is used unchecked: Update calls this only after it has found the end point on the
        // layout.
        return std::ranges::none_of(Layout()->SpawnPoints(), [groupId](const auto& point) {
            // A spawn point holds him up while it isn't cleared and either has been activated or
            // may still be. One that expired without ever being activated doesn't count.
            return point && point->groupId == groupId && !point->IsCleared() && (point->WasActivated() || !point->IsExpired());
        });
    }
    float wait = 0;
    List<int32_t> groups = Empty;
    HurtSense sense;
};
TREE_TASK(MoveToEsportPoint)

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
        // At least half a second, so the default of "0" for both still gives him a short while.
        left = endless ? 0 : std::max(Unit, MathHelper::BattleRandomAsUnit(min, max, Unit));
        // Drawn once per start and always positive, so he keeps circling in the same sense instead
        // of going back and forth.
        turn = float(BattleRandom::Range(25, 50));
        pause = 0;
        place.reset();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        const IActor* target = body.AISystem().GetTarget(true);
        if (!target || body.MoveSpeed() <= 0) return TaskStatus::Failure;
        // The time also runs during pauses and skills, so it limits the whole task and not just
        // the walking.
        if (!endless && (left -= seconds) < 0) return TaskStatus::Success;
        const State state = body.AnimationSystem().CurState();
        if (Utility::IsSkillState(state) && !body.ActionSystem().IsMovable(state)) return TaskStatus::Running;
        if (pause > 0) {
            pause -= seconds;
            body.LookAt(target->Position(), false);
            return TaskStatus::Running;
        }
        // Kept until it is reached or given up, even if the enemy moves meanwhile.
        if (!place) place = Around(body, *target);
        // If the enemy has picked him while friends are near, he stands his ground instead of
        // shifting.
        const bool isMeant = target->AISystem().GetTarget(true) == &body && body.AISystem().GetFriendCount() > 0;
        const bool isThere = MathHelper::Distance2D(body.Position(), *place) <= There;
        // Go comes last because it really sets him walking; the checks before it have to rule that
        // out first. Whichever of them fails, he halts and pauses, then picks a new place.
        if (!isMeant && !isThere && !IsMarkAhead(body, *place) && Go(body, *place, MoveType::Follow) != MoveResult::Fail)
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
        // Between touching and the end of his reach, at 0.7 of the gap. With radii of 0.5 each and
        // a range of 2, touching is 1, reach 2.5, and he stands at 2.05. The gap is at least 1, so
        // a short range can't press him against the enemy.
        const float far = std::max(reach, touching + 1), away = touching + (far - touching) * 0.7f;
        const Vec3 way = MathHelper::RotateVector(FlatWay(enemy.Position(), body.Position(), body.Forward() * -1.0f), turn);
        return FreePlace::GetNotOverlappedPos(body, body.Position(), enemy.Position(), way, away, turn, turn);
    }
    float left = 0, turn = 0, pause = 0;
    bool endless = false;
    std::optional<Vec3> place;
};
TREE_TASK(MoveByAround, minTimeoutSec, maxTimeoutSec)

/// Somewhere into the ring that can be taken.
struct MoveToCapturePoint : Walk {
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        constexpr float Inside = 0.2f;
        Walk::Start(body);
        const Stage* stage = Stage::Instance();
        const CapturePoint* point = stage && stage->Layout() ? stage->Layout()->GetNearestCapturePoint(body.Position()) : nullptr;
        // ShouldMoveToCapturePoint sends him off beyond the range less 0.1, and this aims 0.2
        // inside. With a range of 3 he goes to within 2.8 and is called again only beyond 2.9, so
        // a small error on arrival doesn't start him anew.
        place = point ? PathFinder::GetRandomPositionInCircle(point->Object().Position(), point->range - Inside) : body.Position();
    }
    TaskStatus Update(IActor& body, float) override {
        // Asked at every Update, so that he stops as soon as the player takes over.
        if (!CanBeLed(body) || Stage::CurrentMode().GetAutoBattleModeOfActor(body) == AutoBattleModeType::Manual)
            return TaskStatus::Failure;
        const State state = body.AnimationSystem().CurState();
        const bool strikes = Utility::IsAttackState(state) || Utility::IsSkillState(state);
        if (strikes && !body.ActionSystem().IsMovable(state)) return TaskStatus::Running;
        return StatusOf(Go(body, place, MoveType::Normal));
    }
    Vec3 place;
};
TREE_TASK(MoveToCapturePoint)

struct MoveByWander : Walk {
    float range = 3;
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        // One spot per start; another stroll needs another start.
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
        // A limit for the whole escape, which also runs while he can't move, so he can't flee for
        // ever from mark to mark.
        left = Longest;
        place.reset();
    }
    TaskStatus Update(IActor& body, float seconds) override {
        if ((left -= seconds) <= 0) return TaskStatus::Success;
        if (!body.ActionSystem().CanMove()) return TaskStatus::Running;  // no use in looking for a way
        const WarningInfo* danger = WarningInfoUtil::FindDanger(body, body.Position());
        // Having left the mark isn't enough while he still has a place to reach: he goes on to it.
        // Without a place there must be a danger here, which is why it can be dereferenced below.
        if (!danger && !place) return TaskStatus::Success;
        if (!place) place = Safe(body, *danger);
        // Arrived and failed are treated alike: the place is forgotten, and the next Update either
        // finds no danger and ends or looks for another spot.
        if (Go(body, *place, MoveType::Normal) != MoveResult::Success) place.reset();
        return TaskStatus::Running;
    }
    /// The nearest spot that no mark covers, straight out of it before all others.
    static Vec3 Safe(const IActor& body, const WarningInfo& danger) {
        constexpr float Turn = 45, Step = 2;
        const Vec3 from = body.Position(), away = WarningInfoUtil::WayOut(danger, from);
        const float range = std::max(Step, std::max(danger.radius, danger.length));
        // The last round is cut to the full range. A radius of 5 gives distances of 2, 4 and 6,
        // the last used as 5; a radius of 2 gives just 2. Nearer spots come first, and at each
        // distance the smaller turns.
        for (float distance = Step; distance < range + Step; distance += Step)
            for (const float angle : {0.0f, Turn, -Turn, 2 * Turn, -2 * Turn, 3 * Turn, -3 * Turn}) {
                NavPathStatus status;
                const Vec3 to = from + MathHelper::RotateVector(away, angle) * std::min(distance, range);
                const Vec3 reached = PathFinder::SamplePositionWithPathValidation(from, to, 1, &status);
                // The spot that he can really reach is tested, not the one wished for, since the
                // path may end under another mark.
                if (status != NavPathStatus::Invalid && !WarningInfoUtil::FindDanger(body, reached)) return reached;
            }
        // Every spot was covered or out of reach: he runs straight out as far as the mark is
        // large.
        return PathFinder::SamplePositionWithPathValidation(from, from + away * range, range);
    }
    float left = 0;
    std::optional<Vec3> place;
};
TREE_TASK(MoveByEscape)

/// Beside a mark, until the blow has fallen: whoever went on to his enemy at once would be under it again.
struct WaitBesideMark : TreeTask {
    static const engine::RecordType Type;
    // It only waits and never moves him, so it isn't a Walk. Without a target, or with one already
    // in reach, there is nothing to wait for.
    TaskStatus Update(IActor& body, float) override {
        const IActor* target = body.AISystem().GetTarget(true);
        if (!target || MathHelper::ActorDistanceWithRadius(body.Position(), *target) <= body.ActionSystem().DefaultAttackRange())
            return TaskStatus::Success;
        return IsMarkAhead(body, target->Position()) ? TaskStatus::Running : TaskStatus::Success;
    }
};
TREE_TASK(WaitBesideMark)

/// To the point where the player called them together.
struct MoveByAssemble : Walk {
    float assembleRange = 1, waitDelay = 3;  // seconds there, unless somebody strikes; 0: until somebody does
    static const engine::RecordType Type;
    void Start(IActor& body) override {
        Walk::Start(body);
        const std::optional<Vec3> called = body.Group().AssemblePos;
        Vec3 center = called.value_or(body.AISystem().GetFormationPosition(true));
        // Only a place the player named is checked for a wall in between. If there is one, the
        // goal becomes a point that he can get to.
        if (NavHit wall; called && PathFinder::Raycast(body.Position(), center, wall)) center = NearestTo(center, body.Position());
        // Everybody draws his own spot in the circle, so they don't all crowd onto one.
        place = PathFinder::GetRandomPositionInCircle(center, assembleRange);
        waited = 0;
        arrived = done = false;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float Close = 0.5f;
        if (!body.Group().Anchor() || !CanBeLed(body)) return TaskStatus::Failure;
        if (arrived) {
            // A delay of 0 skips the clock altogether, which leaves only a blow to end the wait.
            done = (waitDelay > 0 && (waited += seconds) >= waitDelay) || sense.WasHurt(body);
            return done ? TaskStatus::Success : TaskStatus::Running;
        }
        if (MathHelper::Distance2D(body.Position(), place) > Close && Go(body, place, MoveType::Normal) != MoveResult::Arrived) {
            // On the way he forgets his target again and again, so that no enemy draws him off
            // before he has arrived.
            body.AISystem().ResetTarget(true);
            return TaskStatus::Running;
        }
        arrived = true;
        // Only blows after the arrival end the wait; those taken on the way are left out.
        sense.Reset(body);
        Halt(body);
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        Walk::End(body);
        // The order belongs to the whole group, so the first who is done ends it for all. If he
        // was broken off instead, it stays only where the group must assemble until it succeeds.
        if (body.HasGroup() && (done || !body.Group().AssembleUntilSuccess)) body.Group().RemoveGroupAI(ActorGroup::AIType::Assemble);
    }
    /// The player may have called them behind a fence or off the ground: whoever can't get there would be on his way for ever.
    static Vec3 NearestTo(Vec3 called, Vec3 from) {
        NavPathStatus status;
        // Searches as widely as the whole way is long. If even that finds no path, the nearest
        // ground anywhere has to do.
        const Vec3 reached = PathFinder::SamplePositionWithPathValidation(from, called, Length(called - from), &status);
        return status == NavPathStatus::Invalid ? PathFinder::SamplePosition(called, PathFinder::Anywhere) : reached;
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
        // Without a friend there is nowhere to go, and Update fails at once.
        if (!friendly) return;
        fewest = std::numeric_limits<int>::max();
        // Tries twelve directions, 30 degrees apart and 2 from the friend, and keeps the first
        // with the fewest enemies about it.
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
        // `elapsed` was set back when the wait began, so it measures the wait alone here. With the
        // defaults he walks for at most 5 seconds and then waits 2, or less if he is struck.
        if (waits) return elapsed >= waitDelay || sense.WasHurt(body) ? TaskStatus::Success : TaskStatus::Running;
        if (!std::exchange(spoke, true) && body.TeamFlag == TeamFlagType::Red) body.Events().Said(body, "code.fallbackmove.1");
        // Worked out anew each time, because the friend may be moving. The side stays as chosen at
        // the start.
        const Vec3 to = PathFinder::SamplePositionWithPathValidation(friendly->Position(), friendly->Position() + side, 2);
        // A walk that fails is tried again until the time is up, and then he waits wherever he has
        // got to.
        if (elapsed < fallbackTimeout && Go(body, to, MoveType::Normal) != MoveResult::Arrived) return TaskStatus::Running;
        waits = true;
        elapsed = 0;
        sense.Reset(body);
        Halt(body);
        return TaskStatus::Running;
    }
    void End(IActor& body) override {
        Walk::End(body);
        // Set after a failure too, not only after a retreat that worked.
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
        // In the order of the numbers in a skill's aiMoveType, so entries mustn't be moved.
        enum Kind { None, Attack, Escape, MoveToSelf, MoveToFriend };
        constexpr float LeastReach = 2.5f;
        const State state = body.AnimationSystem().CurState();
        const Skill* skill = body.SkillSystem().GetBindingSkill(state);
        if (body.IsControlled()) return TaskStatus::Failure;
        // The skill is over: Success if he walked during it, otherwise this task had nothing to
        // do.
        if (!skill) return Said(executed);
        const int32_t kind = skill->Data().aiMoveType;
        if (kind == None || kind == MoveToSelf) return TaskStatus::Success;
        if (!body.ActionSystem().CanMove()) return TaskStatus::Running;
        const TargetType whom = kind == MoveToFriend ? TargetType::Friend : TargetType::Enemy;
        const IActor* target =
            ActorFinder::FindNearestActorInRange({.actor = body, .targetType = whom}, body.Position(), std::numeric_limits<float>::max());
        if (!target) return TaskStatus::Running;
        // If both stand on one spot, the way the target looks serves as the way out.
        const Vec3 from = body.Position(), away = FlatWay(target->Position(), from, target->Forward());
        if (kind == Escape) {
            // The goal is renewed at each Update, always as far off as his speed: at a speed of 4
            // it is 4 further on. He therefore keeps fleeing as long as the skill lasts.
            Go(body, PathFinder::SamplePositionWithPathValidation(from, from + away * body.MoveSpeed(), body.MoveSpeed()),
               MoveType::Normal);
            return TaskStatus::Running;
        }
        const RuntimeActionData* data = body.ActionSystem().ActionData();
        const float reach = std::max(LeastReach, data ? data->GetMaxActionRange(state) : 0);
        // Sets out only beyond his reach, but aims for half of it: with a reach of 4 he starts
        // past 4 and heads for 2. A target that shifts a little then doesn't send him off again at
        // once.
        if (MathHelper::Distance2D(from, target->Position()) > reach)
            Go(body, PathFinder::SamplePosition(target->Position() + away * (reach * 0.5f), 2), MoveType::Normal);
        return TaskStatus::Running;
    }
};
TREE_TASK(MoveBySkillAI)

}  // namespace
}  // namespace game
