/*
 * Connects the battle page's toggles and switchers with GameOptionManager, which holds the values.
 * OnStart fills the controls from the options and then has the four toggles followed. From then on
 * a change goes the other way: a Toggle method reads its control's state and stores it, while a
 * Change method gets the name of a choice and has it turned into an enum value. No copy of an
 * option is kept here.
 */
#include "guide/UIOptionBattle.h"

#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "guide/OptionControls.h"
#include "team/GameOptionManager.h"

namespace game {

MEMBERS(UIOptionBattle, toggleAiAutoAttack, toggleAiConcentrate, toggleShowBattleText, toggleAutoBreakInto, switcherByAISkillUseMode,
        switcherByAIFocusTimeMode, switcherByShowDamageInfoActorMode, switcherByRealtimeBattleStatMode)
METHODS(UIOptionBattle, ToggleAiAutoAttack, ToggleAiConcentrate, ToggleShowBattleText, ToggleAutoBreakInto, ChangeAISkillUseMode,
        ChangeFocusTimeMode, ChangeShowDamageInfoActorMode, ChangeRealtimeBattleStatMode)

static GameOptionManager& Options() { return GameOptionManager::Instance(); }

void UIOptionBattle::OnStart() {
    using C = OptionControls;
    // The values are put in before Follow is called below, so filling the toggles can't run those
    // handlers and write the options back.
    C::Show(toggleAiAutoAttack, Options().AiAutoAttack());
    C::Show(toggleAiConcentrate, Options().AiConcentrate());
    C::Show(toggleShowBattleText, Options().ShowBattleText());
    C::Show(toggleAutoBreakInto, Options().AutoBreakInto());
    // The four switchers are only filled here. Their choices come in through the Change methods,
    // which need the chosen name.
    C::Show(switcherByAISkillUseMode, Options().AiSkillUseMode());
    C::Show(switcherByAIFocusTimeMode, Options().AiFocusTimeMode());
    C::Show(switcherByShowDamageInfoActorMode, Options().ShowDamageInfoActorMode());
    C::Show(switcherByRealtimeBattleStatMode, Options().RealtimeBattleStatMode());
    C::Follow(*this, toggleAiAutoAttack, [this] { ToggleAiAutoAttack(); });
    C::Follow(*this, toggleAiConcentrate, [this] { ToggleAiConcentrate(); });
    C::Follow(*this, toggleShowBattleText, [this] { ToggleShowBattleText(); });
    C::Follow(*this, toggleAutoBreakInto, [this] { ToggleAutoBreakInto(); });
}

// Stores what the toggle says now instead of inverting the option, so a second call without a
// change in between stores the same value.
void UIOptionBattle::ToggleAiAutoAttack() { Options().SetAiAutoAttack(OptionControls::IsOn(toggleAiAutoAttack)); }
void UIOptionBattle::ToggleAiConcentrate() { Options().SetAiConcentrate(OptionControls::IsOn(toggleAiConcentrate)); }
void UIOptionBattle::ToggleShowBattleText() { Options().SetShowBattleText(OptionControls::IsOn(toggleShowBattleText)); }
void UIOptionBattle::ToggleAutoBreakInto() { Options().SetAutoBreakInto(OptionControls::IsOn(toggleAutoBreakInto)); }

// The type argument tells Choose which enum the name belongs to; the lambda receives the value as
// that type and stores it.
void UIOptionBattle::ChangeAISkillUseMode(const String& name) {
    OptionControls::Choose<AISkillUseModeType>(switcherByAISkillUseMode, name, [](auto mode) { Options().SetAiSkillUseMode(mode); });
}
// The same setting as AiFocusTimeMode in the options, though this method's name lacks the AI.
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

}  // namespace game
