/*
 * Answers and changes options from two stores. The device's lie in _option, which is saved whole
 * and announced through Applied when one is written; the account's pass through to the session's
 * TeamSaveData, with a default while there is none. Low memory overrides two picture options
 * without touching what is stored. The language belongs to StringResourceManager and is copied
 * into the record on saving.
 */
#include "account/team/GameOptionManager.h"

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/GlobalSaveData.h"
#include "core/MemoryUtility.h"
#include "engine/base/PerWorld.h"
#include "text/StringResourceManager.h"

namespace game {

GameOptionManager& GameOptionManager::Instance() {
    static PerWorld<GameOptionManager> manager;
    // Plain new, because the constructor is private and std::make_unique couldn't reach it.
    return manager.Get([] { return std::unique_ptr<GameOptionManager>(new GameOptionManager); });
}

void GameOptionManager::Reload() {
    const Ptr<GameOption> stored = GlobalSaveData::Instance().LoadGameOption();
    // Without a stored record the device's preset is taken and saved at once, so the next load
    // finds one.
    _option = stored ? *stored : GameOption(GameOptionPreset::OfThisDevice());
    if (!stored) Save();
}

void GameOptionManager::Save() {
    _option.language = Language();  // the texts keep it
    GlobalSaveData::Instance().SaveGameOption(_option);
}

void GameOptionManager::UsePreset() {
    // Saved before Refresh, so whoever listens to Applied finds the record already written.
    _option.Apply(GameOptionPreset::OfThisDevice());
    Save();
    Refresh();
}

// ---- the device's ----

SystemLanguageId GameOptionManager::Language() const { return StringResourceManager::Language(); }
void GameOptionManager::SetLanguage(SystemLanguageId value) {
    StringResourceManager::SetLanguage(SystemLanguageUtil::IsSupportedSystemLanguage(value) ? value
                                                                                            : SystemLanguageUtil::DefaultSystemLanguage);
}

// With little memory the simple picture is the only one.
bool GameOptionManager::UseRealTimeShadow() const { return !MemoryUtility::IsLowMemory() && _option.useRealTimeShadow; }
void GameOptionManager::SetUseRealTimeShadow(bool value) {
    // With little memory the call does nothing: the stored choice stays as it was and Applied
    // isn't raised.
    if (!MemoryUtility::IsLowMemory()) Write(_option.useRealTimeShadow, value);
}
// Forced to true where the shadow is forced to false: with little memory both getters give the
// simpler picture.
bool GameOptionManager::SimplifyEffect() const { return MemoryUtility::IsLowMemory() || _option.simplifyEffect; }
void GameOptionManager::SetSimplifyEffect(bool value) {
    if (!MemoryUtility::IsLowMemory()) Write(_option.simplifyEffect, value);
}

float GameOptionManager::SharpnessOf(ResolutionType type) {
    // Mid draws a window 1000 pixels wide at 600. Native, and a value outside the enum, end at 1.
    switch (type) {
        case ResolutionType::Low:
            return 0.4f;
        case ResolutionType::Mid:
            return 0.6f;
        case ResolutionType::High:
            return 0.8f;
        case ResolutionType::Native:
            break;
    }
    return 1;
}

int GameOptionManager::FramesPerSecond(FrameLimitType type) {
    // Whatever is neither Low nor Mid gets 60.
    return type == FrameLimitType::Low ? 20 : type == FrameLimitType::Mid ? 30 : 60;
}

// ---- the account's ----

#define ACCOUNT_OPTION(Type, Name, defaultValue)                       \
    Type GameOptionManager::Name() const {                             \
        const TeamSaveData* save = Session::Instance().TeamSaveData(); \
        return save ? save->Name() : defaultValue;                     \
    }
// The setter drops the value while there is no save data, and raises no event. Options whose
// change must be announced therefore use ACCOUNT_OPTION alone and have their setters written out
// below.
#define ACCOUNT_SETTING(Type, Name, defaultValue)                                            \
    ACCOUNT_OPTION(Type, Name, defaultValue)                                                 \
    void GameOptionManager::Set##Name(Type value) {                                          \
        if (TeamSaveData* save = Session::Instance().TeamSaveData()) save->Set##Name(value); \
    }
// The last argument is only answered in place of missing save data; it is never written into a
// save.
ACCOUNT_SETTING(AIFocusTimeModeType, AiFocusTimeMode, AIFocusTimeModeType::Simple)
ACCOUNT_SETTING(AutoBattleModeType, AutoBattleMode, AutoBattleModeType::Manual)
ACCOUNT_SETTING(bool, UseTargetSnap, false)
ACCOUNT_SETTING(bool, ShowBattleText, true)
ACCOUNT_SETTING(bool, AiAutoAttack, true)
ACCOUNT_SETTING(bool, AiConcentrate, false)
ACCOUNT_SETTING(ShowDamageInfoActorModeType, ShowDamageInfoActorMode, ShowDamageInfoActorModeType::All)
ACCOUNT_SETTING(bool, AutoBreakInto, true)
ACCOUNT_OPTION(AISkillUseModeType, AiSkillUseMode, AISkillUseModeType::Full)
ACCOUNT_OPTION(RealtimeBattleStatModeType, RealtimeBattleStatMode, RealtimeBattleStatModeType::None)
#undef ACCOUNT_SETTING
#undef ACCOUNT_OPTION

void GameOptionManager::SetAiSkillUseMode(AISkillUseModeType value) {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    // Leaving on an equal value keeps the event to real changes.
    if (!save || save->AiSkillUseMode() == value) return;
    save->SetAiSkillUseMode(value);
    AISkillUseModeChanged(value);
}
game::PlayerControllerType GameOptionManager::PlayerControllerType() const {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // The taught way goes before the saved one, and also before the default when there is no save.
    return taughtPlayerControllerType.value_or(save ? save->PlayerControllerType() : game::PlayerControllerType::Drag);
}
void GameOptionManager::SetPlayerControllerType(game::PlayerControllerType value) {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    // Compared with the save and not with PlayerControllerType(), so that a taught way doesn't
    // keep the player's own choice from being stored.
    if (!save || save->PlayerControllerType() == value) return;
    save->SetPlayerControllerType(value);
    PlayerControllerChanged(value);
}
String GameOptionManager::KeyForLeading(const String& key) const {
    const game::PlayerControllerType way = PlayerControllerType();
    const String own = key + (way == game::PlayerControllerType::Joystick ? ".stick" : ".tap");
    // With the joystick, "lead" becomes "lead.stick" if such a text exists, else it stays "lead".
    // Drag always keeps the plain key, though a ".tap" one was put together above.
    return way != game::PlayerControllerType::Drag && StringResourceManager::HasKey(own.View()) ? own : key;
}
void GameOptionManager::SetRealtimeBattleStatMode(RealtimeBattleStatModeType value) {
    if (TeamSaveData* save = Session::Instance().TeamSaveData()) save->SetRealtimeBattleStatMode(value);
    // Raised even if the value is the same or there was no save data to keep it, unlike in the two
    // setters above that compare first.
    RealtimeBattleStatModeChanged(value);
}

}  // namespace game
