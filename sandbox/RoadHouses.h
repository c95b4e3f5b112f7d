#pragma once

#include "sandbox/Houses.h"

namespace game {

class Caller;

/// The houses that stand on the road anyway, and how people behave whom nobody plays: they answer the door, come when they are invited, and
/// bring something home.
struct RoadHouses {
    /// As they are as long as no player has changed anything. The same on every machine.
    static List<Ptr<HouseState>> Make();

    /// What one of them has won in raids since the week began, or since it moved in: nothing of that is stored.
    static int64_t EarnedBy(const GuildMemberSchema& member, int64_t week, int64_t now);

    /// What has happened in the caller's house, and at the door where he waits, since somebody last looked.
    static void Live(Caller& caller);
    /// Once a day one of them asks a company that lives nowhere to move in.
    static void Invite(Caller& caller);
};

}  // namespace game
