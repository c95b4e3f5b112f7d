/*
 * Plays seeded duels through ChessBattlePlayer and compares what is left on the board at different
 * frame times. Show spawns the bodies, hands over a duel that has either run to its end or not
 * been run yet, advances until a winner is told, and writes the outcome down as one string. The
 * test takes the string of the finished duel as its measure and expects the step-by-step showings
 * to give the same.
 */
#include "chess/show/ChessBattlePlayer.h"
#include "tests/chess/BoardDuel.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

/// Duels on a board without figures: whatever is missing holds nothing up.
class ChessShow : public GameFixture {
protected:
    /// What is left on the board. `dt` 0: the duel is there at once, as after a broken line.
    std::string Show(int32_t seed, float dt) {
        ChessBattlePlayer& player = ChessBattlePlayer::Create(app.GetWorld());
        player.SetMyClientId(1);
        int32_t winner = 0;
        player.BattleDoneEvent.Add([&winner](int32_t clientId) { winner = clientId; });
        for (const ChessGameTeam& team : BoardTeams(seed))
            for (size_t i = 0; i < team.gameActors.size(); ++i) {
                const ChessGameActor& piece = team.gameActors[i];
                player.SpawnBody(piece.id, team.clientId, int32_t(i), piece.race, piece.level, piece.attr, i == 0);
            }
        BoardDuel duel(seed);
        if (dt == 0) duel.Run();
        // Counted before the board is handed over, as duel.world can't be asked afterwards. After
        // Run it covers the whole duel.
        const int32_t jump = int32_t(duel.world->Events().size());
        player.SetupWorld(std::move(duel.world), jump);
        player.Play();
        // The bound ends a showing that never tells a winner: 400,000 steps of 1/144 are about
        // 2,778 seconds of play. The string then begins with "winner 0", which the test looks for.
        for (int i = 0; i < 400'000 && winner == 0; ++i) player.Advance(dt == 0 ? 0.05f : dt);

        std::string shown = "winner " + std::to_string(winner) + ", kills " + std::to_string(player.KillCount());
        for (const auto& body : player.Bodies()) {
            shown += " | " + std::to_string(body->Hp);
            const ChessBattleActor* actor = player.World()->FindBattleActorById(body->BattleActorId);
            if (actor && actor->Hp() != body->Hp) shown += " in place of " + std::to_string(actor->Hp());
            for (const auto& effect : body->EffectCtxs()) shown += " +" + std::to_string(effect.id);
        }
        player.Object().Destroy();
        Frames(1);
        return shown;
    }
};

TEST_F(ChessShow, EndsAsTheDuelDidAtAnySpeed) {
    const GameData data = GameData::World();
    for (int32_t seed = 1; seed <= 40; ++seed) {
        const std::string atOnce = Show(seed, 0);
        EXPECT_EQ(atOnce.find("in place of"), atOnce.npos) << seed << ": " << atOnce;
        EXPECT_EQ(atOnce.find("winner 0"), atOnce.npos) << seed;
        EXPECT_EQ(Show(seed, 1 / 20.0f), atOnce) << seed;
        if (seed <= 8) EXPECT_EQ(Show(seed, 1 / 144.0f), atOnce) << seed;
    }
}

}  // namespace
}  // namespace game
