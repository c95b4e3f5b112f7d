/*
 * Lists the chat settings' own fields for RECORD_OF, which names BalanceData as their base.
 */
#include "data/ChatRecords.h"

#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD_OF(ChatBalanceData, BalanceData, maxBlacklistCount, shoutCooldown, paidShoutCost, freeShoutTicketChargeInterval, maxFreeShoutTicket,
          blockCheckInterval, historyTtlNormal, historyTtlCustom, blockedByTooManyReportsMessage)

}  // namespace game
