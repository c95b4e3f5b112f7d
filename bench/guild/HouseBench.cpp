/*
 * Measures guild houses in three ways. Two small benchmarks build a list of members from a
 * FullHouse in memory and sort it; one visits the screens while it founds a house by script; and
 * one plays a whole game to compare a furnished yard with a crowd that just stands there. That
 * last one takes its own processor times and allocation counts and reports them as counters.
 */
#include <algorithm>
#include <cmath>

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "bench/startup/Visits.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "engine/text/Format.h"
#include "screens/guild/GuildSquareViewParam.h"
#include "screens/guild/UIGuildMemberInfo.h"

using namespace game;

namespace {

struct FullHouse {
    // Needs at least one person, since the first member becomes the master. The first MAX_POSITION
    // members get the positions from 1 upwards.
    explicit FullHouse(int64_t count) {
        struct {
            List<Ptr<TeamSchema>> teams = Empty;
            List<Ptr<ActorSchema>> actors = Empty;
        } answer;
        for (int32_t i = 0; i < count; ++i) {
            const auto team = std::make_shared<TeamSchema>();
            team->_id = Format("team {0}", i);
            // Mixes the names so that the sorter has work: of 40 people the first are 0, 7, 14,
            // 21, 28, 35 and 2. They stay distinct while the count isn't a multiple of 7.
            team->name = Format("Company {0}", i * 7 % int32_t(count));
            answer.teams.push_back(team);
            GuildApi::AddMemberLocal(*guild, team->_id, i);
            if (i < GuildApi::MAX_POSITION) GuildApi::SetPositionLocal(*guild, team->_id, i + 1);
        }
        guild->masterId = guild->members[0]->teamId;
        people.Take(answer);
    }
    const Ptr<GuildSchema> guild = std::make_shared<GuildSchema>();
    GuildPeople people;
};

/// What a list of so many people shows, with everybody's keys and position, by name. The time of one is as long in a full house as in a
/// small one.
void ListPeople(benchmark::State& state) {
    const FullHouse house(state.range(0));
    for (auto _ : state) {
        // The list is built anew in each round, or the sorter would get one that is already in
        // order.
        GuildMemberSources people = house.people.Members(house.guild);
        UIGuildMemberListSorter::NameSorter(true)(people);
        benchmark::DoNotOptimize(people);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(ListPeople)->ArgName("people")->Arg(4)->Arg(40)->Unit(benchmark::kMicrosecond);

/// To compare with: the names alone.
void SortNames(benchmark::State& state) {
    const FullHouse house(state.range(0));
    for (auto _ : state) {
        std::vector<String> names;
        // Builds the members as ListPeople does, so the two differ in how they sort and not in
        // what they gather.
        for (const auto& person : house.people.Members(house.guild)) names.push_back(person->team->name);
        std::ranges::sort(names, {}, [](const String& name) { return name.View(); });
        benchmark::DoNotOptimize(names);
    }
}
BENCHMARK(SortNames)->ArgName("people")->Arg(40)->Unit(benchmark::kMicrosecond);

/// The street, a house that has just been founded, its yard and its screens.
void LookAtHouses(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.See("street", ViewType::GuildJoinView);
        player.See("yard", [&] {
            // Each tap waits for the text that shows the step before has been answered. The house
            // must stand at the end, as the later visits open its screens and reach into
            // Team().guild.
            player.Play(R"(
                tap "Your own"
                wait nameInput
                tap nameInput
                type Warm Feet
                tap "Is it free?"
                wait "The name is free"
                tap "Hang it up"
                wait "Build this house?"
                tap "Yes"
                wait "The house stands"
                tap "OK"
                wait GuildSquareView 60)");
        });
        player.See("people", [] { ViewLoader::Instance().Push(ViewType::GuildMgrView); });
        player.See("plan", [] { ViewLoader::Instance().Push(ViewType::GuildSquareMgrView); });
        // Lends each active square for an hour, 3,600,000 milliseconds from now. The plan is still
        // open from the visit before, so it is left and pushed again to be built with the new
        // squares.
        player.See("lent yards", [] {
            GuildSchema& house = *Team().guild;
            const int64_t now = Now();
            for (const int32_t square : GuildRows().activeGuildSquares) {
                GuildApi::AddToSetGuildSquare(house, square, now);
                GuildApi::SetGuildSquareExpireTime(house, square, now + 3'600'000);
            }
            ViewLoader::Instance().BackToPrev();
            ViewLoader::Instance().Push(ViewType::GuildSquareMgrView);
        });
    }
}
BENCHMARK(LookAtHouses)->Unit(benchmark::kMillisecond)->Iterations(1);

/// A step of a yard where everybody is at home, with a pet each and something on every place, and of the same ground with as many people
/// who only stand there.
class FullYard : public WholeGame {
public:
    FullYard() {
        DrawOneOf(8);
        Play("signin");
    }
    /// In microseconds of the processor, while the machine was quietest. Counts what it took from the heap.
    double Step(bool isHouse, double& taken) {
        constexpr int People = 40, WarmUp = 300, Measured = 1000, Stretch = 50;
        const auto house = std::make_shared<GuildSchema>();
        house->_id = "somebody else's";
        house->square = 103;  // the largest
        house->mark = 1;
        const auto plan = std::make_shared<GuildSquareSchema>();
        plan->type = house->square;
        for (const auto& place : GuildSquareConfigTable::GetGuildSquareConfig(house->square)->placeConfigs)
            if (isHouse) plan->places.push_back(std::make_shared<GuildSquarePlaceSchema>(GuildSquarePlaceSchema{place.id, 1001, 0}));
        ViewLoader::Instance().Push(ViewType::GuildSquareView,
                                    std::make_shared<GuildSquareViewParam>(house, List<Ptr<GuildSquareSchema>>{plan}));
        // Waits for the view and for the end of loading, so that people are added to a yard that
        // is ready.
        FramesUntil(
            [] { return ViewLoader::Instance().CurrentViewType() == ViewType::GuildSquareView && !ViewLoader::Instance().IsLoading(); });
        // Begins at 1 because the player's own figure is there already: 39 more make 40, 79 more
        // make 80. With a pet for each, the smaller crowd has about as many figures as the larger.
        for (int i = 1; i < (isHouse ? People : 2 * People); ++i) Add(i, isHouse);
        // Far more than the 1,300 frames that follow, which keeps drawing out of the figures. The
        // usual 8 is set again afterwards.
        DrawOneOf(1'000'000);
        for (int i = 0; i < WarmUp; ++i) Frame();
        const uint64_t before = allocations;
        double each = INFINITY;
        // Twenty stretches of 50 frames, of which the fastest counts, so a disturbance in one of
        // them doesn't spoil the result. Allocations are averaged over all 1,000 frames instead.
        for (int done = 0; done < Measured; done += Stretch) {
            const double start = ProcessorSeconds();
            for (int i = 0; i < Stretch; ++i) Frame();
            each = std::min(each, (ProcessorSeconds() - start) * 1e6 / Stretch);
        }
        taken = double(allocations - before) / Measured;
        DrawOneOf(8);
        // Back to the camp, so that the next call starts from the same view; StepFullYard calls
        // twice on one game.
        ViewLoader::Instance().BackTo(ViewType::CampView);
        FramesUntil([] { return ViewLoader::Instance().CurrentViewType() == ViewType::CampView && !ViewLoader::Instance().IsLoading(); });
        return each;
    }

private:
    static void Add(int i, bool hasPet) {
        constexpr int32_t Heroes = 8, Pet = 25036;
        GameCharacterCreateParam param;
        param.schema = GameCharacterMaker::MakeStranger(1 + i % Heroes, 20);
        // Rows of nine, 1.4 apart and 1.2 deep: number 13 stands at x = 0, z = -2.8. Everybody
        // looks the same way, along negative z.
        param.pos = Vec3{float(i % 9) * 1.4f - 5.6f, 0, float(i / 9) * 1.2f - 4};
        param.lookPos = *param.pos + Vec3{0, 0, -1};
        param.teamFlag = TeamFlagType::Red;
        param.startState = AnimationStateType::NStay1;
        param.hpBarType = HpBarType::None;
        param.useAI = param.firstCreated = false;
        Character* actor = GameCharacterMaker::Create(param);
        // Stops the run, as a yard with somebody absent would seem cheaper than it is.
        if (!actor) throw std::runtime_error("nobody comes");
        actor->AnimationSystem().SetNormalState(AnimationNormalState::Normal);
        if (hasPet) GameCharacterMaker::CreatePet(*actor, Pet);
    }
};
void StepFullYard(benchmark::State& state) {
    for (auto _ : state) {
        FullYard game;
        double taken = 0;
        // The second call overwrites the allocation count, so it is stored between the two.
        state.counters["80 people alone, us a frame"] = game.Step(false, taken);
        state.counters["80 people alone, allocations"] = taken;
        state.counters["40 with pets and ornaments, us a frame"] = game.Step(true, taken);
        state.counters["40 with pets and ornaments, allocations"] = taken;
    }
}
BENCHMARK(StepFullYard)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
