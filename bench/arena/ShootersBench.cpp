/*
 * Times what shooters cost a machine, for one whose shots split and one whose shots don't. One
 * benchmark plays frames of a raid that stays alive throughout; the other replays on a fresh
 * machine what another has told. Both put the number of shots in the label, so that times can be
 * compared against the work behind them.
 */
#include <benchmark/benchmark.h>

#include "arena/server/ActorInfo.h"
#include "tests/arena/Machine.h"
#include "tests/arena/SoloBattle.h"

namespace game {
namespace {

constexpr int32_t Archer = 3, ArchersSkill = 3011, Bevella = 20, Blades = 20011;  // whose shots split

/// A raid of four, all led by this machine, of whom one shoots. With Bevella a frame may cost a tenth more.
void RaidFrame(benchmark::State& state) {
    constexpr int32_t Boss = 10002, Level = 60;
    const BattleContent content;
    const auto shooter = int32_t(state.range(0));
    SoloBattle raid(shooter, Level, [](Arena::Virtual::Server& server) {
        RaidCardSchema card;
        card.type = card.degree = card.randSeed = 1;
        card.bossType = Boss;
        server.CreateGame(card, true, [](auto*) {});
        for (const int32_t race : {4, 6, 7}) {
            const auto hired = std::make_shared<ActorSchema>();
            hired->_id = "hired" + std::to_string(race);
            hired->teamId = "friend" + std::to_string(race);
            hired->race = race;
            hired->grade = 6;
            hired->level = Level;
            server.CurrentGame()->TakeIn(int32_t(TeamFlagType::Red), *Arena::Virtual::ActorInfo::Create(hired, "Friend"));
        }
    });
    const auto boss = [] { return ActorManager::Instance().FindActorByRaceType(Boss); };
    raid.Play(20, [&] { return SoloBattle::Line()->GameState() == Arena::GameState::Play && boss(); });
    // Nobody may fall, or later frames would have fewer fighters than earlier ones.
    for (const auto& actor : SoloBattle::Server().CurrentGame()->GetWorld().Actors()) actor->ChangeImmortal(true);
    SoloBattle::Hero()->AISystem().ChangeBehaviorTree("Hero_Arena_NonControllable");
    Stage::CurrentMode().SetAutoBattleMode(AutoBattleModeType::FullAuto);
    int shots = 0;
    SoloBattle::Hero()->Events().ProjectileFired.Add([&shots](IActor&, Projectile&) { ++shots; });
    // The condition is never true, so only the given time ends this call.
    for (auto _ : state) raid.Play(SoloBattle::Frame / 2, [] { return false; });
    state.SetLabel(std::to_string(shots) + " shots");
}
// The fixed number of iterations gives both shooters equally many frames, so their shot counts can
// be compared.
BENCHMARK(RaidFrame)->Arg(Archer)->Arg(Bevella)->ArgName("shooter")->Iterations(3000)->Unit(benchmark::kMicrosecond);

/// Eight seconds with three skills of a shooter whom another machine leads.
void ShotsFromElsewhere(benchmark::State& state) {
    const BattleContent content;
    const auto shooter = int32_t(state.range(0)), skill = shooter == Bevella ? Blades : ArchersSkill;
    // Shoots once, outside the timed loop. Its record then feeds each new machine, whose making is
    // timed too.
    Machine there(true);
    there.Shoot(shooter, skill, {});
    size_t shots = 0;
    for (auto _ : state) {
        Machine here(false);
        shots = here.Shoot(shooter, skill, there.told).size();
    }
    state.SetLabel(std::to_string(shots) + " shots");
}
BENCHMARK(ShotsFromElsewhere)->Arg(Archer)->Arg(Bevella)->ArgName("shooter")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
