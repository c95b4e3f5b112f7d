#pragma once

#include <memory>

#include "core/Game.h"
#include "data/ChessRecords.h"
#include "engine/base/List.h"

namespace game {

class ChessBattleWorld;

/// Where a duel stands. The numbers travel in messages.
enum class ChessGameStep : int32_t { Init, Ready, Battle, Over };

/// A piece of a duel, as its server names it.
struct ChessGameActor {
    int32_t id = 0;  // the world's "external id"
    int32_t race = 0, level = 0;
    ChessAttr attr = ChessAttr::None;
    friend bool operator==(const ChessGameActor&, const ChessGameActor&) = default;
};

struct ChessGameTeam {
    int32_t clientId = 0;
    String teamId = Empty;
    String teamName = Empty;                  // see ChessGameUtil::SplitTeamName
    List<ChessGameActor> gameActors = Empty;  // the first leads
    int32_t lp = 0, rank = 0, leagueTier = 0;
    bool isDisconnected = false;

    const ChessGameActor* FindGameActor(int32_t id) const;
};

struct ChessGameUseSkillRecord {
    int32_t gameActorId = 0;
    int32_t turn = 0;  // the piece's own
    int32_t skillType = 0;
    List<int32_t> targetGameActorIds = Empty;
};

struct ChessGameUtil {
    /// Nobody plays it: the other side's client does.
    static bool IsAiTeamId(const String& teamId);

    struct TeamName {
        String name = "NoName", nameNo = "#N/A", country = "NIL";
        int32_t repActorRace = 0, repActorCostume = 0;
    };
    /// "Kim#1234#KR#12#3"; what is missing at the end is as above.
    static TeamName SplitTeamName(const String& chessTeamName);
    /// `fmt`: {0} is the name, {1} the number. Without it one follows the other.
    static String GetNameAndNameNoFromChessTeamName(const String& chessTeamName, const String& fmt = nullptr);
    static String GetCountryCodeFromChessTeamName(const String& chessTeamName) { return SplitTeamName(chessTeamName).country; }
    /// "KR|..."
    static String GetRegionNameFromTeamId(const String& teamId);
    /// Where all are from one, its name on everybody says nothing.
    static bool AreOfSeveralRegions(const List<String>& teamIds);
};

/// The world of a duel as everybody builds it: both players' clients and the server. Pieces come in the order of the teams, and nothing
/// has happened yet.
std::unique_ptr<ChessBattleWorld> BuildChessWorld(int32_t randSeed, const List<ChessGameTeam>& gameTeams);
/// Queues a use that the server has told. Unknown targets are left out; false: nobody knows the piece.
bool ReserveUse(ChessBattleWorld& world, const ChessGameUseSkillRecord& use);
/// Who has the greater share of his life left; -1: both alike.
int32_t WinnerOf(const ChessBattleWorld& world);

}  // namespace game
