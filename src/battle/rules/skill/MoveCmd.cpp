/*
 * Starts and ends movement by command: walks, stops, pushes, leaps and cancelled skills. The
 * commands themselves act once: OnRun checks that the actor still exists, clears away what stands
 * against the new movement, and passes on what takes time to a MoveTask or NullMoveTask.
 * Conditions that may change on the way, such as holding out against a shove, are therefore tested
 * at the run and not when the command is made.
 */
#include "battle/rules/skill/MoveCmd.h"

#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/MoveTask.h"
#include "battle/rules/skill/NullMoveTask.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/SkillTasks.h"

namespace game {

MoveCmd& MoveCmd::Create(IActor& actor, Vec3 dest, MoveType type, bool userCommand) {
    MoveCmd& command = Pop(&actor);
    // Kept so that a machine that doesn't control the actor can compare its own position with it
    // in OnRun.
    command._from = actor.Position();
    command._dest = dest;
    command._type = type;
    command._userCommand = userCommand;
    return command;
}
// `_userCommand` is not carried, so a command filled from an archive doesn't learn it.
void MoveCmd::Travel(CmdArchive& archive) {
    archive.Field("type", _type);
    archive.Point("x", "z", _dest);
    archive.Point("cx", "cz", _from);
    archive.Field("overrideMoveSpeed", _speed);
}
void MoveCmd::OnRun() {
    constexpr float Astray = 2;
    if (!_actor) return;
    // Where he is controlled elsewhere, a gap of 2 or more sets him back to the start of the walk;
    // at 1.9 he walks on from where he is. This has to precede Play, which looks for the path from
    // his position.
    if (!_actor->HasControlAuthority() && MathHelper::Distance2D(_actor->Position(), _from) >= Astray) _actor->SetPosition(_from);
    MoveTask::Play(*_actor, _type, _dest, _speed);
}

void StopCmd::OnRun() {
    if (_actor) _actor->ActionSystem().ForceStop();
}

bool NullMoveCmd::IsImmune(const IActor& target) {
    return target.ConditionSystem().Has(ActorConditionType::CCImmune) || target.ConditionSystem().Has(ActorConditionType::MovingCCImmune);
}
bool NullMoveCmd::HoldsOut(const IActor& target) {
    const AnimationStateType state = target.AnimationSystem().CurState();
    // Outside a blow or a skill the answer is false even for somebody immune, so IsImmune has to
    // be asked separately for him.
    if (!AnimationStateUtility::IsAttackState(state) && !AnimationStateUtility::IsSkillState(state)) return false;
    const Skill* skill = target.SkillSystem().GetBindingSkill(state);
    // Either the actor's conditions or the skill itself can make him hold out; a state without a
    // bound skill leaves only the conditions.
    return IsImmune(target) || (skill && skill->HasCCImmuneWhenUse());
}

NullMoveCmd& NullMoveCmd::Create(IActor& actor, IActor* invoker, NullMoveType type, Vec3 dest, float duration, Ease ease,
                                 AnimationStateType state) {
    NullMoveCmd& command = Pop(&actor);
    command._invoker = invoker;
    command._type = type;
    command._dest = dest;
    command._duration = duration;
    command._ease = ease;
    command._state = state;
    return command;
}
void NullMoveCmd::Travel(CmdArchive& archive) {
    archive.Field("invoker", _invoker);
    archive.Field("type", _type);
    archive.Field("tween", _ease);
    archive.Point("x", "z", _dest);
    archive.Field("duration", _duration);
    archive.Field("state", _state);
}
void NullMoveCmd::OnRun() {
    if (!_actor) return;
    IActionSystem& action = _actor->ActionSystem();
    // Only a shove interrupts him. The other types leave his AI, walk and charge alone and go
    // straight to the state and the task below.
    if (_type == NullMoveType::Shove) {
        if (HoldsOut(*_actor)) return;  // it was on its way when he began
        // Whatever he was about is over.
        _actor->AISystem().Restart();
        // A walk left active would go on setting his position and could bring Run1 back. Passing
        // false asks only for a task that is there already, hence the null check.
        if (MoveTask* walk = action.Task<MoveTask>(false)) walk->Stop();
        if (ActionMoveTask* charge = action.Task<ActionMoveTask>(false)) charge->Stop();
        // Comes before the test of `_state`, which is thus judged from standing and not from the
        // action broken off.
        _actor->AnimationSystem().ChangeState(AnimationStateType::Stay1);
        if (_invoker) _actor->LookAt(_invoker->Position(), true);
    }
    // A state that can't be entered now is left out, but he is carried all the same.
    if (_state != AnimationStateType::None && _actor->AnimationSystem().CanChangeState(_state))
        _actor->AnimationSystem().ResetState(_state, 0);
    action.Task<NullMoveTask>(true)->Play(*_actor, _invoker.Get(), _dest, _duration, _ease, _type);
}

FlashFragCmd& FlashFragCmd::Create(IActor& actor, Vec3 flashPos, Vec3 lookPos, AnimationStateType state) {
    FlashFragCmd& command = Pop(&actor);
    command._flashPos = flashPos;
    command._lookPos = lookPos;
    command._state = state;
    return command;
}
void FlashFragCmd::Travel(CmdArchive& archive) {
    archive.Point("x", "z", _flashPos);
    archive.Point("lx", "lz", _lookPos);
    archive.Field("state", _state);
}
void FlashFragCmd::OnRun() {
    if (!_actor) return;
    // The position comes first, because the way he has to look depends on where he stands.
    _actor->SetPosition(_flashPos);
    _actor->LookAt(_lookPos, true);
    _actor->AnimationSystem().ChangeState(_state);
}

CancelActionCmd& CancelActionCmd::Create(IActor& actor, AnimationStateType state, bool changeToNextAIPattern) {
    CancelActionCmd& command = Pop(&actor);
    command._state = state;
    command._changeToNextAIPattern = changeToNextAIPattern;
    return command;
}
void CancelActionCmd::Travel(CmdArchive& archive) {
    archive.Field("state", _state);
    archive.Field("changeToNextAIPattern", _changeToNextAIPattern);
}
void CancelActionCmd::OnRun() {
    if (!_actor) return;
    // A state without a bound skill cancels nothing, yet the AI still goes on to its next pattern
    // if asked to.
    if (Skill* skill = _actor->SkillSystem().GetBindingSkill(_state)) skill->Cancel();
    if (_changeToNextAIPattern) _actor->AISystem().ChangeToNextAIPattern();
}

}  // namespace game
