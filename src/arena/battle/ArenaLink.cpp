/*
 * Decides whether this machine leads a fighter, and sends his commands to the server in one batch
 * a step. Init ties the link to the fighter and Bind to the service, which is held weakly: each
 * use locks it anew, and a line that has ended means no control. A refused batch comes back
 * through ExecActorCmd to Refused, which may take control away for good.
 */
#include "arena/battle/ArenaLink.h"

#include <algorithm>

#include "account/team/Session.h"
#include "arena/battle/ActorCommands.h"
#include "arena/battle/CmdBatch.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"

namespace game {

void ArenaLink::Init(IActor& actor) {
    body = &actor;
    actor.SetLink(this);
}
void ArenaLink::Bind(NetworkService& to) { service = to.weak_from_this(); }

NetworkService* ArenaLink::ServiceOf(const IActor& actor) {
    const ArenaLink* link = Of(actor);
    return link ? link->Service() : nullptr;
}
bool ArenaLink::IsOwned(const IActor& actor) { return actor.NetId == 0 || actor.Parameter().TeamId() == Team()._id; }
std::vector<IActor*> ArenaLink::HeroesOf(int32_t teamFlag) {
    std::vector<IActor*> heroes;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Hero && int32_t(actor->TeamFlag) == teamFlag && ServiceOf(*actor))
            heroes.push_back(actor.Get());
    // False sorts before true, so the player's own come first, then the lower net ids: own hero 9
    // with others 5 and 3 gives 9, 3, 5.
    std::ranges::sort(heroes, {}, [](const IActor* hero) { return std::pair(!IsOwned(*hero), hero->NetId); });
    return heroes;
}

/// Asked many times a frame, and by each of sixty.
bool ArenaLink::HasControl(const IActor& actor) const {
    const uint64_t frame = actor.GetWorld().Clock().frame;
    // Only the first question in a frame is worked out. noControl stays outside the kept answer,
    // so that a refusal counts within the same frame.
    if (std::exchange(checkedFrame, frame) != frame) hasControl = Commands();
    return hasControl && !noControl;
}
bool ArenaLink::Commands() const {
    const auto line = service.lock();
    if (!line || noControl) return false;
    const Arena_GameInfo* room = line->GameInfo();
    const std::string_view owner = body->Parameter().TeamId().View(), me = Team()._id.View();
    // Without a room there is nobody to lead for others, so only the player's own obey.
    return room ? ArenaExtensions::IsCommandedBy(*room, me, owner) : owner == me;
}

/// Once the boss is dead only people go on.
static bool ActsAfterTheEnd(const IActor& actor) {
    const IActor* master = SummonSlave::MasterOf(actor);
    return actor.ActorType == ActorType::Hero || (master && master->ActorType == ActorType::Hero);
}

void ArenaLink::Send(IActor& actor, std::span<ActorCmd* const> commands) {
    const auto line = service.lock();
    if (!line || (line->ExGameState() != Arena::ExGameState::None && !ActsAfterTheEnd(actor))) return;
    static thread_local ::Arena::Protocol::ExecCmd batch;  // kept for its room
    batch.Clear();
    batch.set_id(actor.NetId);
    batch.set_timestamp(line->ToServerTick(TimeUtil::GetCurrentClientTick()));
    for (ActorCmd* command : commands) CmdBatch::Add(batch, *command);
    line->GetCommand<ArenaNet::ExecActorCmd>().Request(batch, actor);
}

void ArenaLink::Refused(bool forGood) {
    // Asked before noControl changes; otherwise a refusal for good would leave his planned actions
    // and commands standing.
    if (HasControl(*body)) {
        body->AISystem().Restart();
        body->AISystem().CancelReservedAction(true, true);
        body->ControlSystem().DeleteAllCommand();
    }
    noControl |= forGood;
}

}  // namespace game
