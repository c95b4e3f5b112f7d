/*
 * Looks through rewards for a ticket that lets the player pick something, and if there is exactly
 * one, starts its choice before the reward is taken, handing the prepared flow to the callback.
 */
#include "screens/economy/PreRewardSelectUtil.h"

#include "data/ItemRecords.h"
#include "data/RowOf.h"
#include "screens/chess/ChessSequences.h"
#include "screens/economy/GotchaSequences.h"

namespace game {

void PreRewardSelectUtil::Select(const List<Ptr<RewardGenData>>& rewards, Callback callback) {
    const ItemData* ticket = nullptr;
    int tickets = 0;
    for (const auto& reward : rewards) {
        const ItemData* item = reward->item ? RowOf::Item(reward->item->itemType) : nullptr;
        const auto kind = item ? ItemKindType(item->kindType) : ItemKindType::None;
        if (kind != ItemKindType::GotchaTicket && kind != ItemKindType::ChessActorRewardTicket) continue;
        // Entries are counted, not pieces, and ticket keeps the last one found.
        ticket = item;
        ++tickets;
    }
    // With no ticket or several, the caller may go on without a flow.
    if (tickets != 1) return callback(true, nullptr);
    // A choice broken off passes on false and no flow.
    const auto chosen = [callback](bool isChosen, Ptr<RequestSequence> flow) { callback(isChosen, isChosen ? flow : nullptr); };
    if (ItemKindType(ticket->kindType) == ItemKindType::GotchaTicket) UseGotchaTicketSequence::RunDeffered(ticket->itemType, 1, chosen);
    else UseChessActorRewardTicketSequence::RunDeffered(ticket->itemType, 1, chosen);
}

}  // namespace game
