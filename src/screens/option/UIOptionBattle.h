#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIToggle;
}

namespace game {

/// The options' page about battles: what heroes do by themselves, and what is shown of it.
class UIOptionBattle : public Component {
    COMPONENT(UIOptionBattle, Component)
public:
    void ToggleAiAutoAttack();
    void ToggleAiConcentrate();
    void ToggleShowBattleText();
    void ToggleAutoBreakInto();
    void ToggleUseTargetSnap();
    // By the member's name.
    void ChangeAISkillUseMode(const String& name);
    void ChangeFocusTimeMode(const String& name);
    void ChangeShowDamageInfoActorMode(const String& name);
    void ChangeRealtimeBattleStatMode(const String& name);
    void ChangePlayerControllerType(const String& name);

protected:
    void OnStart() override;

private:
    Ref<UIToggle> toggleAiAutoAttack, toggleAiConcentrate, toggleShowBattleText, toggleAutoBreakInto, toggleUseTargetSnap;
    Ptr<UISwitcherByString> switcherByAISkillUseMode, switcherByAIFocusTimeMode, switcherByShowDamageInfoActorMode,
        switcherByRealtimeBattleStatMode, switcherByPlayerControllerType;
};

}  // namespace game
