/*
 * Carries out the timed steps of an action on the actor who performs it. Execute runs the
 * OnExecute of the step's own type and then raises ActionArgExecuted; CanExecute is a separate
 * question that Execute doesn't ask. The steps hold no state of their own and work through the
 * body's systems, or hand over to Projectile and AreaOfEffect. Steps that need a place share
 * GetTargetPosWithOriginType, which keeps it within reach.
 */
#include "battle/skill/ActionArg.h"

#include "battle/MathHelper.h"
#include "battle/actor/BattleTime.h"
#include "battle/actor/IActor.h"
#include "battle/camera/CameraController.h"
#include "battle/mind/PathFinder.h"
#include "battle/skill/ActionData.h"
#include "battle/skill/AreaOfEffect.h"
#include "battle/skill/Projectile.h"
#include "core/MersenneTwister.h"
#include "engine/object/GameObject.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(OriginType, Target, Self, ReservedPosition)
RECORD_ENUM(ShoveType, Absolute, Relative)
RECORD_ENUM(ShoveDirectionType, Linear, Circular)
RECORD(ActionVariableFloat, value)
RECORD(HitInfo, opIdx, target, maxHitTargetNo, hitAreas, targetState, shoveDistance, shoveDuration)

namespace ActionArg {

RECORD_ENUM(Condition::Kind, None, Charge, State, IntValue, StringValue)
RECORD_ENUM(Condition::Op, None, Equal, NotEqual)
RECORD_ENUM(Move::Kind, Direction, TargetingPosition, ReservedPosition, SlavePosition, ProjectileWaitingForReturn)
RECORD_ENUM(FireProjectile::Kind, Direction, Targeting, TargetingPosition, ReservedPosition)
RECORD(Condition, type, stateVar, op, valueName, stringValue, intValue)
RECORD(Header, key, clipName, disable, conditions)
RECORD_OF(Hit, Header, opIdx, applyGroupId, originType, maxDist, target, targetState, maxTargetNo, shoveDirectionType, shoveType,
          shoveDistance, shoveDuration, shoveTweenType, hitAreas, shakeIntensity, shakeDecay, shakeDuration, effectPath,
          excludeActionRangeCalc)
RECORD_OF(Rush, Header, maxDist, speed)
RECORD_OF(Move, Header, type, x, y, z, duration, maxDist, tweenType)
RECORD_OF(ReservePosition, Header, target, useMaxDist, targetAreas)
RECORD_IN(FireProjectile, Shot, angle)
RECORD_OF(FireProjectile, Header, type, speed, maxDist, applyGroupId, resourcePath, explosionSound, localOffset, colliderSize, hitInfos,
          projectiles)
RECORD_OF(CreateAoE, Header, range, interval, duration, maxDist, originType, resourcePath, hitInfos)
RECORD_OF(Effect, Header, resourcePath, boneName, loop)
RECORD_IN(PlaySound, Clip, name)
RECORD_OF(PlaySound, Header, clips)
RECORD_OF(ShakeCamera, Header, intensity, decay, duration, force)
RECORD_OF(ChangeState, Header, state, force)
RECORD_OF(Destroy, Header)

bool Header::CanExecute(const IActor& body) const {
    if (disable) return false;
    for (const Condition& condition : conditions) {
        // Conditions of another kind than State, or without an op, are passed over; if there are
        // no others, the step may run.
        if (condition.op == Condition::Op::None || condition.type != Condition::Kind::State) continue;
        const bool equal = body.AnimationSystem().CurState() == condition.stateVar;
        // With NotEqual and two different states this reads false == false, and so gives true.
        return equal == (condition.op == Condition::Op::Equal);
    }
    return true;
}
void Header::Execute(IActor& body) const {
    // The event follows even if OnExecute gave up early, for want of a target for instance.
    // Listeners can't take it as proof that something happened.
    OnExecute(body);
    body.Events().ActionArgExecuted(body, *this);
}

// Whatever is missing falls back on the body: no reserved position or no aim gives its own place,
// and a target that is gone or dead gives a point straight ahead at full range.
Vec3 GetTargetPosWithOriginType(const IActor& body, OriginType originType, float actionRange) {
    const Vec3 from = body.Position();
    Vec3 point = from;
    if (originType == OriginType::ReservedPosition) {
        point = body.ActionSystem().GetReservedPosition().value_or(from);
    } else if (const ActionTarget* aim = originType == OriginType::Target ? body.ActionSystem().ActionTarget() : nullptr; aim && *aim) {
        if (aim->type == ActionTargetType::Direction) point = from + aim->vec.value_or(body.Forward()) * actionRange;
        else if (aim->type == ActionTargetType::Position) point = aim->vec.value_or(from);
        else point = aim->target && !aim->target->IsDead() ? aim->target->Position() : from + body.Forward() * actionRange;
    }
    const float distance = MathHelper::Distance2D(from, point);
    // Pulls a point that is too far back along the line to it: with a range of 5 and a target 10
    // away the factor is 0.5, half the way. The division is only reached if the distance is
    // greater than the range, so a target on the same spot does no harm.
    return actionRange < distance ? from + (point - from) * (actionRange / distance) : point;
}

// Around the body itself the hit areas tell the reach, and maxDist counts for nothing.
float Hit::GetActionRange() const { return originType == OriginType::Self ? HitAreaUtility::GetMaxRange(hitAreas) : maxDist; }
void Hit::OnExecute(IActor& body) const {
    if (body.ActionSystem().HasValidActionTargetFor(State()))
        body.ActionSystem().Hit(*this, GetTargetPosWithOriginType(body, originType, GetActionRange()));
}

void Rush::OnExecute(IActor& body) const {
    constexpr float WellWithin = 0.9f;
    IActor* target = body.AISystem().GetTarget(true);
    const RuntimeActionData* data = body.ActionSystem().ActionData();
    if (!target || !data) return;
    body.LookAt(target->Position(), true);
    // He stops a little inside his range, measured from the target's edge: a range of 2 and a
    // radius of 0.5 give 0.9 * 2 + 0.5 = 2.3. From 5 away that leaves a gap of 2.7.
    const float reach = WellWithin * data->GetMaxActionRange(body.AnimationSystem().CurState()) + target->Radius();
    const float gap = MathHelper::Distance2D(body.Position(), target->Position()) - reach;
    // A gap above maxDist means no rush at all, not a shorter one. He has turned to the target by
    // then in either case.
    if (gap <= 0 || gap > maxDist) return;
    // Height is taken out, so that he runs level even if the target stands higher or lower.
    const Vec3 way = Normalized((target->Position() - body.Position()) * Vec3{1, 0, 1});
    // The gap doesn't enter into the time: 1 / speed goes where Move passes its duration, so a
    // speed of 10 gives 0.1 for a long rush and a short one.
    body.ActionSystem().PlayNullMove(nullptr, NullMoveType::Rush, body.Position() + way * gap, 1 / speed, Ease::Linear,
                                     AnimationStateType::None);
}

float Move::GetActionRange() const {
    // A Direction move reaches as far as its offset on the ground: x 3 and z 4 make 5. A reserved
    // position counts as 0.
    return type == Kind::Direction ? Length(Vec2{x, z}) : type == Kind::TargetingPosition || type == Kind::SlavePosition ? maxDist : 0;
}
void Move::OnExecute(IActor& body) const {
    // A move happens once in a state, however often its step comes up.
    if (body.ActionSystem().IsActionExecutedInCurrentState(*this)) return;
    // The offset turns with the body, so z leads to where it faces. The height y is not used.
    Vec3 to = body.Position() + Rotate(body.Object().Rotation(), {x, 0, z});
    // The kinds not handled here, and a reserved position that was never set, end without a move.
    if (type == Kind::TargetingPosition) to = GetTargetPosWithOriginType(body, OriginType::Target, maxDist);
    else if (type == Kind::ReservedPosition && body.ActionSystem().GetReservedPosition()) to = *body.ActionSystem().GetReservedPosition();
    else if (type != Kind::Direction) return;
    // If the path finder has no answer, the move still plays, but on the spot.
    to = PathFinder::CalculateNullMove(body.Position(), to).value_or(body.Position());
    // A tweenType of 0 stands for OutQuad.
    body.ActionSystem().PlayNullMove(nullptr, NullMoveType::Normal, to, duration, tweenType ? Ease(tweenType) : Ease::OutQuad,
                                     AnimationStateType::None);
}

void FireProjectile::OnExecute(IActor& body) const { Projectile::Fire(body, *this); }
void CreateAoE::OnExecute(IActor& body) const { AreaOfEffect::Create(body, *this); }
void Effect::OnExecute(IActor& body) const { body.EffectSystem().PlayEffect(*this); }
void PlaySound::OnExecute(IActor& body) const {
    // An empty list would make the upper bound -1 and leave nothing to pick.
    if (!clips.empty())
        body.SoundSystem().PlaySound(clips[size_t(MersenneTwister::Range(0, int32_t(clips.size()) - 1))].name, false, false);
}
void ShakeCamera::OnExecute(IActor& body) const {
    CameraController* camera = CameraController::Instance();
    // Unless forced, only the body under control shakes the camera, or every fighter's blows
    // would.
    if (camera && (force || body.IsControlled())) camera->Shake(intensity, decay, duration);
}
void ChangeState::OnExecute(IActor& body) const {
    // The dead keep their state; not even force gets past this.
    if (body.IsDead()) return;
    const AnimationStateType next = AnimationStateUtility::Parse(state.View());
    if (force) body.AnimationSystem().ForceChangeState(next);
    else body.AnimationSystem().ChangeState(next);
}
void Destroy::OnExecute(IActor& body) const {
    if (!body.ActionSystem().DontDestroyAfterDie()) body.DestroyActor(body.RenderingSystem().Dissolve("die"));
}

}  // namespace ActionArg
}  // namespace game
