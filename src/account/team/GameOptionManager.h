#pragma once

#include <optional>

#include "core/GameOption.h"
#include "engine/object/Event.h"

namespace game {

/// Every option of the player in one place: those of the device, and those of his account.
///
/// What is set is kept at once. The account's own options answer as on a new account while nobody is signed in.
class GameOptionManager {
public:
    static GameOptionManager& Instance();

    // ---- the device's ----
    bool UseRealTimeShadow() const;
    void SetUseRealTimeShadow(bool value);
    ResolutionType Resolution() const { return _option.resolution; }
    void SetResolution(ResolutionType value) { Write(_option.resolution, value); }
    TextureQualityType TextureQuality() const { return _option.textureQuality; }
    void SetTextureQuality(TextureQualityType value) { Write(_option.textureQuality, value); }
    FrameLimitType FrameLimit() const { return _option.frameLimitType; }
    void SetFrameLimit(FrameLimitType value) { Write(_option.frameLimitType, value); }
    bool SimplifyEffect() const;
    void SetSimplifyEffect(bool value);
    SystemLanguageId Language() const;
    void SetLanguage(SystemLanguageId value);  // one that the game doesn't speak becomes its own
    bool UseBloom() const { return _option.useBloom; }
    void SetUseBloom(bool value) { Write(_option.useBloom, value); }
    bool UseBlur() const { return _option.useBlur; }
    void SetUseBlur(bool value) { Write(_option.useBlur, value); }
    bool ShowFps() const { return _option.showFps; }
    void SetShowFps(bool value) { Write(_option.showFps, value); }
    bool ShowActorState() const { return _option.showActorState; }
    void SetShowActorState(bool value) { Write(_option.showActorState, value); }
    bool DisableNotifyByVibrate() const { return _option.disableNotifyByVibrate; }
    void SetDisableNotifyByVibrate(bool value) { Write(_option.disableNotifyByVibrate, value); }
    bool NotifyInvitationFromOnlyFriend() const { return _option.notifyInvitationFromOnlyFriend; }
    void SetNotifyInvitationFromOnlyFriend(bool value) { Write(_option.notifyInvitationFromOnlyFriend, value); }

    /// Graphics as this device had them at first.
    void UsePreset();
    /// Brings the graphics options to the picture. Views that have started do it, and every change.
    void Refresh() { Applied(); }
    Event<> Applied;

    /// Share of the window's size at which scenes are drawn.
    static float SharpnessOf(ResolutionType type);
    static int FramesPerSecond(FrameLimitType type);

    // ---- the account's ----
    AIFocusTimeModeType AiFocusTimeMode() const;
    void SetAiFocusTimeMode(AIFocusTimeModeType value);
    AISkillUseModeType AiSkillUseMode() const;
    void SetAiSkillUseMode(AISkillUseModeType value);
    SkillControlModeType SkillControlMode() const { return SkillControlModeType::OneTouch; }
    game::PlayerControllerType PlayerControllerType() const;
    void SetPlayerControllerType(game::PlayerControllerType value);
    /// What a battle that teaches one way puts in place of the account's own. Never kept: whoever is cut off there has his own again.
    std::optional<game::PlayerControllerType> taughtPlayerControllerType;
    bool IsJoystickMode() const { return PlayerControllerType() == game::PlayerControllerType::Joystick; }
    /// A text on how to lead: whoever does it by taps or by the stick has words of his own, where there are any.
    String KeyForLeading(const String& key) const;
    AutoBattleModeType AutoBattleMode() const;
    void SetAutoBattleMode(AutoBattleModeType value);
    bool UseTargetSnap() const;
    void SetUseTargetSnap(bool value);
    bool UseSkillDirecting() const { return true; }
    bool ShowBattleText() const;
    void SetShowBattleText(bool value);
    bool AiAutoAttack() const;
    void SetAiAutoAttack(bool value);
    bool AiConcentrate() const;
    void SetAiConcentrate(bool value);
    ShowDamageInfoActorModeType ShowDamageInfoActorMode() const;
    void SetShowDamageInfoActorMode(ShowDamageInfoActorModeType value);
    RealtimeBattleStatModeType RealtimeBattleStatMode() const;
    void SetRealtimeBattleStatMode(RealtimeBattleStatModeType value);
    bool AutoBreakInto() const;
    void SetAutoBreakInto(bool value);

    Event<game::PlayerControllerType> PlayerControllerChanged;
    Event<AISkillUseModeType> AISkillUseModeChanged;
    Event<RealtimeBattleStatModeType> RealtimeBattleStatModeChanged;

    /// Loads what the device has kept, or begins anew. For tests, and after the device's record was replaced.
    void Reload();

private:
    GameOptionManager() { Reload(); }
    void Save();
    template <class T>
    void Write(T& field, T value) {
        field = value;
        Save();
        Refresh();
    }
    GameOption _option;
};

}  // namespace game
