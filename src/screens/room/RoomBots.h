#pragma once

#include "data/ArenaGameRecords.h"
#include "engine/base/Func.h"

namespace game {

struct ActorSchema;
struct TeamSchema;
namespace Arena {
enum class ResultCode : int32_t;
}

/// Heroes who fight in a room without a player: hired ones, and more of one's own under the names of companies made up for them.
struct RoomBots {
    /// All of one's own, as they would come into that game. An empty id: a new company.
    static Ptr<TeamSchema> OwnCompany(const Arena_GameInfo& game, const String& id = {});
    /// `told` hears nothing when the server refuses: it has said why.
    static void Bring(const Arena_GameInfo& game, const String& teamId, const String& heroId, Func<void(Arena::ResultCode)> told);
    /// One's own into the free places of a room without others, the strongest first; `taken` have a place already.
    static void FillAlone(const Arena_GameInfo& game, const List<Ptr<ActorSchema>>& taken);
};

}  // namespace game
