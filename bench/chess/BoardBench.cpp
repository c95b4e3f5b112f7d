/*
 * Measures the chess board and its server without a screen or a network. Two benchmarks put teams
 * on a ChessBattlePlayer under a null renderer: one replays a duel and hands over its world, the
 * other advances a board that is waiting. The third records duels beforehand and feeds their uses,
 * turn by turn, through Line clients straight into a ChessServer. There the teams, piece ids and
 * seed must agree between the recorded duel and the server's table, or the server refuses the
 * moves and the run ends as an error.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "chess/net/ChessNetClient.h"
#include "chess/net/ChessServer.h"
#include "chess/show/ChessBattlePlayer.h"
#include "engine/app/Application.h"
#include "engine/render/Renderer.h"
#include "tests/battle/BattleRunner.h"
#include "tests/chess/BoardDuel.h"

namespace game {
namespace {

// The player is created in the given world and returned by reference, so whoever wants the board
// gone has to destroy its object, as BackToADuel does. The first piece of each team is spawned
// with the last argument true.
ChessBattlePlayer& Board(World& world, int32_t seed) {
    ChessBattlePlayer& player = ChessBattlePlayer::Create(world);
    player.SetMyClientId(1);
    for (const ChessGameTeam& team : BoardTeams(seed))
        for (size_t i = 0; i < team.gameActors.size(); ++i) {
            const ChessGameActor& piece = team.gameActors[i];
            player.SpawnBody(piece.id, team.clientId, int32_t(i), piece.race, piece.level, piece.attr, i == 0);
        }
    return player;
}

/// Back at the table: all uses so far, replayed and put on the board. `shown` 0: the duel alone.
void BackToADuel(benchmark::State& state) {
    const BattleContent rows;
    const auto renderer = MakeNullRenderer();
    Application app(*renderer);
    // The seed rises with each iteration, so the result is an average over different duels.
    int32_t seed = 0;
    int64_t uses = 0;
    for (auto _ : state) {
        state.PauseTiming();
        BoardDuel duel(++seed);
        ChessBattlePlayer& player = Board(app.GetWorld(), seed);
        uses += int64_t(duel.uses.size());
        state.ResumeTiming();
        duel.Run();
        if (state.range(0)) {
            // The event count is read before the world is moved away, because duel.world is empty
            // afterwards. Inside the call itself the order of the two arguments would not be
            // fixed.
            const auto jump = int32_t(duel.world->Events().size());
            player.SetupWorld(std::move(duel.world), jump);
        }
        // The board is taken down with the clock stopped, and a frame of zero seconds follows
        // before the next one is built.
        state.PauseTiming();
        player.Object().Destroy();
        app.Frame(0);
        state.ResumeTiming();
    }
    // Divides by the iterations: 1200 uses over 30 duels are shown as 40.
    state.counters["uses"] = benchmark::Counter(double(uses), benchmark::Counter::kAvgIterations);
}
BENCHMARK(BackToADuel)->ArgName("shown")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

/// Ten pieces wait for a choice: a frame of theirs.
void PiecesThatWait(benchmark::State& state) {
    const BattleContent rows;
    const auto renderer = MakeNullRenderer();
    Application app(*renderer);
    ChessBattlePlayer& player = Board(app.GetWorld(), 1);
    player.SetupWorld(BuildChessWorld(1, BoardTeams(1)), 0);
    player.Play();
    // Plays 50 seconds ahead in steps of 0.05, so the opening is not part of what is measured. The
    // allocation count is read after that for the same reason.
    for (int i = 0; i < 1000; ++i) player.Advance(0.05f);
    const uint64_t before = allocations;
    for (auto _ : state) player.Advance(0.016f);
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(PiecesThatWait)->Unit(benchmark::kMicrosecond);

// ---- the server ----

struct Host : ChessServer::Host {
    void Send(ChessServer::Connection, ArenaPacketId, std::string) override {}
    Ptr<ChessServer::Company> LogIn(const String& teamId, const String&) override {
        return std::make_shared<ChessServer::Company>(ChessServer::Company{.teamId = teamId});
    }
    Ptr<ChessServer::Company> MakeRival(const ChessServer::Company&) override { return nullptr; }
};

/// A player's line that ends at the server itself.
struct Line : ChessNetClient {
    Line(ChessServer& server, ChessServer::Connection id) : server(server), id(id) {}
    bool IsVirtual() const override { return true; }
    void Connect(const String&, int32_t, Func<void(bool)>) override {}
    void Disconnect() override {}
    void Update(float) override {}
    void Send(ArenaPacketId packet, std::string message) override {
        // Adds 1 for each answer other than Ok. The request runs inside this call, on the caller's
        // thread, so its cost falls into the benchmark's timed part.
        refused += server.Receive(id, packet, message) != Arena::ResultCode::Ok;
    }
    ChessServer& server;
    ChessServer::Connection id;
    int refused = 0;
};

/// So many duels are played at once, a use here, a use there.
void UsesAtTheServer(benchmark::State& state) {
    const BattleContent rows;
    int64_t uses = 0, refused = 0;
    for (auto _ : state) {
        state.PauseTiming();
        // The server holds on to the host and the lines refer to the server, so they are declared
        // in this order and destroyed in reverse.
        Host host;
        ChessServer server(host, {}, 1);
        std::vector<std::unique_ptr<Line>> lines;
        std::vector<BoardDuel> duels;
        for (int32_t seed = 1; seed <= int32_t(state.range(0)); ++seed) {
            List<ChessGameTeam> teams = BoardTeams(seed);
            ChessServer::Company sides[2];
            for (int32_t side = 0; side < 2; ++side) {
                // Keeps team ids apart across tables: seed 1 gets KR|2 and KR|3, seed 2 gets KR|4
                // and KR|5. The connections below use the same numbers.
                sides[side].teamId = "KR|" + std::to_string(2 * seed + side);
                sides[side].pieces = teams[size_t(side)].gameActors;
                // Side 0 gets the ids 1 to 5 and side 1 gets 6 to 10, which is how a use is later
                // traced to its side.
                for (int32_t i = 0; i < 5; ++i)
                    teams[size_t(side)].gameActors[size_t(i)].id = 5 * side + i + 1;  // as the server counts them
            }
            const String game = server.SetTable(sides[0], sides[1], seed);
            for (int32_t side = 0; side < 2; ++side) {
                lines.push_back(std::make_unique<Line>(server, 2 * seed + side));
                lines.back()->RequestGameReady("duels", game, sides[side].teamId, "token");
            }
            // Built from the same seed and the renumbered teams, so the recorded uses name the
            // pieces by the ids given above.
            duels.emplace_back(seed, teams);
        }
        server.Advance(10);
        state.ResumeTiming();
        // Starting played at 1 lets the loop in; it ends after a round in which no duel had a use
        // left. With duels of 30 and 40 uses, rounds 30 to 39 serve only the second.
        for (size_t turn = 0, played = 1; played > 0; ++turn) {
            played = 0;
            for (size_t i = 0; i < duels.size(); ++i) {
                if (turn >= duels[i].uses.size()) continue;
                const ChessGameUseSkillRecord& use = duels[i].uses[turn];
                // Two lines belong to each duel, and ids above 5 are side 1: piece 7 of duel 3
                // speaks through lines[7].
                lines[2 * i + size_t(use.gameActorId > 5)]->RequestUseSkill(use);
                ++played;
            }
            uses += int64_t(played);
            server.Advance(0.033);
        }
        state.PauseTiming();
        for (const auto& line : lines) refused += line->refused;
        state.ResumeTiming();
    }
    if (refused > 0) state.SkipWithError("the server refuses what was played");
    // A rate turned over gives seconds per use: 8000 uses in 2 seconds show as 0.00025.
    state.counters["a use"] = benchmark::Counter(double(uses), benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(UsesAtTheServer)->ArgName("duels")->Arg(100)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
