#pragma once

#include "battle/rules/actor/IActor.h"

namespace game {

class Skill;

/// A skill that the player has asked of who is led, until it begins. His mind forgets what waits as soon as the sword or the stick is
/// touched, and a tap with nobody near would be wasted: here both are kept for a while.
class SkillWish {
public:
    /// `atFoes`: at whoever is there when it begins, and not before somebody is.
    void Make(Skill& skill, const ActionTarget& aim, bool atFoes);
    void Forget() { _body = nullptr; }
    bool Waits() const { return _body != nullptr; }
    /// Once a frame.
    void Follow(const Skill* skill, float seconds);

private:
    Ref<IActor> _body;
    AnimationStateType _action{};
    ActionTarget _aim;
    bool _atFoes = false;
    float _left = 0;  // seconds
};

}  // namespace game
