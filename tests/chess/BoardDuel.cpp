/*
 * Makes a repeatable duel out of a seed. The constructor plays a first world to its end, with the
 * computer choosing for both sides, and reserves each choice in that world and in a second one.
 * Run then takes the second world through in one go.
 */
#include "tests/chess/BoardDuel.h"

#include "chess/battle/ChessBattleSkillSelector.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"

namespace game {

List<ChessGameTeam> BoardTeams(int32_t seed) {
    MersenneTwister draw(seed);
    List<ChessGameTeam> teams = Empty;
    for (int32_t side = 1; side <= 2; ++side) {
        List<Ptr<ChessRaceData>> races = ChessRows().raceDatas;
        Shuffle(draw, races);
        ChessGameTeam team{side};
        // Actor ids are 10 to 14 for side 1 and 20 to 24 for side 2, so they never meet. The rows
        // must hold at least five races.
        for (int32_t i = 0; i < 5; ++i)
            team.gameActors.push_back({side * 10 + i, races[size_t(i)]->race, 1 + draw.Next(9), races[size_t(i)]->attr});
        teams.push_back(std::move(team));
    }
    return teams;
}

BoardDuel::BoardDuel(int32_t seed, const List<ChessGameTeam>& teams) {
    const auto chosen = BuildChessWorld(seed, teams);
    world = BuildChessWorld(seed, teams);
    for (auto result = chosen->Advance(); result != ChessBattleWorld::AdvanceResult::Done; result = chosen->Advance()) {
        if (result != ChessBattleWorld::AdvanceResult::WaitUseSkill) continue;
        const ChessBattleActor& actor = *chosen->FindBattleActorById(chosen->ActorIdInTurn());
        const auto choice = ChessBattleSkillSelector::SelectSkill(*chosen, *chosen->FindBattleActorById(actor.Id()));
        ChessGameUseSkillRecord& use = uses.emplace_back(ChessGameUseSkillRecord{actor.ExternalId(), actor.Turn(), choice.skillType});
        // The choice names targets by the world's own ids, while the record wants external ones.
        for (const int32_t id : choice.targetIds) use.targetGameActorIds.push_back(chosen->FindBattleActorById(id)->ExternalId());
        ReserveUse(*chosen, use);
        ReserveUse(*world, use);
    }
}
void BoardDuel::Run() const {
    // A turn without a reserved use would end this loop as well, because waiting isn't Processing.
    while (world->Advance() == ChessBattleWorld::AdvanceResult::Processing) {
    }
}

}  // namespace game
