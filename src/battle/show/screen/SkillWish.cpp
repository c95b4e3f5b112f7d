/*
 * Remembers one skill that was asked for and hands it to the hero's AI until it begins or its time
 * runs out. Make stores it and tries at once; Follow then drops it when it can't come about any
 * more, and otherwise reserves the action again whenever the AI has let go of it.
 */
#include "battle/show/screen/SkillWish.h"

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/skill/Skill.h"
#include "battle/show/camera/PickingHelper.h"

namespace game {

using Utility = AnimationStateUtility;

void SkillWish::Make(Skill& skill, const ActionTarget& aim, bool atFoes) {
    constexpr float Busy = 2.5f, TillTheyCome = 8;
    _body = &skill.Body();
    _action = skill.FirstAnimation();
    _aim = aim;
    _atFoes = atFoes;
    _walksUp = false;
    _left = atFoes ? TillTheyCome : Busy;
    // With no time passing, this reserves the action or drops the wish right away, so Waits may
    // already be false after Make.
    Follow(&skill, 0);
}

bool SkillWish::WalksUp(const IActor& hero) {
    const auto* mind = dynamic_cast<const AISystem*>(&hero.AISystem());
    if (!mind || !hero.ActionSystem().IsMoving()) return false;
    const auto& [action, aim] = mind->CurrentReserved();
    const Skill* skill = aim.type == ActionTargetType::Actor && aim.target ? hero.SkillSystem().GetBindingSkill(action) : nullptr;
    return skill && MathHelper::ActorDistanceWithRadius(hero.Position(), *aim.target) > skill->GetActionRange();
}

void SkillWish::Follow(const Skill* skill, float seconds) {
    if (!_body) return;
    IActor& hero = *_body;
    const auto* mind = dynamic_cast<const AISystem*>(&hero.AISystem());
    const bool hasBegun = Utility::Category(hero.AnimationSystem().CurState()) == Utility::Category(_action);
    // The time stands still while he walks up to somebody, so a long way doesn't use it up.
    if (!WalksUp(hero)) _left -= seconds;
    if (!mind || !skill || &skill->Body() != &hero || hero.IsDead() || hasBegun || !skill->CanUse() || _left < 0) return Forget();
    if (mind->CurrentReserved().state == _action || mind->NextReserved().state != AnimationStateType::None) return;
    if (hero.ActionSystem().IsInMovingCC() || hero.ConditionSystem().CantExecuteSkillByConditions()) return;
    if (_atFoes) {
        const bool isLed = hero.ControlSystem().HasMoveCommand();
        if (isLed && _walksUp) return Forget();
        IActor* foe = ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), skill->GetActionRange());
        if (!foe && !isLed) foe = PickingHelper::NextInSight(hero);
        if (!foe) return;
        // Remembers that he went by himself: if he is led when the action has to be reserved
        // again, the wish is dropped above.
        _walksUp = !isLed;
        _aim = {ActionTargetType::Actor, foe, {}};
    }
    hero.AISystem().ReserveAction(_action, _aim);
}

}  // namespace game
