/*
 * The chat's settings as one container of the game data: limits, costs, intervals and a message.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"

namespace game {

// Declared only, since the list below holds pointers; whoever reads a cost needs
// data/RewardRecords.h.
struct GameResourceData;

struct ChatBalanceData : BalanceData {
    int32_t maxBlacklistCount = 0;
    int64_t shoutCooldown = 0;
    List<Ptr<GameResourceData>> paidShoutCost = Empty;
    int64_t freeShoutTicketChargeInterval = 0;
    int32_t maxFreeShoutTicket = 0;
    int64_t blockCheckInterval = 0;
    int64_t historyTtlNormal = 0;
    int64_t historyTtlCustom = 0;
    String blockedByTooManyReportsMessage;

    static const RecordType Type;
};

}  // namespace game
