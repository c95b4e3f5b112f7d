/*
 * Runs the areas that a skill leaves on the ground or around an actor, from making to ending. The
 * public Create methods turn an action's data into one Param; the private Create builds the
 * object, gives it an id, lists it in the world's AreaOfEffectManager and calls Begin. From then
 * on UpdateByTime drives it: it follows the target, strikes whoever walks in, counts interval and
 * duration, and calls End when the time is up. Hits of all four moments go through RunHit, which
 * hands the targets to the caster's skill. An area whose caster dies or is gone is destroyed
 * without passing through End.
 */
#include "battle/rules/skill/AreaOfEffect.h"

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ShotCmds.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"

namespace game {

MEMBERS(AreaOfEffect)

// ---- made ----

template <class Arg>
AreaOfEffect::Param AreaOfEffect::ParamOf(const Arg& arg) {
    // Holds what both kinds of actions share. Hit areas, caster states, model and sounds keep
    // their defaults here, and only the CreateAoE overload of Create fills them in.
    Param param;
    param.range = arg.range.value;
    param.interval = arg.interval.value;
    param.duration = arg.duration.value;
    param.target = arg.target;
    param.maxHitNo = arg.maxHitNo;
    param.colliderSize = arg.colliderSize;
    param.colliderOffset = arg.colliderOffset;
    param.endOnLastTrigger = arg.endOnLastTrigger;
    param.attachToTarget = arg.attachToTarget;
    param.attachHeightType = arg.attachHeightType;
    // Only the address is kept, so the action's data has to outlive the area.
    param.hitInfos = &arg.hitInfos;
    param.look.resourcePath = arg.resourcePath;
    param.look.scale = arg.resourceScale;
    return param;
}

/// On the highest ground around, so that a slope doesn't swallow it.
static Vec3 OnGround(Vec3 point, float around) {
    // The highest of five samples wins: the point itself and four at the given distance along x
    // and z. With 1.0 below the point and 1.4 beside it, the area lies at 1.5, the last 0.1
    // lifting it off the surface.
    float height = PathFinder::GetBottomHeight(point);
    for (const Vec3 aside : {Vec3{around, 0, 0}, {-around, 0, 0}, {0, 0, around}, {0, 0, -around}})
        height = std::max(height, PathFinder::GetBottomHeight(point + aside));
    return {point.x, height + 0.1f, point.z};
}

AreaOfEffect* AreaOfEffectManager::Find(int32_t id) const {
    for (const auto& area : Areas)
        if (area && area->Id() == id) return area.Get();
    return nullptr;
}
void AreaOfEffect::OnDestroy() {
    // Dead references go out along with this one. Since the list shrinks here, loops that may
    // destroy areas walk a copy of it.
    std::erase_if(GetWorld().Service<AreaOfEffectManager>().Areas, [this](const auto& other) { return !other || other.Get() == this; });
}

Vec3 AreaOfEffect::PlaceOf(const IActor& caster, const ActionArg::CreateAoE& arg) {
    // The offset is given in the caster's own directions, so it is turned with him before it is
    // added. The ground is sampled as far out as the area reaches.
    return OnGround(ActionArg::GetTargetPosWithOriginType(caster, arg.originType, arg.GetActionRange()) +
                        Rotate(caster.Object().Rotation(), arg.offset),
                    arg.range.value);
}
// Takes the position as it is, so the caller has to bring it to the ground first, as PlaceOf does.
// The overload for AoeInfo does that itself.
AreaOfEffect* AreaOfEffect::Create(IActor& caster, const ActionArg::CreateAoE& arg, Vec3 position, IActor* attachTarget, int32_t id) {
    Param param = ParamOf(arg);
    if (arg.useCustomHitAreas) param.hitAreas = &arg.hitAreas;
    param.startCasterState = arg.State();
    param.endCasterState = arg.endCasterState;
    param.look.modelName = arg.modelName;
    param.look.startState = arg.startStateType;
    param.look.endState = arg.endStateType;
    param.look.beginSound = arg.beginSound;
    param.look.progressLoopSound = arg.progressLoopSound;
    param.look.endSound = arg.endSound;
    return Create(caster, param, caster.SkillSystem().GetBindingSkill(arg.State()), position, attachTarget, id);
}
AreaOfEffect* AreaOfEffect::Create(IActor& caster, const ActionArg::Header& arg, const AoeInfo& aoe, Vec3 position, IActor* attachTarget,
                                   int32_t id) {
    constexpr float Around = 2;
    return Create(caster, ParamOf(aoe), caster.SkillSystem().GetBindingSkill(arg.State()), OnGround(position, Around), attachTarget, id);
}

// Both overloads end here. Id, caster, target and counters must all be set before Begin, which
// already follows, strikes and may send a command that names this area by its id.
AreaOfEffect* AreaOfEffect::Create(IActor& caster, Param param, const Skill* skill, Vec3 position, IActor* attachTarget, int32_t id) {
    GameObject& object = caster.GetWorld().Create("Aoe: " + caster.ActorName);
    object.SetPosition(position);
    object.SetRotation(caster.Object().Rotation());
    AreaOfEffect& made = object.Add<AreaOfEffect>();
    made._param = std::move(param);
    made._caster = &caster;
    made._attachTarget = attachTarget;
    // Only the type is kept, and RunHit looks the skill up again at each blow. Without a skill it
    // stays 0.
    made._skillType = skill ? skill->Type() : 0;
    made._duration = made._param.duration;
    made._interval = made._param.interval;
    made._remainHitCount = made._param.maxHitNo;
    AreaOfEffectManager& all = caster.GetWorld().Service<AreaOfEffectManager>();
    // An id from outside is taken over and leaves the counter alone; otherwise the counter moves
    // on first, so that after a LastId of 4 the next area is 5.
    made._id = id != 0 ? id : ++all.LastId;
    all.Areas.push_back(&made);
    made.Begin();
    // Under the manual updater time comes by this event, and OnUpdate keeps still meanwhile, so no
    // step is counted twice.
    if (BattleManualUpdator::IsActivating())
        BattleManualUpdator::Instance().ActorsStepped.Add(&made, [&made](float seconds) { made.UpdateByTime(seconds); });
    return &made;
}

void AreaOfEffect::Begin() {
    ActorEvents& events = _caster->Events();
    // Death or removal of the caster destroys the area at once: no End hits run and Ended isn't
    // raised.
    events.Died.Add(this, [this](IActor&, IActor*) { Object().Destroy(); });
    events.Destroyed.Add(this, [this](IActor&) { Object().Destroy(); });
    // Only an area that names an end state is bound to the caster's animation. Any change to a
    // state other than the starting one ends it, and forced, because he is already on his way to
    // another state.
    if (_param.endCasterState != AnimationStateType::None)
        events.AnimationStateChanged.Add(this, [this](IActor&, AnimationStateType, AnimationStateType next) {
            if (next != _param.startCasterState) End(true, false);
        });
    // Following comes first, so that listeners find the area in its place. They hear of it before
    // the first hits, so that they can subscribe in time.
    Follow();

    events.AreaCreated(*_caster, *this);
    RunHits(AoEHitExecuteType::Begin);
}

// ---- at work ----

void AreaOfEffect::OnUpdate() {
    if (!BattleManualUpdator::IsActivating()) UpdateByTime(GetWorld().Clock().delta);
}

/// Once with somebody, it stays with him, or where he fell. Whoever leads its caster says with whom.
void AreaOfEffect::Follow() {
    // Asked only where the caster is controlled, and once: _asksToAttach bars a second command
    // while the first is still under way. The target itself is set by AttachTo, not here. With
    // nobody in reach the search is repeated at the next update.
    if (_param.attachToTarget && !_attachTarget.IsSet() && !_asksToAttach && _caster->HasControlAuthority())
        if (const auto found = FindTargets(_param.target, nullptr); !found.empty()) {
            _asksToAttach = true;
            _caster->Exec(&AttachAoeCmd::Create(*_caster, _id, *found.front()));
        }
    // Without a target the position isn't touched, so the area stays where it last was.
    if (!_attachTarget) return;
    Object().SetPosition(_param.attachHeightType == AoeHeightType::Center ? _attachTarget->CenterPos() : _attachTarget->Position());
}

void AreaOfEffect::UpdateByTime(float seconds) {
    if (_ended || Object().IsDying()) return;
    if (!_caster) return Object().Destroy();
    // While actions are held, neither interval nor duration runs down, and the area doesn't
    // follow.
    if (ActorManager::Instance().HoldsActionsOf(*_caster)) return;
    Follow();
    MeetThoseWhoEnter();
    // The last one allowed to walk in may just have ended it; going on would strike once more.
    if (_ended) return;
    constexpr float Nearly = 0.001f;  // small steps leave something of a time that is over, which would be worth another turn
    _duration -= seconds;
    // The duration runs down at every step but is looked at only when a turn is due. With a
    // duration of 1.2 and an interval of 0.5, Progress runs at 0.5 and 1.0, and the end comes at
    // 1.5.
    if ((_interval -= seconds) > 0) return;
    // Adding instead of resetting carries the overshoot into the next turn. The floor of 0.02
    // keeps an interval of 0 from making a turn of every small step; one update makes one turn at
    // most.
    _interval += std::max(_param.interval, 0.02f);
    const bool isOver = _duration < Nearly;
    if (!isOver) RunHits(AoEHitExecuteType::Progress);
    // Raised on the last turn too, where the End hits take the place of the Progress hits.
    Progressed();
    if (isOver) End(false, false);
}

std::vector<IActor*> AreaOfEffect::FindTargets(TargetType target, const IActor* primary) const {
    const ActorFinder::Query query{.actor = *_caster, .targetType = target, .flag = ActorFinder::None, .primaryTarget = primary};
    const Vec3 here = Object().Position();
    // Hit areas are laid out along the direction in which the area looks; without them its range
    // is a plain circle. The caster is dereferenced for the query, so he must still be there.
    return _param.hitAreas ? ActorFinder::FindActorsInHitAreas(query, here, Rotate(Object().Rotation(), {0, 0, 1}), *_param.hitAreas)
                           : ActorFinder::FindActorsInRange(query, here, _param.range);
}

void AreaOfEffect::RunHits(AoEHitExecuteType type) {
    for (const AoEHitInfo& info : *_param.hitInfos)
        if (info.executeOption == type) RunHit(info, _attachTarget.Get());
}

void AreaOfEffect::RunHit(const AoEHitInfo& info, const IActor* primary) {
    std::vector<IActor*> targets = FindTargets(info.target, primary);
    // If the caster no longer has the skill, nobody is hit, but the shake below still goes out.
    if (Skill* skill = _caster->SkillSystem().FindSkill(_skillType)) {
        HitContext context;
        context.hitType = HitTypeDefine::AreaOfEffect |
                          (AnimationStateUtility::IsSkillState(skill->NextAnimation()) ? int32_t(HitTypeDefine::Skill) : 0) |
                          (skill->IsUltimateSlot() ? int32_t(HitTypeDefine::UltimateSkill) : 0);
        context.targetState = info.damageStateType;
        context.origin = Object().Position();
        context.shoveDistance = info.shoveDistance;
        context.shoveDuration = info.shoveDuration;
        // A type of 0 leaves the context's own ease in place.
        if (info.shoveTweenType) context.shoveEase = Ease(info.shoveTweenType);
        context.targetType = info.target;
        context.maxTargetNo = info.maxTargetNo;
        skill->ExecuteAll(targets, info.opIdx, context);
    }
    if (info.shakeEnable)
        _caster->Events().Shook(
            *_caster,
            {.intensity = info.shakeIntensity, .decay = info.shakeDecay, .duration = info.shakeDuration, .force = info.shakeForce});
}

/// Each who comes in, once until he has left. Who stood there first counts as coming in.
void AreaOfEffect::MeetThoseWhoEnter() {
    constexpr float Height = 10;
    // A maxHitNo of 0 means that nobody triggers it by walking in, and so does a collider without
    // width and depth.
    if (_remainHitCount <= 0 || (_param.colliderSize.x == 0 && _param.colliderSize.z == 0)) return;
    // The offset turns with the area, and its height is dropped.
    const Vec3 center = Object().Position() + Rotate(Object().Rotation(), _param.colliderOffset * Vec3{1, 0, 1});
    Collider* found[64];
    const size_t count = GetWorld().Service<Collisions>().Overlap(Shape::Capsule(center, _param.colliderSize.x, Height),
                                                                  1 << LayerActor | 1 << LayerFocus | 1 << LayerProp, found);
    // The old list is kept for comparison and the new one stored before anything is struck.
    // Whoever left is missing from it, and so counts as new when he comes back.
    const std::vector<Ref<Collider>> before = std::exchange(_inside, {found, found + count});
    for (const auto& collider : std::vector(_inside)) {
        if (!collider || std::find(before.begin(), before.end(), collider) != before.end()) continue;
        const IActor* actor = collider->Object().GetInParent<IActor>();
        bool hits = false;
        for (const AoEHitInfo& info : *_param.hitInfos) {
            if (info.executeOption != AoEHitExecuteType::Trigger || !actor ||
                !ActorExtensions::IsValidAITarget(_caster.Get(), actor, info.target))
                continue;
            RunHit(info, actor);
            hits = true;
        }
        // The count falls once for each collider that set off a hit, however many Trigger entries
        // it set off. One that matches none costs nothing.
        if (!hits || --_remainHitCount > 0) continue;
        if (_param.endOnLastTrigger) End(false, true);
        // Without endOnLastTrigger the area goes on with its turns, but the spent count stops this
        // method at its first check from now on.
        return;
    }
}

// ---- ended ----

void AreaOfEffect::End(bool forced, bool triggered) {
    // Closed before anything else happens, because the hits and the change of animation below can
    // lead back here through the caster's events.
    if (std::exchange(_ended, true)) return;
    RunHits(AoEHitExecuteType::End);
    Ended(triggered);
    // When forced, the caster has his next animation already, and this one would override it.
    if (!forced && _caster && _param.endCasterState != AnimationStateType::None)
        _caster->AnimationSystem().ChangeState(_param.endCasterState);
    Object().Destroy();
}

void AreaOfEffect::DestroyAllOf(IActor& caster, const ActionArg::DestroyAoE* arg) {
    const Skill* skill = arg ? caster.SkillSystem().GetBindingSkill(arg->State()) : nullptr;
    // An action whose skill isn't found ends nothing; going on with a null skill would end all of
    // the caster's areas.
    if (arg && !skill) return;
    for (const auto& area : std::vector(caster.GetWorld().Service<AreaOfEffectManager>().Areas))
        if (area && area->_caster.Get() == &caster && (!skill || area->_skillType == skill->Type()))
            caster.Exec(&DestroyAoeCmd::Create(caster, area->_id));
}

void AreaOfEffect::DestroyAllAround(IActor& caster) {
    // Only areas attached to the caster himself go. They are destroyed directly, so neither End
    // hits nor Ended follow.
    for (const auto& area : std::vector(caster.GetWorld().Service<AreaOfEffectManager>().Areas))
        if (area && area->_caster.Get() == &caster && area->_attachTarget.Get() == &caster) area->Object().Destroy();
}

}  // namespace game
