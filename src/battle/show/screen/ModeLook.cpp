/*
 * Holds how the screen looks for each registered mode, and answers questions that depend on it.
 * The LookOf objects at the end fill one table, keyed by the mode's number, while static objects
 * are initialised. Later ModeLook::Current picks the entry of the present battle's mode, or a
 * plain one with the defaults. The methods then combine its flags with the account's save, the
 * camera and the stage, each of which may be absent.
 */
#include "battle/show/screen/ModeLook.h"

#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraConfig.h"
#include "battle/show/camera/CameraController.h"
#include "engine/base/Dict.h"

namespace game {
namespace {

Dict<int32_t, ModeLook>& Looks() {
    // Made at first use, so a LookOf in another source file can register whatever the order in
    // which static objects are initialised.
    static Dict<int32_t, ModeLook> looks;
    return looks;
}

}  // namespace

LookOf::LookOf(std::initializer_list<GameModeType> modes, const ModeLook& look) {
    // Each mode gets a copy of its own. If a mode is registered twice, the later one replaces the
    // earlier.
    for (const GameModeType mode : modes) Looks()[int32_t(mode)] = look;
}

const ModeLook& ModeLook::Current() {
    static const ModeLook plain;
    // What is returned refers to the table's entry or to the plain look, not to a copy.
    const ModeLook* own = Looks().Find(int32_t(Stage::CurrentMode().Type));
    return own ? *own : plain;
}

// Three cases: a mode that doesn't keep it gives firstCameraDistance, one that does gives what the
// account saved, and without a save it is Close.
CameraDistanceModeType ModeLook::CameraDistance() const {
    if (!keepsCameraDistance) return firstCameraDistance;
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    return save ? save->CameraDistanceMode() : CameraDistanceModeType::Close;
}
void ModeLook::KeepCameraDistance(CameraDistanceModeType mode) const {
    // Where the mode doesn't keep the distance, the save isn't touched, so a change there lasts no
    // longer than the battle's own camera remembers it.
    TeamSaveData* save = keepsCameraDistance ? Session::Instance().TeamSaveData() : nullptr;
    if (save) save->SetCameraDistanceMode(mode);
}
bool ModeLook::CanChangeCameraDistance() const {
    using enum CameraDistanceModeType;
    CameraController* camera = canUseCameraDistance ? CameraController::Instance() : nullptr;
    const CameraConfig* config = camera ? camera->Context().Config() : nullptr;
    // If both distances are the same in the config, switching would change nothing to be seen, so
    // it isn't offered.
    return config && config->GetCameraDistance(Close) != config->GetCameraDistance(Default);
}

// A camera named by the look wins. Otherwise the squad's greatest size decides: 4 or more give
// VictoryLeft, 3 give VictoryDefault, as does a scene without a battle.
String ModeLook::VictoryCameraConfigName() const {
    constexpr int32_t Many = 4;
    if (victoryCamera) return victoryCamera;
    const Stage* stage = Stage::Instance();
    const BattleViewParam* battle = stage ? stage->Battle() : nullptr;
    const bool isMany = battle && SquadSchemaUtil::GetMaxActorNumInSquad(battle->squadIdx, battle->stageData.get()) >= Many;
    return isMany ? "VictoryLeft" : "VictoryDefault";
}

// ---- battles whose rules stand in battle/rules ----

namespace {

using enum BattleMenuButtonType;
using enum GameModeType;

/// Those in which one leads, or lets his heroes go by themselves: one looks at them from as near as he last liked it.
ModeLook Led(ModeLook look) {
    // Sets both flags whatever the given look said; its other fields stay as they are.
    look.canUseCameraDistance = look.keepsCameraDistance = true;
    return look;
}

// The constant itself isn't read again: its constructor does the registering.
const LookOf adventure({Normal, Cutscene, Solo, Conquest},
                       Led({.canPlayStartCameraAnim = true, .useNavigator = true, .playVictoryCamera = true}));
const LookOf road({Reflect, Survival, Defense, Escort, BattleTest}, Led({.canPlayStartCameraAnim = true, .playVictoryCamera = true}));
// canUseCameraDistance stays false, so CanChangeCameraDistance refuses, while the distance it
// begins with still comes from the account.
const LookOf actionEditor({ActionEditor}, {.keepsCameraDistance = true});  // the wheel is its own camera's

// The default buttons but for SemiAuto. It has to stand above the looks that copy it, as objects
// in one file are initialised from top to bottom.
const std::vector<BattleMenuButtonType> withoutHalf{FullAuto, ChatInPlay, Camera, Pause, Exit, Chat, Option, Play, CameraInPause};

// Not through Led: the distance can be changed here but isn't kept, so a battle begins with
// firstCameraDistance. Towers get no indicator at the edge of the screen.
const LookOf manorDefense({ManorDefense},
                          {.menuButtonTypes = withoutHalf,
                           .stickAside = 48,
                           .canPlayStartCameraAnim = true,
                           .ownCameraLayout = int32_t(CameraLayoutId::ManorDefenseBattle),
                           .canUseCameraDistance = true,
                           .shouldShowOffscreenIndicators = [](const IActor& actor) { return actor.ActorType != ActorType::Tower; },
                           .playVictoryCamera = true,
                           .victoryCamera = "VictoryLeft"});
// The start animation stays off by default, and no actor gets an indicator at the edge.
const LookOf fort(
    {GuildWarOffense},
    Led({.menuButtonTypes = withoutHalf, .shouldShowDefaultHeroList = false, .shouldShowOffscreenIndicators = [](const IActor&) {
             return false;
         }, .playVictoryCamera = true, .victoryCamera = "VictoryLeft"}));
// The same ten buttons as the default, only listed in another order.
const LookOf shutDoors({SurvivalPvp},
                       Led({.menuButtonTypes = {FullAuto, SemiAuto, ChatInPlay, Camera, Pause, Exit, Chat, Option, Play, CameraInPause},
                            .canPlayStartCameraAnim = true,
                            .playVictoryCamera = true,
                            .victoryCamera = "VictoryLeft"}));
// Neither flag for the distance is set, so it stays at the default and can't be changed; the
// victory camera is off as well.
const LookOf leagues({FlagPvpNormal, FlagPvpGrand}, {.menuButtonTypes = {},
                                                     .shouldShowMenuButtons = false,
                                                     .shouldShowDefaultHeroList = false,
                                                     .canPlayStartCameraAnim = true,
                                                     .watchesEverybody = true,
                                                     .useGrayOnDefeat = false,
                                                     .hideHudOnEndOfBattle = false});

}  // namespace
}  // namespace game
