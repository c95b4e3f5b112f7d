/*
 * Describes the device's options to the record system and works out their first values. A graphics
 * tier selects a preset, and the constructor copies that into a new record and adds the language.
 * Apply is shared with later changes of preset, so it touches graphics alone.
 */
#include "core/GameOption.h"

#include "engine/record/Record.h"

namespace game {

// Members are listed in the order of their declaration. For FrameLimitType that is High, Low, Mid,
// so its numbers don't follow the height of the limit.
RECORD_ENUM(ResolutionType, Native, Low, Mid, High)
RECORD_ENUM(TextureQualityType, VeryHigh, High, Mid, Low)
RECORD_ENUM(FrameLimitType, High, Low, Mid)
RECORD_ENUM(AIFocusTimeModeType, None, Simple, Full, Off)
RECORD_ENUM(AISkillUseModeType, Auto, Manual, Full)
RECORD_ENUM(ShowDamageInfoActorModeType, All, Control, Off)
RECORD_ENUM(RealtimeBattleStatModeType, None, MyHero, AllHero)
RECORD(GameOption, muteSound, useRealTimeShadow, resolution, textureQuality, useBloom, useBlur, showFps, simplifyEffect, frameLimitType,
       language, showActorState, disableNotifyByVibrate, notifyInvitationFromOnlyFriend)

GameOptionPreset GameOptionPreset::ForGraphicsTier(int tier) {
    // Starts from the defaults in the struct, and each case sets only what differs: tier 2 has
    // VeryHigh textures and tier 0 has Mid resolution because of those defaults. Changing a
    // default therefore changes tiers too.
    GameOptionPreset preset;
    switch (tier) {
        case 0:
            preset.useBlur = false;
            preset.textureQuality = TextureQualityType::Mid;
            preset.simplifyEffect = true;
            preset.frameLimitType = FrameLimitType::Mid;
            break;
        case 1:
            preset.useRealTimeShadow = true;
            preset.resolution = ResolutionType::High;
            preset.textureQuality = TextureQualityType::High;
            break;
        case 2:
            preset.useRealTimeShadow = true;
            preset.resolution = ResolutionType::Native;
            break;
        default:
            // A tier outside 0 to 2 gets the bare defaults: Mid resolution and no real-time
            // shadow.
            break;
    }
    return preset;
}

GameOption::GameOption(const GameOptionPreset& preset) {
    Apply(preset);
    const SystemLanguageId own = SystemLanguageUtil::DeviceLanguage();
    // A device language that the game doesn't support must not get into the record, hence the
    // fallback.
    language = SystemLanguageUtil::IsSupportedSystemLanguage(own) ? own : SystemLanguageUtil::DefaultSystemLanguage;
    disableNotifyByVibrate = true;
}

void GameOption::Apply(const GameOptionPreset& preset) {
    // Sound, language, the frame display and notifications stay as they are, so a preset can be
    // applied to a record already in use.
    useRealTimeShadow = preset.useRealTimeShadow;
    resolution = preset.resolution;
    textureQuality = preset.textureQuality;
    useBloom = preset.useBloom;
    useBlur = preset.useBlur;
    simplifyEffect = preset.simplifyEffect;
    frameLimitType = preset.frameLimitType;
}

}  // namespace game
