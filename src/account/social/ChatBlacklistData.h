#pragma once

#include "core/RecordBasics.h"

namespace game {

struct ChatBlacklistUser {
    String teamId, teamName;

    static const RecordType Type;
};

/// Teams whose messages the player doesn't want to read.
struct ChatBlacklistData {
    List<Ptr<ChatBlacklistUser>> targets = Empty;

    bool IsChatBlacklistTeam(std::string_view teamId) const;

    static const RecordType Type;
};

}  // namespace game
