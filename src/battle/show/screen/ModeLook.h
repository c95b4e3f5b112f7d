#pragma once

#include <initializer_list>
#include <vector>

#include "battle/rules/actor/GameModeType.h"
#include "core/GameOption.h"
#include "engine/base/String.h"

namespace game {

class IActor;

enum class BattleMenuButtonType : int32_t {
    Camera,
    SemiAuto,
    FullAuto,
    Pause,
    Exit,
    Chat,
    Option,
    Play,
    ExitInPlay = 10,
    ChatInPlay,
    Record,
    CameraInPause = 20
};

/// What the screen makes of a mode's battles: its buttons, its cameras, its end. The mode itself is rules and knows nothing of it. Who adds
/// a mode says here what differs:
///
///     const LookOf duel({GameModeType::Duel}, {.menuButtonTypes = {Camera, Option, Play}});
struct ModeLook {
    // the buttons
    std::vector<BattleMenuButtonType> menuButtonTypes{
        BattleMenuButtonType::Camera,     BattleMenuButtonType::SemiAuto,     BattleMenuButtonType::FullAuto, BattleMenuButtonType::Pause,
        BattleMenuButtonType::ChatInPlay, BattleMenuButtonType::Exit,         BattleMenuButtonType::Chat,     BattleMenuButtonType::Option,
        BattleMenuButtonType::Play,       BattleMenuButtonType::CameraInPause};
    bool shouldShowMenuButtons = true, shouldShowDefaultHeroList = true;
    float stickAside = 0;  // units to the left, where something else stands beside it

    // the camera
    bool canPlayStartCameraAnim = false;
    bool watchesEverybody = false;  // nobody is followed: both sides stay in sight
    int32_t ownCameraLayout = -1;   // its own areas frame the battle (CameraLayoutId); -1: those for whoever steers
    bool canUseCameraDistance = false;
    bool keepsCameraDistance = false;                                              // with the account, for all such battles
    CameraDistanceModeType firstCameraDistance = CameraDistanceModeType::Default;  // where it isn't kept
    bool ignoreTimeScaleForCameraAnimation = false;

    // what stands in the world
    bool useNavigator = false;
    bool shouldShowSpeechBalloon = true;
    bool (*shouldShowOffscreenIndicators)(const IActor& actor) = [](const IActor&) { return true; };

    // the end
    bool playVictoryCamera = false, useGrayOnDefeat = true, hideHudOnEndOfBattle = true;
    const char* victoryCamera = nullptr;  // a row of ActorCameraConfigTable; null: by how many heroes there may be

    /// From where the camera looks when a battle begins. Later it knows itself.
    CameraDistanceModeType CameraDistance() const;
    void KeepCameraDistance(CameraDistanceModeType mode) const;
    /// Not where foes come from all sides: there the picture has its own distance.
    bool CanChangeCameraDistance() const;
    String VictoryCameraConfigName() const;

    /// The present battle's. A mode that says nothing, and a scene without one, look as it stands above.
    static const ModeLook& Current();
};

/// Registers the look of some modes.
struct LookOf {
    LookOf(std::initializer_list<GameModeType> modes, const ModeLook& look);
};

}  // namespace game
