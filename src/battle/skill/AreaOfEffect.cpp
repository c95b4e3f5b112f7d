/*
 * Lets an area on the ground hit those within its range, again and again until its time is up.
 * Create places it and ties it to the owner's skill; UpdateByTime then counts down its life and
 * the wait for the next hit, driven either by the manual updator or by the frame.
 */
#include "battle/skill/AreaOfEffect.h"

#include "battle/actor/ActorFinder.h"
#include "battle/actor/BattleTime.h"
#include "battle/skill/HitType.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(AreaOfEffect)

void AreaOfEffect::Create(IActor& owner, const ActionArg::CreateAoE& arg) {
    const Skill* skill = owner.SkillSystem().GetBindingSkill(arg.State());
    if (!skill) return;
    GameObject& object = owner.GetWorld().Create("AreaOfEffect");
    object.SetPosition(ActionArg::GetTargetPosWithOriginType(owner, arg.originType, arg.GetActionRange()));
    AreaOfEffect& made = object.Add<AreaOfEffect>();
    made._owner = &owner;
    // Only the address is kept, so the arg must outlive the area.
    made._arg = &arg;
    made._skillType = skill->Type();
    made._left = arg.duration.value;
    // While the manual updator is at work it alone brings the time, and OnUpdate stands back.
    // Otherwise each second would count twice.
    if (BattleManualUpdator::IsActivating())
        BattleManualUpdator::Instance().ActorsStepped.Add(&made, [&made](float seconds) { made.UpdateByTime(seconds); });
}

void AreaOfEffect::OnUpdate() {
    if (!BattleManualUpdator::IsActivating()) UpdateByTime(GetWorld().Clock().delta);
}

void AreaOfEffect::UpdateByTime(float seconds) {
    if (Object().IsDying()) return;
    // The skill is looked up anew at each step, since it or its owner may be gone; the area then
    // ends.
    Skill* skill = _owner ? _owner->SkillSystem().FindSkill(_skillType) : nullptr;
    if (!skill || _left <= 0) return Object().Destroy();
    _left -= seconds;
    if ((_untilNext -= seconds) > 0) return;
    // Adding keeps what the step overshot: at -0.1 an interval of 0.5 leaves 0.4 to wait, so the
    // rhythm doesn't drift.
    _untilNext += _arg->interval.value > 0 ? _arg->interval.value : _left + 1;  // without one it works once
    HitContext context;
    context.hitType = HitTypeDefine::AreaOfEffect | HitTypeDefine::Skill;
    context.origin = Object().Position();
    for (const HitInfo& info : _arg->hitInfos) {
        const TargetType target = info.target == TargetType::None ? TargetType::Enemy : info.target;
        context.targetState = info.targetState;
        skill->ExecuteAll(ActorFinder::FindActorsInRange({.actor = *_owner, .targetType = target, .flag = ActorFinder::None},
                                                         context.origin, _arg->range.value),
                          info.opIdx, info.maxHitTargetNo, context);
    }
}

}  // namespace game
