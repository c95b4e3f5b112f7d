#include "battle/rules/skill/MoveCmd.h"

#include "battle/rules/mind/MoveTask.h"
#include "battle/rules/mind/NullMoveTask.h"

namespace game {

MoveCmd& MoveCmd::Create(IActor& actor, Vec3 dest, MoveType type, bool userCommand) {
    MoveCmd& command = Pop(&actor);
    command._dest = dest;
    command._type = type;
    command._userCommand = userCommand;
    return command;
}
void MoveCmd::OnRun() {
    if (_actor) MoveTask::Play(*_actor, _type, _dest);
}

void StopCmd::OnRun() {
    if (_actor) _actor->ActionSystem().ForceStop();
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
void NullMoveCmd::OnRun() {
    if (!_actor) return;
    IActionSystem& action = _actor->ActionSystem();
    if (_type == NullMoveType::Shove) {
        if (MoveTask* walk = action.Task<MoveTask>(false)) walk->Stop();
        if (_invoker) _actor->LookAt(_invoker->Position(), true);
    }
    if (_state != AnimationStateType::None) _actor->AnimationSystem().ResetState(_state, 0);
    action.Task<NullMoveTask>(true)->Play(*_actor, _invoker.Get(), _dest, _duration, _ease, _type);
}

}  // namespace game
