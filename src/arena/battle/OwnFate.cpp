/*
 * Turns the life or death of the player's own heroes into a camera target, picture colours and the
 * LiveBattle hooks. Fell forces the camera onto the fallen hero and takes the colours away, Stands
 * undoes both, and Show chooses between the two from the actors present now, with no fresh blow or
 * return needed.
 */
#include "arena/battle/OwnFate.h"

#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/net/NetworkService.h"
#include "arena/room/LiveBattle.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/ColorCorrectionEffect.h"
#include "data/ArenaGameRecords.h"
#include "data/TeamRecords.h"

namespace game {

void OwnFate::Fell(NetworkService& service, IActor& hero) {
    const Arena_GameEntryInfo* entry = service.FindEntry(hero.Parameter().TeamId());
    const ActorGroup* own = Stage::PlayerGroup();
    // Goes on only for the player's own entry, and only when his group has nobody alive; without a
    // group, the fall counts as the last.
    if (!entry || entry->id != Team()._id || (own && own->LiveActorCount() > 0)) return;
    if (CameraController* camera = CameraController::Instance()) camera->ForcedCameraTarget = &hero.Object();
    ColorCorrectionEffect::StartBlackAndWhite();
    const ArenaSystem* system = ArenaSystem::Of(hero);
    if (LiveBattle::fell) LiveBattle::fell(hero, !entry->isRetired && system && system->CanRevive());
}

void OwnFate::Stands(IActor& hero) {
    if (!hero.IsControllable || hero.ActorType != ActorType::Hero || hero.IsDead()) return;
    if (CameraController* camera = CameraController::Instance()) camera->ForcedCameraTarget = nullptr;
    ColorCorrectionEffect::Stop(ColorCorrectionCameraType::Main, 0.1f);
    if (LiveBattle::rose) LiveBattle::rose(hero);
}

void OwnFate::Show(NetworkService& service) {
    IActor *stands = nullptr, *fallen = nullptr;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Hero && ArenaLink::Of(*actor) && ArenaLink::IsOwned(*actor))
            (actor->IsDead() ? fallen : stands) = actor.Get();
    // One standing hero outweighs any fallen ones, so a mixed team keeps its colours.
    if (stands) Stands(*stands);
    else if (fallen) Fell(service, *fallen);
}

}  // namespace game
