/*
 * Moves forward the last timestamp and the unread number that the team's save data keeps for each
 * room.
 */
#include "screens/social/UnreadChat.h"

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/TeamRecords.h"

namespace game {

bool UnreadChat::Count(int32_t roomType, const String& roomId, const String& senderTeamId, int64_t timestamp, bool isRead) {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    const TeamSchema& team = Team();
    if (!save || senderTeamId == team._id) return false;
    if (roomType == int32_t(RoomType::Guild)) {
        // With 100 kept, a message of 120 passes. The same one again, or an older one that comes
        // late, doesn't.
        if (roomId != team.guildId || timestamp <= save->GetLastGuildChatMessageTick(roomId)) return false;
        save->SetLastGuildChatMessageTick(roomId, timestamp);
        // A message that is being read adds 0, yet its time has been kept above, so it can't count
        // when it is sent again.
        save->SetNewGuildChatMessage(roomId, save->GetNewGuildChatMessage(roomId) + !isRead);
    } else if (roomType == int32_t(RoomType::Private)) {
        if (timestamp <= save->GetLastPrivateChatMessageTick(roomId)) return false;
        save->SetLastPrivateChatMessageTick(roomId, timestamp);
        save->SetNewChatMessage(roomId, save->GetNewChatMessage(roomId) + !isRead);
    } else {
        return false;
    }
    return true;
}

}  // namespace game
