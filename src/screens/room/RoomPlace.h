#pragma once

#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

/// What stands in one place of a room: some hero of a team, by his number in its entry; 0 also while it has chosen nobody yet.
struct RoomPlace {
    String teamId;  // empty: a free place
    int32_t hero = 0;
    bool operator==(const RoomPlace&) const = default;
};

/// Who sits where now: the departed leave their place empty, the known keep theirs, newcomers take the first free one; then in the order
/// of `present`, empty places last. Who finds none isn't shown.
List<RoomPlace> AssignSlots(List<RoomPlace> places, const List<RoomPlace>& present);

}  // namespace game
