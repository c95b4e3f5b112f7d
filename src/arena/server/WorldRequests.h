#pragma once

#include "arena/server/Messages.h"
#include "arena/server/World.h"

namespace game::Arena::Virtual {

/// Batches come all the time: these keep their room.
struct World::Messages {
    Protocol::ExecCmd batch, relayed;
};

/// What people ask about those who stand in a world.
struct WorldRequests {
    World& world;
    IVirtualNetwork& from;
    const ArenaPacketId request;
    const std::string& data;
    const Func<ResultCode(const Actor&)>& commands;

    /// Whoever doesn't exist any more may well be asked about: the request has crossed the notice.
    Actor* Own(int32_t id) const {
        Actor* actor = world.FindActor(id);
        return actor && commands(*actor) == ResultCode::Ok ? actor : nullptr;
    }
    bool IsFirstToAsk(int32_t id, bool state = false) const { return world.IsFirstToAsk(from.teamId, request, id, state); }

    ResultCode ExecCmd() const;
    /// The side whose start point he stands on.
    static void SetHome(Actor& actor, int32_t teamFlag);
    void UsePotion(Actor& actor, int32_t id) const { world.UsePotion(actor, id); }
};

}  // namespace game::Arena::Virtual
