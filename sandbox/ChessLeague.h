#pragma once

#include "chess/net/ChessServer.h"
#include "core/Game.h"
#include "data/RankRecords.h"

namespace game {

class Accounts;
struct TeamSchema;

/// How companies stand in the league of Chalk and Pegs, season by season. Only for whoever holds the lock of the accounts: answers, and
/// what Sandbox::Change does to a team.
///
/// The companies on the road have their places in it, too, and keep them.
class ChessLeague {
public:
    ChessLeague(Accounts& accounts, int64_t now);

    /// By which duels know a company, and back.
    static String IdOf(const String& teamId) { return "KR|" + teamId; }
    static String TeamIdOf(const String& chessId) { return String(chessId.View().substr(chessId.find('|') + 1)); }
    static String NameOf(const TeamSchema& team);
    static bool IsNeighbour(const String& chessId);

    int64_t SeasonStart() const { return season; }
    int64_t NextSeasonStart() const;

    /// A season that is over brings a letter, and a new place.
    void SettleLastSeason(TeamSchema& team) const;
    /// How it stands now, after the last season has been settled; tier -1 and rank 0 before its first duel.
    ChessRankEntrySchema Of(TeamSchema& team);
    /// All who have played in the season, the best first.
    List<Ptr<ChessRankEntrySchema>> Ranking() const { return Ranking(season); }

    void End(TeamSchema& team, const ChessServer::Outcome& outcome);
    /// The duel for which the team hasn't got its Chalk yet. It is asked for once.
    struct Duel {
        bool isOpen = false, isWin = false;
        int32_t killCount = 0;
    };
    Duel OpenDuel(const TeamSchema& team) const;
    void CloseDuel(const TeamSchema& team);

private:
    List<Ptr<ChessRankEntrySchema>> Ranking(int64_t when) const;
    void Write(const String& teamId, const ChessRankEntrySchema& entry) const;
    void Settle(TeamSchema& team, int64_t last) const;

    Accounts& accounts;
    int64_t now, season;
};

}  // namespace game
