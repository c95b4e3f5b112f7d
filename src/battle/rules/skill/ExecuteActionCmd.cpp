/*
 * Carries an order to act from the moment it is given to the moment it runs. Making the command
 * settles the battle time, any reserved position and the landing point of a leap; running it uses
 * these as they are, but looks up the target's position again, so an aim follows an actor who has
 * moved while the landing point stays. The run then places and turns the actor, adapts the aim to
 * the skill's control type and hands everything to his action system.
 */
#include "battle/rules/skill/ExecuteActionCmd.h"

#include "battle/rules/actor/IStage.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/MoveTask.h"
#include "battle/rules/skill/Skill.h"
#include "data/tables/BattleTables.h"

namespace game {

// Empty means that there is nothing to turn to. For a direction the actor in `target` goes before
// the vector, and the vector is an offset: from (2, 0, 3) with (1, 0, 0) the point is (3, 0, 3).
// Without either it lies straight ahead.
std::optional<Vec3> ExecuteActionCmd::GetTargetPos(const IActor& actor, const ActionTarget& target) {
    switch (target.type) {
        case ActionTargetType::Actor:
            return target.target ? std::optional(target.target->Position()) : std::nullopt;
        case ActionTargetType::Position:
            // A spot at no flat distance from the actor gives no direction, so it counts as no
            // point.
            return target.vec && MathHelper::Distance2D(*target.vec, actor.Position()) > 0 ? target.vec : std::nullopt;
        case ActionTargetType::Direction:
            return target.target ? target.target->Position() : actor.Position() + target.vec.value_or(actor.Forward());
        default:
            return {};
    }
}

/// Some actions begin with a leap out of sight.
static const ActionArg::Flash* FlashOf(const IActor& actor, AnimationStateType state) {
    // Null without action data, without a flash for this state, or when its kind is not OneShot.
    const RuntimeActionData* data = actor.ActionSystem().ActionData();
    const auto* flash = data ? data->FindArg<ActionArg::Flash>(state) : nullptr;
    return flash && flash->flashType == ActionArg::Flash::Kind::OneShot ? flash : nullptr;
}
/// From where the action's blows reach back to it.
static Vec3 BehindTarget(const IActor& actor, AnimationStateType state, Vec3 target) {
    // A share of the longest reach, so that the target stays within it: a reach of 5 puts him 4
    // beyond the target. Without hits the reach is 0 and the point is the target's own.
    constexpr float Inside = 0.8f;
    float reach = 0;
    // The action data is used unchecked: Create comes here only after FlashOf has found a flash in
    // it.
    for (const RuntimeActionData::Step& step : actor.ActionSystem().ActionData()->StepsOf(state))
        if (const auto* hit = dynamic_cast<const ActionArg::Hit*>(step.arg.get()))
            reach = std::max(reach, HitAreaUtility::GetMaxRange(hit->hitAreas));
    const Vec3 here = actor.Position(), beyond = target + Normalized((target - here) * Vec3{1, 0, 1}) * (reach * Inside);
    // When no move to there can be worked out, he leaps on the spot.
    return PathFinder::CalculateNullMove(here, beyond).value_or(here);
}

ExecuteActionCmd& ExecuteActionCmd::Create(IActor& actor, AnimationStateType state, const ActionTarget& target) {
    ExecuteActionCmd& command = Pop(&actor);
    command._state = state;
    // A dead or missing actor is not taken over, so `_target` stays as the popped command has it.
    // What follows therefore reads `command._target`, not `target`.
    if (target.type != ActionTargetType::Actor || (target.target && !target.target->IsDead())) command._target = target;
    // Seconds become whole milliseconds: 12.5 is kept as 12500.
    command._time = int64_t(IStage::CurrentRules().PlayTime() * 1000);
    const RuntimeActionData* data = actor.ActionSystem().ActionData();
    if (const auto* reserve = data ? data->FindArg<ActionArg::ReservePosition>(state) : nullptr)
        command._reservedPos = actor.ActionSystem().GetReservePosition(*reserve);
    // A reserved position goes before the target, here and again in OnRun.
    const std::optional<Vec3> point = command._reservedPos ? command._reservedPos : GetTargetPos(actor, command._target);
    if (point && FlashOf(actor, state)) command._flash = BehindTarget(actor, state, *point);
    return command;
}

// The same lines write and read: optional values go through a local copy that is filled first and
// stored back afterwards.
void ExecuteActionCmd::Travel(CmdArchive& archive) {
    archive.Field("state", _state);
    archive.Field("type", _target.type);
    archive.Field("target", _target.target);
    Vec3 aim = _target.vec.value_or(Vec3{});
    archive.Point("tx", "tz", aim);
    // Other types keep their vector as it was, or the zero that stands in for none would become an
    // aim.
    if (_target.type == ActionTargetType::Position || _target.type == ActionTargetType::Direction) _target.vec = aim;
    archive.Field("time", _time);
    // The flag tells a landing point at zero from none; the point itself travels either way.
    bool leaps = _flash.has_value();
    archive.Field("flash", leaps);
    Vec3 to = _flash.value_or(Vec3{});
    archive.Point("fx", "fz", to);
    if (leaps) _flash = to;
    // Without a reserved position the method ends here, so a field added below would be left out
    // with it.
    if (archive.Count("reservedPos", _reservedPos ? 1 : 0) == 0) return;
    archive.Enter("reservedPos", 0);
    if (!_reservedPos) _reservedPos.emplace();
    archive.Point("x", "y", *_reservedPos);
    archive.Leave();
}
/// Whoever uses it, a skill is aimed as a player aims it: ahead, or at a spot, which others can leave.
void ExecuteActionCmd::AimAsControlled(const IActor& actor, Vec3 point) {
    const SkillControlData* control =
        SkillControlDataTable::Instance().GetSkillControlData(actor.ModelData().modelName.View(), AnimationStateUtility::Str(_state));
    if (!control || !_target) return;
    // The vector is flat and of length 1: from (0, 0, 0) a point at (3, 0, 4) gives (0.6, 0, 0.8).
    // The actor aimed at is kept here, while a free position drops him.
    if (control->controlType == SkillControlType::Direction && _target.type != ActionTargetType::Direction)
        _target = {ActionTargetType::Direction, _target.target, Normalized((point - actor.Position()) * Vec3{1, 0, 1})};
    else if (control->controlType == SkillControlType::FreePosition && _target.type != ActionTargetType::Position)
        _target = {ActionTargetType::Position, {}, point};
}

void ExecuteActionCmd::OnRun() {
    IActor* actor = _actor.Get();
    if (!actor) return;
    const Skill* skill = actor->SkillSystem().GetBindingSkill(_state);
    if (skill && skill->NextAnimation() != _state) return;  // it has moved on to another step since
    // Taken before the leap, since a direction is counted from where he stands now.
    const std::optional<Vec3> point = _reservedPos ? _reservedPos : GetTargetPos(*actor, _target);
    if (_flash) {
        if (const ActionArg::Flash* flash = FlashOf(*actor, _state); flash && !flash->resourcePath.empty())
            actor->EffectSystem().PlayEffect(flash->resourcePath, true);
        actor->SetPosition(*_flash);
    }
    // After the leap, because he has landed beyond the target and must turn back to it. Whoever
    // has a turn speed of 0 keeps his heading.
    if (point && actor->ModelData().turnSpeed > 0) actor->LookAt(*point, true);
    if (skill && point) AimAsControlled(*actor, *point);
    // The walk is stopped only if the action is accepted; a refused one lets him walk on.
    if (actor->ActionSystem().ExecuteAction(_state, _time, _target, _reservedPos))
        if (MoveTask* walk = actor->ActionSystem().Task<MoveTask>(false)) walk->Stop();
}

}  // namespace game
