/*
 * Times how lists for the screens are gathered, filtered and ordered: running events,
 * achievements, and squads for expeditions. Every benchmark first builds a WellKnown, which loads
 * the content and begins a session with a large team, and keeps it alive while the loop runs.
 * Costly work has a plainer partner, such as gathering without sorting or the squads' power alone,
 * and the difference between the two shows what the rest costs.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "account/adventure/ExpeditionUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "screens/event/UnifiedEvents.h"
#include "screens/progress/UIAchievementInfo.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// A company with 50 heroes, who stand in a squad for every everyday mission and three for every guest, and know all ways.
struct WellKnown {
    // Stands first because members are built in this order and destroyed in reverse: it exists
    // before the constructor's body asks for StageRows() and outlives the team.
    BattleContent content;
    std::shared_ptr<TeamSchema> team = std::make_shared<TeamSchema>();
    // One moment for all iterations, so that each asks about the same events and expeditions.
    int64_t now = Now();

    WellKnown() {
        team->_id = "1";
        for (int i = 0; i < 50; ++i) {
            const auto hero = std::make_shared<ActorSchema>();
            hero->_id = Format("{0}", i + 1);
            hero->race = 1 + i % 12;
            hero->grade = 6;
            hero->level = 50;
            team->actors.push_back(hero);
        }
        Session::Instance().Init(team);
        int next = 0;
        for (const MissionData* mission : StageRows().GetAllMissionDatas()) {
            // As many degrees as the mission has lists of stages, so the highest one is reached.
            team->GetMission(mission->missionType)->degree = int32_t(mission->stageIdsByDegree.size());
            for (int i = 0; i < (mission->useMultiSquad ? mission->maxBattleCnt : 1); ++i) {
                const auto squad = std::make_shared<SquadSchema>();
                // Missions with several squads have ten indices each: squad 2 of mission type 3
                // gets the beginning + 32. With more than ten battles a mission would reach into
                // the indices of the next type.
                squad->idx = mission->useMultiSquad ? SquadSchema::MissionMultiSqudIdx_Begin + mission->missionType * 10 + i
                                                    : SquadSchema::MissionSquadIdx_Begin + mission->missionType;
                for (int place = 0; place < 4; ++place) {
                    const auto slot = std::make_shared<SquadSlotSchema>();
                    // The counter runs on through all squads, so heroes are dealt in turn and
                    // stand in many of them. The thirteenth squad gets the heroes at 48, 49, 0 and
                    // 1.
                    slot->actorId = team->actors[size_t(next++ % 50)]->_id;
                    squad->slots.push_back(slot);
                }
                team->AddSquad(squad);
            }
        }
    }
    ~WellKnown() { Session::End(); }
};

void GatherAndSortEvents(benchmark::State& state) {
    const WellKnown company;
    size_t count = 0;
    for (auto _ : state) {
        // Gathered anew each time, since Sort works in place and would otherwise meet a list that
        // is in order already.
        UnifiedEvents events = UnifiedEventKind::Running(company.now);
        UnifiedEventKind::Sort(events);
        count = events.size();
    }
    state.counters["events"] = double(count);
}
BENCHMARK(GatherAndSortEvents)->Unit(benchmark::kMicrosecond);
/// The same without an order.
void GatherEvents(benchmark::State& state) {
    const WellKnown company;
    for (auto _ : state) benchmark::DoNotOptimize(UnifiedEventKind::Running(company.now));
}
BENCHMARK(GatherEvents)->Unit(benchmark::kMicrosecond);

// Makes one source for each achievement in the loaded tables. Both callers have a WellKnown by
// then, and call this outside their timed loops.
AchievementSources AllDeeds() {
    AchievementSources sources = Empty;
    for (const auto& set : AchievementRows().achievementSetDatas)
        for (const auto& data : set->achievementDatas) sources.push_back(UIAchievementInfoSource::OfTeam(*data));
    return sources;
}
void FilterAndSortDeeds(benchmark::State& state) {
    const WellKnown company;
    const AchievementSources all = AllDeeds();
    for (auto _ : state) {
        // The filter starts from the untouched full list in every iteration, so the sorter never
        // gets its own result back.
        AchievementSources shown = UIAchievementListFilter::DefaultFilter(all);
        UIAchievementListSorter::AchievementDefaultSorter(shown);
        benchmark::DoNotOptimize(shown);
    }
    state.counters["deeds"] = double(all.size());
}
BENCHMARK(FilterAndSortDeeds)->Unit(benchmark::kMicrosecond);
/// The same number of plain numbers.
void SortAsManyNumbers(benchmark::State& state) {
    const WellKnown company;
    std::vector<int64_t> numbers;
    // Scatters the numbers, so that the sort has work to do: 1, 2 and 3 become 7919, 5831 and
    // 3743.
    for (const auto& source : AllDeeds()) numbers.push_back(source->achievement * 7919 % 10007);
    for (auto _ : state) {
        // The copy is part of the time; sorting in place would leave later iterations an ordered
        // list.
        std::vector<int64_t> sorted = numbers;
        std::ranges::sort(sorted);
        benchmark::DoNotOptimize(sorted);
    }
}
BENCHMARK(SortAsManyNumbers)->Unit(benchmark::kMicrosecond);

void ListSquadsForTheRoad(benchmark::State& state) {
    WellKnown company;
    // One iteration covers both types, so the time is their sum.
    for (auto _ : state)
        for (const auto type : {ExpeditionType::NormalMission, ExpeditionType::AdventMission})
            benchmark::DoNotOptimize(ExpeditionUtil::FindExpeditions(*company.team, type, company.now));
    state.counters["squads"] = double(company.team->squads.size());
}
BENCHMARK(ListSquadsForTheRoad)->Unit(benchmark::kMillisecond);
/// Only how strong they are.
void PowerOfTheirSquads(benchmark::State& state) {
    const WellKnown company;
    for (auto _ : state)
        for (const auto& squad : company.team->squads) benchmark::DoNotOptimize(company.team->CalcSquadBattlePower(squad->idx));
}
BENCHMARK(PowerOfTheirSquads)->Unit(benchmark::kMillisecond);

}  // namespace
