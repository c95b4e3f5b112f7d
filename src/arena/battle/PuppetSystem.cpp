/*
 * Puts up and takes away the figures that stand for open rooms. Build has ClearPlace choose a
 * spot, makes a character of the room creator's race and costume, and attaches a PuppetSystem with
 * the room's id, which tells later whose figure it is. ClearPlace scores random spots by their
 * place in the picture, so its choice holds for the camera and the actors of that moment only.
 */
#include "arena/battle/PuppetSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "arena/battle/ArenaLink.h"
#include "arena/room/LobbyCommands.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/camera/CameraController.h"
#include "data/HeroRecords.h"
#include "engine/scene/SceneCamera.h"

namespace game {

static constexpr const char* Teleport = "Effect/Common/Effect_Common_Playerteleport_01";

/// Of some chance places the one where he and the plate above him lie least over others, above all over others' plates, and over the
/// picture's edges.
static Vec3 ClearPlace() {
    constexpr float Around = 10, Wide = 0.16f, High = 0.3f;  // shares of the picture that somebody needs
    constexpr float WithPlate = 1.8f;                        // so much more beside another plate, the player's own hero and the edges
    constexpr int Tries = 100;
    const CameraController* camera = CameraController::Instance();
    // Without a camera there is no picture to measure in, so the first random spot has to do.
    if (!camera) return PathFinder::GetRandomPositionInCircle({}, Around);
    const SceneCamera& eye = camera->Eye();
    std::vector<std::pair<Vec2, float>> taken;
    for (const Ref<IActor>& actor : ActorManager::Instance().Actors())
        if (actor)
            taken.emplace_back(eye.FromWorld(actor->Position()),
                               actor->ActorType == ActorType::Puppet || ArenaLink::IsOwned(*actor) ? WithPlate : 1);

    Vec3 best;
    // Lower than any score, so the first try is taken even if its distance is not above zero and
    // it scores -1e6.
    float most = std::numeric_limits<float>::lowest();
    for (int i = 0; i < Tries; ++i) {
        const Vec3 place = PathFinder::GetRandomPositionInCircle({}, Around);
        float distance = 0;
        const Vec2 seen = eye.FromWorld(place, &distance);
        // Room is counted in widths and heights of one figure. A spot seen at (0.5, 0.4) has 3.125
        // widths to either side and 2 heights up to y = 1, so it starts with 2 / 1.8, about 1.11.
        // The edge at y = 0 does not count.
        float room = distance > 0 ? std::min({seen.x / Wide, (1 - seen.x) / Wide, (1 - seen.y) / High}) / WithPlate : -1e6f;
        // The tightest neighbour decides: somebody 0.08 further along x is half a width away,
        // which lowers the score to 0.5, or to about 0.28 if he needs WithPlate.
        for (const auto& [other, needed] : taken)
            room = std::min(room, std::hypot((seen.x - other.x) / Wide, (seen.y - other.y) / High) / needed);
        if (room <= most) continue;
        most = room;
        best = place;
    }
    return best;
}

IActor* PuppetSystem::Build(const ArenaNet::OpenRoom& room) {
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
    param.pos = ClearPlace();
    Vec3 toEye{0, 0, 1};
    if (const CameraController* camera = CameraController::Instance())
        toEye = Rotate(camera->Object().Rotation(), {0, 0, 1}) * Vec3{1, 0, 1};
    param.lookPos = *param.pos + toEye;
    Character* actor = GameCharacterMaker::Create(param);
    if (!actor) return nullptr;
    actor->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
    // The id is set before the balloon hook runs, so GameId can already be read there.
    actor->AddSystem<PuppetSystem>().InitGame(room.id);
    if (showBalloon) showBalloon(*actor, room);
    actor->EffectSystem().PlayEffect(Teleport, true);
    return actor;
}

void PuppetSystem::Remove(IActor& puppet) {
    // Started before the actor is destroyed, since it is played through his own EffectSystem.
    puppet.EffectSystem().PlayEffect(Teleport, true);
    puppet.DestroyActor(0);
}

}  // namespace game
