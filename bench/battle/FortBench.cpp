/*
 * Lets companies attack the fort of the neighbour before them in the list and counts how many
 * rooms they take. FortOf places the defenders, the runner opens the battle, and then the
 * attackers' first four heroes replace those whom the runner brought. The next four wait in the
 * Session's team. The loop starts each room's fight itself whenever the mode pauses between rooms.
 */
#include <benchmark/benchmark.h>

#include <array>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/fort/GameMode_GuildWarOffense.h"
#include "battle/rules/stage/Stage.h"
#include "data/TeamRecords.h"
#include "sandbox/Neighbours.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

/// Three heroes in each room.
Ptr<GuildWarFortressSchema> FortOf(const Ptr<TeamSchema>& company) {
    // At most four rooms' worth; a smaller company leaves the last places empty.
    constexpr size_t Heroes = 12;
    const auto fort = std::make_shared<GuildWarFortressSchema>();
    fort->season = 1;
    fort->team = company;
    for (size_t i = 0; i < std::min(Heroes, company->actors.size()); ++i) {
        // Three abreast at x = -3, 0 and 3, each room 20 further back. Hero 4 stands at x = 0, z =
        // -26.
        fort->heroLocations.push_back(std::make_shared<GuildWarFortressHeroLocationSchema>());
        *fort->heroLocations.back() = {company->actors[i]->_id, float(i % 3) * 3 - 3, -6 - float(i / 3) * 20};
    }
    return fort;
}

/// Companies go through the forts of those next to them in strength: four heroes, and four more who may come in. The label says how often
/// how many rooms were taken: two or three should be usual.
void AttackNeighbours(benchmark::State& state) {
    constexpr size_t Apart = 10, Fight = 4, Wait = 4;
    constexpr float Patience = 400;
    const BattleContent content;
    // By rooms taken, from 0 to 4.
    std::array<int, 5> taken{};
    for (auto _ : state)
        for (size_t who = 0; who + 1 < Neighbours::All().size(); who += Apart)
            for (int32_t seed = 1; seed <= 5; ++seed) {
                // New for each seed, so no battle inherits the state of the last one. Company who
                // defends and who + 1 attacks.
                const auto attack = std::make_shared<GuildWarBattle>();
                attack->fortress = FortOf(Neighbours::All()[who]);
                const Ptr<BattleViewParam> param = GuildWarBattle::ParamOf(attack);
                param->battleSeed = seed;
                BattleRunner battle(param, "House_Fort", 1);
                // Valid only once the runner has been made, and only for this kind of battle.
                auto& mode = *Stage::CurrentMode().As<GameMode_GuildWarOffense>();
                const List<Ptr<ActorSchema>>& own = Neighbours::All()[who + 1]->actors;
                // A copy, so the loop below goes through the heroes who were there at first while
                // ChangeHero exchanges them.
                const auto strangers = Stage::PlayerGroup()->Actors();
                for (size_t i = 0; i < std::min(Fight, strangers.size()); ++i) mode.ChangeHero(strangers[i]->Parameter().ActorId(), own[i]);
                const auto team = std::make_shared<TeamSchema>();
                // Takes numbers 4 to 7, so an attacking company needs at least eight heroes.
                for (size_t i = Fight; i < Fight + Wait; ++i) team->actors.push_back(own[i]);
                Session::Instance().Init(team);
                while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) {
                    // StartBattle follows only when PrepareBattle agrees; until then the battle
                    // just steps on.
                    if (mode.IsInIntermission() && mode.PrepareBattle()) mode.StartBattle();
                    battle.Step();
                }
                // Counts also when Patience has run out. More than four cleared areas would land
                // in the last slot.
                ++taken[std::min(mode.AreaClearTimes().size(), taken.size() - 1)];
            }
    std::string label;
    for (size_t rooms = 0; rooms < taken.size(); ++rooms) label += std::to_string(rooms) + " rooms: " + std::to_string(taken[rooms]) + "  ";
    state.SetLabel(label);
}
BENCHMARK(AttackNeighbours)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
