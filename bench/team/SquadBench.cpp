#include <benchmark/benchmark.h>

#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "engine/text/Format.h"
#include "screens/team/SquadEditor.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// A squad filled with the strongest four of 300 heroes.
void FillSquadFrom300Heroes(benchmark::State& state) {
    const BattleContent content;
    const auto team = std::make_shared<TeamSchema>();
    for (int i = 0; i < 300; ++i) {
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = Format("{0}", i + 1);
        hero->race = 1 + i % 12;
        hero->grade = 1 + i % 6;
        hero->level = 1 + i % 50;
        team->actors.push_back(hero);
    }
    Session::Instance().Init(team);
    SquadViewParam param;
    SquadEditor editor;
    editor.Begin(param, SquadEditor::Rules::Squad);
    for (auto _ : state) benchmark::DoNotOptimize(editor.SetAutoAssignSquad());
    state.counters["heroes"] = double(editor.CurrentSquad()->GetActorNum());
    editor.End();
    Session::End();
}
BENCHMARK(FillSquadFrom300Heroes)->Unit(benchmark::kMillisecond);

}  // namespace
