/*
 * Carries out two lasting effects of an actor on others: one holds its targets and works a skill
 * on them at intervals, the other pulls its victims in along a curve and ends in their death or
 * return. Create finds the targets, and with nobody there it moves the actor on and returns null.
 * Update advances the effect until it returns false, after which Stop must still free or finish
 * whoever is left and move a living actor to the next state. Interrupt does the same without
 * touching the animation. Both keep the argument's address, so it must outlive them, while actors
 * are held through Ref and may vanish.
 */
#include "battle/rules/skill/ActorBehavior.h"

#include <algorithm>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/skill/Skill.h"
#include "engine/object/GameObject.h"
#include "engine/object/World.h"

namespace game {
namespace {

constexpr int32_t HoldTag = 2;  // tag of the condition that holds them

// The kinds are bits joined by "or", so a kind of 0 adds nothing and leaves the plain skill bits,
// as swallowing does.
int32_t HitTypeOf(const Skill& skill, int32_t kind) {
    return kind | HitTypeDefine::Skill | (skill.IsUltimateSlot() ? int32_t(HitTypeDefine::UltimateSkill) : 0);
}

}  // namespace

// ---- absorb ----

std::unique_ptr<AbsorbBehavior> AbsorbBehavior::Create(IActor& actor, const ActionArg::Absorb& arg) {
    // Immune actors drop out during the search, before the cut to maxTargetNo, so they use up no
    // place.
    const ActorFinder::Query query{.actor = actor, .targetType = arg.target, .flag = ActorFinder::None, .filter = [](const IActor& other) {
        return !other.ConditionSystem().Has(ActorConditionType::AbsorbImmune);
    }};
    std::vector<IActor*> targets = ActorFinder::FindActorsInHitAreas(query, actor.Position(), actor.Forward(), arg.targetAreas);
    if (targets.empty()) {
        actor.AnimationSystem().ChangeState(arg.nextState);
        return nullptr;
    }
    // A limit of 0 or less means no limit. With 5 found, a limit of 3 keeps the first three in the
    // finder's order and 0 keeps all five.
    if (arg.maxTargetNo > 0 && targets.size() > size_t(arg.maxTargetNo)) targets.resize(size_t(arg.maxTargetNo));
    auto made = std::make_unique<AbsorbBehavior>();
    made->_actor = &actor;
    made->_arg = &arg;
    // May be null: the targets are then held and Absorbed is still raised, but no skill works on
    // them.
    made->_skill = actor.SkillSystem().GetBindingSkill(arg.State());
    for (IActor* target : targets) {
        target->ConditionSystem().Add(ActorConditionType::Limiting, &actor, 0, ConditionKeepType::OnTime, -1, HoldTag);
        // The first pulse comes at once, below, and the interval counts towards the second.
        made->_held.push_back({target, arg.delay});
        Held(actor, *target, arg, true);
        made->Pulse(made->_held.back());
    }
    return made;
}

void AbsorbBehavior::Pulse(Grip& held) {
    if (!held.target) return;
    Absorbed(*_actor, *held.target, *_arg);
    if (!_skill) return;
    HitContext context;
    context.hitType = HitTypeOf(*_skill, HitTypeDefine::Absorb);
    context.origin = _actor->Position();
    context.targetType = _arg->target;
    context.maxTargetNo = _arg->maxTargetNo;
    _skill->Execute(*held.target, _arg->opIdx, context);
}
void AbsorbBehavior::Release(Grip& held) {
    if (!held.target) return;
    // Type, actor and tag have to match those given to Add in Create.
    held.target->ConditionSystem().Remove(ActorConditionType::Limiting, _actor.Get(), HoldTag);
    if (_actor) Held(*_actor, *held.target, *_arg, false);
}

// Running out of time returns false with the grips still closed; only Stop or Interrupt opens
// them.
bool AbsorbBehavior::Update(float seconds) {
    if (!_actor || _actor->IsDead() || (_elapsed += seconds) >= _arg->duration.value) return false;
    // Backwards, so that erasing an entry shifts only those already visited.
    for (size_t i = _held.size(); i-- > 0;) {
        Grip& held = _held[i];
        if (held.target && !held.target->IsDead()) {
            if ((held.interval -= seconds) > 0) continue;
            // Starts afresh instead of carrying the overshoot over, so a target gets at most one
            // pulse a tick. With a delay of 0.1 and ticks of 0.03 the pulse comes on the fourth
            // tick, after 0.12 seconds. The floor of 0.02 spaces pulses out even when the delay is
            // 0.
            held.interval = std::max(_arg->delay, 0.02f);
            Pulse(held);
        } else {
            Release(held);
            _held.erase(_held.begin() + std::ptrdiff_t(i));
        }
    }
    return !_held.empty();
}
void AbsorbBehavior::Interrupt() {
    for (Grip& held : _held) Release(held);
    _held.clear();
}
void AbsorbBehavior::Stop() {
    Interrupt();
    if (_actor && !_actor->IsDead()) _actor->AnimationSystem().ChangeState(_arg->nextState);
}

// ---- swallow ----

std::unique_ptr<SwallowBehavior> SwallowBehavior::Create(IActor& actor, const ActionArg::Swallow& arg) {
    Skill* skill = actor.SkillSystem().GetBindingSkill(arg.State());
    // Unlike the case without victims below, this leaves the animation state alone.
    if (!skill || !actor.HasControlAuthority()) return nullptr;  // whoever leads him tells what comes of it
    std::vector<IActor*> victims = ActorFinder::FindActorsInHitAreas({.actor = actor, .targetType = arg.target, .flag = ActorFinder::None},
                                                                     actor.Position(), actor.Forward(), arg.targetAreas);
    HitContext context;
    context.hitType = HitTypeOf(*skill, 0);
    context.origin = actor.Position();
    context.targetType = arg.target;
    context.maxTargetNo = arg.maxTargetNo;
    // Runs once for the whole list, even an empty one, where absorbing repeats its skill target by
    // target.
    skill->ExecuteAll(victims, arg.opIdx, context);
    if (victims.empty()) {
        actor.AnimationSystem().ChangeState(arg.nextState);
        return nullptr;
    }
    auto made = std::make_unique<SwallowBehavior>();
    made->_actor = &actor;
    made->_arg = &arg;
    made->_curve = ConvertToAnimationCurve(arg.curve);
    for (IActor* victim : victims) {
        // Only comeBack in Finish turns it on again, so each victim has to pass through there.
        victim->AISystem().SetEnabled(false);
        // Height is multiplied away: only the distance over the ground sets the time. 6 units at
        // speed 12 take 0.5 seconds. Without speed the duration is 0, and the first Update
        // finishes the victim before Draw could divide by it.
        const float distance = Length((made->Mouth() - victim->Position()) * Vec3{1, 0, 1});
        made->_drawn.push_back(
            {victim, victim->Position(), victim->Object().LocalScale().x, 0, arg.speed.value > 0 ? distance / arg.speed.value : 0});
    }
    return made;
}

// Asked anew on each draw, so the path's end follows a moving bone. It uses the actor unchecked;
// Update has tested him before.
Vec3 SwallowBehavior::Mouth() const {
    const GameObject* bone = _arg->boneName.empty() ? nullptr : _actor->Object().FindDeep(_arg->boneName.View());
    return bone ? bone->Position() : _actor->Position();
}

/// In a bow, up and then from before the mouth; whirling and smaller and smaller.
void SwallowBehavior::Draw(const Drawn& drawn, float seconds) const {
    constexpr float High = 1, Before = 1.5f;
    // Time stays below 1, since Update ends the victim at the full duration. The curve bends only
    // the share of the way; whirl and size go by plain time.
    const float time = drawn.elapsed / drawn.duration, share = _curve.keys.empty() ? time : _curve.At(time), left = 1 - share;
    const Vec3 to = Mouth(), before = to + _actor->Forward() * Before;
    Vec3 half = Lerp(drawn.from, to, 0.5f);
    half.y = drawn.from.y + High;
    // A cubic Bezier curve: share 0 gives the start and 1 the mouth. At 0.5 the four points weigh
    // 1/8, 3/8, 3/8 and 1/8.
    const Vec3 way = drawn.from * (left * left * left) + half * (3 * left * left * share) + before * (3 * left * share * share) +
                     to * (share * share * share);
    // The whirl is widest halfway and closes at both ends, so nothing jumps. A spinRange of 2
    // gives 0 at time 0, 1 at 0.25 and 2 at 0.5.
    const float turn = _arg->spinSpeed * drawn.elapsed * Pi / 180, wide = _arg->spinRange * (1 - std::abs(2 * time - 1));
    GameObject& body = drawn.target->Object();
    body.SetPosition(way + Vec3{exact::Sin(turn), 0, exact::Cos(turn)} * wide);
    // Adds to the present rotation, hence the tick's length; place and size are worked out from
    // the start values.
    body.SetRotation(body.Rotation() * AxisAngle({0, 1, 0}, _arg->rotateSpeed * seconds));
    // minScale is the part taken away by the end: 0.8 leaves 0.6 of the size at half time and
    // nearly 0.2 at last.
    body.SetLocalScale(drawn.size * (1 - _arg->minScale * time));
}

bool SwallowBehavior::Update(float seconds) {
    if (!_actor || _actor->IsDead()) return false;
    for (size_t i = _drawn.size(); i-- > 0;) {
        Drawn& drawn = _drawn[i];
        drawn.elapsed += seconds;
        if (!drawn.target || drawn.elapsed >= drawn.duration) {
            // Copied and taken out first, so whatever Finish sets off no longer finds him in the
            // list.
            Drawn ended = drawn;
            _drawn.erase(_drawn.begin() + std::ptrdiff_t(i));
            Finish(ended);
            continue;
        }
        Draw(drawn, seconds);
    }
    return !_drawn.empty();
}
/// Who can't die comes back as he was. So does whom a server lets live: until it has spoken, he stays in the mouth.
void SwallowBehavior::Finish(Drawn& drawn) {
    IActor* victim = drawn.target.Get();
    if (!victim) return;
    // Place and size are captured by value, because this may run a second later, when the entry is
    // gone.
    const auto comeBack = [victim, from = drawn.from, size = drawn.size] {
        if (victim->IsDead()) return;
        victim->SetPosition(from);
        victim->Object().SetLocalScale(size);
        victim->AISystem().SetEnabled(true);
    };
    const bool isServed = BattleServer::Of(*victim) != nullptr;
    // One more than he has left, so a victim with 250 gets a blow of 251. It is sent before the
    // AINoDead test, so he gets it too.
    if (isServed && _actor)
        _actor->Exec(&DamageCmd::Create(_actor.Get(), *victim, exact::ToInt(victim->CurHp()) + 1, HitTypeDefine::Skill));
    if (victim->AINoDead) return comeBack();
    if (isServed) {
        constexpr float Answered = 1;  // seconds
        // If the blow has killed him by then, comeBack does nothing.
        victim->GetWorld().GetTweens().After(victim, Answered, comeBack);
        return;
    }
    victim->Hide();
    victim->Dead(_actor.Get());
}
void SwallowBehavior::Interrupt() {
    // Empties the member before anyone is finished, so a nested call finds no one. Victims still
    // on their way meet the same end as those who arrived.
    for (Drawn& drawn : std::exchange(_drawn, {})) Finish(drawn);
}
void SwallowBehavior::Stop() {
    Interrupt();
    if (_actor && !_actor->IsDead()) _actor->AnimationSystem().ChangeState(_arg->nextState);
}

}  // namespace game
