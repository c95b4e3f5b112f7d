#include "battle/show/screen/SkillWish.h"

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/skill/Skill.h"

namespace game {

using Utility = AnimationStateUtility;

void SkillWish::Make(Skill& skill, const ActionTarget& aim, bool atFoes) {
    constexpr float Busy = 2.5f, TillTheyCome = 8;
    _body = &skill.Body();
    _action = skill.FirstAnimation();
    _aim = aim;
    _atFoes = atFoes;
    _left = atFoes ? TillTheyCome : Busy;
    Follow(&skill, 0);
}

void SkillWish::Follow(const Skill* skill, float seconds) {
    constexpr float FewSteps = 3;
    if (!_body) return;
    IActor& hero = *_body;
    const auto* mind = dynamic_cast<const AISystem*>(&hero.AISystem());
    const bool hasBegun = Utility::Category(hero.AnimationSystem().CurState()) == Utility::Category(_action);
    if (!mind || !skill || &skill->Body() != &hero || hero.IsDead() || hasBegun || !skill->CanUse() || (_left -= seconds) < 0)
        return Forget();
    if (mind->CurrentReserved().state == _action || mind->NextReserved().state != AnimationStateType::None) return;
    if (hero.ActionSystem().IsInMovingCC() || hero.ConditionSystem().CantExecuteSkillByConditions()) return;
    if (_atFoes && !(_aim.target && ActorExtensions::CanBeRecognizedForTargetBy(*_aim.target, hero, false))) {
        IActor* foe = ActorFinder::FindNearestActorInRange({.actor = hero}, hero.Position(), skill->GetActionRange() + FewSteps);
        if (!foe) return;
        _aim = {ActionTargetType::Actor, foe, {}};
    }
    hero.AISystem().ReserveAction(_action, _aim);
}

}  // namespace game
