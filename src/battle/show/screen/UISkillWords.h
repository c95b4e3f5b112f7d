#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
class UISprite;
}  // namespace engine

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
    void FitSheet();

    Ref<GameObject> root;
    Ref<UISprite> sheet;
    Ref<UILabel> labelName, labelUse, labelWords;
    int _highest = 0;    // of the sheet, as it is laid out
    float _wordsAt = 0;  // the numbers' place, as it is laid out
    int32_t _type = 0;   // of the skill that is shown; 0: none
    float _left = 0;     // seconds; 0: as long as it is held
    static inline PerWorld<Ref<UISkillWords>> current;
};

}  // namespace game
