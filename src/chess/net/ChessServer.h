#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "account/modes/ResultCode.h"
#include "arena/net/ArenaPacketId.h"
#include "chess/net/ChessGame.h"
#include "core/MersenneTwister.h"

namespace Arena::Protocol {
class ChessConfirmPickMsg;
class ChessGameReadyMsg;
class ChessSelectSkillMsg;
class ChessTryMatchMsg;
class ChessUseSkillMsg;
class ShowEmoticonMsg;
}  // namespace Arena::Protocol

namespace game {

/// The server of duels: it brings players together, lets them choose their pieces in turns, and sees to the duel.
///
/// Messages and time go in, messages come out; sockets, sessions and accounts are its host's. It plays every duel itself, and so knows
/// whose turn it is, what may be used and who has won, whatever clients say.
class ChessServer {
public:
    using Connection = int32_t;  // above 0
    using ResultCode = Arena::ResultCode;
    /// For so many seconds whoever has left a draft may come back to it. Then he has lost.
    static constexpr double DeserterPatience = 15;

    /// Who sits down. The pieces need no ids.
    struct Company {
        String teamId = Empty, teamName = Empty;
        List<ChessGameActor> pieces = Empty;
        int32_t lp = 0, rank = 0, leagueTier = 0;
    };
    /// What a duel has meant for one player. Made companies aren't told of.
    struct Outcome {
        String teamId;
        bool isWin = false;
        int32_t killCount = 0;
        int32_t ownLp = 0, rivalLp = 0;  // as they sat down
        bool changesLp = true;           // not after a draw
        bool isFought = true;            // false: he got up before it began
    };
    class Host {
    public:
        virtual ~Host() = default;
        virtual void Send(Connection to, ArenaPacketId id, std::string message) = 0;
        /// Null: this isn't the team's token.
        virtual Ptr<Company> LogIn(const String& teamId, const String& token) = 0;
        /// For somebody who has waited alone. The player's own client plays whoever has "AI:" in his id.
        virtual Ptr<Company> MakeRival(const Company& forWhom) = 0;
        virtual void Decided(const Outcome&) {}
    };

    struct Settings {
        String guid = "duels", ip = "127.0.0.1";  // where the clients find the duel itself
        int32_t port = 0;
        double patience = 5, patienceOfTheBest = 15;  // seconds that somebody waits for another player, below and from aiMatchLpCriteria on
        double initTimeOut = 20;                      // for everybody to come to the table
    };
    ChessServer(Host& host, Settings settings, int32_t seed);
    ~ChessServer();

    /// What a connection has sent. The code goes back as its acknowledgement.
    ResultCode Receive(Connection from, ArenaPacketId id, std::string_view message);
    void Closed(Connection connection);
    /// Time goes on.
    void Advance(double seconds);

    /// A duel without search and draft: every piece of both plays, in the order given. Returns its gameId.
    String SetTable(const Company& a, const Company& b, int32_t seed);

private:
    static constexpr Connection Nobody = 0;
    enum class Phase : int32_t { Prepare, Pick, Init, Ready, Battle, Closing, Over };
    struct Side {
        Ptr<Company> company;
        String token;
        bool isAi = false;
        Connection line = Nobody;
        Connection draftLine = Nobody;  // by which he has chosen, until he sits down
        List<int32_t> picks = Empty;    // confirmed
        bool isReady = false;
        bool hasReported = false, knowsEnd = false;
    };
    struct Match;
    struct Seat {
        Match* match;
        int32_t side;
    };
    struct Waiting {
        Connection line;
        Ptr<Company> company;
        String token;
        double since;
    };
    struct Deserter {  // his line went during the draft
        String token;
        double until;
        Outcome loss;
    };

    // ---- before the duel ----
    ResultCode TryMatch(Connection from, const ::Arena::Protocol::ChessTryMatchMsg& msg);
    void PairUp();
    void Begin(Waiting first, Waiting second);
    void StartPick(Match& match);
    ResultCode ChangePick(Seat& seat, const ::Arena::Protocol::ChessConfirmPickMsg& msg) { return Pick(seat, msg, false); }
    ResultCode ConfirmPick(Seat& seat, const ::Arena::Protocol::ChessConfirmPickMsg& msg) { return Pick(seat, msg, true); }
    ResultCode Pick(Seat& seat, const ::Arena::Protocol::ChessConfirmPickMsg& msg, bool isFinal);
    void Confirm(Match& match, const List<int32_t>& picks);
    List<int32_t> StrongestLeft(const Match& match) const;
    /// A player chooses for a made company, too, but not worse than it would.
    bool AreStrongest(const Match& match, const List<int32_t>& picks) const;
    void Desert(const Match& match, int32_t side);
    void LeaveDraft(Match& match, int32_t side);
    void LeaveBoard(Connection line);
    void Forget(const String& teamId);
    void MakeGame(Match& match);
    Match& AddMatch(const Company& a, const Company& b);

    // ---- the duel ----
    ResultCode GameReady(Connection from, const ::Arena::Protocol::ChessGameReadyMsg& msg);
    ResultCode SelectSkill(Seat& seat, const ::Arena::Protocol::ChessSelectSkillMsg& msg);
    ResultCode UseSkill(Seat& seat, const ::Arena::Protocol::ChessUseSkillMsg& msg);
    ResultCode BattleResult(Seat& seat);
    ResultCode GiveUp(Seat& seat);
    ResultCode ShowEmoticon(Seat& seat, const ::Arena::Protocol::ShowEmoticonMsg& msg);
    ResultCode ShowMedal(Seat& seat, const ::Arena::Protocol::ShowEmoticonMsg& msg);
    enum class Right { Has, IsLate, HasNot };
    Right RightToPlay(const Match& match, int32_t side, int32_t gameActorId, int32_t turn) const;
    bool IsAwaited(Match& match, int32_t side) const;
    bool IsAllowed(Match& match, const ChessGameUseSkillRecord& use) const;
    /// What the piece would do by itself; a `skillType` of 0: it can't do anything.
    static ChessGameUseSkillRecord ChooseFor(Match& match, const ChessGameUseSkillRecord& passed);
    void PlayOn(Match& match);
    void Finish(Match& match, int32_t winner, const char* reason, bool changesLp = true);
    void Announce(const Match& match, int32_t side, ChessGameStep step) const;
    void TellEnd(Match& match, int32_t side);

    void Step(Match& match);
    /// Pieces, as messages have them.
    template <class Wire>
    static void Write(const List<ChessGameActor>& actors, Wire* into);
    Seat* SeatOf(Connection connection);
    Match* MatchOf(const String& teamId) const;
    template <class Message>
    void Tell(const Match& match, ArenaPacketId id, const Message& message) const;

    Host& _host;
    Settings _settings;
    MersenneTwister _random;
    double _now = 0;
    int32_t _lastGame = 0;
    std::vector<Waiting> _waiting;
    std::vector<std::unique_ptr<Match>> _matches;
    std::unordered_map<Connection, Seat> _seats;
    std::unordered_map<std::string, Deserter> _deserters;  // by team
};

}  // namespace game
