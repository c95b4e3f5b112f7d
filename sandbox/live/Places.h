#pragma once

#include "arena/server/GameHost.h"
#include "engine/base/Dict.h"
#include "sandbox/live/LiveServer.h"

namespace game {

class LivePlace;

/// Somebody who has come in somewhere, as the place sees him.
struct LiveSeat final : Arena::Virtual::IVirtualNetwork {
    LivePeerPtr peer;
    LivePlace& place;

    LiveSeat(LivePeerPtr who, LivePlace& place) : peer(std::move(who)), place(place) { teamId = peer->teamId; }
    void Send(ArenaPacketId notice, const std::string& data) override { peer->Send(notice, data); }
    int64_t SilentFor() const override { return peer->SilentFor(); }
};

/// Where people are among others: a room with its battle, a channel of the yard, a house's square.
class LivePlace {
public:
    virtual ~LivePlace() = default;
    virtual Arena::ResultCode Take(LiveSeat& from, ArenaPacketId request, const std::string& data, std::string& reply) = 0;
    /// The answer is on its way.
    virtual void Answered() {}
    virtual void Leave(LiveSeat& from) = 0;
};

/// Who is where. A connection leads to one place at a time, and a team has one connection to each kind of place.
struct LiveSeats : LivePart {
    explicit LiveSeats(LiveServer&) {}

    /// In a place that has let him in, or is about to. Wherever this line had led before, he leaves.
    LiveSeat& Sit(const LivePeerPtr& peer, LivePlace& place);
    /// He is here now: his other lines to such places end, and nothing of him stays where they led. One may be dead without anybody's
    /// knowing, or belong to another device.
    void EndOthers(const LiveSeat& present);
    LiveSeat* Find(const LivePeerPtr& peer) const;
    void Leave(const LivePeerPtr& peer);
    /// The place closes: nobody is there any more.
    void Clear(const LivePlace& place);
    /// It has closed behind them: their lines end, too.
    void SendHome(const LivePlace& place);
    void OnLeft(const LivePeerPtr& peer) override { Leave(peer); }

private:
    std::unordered_map<const LivePeer*, std::unique_ptr<LiveSeat>> seats;
};

/// What teams have last said at the game server about who plays for them.
struct ChosenHeroes : LivePart {
    explicit ChosenHeroes(LiveServer&) {}
    Dict<String, Ptr<Arena::Virtual::ActorInfo>> heroes, hired;  // by team
};

}  // namespace game
