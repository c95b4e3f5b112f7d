#pragma once

#include "battle/rules/actor/IActor.h"

namespace game {

class Skill;

/// A skill that the player has asked of who is led, until it begins. His mind forgets what waits as soon as the sword or the stick is
/// touched, and a tap with nobody near would be wasted: here both are kept for a while. To the next foe in sight he walks up by himself.
class SkillWish {
public:
    /// `atFoes`: at whoever is there when it begins, and not before somebody is.
    void Make(Skill& skill, const ActionTarget& aim, bool atFoes);
    void Forget() { _body = nullptr; }
    bool Waits() const { return _body != nullptr; }
    /// Once a frame. Whoever leads him elsewhere while he walks up has taken the wish back.
    void Follow(const Skill* skill, float seconds);

    /// He is to do something to somebody, and has yet to get there.
    static bool WalksUp(const IActor& hero);

private:
    Ref<IActor> _body;
    AnimationStateType _action{};
    ActionTarget _aim;
    bool _atFoes = false, _walksUp = false;
    float _left = 0;  // seconds
};

}  // namespace game
