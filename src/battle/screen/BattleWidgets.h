#pragma once

#include "battle/actor/IActor.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class Skill;

/// One of the player's heroes at the edge of a battle: his face, health and power. A touch makes him the one who is led.
class UIBattleHero : public Component {
    COMPONENT(UIBattleHero, Component)
public:
    void Set(IActor& actor);
    void Select();

protected:
    void OnUpdate() override;

private:
    Ref<UITexture> texturePortrait;
    Ref<UIProgressBar> barHp, barMp;
    Ref<GameObject> markLed, markFallen;
    Ref<IActor> actor;
};

/// A skill of the hero who is led: pressed when it is ready, counting down until then.
class UISkillButton : public Component {
    COMPONENT(UISkillButton, Component)
public:
    void Set(Skill* skill);
    void Press();

protected:
    void OnUpdate() override;

private:
    Ref<UITexture> textureIcon;
    Ref<UILabel> labelCooldown;
    Ref<UISprite> spriteShade;  // falls as the skill gets ready
    Ref<IActor> owner;
    int32_t skillType = 0, shown = -1;
};

}  // namespace game
