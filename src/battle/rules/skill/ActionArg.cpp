/*
 * Decides whether a step may run on an actor, and runs it. Header::CanExecute weighs the step's
 * conditions, Header::Execute calls the step's own OnExecute and then raises the actor's event.
 * The steps are const and store nothing about a run: they read the aim, the reserved position, the
 * current state and the blackboard from the actor's systems, then pass the work to those systems
 * or to a command given to Exec. What Random puts on the blackboard can be read by conditions of
 * later steps. GetTargetPosWithOriginType turns an aim into a point within reach for Hit, Move and
 * Summon.
 */
#include "battle/rules/skill/ActionArg.h"

#include <algorithm>
#include <limits>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/AreaOfEffect.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/skill/Projectile.h"
#include "battle/rules/skill/ShotCmds.h"
#include "battle/rules/skill/SkillTasks.h"
#include "battle/rules/skill/SummonCmd.h"
#include "engine/object/GameObject.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(OriginType, Target, Self, ReservedPosition)
RECORD_ENUM(ShoveType, Absolute, Relative)
RECORD_ENUM(ShoveDirectionType, Linear, Circular)
RECORD(ActionVariableFloat, value)
RECORD(HitInfo, opIdx, target, maxHitTargetNo, hitAreas, targetState, shoveDistance, shoveDuration, shoveType, shoveTweenType)
RECORD(PenetrateInfo, enabed, maxNo, applyGroupId, hitInfos)
RECORD(ShakeInfo, disabled, intensity, decay, duration, force)
RECORD(HitSuccessInfo, useHitSuccessInfo, opIdx, applyGroupId, target, maxTargetNo, targetAreas)
RECORD_ENUM(ColorCorrectionCameraType, Main, Focus)
RECORD(ColorCorrectionInfo, enabled, lutTextureIndex, maskTextureIndex, blendAmount, fadeInDuration, fadeOutDuration, duration,
       targetCameraType)
RECORD(CustomKeyFrame, time, value, inTangent, outTangent)
RECORD_ENUM(AoEHitExecuteType, Begin, Progress, End, Trigger)
RECORD_ENUM(AoeHeightType, Ground, Center)
RECORD(AoEHitInfo, executeOption, opIdx, target, maxTargetNo, damageStateType, shoveDistance, shoveDuration, shoveTweenType, shakeEnable,
       shakeIntensity, shakeDecay, shakeDuration, shakeForce)
RECORD(AoeInfo, enabled, range, interval, duration, resourcePath, resourceScale, hitInfos, target, attachToTarget, attachHeightType,
       colliderSize, colliderOffset, maxHitNo, endOnLastTrigger)

RECORD_IN(CostumeResourcePathInfo, Unit, costumeType, resourcePath)
RECORD(CostumeResourcePathInfo, units)

const HitInfo* PenetrateInfo::HitAt(int32_t hitCount) const {
    // The count is clamped to the last entry: with three entries, counts 0, 1 and 2 give their own
    // and 5 gives the third. The empty list must be ruled out first, since size() - 1 would wrap
    // around there. A negative count becomes huge as size_t and so also gives the last entry.
    return hitInfos.empty() ? nullptr : &hitInfos[std::min(size_t(hitCount), hitInfos.size() - 1)];
}
String CostumeResourcePathInfo::For(int32_t costumeType, const String& defaultResourcePath) const {
    // The first unit with this costume wins if one is listed twice.
    for (const Unit& unit : units)
        if (unit.costumeType == costumeType) return unit.resourcePath;
    return defaultResourcePath;
}

// Keys are copied in the order in which they are written; nothing is sorted here.
Curve ConvertToAnimationCurve(const List<CustomKeyFrame>& keyFrames) {
    Curve curve;
    for (const CustomKeyFrame& key : keyFrames) curve.keys.push_back({key.time, key.value, key.inTangent, key.outTangent});
    return curve;
}
void ShowRim(IActor& actor, int32_t rimType, Color color, float duration) {
    // Types 0 and 1 light up alike, as the type isn't passed on. A duration of zero or less does
    // nothing.
    if ((rimType == 0 || rimType == 1) && duration > 0) actor.RenderingSystem().SetRimEffectColor(color, duration);
}

