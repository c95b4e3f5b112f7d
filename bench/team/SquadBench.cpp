/*
 * Measures squad work in two ways: SquadEditor alone fills a squad from a made-up team held by the
 * session, and then a whole squad screen, driven through Visits, loses a member and gets one
 * again. The second reads processor time around single calls, since frames have to run between
 * them, and reports averages of its own beside the cost of making one figure.
 */
#include <benchmark/benchmark.h>

#include "account/team/Session.h"
#include "bench/startup/Visits.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/text/Format.h"
#include "screens/team/SquadView.h"
#include "showcase/ViewBackgroundManager.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// A squad filled with the strongest four of 300 heroes.
void FillSquadFrom300Heroes(benchmark::State& state) {
    const BattleContent content;
    const auto team = std::make_shared<TeamSchema>();
    for (int i = 0; i < 300; ++i) {
        const auto hero = std::make_shared<ActorSchema>();
        // The remainders spread the heroes over the ranges: i = 0 gives ID 1 with race, grade and
        // level 1, and i = 299 gives ID 300 with race 12, grade 6 and level 50.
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
    // Read before End, while the editor still holds the squad of the last fill.
    state.counters["heroes"] = double(editor.CurrentSquad()->GetActorNum());
    editor.End();
    Session::End();
}
BENCHMARK(FillSquadFrom300Heroes)->Unit(benchmark::kMillisecond);

/// One of the squad stays here and somebody takes his place, beside one more figure on that stage.
void ReplaceOneHero(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        const auto param = std::make_shared<SquadViewParam>();
        player.See("squad", ViewType::SquadView, param);
        // The cast to a reference throws std::bad_cast if another screen is the current one.
        auto& view = dynamic_cast<SquadView&>(*ViewLoader::Instance().CurrentView());
        constexpr int Times = 20;
        double replaced = 0, made = 0;
        for (int i = 0; i < Times; ++i) {
            view.OnRemoveSelectedSquadActor();
            player.Frame();
            double start = ProcessorSeconds();
            view.SetAutoAssignSquad();
            replaced += ProcessorSeconds() - start;
            player.Frame();
            const Ptr<ActorSchema> hero = Team().actors[0];
            start = ProcessorSeconds();
            const Character* figure =
                ViewBackgroundManager::Instance().CreateActor(0, hero, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
            made += ProcessorSeconds() - start;
            // Gone again in each round, so that the figures do not pile up over the 20 rounds.
            ViewBackgroundManager::Instance().DestroyActor(figure);
            player.Frame();
        }
        player.Tell("squad", "ms to replace one hero", replaced * 1000 / Times);
        player.Tell("squad", "ms to make one figure", made * 1000 / Times);
    }
}
// One iteration is enough, because the body repeats the change 20 times and divides by that.
BENCHMARK(ReplaceOneHero)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
