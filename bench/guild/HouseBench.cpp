#include <algorithm>

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"

#include "bench/startup/Visits.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "screens/guild/UIGuildMemberInfo.h"

using namespace game;

namespace {

struct FullHouse {
    explicit FullHouse(int64_t count) {
        struct {
            List<Ptr<TeamSchema>> teams = Empty;
            List<Ptr<ActorSchema>> actors = Empty;
        } answer;
        for (int32_t i = 0; i < count; ++i) {
            const auto team = std::make_shared<TeamSchema>();
            team->_id = Format("team {0}", i);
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
            player.Play(R"(
                tap "Our own"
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
    }
}
BENCHMARK(LookAtHouses)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
