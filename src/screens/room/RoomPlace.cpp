/*
 * Matches the places of a room with those present in three passes: clear, fill, then list in the
 * order of `present`.
 */
#include "screens/room/RoomPlace.h"

#include <algorithm>

namespace game {

// Places A, B with B, C, D present: A is cleared, C takes its place, D finds none, and the result
// is B, C.
List<RoomPlace> AssignSlots(List<RoomPlace> places, const List<RoomPlace>& present) {
    for (RoomPlace& place : places)
        if (std::ranges::find(present, place) == present.end()) place = {};
    for (const RoomPlace& here : present) {
        if (std::ranges::find(places, here) != places.end()) continue;
        const auto free = std::ranges::find(places, RoomPlace());
        if (free == places.end()) break;
        *free = here;
    }
    List<RoomPlace> now = Empty;
    for (const RoomPlace& here : present)
        if (std::ranges::find(places, here) != places.end()) now.push_back(here);
    now.resize(places.size());
    return now;
}

}  // namespace game
