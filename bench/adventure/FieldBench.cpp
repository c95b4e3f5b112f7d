/*
 * Measures what it costs to place the story's entities on a field, to run the frames that follow
 * and to look for a path. Both benchmarks lead a player over the road into the Yard, add up the
 * time of 100 rounds and report averages through that player. The second first wraps the loader's
 * reader, so that the story it hands out is already crowded, and puts the old reader back at the
 * end.
 */
#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "bench/startup/Visits.h"
#include "data/BalanceDataLoader.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureLayoutBuilder.h"
#include "screens/adventure/field/AdventureViewContextNew.h"

using namespace game;

namespace {

constexpr int Times = 100;
constexpr Vec3 Outside{0.5f, 0, 0.5f};

/// ms
double Took(const std::function<void()>& work) {
    const double start = ProcessorSeconds();
    work();
    return (ProcessorSeconds() - start) * 1000;
}

/// On the road in the Yard, on foot: from "Set out" to the first step, standing there, and what a change in the story costs.
void WalkInTheYard(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.See("road", ViewType::AdventureView);
        player.See("Yard", [] {}, "field 1\nsleep 4");

        int known = 0, placed = 0;
        AdventureMainSystem::Instance().EntityManager().ForEachEntity([&known](Entity&) { ++known; });
        AdventureEntityObject::ForEachEntityObject([&placed](const AdventureEntityObject&) { ++placed; });
        player.Tell("Yard", "entities of the story", known);
        player.Tell("Yard", "entities that stand there", placed);
        player.DrawOneOf(1'000'000);
        // Kept before the second loop moves the actor Outside, as it is the goal of the path
        // search there.
        const Vec3 there = Stage::PlayerActor()->Position();
        double pass = 0, repair = 0, rest = 0;
        for (int i = 0; i < Times; ++i) {
            // The order matters: the first frame after Invalidate carries the repair, the second
            // follows with no new Invalidate, so repair less rest is what the repair adds. A sum
            // of 250 ms over the 100 rounds is told as 2.5.
            pass += Took(AdventureLayoutBuilder::Invalidate);
            repair += Took([&player] { player.Frame(); });  // sees to it that the party can get on
            rest += Took([&player] { player.Frame(); });
        }
        player.Tell("Yard", "ms to place them", pass / Times);
        player.Tell("Yard", "ms a frame that repairs", repair / Times);
        player.Tell("Yard", "ms a frame undrawn", rest / Times);

        // Outside the fence nobody can be reached.
        double rescue = 0, path = 0;
        for (int i = 0; i < Times; ++i) {
            // Set anew each round, because the timed frame brings the party back. Invalidate runs
            // outside Took, so its cost stays out of rescue.
            Stage::PlayerActor()->SetPosition(Outside);
            AdventureLayoutBuilder::Invalidate();
            rescue += Took([&player] { player.Frame(); });
            // Starts from the constant, not from the actor, whom the frame has just moved.
            // DoNotOptimize keeps the unused answer from being optimised away.
            path += Took([there] { benchmark::DoNotOptimize(PathFinder::CanMove(Outside, there)); });
        }
        player.Tell("Yard", "ms a frame that brings the party back", rescue / Times);
        player.Tell("Yard", "ms to look for one path", path / Times);
    }
}
BENCHMARK(WalkInTheYard)->Unit(benchmark::kMillisecond)->Iterations(1);

/// The Yard's lamps again and again, each at a place of its own.
void Crowd(AdventureCoreData& story) {
    // Copies are gathered apart and inserted last, since growing a group's entities while the
    // loops walk them would invalidate their iterators. At least one lamp must be found: the count
    // is a divisor below.
    std::vector<EntityData> lamps, crowd;
    for (const EntityGroupData& group : story.entityGroupDatas)
        for (const EntityData& entity : group.entities)
            if (entity.name.View().starts_with("Yard_Stage_")) lamps.push_back(entity);
    for (int32_t i = 0; i < 180; ++i) {
        EntityData& one = crowd.emplace_back(lamps[size_t(i) % lamps.size()]);
        one.staticEntityId = 5'000'000 + i;
        one.name = "Crowd_" + std::to_string(i);
        for (EntityLocationData& place : one.locations) {
            // Rows of 14, 4 apart, from 5 on: i = 17 gives column 3 and row 1, so x = 17 and z =
            // 9.
            place.x = float(5 + i % 14 * 4);
            place.z = float(5 + i / 14 * 4);
        }
        for (EntityAppearanceData& look : one.appearances) look.blocker.type = AdventureShapeData_Type::None;
    }
    auto& entities = story.entityGroupDatas.front().entities;
    entities.insert(entities.end(), crowd.begin(), crowd.end());
}

/// 200 of the story's people and things stand on one field: what a pass over them costs beside the event that led to it.
void PassOver200InTheYard(benchmark::State& state) {
    // A copy, which the wrapper calls: going through the static member instead, it would call
    // itself without end.
    const auto usual = BalanceDataLoader::adventureReader;
    BalanceDataLoader::adventureReader = [usual](const List<uint8_t>& bytes) {
        const Ptr<void> story = usual(bytes);
        // The cast pointer shares the object with story, so what is returned holds the crowd.
        Crowd(*std::static_pointer_cast<AdventureCoreData>(story));
        return story;
    };
    for (auto _ : state) {
        Visits player(state);
        player.See("road", ViewType::AdventureView);
        player.See("Yard", [] {}, "field 1\nsleep 4");
        player.DrawOneOf(1'000'000);
        int placed = 0;
        AdventureEntityObject::ForEachEntityObject([&placed](const AdventureEntityObject&) { ++placed; });
        AdventureMainSystem& story = AdventureMainSystem::Instance();
        story.RemoveEventHandler(*AdventureViewContextNew::GetCurrentContext());  // it would begin a pass itself
        double pass = 0, event = 0;
        for (int i = 0; i < Times; ++i) {
            pass += Took(AdventureLayoutBuilder::Invalidate);
            event += Took([&story] { story.PropagateQuestEvent(1, AdventureEventType::OnAcceptQuest); });
        }
        player.Tell("Yard", "entities that stand there", placed);
        player.Tell("Yard", "ms to place them", pass / Times);
        player.Tell("Yard", "ms of the event alone", event / Times);
    }
    // The reader is static and outlives this function; left wrapped, it would crowd the story for
    // whatever loads it later in this process.
    BalanceDataLoader::adventureReader = usual;
}
BENCHMARK(PassOver200InTheYard)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
