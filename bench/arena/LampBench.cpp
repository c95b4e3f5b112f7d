/*
 * Measures long stretches of the running game: a battle with and without fog, the heap use of a
 * battle at rest, and the opening of a popup. The first steps a SoloBattle by itself and stops the
 * timer around its set-up; the others hand the benchmark's state to Visits and go through that.
 * RestOver serves two benchmarks, which differ in the battle's script and the panel's name. Each
 * runs for a single iteration, since one turn is already a whole visit or battle.
 */
#include <benchmark/benchmark.h>

#include "account/item/ItemSchemaUtil.h"
#include "battle/rules/fog/FogOfWar.h"
#include "bench/startup/Visits.h"
#include "core/TimeController.h"
#include "data/GameType.h"
#include "data/ItemTypeUtil.h"
#include "engine/app/Application.h"
#include "screens/social/Emoticons.h"
#include "tests/arena/SoloBattle.h"

namespace game {
namespace {

/// Ten minutes at the Ring of Lamps, by six minds and without a picture, and the same where no fog lies.
void PlayForTheLamp(benchmark::State& state) {
    constexpr float Longest = 600;
    const BattleContent content;
    float points = 0;
    for (auto _ : state) {
        state.PauseTiming();
        SoloBattle battle(1, 30, [](Arena::Virtual::Server& server) {
            server.CreateGame(GameType::Make(GameCategoryType::Dominion, 2, 0), true, false, Empty, [](auto*) {});
        });
        // Play tells whether the condition came true in time. The steps below need a running game
        // with a hero in it, so a failed start throws instead of giving a meaningless time.
        if (!battle.Play(20, [] { return SoloBattle::Line()->GameState() == Arena::GameState::Play && SoloBattle::Hero(); }))
            throw std::runtime_error("the game didn't begin");
        dynamic_cast<GameMode_Arena&>(Stage::CurrentMode()).playsItself = true;
        // Argument 0 is the run without fog. The projector is looked for first, as there may be
        // none.
        if (state.range(0) == 0 && FogOfWar::FogProjector::Instance()) FogOfWar::FogProjector::Instance()->Object().Destroy();
        state.ResumeTiming();
        battle.Play(Longest, [] { return SoloBattle::Result() != BattleResult::None; });
        // Reading the scores isn't timed, but the timer has to run again before the loop turns.
        state.PauseTiming();
        const auto& world = SoloBattle::Server().CurrentGame()->GetWorld();
        points = world.GetScore(1) + world.GetScore(2);
        state.ResumeTiming();
    }
    state.counters["points"] = points;
}
BENCHMARK(PlayForTheLamp)->ArgName("fog")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kMillisecond);

/// What a thousand frames take from the heap while a battle stands still, with its panel over it and without.
void RestOver(benchmark::State& state, const char* battle, const char* panel) {
    constexpr int Frames = 1000;
    for (auto _ : state) {
        Visits visits(state);
        visits.Play(battle);
        // Frames go on while this layer's time stands still, so the heap use counted is that of a
        // battle in which nothing moves. The controller is shared, so the scale goes back to 1 at
        // the end.
        TimeController::Instance().SetTimeScale(TimeLayerType::Dev, 0);
        visits.DrawOneOf(1'000'000);
        const auto rest = [&](const char* what) {
            visits.ComeToRest(what);
            const uint64_t before = allocations;
            for (int i = 0; i < Frames; ++i) visits.Frame();
            // The sum of all 1,000 frames: 3,000 would mean three allocations in each.
            visits.Tell(what, "allocations", double(allocations - before));
        };
        rest("with the panel");
        // Hidden in the same battle, after the first count, so that the two counts differ by the
        // panel. The name has to be one in the world, which is why the scripts below wait for that
        // very panel.
        Application::Instance()->GetWorld().FindObject(panel)->SetActive(false);
        rest("without it");
        TimeController::Instance().SetTimeScale(TimeLayerType::Dev, 1);
    }
}
void RestOverTheRing(benchmark::State& state) { RestOver(state, "lamps 1\nwait UIBattleDominion 60\nsleep 12", "UIBattleDominion"); }
BENCHMARK(RestOverTheRing)->Iterations(1)->Unit(benchmark::kSecond);
void RestOverADuel(benchmark::State& state) { RestOver(state, "duel 1\nwait UIBattleDuel 60\nsleep 12", "UIBattleDuel"); }
BENCHMARK(RestOverADuel)->Iterations(1)->Unit(benchmark::kSecond);

/// How long one waits for all pictures to choose from, and for a popup that has none.
void ChooseAnEmoticon(benchmark::State& state) {
    for (auto _ : state) {
        Visits visits(state);
        TeamSchema& team = Team();
        // Whatever emoticons the team has go first, so the first opening finds none; the second
        // gets one of each type there is.
        std::erase_if(team.items, [](const auto& item) { return ItemTypeUtil::IsEmoticon(item->type); });
        const auto open = [&](const char* what) {
            visits.GoHome();
            visits.See(what, [] { UIEmoticonSelectionPopup::Show(); }, "sleep 1");
        };
        open("no emoticons");
        for (const auto& [type, data] : ItemRows().itemDataMap)
            if (ItemTypeUtil::IsEmoticon(type)) team.AddItem(ItemSchemaUtil::CreateMaterial(type, 1));
        open("all emoticons");
    }
}
BENCHMARK(ChooseAnEmoticon)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
