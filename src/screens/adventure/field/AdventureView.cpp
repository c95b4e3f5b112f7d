/*
 * Registers the road on foot as a screen, with its scene, its music and a game mode without
 * fights, and sets up what the field needs from the battle code. OnStartup seeds the random
 * numbers, puts the player's controls into their peaceful mode and turns the camera to the road;
 * OnCleanup takes the controls, the party and the seed back. Questions about going back and chat
 * notices are handed on to the current AdventureViewContextNew.
 */
#include "screens/adventure/field/AdventureView.h"

#include "account/adventure/AdventureMainSystem.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "engine/object/Members.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "sound/SoundRules.h"
#include "ui/Screen.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(AdventureView)

namespace {

List<String> Field(const ScreenState&) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const bool plays = stages && AdventureMainSystem::HasInstance();
    const AdventureAreaData* area =
        plays ? stages->FindAdventureAreaData(AdventureMainSystem::Instance().PlayContext().CurrentAreaId()) : nullptr;
    // Without a known area the scenes that are loaded already stay the answer.
    return area ? List<String>{area->sceneName} : ViewSceneSelector::LoadedSceneNames();
}

ScreenMusic Music(const ScreenState&) {
    return SoundOfAdventureArea(AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().PlayContext().CurrentAreaId() : 1);
}

const Screen<AdventureView> screen({
    .title = "code.uitopbar.11",
    .music = Music,
    .isHeardAbove = false,
    .scene = Field,
    .cover = Cover::Road,
    .bar = Bar::None,
    .ground = ScreenGround::Base,
});

/// The road on foot: nobody fights, and nothing is decided.
class GameMode_AdventureField : public GameMode {
public:
    // The stage makes no team of its own here: AdventureMemberBuilder decides who walks along.
    GameMode_AdventureField() { traits.shouldCreatePlayerTeam = false; }
    bool Pausable() const override { return false; }
};
const ModeOf<GameMode_AdventureField> mode(GameModeType::AdventureField);
const LookOf look({GameModeType::AdventureField}, {.shouldShowMenuButtons = false, .shouldShowDefaultHeroList = false});

}  // namespace

void AdventureView::OnStartup() {
    BattleRandom::InitSeed(MersenneTwister::Range(1, 99999998));  // strollers choose by it
    PlayerController::Instance().SetControlMode(ControlMode::NonBattle);
    if (Stage* stage = Stage::Instance()) PlayerController::Instance().Follow(*stage);
    if (CameraController* camera = CameraController::Instance()) camera->ChangeType(CameraType::Adventure);
}
void AdventureView::OnCleanup() {
    // Asked for first, so that leaving doesn't bring a new controller into being.
    if (PlayerController::HasInstance()) PlayerController::Instance().SetIsActive(false);
    if (Stage* stage = Stage::Instance()) stage->SetControlGroup(nullptr);
    BattleRandom::Clear();
}

void AdventureView::CheckWhenBack(Func<void(bool)> callback) {
    auto* field = GetCurrentViewContext<AdventureViewContextNew>();
    // With no field context there is nothing to close or to stop, so the way back is free at once.
    field ? field->CheckWhenBack(std::move(callback)) : callback(true);
}

bool AdventureView::CanShowChatNotifictaion() const {
    const auto* field = GetCurrentViewContext<AdventureViewContextNew>();
    return field && field->CanShowChatNotifictaion();
}

}  // namespace game
