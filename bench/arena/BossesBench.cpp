#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <functional>

#include "account/hero/ActorSchemaUtil.h"
#include "arena/solo/Server.h"
#include "bench/arena/LiveFight.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/FairFight.h"

namespace game {
namespace {

constexpr int32_t Guard = 4, Healer = 6, Archer = 3, Mage = 7;

int32_t PowerOf(const std::vector<Ptr<ActorSchema>>& heroes) {
    int32_t power = 0;
    for (const auto& hero : heroes) power += ActorSchemaUtil::CalcBattlePower(*hero, 0, 15);
    return power;
}

/// The strongest of the company that comes nearest to that power, of those that LiveFirstDays has kept in COMPANIES=FOLDER; nobody without
/// one. Their levels make up for the rest.
std::vector<Ptr<ActorSchema>> StrongestOf(int32_t power, int32_t heroes) {
    std::vector<Ptr<ActorSchema>> best;
    const char* folder = std::getenv("COMPANIES");
    for (const auto& file : folder ? std::filesystem::directory_iterator(folder) : std::filesystem::directory_iterator()) {
        const Ptr<const Json> kept = Json::Load(file.path().c_str());
        TeamSchema company;
        if (!kept) continue;
        ReadJson(*kept, TeamSchema::Type, &company);
        FairFight::Dress(company);
        std::ranges::sort(company.actors, std::greater(), [](const auto& hero) { return PowerOf({hero}); });
        if (std::ssize(company.actors) < heroes) continue;
        const std::vector<Ptr<ActorSchema>> strongest(company.actors.begin(), company.actors.begin() + heroes);
        if (best.empty() || std::abs(PowerOf(strongest) - power) < std::abs(PowerOf(best) - power)) best = strongest;
    }
    std::vector<int32_t> levels;
    for (const auto& hero : best) levels.push_back(hero->level);
    float least = 0.1f, most = 10;
    for (int halving = 0; halving < 12 && !best.empty(); ++halving) {
        const float middle = (least + most) / 2;
        for (size_t i = 0; i < best.size(); ++i) best[i]->level = std::max(1, int32_t(std::lround(float(levels[i]) * middle)));
        (PowerOf(best) < power ? least : most) = middle;
    }
    return best;
}

/// As strong as that together, of all kinds.
std::vector<Ptr<ActorSchema>> CompanyOf(int32_t power, int32_t heroes) {
    std::vector<Ptr<ActorSchema>> company = StrongestOf(power, heroes);
    const bool isKept = !company.empty();
    for (int32_t i = 0; !isKept && i < heroes; ++i)
        company.push_back(LiveFight::HeroOf(std::array{Guard, Healer, Archer, Mage}[size_t(i) % 4], power / heroes));
    return company;
}

/// PLAYS=10 of each, by heroes with POWER=0.7 of what is asked for, raids by HEROES=2 in place of four; of companies that have walked the
/// road with COMPANIES=FOLDER.
const int32_t Tries = std::getenv("PLAYS") ? std::atoi(std::getenv("PLAYS")) : 3;
const int32_t Raiders = std::getenv("HEROES") ? std::atoi(std::getenv("HEROES")) : 4;
const double Share = std::getenv("POWER") ? std::atof(std::getenv("POWER")) : 1;
std::string Told(const std::string& whom, const LiveFight& outcome) {
    return " " + whom + ": " + std::to_string(outcome.won) + " of " + std::to_string(Tries) + " won, " +
           std::to_string(int(outcome.seconds) / Tries) + " s, " + std::to_string(outcome.fell) + " fell;";
}

/// Every boss of a raid's step, by heroes who are together as strong as the room asks. How rows are weighed.
void FightRaids(benchmark::State& state) {
    const BattleContent content;
    const RaidCardData& raid = *ArenaRows().raidCards.front();
    const RaidCardDegreeData& degree = *raid.GetDegreeData(int32_t(state.range(0)));
    std::string told;
    for (auto _ : state)
        for (const auto& boss : degree.bossSet) {
            RaidCardSchema card;
            card.type = raid.type;
            card.degree = degree.degree;
            card.bossType = boss->raceType;
            LiveFight outcome;
            for (card.randSeed = 1; card.randSeed <= Tries; ++card.randSeed)
                outcome.Raid(CompanyOf(int32_t(degree.suggestedBattlePower * Share), Raiders), 1, card.randSeed,
                             [&card](auto& server) { server.CreateGame(card, true, [](auto*) {}); });
            told += Told(std::to_string(card.bossType), outcome);
        }
    state.SetLabel(told);
}
BENCHMARK(FightRaids)->DenseRange(1, 12)->ArgName("step")->Iterations(1)->Unit(benchmark::kSecond);

/// A season's great boss, by eight heroes, and by two alone, who are together as strong as the room asks.
void FightGreatBosses(benchmark::State& state) {
    const BattleContent content;
    const int32_t game = GameType::Make(GameCategoryType::WorldBoss, int32_t(state.range(0)), int32_t(state.range(1)));
    const int32_t asked = ArenaRows().CalcSuggestedBattlePower(game, -1, false);
    std::string told;
    for (auto _ : state)
        for (const int32_t heroes : {8, 2}) {
            LiveFight outcome;
            for (int32_t seed = 1; seed <= Tries; ++seed) {
                outcome.Raid(CompanyOf(int32_t(asked * Share), heroes), 2, seed,
                             [game](auto& server) { server._CreateGame(game, true, false, 0, -1, -1, Empty); });
            }
            told += Told(std::to_string(heroes) + " heroes", outcome);
        }
    state.SetLabel("asked " + std::to_string(asked) + ";" + told);
}
BENCHMARK(FightGreatBosses)
    ->ArgNames({"season", "difficulty"})
    ->ArgsProduct({{1, 2}, {1, 2, 3, 4, 5, 6, 7, 8, 9}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
