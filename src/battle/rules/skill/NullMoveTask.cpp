/*
 * Slides an actor from where he stood at Play to a fixed point along an ease curve; the duration
 * is kept above zero, because zero is what marks the task as idle.
 */
#include "battle/rules/skill/NullMoveTask.h"

#include "battle/rules/actor/IActor.h"

namespace game {

void NullMoveTask::Play(const IActor& body, IActor* invoker, Vec3 targetPos, float duration, Ease ease, NullMoveType type) {
    _invoker = invoker;
    _type = type;
    _from = body.Position();
    _to = targetPos;
    _elapsed = 0;
    _duration = std::max(duration, 0.001f);
    _ease = ease;
}
void NullMoveTask::Update(IActor& body, float seconds) {
    _elapsed = std::min(_elapsed + seconds, _duration);
    body.SetPosition(Lerp(_from, _to, EaseAt(_ease, _elapsed / _duration)));
    if (_elapsed >= _duration) Stop();
}

}  // namespace game
