/*
 * Connects the controls of the battle page with the options that GameOptionManager keeps. OnStart
 * shows the kept values first and listens to the toggles only then. A toggle's change is read back
 * from the toggle and stored, while a switcher's choice comes in as the name of an enum member,
 * which OptionControls turns into its value. The page holds no copy of a setting.
 */
#include "screens/option/UIOptionBattle.h"

#include "account/team/GameOptionManager.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "screens/option/OptionControls.h"

namespace game {

const EnumType* EnumNames(const PlayerControllerType*);  // accounts keep the number; only the buttons here use names
// These names must be the ones that the buttons send: a name that is not found here is not stored.
RECORD_ENUM(PlayerControllerType, Touch, Joystick, Drag)

MEMBERS(UIOptionBattle, toggleAiAutoAttack, toggleAiConcentrate, toggleShowBattleText, toggleAutoBreakInto, toggleUseTargetSnap,
        switcherByAISkillUseMode, switcherByAIFocusTimeMode, switcherByShowDamageInfoActorMode, switcherByRealtimeBattleStatMode,
        switcherByPlayerControllerType)
METHODS(UIOptionBattle, ToggleAiAutoAttack, ToggleAiConcentrate, ToggleShowBattleText, ToggleAutoBreakInto, ToggleUseTargetSnap,
        ChangeAISkillUseMode, ChangeFocusTimeMode, ChangeShowDamageInfoActorMode, ChangeRealtimeBattleStatMode, ChangePlayerControllerType)

static GameOptionManager& Options() { return GameOptionManager::Instance(); }

// All values are shown before the first Follow, so that filling the page is not heard as a choice
// of the player's.
void UIOptionBattle::OnStart() {
    using C = OptionControls;
    C::Show(toggleAiAutoAttack, Options().AiAutoAttack());
    C::Show(toggleAiConcentrate, Options().AiConcentrate());
    C::Show(toggleShowBattleText, Options().ShowBattleText());
    C::Show(toggleAutoBreakInto, Options().AutoBreakInto());
    C::Show(toggleUseTargetSnap, Options().UseTargetSnap());
    // Enum values reach their switcher as the member's name; a value without a name is shown as an
    // empty one.
    C::Show(switcherByAISkillUseMode, Options().AiSkillUseMode());
    C::Show(switcherByAIFocusTimeMode, Options().AiFocusTimeMode());
    C::Show(switcherByShowDamageInfoActorMode, Options().ShowDamageInfoActorMode());
    C::Show(switcherByRealtimeBattleStatMode, Options().RealtimeBattleStatMode());
    C::Show(switcherByPlayerControllerType, Options().PlayerControllerType());
    // The switchers need no such line: their choices come through the Change methods, which take a
    // name.
    C::Follow(*this, toggleAiAutoAttack, [this] { ToggleAiAutoAttack(); });
    C::Follow(*this, toggleAiConcentrate, [this] { ToggleAiConcentrate(); });
    C::Follow(*this, toggleShowBattleText, [this] { ToggleShowBattleText(); });
    C::Follow(*this, toggleAutoBreakInto, [this] { ToggleAutoBreakInto(); });
    C::Follow(*this, toggleUseTargetSnap, [this] { ToggleUseTargetSnap(); });
}

// The new state is asked of the toggle itself, since the event brings none. A toggle that is not
// set reads as off.
void UIOptionBattle::ToggleAiAutoAttack() { Options().SetAiAutoAttack(OptionControls::IsOn(toggleAiAutoAttack)); }
void UIOptionBattle::ToggleAiConcentrate() { Options().SetAiConcentrate(OptionControls::IsOn(toggleAiConcentrate)); }
void UIOptionBattle::ToggleShowBattleText() { Options().SetShowBattleText(OptionControls::IsOn(toggleShowBattleText)); }
void UIOptionBattle::ToggleAutoBreakInto() { Options().SetAutoBreakInto(OptionControls::IsOn(toggleAutoBreakInto)); }
void UIOptionBattle::ToggleUseTargetSnap() { Options().SetUseTargetSnap(OptionControls::IsOn(toggleUseTargetSnap)); }

// Choose looks the name up among the enum's members, hands the value to the setter if it is found,
// and then switches the control to that name.
void UIOptionBattle::ChangeAISkillUseMode(const String& name) {
    OptionControls::Choose<AISkillUseModeType>(switcherByAISkillUseMode, name, [](auto mode) { Options().SetAiSkillUseMode(mode); });
}
// The enum has to be written out: the switcher and the name are only text and do not tell whose
// members are meant.
void UIOptionBattle::ChangeFocusTimeMode(const String& name) {
    OptionControls::Choose<AIFocusTimeModeType>(switcherByAIFocusTimeMode, name, [](auto mode) { Options().SetAiFocusTimeMode(mode); });
}
void UIOptionBattle::ChangeShowDamageInfoActorMode(const String& name) {
    OptionControls::Choose<ShowDamageInfoActorModeType>(switcherByShowDamageInfoActorMode, name,
                                                        [](auto mode) { Options().SetShowDamageInfoActorMode(mode); });
}
void UIOptionBattle::ChangeRealtimeBattleStatMode(const String& name) {
    OptionControls::Choose<RealtimeBattleStatModeType>(switcherByRealtimeBattleStatMode, name,
                                                       [](auto mode) { Options().SetRealtimeBattleStatMode(mode); });
}

// With "Drag", Parse finds the member listed above, the setter keeps it, and the switcher then
// shows "Drag".
void UIOptionBattle::ChangePlayerControllerType(const String& name) {
    OptionControls::Choose<PlayerControllerType>(switcherByPlayerControllerType, name,
                                                 [](auto type) { Options().SetPlayerControllerType(type); });
}

}  // namespace game
