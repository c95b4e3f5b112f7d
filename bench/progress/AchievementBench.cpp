/*
 * Measures what a batch of 80 achievement events costs while 3,000 achievements are registered.
 * The fixture puts its own achievement table into the global rules and applies the batch once
 * before any clock runs, so the timed calls update progress that exists already. The second
 * benchmark goes through the same rows once per event and only compares types, which gives the
 * first one a floor to be held against.
 */
#include <benchmark/benchmark.h>

#include <stdexcept>

#include "account/progress/AchievementProgressUpdater.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/record/Type.h"

using namespace game;

namespace {

using Updater = AchievementProgressUpdater;

/// 3,000 achievements of all kinds, spread over ten sets, and a player who has begun all of them.
struct LongPlayed {
    TeamSchema team;
    List<AchievementUpdater> won;

    LongPlayed() {
        const auto all = std::make_shared<AchievementBalanceData>();
        for (int set = 0; set < 10; ++set) {
            const auto data = std::make_shared<AchievementSetData>();
            data->type = 100 + set;
            for (int i = 0; i < 300; ++i) {
                const auto one = std::make_shared<AchievementData>();
                // Types run from 1 to 100 and come three times in a set. With i = 250 in set 2 the
                // type is 51 and the aid 2250; a set has fewer than 1,000 entries, so no two aids
                // meet.
                one->type = i % 100 + 1;
                one->aid = set * 1000 + i;
                one->cond = std::make_shared<AchievementCondData>();
                // Far above what one batch adds, so the goals stay open while it is repeated, and
                // still within a signed 32-bit number.
                one->cond->count = one->cond->level = one->cond->amount = one->cond->grade = 1000000000;
                data->AddAchievementData(one);
            }
            all->achievementSetDatas.push_back(data);
        }
        Dict<String, Ptr<void>> set;
        for (const String& name : BalanceManager::GetFileNames()) set.Add(name, RecordType::Find(name)->create());
        // Comes after the loop, so that the filled table is the one that stays under this name.
        set["AchievementBalanceData"] = all;
        String wrong;
        if (!BalanceManager::RegisterBalanceDatas(set, wrong)) throw std::runtime_error("the rules aren't accepted: " + wrong);

        // A battle with many kinds of monsters and heroes.
        for (int i = 0; i < 20; ++i)
            won.insert(won.end(), {Updater::CreateTotalMonsterKillCount(1), Updater::CreateMonsterKillCount(0, 1),
                                   Updater::CreateMonsterKillCountForActor(0, 0, 1), Updater::CreateMissionClearCountForActor(0, 0, 0)});
        // 20 rounds of four events make the 80.
        Updater::UpdateCmds(team, won, {.curServerTick = 1});
    }
    // The rules belong to the whole process; without this the next benchmark would begin with the
    // ones made here.
    ~LongPlayed() { BalanceManager::Reset(); }
};

void Count80EventsIn3000Achievements(benchmark::State& state) {
    LongPlayed player;
    for (auto _ : state) Updater::UpdateCmds(player.team, player.won, {.curServerTick = 1});
}
BENCHMARK(Count80EventsIn3000Achievements)->Unit(benchmark::kMicrosecond);

/// The least that 80 walks can take.
void LookAt3000Achievements80Times(benchmark::State& state) {
    LongPlayed player;
    // Fetched before the loop, so that getting the list isn't part of the time.
    const auto& rows = AchievementRows().GetCachedSortedAchievementDatas();
    for (auto _ : state)
        for (const AchievementUpdater& updater : player.won) {
            // The count is handed to DoNotOptimize, or the compiler could drop the walk.
            int32_t found = 0;
            for (const AchievementData* row : rows) found += row->type == int32_t(updater.reqType);
            benchmark::DoNotOptimize(found);
        }
}
BENCHMARK(LookAt3000Achievements80Times)->Unit(benchmark::kMicrosecond);

}  // namespace
