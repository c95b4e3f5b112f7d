#pragma once

#include "account/economy/Deal.h"

namespace game {

class MersenneTwister;
struct ChessActorRewardTicketData;
struct ChessActorSchema;

/// What Chalk and Pegs costs, and what its tickets give.
class ChessDeals {
public:
    /// Slate for Amber.
    static Deal ChargePaidCoin(int32_t amount);
    static Deal UseTicket(int32_t itemType, int32_t count);

    /// What so many tickets give to a player who has these pieces; they are left as they are afterwards. `idx` is the piece that was
    /// chosen, where the ticket lets choose. Null: there is no such choice.
    static GameResources SelectRewards(const ChessActorRewardTicketData& ticket, int32_t idx, int32_t count, MersenneTwister& random,
                                       List<Ptr<ChessActorSchema>>& actors);
};

}  // namespace game
