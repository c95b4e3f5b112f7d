/*
 * Keeps one seat for each connection that has come in somewhere, and hands what it asks to the
 * place where it sits. Sit makes the seat, the handlers in `asked` look it up with Find, and Leave
 * removes it and tells the place. The map owns the seats, but a seat only refers to its place, so
 * a place has to be cleared from here before it is destroyed.
 */
#include "sandbox/live/Places.h"

#include <algorithm>
#include <typeinfo>

namespace game {

using enum ArenaPacketId;

// The peer has to be logged in by now, because the seat copies his team when it is made. The
// reference holds until he leaves, sits down elsewhere or the place is cleared.
LiveSeat& LiveSeats::Sit(const LivePeerPtr& peer, LivePlace& place) {
    // Overwriting the old seat would destroy it without its place hearing of it.
    Leave(peer);
    return *(seats[peer.get()] = std::make_unique<LiveSeat>(peer, place));
}
// Places are of one kind when their dynamic types are equal: a second line to any room ends, while
// one to a yard stays.
void LiveSeats::EndOthers(const LiveSeat& present) {
    // Gathered first, because Leave erases from the map that the loop goes over. The copied
    // pointers also keep the peers alive once their seats are gone.
    std::vector<LivePeerPtr> others;
    for (const auto& [peer, seat] : seats) {
        const LivePlace& place = seat->place;
        if (seat->teamId == present.teamId && seat.get() != &present && typeid(place) == typeid(present.place))
            others.push_back(seat->peer);
    }
    for (const LivePeerPtr& other : others) {
        // The seat goes before the line ends, so the OnLeft that follows finds nothing more to do.
        Leave(other);
        other->End();
    }
}
LiveSeat* LiveSeats::Find(const LivePeerPtr& peer) const {
    const auto found = seats.find(peer.get());
    return found == seats.end() ? nullptr : found->second.get();
}
// Does nothing for somebody without a seat, so it may be called twice.
void LiveSeats::Leave(const LivePeerPtr& peer) {
    const auto found = seats.find(peer.get());
    if (found == seats.end()) return;
    // The seat is out of the map before the place is told, so whatever the place looks up already
    // finds him gone. This pointer keeps the seat alive until the place has finished with it.
    const std::unique_ptr<LiveSeat> seat = std::move(found->second);
    seats.erase(found);
    seat->place.Leave(*seat);
}
// Ends the lines but leaves the seats. It has to come before Clear, after which nobody would be
// found here.
void LiveSeats::SendHome(const LivePlace& place) {
    for (const auto& [peer, seat] : seats)
        if (&seat->place == &place) seat->peer->End();
}
// The places aren't told, unlike in Leave. LiveRooms::Step calls this just before it erases a
// room, as the seats would otherwise refer to a place that is gone.
void LiveSeats::Clear(const LivePlace& place) {
    std::erase_if(seats, [&place](const auto& one) { return &one.second->place == &place; });
}

/// Everything that is asked of the place where one is.
static const auto asked = [] {
    // Filled once at startup and kept as long as the program runs. Logins are missing from the
    // list because they create the seat that these requests need.
    std::vector<std::unique_ptr<const LiveAnswerBase>> answers;
    for (const ArenaPacketId packet : {NET_ARENA_SELECT_HERO_REQUEST,
                                       NET_ARENA_READY_REQUEST,
                                       NET_ARENA_ENTER_REQUEST,
                                       NET_ARENA_CHANGE_TEAM_REQUEST,
                                       NET_ARENA_ADD_USER_BOT_REQUEST,
                                       NET_ARENA_UPDATE_LOADING_PROGRESS,
                                       NET_ARENA_GET_WORLD_INFO_REQUEST,
                                       NET_ARENA_SELECT_ROTATION_HERO_REQUEST,
                                       NET_ARENA_PRE_READY_REQUEST,
                                       NET_ARENA_UNSELECT_HERO_REQUEST,
                                       NET_ARENA_USE_REVIVE_TICKET_REQUEST,
                                       NET_ARENA_RETIRE_REQUEST,
                                       NET_ARENA_CHANGE_HERO_REQUEST,
                                       NET_ARENA_GET_RECORD_REQUEST,
                                       NET_ARENA_USE_POTION_REQUEST,
                                       NET_ARENA_KICK_PLAYER_REQUEST,
                                       NET_ARENA_CHANGE_GAME_VISIBILITY_REQUEST,
                                       NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_REQUEST,
                                       NET_ACTOR_EXEC_CMD,
                                       NET_ACTOR_MOVE_REQUEST,
                                       NET_ACTOR_STOP_REQUEST,
                                       NET_ACTOR_SHOW_EMOTICON_REQUEST,
                                       NET_ACTOR_SHOW_MEDAL_REQUEST,
                                       NET_ACTOR_CHANGE_ANIMATION_STATE_REQUEST,
                                       NET_ACTOR_ENTER_CAPTURE_POINT_REQUEST,
                                       NET_ACTOR_LEAVE_CAPTURE_POINT_REQUEST,
                                       NET_ACTOR_ENTER_START_POINT_REQUEST,
                                       NET_ACTOR_LEAVE_START_POINT_REQUEST,
                                       NET_ACTOR_ENTER_DAMAGE_AREA_REQUEST,
                                       NET_ACTOR_LEAVE_DAMAGE_AREA_REQUEST,
                                       NET_ARENA_ACTIVATE_SPAWNPOINT_REQUEST,
                                       NET_ARENA_DEACTIVATE_SPAWNPOINT_REQUEST,
                                       NET_ARENA_SPAWN_REQUEST,
                                       NET_ARENA_CHANGE_SPAWNPOINT_AI_ENABLE_STATE,
                                       NET_ARENA_SELF_DESTRUCT_SPAWNPOINT_ACTOR,
                                       NET_ARENA_INVOKE_TRIGGER_REQUEST,
                                       NET_ARENA_SPAWN_SET_ACTOR_AI_POINT_REQUEST,
                                       NET_ARENA_SPAWN_AT_POS_REQUEST,
                                       NET_ARENA_CHANGE_SPAWNPOINT_ENABLE_CANTBETARGET})
        answers.push_back(std::make_unique<LiveAnswerBase>(packet, [packet](const LiveCaller& caller, const std::string& data) {
            LiveSeats& seats = caller.server.Part<LiveSeats>();
            LiveSeat* seat = seats.Find(caller.peer);
            // Logged in, but sitting nowhere, or no longer.
            if (!seat) return caller.Answer(Arena::ResultCode::NoEntry);
            std::string reply;
            // Answer takes `reply` by reference, so it reads what Take has written there, in
            // whatever order the arguments are evaluated.
            caller.Answer(seat->place.Take(*seat, packet, data, reply), reply);
            // Looked up again, because the request itself may have cost him his seat, and `seat`
            // would then point to nothing.
            if (LiveSeat* still = seats.Find(caller.peer)) still->place.Answered();
        }));
    return answers;
}();

}  // namespace game
