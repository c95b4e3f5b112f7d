/*
 * Joins the chess server to the lines of the live server. The first request for a match or a seat
 * hands a line over: Come gives it a number and a listener, and what it says afterwards goes to
 * ChessServer::Receive under that number. The chess server calls back through its Host side, to
 * send packets, to log companies in, to make rivals and to report outcomes. Its clock moves only
 * with Step.
 */
#include "sandbox/live/Duels.h"

#include <algorithm>
#include <cstdlib>

#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/ChessLeague.h"
#include "sandbox/Sandbox.h"

namespace game {
namespace {

// The true at the end lets a line be heard before it has logged in. The login comes later, when
// the chess server calls LogIn with the token.
const LiveAnswerBase search(ArenaPacketId::NET_CHESS_TRY_MATCH_REQUEST, [](const LiveCaller& caller, const std::string& data) {
    caller.server.Part<Duels>().Come(caller, ArenaPacketId::NET_CHESS_TRY_MATCH_REQUEST, data);
}, true);
const LiveAnswerBase sitDown(ArenaPacketId::NET_CHESS_GAME_READY_REQUEST, [](const LiveCaller& caller, const std::string& data) {
    caller.server.Part<Duels>().Come(caller, ArenaPacketId::NET_CHESS_GAME_READY_REQUEST, data);
}, true);

}  // namespace

// Somebody waits 5 seconds by default, and the best 15. The value is read here, so a change of
// patience must come before the server is made.
Duels::Duels(LiveServer& live)
    : live(live), server(*this, {.port = live.Port(), .patience = patience, .patienceOfTheBest = 3 * patience}, NewSeed()) {}

// Runs once for a line: as soon as it has a listener, the live server no longer looks for its
// words in the table. Numbers start at 1 and aren't used again.
void Duels::Come(const LiveCaller& caller, ArenaPacketId packet, const std::string& data) {
    const ChessServer::Connection line = ++lastLine;
    lines[line] = caller.peer;
    caller.peer->listener = [this, line](const LiveCaller& speaker, ArenaPacketId said, const std::string& words) {
        // LogIn is told only a team and a token; through this it finds the line that is speaking.
        // It holds just while Receive runs.
        speaks = speaker.peer;
        const auto result = server.Receive(line, said, words);
        speaks = nullptr;
        if (result == Arena::ResultCode::Ok && said != ArenaPacketId::NET_PING) speaker.peer->LetIn();
        speaker.Answer(result);
    };
    // The request that brought him here takes the same way as all later ones.
    caller.peer->listener(caller, packet, data);
}
void Duels::OnLeft(const LivePeerPtr& peer) {
    const auto found = std::ranges::find(lines, peer, &std::pair<const ChessServer::Connection, LivePeerPtr>::second);
    if (found == lines.end()) return;
    const ChessServer::Connection line = found->first;
    // The line goes before the chess server hears of it, so whatever that still sends to it is
    // dropped in Send.
    lines.erase(found);
    server.Closed(line);
}
void Duels::Step(int64_t now) {
    const int64_t passed = lastStep == 0 ? 0 : now - lastStep;
    lastStep = now;
    // Milliseconds become seconds: 33 give 0.033. After a halt of 4'000 only one second passes at
    // the tables, and a clock that went back counts as 0.
    server.Advance(double(std::clamp<int64_t>(passed, 0, 1000)) / 1000);
}
void Duels::Send(ChessServer::Connection to, ArenaPacketId id, std::string message) {
    if (const auto found = lines.find(to); found != lines.end()) found->second->Send(id, message);
}

// ---- who plays ----

Ptr<ChessServer::Company> Duels::LogIn(const String& teamId, const String& token) {
    if (!live.Opens(teamId, token.View())) return nullptr;
    if (speaks) live.SpeakTo(*speaks, teamId);
    const auto company = std::make_shared<ChessServer::Company>();
    const bool isThere = live.With(ChessLeague::TeamIdOf(teamId), [&](TeamSchema& team) {
        const ChessRankEntrySchema entry = ChessLeague(live.Servers().GetAccounts(), live.Now()).Of(team);
        *company = {
            .teamId = teamId, .teamName = ChessLeague::NameOf(team), .lp = entry.lp, .rank = entry.rank, .leagueTier = entry.leagueTier};
        // A company that has no chess record yet still logs in, with no pieces.
        if (!team.chess) return;
        for (const auto& piece : team.chess->actors) company->pieces.push_back({0, piece->race, piece->level});
    });
    return isThere ? company : nullptr;
}

/// One of those who stand near him, with pieces as strong as they are there.
Ptr<ChessServer::Company> Duels::MakeRival(const ChessServer::Company& forWhom) {
    constexpr size_t LineUpsOfStep = 3;
    const ChessBalanceData& rows = ChessRows();
    constexpr int32_t Reach = 300;
    // With 1000 lp and a seed of 420, 420 % 300 - 150 = -30, so somebody near 970 is wanted. Of
    // two equally near, the first in the ranking is taken.
    const int32_t wanted = forWhom.lp + NewSeed() % Reach - Reach / 2;
    Ptr<ChessRankEntrySchema> nearest;
    live.See(ChessLeague::TeamIdOf(forWhom.teamId), [&](const TeamSchema&) {
        for (const auto& entry : ChessLeague(live.Servers().GetAccounts(), live.Now()).Ranking())
            if (ChessLeague::IsNeighbour(entry->teamId) && (!nearest || std::abs(entry->lp - wanted) < std::abs(nearest->lp - wanted)))
                nearest = entry;
    });
    if (!nearest || rows.aiPresets.empty()) return nullptr;
    const auto company = std::make_shared<ChessServer::Company>();
    *company = {.teamId = "KR|AI:" + ChessLeague::TeamIdOf(nearest->teamId),
                .teamName = nearest->teamName,
                .lp = nearest->lp,
                .rank = nearest->rank,
                .leagueTier = nearest->leagueTier};
    // Presets are read in groups of three, weak to strong. With 30 of them, 500 lp and a
    // challengerLp of 1000, 500 * 9 / 1000 = 4, and one of the presets 12 to 14 is drawn. The
    // guest's lp decides here, while name and rank are the neighbour's.
    const size_t steps = rows.aiPresets.size() / LineUpsOfStep;
    const size_t step = std::min(steps - 1, size_t(forWhom.lp) * (steps - 1) / size_t(std::max(1, rows.challengerLp)));
    for (const auto& unit : rows.aiPresets[step * LineUpsOfStep + size_t(NewSeed()) % LineUpsOfStep]->units)
        company->pieces.push_back({0, unit->race, unit->level});
    return company;
}

void Duels::Decided(const ChessServer::Outcome& outcome) {
    live.With(ChessLeague::TeamIdOf(outcome.teamId),
              [&](TeamSchema& team) { ChessLeague(live.Servers().GetAccounts(), live.Now()).End(team, outcome); });
}

}  // namespace game
