/*
 * Sends an action's shots through the world and applies what they hit. Fire makes one object per
 * shot and gives it shooter, skill type, direction and remaining way. UpdateByTime then moves it,
 * called by OnUpdate or, while the manual updator is active, by that updator's step event. A step
 * ends the flight through a collision found by MeetsOnTheWay, arrival at a living target, or a
 * used-up way. The action argument is held by plain pointer, so it must outlive the flight.
 */
#include "battle/skill/Projectile.h"

#include "battle/MathHelper.h"
#include "battle/actor/ActorExtensions.h"
#include "battle/actor/ActorFinder.h"
#include "battle/actor/BattleTime.h"
#include "battle/skill/HitType.h"
#include "battle/sound/SoundManager.h"
#include "battle/view/ModelLoader.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"

namespace game {

MEMBERS(Projectile)

/// What it looks like: arrows and blades have models, everything else is a ball of its element.
static String ModelOf(std::string_view effect) {
    return effect.find("arrow") != std::string_view::npos   ? "arrow"
           : effect.find("blade") != std::string_view::npos ? "thrownblade"
                                                            : "orb";
}

// Nothing flies unless a skill is bound to the action's state. Only the skill's type is kept; Hit
// looks the skill up again on impact.
void Projectile::Fire(IActor& shooter, const ActionArg::FireProjectile& arg) {
    const Skill* skill = shooter.SkillSystem().GetBindingSkill(arg.State());
    if (!skill) return;
    const ActionTarget* aim = shooter.ActionSystem().ActionTarget();
    IActor* target = aim ? aim->target.Get() : nullptr;
    const Vec3 from = shooter.Position() + Rotate(shooter.Object().Rotation(), arg.localOffset);
    const Vec3 goal =
        arg.type == ActionArg::FireProjectile::Kind::Direction
            ? from + shooter.Forward() * arg.maxDist
            : ActionArg::GetTargetPosWithOriginType(
                  shooter,
                  arg.type == ActionArg::FireProjectile::Kind::ReservedPosition ? OriginType::ReservedPosition : OriginType::Target,
                  arg.maxDist);
    // An action that lists no shots still fires once, with a default Shot.
    static const List<ActionArg::FireProjectile::Shot> one{{}};
    for (const auto& shot : arg.projectiles.empty() ? one : arg.projectiles) {
        GameObject* object = ModelLoader::SpawnByModelName(ModelOf(arg.resourcePath.View()));
        if (!object) object = &shooter.GetWorld().Create("Projectile");
        Projectile& made = object->Add<Projectile>();
        made._shooter = &shooter;
        made._arg = &arg;
        made._skillType = skill->Type();
        // Height is dropped before the shot's angle is applied. A goal straight above or below
        // leaves no direction at all, hence the fallback to the shooter's forward.
        made._direction = MathHelper::RotateVector(Normalized((goal - from) * Vec3{1, 0, 1}), shot.angle);
        if (made._direction == Vec3{}) made._direction = shooter.Forward();
        // The way is at least as long as the distance to the goal: with maxDist 8 and a goal 12
        // away, it is 12.
        made._left = std::max(arg.maxDist, MathHelper::Distance2D(from, goal));
        if (arg.type == ActionArg::FireProjectile::Kind::Targeting) made._target = target;
        made._goal = from + made._direction * MathHelper::Distance2D(from, goal);
        object->SetPosition(from);
        object->SetRotation(LookRotation(made._direction));
        // OnUpdate does nothing while the manual updator is active, so the projectile joins the
        // stepped actors here instead. Moving it from both would count the time twice.
        if (BattleManualUpdator::IsActivating())
            BattleManualUpdator::Instance().ActorsStepped.Add(&made, [&made](float seconds) { made.UpdateByTime(seconds); });
    }
}

void Projectile::OnUpdate() {
    if (!BattleManualUpdator::IsActivating()) UpdateByTime(GetWorld().Clock().delta);
}

// Sweeps a box along the step. True with a null `met` means a wall without an actor, so callers
// must look at the result and not only at `met`.
bool Projectile::MeetsOnTheWay(Vec3 next, IActor*& met) {
    constexpr uint32_t Layers = 1 << LayerActor | 1 << LayerFocus | 1 << LayerProp | 1 << LayerWall;
    constexpr float Narrowest = 0.3f, HalfHeight = 5;  // who stands lower or higher is met all the same
    const Vec3 from = Object().Position(), way = next - from, ahead = Normalized(way * Vec3{1, 0, 1});
    // A purely vertical step gives the box no level direction to face, so it meets nothing.
    if (ahead == Vec3{}) return false;
    // A collider 0.4 wide has a half width of 0.2, which is raised to 0.3.
    const Vec3 half{std::max(Narrowest, _arg->colliderSize.x / 2), HalfHeight, _arg->colliderSize.z / 2};
    CollisionHit hits[32];
    const size_t count =
        GetWorld().Service<Collisions>().Sweep(Shape::Box(from, half, LookRotation(ahead)), Normalized(way), Length(way), Layers, hits);
    for (const CollisionHit& hit : std::span(hits, count)) {
        const GameObject& object = hit.collider->Object();
        IActor* actor = object.Get<IActor>();
        // Walls stop it regardless of any actor. Other objects count only with an actor that is a
        // valid enemy, so the shooter is flown through.
        if (object.Layer() != LayerWall &&
            (!actor || actor == _shooter.Get() || !ActorExtensions::IsValidHitableTarget(_shooter.Get(), actor, TargetType::Enemy)))
            continue;
        met = actor;
        // The projectile is put at the contact before returning, because Hit takes the place of
        // impact from its position.
        Object().SetPosition(from + Normalized(way) * hit.distance);
        return true;
    }
    return false;
}

void Projectile::UpdateByTime(float seconds) {
    if (Object().IsDying()) return;
    if (!_shooter) return Object().Destroy();
    GameObject& object = Object();
    // The last step is cut to what is left: at speed 20 and 0.1 seconds a step is 2, but with 1.5
    // left it is 1.5.
    const float step = std::min(_arg->speed * seconds, _left);
    const bool isGuided = _target && !_target->IsDead();
    // A living target is followed up to the height of its centre. Once it is dead the last
    // direction stays, and the flight goes on unguided with collisions.
    if (isGuided) _direction = Normalized(_target->CenterPos() - object.Position());
    if (_direction != Vec3{}) object.SetRotation(LookRotation(_direction));
    _left -= step;

    // Nothing is passed by, however long the step is. What is aimed at somebody and has no width finds its way to him.
    const Vec3 next = object.Position() + _direction * step;
    IActor* met = nullptr;
    if ((!isGuided || _arg->colliderSize.x > 0) && MeetsOnTheWay(next, met)) return Hit(met ? std::vector{met} : std::vector<IActor*>{});
    // Measured before the move, against the length of this step, so a fast projectile can't jump
    // over its target.
    const bool arrives = isGuided && MathHelper::ActorDistanceWithRadius(object.Position(), *_target) <= step;
    object.SetPosition(next);
    if (arrives) Hit({_target.Get()});
    else if (_left <= 0) _arg->type == ActionArg::FireProjectile::Kind::Direction ? object.Destroy() : Hit({});
}

// With hit areas, the targets are those found around the impact and `met` is not used; without
// them, they are those in `met`. An empty `met` can therefore still burst. If the shooter no
// longer has the skill, only the sound and the destruction remain.
void Projectile::Hit(const std::vector<IActor*>& met) {
    Skill* skill = _shooter->SkillSystem().FindSkill(_skillType);
    const Vec3 at = Object().Position();
    for (const HitInfo& info : _arg->hitInfos) {
        if (!skill) break;
        HitContext context;
        context.hitType = HitTypeDefine::Range | (AnimationStateUtility::IsSkillState(_arg->State()) ? int32_t(HitTypeDefine::Skill) : 0);
        context.targetState = info.targetState;
        context.origin = at;
        context.direction = _direction;
        context.shoveDistance = info.shoveDistance;
        context.shoveDuration = info.shoveDuration;
        const TargetType target = info.target == TargetType::None ? TargetType::Enemy : info.target;
        const bool bursts = !info.hitAreas.empty();
        skill->ExecuteAll(bursts ? ActorFinder::FindActorsInHitAreas({.actor = *_shooter, .targetType = target, .flag = ActorFinder::None},
                                                                     at, _direction, info.hitAreas)
                                 : met,
                          info.opIdx, info.maxHitTargetNo, context);
    }
    if (!_arg->explosionSound.empty()) SoundManager::Instance().Play2D(_arg->explosionSound);
    Object().Destroy();
}

}  // namespace game
