/*
 * Times the adventure map's object manager over a made-up story, with a null renderer. RoadMap
 * fills the story, then the account and the main system, then the scene, and its destructor undoes
 * what it has put into shared state. Two benchmarks repeat Refresh and Step on the map. The third
 * spawns and despawns the same sign without the map's own work, so its time can be set against
 * that of Refresh.
 */
#include <benchmark/benchmark.h>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "bench/Allocations.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/object/Asset.h"
#include "engine/render/Renderer.h"
#include "screens/adventure/map/UIAdventureMapObjectManager.h"
#include "ui/UISpawnPool.h"

namespace game {
namespace {

constexpr int Lamps = 60;

/// One field with 60 lamps, half of which burn, and the map over it.
struct RoadMap {
    RoadMap() {
        const auto story = std::make_shared<AdventureCoreData>();
        story->areaDatas.push_back({1, 32, 32});
        QuestGroupData& road = story->questGroupDatas.emplace_back();
        road.groupId = 1;
        road.name = "Main";
        story->entityGroupDatas.resize(1);
        // One id ties the three records together: for 7 there are quest 7, field point 7 and a
        // lamp at x = 7, whose click refers to that point and that quest.
        for (int32_t id = 1; id <= Lamps; ++id) {
            QuestData& quest = road.quests.emplace_back();
            quest.questId = id;
            quest.name = "MainQuest_1_" + std::to_string(id);
            const auto point = std::make_shared<WorldPointData>();
            point->uid = id;
            point->pointType = WorldPointType::Field;
            point->areaId = 1;
            point->openOrder = id;
            story->pointDatas.push_back(point);
            EntityData& lamp = story->entityGroupDatas[0].entities.emplace_back();
            lamp.staticEntityId = id;
            lamp.name = "Yard_Stage_" + std::to_string(id);
            lamp.lifetimes.resize(1);
            EntityLocationData& location = lamp.locations.emplace_back();
            location.areaId = 1;
            location.x = float(id);
            EntityBehaviorData& fight = lamp.behaviors.emplace_back();
            fight.evt.type = AdventureEventType::OnClickActionButton;
            EntityActionData& enter = fight.actions.emplace_back();
            enter.type = EntityActionType::ShowAdventureEntryPopup;
            enter.refWorldPointUid = enter.refQuestId = id;
        }
        const auto account = std::make_shared<AdventureSchema>();
        const auto progress = std::make_shared<QuestGroupSchema>();
        progress->gid = 1;
        // 60 / 2 = 30, and the step below marks quest 30 itself as completed, so the border
        // between the lamps lies in the middle of the road.
        progress->curQid = Lamps / 2;
        progress->curStepId = QuestGroupSchema::StepIdAsCompleted;
        account->questGroups = {progress};
        account->SetWorldData(WorldProcessor::CreateWorldData(story->pointDatas));
        WorldProcessor::SetupPoints(*account);
        Team().adventure = account;
        // The lookup holds the account by value, so the world data it asks lives as long as the
        // system keeps the function.
        AdventureMainSystem::Instance().Init(
            story, account, [account](int32_t uid) -> const WorldPointData* { return account->GetWorldData()->GetWorldPointData(uid); });

        sign = Template::Read(Json::Parse(R"({"name":"Sign","components":[{"type":"UIWidget"},{"type":"UIAdventureMapPoint","switchers":[
            {"condition":"StateOpen","actives":[true],"targets":["Lit"]},{"condition":"StateNext","actives":[true],"targets":["Next"]},
            {"condition":"StateLock","actives":[true],"targets":["Dark"]}]}],"children":[{"name":"Lit","components":[{"type":"UIWidget"}]},
            {"name":"Next","components":[{"type":"UIWidget"}]},{"name":"Dark","components":[{"type":"UIWidget"}]}]})"),
                              "ui/Sign");
        // Whatever path is asked for, the sign comes back, and no file is needed. It has to be set
        // before the scene is made, whose pointPrefab names a path.
        AssetLoader<const Template>::load = [this](const String&) { return sign; };
        Template::Read(Json::Parse(R"({"name":"Root","layer":8,"components":[{"type":"UIRoot"},{"type":"UISpawnPool"}],"children":[
            {"name":"Map","components":[{"type":"UIWidget","width":1280,"height":720},{"type":"UIAdventureMapTexManager"},
            {"type":"UIAdventureMapObjectManager","texManager":"Map","anchorWidget":"Map","pointPrefab":"ui/Sign"}]}]})"),
                       "scene")
            ->Instantiate(app.GetWorld());
        app.GetWorld().Create("camera").Add<UICamera>();
        map = app.GetWorld().Find<UIAdventureMapObjectManager>();
        app.Frame(0.016f);
    }
    ~RoadMap() {
        // The loader is static and captures this object, so it may not outlive it. Members are
        // destroyed after this body, so the world still stands while the system and the session
        // end.
        AssetLoader<const Template>::load = nullptr;
        AdventureMainSystem::DestroySystem();
        Session::End();
    }

    // Declared before the application, which refers to it: so it is made first and destroyed last.
    std::unique_ptr<Renderer> renderer = MakeNullRenderer();
    Application app{*renderer};
    Ptr<const Template> sign;
    UIAdventureMapObjectManager* map = nullptr;
    const UIAdventureMapContextSource yard{UIAdventureMapContextSource::Context::Chapter, 1};
};

/// Whenever something has changed in the story.
void MapWith60Lamps(benchmark::State& state) {
    RoadMap road;
    // The first Refresh stays out of the loop, which then times repeats over a map that has been
    // filled once.
    road.map->Refresh(road.yard);
    for (auto _ : state) road.map->Refresh(road.yard);
}
/// The same 60 signs taken from the pool and given back, with nothing to say.
void SixtyFromThePool(benchmark::State& state) {
    RoadMap road;
    std::vector<GameObject*> signs(Lamps);
    for (auto _ : state) {
        // All 60 are out at once before the first goes back; otherwise the pool could hand out one
        // and the same sign again and again.
        for (GameObject*& sign : signs) sign = UISpawnPool::Spawn(road.sign, &road.map->Object());
        for (GameObject* sign : signs) UISpawnPool::Despawn(sign);
    }
}
/// While the player looks at it.
void MapFrame(benchmark::State& state) {
    RoadMap road;
    road.map->Refresh(road.yard);
    road.map->Step();
    // Counted after one Refresh and one Step, so what these take from the heap doesn't show.
    const uint64_t before = allocations;
    for (auto _ : state) road.map->Step();
    // A sum over the whole loop, not per step: 2 allocations in each of 1,000 steps would show as
    // 2,000.
    state.counters["allocations"] = double(allocations - before);
}
BENCHMARK(MapWith60Lamps)->Unit(benchmark::kMicrosecond);
BENCHMARK(SixtyFromThePool)->Unit(benchmark::kMicrosecond);
BENCHMARK(MapFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
