/*
 * Matches a room's entries and creator against Team()._id to tell sides and the right to invite,
 * and adds up the gold that its bots cost.
 */
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"

// Rooms as the signed-in player sees them. Servers have no use for these.

namespace game::ArenaExtensions {

int32_t GetMyTeamFlag(const Arena_GameInfo* gameInfo) {
    const Arena_GameEntryInfo* own = FindEntry(gameInfo, Team()._id);
    return own ? own->teamFlag : 0;
}
int32_t GetOpponentTeamFlag(const Arena_GameInfo* gameInfo) {
    const int32_t own = GetMyTeamFlag(gameInfo);
    // The sides are 1 and 2; a player without an entry has 0, and that or any other flag gives 0.
    return own == 1 ? 2 : own == 2 ? 1 : 0;
}
bool CanInvite(const Arena_GameInfo* gameInfo) { return gameInfo && gameInfo->creatorId == Team()._id; }

int32_t GetTotalUserBotGoldCost(const Arena_GameInfo* gameInfo) {
    int32_t sum = 0;
    for (const auto& entry : GetBotEntryList(gameInfo)) {
        if (Global::IsMyHeroBotTeamId(entry->id)) continue;
        const bool isFriend = Team().FindFriend(entry->id) != nullptr;
        for (const auto& actor : GetAllActors(*entry)) {
            const GameResourceData* cost =
                actor ? ArenaRows().GetUserBotCost(gameInfo->type, actor->grade, actor->awkLevel, isFriend) : nullptr;
            // Costs in other resources are left out of the sum, and so is a null actor, whose cost
            // is null.
            if (cost && cost->type == int32_t(GameResourceType::Gold)) sum += cost->point;
        }
    }
    return sum;
}

}  // namespace game::ArenaExtensions
