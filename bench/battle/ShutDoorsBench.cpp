#include <benchmark/benchmark.h>

#include <unistd.h>

#include <chrono>
#include <filesystem>

#include "account/hero/ActorPower.h"
#include "account/team/Session.h"
#include "account/team/TeamGenerator.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/survival/GameMode_SurvivalPvp.h"
#include "data/PvpRecords.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Battles.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Strangers.h"
#include "screens/pvp/SurvivalPvpRun.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/KeptRun.h"

using namespace game;

namespace {

using namespace GameRequest;

/// A company at the stand-in servers, which send those behind the doors whom a player would meet there.
class ServedCompany {
public:
    ServedCompany(int32_t level, size_t owned, size_t inRing) : inRing(inRing) {
        std::filesystem::remove_all(folder);
        servers = std::make_unique<Sandbox>(Sandbox::Options{.state = folder.string()});
        id = Ask<LoginTeam>({1, "doors", "secret", "", "Doors"})->team->_id;
        team = KeptRun::Company(level, owned);
        team->_id = id;
        MersenneTwister random(level);
        const auto& degrees = BalanceManager::Get<TeamGeneratorBalanceData>()->degreeDatas;  // grown like others of that level
        const auto degree = std::ranges::find_if(degrees, [level](const auto& row) { return level <= row->levelRange->y; });
        for (const auto& hero : team->actors) {
            hero->teamId = id;
            TeamGenerator::SetupActorWithDegreeData(*hero, int32_t(degree - degrees.begin()), random);
            hero->level = level;
            Strangers::Dress(*hero, 1 + level / 20, level, random);  // the best of what the road lets fall until then
        }
        Prepare([&](TeamState& state) {
            state.team->level = std::max(level, 13);
            state.actors = team->actors;
        });
        List<Ptr<SquadSlotSchema>> squad = Empty;
        for (size_t i = 0; i < inRing; ++i)
            squad.push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = team->actors[i]->_id}));
        Ask<AssignActorsToSquads>(
            {{SquadSchema::SurvivalPvpAtkSquadIdx, SquadSchema::SurvivalPvpDefSquadIdx}, {squad, squad}, {Empty, Empty}, 0});
        Ask<EnterSurvivalPvp>({});
        Ask<AssignSurvivalPvpTier>({});
    }
    ~ServedCompany() {
        servers.reset();
        std::filesystem::remove_all(folder);
    }
    template <class R>
    Ptr<typename R::ResponseData> Ask(const typename R::RequestData& data) {
        return FromJson<typename R::ResponseData>(servers->Ask(R::Path, id, ToJson(data)));
    }
    template <class Change>
    void Prepare(Change change) {
        servers->Rest();
        const Ptr<TeamState> state = servers->GetAccounts().Load(id);
        change(*state);
        servers->GetAccounts().Save(*state);
    }

    /// Of those who go in.
    int32_t Power() const {
        int32_t power = 0;
        for (size_t i = 0; i < inRing; ++i) power += ActorPower::current->CalcActorBattlePower(*team->actors[i], {});
        return power;
    }

    Ptr<TeamSchema> team;  // as it goes in, dressed
    const size_t inRing;

private:
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("lantern-doors-bench-" + std::to_string(getpid()));
    std::unique_ptr<Sandbox> servers;
    String id;
};

struct ServedRun : SurvivalPvpBattle {
    explicit ServedRun(ServedCompany& company) : company(company) {}
    void AskStanding(Func<void(const SurvivalPvpStanding&)> then) override {
        Session::Instance().Init(company.team);
        then(SurvivalPvpRun::StandingOf(*company.Ask<GetCurSurvivalPvpCycle>({})));
    }
    void BeginDoor(Func<void()> then) override {
        company.Ask<StartSurvivalPvpCycle>({});
        then();
    }
    void AskNextDoor(const SurvivalPvpProgress& progress, Func<void(const SurvivalPvpDoor&)> then) override {
        ++past;
        fastest = std::min(fastest, Stage::CurrentMode().As<GameMode_SurvivalPvp>()->Context().BattleTime());
        then(SurvivalPvpRun::DoorOf(*company.Ask<GoToNextSurvivalPvpCycle>(SurvivalPvpRun::Tell(progress))));
    }
    void TakeBreak() override {}

