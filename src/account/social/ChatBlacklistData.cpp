/*
 * Names the record fields of the blacklist and looks up teams in it by id; the stored name plays
 * no part.
 */
#include "account/social/ChatBlacklistData.h"

#include "data/RecordLists.h"
#include "engine/record/Record.h"

namespace game {

RECORD(ChatBlacklistUser, teamId, teamName)
RECORD(ChatBlacklistData, targets)

bool ChatBlacklistData::IsChatBlacklistTeam(std::string_view teamId) const {
    return FindRecord(targets, &ChatBlacklistUser::teamId, teamId) != nullptr;
}

}  // namespace game
