#include <benchmark/benchmark.h>

#include "battle/rules/stage/GameMode.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/FairFight.h"
#include "tests/battle/ManorBattles.h"

using namespace game;

namespace {

/// Every stage of a range of numbers, by heroes of its enemies' level who are as strong as players are advised to be. A lost one is tried
/// again, as players do. The label names those that needed it, and those won in no time. How rows are weighed. POWER=0.7 takes that share
/// of the advised strength: who wins with much less was advised badly.
void FightStages(benchmark::State& state) {
    constexpr float Patience = 400, NoTime = 10;
    constexpr int Tries = 5;
    const BattleContent content;
    const char* power = std::getenv("POWER");
    const float share = power ? std::strtof(power, nullptr) : 1;
    int won = 0, fought = 0;
    std::string odd;
    for (auto _ : state)
        for (const auto& [id, stage] : StageRows().stageDataMap) {
            if (id < state.range(0) || id > state.range(1) || stage->enemies.empty() ||
                !GameModeUtility::HasRules(GameModeType(stage->stageType)))
                continue;
            const auto& level = stage->enemies.front()->level;
            ++fought;
            for (int seed = 1; seed <= Tries; ++seed) {
                BattleRunner battle(id, seed, FairFight::GroundFor(*stage), level ? std::max(1, level->x) : 1);
                battle.EquipAsAdvised(share);
                while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) battle.Step();
                const std::string time = std::to_string(int(battle.Seconds())) + " s";
                if (battle.Result() == BattleResult::GameClear) {
                    ++won;
                    if (seed > 1) odd += " " + std::to_string(id) + " won at try " + std::to_string(seed) + ",";
                    else if (battle.Seconds() < NoTime) odd += " " + std::to_string(id) + " won in " + time + ",";
                    break;
                }
                if (seed == Tries) odd += " " + std::to_string(id) + " always lost, after " + time + ",";
            }
        }
    state.SetLabel(std::to_string(won) + " of " + std::to_string(fought) + " won;" + odd);
}
BENCHMARK(FightStages)
    ->ArgNames({"from", "to"})
    ->Args({101000, 106999})
    ->Args({300000, 300049})
    ->Args({300050, 319999})
    ->Args({1000000, 99999999})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

/// Each manor's door, with one tower, by four who are as strong as players are advised to be: how many of ten tries hold it, and how much
/// of the manor's life is left. COMPANIES=FOLDER and POWER=0.7 as in PlayByHand. At the advised power half of them to all are held.
void HoldManors(benchmark::State& state) {
    constexpr float Patience = 600;
    constexpr int Tries = 10;
    const BattleContent content;
    const char* power = std::getenv("POWER");
    const float share = power ? std::strtof(power, nullptr) : 1;
    std::string told, wrong;
    for (auto _ : state)
        for (const auto& manor : ManorDefenseRows().manors)
            for (const auto& degree : manor->degrees) {
                const StageData& stage = *StageRows().FindStageData(degree->stageId);
                const auto wanted = int32_t(float(FairFight::AdvisedPower(stage)) * share);
                int held = 0, left = 0;
                for (int seed = 1; seed <= Tries; ++seed) {
                    const int32_t level = FairFight::BringCompany(wanted) ? -1 : stage.baseEnemyLevelForSuggestedBP;
                    BattleRunner battle(HoldManor(manor->type, degree->degree, {{1, -2.5f, -1.5f, 270}}, seed), manor->levelName.c_str(),
                                        level);
                    battle.Equip(wanted);
                    while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) battle.Step();
                    held += battle.Result() == BattleResult::GameClear;
                    left += 100 * Stage::Instance()->Mode().Life() / Stage::Instance()->Mode().MaxLife();
                }
                const std::string name = std::to_string(stage.stageId);
                told +=
                    " " + name + " (" + std::to_string(wanted) + "): " + std::to_string(held) + ", " + std::to_string(left / Tries) + "%;";
                if (share == 1 && held * 2 < Tries) wrong += " " + name;
            }
    state.SetLabel(told);
    if (!wrong.empty()) state.SkipWithError(("seldom held:" + wrong + ";" + told).c_str());
}
BENCHMARK(HoldManors)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
