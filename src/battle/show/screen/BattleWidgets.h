#pragma once

#include "battle/rules/actor/IActor.h"

namespace engine {
class UIProgressBar;
class UITexture;
}  // namespace engine

namespace game {

/// One of the player's heroes at the edge of a battle: his face, health and power. A touch makes him the one who is led.
class UIBattleHero : public Component {
    COMPONENT(UIBattleHero, Component)
public:
    void Set(IActor& actor);
    void Select();
    IActor* Actor() const { return actor.Get(); }
    Vec3 Face() const;  // where it is

protected:
    void OnUpdate() override;

private:
    Ref<UITexture> texturePortrait;
    Ref<UIProgressBar> barHp, barMp;
    Ref<GameObject> markLed, markFallen;
    Ref<IActor> actor;
};

}  // namespace game
