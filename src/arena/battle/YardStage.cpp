/*
 * Sets up, runs and clears a stage for walking about. Open seeds the random numbers, prepares
 * stage and camera and calls Lead, which hands the controls to the player. AddOwnHero may then put
 * the player's hero and pet there. Close undoes it: it takes back the option handler and the
 * controls, then destroys the actors and clears the random numbers.
 */
#include "arena/battle/YardStage.h"

#include "account/team/GameOptionManager.h"
#include "account/team/Session.h"
#include "arena/room/LobbyCommands.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/LayoutMarkers.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageLayout.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/KeyFingers.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "core/MersenneTwister.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "ui/OptionalParts.h"

namespace game {

// Without a Stage this stops after seeding, and neither camera nor controls are touched.
void YardStage::Open(GameModeType mode, Component& screen, const Ref<GameObject>& stick) {
    BattleRandom::InitSeed(MersenneTwister::Range(1, 99999998));
    Stage* stage = Stage::Instance();
    if (!stage) return;
    stage->Init(mode, 0, nullptr);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::Adventure, false);
    if (CameraController* camera = CameraController::Instance()) camera->SetCameraDistanceMode(ModeLook::Current().CameraDistance());
    Lead(screen, stick, true);
}

// Needs an existing Stage, since it is dereferenced here without a test; Open makes sure of it
// before calling. With `leads` false the player follows the stage, but his controls are inactive
// and the stick stays hidden.
void YardStage::Lead(Component& screen, const Ref<GameObject>& stick, bool leads) {
    ActorManager::Instance().Playable = leads;
    PlayerController& player = PlayerController::Instance();
    player.SetControlMode(ControlMode::Plaza);
    player.Follow(*Stage::Instance());
    player.SetIsActive(leads);
    screen.Object().GetOrAdd<KeyFingers>();
    // Outlives this call as an option handler, hence the copies of `stick` and `leads`. It ignores
    // its argument and reads the option itself, which lets the direct call below set the first
    // state.
    const auto showStick = [stick, leads](PlayerControllerType) { Show(stick, leads && GameOptionManager::Instance().IsJoystickMode()); };
    GameOptionManager::Instance().PlayerControllerChanged.Add(&screen, showStick);
    showStick({});
}

// Must get the same screen as Lead, because the option handler is filed under it. The managers may
// be gone already, so each is tested first.
void YardStage::Close(const Component& screen) {
    GameOptionManager::Instance().PlayerControllerChanged.RemoveAllOf(&screen);
    if (PlayerController::HasInstance()) PlayerController::Instance().SetIsActive(false);
    // The control group is let go before DestroyAll, so the stage no longer holds a group of
    // actors that are being destroyed.
    if (Stage* stage = Stage::Instance()) stage->SetControlGroup(nullptr);
    if (ActorManager::HasInstance()) {
        ActorManager::Instance().Playable = false;
        ActorManager::Instance().DestroyAll();
    }
    if (SpeechBalloonManager::HasInstance()) SpeechBalloonManager::Instance().RemoveAllBalloons();
    BattleRandom::Clear();
}

// Returns null if the team's representative hero isn't found or can't be created. A missing pet
// doesn't matter: the hero is returned all the same.
Character* YardStage::AddOwnHero() {
    Stage* stage = Stage::Instance();
    const Ptr<ActorSchema> hero = Team().FindActor(Team().repActorId);
    const auto* start = stage && stage->Layout() ? stage->Layout()->GetFirstStartPoint() : nullptr;
    if (!hero) return nullptr;
    GameCharacterCreateParam param;
    param.schema = hero;
    param.name = Team().name;
    param.teamFlag = TeamFlagType::Red;
    // Without a start point he stands at the default position.
    param.pos = start ? start->Object().Position() : Vec3();
    // One unit along negative z, so from (4, 0, 7) he looks at (4, 0, 6). It is worked out from
    // `pos`, which therefore has to be set first.
    param.lookPos = *param.pos + Vec3{0, 0, -1};
    param.startState = AnimationStateType::NStay1;
    param.hpBarType = HpBarType::None;
    param.controllable = true;
    param.isImmortal = true;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    actor->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
    // A group of his own with him as its only member, which is what the stage is given to control.
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(true);
    group->Add(*actor, true);
    stage->SetControlGroup(group);
    const Ptr<ItemSchema> pet = Team().FindItemById(Team().repPetId);
    const ItemData* kind = pet ? pet->CachedItemData() : nullptr;
    // A race of 0 means that the item brings no pet.
    if (kind && kind->petRaceType != 0) GameCharacterMaker::CreatePet(*actor, kind->petRaceType);
    return actor;
}

static const Fills filled([] {
    // Lets the yard code of the arena make pets through a function pointer, without knowing
    // GameCharacterMaker.
    ArenaNet::Yards::makePet = [](IActor& master, int32_t race) { GameCharacterMaker::CreatePet(master, race); };
});

}  // namespace game
