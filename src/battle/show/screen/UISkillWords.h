#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

class Skill;

/// What the skill does whose button the player holds. It stays for a moment when he lets go.
class UISkillWords : public Component {
    COMPONENT(UISkillWords, Component)
public:
    static void Show(const Skill& skill);
    static void Leave();

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void Hide();

    Ref<GameObject> root;
    Ref<UILabel> labelName, labelUse, labelWords;
    int32_t _type = 0;  // of the skill that is shown; 0: none
    float _left = 0;    // seconds; 0: as long as it is held
    static inline PerWorld<Ref<UISkillWords>> current;
};

}  // namespace game
