#include <benchmark/benchmark.h>

#include "battle/rules/stage/GameMode.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// Places differ little; what matters is that one has a layout for the mode.
const char* GroundFor(const StageData& stage) {
    switch (GameModeType(stage.stageType)) {
        case GameModeType::Escort:
            return "Fields";
        case GameModeType::Defense:
            return "Gate";
        case GameModeType::Survival:
            return "Stage";
        default:
            return "Yard";
    }
}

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
        for (const auto& [id, stage] : BalanceManager::GetStageBalanceData()->stageDataMap) {
            if (id < state.range(0) || id > state.range(1) || stage->enemies.empty() ||
                !GameModeUtility::HasRules(GameModeType(stage->stageType)))
                continue;
            const auto& level = stage->enemies.front()->level;
            ++fought;
            for (int seed = 1; seed <= Tries; ++seed) {
                BattleRunner battle(id, seed, GroundFor(*stage), level ? std::max(1, level->x) : 1);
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

}  // namespace
