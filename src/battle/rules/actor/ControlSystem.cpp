/*
 * Decides whether an actor may obey an order given by hand, and keeps such orders in a queue. A
 * move order is brought onto the ground and checked by CanMove; it then redirects the move at the
 * front or replaces the whole queue and restarts the AI. An attack order is never queued but
 * becomes the AI's lock-on target. Commands are shared pointers, so dropping one also marks it
 * deleted for whoever still holds it.
 */
#include "battle/rules/actor/ControlSystem.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"

namespace game {

/// No path leads away from there: whoever was pushed off, or stands where something was put down, goes straight.
static bool IsOffTheGround(Vec3 place) {
    constexpr float Beside = 0.01f;
    return MathHelper::Distance2D(PathFinder::SamplePosition(place, PathFinder::Anywhere), place) > Beside;
}

bool ControlSystem::CanMove(Vec3 targetPos) const {
    const IActionSystem& action = _body->ActionSystem();
    const IAnimationSystem& animation = _body->AnimationSystem();
    const bool strikes =
        AnimationStateUtility::IsAttackState(animation.CurState()) || AnimationStateUtility::IsAttackState(animation.NextState());
    // A blow is never cut short before it lands.
    if (action.IsInMovingCC() || action.IsInActionMove() || (strikes && !action.IsAttackExecuted())) return false;
    if (_body->ConditionSystem().CantCommandActorByConditions() || _body->ConditionSystem().CantMoveByConditions()) return false;
    if (action.IsAt(targetPos)) return false;
    const Vec3 here = _body->Position();
    return PathFinder::CanMove(here, targetPos) || IsOffTheGround(here);
}

bool ControlSystem::CommandMoveTo(Vec3 targetPos) {
    // Height is dropped after sampling, so the check and the stored command both work with y 0.
    const Vec3 to = PathFinder::SamplePosition(targetPos, PathFinder::Anywhere) * Vec3{1, 0, 1};
    if (!CanMove(to)) return false;
    // A target beyond the default attack range is given up, while one within reach is kept during
    // the walk.
    const IActor* meant = _body->AISystem().GetTarget(false);
    if (meant && MathHelper::ActorDistanceWithRadius(_body->Position(), *meant) > _body->ActionSystem().DefaultAttackRange())
        _body->AISystem().ResetTarget(false);
    if (HasMoveCommand()) {
        // Changing the position in place shows the new goal to whoever already holds this command,
        // without restarting the AI.
        _commands.front()->pos = to;
    } else {
        DeleteAllCommand();
        _body->AISystem().Restart();
        _commands.push_back(std::make_shared<UserCommand>(UserCommand{UserCommand::Kind::Move, to}));
    }
    _body->Events().UserCommand(*_body, *_commands.front());
    return true;
}
void ControlSystem::CommandSleep(float duration, bool deletePrevCommand) {
    if (deletePrevCommand) DeleteAllCommand();
    _commands.push_back(std::make_shared<UserCommand>(UserCommand{UserCommand::Kind::Wait, {}, duration}));
    _body->Events().UserCommand(*_body, *_commands.back());
}
bool ControlSystem::CommandAttack(IActor& target) {
    IAISystem& mind = _body->AISystem();
    const AnimationStateType state = _body->AnimationSystem().CurState();
    if (AnimationStateUtility::IsSkillState(state) && _body->ActionSystem().IsMovable(state)) return false;  // he strikes as he walks
    // Repeating the order for the current target succeeds at once and leaves the queue alone.
    if (mind.GetLockOnTarget() == &target) return true;
    if (!mind.SetLockOnTarget(&target)) return false;
    mind.Restart();
    DeleteAllCommand();
    return true;
}

void ControlSystem::DeleteAllCommand() {
    // The flag has to be set before the queue is emptied, which loses the only way to reach these
    // commands from here.
    for (const auto& command : _commands) command->deleted = true;
    _commands.clear();
}
void ControlSystem::DeleteCommand(const UserCommand& command) {
    std::erase_if(_commands, [&](const auto& known) {
        if (known.get() != &command) return false;
        known->deleted = true;
        return true;
    });
}

}  // namespace game