namespace ActionArg {

RECORD_ENUM(Condition::Kind, None, Charge, State, IntValue, StringValue)
RECORD_ENUM(Condition::Op, None, Equal, NotEqual)
RECORD_ENUM(Move::Kind, Direction, TargetingPosition, ReservedPosition, SlavePosition, ProjectileWaitingForReturn)
RECORD_ENUM_NAMED(FireProjectile::Kind, "ProjectileType", Targeting, Direction, TargetingPosition, ReservedPosition)
RECORD_ENUM_NAMED(FireProjectile::Path, "ProjectileMovementType", Linear, Bezier, Parabola)
RECORD_ENUM_NAMED(FireProjectile::DestHeight, "ProjectileDestHeightType", Center, Ground, Fixed)
RECORD_ENUM_NAMED(ExplosionHeight, "ProjectileExplosionHeightType", Default, Ground)
RECORD_ENUM_NAMED(FireProjectile::PostArrive, "ProjectilePostArriveType", Explosion, Bounce, Return)
RECORD_ENUM_NAMED(FireProjectile::BouncePriority, "ProjectileBouncePriorityType", NearTarget, FarTarget)
RECORD_ENUM_NAMED(FireProjectile::ReturnTo, "ProjectileReturnType", None, StartPos, Shooter, TargetWithStack, Disappear)
RECORD(Condition, type, stateVar, op, valueName, stringValue, intValue)
RECORD(Header, key, clipName, disable, conditions)
RECORD_OF(Hit, Header, opIdx, applyGroupId, originType, maxDist, target, targetState, maxTargetNo, shoveDirectionType, shoveType,
          shoveDistance, shoveDuration, shoveTweenType, hitAreas, shakeIntensity, shakeDecay, shakeDuration, hitSuccessInfo, effectPath,
          effectScale, selfEffectReqStackType, selfEffectReqStackNum, selfEffectPath, selfEffectScale, excludeActionRangeCalc)
RECORD_OF(Rush, Header, maxDist, speed)
RECORD_OF(Move, Header, type, x, y, z, duration, maxDist, lookTargetPos, lookRotation, targetOffset, tweenType, target, applyGroupId,
          hitInfos, colliderSize, colliderOffset, penetrate, ignoreTargetActorRadius, endStateType, aoe, explosionResourcePath,
          explosionSound, explosionEffectHeightType, shake, colorCorrection)
RECORD_OF(Charge, Header, nextState, maxTime)
RECORD_ENUM_NAMED(Flash::Kind, "FlashType", Sequential, OneShot)
RECORD_OF(Flash, Header, flashType, target, targetAreas, attackStateTypes, failStateType, resourcePath)
RECORD_OF(Absorb, Header, opIdx, delay, duration, nextState, boneName, resourcePath, pathSpeed, followSpeed, xCurve, yCurve, rimType,
          rimDuration, rimColor, targetEffectResourcePath, targetEffectOffset, target, maxTargetNo, targetAreas)
RECORD_OF(Swallow, Header, opIdx, target, maxTargetNo, speed, targetAreas, nextState, boneName, spinRange, spinSpeed, rotateSpeed, curve,
          minScale)
RECORD_OF(ReservePosition, Header, target, useMaxDist, adjustMovablePos, targetAreas)
RECORD_IN(FireProjectile, Shot, angle)
RECORD_IN(FireProjectile, RicochetInfo, enabled, maxHitNo, maxProjectileNo, splitNo)
RECORD_IN(FireProjectile, BounceInfo, maxBounceNo, bounceNoPerTarget, bounceRange, bounceSpeed, priorityType)
RECORD_IN(FireProjectile, ReturnInfo, type, subType, maxDist, speed, delay, intValue)
RECORD_IN(FireProjectile, SummonInfo, enabled, opIdx, selfOpIdx, range, allowOverlap, startState, effectPath, rimType, rimDuration,
          rimColor)
RECORD_OF(FireProjectile, Header, type, postArriveType, applyGroupId, target, isGuided, guideFinishWeight, maxDist, delay, speed, angle,
          projectiles, hitInfos, resourcePath, costumeResourcePathInfo, boneName, localOffset, movementType, destHeightType, controlPoint1,
          controlPoint2, parabolaHeight, lookParabolaMoveDirection, alignToShooterDir, colliderSize, colliderOffset,
          explosionEffectHeightType, explosionSound, shake, colorCorrection, hitSuccessInfo, penetrate, ricochet, aoe, summon, bounceInfo,
          returnInfo)
RECORD_OF(ReturnProjectile, Header, firedState, returnType)
RECORD_OF(CreateAoE, Header, maxDist, range, interval, duration, resourcePath, resourceScale, modelName, startStateType, endStateType,
          endCasterState, originType, offset, useCustomHitAreas, hitAreas, hitInfos, beginSound, progressLoopSound, endSound, target,
          attachToTarget, attachHeightType, colliderSize, colliderOffset, maxHitNo, endOnLastTrigger)
RECORD_OF(DestroyAoE, Header, checkAll)
RECORD_ENUM_NAMED(ShowWarningMark::Shape, "WarningMarkShapeType", Circle, Line)
RECORD_ENUM_NAMED(ShowWarningMark::Origin, "ShowWarningMarkOriginType", Self, ReservedPosition)
RECORD_OF(ShowWarningMark, Header, type, eftType, originType, range, length, offset, rot, duration, centerAligned, dontRemoveOnSkillDone,
          dontRender)
RECORD_OF(ChangeState, Header, state, delay, force, reqStackCount, stateIfNoReqStack, ignoreIfNoReqStack)
RECORD_OF(Random, Header, min, max, storeResult)
RECORD_OF(BeginFocusTime, Header)
RECORD_OF(EndFocusTime, Header)
RECORD_OF(Destroy, Header, dissolve)
RECORD_OF(Summon, Header, opIdx, selfOpIdx, maxDist, range, startState, effectPath, rimType, rimDuration, rimColor)
RECORD_OF(ExecuteSlave, Header, skillState)
RECORD_OF(DestructSlave, Header, noEffectOnDie)
RECORD_OF(SelfDestruct, Header, noEffectOnDie)
RECORD_OF(Cancelable, Header, endState)
RECORD_OF(SetGradation, Header, targetState, gradationIdx, invalidateCooltime)

namespace {

// Each step type derived from Header is paired here with its name as text. Nothing else in this
// namespace refers to the constants, so a new step type needs its own line even though no code
// here would miss it.
const ActionKind<Hit> hit("Hit");
const ActionKind<Rush> rush("Rush");
const ActionKind<Move> move("Move");
const ActionKind<Charge> charge("Charge");
const ActionKind<Flash> flash("Flash");
const ActionKind<Absorb> absorb("Absorb");
const ActionKind<Swallow> swallow("Swallow");
const ActionKind<ActionArg::ReservePosition> reservePosition("ReservePosition");
const ActionKind<FireProjectile> fireProjectile("FireProjectile");
const ActionKind<ReturnProjectile> returnProjectile("ReturnProjectile");
const ActionKind<CreateAoE> createAoE("CreateAoE");
const ActionKind<DestroyAoE> destroyAoE("DestroyAoE");
const ActionKind<ShowWarningMark> showWarningMark("ShowWarningMark");
const ActionKind<BeginFocusTime> beginFocusTime("BeginFocusTime");
const ActionKind<EndFocusTime> endFocusTime("EndFocusTime");
const ActionKind<ChangeState> changeState("ChangeState");
const ActionKind<ActionArg::Random> random("Random");
const ActionKind<Destroy> destroy("Destroy");
const ActionKind<Summon> summon("Summon");
const ActionKind<ExecuteSlave> executeSlave("ExecuteSlave");
const ActionKind<DestructSlave> destructSlave("DestructSlave");
const ActionKind<SelfDestruct> selfDestruct("SelfDestruct");
const ActionKind<Cancelable> cancelable("Cancelable");
const ActionKind<SetGradation> setGradation("SetGradation");

}  // namespace

// The first condition that compares something decides, whatever stands behind it: rows are written for that.
bool Header::CanExecute(const IActor& body) const {
    // A disabled step never runs, whatever its conditions say.
    if (disable) return false;
    for (const Condition& condition : conditions) {
        using enum Condition::Kind;
        // Charge is the enum value here, brought in by using enum, and not the step of that name.
        // Such a condition can only forbid: while a charge is active the step is refused,
        // otherwise the next condition is looked at.
        if (condition.type == Charge) {
            const auto* charge = body.ActionSystem().Task<ChargeTask>(false);
            if (charge && charge->IsActive()) return false;
            continue;
        }
        // Rows that compare nothing are passed over. A step that has only such rows, or none, gets
        // through to the true at the end.
        if (condition.op == Condition::Op::None || condition.type == None) continue;
        const Blackboard& board = body.Blackboard();
        // Whatever is left besides State and IntValue is compared as text, because None and Charge
        // have been dealt with above.
        const bool equal = condition.type == State      ? body.AnimationSystem().CurState() == condition.stateVar
                           : condition.type == IntValue ? board.Get<int32_t>(condition.valueName) == condition.intValue
                                                        : board.Get<String>(condition.valueName) == condition.stringValue;
        // Op is either Equal or NotEqual by now. With NotEqual and differing values this is false
        // == false, so the step may run.
        return equal == (condition.op == Condition::Op::Equal);
    }
    return true;
}
// Doesn't ask CanExecute; that is up to whoever calls it. The event follows even where OnExecute
// returned early without doing anything, so it says that the step had its turn, not that it had an
// effect.
void Header::Execute(IActor& body) const {
    OnExecute(body);
    body.Events().ActionArgExecuted(body, *this);
}

// Starts from the actor's own position, which stays the answer for Self, for a reserved position
// that isn't set and for Target without an aim.
Vec3 GetTargetPosWithOriginType(const IActor& body, OriginType originType, float actionRange) {
    const Vec3 from = body.Position();
    Vec3 point = from;
    if (originType == OriginType::ReservedPosition) {
        point = body.ActionSystem().GetReservedPosition().value_or(from);
    } else if (const ActionTarget* aim = originType == OriginType::Target ? body.ActionSystem().ActionTarget() : nullptr; aim && *aim) {
        // A direction is followed to the full range. An actor as aim gives his present position;
        // if he is dead or gone, the point lies straight ahead at full range.
        if (aim->type == ActionTargetType::Direction) point = from + aim->vec.value_or(body.Forward()) * actionRange;
        else if (aim->type == ActionTargetType::Position) point = aim->vec.value_or(from);
        else point = aim->target && !aim->target->IsDead() ? aim->target->Position() : from + body.Forward() * actionRange;
    }
    // Pulls a point that is too far back along the line to it. With a range of 4 and a point 10
    // away the factor is 0.4, and the difference in height shrinks by it too. At distance 0 and
    // range 0 the comparison is false, so nothing is divided by zero.
    const float distance = MathHelper::Distance2D(from, point);
    return actionRange < distance ? from + (point - from) * (actionRange / distance) : point;
}

// A blow around himself reaches as far as its areas do; one placed elsewhere reaches as far as it
// can be placed.
float Hit::GetActionRange() const { return originType == OriginType::Self ? HitAreaUtility::GetMaxRange(hitAreas) : maxDist; }
void Hit::OnExecute(IActor& body) const {
    // The range also limits where the blow is placed. For Self it has no influence on that, as the
    // point is the actor's own position.
    if (body.ActionSystem().HasValidActionTargetFor(State()))
        body.ActionSystem().Hit(*this, GetTargetPosWithOriginType(body, originType, GetActionRange()));
}

void Rush::OnExecute(IActor& body) const {
    // He stops at nine tenths of his range, so that the target is still within it if it shifts a
    // little.
    constexpr float WellWithin = 0.9f;
    IActor* target = body.AISystem().GetTarget(true);
    const RuntimeActionData* data = body.ActionSystem().ActionData();
    if (!target || !data) return;
    // He turns before the gap is checked, so he faces the target even when he stays where he is.
    body.LookAt(target->Position(), true);
    // With a range of 2 and a target of radius 0.5 the reach is 0.9 * 2 + 0.5 = 2.3. A target 5
    // away leaves a gap of 2.7.
    const float reach = WellWithin * data->GetMaxActionRange(body.AnimationSystem().CurState()) + target->Radius();
    const float gap = MathHelper::Distance2D(body.Position(), target->Position()) - reach;
    // There is no partial rush: a gap of 2.7 with a maxDist of 2 means that he doesn't move at
    // all. A gap above zero also means that the two don't stand on one spot, so the direction
    // below has a length.
    if (gap <= 0 || gap > maxDist) return;
    const Vec3 way = Normalized((target->Position() - body.Position()) * Vec3{1, 0, 1});
    // The pace is handed over as 1 / speed, which is 0.1 for the default speed of 10.
    body.ActionSystem().PlayNullMove(nullptr, NullMoveType::Rush, body.Position() + way * gap, 1 / speed, Ease::Linear,
                                     AnimationStateType::None);
}

float Move::GetActionRange() const {
    // A Direction move of x 3 and z 4 reaches 5. Moves to a reserved position or to a projectile
    // count as reaching nobody.
    return type == Kind::Direction ? Length(Vec2{x, z}) : type == Kind::TargetingPosition || type == Kind::SlavePosition ? maxDist : 0;
}
void Move::OnExecute(IActor& body) const {
    IActionSystem& action = body.ActionSystem();
    // Runs once in a state; without this a step that comes up again would start the move anew.
    if (action.IsActionExecutedInCurrentState(*this)) return;
    // x and z are seen from the way he faces now. Only Direction keeps this point; the other kinds
    // replace it or return.
    Vec3 to = body.Position() + Rotate(body.Object().Rotation(), {x, 0, z});
    IActor* follows = nullptr;
    // Shifts a place by targetOffset, turned to the line from him to that place. If he already
    // stands there the line has no length, and his own forward is taken. The height of the turned
    // offset is dropped.
    const auto offset = [this, &body](Vec3 place) {
        if (targetOffset == Vec3{}) return place;
        const Vec3 way = (place - body.Position()) * Vec3{1, 0, 1};
        return place + Rotate(LookRotation(Length(way) > 0 ? way : body.Forward()), targetOffset) * Vec3{1, 0, 1};
    };
    switch (type) {
        case Kind::Direction: {
            // Who has shown his line stays on it: at the edge of the ground the nearest place to stand on lies beside it.
            const List<WarningInfo>* marks = action.GetWarningInfos();
            NavHit edge;
            if (marks && marks->size() > 0 && PathFinder::Raycast(body.Position(), to, edge)) to = edge.position;
            break;
        }
        case Kind::TargetingPosition:
            if (const ActionTarget* aim = action.ActionTarget(); aim && aim->type == ActionTargetType::Actor) follows = aim->target.Get();
            // Somebody dead or out of reach isn't followed. With a maxDist of 6 and a radius of
            // 0.5 he is followed at 6.5 away but not at 6.6; beyond that the move goes to the
            // fixed point worked out next.
            if (follows &&
                (follows->IsDead() || MathHelper::Distance2D(body.Position(), follows->Position()) > maxDist + follows->Radius()))
                follows = nullptr;
            to = GetTargetPosWithOriginType(body, OriginType::Target, maxDist);
            // Without an aim the point above would be his own position, so he goes straight ahead
            // by maxDist instead. The offset applies only to an aimed place, and after the limit,
            // so it can carry the end beyond maxDist.
            if (const ActionTarget* aim = action.ActionTarget(); !aim || !*aim) to = body.Position() + body.Forward() * maxDist;
            else if (aim->type == ActionTargetType::Position) to = offset(to);
            break;
        case Kind::ReservedPosition:
            // Without a reserved position there is nowhere to go, and no move is played.
            if (!action.GetReservedPosition()) return;
            to = offset(*action.GetReservedPosition());
            break;
        case Kind::SlavePosition: {
            const auto* slaves = body.SummonMaster().Slaves();
            // The first living one in the list is taken, not the nearest. The empty iterator only
            // fills the other branch; the check below looks at slaves first and so never compares
            // it.
            const auto first = slaves ? std::find_if(slaves->begin(), slaves->end(), [](const auto& one) { return one && !one->IsDead(); })
                                      : std::vector<Ref<IActor>>::const_iterator();
            if (!slaves || first == slaves->end()) return;
            to = offset((*first)->Position());
            break;
        }
        case Kind::ProjectileWaitingForReturn: {
            const auto& flying = body.GetWorld().Service<ProjectileManager>().Projectiles;
            // Takes the first projectile of his own that waits to be called back; with none there
            // is no move. targetOffset isn't applied to its place.
            const auto first = std::find_if(flying.begin(), flying.end(),
                                            [&](const auto& one) { return one && one->Shooter() == &body && one->IsWaitingForReturn(); });
            if (first == flying.end()) return;
            to = (*first)->Object().Position();
            break;
        }
    }
    const bool looksThere = lookTargetPos || (type != Kind::Direction && type != Kind::TargetingPosition);
    // Whoever is followed is looked at directly, since the end point may lie short of him.
    Vec3 look = follows ? follows->Position() : to;
    // The turn is measured from the line to that place if he looks there, otherwise from the way
    // he faces. A lookRotation of 90 puts him side-on to it.
    if (lookRotation != 0)
        look = body.Position() + MathHelper::RotateVector(looksThere ? look - body.Position() : body.Forward(), lookRotation);
    // This has to come after the end point is worked out: a Direction move is reckoned from his
    // rotation, and turning him earlier would bend its path.
    if (looksThere || lookRotation != 0) body.LookAt(look, true);
    // If no point to move to is found, the move is still played, with his own position as its end.
    action.PlayActionMove(*this, PathFinder::CalculateNullMove(body.Position(), to).value_or(body.Position()), follows);
}

void Charge::OnExecute(IActor& body) const { body.ActionSystem().BeginCharge(nextState, maxTime); }
void Flash::OnExecute(IActor& body) const {
    // A OneShot flash does nothing when the step runs.
    if (flashType == Kind::Sequential) body.ActionSystem().Task<FlashTask>(true)->Play(body, *this);
}
void Absorb::OnExecute(IActor& body) const { body.ActionSystem().Absorb(*this); }
void Swallow::OnExecute(IActor& body) const { body.ActionSystem().Swallow(*this); }

Vec3 FireProjectile::GetStartPosition(const GameObject& launcher) const {
    // An empty name and the text "None" both mean the launcher itself.
    const bool hasBone = !boneName.empty() && boneName != "None";
    const ModelData* figure = launcher.Get<ModelData>();
    // A launcher with ModelData is asked for the bone there; otherwise its child objects are
    // searched by name.
    const GameObject* from = !hasBone ? &launcher : figure ? figure->Bone(boneName.View()) : launcher.FindDeep(boneName.View());
    // localOffset turns with the bone. If the bone isn't found, the launcher's bare position is
    // used, without the offset.
    return from ? from->Position() + Rotate(from->Rotation(), localOffset) : launcher.Position();
}
void FireProjectile::OnExecute(IActor& body) const {
    if (body.ActionSystem().HasValidActionTargetFor(State())) body.Exec(&FireProjectileCmd::Create(body, *this));
}
void ReturnProjectile::OnExecute(IActor& body) const { body.Exec(&ReturnProjectileCmd::Create(body, *this)); }
float CreateAoE::GetActionRange() const {
    // The first that fits decides: an area for himself counts by its own radius, then maxDist if
    // it is set, then the custom areas, and otherwise 0.
    return target == TargetType::Self ? range.value : maxDist > 0 ? maxDist : useCustomHitAreas ? HitAreaUtility::GetMaxRange(hitAreas) : 0;
}
void CreateAoE::OnExecute(IActor& body) const {
    // Like Move, at most once in a state, so a step that comes up again doesn't lay a second area.
    if (!body.ActionSystem().IsActionExecutedInCurrentState(*this) && body.ActionSystem().HasValidActionTargetFor(State()))
        body.Exec(&CreateAoeCmd::Create(body, *this, AreaOfEffect::PlaceOf(body, *this), nullptr));
}
// Null stands for all of his areas; passing this step limits it to those of its skill.
void DestroyAoE::OnExecute(IActor& body) const { AreaOfEffect::DestroyAllOf(body, checkAll ? nullptr : this); }
void ShowWarningMark::OnExecute(IActor& body) const {
    // The charge time comes from the skill bound to this step's state. Without such a skill no
    // mark is shown.
    if (const Skill* skill = body.SkillSystem().GetBindingSkill(State()))
        body.ActionSystem().ShowWarningMark(*this, skill->Data().chargeTime);
}
/// For whom this blow is, which needn't be whom he fights otherwise. One for a place or a way is for the nearest there.
static IActor* AimedAt(IActor& body) {
    constexpr float Anywhere = std::numeric_limits<float>::max();
    const ActionTarget* aim = body.ActionSystem().ActionTarget();
    // A target in the aim goes before any place or direction that it holds as well.
    if (aim && aim->target) return aim->target.Get();
    // With neither a target nor a vector to go by, whom he fights otherwise is the answer.
    if (!aim || !aim->vec) return body.AISystem().GetTarget(true);
    const ActorFinder::Query foes{.actor = body};
    // A place looks for the nearest foe around it; a direction looks for one along it from where
    // he stands. Neither search is limited in distance.
    return aim->type == ActionTargetType::Position ? ActorFinder::FindNearestActorInRange(foes, *aim->vec, Anywhere)
                                                   : ActorFinder::FindActorInFwdRange(foes, body.Position(), *aim->vec, Anywhere);
}
void BeginFocusTime::OnExecute(IActor& body) const {
    ActorManager& actors = ActorManager::Instance();
    actors.BeginFocusTime(body);
    // The focus time has begun by now whether or not anybody is meant. Only an enemy is added to
    // it, so a blow meant for a friend adds nobody.
    if (IActor* meant = AimedAt(body); meant && meant->IsEnemyOf(body)) actors.AddFocusTimeTarget(body, *meant);
}
void EndFocusTime::OnExecute(IActor& body) const { ActorManager::Instance().EndFocusTime(body); }
int32_t ChangeState::GetStackCount(const IActor& body) const {
    const Skill* skill = body.SkillSystem().GetBindingSkill(State());
    // Also 0 if no skill is bound to this step's state.
    return skill ? body.Parameter().GetStackCount(ActorStackType(skill->Data().requireStackType)) : 0;
}
void ChangeState::OnExecute(IActor& body) const {
    if (body.IsDead()) return;
    // Too few stacks and ignoreIfNoReqStack set: the step does nothing, and stateIfNoReqStack
    // isn't considered either.
    if (ignoreIfNoReqStack && GetStackCount(body) < reqStackCount) return;
    IAnimationSystem& animation = body.AnimationSystem();
    const auto change = [this, &animation](AnimationStateType next) {
        if (force) animation.ForceChangeState(next);
        else animation.ChangeState(next);
    };
    // If this parses to None there is no other state to go to, and the stack isn't checked again
    // below.
    const AnimationStateType otherwise = AnimationStateUtility::Parse(stateIfNoReqStack.View());
    const Skill* skill = otherwise != AnimationStateType::None ? body.SkillSystem().GetBindingSkill(State()) : nullptr;
    // At least one stack is asked for here even if reqStackCount is 0. The other state is entered
    // at once, without waiting for delay.
    if (skill && skill->Data().requireStackType != 0 && GetStackCount(body) < std::max(1, reqStackCount)) return change(otherwise);
    const AnimationStateType next = AnimationStateUtility::Parse(state.View());
    // With a delay of 0.5, a step that runs 0.3 s into the state reserves the change, and one at
    // 0.5 s or later makes it now. force matters only for a change made now.
    if (animation.CurStateElapsedTime() < delay.value) animation.ReserveChangeState(next, delay.value);
    else change(next);
}
// With max at or below min there is nothing to draw, and min is stored. A value is written each
// time, so conditions don't read one left from an earlier run.
void Random::OnExecute(IActor& body) const { body.Blackboard().Set(storeResult, max > min ? BattleRandom::Range(min, max) : min); }

void Summon::OnExecute(IActor& body) const {
    const Skill* skill = body.SkillSystem().GetBindingSkill(State());
    if (!skill || !body.ActionSystem().HasValidActionTargetFor(State())) return;
    // They come at the aim, at most maxDist away. The command receives a pointer to this step,
    // which is shared by all actors of the model and mustn't be changed for one of them.
    body.Exec(SummonCmd::Create(body, *skill,
                                {.opIdx = opIdx,
                                 .selfOpIdx = selfOpIdx,
                                 .pos = GetTargetPosWithOriginType(body, OriginType::Target, GetActionRange()),
                                 .range = range,
                                 .refArg = this}));
}
/// Calls with each whom he has summoned and who lives.
template <class Visit>
static void ForSlaves(IActor& body, Visit visit) {
    // Goes through a copy of the list, because a visit such as a self-destruct may change the list
    // itself. Whether one lives is asked just before his visit, so whoever died through an earlier
    // one is left out.
    if (const auto* slaves = body.SummonMaster().Slaves())
        for (const auto& slave : std::vector(*slaves))
            if (slave && !slave->IsDead()) visit(*slave);
}
void ExecuteSlave::OnExecute(IActor& body) const {
    ForSlaves(body, [&](IActor& slave) {
        // The slave's action is aimed at the one who summoned him, not at that one's target.
        slave.Exec(&ExecuteActionCmd::Create(slave, skillState, {.type = ActionTargetType::Actor, .target = &body, .vec = {}}));
    });
}
void DestructSlave::OnExecute(IActor& body) const {
    ForSlaves(body, [this](IActor& slave) { slave.Exec(&SelfDestructCmd::Create(slave, noEffectOnDie)); });
}
void SelfDestruct::OnExecute(IActor& body) const { body.Exec(&SelfDestructCmd::Create(body, noEffectOnDie)); }

void Cancelable::OnExecute(IActor& body) const {
    // The skill is the one bound to the state in which this step stands; without one nothing
    // happens.
    if (Skill* skill = body.SkillSystem().GetBindingSkill(State()))
        skill->SetCancelable(State(), AnimationStateUtility::Parse(endState.View()));
}
void SetGradation::OnExecute(IActor& body) const {
    // The skill is found by targetState, not by this step's own state, so one skill can prepare
    // another.
    Skill* skill = body.SkillSystem().GetBindingSkill(AnimationStateUtility::Parse(targetState.View()));
    if (!skill) return;
    // Used only for a negative gradationIdx. With three gradations and a ready index of 0 this is
    // 2, and 1 is passed on; from a ready index of 1 it wraps to 0, and -1 is passed on, just as
    // for a gradationIdx of 0. The max keeps the remainder from dividing by zero.
    const int32_t afterNext = (skill->GradationReadyIdx() + 2) % std::max(1, skill->Data().maxGradation);
    skill->ReadyGradationIdx((gradationIdx < 0 ? afterNext : gradationIdx) - 1);
    if (invalidateCooltime) skill->InvalidateCooldown();
}

void Destroy::OnExecute(IActor& body) const {
    // Bodies that weren't summoned have no such bond, hence the null check below.
    const SummonSlave* bond = body.FindSystem<SummonSlave>();
    // A body that is to stay after death, or a summoned one that has already despawned, is left
    // alone. Dissolve is called only past this check, and what it returns goes to DestroyActor.
    if (!body.ActionSystem().DontDestroyAfterDie() && !(bond && bond->IsDespawned()))
        body.DestroyActor(body.RenderingSystem().Dissolve(dissolve));
}

}  // namespace ActionArg
}  // namespace game