    ServedCompany& company;
    size_t past = 0;       // so many doors
    float fastest = 1e9f;  // seconds behind one of them
};

/// Whole runs from the first door on, one after the other, by a company of that level that fights by itself, in plain gear of its level.
/// The label says how many have got past each door, and how long the fastest took: so the levels of those who live behind the doors are
/// set, and how soon the servers believe that one was opened.
void GoThroughDoors(benchmark::State& state) {
    constexpr size_t Enough = 15;
    constexpr int32_t Week = 10;  // runs; who gets far meets better companies in those that follow
    const BattleContent content;
    Battles::shortest = 0;
    float fastest = 1e9f;
    std::vector<int> past;
    int runs = 0;
    int32_t power = 0;
    for (auto _ : state) {
        ServedCompany company(int32_t(state.range(0)), 12, 5);
        power = company.Power();
        for (int32_t seed = 1; seed <= state.range(1); ++seed, ++runs) {
            company.Prepare([isNewWeek = seed % Week == 1](TeamState& account) {
                account.survivalPvpEntry->battleCnt = 0;
                if (isNewWeek) account.survivalPvpEntry->bestScore = account.survivalPvpEntry->defaultScore;
            });
            company.Ask<EnterSurvivalPvp>({});
            company.Ask<StartSurvivalPvpBattle>({false, 1});
            const auto run = std::make_shared<ServedRun>(company);
            const Ptr<BattleViewParam> param = SurvivalPvpBattle::ParamOf(run);
            param->battleSeed = seed;
            BattleRunner battle(param, "Kelmar_Stronghold");
            Stage::CurrentMode().SetAutoBattleMode(AutoBattleModeType::FullAuto);
            Stage::PlayerGroup()->ChangeControlActor(nullptr);
            while (battle.Result() == BattleResult::None && run->past < Enough) battle.Step();
            company.Ask<EndSurvivalPvpBattle>({.score = Stage::CurrentMode().CalcScore()});
            fastest = std::min(fastest, run->fastest);
            past.resize(std::max(past.size(), run->past));
            for (size_t door = 0; door < run->past; ++door) ++past[door];
        }
    }
    std::string label = "power " + std::to_string(power) + ", of " + std::to_string(runs) + " runs:";
    for (const int count : past) label += " " + std::to_string(count);
    label += "; the fastest took " + std::to_string(fastest) + " s";
    state.SetLabel(label);
}
BENCHMARK(GoThroughDoors)
    ->ArgNames({"level", "runs"})
    ->Args({15, 100})
    ->Args({30, 100})
    ->Args({45, 100})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

/// A step of the ninth door, with all that comes up there, while nobody falls; beside it what the mode takes of it.
void StepADoor(benchmark::State& state) {
    const BattleContent content;
    const auto run = std::make_shared<KeptRun>();
    run->team = KeptRun::Company(60, 5);
    for (size_t i = 0; i < run->team->actors.size(); ++i) run->SendIn(i, 1);
    run->standing.door = run->Open(9);
    const Ptr<BattleViewParam> param = SurvivalPvpBattle::ParamOf(run);
    param->battleSeed = 1;
    BattleRunner battle(param, "Kelmar_Stronghold");
    Stage::CurrentMode().SetAutoBattleMode(AutoBattleModeType::FullAuto);
    SurvivalPvpContext& context = Stage::CurrentMode().As<GameMode_SurvivalPvp>()->Context();
    const auto step = [&] {
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor) actor->IsImmortal = true;
        battle.Step();
    };
    while (context.BattleTime() < 30) step();
    using Clock = std::chrono::steady_clock;
    Clock::duration ofMode{};
    for (auto _ : state) {
        step();
        const auto begin = Clock::now();
        Stage::CurrentMode().Update(0);
        ofMode += Clock::now() - begin;
        if (context.BattleTime() > 60) context.ResetBattleTime();  // and the last one stays away
    }
    state.counters["of it the mode, in us"] = std::chrono::duration<double, std::micro>(ofMode).count() / double(state.iterations());
    state.counters["fighters"] = double(ActorManager::Instance().Actors().size());
}
BENCHMARK(StepADoor)->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace
