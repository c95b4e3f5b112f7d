#pragma once

#include <string_view>

#include "data/ArenaGameRecords.h"

namespace game {

struct ArenaRule;
namespace Arena {
enum class ResultCode : int32_t;
}

/// What somebody may do in a room before its battle. Screens ask to offer it, servers to allow it. `me` is a team's id.
namespace RoomRights {

/// Speaks for the room: asks people and heroes in, and shows them out. At great bosses it is whoever opened it, elsewhere the master.
bool IsHost(const Arena_GameInfo& room, std::string_view me);
bool MayShowOut(const Arena_GameInfo& room, std::string_view me, std::string_view whom);
/// Whether whoever was shown out may not come back. Friends at the Ring may.
bool KeepsOut(const Arena_GameInfo& room);
bool MayAddBots(const Arena_GameInfo& room, std::string_view me);
/// The power that is asked for, and who finds the room.
bool MayChangeTerms(const Arena_GameInfo& room, std::string_view me);
/// Among friends whoever opened the room gets ready last: somebody for whom he still waits, or null.
const Arena_GameEntryInfo* AwaitedBy(const Arena_GameInfo& room, std::string_view me);

/// Whether a side may have this hero, in place of `previous`.
Arena::ResultCode MayJoin(const Arena_GameInfo& room, const ArenaRule& rule, const ActorSchema& hero, int32_t teamFlag,
                          std::string_view previous);
/// How many more may come. Where only the host adds heroes of his own, they take places that others could have, and so does somebody who
/// hasn't chosen yet; elsewhere companies count.
int32_t FreePlaces(const Arena_GameInfo& room, const ArenaRule& rule);
/// Whether an entry may field one more.
bool HasRoomFor(const Arena_GameInfo& room, const ArenaRule& rule, const Arena_GameEntryInfo& entry);

}  // namespace RoomRights
}  // namespace game
