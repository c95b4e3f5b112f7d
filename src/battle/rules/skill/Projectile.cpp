/*
 * Carries a shot from its firing to its burst: what it is aimed at, the course it flies, whom it
 * strikes, and whether it then bounces, returns or splits. Fire and Spring both go through Create,
 * and the flight is a series of legs, each opened by BeginLeg. UpdateByTime works out the next
 * point, sweeps the way to it for bodies and walls, and only then moves. A meeting or an arrival
 * either opens another leg or ends in Hit and Explode. Split shots share one ricochet module,
 * which holds their common hit count and limits how many fly at once.
 */
#include "battle/rules/skill/Projectile.h"

#include <limits>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/AreaOfEffect.h"
#include "battle/rules/skill/ShotCmds.h"
#include "battle/rules/skill/SummonCmd.h"
#include "core/VantorHelper.h"
#include "data/HeroRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"

namespace game {

MEMBERS(Projectile)

namespace {

constexpr float Near = 0.05f;  // of its goal: it is there

Vec3 Flat(Vec3 v) { return v * Vec3{1, 0, 1}; }
// Only shots for which this holds also look for props and chests when they strike.
bool AcceptsEnemies(TargetType target) {
    return target == TargetType::Enemy || target == TargetType::All || target == TargetType::EnemyAndFriend;
}

}  // namespace

// ---- the shot ----

Projectile::Aim Projectile::AimOf(const IActor& shooter, const Arg& arg, const ActionTarget* target) {
    const float range = arg.GetActionRange();
    const Vec3 from = shooter.Position();
    // Without a usable target the shot goes straight ahead to its full range.
    Aim aim{nullptr, from + shooter.Forward() * range};
    if (!target || !*target) return aim;
    switch (target->type) {
        case ActionTargetType::Position:
            aim.point = target->vec.value_or(aim.point);
            break;
        case ActionTargetType::Direction:
            aim.point = from + target->vec.value_or(shooter.Forward()) * range;
            break;
        case ActionTargetType::Actor:
            if (!target->target) break;
            // A guided shot takes its target at any distance, an unguided one only within range
            // plus a little slack. With range 8, somebody 8.05 away is still the target; somebody
            // 9 away only gives the direction, and the shot ends 8 from the shooter.
            if (arg.isGuided || MathHelper::ActorDistanceWithRadius(from, *target->target) <= range + 0.1f)
                aim.target = target->target.Get();
            else aim.point = from + Normalized(Flat(target->target->Position() - from)) * range;
            break;
        default:
            break;
    }
    return aim;
}

// Skips numbers already taken by groups that came in through Get: with lastId 0 and groups 1 and 2
// known, the new one becomes 3.
const Projectile::Group& ProjectileRicochetSystem::Create() {
    while (std::ranges::any_of(modules, [this](const auto& one) { return one->id == lastId + 1; })) ++lastId;  // another machine led him
    return Get(++lastId);
}
// The reference points into the list and holds only until another group is added, so whoever keeps
// a group copies the pointer.
const Projectile::Group& ProjectileRicochetSystem::Get(int32_t id) {
    for (const auto& known : modules)
        if (known->id == id) return known;
    return modules.emplace_back(std::make_shared<ProjectileRicochetModule>(ProjectileRicochetModule{.id = id}));
}

IActor* Projectile::FindAhead(const IActor& shooter, const Arg& arg) {
    return ActorFinder::FindActorInFwdRange({.actor = shooter, .targetType = arg.target}, shooter.Position(), shooter.Forward(),
                                            arg.maxDist);
}
void Projectile::Fire(IActor& shooter, const Arg& arg, const ActionTarget* target, Group group) {
    Aim aim = AimOf(shooter, arg, target);
    NavHit edge;  // whoever is to come out of it needs ground to stand on
    // A shot that summons is cut short at the edge of the walkable ground, unless it flies at an
    // actor.
    if (!aim.target && arg.summon.enabled && PathFinder::Raycast(shooter.Position(), aim.point, edge)) aim.point = edge.position;
    if (group && !aim.target) aim.target = FindAhead(shooter, arg);
    // An action that lists no shots still fires one, with no angle of its own beyond that of the
    // action.
    static const List<Arg::Shot> one{{}};
    for (const Arg::Shot& shot : arg.projectiles.empty() ? one : arg.projectiles)
        Create(shooter, arg, aim, arg.angle + shot.angle, group, nullptr);
}
void Projectile::Spring(IActor& shooter, const Arg& arg, IActor& target, Group group, IActor& source) {
    Create(shooter, arg, {&target, target.Position()}, 0, std::move(group), &source);
}

void Projectile::Create(IActor& shooter, const Arg& arg, const Aim& aim, float angle, Group ricochet, IActor* source) {
    // DestinationOf dereferences the reserved position unchecked, so without one nothing may be
    // created.
    if (arg.type == Arg::Kind::ReservedPosition && !shooter.ActionSystem().GetReservedPosition()) return;
    const Skill* skill = shooter.SkillSystem().GetBindingSkill(arg.State());
    if (!skill) skill = shooter.SkillSystem().GetDummySkill();
    Projectile& made = shooter.GetWorld().Create("Projectile").Add<Projectile>();
    made._id = ++shooter.GetWorld().Service<ProjectileManager>().LastId;
    made._shooter = &shooter;
    made._arg = &arg;
    made._skillType = skill ? skill->Type() : 0;
    made._ricochet = std::move(ricochet);
    // Joined before the flight starts, so that Split counts this one among the living members of
    // the group.
    if (made._ricochet) made._ricochet->projectiles.push_back(&made);
    made.Object().SetLayer(shooter.Object().Layer());
    made.Start(aim, angle, source);
    shooter.Events().ProjectileFired(shooter, made);
    shooter.GetWorld().Service<ProjectileManager>().Projectiles.push_back(&made);
    shooter.Events().Destroyed.Add(&made, [&made](IActor&) { made.Object().Destroy(); });
    // While the manual updator is active it alone drives the flight, and OnUpdate stays idle;
    // otherwise the time would be counted twice.
    if (BattleManualUpdator::IsActivating())
        BattleManualUpdator::Instance().ActorsStepped.Add(&made, [&made](float seconds) { made.UpdateByTime(seconds); });
}

void Projectile::Start(const Aim& aim, float angle, IActor* source) {
    // Set before anything else, since IsGuided and AdjustHeight below both read it.
    _target = aim.target;
    if (source) _met.push_back(&source->Object());  // from whom it springs off
    const Vec3 from = source ? source->CenterPos() : _arg->GetStartPosition(_shooter->Object());
    // Height of the start above the ground. AdjustHeight adds it to the ground at the destination:
    // started 1.5 above ground and aimed where the ground lies at 3, the shot ends at 4.5.
    _offsetY = from.y - PathFinder::GetBottomHeight(from);
    _delay = source ? 0 : _arg->delay;
    _dir = _shooter->Forward();
    Object().SetPosition(from);

    // DestinationOf measures the direction to a target from here, so this has to stand before the
    // call, though BeginLeg sets it again.
    _start = from;
    const bool aimsAtBody = IsGuided();
    const Vec3 dest = AdjustHeight(aimsAtBody ? _target->CenterPos() : DestinationOf(aim, angle));
    // Split found nobody else around, so the shot springs off a body and back at the same one. It
    // needs a way to fly, and gets a turning point 2 away in a random direction.
    if (source && source == aim.target) {
        const float turn = BattleRandom::Range(0.0f, 360.0f) * Pi / 180;
        _turnAround = dest + Vec3{exact::Cos(turn), 0, exact::Sin(turn)} * 2.0f;
    }
    BeginLeg(dest, _arg->maxDist, _arg->speed);
    const Vec3 ahead = _turnAround.value_or(dest) - from;
    // If the way is too short or goes straight up or down, the shooter's forward direction stays
    // in force, so that hit areas still have one.
    if (Length(Flat(ahead)) > 0.01f) _dir = Normalized(Flat(ahead));
    if (Length(ahead) > 0.01f) Object().SetRotation(LookRotation(ahead));
}

Vec3 Projectile::DestinationOf(const Aim& aim, float angle) const {
    const Vec3 from = _shooter->Position();
    if (_arg->type == Arg::Kind::ReservedPosition) return *_shooter->ActionSystem().GetReservedPosition();
    if (!aim.target) {
        // Height is dropped here and decided afterwards by AdjustHeight; the distance to the aimed
        // point is kept, and only the direction is turned by the angle.
        const Vec3 way = Flat(aim.point - from);
        return from + (angle != 0 ? MathHelper::RotateVector(way, angle) : way);
    }
    // Aimed at an actor, a shot of another kind goes to where he stands, and the angle has no
    // effect.
    if (_arg->type != Arg::Kind::Direction) return aim.target->Position();
    if (const auto* body = dynamic_cast<const Character*>(_shooter.Get()); body && body->ShootsStraightAhead())
        return from + _shooter->Forward() * _arg->maxDist;
    const Vec3 way = Normalized(Flat(aim.target->Position() - _start));
    // It flies through the target to its full reach, and further if he stands further: with
    // maxDist 10, a target 4 away gives 10, and one 12 away gives 12.
    return from + MathHelper::RotateVector(way, angle) * std::max(MathHelper::Distance2D(from, aim.target->Position()), _arg->maxDist);
}

Vec3 Projectile::AdjustHeight(Vec3 point) const {
    const float ground = PathFinder::GetBottomHeight(point);
    switch (_arg->destHeightType) {
        case Arg::DestHeight::Ground:
            point.y = ground;
            break;
        case Arg::DestHeight::Fixed:
            point.y = ground + _offsetY;
            break;
        case Arg::DestHeight::Center:
            point.y = _target ? _target->CenterPos().y : ground + _offsetY;
            break;
    }
    return point;
}

void Projectile::BeginLeg(Vec3 dest, float maxDist, float speed) {
    _start = Object().Position();
    _dest = dest;
    _elapsed = 0;
    _speed = speed;
    // The floor keeps the share of the leg flown, which is elapsed time over leg time, from
    // dividing by zero when start and destination coincide.
    _legTime = std::max(Length(_dest - _start) / speed, 0.001f);
    _fullTime = maxDist > 0 ? maxDist / speed : _legTime;  // no reach of its own: as far as it is
    if (_turnAround) _legTime = _fullTime / 2;
    // A short throw is not over at once. With maxDist 10 and speed 10 the full time is 1 second,
    // so a throw at something 2 away takes 0.5 seconds instead of 0.2.
    if (_arg->movementType == Arg::Path::Parabola) _legTime = std::max(_legTime, _fullTime / 2);
    const Vec3 way = _turnAround.value_or(_dest) - _start;
    const Quat turn = Length(way) > 0.01f ? LookRotation(way) : Object().Rotation();
    // The control points are given relative to the direction of flight, so they are turned into it
    // and laid off from the start.
    _control1 = _start + Rotate(turn, _arg->controlPoint1);
    _control2 = _start + Rotate(turn, _arg->controlPoint2);
}
void Projectile::BeginLeg(IActor& target, float maxDist, float speed) {
    _target = &target;
    // Target and start are set first because DestinationOf and AdjustHeight read them.
    _start = Object().Position();
    BeginLeg(_arg->type == Arg::Kind::Direction ? DestinationOf({&target, {}}, 0) : AdjustHeight(target.CenterPos()), maxDist, speed);
}

// ---- the flight ----

void Projectile::OnUpdate() {
    if (!BattleManualUpdator::IsActivating()) UpdateByTime(GetWorld().Clock().delta);
}

void Projectile::UpdateByTime(float seconds) {
    if (_exploded || Object().IsDying()) return;
    // Without a shooter there is nobody to strike for, so the shot vanishes without a burst.
    if (!_shooter) return Object().Destroy();
    if (IsWaitingForReturn() && _returnDelay >= 0) {
        // A delay of 0.5 with steps of 0.2 runs out in the third step, and the way back begins
        // within that same step.
        if ((_returnDelay -= seconds) > 0) return;
        if (!StartReturn(Arg::ReturnTo::None)) return;
    }
    if (_delay > 0) {
        // What is left of this step is not flown; the flight begins with the next one.
        _delay -= seconds;
        return;
    }
    // Checked before the time is added, so a held shot later goes on from the same point of its
    // curve.
    if (ActorManager::Instance().HoldsActionsOf(*_shooter)) return;
    _elapsed += seconds;
    if (_turnAround && _elapsed >= _legTime / 2 && _elapsed - seconds < _legTime / 2) _met.clear();  // on the way back to him

    // A target who can no longer be recognized is dropped on the first leg only. The destination
    // stays as it was last, and the shot flies on to it unguided.
    if (IsFirstLeg() && _target && !ActorExtensions::CanBeRecognizedForTargetBy(*_target, *_shooter, false)) _target = nullptr;
    // After a bounce or on the way back the target is followed even by shots that are not guided.
    if (_target && (!IsFirstLeg() || IsGuided())) _dest = AdjustHeight(_target->CenterPos());

    const Vec3 next = NextPoint(seconds);
    // The sweep needs the old position, so it comes before the move. When it returns true the shot
    // has burst, is waiting or has begun another leg, and the old next point no longer applies.
    if (MeetOnTheWay(next)) return;
    MoveTo(next);
    bool givesUp = false;
    if (!HasArrived(givesUp)) return;
    if (givesUp) End(nullptr, false);
    else Arrive();
}

Vec3 Projectile::NextPoint(float seconds) const {
    // Up to 1 the curves are functions of this share. Beyond it the shot goes straight on at its
    // speed, which lets it catch a target who has moved away.
    const float share = _elapsed / _legTime;
    if (share <= 1 && _arg->movementType == Arg::Path::Parabola) {
        Vec3 point = Lerp(_start, _dest, share);
        // The factor (1 - share) * share * 4 is 0 at both ends and 1 in the middle. A leg of half
        // the full time rises to half of parabolaHeight.
        point.y += (1 - share) * share * 4 * _arg->parabolaHeight * (_legTime / _fullTime);
        return point;
    }
    if (share <= 1 && _turnAround) return OnLoop(share);
    if (share <= 1 && _arg->movementType == Arg::Path::Bezier) return OnBezier(share);
    const Vec3 from = Object().Position(), way = _dest - from;
    const float left = Length(way), step = _speed * seconds;
    // Also covers a shot already at its destination: left is 0 then, and the division is not
    // reached.
    return step >= left ? _dest : from + way * (step / left);
}

/// Short shots swing out less.
Vec3 Projectile::OnBezier(float t) const {
    const float s = 1 - t;
    const Vec3 from = _start, chord = _dest - from;
    const Vec3 point = from * (s * s * s) + _control1 * (3 * s * s * t) + _control2 * (3 * s * t * t) + _dest * (t * t * t);
    // The bend is split into its parts across and above the chord. Only these are scaled by the
    // length of the leg, while the part along the chord is replaced by an even advance.
    const Vec3 ahead = Normalized(chord), right = Cross(ahead, {0, 1, 0}), up = Cross(right, ahead), bend = point - from;
    // A leg of 0.4 seconds out of a full time of 1 keeps 0.4 of its bend; longer legs never get
    // more than the whole.
    const float wide = std::min(_legTime / _fullTime, 1.0f);
    return from + right * (Dot(right, bend) * wide) + up * (Dot(up, bend) * wide) + ahead * (Length(chord) * t);
}

/// Out to the turning point on one side, and back on the other.
Vec3 Projectile::OnLoop(float share) const {
    const bool isOut = share < 0.5f;
    const Vec3 from = isOut ? _dest : *_turnAround, way = isOut ? *_turnAround - _dest : _dest - *_turnAround;
    // Each half runs the angle from 0 to Pi. At share 0.25 it is Pi / 2: half of the way out is
    // done, and the shot is at its widest, 0.4 of that way to the side. On the way back the cross
    // product changes sign, and with it the side.
    const float angle = 2 * (isOut ? share : share - 0.5f) * Pi, length = Length(way);
    return from + Normalized(way) * ((0.5f - 0.5f * exact::Cos(angle)) * length) +
           Normalized(Cross(way, {0, 1, 0})) * (exact::Sin(angle) * length * 0.4f);
}

void Projectile::MoveTo(Vec3 next) {
    GameObject& object = Object();
    const Vec3 way = next - object.Position();
    // A step straight up or down leaves the direction alone, since Hit uses it for hit areas and
    // shoves.
    if (Length(Flat(way)) >= 0.01f) _dir = Normalized(Flat(way));
    const bool turns = _arg->movementType != Arg::Path::Parabola || _arg->lookParabolaMoveDirection;
    if (turns && Length(way) > 0.0001f) object.SetRotation(LookRotation(way));
    object.SetPosition(next);
}

/// `givesUp`: it has followed somebody for long enough.
bool Projectile::HasArrived(bool& givesUp) const {
    const float share = _elapsed / _legTime;
    float away = Length(Object().Position() - _dest);
    const auto reachesBody = [&] {
        // For bodies of radius above 1, reaching the surface is enough. A looping shot starts at
        // its own target, so this does not count before half of the loop is flown.
        if (_target && _target->Radius() > 1 && (share > 0.5f || !_turnAround)) away -= _target->Radius();
        return away <= Near;
    };
    // On the way back it also ends once it is further from where it turned than maxDist allows; 0
    // sets no such limit.
    if (_returnState == ReturnState::Returning)
        return (_arg->returnInfo.maxDist > 0 && MathHelper::Distance2D(_start, Object().Position()) > _arg->returnInfo.maxDist) ||
               reachesBody();
    // Time does not end a leg after a bounce; only reaching the destination does.
    if (_bounceCount > 0) return reachesBody();
    if (!IsGuided()) return share >= 1 || away <= Near;
    // With a full time of 1 second and a weight of 1.5 it gives up after 1.5 seconds; a weight of
    // 0 lets it follow without end.
    givesUp = _arg->guideFinishWeight > 0 && _elapsed >= _fullTime * _arg->guideFinishWeight;
    return givesUp || ((!_turnAround || share > 0.5f) && reachesBody());
}

void Projectile::Arrive() {
    // Asked anew, because an unguided shot can arrive where its target no longer is.
    const bool isOnTarget = _target && Length(Object().Position() - _dest) <= Near + (_target->Radius() > 1 ? _target->Radius() : 0);
    if (_arg->postArriveType == Arg::PostArrive::Return && Return(isOnTarget ? _target.Get() : nullptr, false)) return;
    if (_arg->postArriveType == Arg::PostArrive::Bounce && isOnTarget) {
        if (!Bounce(_target.Get(), false)) {
            Hit(_target.Get(), false);
            Explode(_target.Get());
        }
        return;
    }
    // On a way that is none nobody can be met: he stands right before the shooter.
    const bool isPointBlank =
        Normalized(Flat(_dest - _start)) == Vec3{} && _target && MathHelper::ActorDistanceWithRadius(_dest, *_target) == 0;
    // Otherwise nobody in particular was met, and only those inside the hit areas are struck.
    IActor* met = IsGuided() || isPointBlank ? _target.Get() : nullptr;
    Hit(met, false);
    Explode(met);
}

// ---- whom it meets ----

/// Nothing is passed by, however long the step is. True when the flight, or this leg of it, ends there.
bool Projectile::MeetOnTheWay(Vec3 next) {
    constexpr uint32_t Layers = 1 << LayerActor | 1 << LayerFocus | 1 << LayerProp | 1 << LayerWall;
    constexpr float HalfHeight = 5;  // who stands lower or higher is met all the same
    const Vec3 from = Object().Position(), way = next - from, ahead = Normalized(Flat(way));
    // A shot without width and depth, or one that moves only up or down, meets nobody on the way
    // and strikes only on arrival.
    if (ahead == Vec3{} || (_arg->colliderSize.x == 0 && _arg->colliderSize.z == 0)) return false;
    const Quat turn = LookRotation(ahead);
    const Vec3 half{_arg->colliderSize.x / 2, HalfHeight, _arg->colliderSize.z / 2};
    CollisionHit hits[32], wall;
    const Collisions& collisions = GetWorld().Service<Collisions>();
    const size_t count = collisions.Sweep(Shape::Box(from + Rotate(turn, Flat(_arg->colliderOffset)), half, turn), Normalized(way),
                                          Length(way), Layers, hits);
    for (const CollisionHit& hit : std::span(hits, count)) {
        GameObject& object = hit.collider->Object();
        const bool isWall = object.Layer() == LayerWall;
        // Whoever stands beside a wall shoots along it: it ends what flies towards it, not what is broad.
        if (isWall && !collisions.Sweep(Shape::Sphere(from, 0), ahead, Length(way) + half.z, 1u << LayerWall, std::span(&wall, 1)))
            continue;
        const Ref<GameObject> met(&object);  // a newcomer may have the address of somebody who has gone
        if (std::ranges::find(_met, met) != _met.end()) continue;
        // Noted before it is known whether he can be struck, so somebody rejected now is not asked
        // about again on this leg.
        _met.push_back(met);
        IActor* actor = object.GetInParent<IActor>();
        if (!isWall && (!actor || actor == _shooter.Get() || !ActorExtensions::IsValidHitableTarget(_shooter.Get(), actor, _arg->target)))
            continue;
        // The hit areas and the burst have to lie where the body was met, not where the step
        // began.
        Object().SetPosition(from + Normalized(way) * hit.distance);
        if (!isWall && !Meet(*actor)) continue;
        End(isWall ? nullptr : actor, isWall);
        return true;
    }
    // Meetings that went through have moved the object; it is put back so that MoveTo sees the
    // whole step.
    Object().SetPosition(from);
    return false;
}

/// False: it goes through.
bool Projectile::Meet(IActor& actor) {
    const PenetrateInfo& through = _arg->penetrate;
    if (!through.enabed) return true;
    Hit(&actor, true);
    // Hit has already raised the count, so with maxNo 3 the third hit stops the shot. Below 1
    // there is no limit. Whoever stops it then goes through End like any other.
    return actor.ConditionSystem().Has(ActorConditionType::BlockProjectile) || (through.maxNo >= 1 && _hitCount >= through.maxNo);
}

void Projectile::End(IActor* met, bool byWall) {
    // Return refuses once it has been used, so a shot that meets somebody on its way back bursts
    // there.
    if (_arg->postArriveType == Arg::PostArrive::Return && Return(met, byWall)) return;
    if (_arg->postArriveType == Arg::PostArrive::Bounce && Bounce(met, byWall)) return;
    Hit(met, false);
    Explode(met);
}

void Projectile::Hit(IActor* met, bool isPenetrate) {
    int32_t group = isPenetrate ? _arg->penetrate.applyGroupId : _arg->applyGroupId;
    // Later legs get groups of their own, so those struck earlier can be struck again: projectile
    // 7 with group 2 uses 702 once it has turned, and 701 after its first bounce.
    if (_returnState != ReturnState::None) group += _id * 100;
    else if (_bounceCount > 0) group = _id * 100 + _bounceCount;
    if (isPenetrate) {
        // Each body passed through can have a hit of its own by its number. If there is none for
        // this number he takes nothing, but the count still goes up.
        if (const HitInfo* info = _arg->penetrate.HitAt(_hitCount)) Hit(met, *info, group, false);
    } else {
        for (const HitInfo& info : _arg->hitInfos) Hit(met, info, group, true);
    }
    ++_hitCount;
}

void Projectile::Hit(IActor* met, const HitInfo& info, int32_t group, bool isExplosion) {
    Skill* skill = _shooter ? _shooter->SkillSystem().FindSkill(_skillType) : nullptr;
    if (!skill) return;
    const TargetType target = info.target == TargetType::None ? _arg->target : info.target;
    const ActorFinder::Query query{
        .actor = *_shooter,
        .targetType = target,
        .flag = AcceptsEnemies(_arg->target) ? ActorFinder::IncludeProp | ActorFinder::IncludeChest : ActorFinder::None};
    std::vector<IActor*> targets = ActorFinder::FindActorsInHitAreas(query, Object().Position(), _dir, info.hitAreas);
    // Whoever was touched is struck even if the hit areas miss him, provided he is a valid target.
    if (met && std::find(targets.begin(), targets.end(), met) == targets.end() && ActorFinder::IsValidTarget(query, *met))
        targets.insert(targets.begin(), met);
    // A group from 0 up strikes each actor once, over all projectiles that use it with this skill;
    // a negative one keeps no record.
    if (group >= 0) std::erase_if(targets, [&](const IActor* actor) { return skill->ContainsAppliedActor(group, *actor); });

    HitContext context;
    context.hitType = HitTypeDefine::Range | int32_t(isExplosion ? HitTypeDefine::ProjExplosion : HitTypeDefine::ProjPenetrate) |
                      (AnimationStateUtility::IsSkillState(_arg->State()) ? int32_t(HitTypeDefine::Skill) : 0) |
                      (skill->IsUltimateSlot() ? int32_t(HitTypeDefine::UltimateSkill) : 0);
    context.targetState = info.targetState;
    context.origin = _shooter->Position();
    context.direction = _dir;
    context.shoveDirectionType = ShoveDirectionType::Linear;
    context.shoveDistance = info.shoveDistance;
    context.shoveDuration = info.shoveDuration;
    if (info.shoveTweenType) context.shoveEase = Ease(info.shoveTweenType);
    if (info.shoveDistance != 0 && info.shoveType == ShoveType::Relative) {
        // The shove reaches to the destination as seen from the shooter, plus its own distance, at
        // the speed of the shot: 2 plus a destination 6 ahead gives 8, which at speed 16 takes 0.5
        // seconds.
        context.shoveDistance += Dot(_dir, Flat(_dest - _shooter->Position()));
        context.shoveDuration = std::abs(context.shoveDistance) / _speed;
    }
    context.maxDist = _arg->maxDist;
    context.targetType = target;
    context.maxTargetNo = info.maxHitTargetNo;
    skill->ExecuteAll(targets, info.opIdx, context);
    if (group >= 0)
        for (IActor* actor : targets) skill->AddAppliedActor(group, *actor);
    if (targets.empty()) return;
    skill->FollowHit(_arg->hitSuccessInfo, Object().Position(), _dir);
    if (_ricochet)  // what breaks on the way is none of its hits
        _ricochet->hitCount +=
            int32_t(std::ranges::count_if(targets, [](const IActor* hit) { return !ActorTypeUtil::IsNonCharacterType(hit->ActorType); }));
    // Forced shakes are left to Explode, which sends them whether or not anybody was struck.
    if (!_arg->shake.disabled && !_arg->shake.force) _shooter->Events().Shook(*_shooter, _arg->shake);
}

// ---- what comes after ----

bool Projectile::Bounce(IActor* from, bool byWall) {
    if (_bounceCount >= _arg->bounceInfo.maxBounceNo) return false;
    IActor* next = FindBounceTarget(from);
    // Nothing has changed up to here, so the caller can still strike the body and burst without
    // hitting it twice.
    if (!next) return false;
    // Comes before the count goes up, because the count chooses the group of this hit.
    if (!byWall && from) Hit(from, false);
    ++_bounceCount;
    if (from) {
        const auto known =
            std::find_if(_bounces.begin(), _bounces.end(), [&](const BounceState& state) { return state.target.Get() == from; });
        if (known == _bounces.end()) _bounces.push_back({from, 1});
        else ++known->count;
    }
    _met.clear();
    // The shot still stands in the body it leaves, and would meet it again at once.
    if (from) _met.push_back(&from->Object());
    BeginLeg(*next, _arg->bounceInfo.bounceRange, _arg->bounceInfo.bounceSpeed);
    return true;
}

/// Whoever was struck least often, then the nearest, or the farthest.
IActor* Projectile::FindBounceTarget(const IActor* from) const {
    const Arg::BounceInfo& info = _arg->bounceInfo;
    const Vec3 here = Object().Position();
    const auto countOf = [&](const IActor* actor) {
        for (const BounceState& state : _bounces)
            if (state.target.Get() == actor) return state.count;
        return 0;
    };
    std::vector<IActor*> found = ActorFinder::FindActorsInRange({.actor = *_shooter, .targetType = _arg->target}, here, info.bounceRange);
    std::erase_if(found, [&](const IActor* actor) {
        return actor == from || countOf(actor) >= info.bounceNoPerTarget ||
               MathHelper::Distance2D(here, actor->Position()) > info.bounceRange;
    });
    Sort(found, [&](const IActor* a, const IActor* b) {
        // Somebody not yet struck who stands 5 away goes before somebody struck once who stands 2
        // away.
        if (countOf(a) != countOf(b)) return countOf(a) < countOf(b);
        const float awayA = MathHelper::Distance2D(here, a->Position()), awayB = MathHelper::Distance2D(here, b->Position());
        return info.priorityType == Arg::BouncePriority::NearTarget ? awayA < awayB : awayA > awayB;
    });
    return found.empty() ? nullptr : found.front();
}

bool Projectile::Return(IActor* met, bool byWall) {
    if (_returnState != ReturnState::None) return false;
    // Set before the hit below, which therefore already counts under the groups of the way back.
    _returnState = ReturnState::Waiting;
    _returnDelay = _arg->returnInfo.delay;
    const bool bursts = _arg->returnInfo.type == Arg::ReturnTo::Disappear;  // then, and not before
    if (!byWall && met && !bursts) Hit(met, false);
    return true;
}

bool Projectile::StartReturn(Arg::ReturnTo type) {
    if (!IsWaitingForReturn() || !_shooter) return false;
    const Arg::ReturnInfo& info = _arg->returnInfo;
    // None stands for the type that the action itself names.
    if (type == Arg::ReturnTo::None) type = info.type;
    IActor* marked = nullptr;
    if (type == Arg::ReturnTo::TargetWithStack) {
        float longest = 0;
        for (IActor* actor : ActorFinder::FindActorsInRange({.actor = *_shooter, .targetType = _arg->target}, Object().Position(),
                                                            std::numeric_limits<float>::max()))
            if (const float left = actor->Parameter().Stacks.Duration(ActorStackType(info.intValue)); left > longest) {
                longest = left;
                marked = actor;
            }
        if (!marked) type = info.subType;
    }
    _returnState = ReturnState::Returning;
    _returnDelay = -1;
    // Those met on the way out can be met again on the way back.
    _met.clear();
    const float speed = info.speed > 0 ? info.speed : _arg->speed;
    if (type == Arg::ReturnTo::StartPos) {
        _target = nullptr;  // it would fly at him again
        // BeginLeg takes its destination by value, so the old start is read before it is
        // overwritten.
        BeginLeg(Vec3(_start), info.maxDist, speed);
    } else if (type == Arg::ReturnTo::Shooter) {
        // Being past the first leg, the shot now follows the shooter while he moves.
        _target = _shooter;
        BeginLeg(AdjustHeight(_shooter->CenterPos()), info.maxDist, speed);
    } else if (marked) {
        BeginLeg(*marked, info.maxDist, speed);
    } else {  // it ends where it has waited, and does there what it was thrown for
        _target = nullptr;
        // A leg of no length is an arrival at once, and since Return refuses a second time, Arrive
        // goes on to Hit and Explode.
        BeginLeg(Object().Position(), 0, speed);
    }
    return true;
}

/// Where one has struck, others spring off to those around. Whoever leads the shooter decides it for everybody.
void Projectile::Split(IActor& met) {
    const Arg::RicochetInfo& info = _arg->ricochet;
    if (!info.enabled || !_ricochet || !_shooter || !_shooter->HasControlAuthority()) return;
    if (_ricochet->hitCount >= info.maxHitNo) {
        // The others vanish without a burst of their own, since destroying does not go through
        // Explode.
        for (const auto& other : std::exchange(_ricochet->projectiles, {}))
            if (other) other->Object().Destroy();
        return;
    }
    std::erase_if(_ricochet->projectiles, [](const auto& other) { return !other || other->Object().IsDying(); });
    // With splitNo 3, maxProjectileNo 10 and 8 still flying, only 2 are made.
    int32_t count = std::min(info.splitNo, info.maxProjectileNo - int32_t(_ricochet->projectiles.size()));
    if (count < 1) return;
    std::vector<IActor*> around =
        ActorFinder::FindActorsInRange({.actor = *_shooter, .targetType = _arg->target}, Object().Position(), _arg->maxDist);
    // The one just struck is left out as long as there is somebody else; alone, he is aimed at
    // again, and Start gives that shot its loop.
    if (around.size() >= 2) std::erase(around, &met);
    for (count = std::min(count, int32_t(around.size())); count > 0; --count) {
        const size_t i = size_t(BattleRandom::Range(0, int32_t(around.size())));
        _shooter->Exec(&FireProjectileCmd::Create(*_shooter, *_arg, *_ricochet, met, *around[i]));
        // Nobody is drawn twice in one split.
        around.erase(around.begin() + std::ptrdiff_t(i));
    }
}

void Projectile::Explode(IActor* met) {
    _exploded = true;
    // Has to come before Split, which would otherwise count the bursting shot among those still
    // flying.
    if (_ricochet) std::erase_if(_ricochet->projectiles, [this](const auto& other) { return other.Get() == this; });
    if (met) Split(*met);
    Vec3 at = Object().Position();
    if (_arg->explosionEffectHeightType == ActionArg::ExplosionHeight::Ground) at.y = PathFinder::GetBottomHeight(at);
    if (_arg->aoe.enabled && _shooter)
        _shooter->Exec(&CreateAoeCmd::Create(*_shooter, *_arg, at, _arg->aoe.attachToTarget ? met : nullptr));

    // Unlike the shot itself, a summon has no dummy skill to fall back on: without a binding skill
    // it does not happen.
    if (const Skill* skill = _arg->summon.enabled && _shooter ? _shooter->SkillSystem().GetBindingSkill(_arg->State()) : nullptr)
        _shooter->Exec(SummonCmd::Create(*_shooter, *skill,
                                         {.opIdx = _arg->summon.opIdx,
                                          .selfOpIdx = _arg->summon.selfOpIdx,
                                          .pos = at,
                                          .range = _arg->summon.range,
                                          .allowOverlap = _arg->summon.allowOverlap,
                                          .refArg = _arg}));

    if (_shooter && !_arg->shake.disabled && _arg->shake.force) _shooter->Events().Shook(*_shooter, _arg->shake);
    if (_arg->colorCorrection.enabled) ColorCorrectionInfo::Burst(_arg->colorCorrection);
    // Listeners are told before the object is destroyed, so they can still read its state.
    Exploded(met, at);
    Object().Destroy();
}

void Projectile::OnDestroy() {
    // References that have gone empty are cleared out along with this one.
    std::erase_if(GetWorld().Service<ProjectileManager>().Projectiles, [this](const auto& other) { return !other || other.Get() == this; });
}

}  // namespace game
