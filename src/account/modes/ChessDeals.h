#pragma once

#include "account/economy/Deal.h"

namespace game {

class DistributedTables;
class MersenneTwister;
struct ChessActorRewardTicketData;
struct ChessActorSchema;
struct ChessGotchaData;
struct ChessGotchaUnitData;
struct TeamSchema;

/// What Chalk and Pegs costs, and what its tickets give.
class ChessDeals {
public:
    /// Slate for Amber.
    static Deal ChargePaidCoin(int32_t amount);
    static Deal UseTicket(int32_t itemType, int32_t count);

    static Deal Draw(const ChessGotchaData& box, int32_t count);
    /// The piece rises; it has to be the team's own.
    static Deal LevelUp(TeamSchema& team, int32_t race, int32_t incLevel);

    /// Sits down for the first time: with pieces to begin with, and Chalk for a first game. False: there is a record already.
    static bool Enter(TeamSchema& team, int64_t now);
    /// The Chalk that a duel is worth now. Null: none has gathered.
    static Ptr<GameResourceData> ChalkOf(const TeamSchema& team, bool isWin, int64_t now);
    /// A duel is over: that Chalk is taken from what has gathered, and the duel counts.
    static Deal EndDuel(TeamSchema& team, bool isWin, int32_t killCount, int64_t now);

    /// What so many tickets give to a player who has these pieces; they are left as they are afterwards. `idx` is the piece that was
    /// chosen, where the ticket lets choose. Null: there is no such choice.
    static GameResources SelectRewards(const ChessActorRewardTicketData& ticket, int32_t idx, int32_t count, MersenneTwister& random,
                                       List<Ptr<ChessActorSchema>>& actors);
};

/// What is in a box of pieces. Only servers draw; whoever plays sees what they answer.
class ChessGotchaSelector {
public:
    /// `luck` evens out what one player draws.
    static GameResources Select(MersenneTwister& random, const ChessGotchaData& box, int32_t count,
                                const List<Ptr<ChessActorSchema>>& actors, DistributedTables& luck);

    /// Whether a box still holds a piece that the company lacks, or cards for one that it has.
    static bool HoldsPieces(const ChessGotchaData& box, const List<Ptr<ChessActorSchema>>& actors);
    /// Whether there may be Pegs in their place, as soon as all pieces of one tier are there.
    static bool HoldsPegsInstead(const ChessGotchaData& box, const List<Ptr<ChessActorSchema>>& actors);

private:
    static void Draw(MersenneTwister& random, const ChessGotchaData& box, const List<Ptr<ChessGotchaUnitData>>& units, const char* table,
                     int32_t count, const List<Ptr<ChessActorSchema>>& actors, DistributedTables& luck, GameResources& rewards);
};

}  // namespace game
