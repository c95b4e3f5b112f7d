/*
 * Times two things over a made-up story of 2,000 entities: sending one quest event among them, and
 * reading the story back from its saved bytes. Story makes the data for both, without speech lines
 * for the event and with four to each behaviour for the loading. The event needs the shared main
 * system, which has to be set up before the first event and is destroyed at the end.
 */
#include <benchmark/benchmark.h>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "bench/Allocations.h"
#include "data/AdventureRecords.h"

using namespace game;

namespace {

/// 2,000 entities with 6 behaviours each, whose conditions ask for quests of one chain of 400. `talk` makes the file longer.
Ptr<AdventureCoreData> Story(int talk) {
    const auto story = std::make_shared<AdventureCoreData>();
    QuestGroupData chain;
    chain.groupId = 1;
    chain.name = "Road";
    for (int32_t id = 1; id <= 400; ++id) {
        QuestData& quest = chain.quests.emplace_back();
        quest.questId = id;
        quest.name = "MainQuest_1_" + std::to_string(id);
    }
    // This copies the chain, so its quests have to be in it by now.
    story->questGroupDatas = {chain};
    story->entityGroupDatas.resize(1);
    // OnCompleteQuest stands here twice, so 4,000 of the 12,000 behaviours are for the measured
    // event and the others have to be passed over.
    static constexpr AdventureEventType events[] = {AdventureEventType::OnClickActionButton, AdventureEventType::OnCompleteQuest,
                                                    AdventureEventType::OnCompleteQuest,     AdventureEventType::OnSetEntityFlag,
                                                    AdventureEventType::OnEnterEntitySensor, AdventureEventType::OnAcceptQuest};
    for (int32_t id = 1; id <= 2000; ++id) {
        EntityData& entity = story->entityGroupDatas[0].entities.emplace_back();
        entity.staticEntityId = id;
        entity.name = "Entity_" + std::to_string(id);
        entity.lifetimes.resize(1);
        entity.appearances.resize(1);
        entity.locations.resize(1);
        for (const AdventureEventType event : events) {
            EntityBehaviorData& behavior = entity.behaviors.emplace_back();
            behavior.evt.type = event;
            behavior.evt.refQuestId = 200;
            AdventureConditionData done, never;
            done.type = AdventureConditionData_Type::IfQuestCompleted;
            // Stays within 1 to 400: entity 399 asks for quest 400, entity 400 for quest 1. Some
            // lie before the 300 where the benchmark's account stands and some after it, as 251
            // for entity 250 and 351 for entity 350.
            done.refQuestId = id % 400 + 1;
            never.type = AdventureConditionData_Type::IfQuestReady;
            never.refQuestId = 1;
            behavior.conditions = {done, never};
            behavior.actions.resize(1);
            behavior.actions[0].type = EntityActionType::Speech;
            // With 4 this makes 2,000 * 6 * 4 = 48,000 lines, with 0 none. It may not be negative,
            // as the cast would turn that into a huge size.
            behavior.actions[0].speechDatas.resize(size_t(talk));
            for (EntityActionSpeechData& line : behavior.actions[0].speechDatas) line.textKey = "AdvTalk_" + std::to_string(id);
        }
    }
    return story;
}

/// Every entity has two behaviours for the event, and each asks for two quests.
void EventAmongEntities(benchmark::State& state) {
    AdventureMainSystem& system = AdventureMainSystem::Instance();
    const auto account = std::make_shared<AdventureSchema>();
    const auto progress = std::make_shared<QuestGroupSchema>();
    progress->gid = 1;
    progress->curQid = 300;
    progress->curStepId = QuestGroupSchema::StepIdAsCompleted;
    account->questGroups = {progress};
    // There is no lookup for world points, since no action in this story refers to one.
    system.Init(Story(0), account, nullptr);
    // Sent once before counting, so what the first event alone allocates is left out of the sum.
    system.PropagateQuestEvent(200, AdventureEventType::OnCompleteQuest);
    const uint64_t before = allocations;
    for (auto _ : state) system.PropagateQuestEvent(200, AdventureEventType::OnCompleteQuest);
    state.counters["allocations"] = double(allocations - before);
    AdventureMainSystem::DestroySystem();
}
BENCHMARK(EventAmongEntities)->Unit(benchmark::kMicrosecond);

// The story is made and saved once, before the loop, and each turn reads the same bytes anew.
// DoNotOptimize keeps the compiler from dropping a result that nobody uses.
void LoadStory(benchmark::State& state) {
    const std::vector<uint8_t> bytes = AdventureTool::FileHandler::Save(*Story(4));
    for (auto _ : state) benchmark::DoNotOptimize(AdventureTool::FileHandler::LoadFromServerData(bytes));
    state.counters["megabytes"] = double(bytes.size()) / 1e6;
}
BENCHMARK(LoadStory)->Unit(benchmark::kMillisecond);

}  // namespace
