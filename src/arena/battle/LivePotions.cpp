/*
 * Puts the server's potions on the stage and asks the server for one when somebody walks into it.
 * The potions and the last drinker are kept in a service of the World, which all functions here
 * share. Walking into a potion merely sends a request; the server's notify then removes it and
 * notes the drinker, and HasMended hands that note out once.
 */
#include "arena/battle/LivePotions.h"

#include <limits>

#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageObject.h"
#include "engine/object/Asset.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace game {
namespace {

// Refs, because a potion's object can go without Remove having been called.
struct OnTheGround {
    explicit OnTheGround(World&) {}
    std::vector<std::pair<int32_t, Ref<StageObject>>> potions;
    int32_t drinker = 0;  // the server says next what it has mended, if he lacked anything
};

}  // namespace

void LivePotions::Create(int32_t netId, Vec3 position) {
    constexpr float Forever = std::numeric_limits<float>::max();
    Stage* stage = Stage::Instance();
    const Ptr<const Template> made = stage ? LoadAsset<const Template>("Prefab/StageObject/StageObject_Potion") : nullptr;
    if (!made) return;
    // A number that is dropped again replaces its former potion, so that a later Remove finds just
    // one.
    Remove(netId);
    World& world = stage->GetWorld();
    StageObject* potion = made->Instantiate(world).Get<StageObject>();
    if (!potion) return;
    potion->waitingTime = potion->activatingTime = Forever;  // until the server says whose it is
    world.Service<OnTheGround>().potions.emplace_back(netId, potion);
    // The notify brings no height, so the spot is first looked up on the ground that can be walked
    // on.
    const Vec3 place = PathFinder::SamplePosition(position, PathFinder::Anywhere);
    // Keeps the number and no pointer. The potion stays until the server's answer, since others
    // may have asked for it as well.
    potion->Drop(place, place, [netId](StageObject&, IActor* finder) {
        NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        if (arena && finder) arena->GetCommand<ArenaNet::UsePotion>().Request(finder->NetId, netId);
    });
}
void LivePotions::Remove(int32_t netId) {
    Stage* stage = Stage::Instance();
    if (!stage) return;
    std::erase_if(stage->GetWorld().Service<OnTheGround>().potions, [netId](const auto& one) {
        // Entries whose object is already gone are cleared away in passing, whatever their number.
        if (one.first != netId) return !one.second;
        if (one.second) one.second->Object().Destroy();
        return true;
    });
}
void LivePotions::RemoveAll() {
    Stage* stage = Stage::Instance();
    if (!stage) return;
    // The list is emptied before the first object is destroyed.
    for (const auto& one : std::exchange(stage->GetWorld().Service<OnTheGround>().potions, {}))
        if (one.second) one.second->Object().Destroy();
}

// Asking clears the note whatever the answer: with 7 noted, asking for 7 gives true and then
// false, while asking for 5 gives false and loses the 7. As 0 stands for nobody, ask with a real
// NetId.
bool LivePotions::HasMended(int32_t actorId) { return std::exchange(World::Here().Service<OnTheGround>().drinker, 0) == actorId; }

namespace ArenaNet {

namespace Protocol = Arena::Protocol;

const Known<UsePotion> usePotion(AtArena);
const Known<OnDropPotion> onDropPotion(AtArena);
const Known<OnUsePotion> onUsePotion(AtArena);

void UsePotion::Request(int32_t actorId, int32_t id) {
    Protocol::UsePotionMsg message;
    message.set_id(id);
    message.set_actorid(actorId);
    Emit(message);
}
void OnDropPotion::Process(const Protocol::DropPotionNotifyMsg& told) { LivePotions::Create(told.id(), {told.x(), 0, told.z()}); }
void OnUsePotion::Process(const Protocol::UsePotionNotifyMsg& told) {
    if (IActor* actor = ActorManager::Instance().FindActorByNetId(told.actorid())) actor->Events().PotionGained(*actor);
    // Noted even if the actor isn't found, and in time for the mending that the server tells next.
    World::Here().Service<OnTheGround>().drinker = told.actorid();
    LivePotions::Remove(told.id());
}

}  // namespace ArenaNet
}  // namespace game
