#include "arena/battle/PuppetSystem.h"

#include "arena/room/LobbyCommands.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/camera/CameraController.h"
#include "data/HeroRecords.h"

namespace game {

static constexpr const char* Teleport = "Effect/Common/Effect_Common_Playerteleport_01";

IActor* PuppetSystem::Build(const ArenaNet::OpenRoom& room) {
    constexpr float Around = 10;
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = room.creatorRaceType;
    hero->costume = room.creatorCostume;
    hero->grade = hero->level = 1;
    GameCharacterCreateParam param;
    param.type = ActorType::Puppet;
    param.schema = hero;
    param.name = room.creatorName;
    param.teamFlag = TeamFlagType::Red;
    param.useAI = param.firstCreated = false;
    param.hpBarType = HpBarType::None;
    param.cantBeTarget = true;
    param.pos = PathFinder::GetRandomPositionInCircle({}, Around);
    Vec3 toEye{0, 0, 1};
    if (const CameraController* camera = CameraController::Instance())
        toEye = Rotate(camera->Object().Rotation(), {0, 0, 1}) * Vec3{1, 0, 1};
    param.lookPos = *param.pos + toEye;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    actor->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
    actor->AddSystem<PuppetSystem>().InitGame(room.id);
    if (showBalloon) showBalloon(*actor, room);
    actor->EffectSystem().PlayEffect(Teleport, true);
    return actor;
}

void PuppetSystem::Remove(IActor& puppet) {
    puppet.EffectSystem().PlayEffect(Teleport, true);
    puppet.DestroyActor(0);
}

}  // namespace game
