#pragma once

#include "battle/rules/actor/IActor.h"

namespace engine {
class UILabel;
class UIProgressBar;
class UISprite;
}  // namespace engine

namespace game {

/// The card of a fighter: who he is, what he has left, how strong he is. It stands beside him and points at him.
class UIBattleSelectedActorInfo : public Component {
    COMPONENT(UIBattleSelectedActorInfo, Component)
public:
    void Show(IActor& target);
    void Close();

private:
    void StandBeside(const IActor& target);

    Ref<UILabel> labelName, labelLevel, labelHp, labelMp, labelTagName, labelAttack, labelPhyDef, labelMagDef, labelBattlePower;
    Ref<UIProgressBar> sliderHp, sliderMp;
    Ref<UISprite> texTagIcon;
    Ref<GameObject> rootContent, pointerLeft, pointerRight;  // which of them shows, depends on where he stands
};

}  // namespace game
