#pragma once

#include "battle/show/screen/ModeLook.h"
#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

const EnumType* EnumNames(const BattleMenuButtonType*);

/// The buttons at the battle's edge and in its pause: those that the mode has, lit while they are on.
class UIBattleMenu : public Component {
    COMPONENT(UIBattleMenu, Component)
public:
    struct ButtonConfig {
        BattleMenuButtonType type = BattleMenuButtonType::Pause;
        Ref<GameObject> root, locked, unlocked, on, off;
        static const RecordType Type;
    };
    void Invalidate(bool canRest);

private:
    List<Ptr<ButtonConfig>> buttonConfigs;
};

}  // namespace game
