/*
 * Leads duels from the search for a rival to their end, driven by messages and by time. Receive
 * finds the row for a message, which is tied to the phases in which it may come, decodes it and
 * passes it to a handler. Advance moves the clock on, pairs those who wait, takes each match
 * through its phases with Step, and then clears away old matches and settles deserters. Seats
 * point into the matches, so they have to go before their match does.
 */
#include "chess/net/ChessServer.h"

#include <algorithm>

#include "arena/net/PacketTable.h"
#include "chess/net/ChessMatch.h"

namespace game {

using enum ArenaPacketId;
using Code = Arena::ResultCode;
namespace wire = ::Arena::Protocol;

namespace {

constexpr double PickGrace = 7;          // the client confirms by itself when its time is over; each word may take three seconds
constexpr double ReportPatience = 10;    // after the first player has seen the end
constexpr double PlaybackPatience = 60;  // when nobody says that he has
constexpr double EndKept = 300;          // for whoever was away

}  // namespace

ChessServer::ChessServer(Host& host, Settings settings, int32_t seed) : _host(host), _settings(std::move(settings)), _random(seed) {}
ChessServer::~ChessServer() = default;

// Null if the connection sits nowhere. The pointer is good only until that seat is erased.
ChessServer::Seat* ChessServer::SeatOf(Connection connection) {
    const auto found = _seats.find(connection);
    return found == _seats.end() ? nullptr : &found->second;
}

// A match that is over still counts for a side that doesn't know the end yet; once it does, the
// team is free for another.
ChessServer::Match* ChessServer::MatchOf(const String& teamId) const {
    for (const auto& match : _matches)
        for (const Side& side : match->sides)
            if (side.company->teamId == teamId && (match->phase != Phase::Over || !side.knowsEnd)) return match.get();
    return nullptr;
}

Code ChessServer::Receive(Connection from, ArenaPacketId id, std::string_view message) {
    using Server = ChessServer;
    using Table = PacketTable<Code(Server&, Connection from, std::string_view data)>;
    // Heard in these phases of the match at which he sits; 1: he sits nowhere.
    constexpr auto In = [](Phase phase) { return 2u << int32_t(phase); };
    // Bit 0 means no seat, and phase n has bit n + 1. From(Phase::Init) is ~0u << 3, whose lowest
    // bit is 8, the same as In(Phase::Init); so the phase itself is included.
    constexpr auto From = [](Phase phase) { return ~0u << (int32_t(phase) + 1); };
    constexpr uint32_t Seated = From(Phase::Prepare);

    const auto read = [](std::string_view data, auto& msg) { return msg.ParseFromArray(data.data(), int(data.size())); };
    const auto by = [read]<class Message>(Code (Server::*answer)(Connection, const Message&)) {
        return [=](Server& server, Connection line, std::string_view data) {
            Message msg;
            return read(data, msg) ? (server.*answer)(line, msg) : Code::Decode;
        };
    };
    // The seat is dereferenced without a check. This relies on the mask: rows built with `seated`
    // or `plain` must leave out bit 0, so never give them Table::Always.
    const auto seated = [read]<class Message>(Code (Server::*answer)(Seat&, const Message&)) {
        return [=](Server& server, Connection line, std::string_view data) {
            Message msg;
            return read(data, msg) ? (server.*answer)(*server.SeatOf(line), msg) : Code::Decode;
        };
    };
    const auto plain = [](Code (Server::*answer)(Seat&)) {
        return [=](Server& server, Connection line, std::string_view) { return (server.*answer)(*server.SeatOf(line)); };
    };
    // Built once for all servers, which is why the server comes as an argument and isn't captured.
    static const Table table{
        {NET_PING, Table::Always, [](Server&, Connection, std::string_view) { return Code::Ok; }},
        {NET_CHESS_TRY_MATCH_REQUEST, Table::Always, by(&Server::TryMatch)},
        {NET_CHESS_CHANGE_PICK_REQUEST, In(Phase::Pick), seated(&Server::ChangePick)},
        {NET_CHESS_CONFIRM_PICK_REQUEST, In(Phase::Pick), seated(&Server::ConfirmPick)},
        {NET_CHESS_GAME_READY_REQUEST, Table::Always, by(&Server::GameReady)},
        {NET_CHESS_SELECT_SKILL_REQUEST, Seated, seated(&Server::SelectSkill), Code::NoGame},
        {NET_CHESS_USE_SKILL_REQUEST, Seated, seated(&Server::UseSkill), Code::NoGame},
        {NET_CHESS_BATTLE_RESULT_REQUEST, Seated, plain(&Server::BattleResult), Code::NoGame},
        {NET_CHESS_GIVEUP_REQUEST, Seated, plain(&Server::GiveUp), Code::NoGame},
        {NET_ACTOR_SHOW_EMOTICON_REQUEST, From(Phase::Init), seated(&Server::ShowEmoticon), Code::NoGame},
        {NET_ACTOR_SHOW_MEDAL_REQUEST, From(Phase::Init), seated(&Server::ShowMedal), Code::NoGame},
    };
    const Table::Row* row = table.Find(id);
    const Seat* seat = SeatOf(from);
    return row ? row->Take(seat ? In(seat->match->phase) : 1, *this, from, message) : Code::Error;
}

void ChessServer::Closed(Connection connection) {
    std::erase_if(_waiting, [connection](const Waiting& waiting) { return waiting.line == connection; });
    const Seat* seat = SeatOf(connection);
    if (!seat) return LeaveBoard(connection);
    Match& match = *seat->match;
    const int32_t side = seat->side;
    // Erasing destroys what `seat` points to, so match and side were read out before.
    _seats.erase(connection);
    match.sides[side].line = Nobody;
    if (match.phase <= Phase::Pick) return LeaveDraft(match, side);
    // Without teams there is nothing to mark, and the index below would miss.
    if (match.phase == Phase::Over || match.teams.empty()) return;
    match.teams[size_t(side)].isDisconnected = true;
    wire::ChessGameTeamDisconnectedNotifyMsg msg;
    // Client ids are sides plus one: side 0 is client 1.
    msg.set_clientid(side + 1);
    Tell(match, NET_CHESS_GAME_TEAM_DISCONNECTED_NOTIFY, msg);
}

/// All pieces are chosen, and clients stay until the board is set. Whoever has seen them and gets up before that has lost.
void ChessServer::LeaveBoard(Connection line) {
    for (const auto& match : _matches)
        for (int32_t side = 0; side < 2; ++side) {
            const Side& gone = match->sides[side];
            // With a readyDuration of 5, whoever goes after 3 seconds without being ready deserts;
            // after 4.5 seconds he has stayed.
            const bool hasStayed = gone.isReady || _now - match->since > ChessRows().readyDuration - 1;
            if (match->phase == Phase::Init && gone.draftLine == line && !hasStayed) Desert(*match, side);
        }
}

// ---- time ----

void ChessServer::Advance(double seconds) {
    _now += seconds;
    PairUp();
    // By index, with the size read anew each round: a match added on the way would invalidate
    // iterators, but not the match itself, which has its own allocation.
    for (size_t i = 0; i < _matches.size(); ++i) Step(*_matches[i]);
    std::erase_if(_matches, [this](const auto& match) {
        if (match->phase != Phase::Over || _now - match->since < EndKept) return false;
        // Seats hold bare pointers to the match and must not outlive it. A side without a line has
        // Nobody here, which no connection uses, so nothing is erased for it.
        for (const Side& side : match->sides) _seats.erase(side.line);
        return true;
    });
    for (auto at = _deserters.begin(); at != _deserters.end();) {
        if (_now < at->second.until) {
            ++at;
            continue;
        }
        // Copied because erase destroys the entry. Erase also returns the next one, so only the
        // branch above steps on.
        const Outcome loss = at->second.loss;
        at = _deserters.erase(at);
        _host.Decided(loss);
        // His loss has just been told. A match still waiting for him ends without a winner and
        // without a change of lp.
        if (Match* waits = MatchOf(loss.teamId); waits && waits->phase == Phase::Init)
            Finish(*waits, -1, ChessNetClient::OverReason_InitTimeOut, false);
    }
}

void ChessServer::Step(Match& match) {
    const double passed = _now - match.since;
    switch (match.phase) {
        case Phase::Prepare:  // a turn that is announced while clients still count down would never be played for a made company
            if (passed >= ChessRows().readyDuration + 1) StartPick(match);
            break;
        case Phase::Pick:
            // With a turnDuration of 30 the server chooses after 37 seconds.
            if (passed >= ChessRows().turnDuration + PickGrace) Confirm(match, StrongestLeft(match));
            break;
        case Phase::Init: {
            const bool hasAnybody = match.sides[0].isReady || match.sides[1].isReady;
            // With the default of 20 and a readyDuration of 5, the match ends after 20 seconds if
            // one side is ready, but after 35 if nobody is.
            if (passed >= _settings.initTimeOut + (hasAnybody ? 0 : ChessRows().readyDuration + 10))
                Finish(match, -1, ChessNetClient::OverReason_InitTimeOut, false);
            break;
        }
        case Phase::Ready:
            if (passed < ChessRows().readyDuration + 1) break;
            match.phase = Phase::Battle;
            match.began = _now;
            // Phase, start and world are set before clients are told and PlayOn begins, which
            // needs the world.
            match.world = BuildChessWorld(match.seed, match.teams);
            Tell(match, NET_CHESS_BATTLE_STEP_NOTIFY, wire::ChessBattleStepNotifyMsg());
            PlayOn(match);
            break;
        case Phase::Battle:
            // Counted from `began`, the start of the battle itself, not from `since`.
            if (_now - match.began < ChessRows().battleTimeOutDuration) break;
            // A winner comes as a client id, so 2 becomes side 1. Zero or less is a draw, with -1
            // as winner and lp untouched.
            if (const int32_t winner = WinnerOf(*match.world); winner > 0)
                Finish(match, winner - 1, ChessNetClient::OverReason_BattleTimeout);
            else Finish(match, -1, ChessNetClient::OverReason_BattleDraw, false);
            break;
        case Phase::Closing: {
            // A made company never reports, so it isn't waited for.
            const bool allKnow = std::ranges::all_of(match.sides, [](const Side& side) { return side.isAi || side.hasReported; });
            // A negative `firstReport` means that nobody has reported. Whichever limit comes first
            // counts: a first report 20 seconds into this phase ends it by 30, one at 55 by 60.
            const bool isLate = (match.firstReport >= 0 && _now - match.firstReport >= ReportPatience) || passed >= PlaybackPatience;
            if (!allKnow && !isLate) break;
            if (const int32_t winner = WinnerOf(*match.world); winner > 0) Finish(match, winner - 1, ChessNetClient::OverReason_BattleDone);
            else Finish(match, -1, ChessNetClient::OverReason_BattleDraw, false);
            break;
        }
        case Phase::Over:
            break;
    }
}

}  // namespace game
