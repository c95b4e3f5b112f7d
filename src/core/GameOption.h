#pragma once

#include "core/SystemLanguageUtil.h"

namespace engine {
struct RecordType;
}

namespace game {

// Members keep their numbers, which accounts store, and their names, which the device's record stores.

enum class ResolutionType : int32_t { Native, Low, Mid, High };
enum class TextureQualityType : int32_t { VeryHigh, High, Mid, Low };
enum class FrameLimitType : int32_t { High, Low, Mid };
const EnumType* EnumNames(const ResolutionType*);
const EnumType* EnumNames(const TextureQualityType*);
const EnumType* EnumNames(const FrameLimitType*);

enum class PlayerControllerType : int32_t { Touch, Joystick, Drag };
enum class AIFocusTimeModeType : int32_t { None, Simple, Full, Off };
enum class AISkillUseModeType : int32_t { Auto, Manual, Full };
enum class ShowDamageInfoActorModeType : int32_t { All, Control, Off };
enum class RealtimeBattleStatModeType : int32_t { None, MyHero, AllHero };
enum class SkillControlModeType : int32_t { OneTouch, TwoTouch };
enum class AutoBattleModeType : int32_t { Manual, SemiAuto, FullAuto };
enum class CameraDistanceModeType : int32_t { Default, Close };
const EnumType* EnumNames(const AIFocusTimeModeType*);
const EnumType* EnumNames(const AISkillUseModeType*);
const EnumType* EnumNames(const ShowDamageInfoActorModeType*);
const EnumType* EnumNames(const RealtimeBattleStatModeType*);

/// A device's first graphics options, by how strong its graphics are.
struct GameOptionPreset {
    bool useBloom = false;
    bool useBlur = true;
    bool useRealTimeShadow = false;
    ResolutionType resolution = ResolutionType::Mid;
    TextureQualityType textureQuality = TextureQualityType::VeryHigh;
    bool simplifyEffect = false;
    FrameLimitType frameLimitType = FrameLimitType::High;

    /// Tier 0 is the weakest, 2 the strongest.
    static GameOptionPreset ForGraphicsTier(int tier);
    static GameOptionPreset OfThisDevice() { return ForGraphicsTier(graphicsTier); }
    static inline int graphicsTier = 2;  // set by whoever knows the graphics card
};

/// The options that belong to the device, kept as one record. Those of an account are in TeamSaveData; GameOptionManager has both.
struct GameOption {
    bool muteSound = false;
    bool useRealTimeShadow = false;
    ResolutionType resolution = ResolutionType::Native;
    TextureQualityType textureQuality = TextureQualityType::VeryHigh;
    bool useBloom = false;
    bool useBlur = false;
    bool showFps = false;
    bool simplifyEffect = false;
    FrameLimitType frameLimitType = FrameLimitType::High;
    SystemLanguageId language = SystemLanguageId::Afrikaans;
    bool showActorState = false;
    bool disableNotifyByVibrate = false;
    bool notifyInvitationFromOnlyFriend = false;

    GameOption() = default;
    /// A first record: the preset's graphics, and the device's language where the game speaks it.
    explicit GameOption(const GameOptionPreset& preset);
    /// Graphics alone.
    void Apply(const GameOptionPreset& preset);

    static const RecordType Type;
};

}  // namespace game
