/*
 * Turns touches and held buttons into orders for the hero who is led. Set takes the group and
 * passes its changes of leader on; OnUpdate first lets Steer give commands from the touch, then
 * tries a blow if the attack is held. Both need an active controller, a running battle and a
 * living leader.
 */
#include "battle/screen/PlayerController.h"

#include "battle/actor/ActorFinder.h"
#include "battle/camera/CameraTarget.h"
#include "battle/camera/PickingHelper.h"
#include "battle/skill/ExecuteActionCmd.h"
#include "battle/skill/Skill.h"
#include "core/TimeController.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISystem.h"

namespace game {

MEMBERS(PlayerController)

namespace {

// Built at program start, before there is a controller, so the hooks ask for the instance at each
// call.
struct Hooks {
    Hooks() {
        IActor::isControlled = [](const IActor& actor) {
            return PlayerController::HasInstance() && PlayerController::Instance().ControlActor() == &actor;
        };
        CameraTargetForPlayer::leader = []() -> IActor* {
            ActorGroup* group = PlayerController::HasInstance() ? PlayerController::Instance().ControlGroup() : nullptr;
            return group ? group->Anchor() : nullptr;
        };
    }
} const hooks;

}  // namespace

void PlayerController::OnCreate() {}

void PlayerController::Set(std::shared_ptr<ActorGroup> group) {
    if (_group == group) return;
    if (_group) _group->ControlActorChanged.RemoveAllOf(this);
    _group = std::move(group);
    // The old group was let go above, so just one group reports here. The call below then
    // announces the new leader, or null without a group.
    if (_group) _group->ControlActorChanged.Add(this, [this](IActor*, IActor* next) { ControlActorChanged(next); });
    ControlActorChanged(ControlActor());
}
void PlayerController::ChangePlayer(IActor& actor) {
    if (_group) _group->ChangeControlActor(&actor);
}

void PlayerController::SetIsActive(bool on) {
    _isActive = on;
    // Held input is forgotten, so it doesn't go on when the controller is switched on again.
    if (!on) _attacks = _steers = false;
}
void PlayerController::SetControlState(game::ControlState state) {
    if (_controlState == state) return;
    _controlState = state;
    TimeController::Instance().SetTimeScale(TimeLayerType::System, state == game::ControlState::Paused ? 0.0f : 1.0f);
    ControlStateChanged(state);
}

// A target the hero already has goes before the nearest one; null if there is neither.
IActor* PlayerController::Meant(IActor& hero) const {
    if (IActor* target = hero.AISystem().GetTarget(true)) return target;
    return hero.AISystem().GetNearestTarget(hero.Position());
}

bool PlayerController::UseSkill(Skill& skill) {
    IActor& hero = skill.Body();
    if (!_isActive || !skill.CanUse() || hero.IsDead()) return false;
    ActionTarget aim{ActionTargetType::Actor, skill.TargetType() == TargetType::Enemy ? Meant(hero) : &hero, {}};
    // With no enemy to aim at, the skill goes straight ahead instead of being refused.
    if (!aim.target) aim = {ActionTargetType::Direction, {}, hero.Forward()};
    hero.AISystem().ReserveAction(skill.NextAnimation(), aim);
    return true;
}

void PlayerController::OnUpdate() {
    IActor* hero = ControlActor();
    if (!_isActive || _controlState == game::ControlState::Paused || !hero || hero->IsDead()) return;
    Steer();
    if (!_attacks) return;
    IActor* target = Meant(*hero);
    const AnimationStateType blow = hero->ActionSystem().NextDefaultAttackState();
    if (!target || !hero->ActionSystem().CanExecute(blow, false)) return;
    // Steer ran just before, so its command from this frame is wiped when a blow can start.
    hero->AISystem().SetLockOnTarget(target);
    hero->ControlSystem().DeleteAllCommand();
}

/// A finger that goes over the ground leads the hero there; one that comes down on an enemy points him out.
void PlayerController::Steer() {
    UISystem& ui = GetWorld().Service<UISystem>();
    const UITouch* touch = nullptr;
    // Touches with pressed set don't steer; of several others the last one counts.
    for (const UITouch& one : ui.Touches())
        if (one.down && !one.pressed) touch = &one;
    if (!touch) {
        _steers = false;
        return;
    }
    IActor& hero = *ControlActor();
    const auto picked = PickingHelper::ProcessPicking(touch->position, [&](const IActor& actor) { return hero.IsEnemyOf(actor); }, true);
    if (!picked) return;
    // An enemy counts only until the finger has begun to steer. After that, passing over one still
    // means the ground beneath.
    if (!_steers && picked->actor) {
        hero.ControlSystem().CommandAttack(*picked->actor);
        return;
    }
    _steers = true;
    if (picked->groundPos) hero.ControlSystem().CommandMoveTo(*picked->groundPos);
}

}  // namespace game
