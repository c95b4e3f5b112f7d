/*
 * Puts adding and removing an actor's stacks into pooled commands. Create fills each field after
 * Pop, Travel passes the same fields to an archive, and OnRun changes the target's stacks in the
 * name of the invoker, or does nothing when the target is gone.
 */
#include "battle/rules/actor/StackCmds.h"

namespace game {

AddStackCmd& AddStackCmd::Create(IActor& invoker, IActor& target, ActorStackType type, int32_t tag, int32_t addCount, int32_t maxCount,
                                 float duration) {
    AddStackCmd& command = Pop(&invoker);
    command._target = &target;
    command._type = type;
    command._tag = tag;
    command._addCount = addCount;
    command._maxCount = maxCount;
    command._duration = duration;
    return command;
}
// A field added to the class has to be set in Create and listed here as well.
void AddStackCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("type", _type);
    archive.Field("tag", _tag);
    archive.Field("addCount", _addCount);
    archive.Field("maxCount", _maxCount);
    archive.Field("duration", _duration);
}
void AddStackCmd::OnRun() {
    // Stacks.Add takes the duration before the two counts, whereas Create takes it last.
    if (_target) _target->ChangeParameter().Stacks.Add(_actor.Get(), _type, _tag, _duration, _addCount, _maxCount);
}

RemoveStackCmd& RemoveStackCmd::Create(IActor& invoker, IActor& target, ActorStackType type, int32_t count) {
    RemoveStackCmd& command = Pop(&invoker);
    command._target = &target;
    command._type = type;
    command._count = count;
    return command;
}
void RemoveStackCmd::Travel(CmdArchive& archive) {
    archive.Field("target", _target);
    archive.Field("type", _type);
    archive.Field("count", _count);
}
void RemoveStackCmd::OnRun() {
    if (_target) _target->ChangeParameter().Stacks.Remove(_actor.Get(), _type, _count);
}

}  // namespace game
