#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

class Skill;

/// What the skill does whose button the player holds.
class UISkillWords : public Component {
    COMPONENT(UISkillWords, Component)
public:
    static void Show(const Skill& skill);
    static void Hide();

protected:
    void OnCreate() override;

private:
    Ref<GameObject> root;
    Ref<UILabel> labelName, labelWords;
    int32_t _type = 0;  // of the skill that is shown; 0: none
    static inline PerWorld<Ref<UISkillWords>> current;
};

}  // namespace game
