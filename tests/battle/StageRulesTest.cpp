/*
 * Plays small stages step by step and checks how spawn points, triggers, waves, drops, props and
 * platforms behave over time. A test first fills the shared stage data, then calls Begin, which
 * wraps its markers in a scene, initialises the stage and starts the battle. After that it
 * subscribes to events, activates what it needs and lets time go by with Pass. The fixture keeps
 * its own clock for this, so the moments that the event handlers note can be compared with the
 * delays written in the markers.
 */
#include "account/economy/RewardGenDataUtil.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/MovingPlatform.h"
#include "battle/rules/stage/Prop.h"
#include "battle/rules/stage/SpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/rules/stage/StageTrigger.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "engine/object/World.h"
#include "tests/battle/PlainBattle.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

constexpr float StepLength = BattleManualUpdator::DefaultUpdateInterval;

/// A stage without a ground, whose one spawn set has two enemies.
class StageRulesTest : public GameFixture {
protected:
    // Both indices point to the same entry of enemies, so one spawn sends two actors of one kind.
    // Spawn points without a SpawnSetId constraint use this set.
    StageRulesTest() {
        const auto unit = std::make_shared<SpawnUnitData>();
        unit->raceType = 10001;
        data->enemies = {unit};
        const auto set = std::make_shared<SpawnSetData>();
        set->setId = 1;
        set->unitIdxs = {0, 0};
        data->spawnSets = {set};
    }
    // Takes the markers as JSON objects separated by commas, without brackets. They become
    // children of "L", which is why paths in conditions and actions begin with "L/". The mode goes
    // both into the layout and into the battle's parameters, since a layout of another mode would
    // not be chosen. Stage data must be complete before this call.
    void Begin(const char* markers, GameModeType mode = GameModeType::Normal) {
        app.GetWorld().AddScene("Field");
        const std::string scene =
            R"({"name":"Field","components":[{"type":"Stage"}],"children":[{"name":"L","components":[{"type":"StageLayout",)"
            R"("modeType":)" +
            std::to_string(int(mode)) + R"(}],"children":[)" + markers + "]}]}";
        // A slip in a marker's text ends here with the parser's message instead of an empty stage.
        String error;
        const Ptr<const Json> json = Json::Parse(scene, &error);
        ASSERT_TRUE(json) << error.View();
        Template::Read(json, "Field")->Instantiate(app.GetWorld());
        BattleManualUpdator::Instance();
        stage = Stage::Instance();
        const auto battle = std::make_shared<BattleViewParam>();
        // A fixed seed makes the random choices of a battle the same in each run.
        battle->battleSeed = 7;
        battle->modeType = mode;
        battle->stageData = data;
        stage->Init(battle);
        stage->Mode().NoObjectives = true;  // there are no heroes
        stage->OnStartBattle();
        stage->OnPlayBattle();
    }
    /// The stage's gold, in coins that come to the winners by themselves.
    void PayInCoins(int32_t amount) {
        // A coin needs 0.1 + 0.2 + 0.1 = 0.4 s from its appearance until it is collected, so the
        // tests that wait 0.6 s after a death find it paid. The template has to be in place before
        // a coin drops.
        templates["Prefab/StageObject/StageObject_Coin"] =
            R"({"name":"Coin","components":[{"type":"Coin","appearTime":0.1,"waitingTime":0.2,"activatingTime":0.1,"autoActivating":true}]})";
        const Ptr<RewardGenData> gold = RewardGenDataUtil::CreatePoint(GameResourceType::Gold, amount);
        gold->chance = 1000;
        data->rewardGens = {gold};
    }
    // Rounds to whole steps, so Pass(StepLength) is exactly one. The clock moves on after the
    // step: what happens in the very first step is noted at time 0.
    void Pass(float seconds) {
        app.GetWorld().StartPending();
        for (int i = 0; i < int(seconds / StepLength + 0.5f); ++i) {
            BattleManualUpdator::Instance().Step(StepLength);
            time += StepLength;
            app.GetWorld().Sweep();
        }
    }
    template <class T>
    T& At(const char* name) {
        // Looks below the stage's object and expects both the marker and the component to exist,
        // as neither is checked.
        return *stage->Object().Find(std::string("L/") + name)->template Get<T>();
    }
    static void KillAll(const SpawnPoint& point) {
        // Walks over a copy, because a death may change the point's own list during the loop.
        for (const auto& actor : std::vector(point.Actors())) actor->Dead(nullptr);
    }

    const PlainContent content;
    const Ptr<StageData> data = std::make_shared<StageData>();
    // Null until Begin has run.
    Stage* stage = nullptr;
    float time = 0;
};

struct Seen {
    std::vector<int> spawned;  // the number of spawns still to come, for each actor
    // Runs parallel to spawned: entry i of both belongs to the same actor.
    std::vector<float> times;
    int cleared = 0;
};

TEST_F(StageRulesTest, SpawnPointsSendTheirUnitsInTheirWay) {
    Begin(R"({"name":"Again","components":[{"type":"SpawnPoint","spawnCount":3,"spawnDelay":1}]},
             {"name":"Timed","components":[{"type":"SpawnPoint","spawnMethod":"OnInterval","spawnCount":3,"spawnInterval":2}]},
             {"name":"Burst","components":[{"type":"SpawnPoint","spawnMethod":"OnInterval","spawnCount":4}]},
             {"name":"Nobody","components":[{"type":"SpawnPoint","constraints":[{"type":"SpawnSetId","intValue":7}]}]})");
    Seen again, timed, burst;
    // Subscribes before it activates, since the first actors may already stand there when Activate
    // returns.
    const auto watch = [this](SpawnPoint& point, Seen& seen) {
        point.SpawnEvent.Add([&](SpawnPoint&, int32_t left, const SpawnUnitData&, IActor&) {
            seen.spawned.push_back(left);
            seen.times.push_back(time);
        });
        point.ClearEvent.Add([&](SpawnPoint&) { ++seen.cleared; });
        point.Activate();
    };
    auto &first = At<SpawnPoint>("Again"), &second = At<SpawnPoint>("Timed"), &third = At<SpawnPoint>("Burst");
    watch(first, again);
    watch(second, timed);
    watch(third, burst);
    Pass(1.1f);
    // Each number appears twice because both units of a set come with the same spawn. Again waits
    // for its group to die, while Burst, which has no interval, has sent all four spawns by now.
    EXPECT_EQ(again.spawned, (std::vector{2, 2}));
    EXPECT_EQ(burst.spawned, (std::vector{3, 3, 2, 2, 1, 1, 0, 0}));
    EXPECT_TRUE(third.IsExpired());
    KillAll(first);
    EXPECT_FALSE(first.IsCleared()) << "more are due";
    // The next spawn comes 1 s after the group is gone, so 1.1 s is enough for one and too short
    // for two.
    Pass(1.1f);
    KillAll(first);
    Pass(1.1f);
    // Expired means that nobody else will come; cleared also needs the last ones dead. Here the
    // last two are still alive, so the clear event is yet to come.
    EXPECT_TRUE(first.IsExpired());
    EXPECT_EQ(again.cleared, 0);
    KillAll(first);
    EXPECT_EQ(again.spawned, (std::vector{2, 2, 1, 1, 0, 0}));
    EXPECT_EQ(again.cleared, 1);

    // About 3.3 s have passed: the spawns of 0 s and 2 s are dead now, the one of 4 s is still
    // due. Deaths neither hasten nor hold up this method.
    KillAll(second);
    EXPECT_EQ(timed.cleared, 0) << "the last ones are on their way";
    Pass(2);
    KillAll(second);
    EXPECT_EQ(timed.cleared, 1);
    ASSERT_EQ(timed.times.size(), 6u);
    // The integer division pairs the actors: i = 0 and 1 give 0 s, 2 and 3 give 2 s, 4 and 5 give
    // 4 s.
    for (size_t i = 0; i < 6; ++i) EXPECT_NEAR(timed.times[i], float(i / 2) * 2, 0.1f);

    SpawnPoint& nobody = At<SpawnPoint>("Nobody");
    // A point whose set isn't in the stage data is expired from the start, and activating it does
    // nothing. Otherwise whoever waits for it to be cleared would wait forever.
    EXPECT_TRUE(nobody.IsExpired()) << "the stage has no such set";
    nobody.Activate();
    EXPECT_FALSE(nobody.IsActive()) << "no wave waits for it";
}

/// Who waits inside sets it off as soon as the group is gone; its actions run from the last to the first.
TEST_F(StageRulesTest, TriggersJoinWhatHappenedWithWhoStandsThere) {
    Begin(R"({"name":"Foes","components":[{"type":"SpawnPoint","groupId":1}]},
             {"name":"A","components":[{"type":"SpawnPoint","groupId":2}]}, {"name":"B","components":[{"type":"SpawnPoint","groupId":2}]},
             {"name":"Door","components":[{"type":"Collider","size":[4,2,4]},{"type":"StageTrigger","cooltime":5,
               "conditions":[{"type":"Enter","strParameter":"keeper"},{"type":"SpawnPointClear","objParameter":"L/Foes"}],
               "actions":[{"type":"ActivateSpawnPoint","objParameter":"L/A"},{"type":"ActivateSpawnPoint","objParameter":"L/B"}]}]})");
    auto &foes = At<SpawnPoint>("Foes"), &a = At<SpawnPoint>("A"), &b = At<SpawnPoint>("B");
    std::string order;
    a.ActivatedEvent.Add([&](SpawnPoint&) { order += "A"; });
    b.ActivatedEvent.Add([&](SpawnPoint&) { order += "B"; });
    foes.Activate();
    // The condition asks for "keeper", so the match ignores case. The key is given before the
    // first step, ahead of the trigger's first look at who stands inside.
    foes.Actors()[0]->AIActorKey = "Keeper";
    Pass(0.1f);
    const auto& door = At<StageTrigger>("Door");
    EXPECT_EQ(door.TriggeredCount(), 0);
    IActor& keeper = *foes.Actors()[0];
    // One of two is dead, so the group isn't cleared, and the keeper's presence alone doesn't fire
    // the trigger.
    foes.Actors()[1]->Dead(nullptr);
    Pass(0.1f);
    EXPECT_EQ(door.TriggeredCount(), 0);
    keeper.Dead(nullptr);
    // So short a time shows that the trigger fires right after the last death, though the one who
    // had entered is that very actor.
    Pass(0.04f);
    EXPECT_EQ(door.TriggeredCount(), 1);
    EXPECT_EQ(order, "BA");
    EXPECT_TRUE(door.IsTriggered());
    // Longer than the cooltime of 5, after which the trigger no longer counts as triggered.
    Pass(5.1f);
    EXPECT_FALSE(door.IsTriggered());
}

/// Whoever comes later finds done what lasts, for as long as it still lasts.
TEST_F(StageRulesTest, ATriggerThatFiredBeforeOneCameEndsWhenItIsDue) {
    Begin(R"({"name":"Gate"}, {"name":"Lamp"}, {"name":"Foes","components":[{"type":"SpawnPoint"}]},
             {"name":"Lever","components":[{"type":"Collider","size":[4,2,4]},{"type":"StageTrigger","cooltime":5,
               "conditions":[{"type":"Enter"}],
               "actions":[{"type":"Deactivate","objParameter":"L/Gate"},{"type":"ActivateSpawnPoint","objParameter":"L/Foes"}],
               "cooltimeActions":[{"type":"Activate","objParameter":"L/Gate"}]}]})");
    auto& lever = At<StageTrigger>("Lever");
    GameObject& gate = *stage->Object().Find("L/Gate");
    // Fired 6 s ago with a cooltime of 5: it is over, so the trigger stays off and the gate stays
    // up.
    lever.SyncWithServer(true, 6);
    EXPECT_FALSE(lever.IsTriggered());
    EXPECT_TRUE(gate.IsActive()) << "it has shut again";
    // Fired 2 s ago, so 3 s are left. The gate's state is made up for, but the spawn isn't
    // repeated, or a latecomer would meet the same enemies twice.
    lever.SyncWithServer(true, 2);
    EXPECT_TRUE(lever.IsTriggered());
    EXPECT_FALSE(gate.IsActive());
    EXPECT_FALSE(At<SpawnPoint>("Foes").IsActive()) << "they have come already";
    // 2.9 s is just short of the 3 s left. With 0.2 s more the cooltime ends and its actions bring
    // the gate back.
    Pass(2.9f);
    EXPECT_TRUE(lever.IsTriggered());
    Pass(0.2f);
    EXPECT_FALSE(lever.IsTriggered());
    EXPECT_TRUE(gate.IsActive());
}

/// Three waves with pauses of 5 and 8 seconds, each of three spawns with 2 seconds between them.
TEST_F(StageRulesTest, WavesBeginSomeTimeAfterTheLastHasSentEverybody) {
    // Must be there before Begin, because the first wave starts inside it. Two delays are enough
    // for three waves: they lie between them.
    data->defenseData = std::make_shared<DefenseData>();
    data->defenseData->maxWave = 3;
    data->defenseData->waveDelays = {5, 8};
    std::string markers;
    for (const char* wave : {"1", "2", "3"})
        markers +=
            std::string(markers.empty() ? "" : ",") + R"({"name":"W)" + wave +
            R"(","components":[{"type":"SpawnPoint","spawnType":"Wave","spawnMethod":"OnInterval","spawnInterval":2,"spawnCount":3}]},
                     {"name":"T)" +
            wave + R"(","components":[{"type":"Collider"},{"type":"StageTrigger",
                       "conditions":[{"type":"WaveStart","intParameter":)" +
            wave + R"(}],"actions":[{"type":"ActivateSpawnPoint","objParameter":"L/W)" + wave + R"("}]}]})";
    Begin(markers.c_str(), GameModeType::Defense);
    // The first wave has begun before anyone could subscribe, so its time is entered by hand.
    std::vector<float> begun = {time};
    stage->WaveStartedEvent.Add([&](int) { begun.push_back(time); });
    float last = 0;
    ActorManager::Instance().ActorAdded.Add([&](IActor&) { last = time; });
    EXPECT_EQ(stage->CurWave(), 1);
    // Three spawns with 2 s between them last (3 - 1) * 2 = 4 s; nothing is added after the last.
    EXPECT_FLOAT_EQ(stage->Mode().CalcWaveLength(2), 4);
    Pass(30);
    ASSERT_EQ(begun.size(), 3u);
    // The first wave sends until 4, and 5 s later comes 9. The second sends until 13, and 8 s
    // later comes 21. The third sends its last at 25.
    EXPECT_NEAR(begun[1], 9, 0.3f);
    EXPECT_NEAR(begun[2], 21, 0.3f);
    EXPECT_NEAR(last, 25, 0.3f);
    // There are only three waves, so a fourth is refused. Having sent everybody isn't enough to be
    // cleared either: nobody has been killed so far, and only when the actors are gone does it
    // hold.
    EXPECT_FALSE(stage->StartWave(4));
    EXPECT_FALSE(stage->IsAllWaveCleared());
    ActorManager::Instance().DestroyAll();
    EXPECT_TRUE(stage->IsAllWaveCleared());
}

/// One enemy of three has a coin; the last coin is all that is left of the stage's gold.
TEST_F(StageRulesTest, EnemiesDropTheGoldThatTheStagePays) {
    PayInCoins(1000);
    Begin(R"({"name":"Foes","components":[{"type":"SpawnPoint","spawnCount":4}]})");
    std::vector<int32_t> coins;
    auto& drops = *stage->Object().Get<StageDropManager>();
    drops.GetEvent.Add([&](StageDropType, int32_t amount, StageObject&) { coins.push_back(amount); });
    auto& foes = At<SpawnPoint>("Foes");
    foes.Activate();
    // Four spawns of two make eight enemies, and at one coin for three of them that gives two
    // coins. The pause lets the coin come in and the next two appear.
    for (int i = 0; i < 4; ++i) {  // two of them each time
        KillAll(foes);
        Pass(0.6f);
    }
    ASSERT_EQ(coins.size(), 2u);
    // The first coin may stray from an even half, but the last takes whatever remains, so the sum
    // is exact.
    EXPECT_NEAR(coins[0], 500, 100);
    EXPECT_EQ(coins[0] + coins[1], 1000);
    EXPECT_EQ(drops.RemainedStageObjectCount(), 0);
}

/// What it holds is taken out of the stage's gold, and it is nobody whom one has to beat.
TEST_F(StageRulesTest, AChestOnTheFieldHoldsAShareOfTheGold) {
    PayInCoins(1000);
    const auto tenth = std::make_shared<ChestDropData>();
    tenth->dropType = ChestDropType::Coin;
    tenth->chance = 1;
    tenth->amount = 10;
    // Writes through the const of the balance table. The list is replaced as a whole, so this one
    // entry is all that a chest can draw from.
    const_cast<StageBalanceData&>(StageRows()).chestNormalDropDatas = {tenth};
    Begin(R"({"name":"Chest","components":[{"type":"SpawnPoint","spawnType":"Chest","spawnMethod":"OnStart","range":0}]},
             {"name":"Foes","components":[{"type":"SpawnPoint","groupId":1,"spawnCount":2}]})");
    std::vector<int32_t> coins;
    stage->Object().Get<StageDropManager>()->GetEvent.Add([&](StageDropType, int32_t amount, StageObject&) { coins.push_back(amount); });
    // OnStart needs no Activate. A chest is one actor, although the set has two units.
    ASSERT_EQ(At<SpawnPoint>("Chest").Actors().size(), 1u);
    EXPECT_FALSE(ActorManager::Instance().HasEnemyByTeamFlag(TeamFlagType::Red, false));
    EXPECT_EQ(stage->LampCount(), 1);
    KillAll(At<SpawnPoint>("Chest"));
    Pass(0.6f);
    // An amount of 10 is taken as percent: 10 % of 1000 is 100. The other 900 stay for the
    // enemies, whose four deaths make a single coin.
    EXPECT_EQ(coins, std::vector<int32_t>{100});
    auto& foes = At<SpawnPoint>("Foes");
    foes.Activate();
    for (int i = 0; i < 2; ++i) {
        KillAll(foes);
        Pass(0.6f);
    }
    EXPECT_EQ(coins, (std::vector<int32_t>{100, 900}));
}

/// 12 m of ground, 2 m wide. 15 is the layer on which one walks.
constexpr const char* Path = R"({"name":"G","components":[{"type":"Ground"}],"children":[
    {"name":"Walk","layer":15,"position":[0,-0.5,0],"components":[{"type":"Collider","size":[12,1,2]}]}]})";

TEST_F(StageRulesTest, ThingsStandInTheWayUntilTheyOpenOrBreak) {
    // The walkable box is 1 m high with its middle at -0.5, so its surface lies at height 0. The
    // door is as wide as the path, which leaves no way around it.
    Begin((std::string(Path) + R"(,{"name":"Door","layer":20,"components":[{"type":"Collider","size":[0.5,2,2]},
                                    {"type":"Prop","isBreakable":true}]})")
              .c_str());
    const auto canPass = [] { return PathFinder::CanMove({-4, 0, 0}, {4, 0, 0}); };
    Pass(0.1f);
    auto& door = At<Prop>("Door");
    EXPECT_FALSE(canPass());
    // The way changes with the call itself; no time has to pass for the animation.
    door.PlayAnimation("Open", 1);
    EXPECT_TRUE(canPass());
    door.PlayAnimation("Close", 1);
    EXPECT_FALSE(canPass());
    EXPECT_FALSE(door.IsDead());
    // Damage without an attacker also counts, and one point breaks the door. Breaking frees the
    // way for good, while opening leaves the prop alive.
    door.Exec(&DamageCmd::Create(nullptr, door, 1, 0));
    EXPECT_TRUE(door.IsDead());
    EXPECT_TRUE(canPass());
}

/// A ferry of 2 m over the middle 4 m: one can step on it at one end, and off at the other.
TEST_F(StageRulesTest, PlatformsCarryWhoeverStandsOnThem) {
    // The ferry is 2 m long: at A it covers -2 to 0, at B 0 to 2. Walk is one piece from -6 to 6,
    // yet the stretch that the ferry serves can be walked only where the ferry is. The rider has
    // no AI and no spawn range, so he starts exactly at -1 and any change of his place comes from
    // the platform.
    Begin((std::string(Path) + R"(,{"name":"A","position":[-1,0,0],"components":[{"type":"MovingPlatformPath"}]},
              {"name":"B","position":[1,0,0],"components":[{"type":"MovingPlatformPath"}]},
              {"name":"Ferry","position":[-1,0,0],"components":[{"type":"Collider","size":[2,0.2,2]},
                {"type":"MovingPlatform","paths":["L/A","L/B"],"stayTime":1}]},
              {"name":"Rider","position":[-1,0,0],"components":[{"type":"SpawnPoint","range":0,"disableAI":true}]})")
              .c_str());
    Pass(0.1f);
    auto& rider = At<SpawnPoint>("Rider");
    rider.Activate();
    const auto reaches = [](float from, float to) { return PathFinder::CanMove({from, 0, 0}, {to, 0, 0}); };
    EXPECT_TRUE(reaches(-5, -1));
    EXPECT_FALSE(reaches(-5, 5));
    EXPECT_FALSE(reaches(5, 1));
    const float before = rider.Actors()[0]->Position().x;
    // 1 s of rest and 2 s for the 2 m at 1 m/s; the extra 0.1 s falls into the rest at B.
    Pass(3.1f);  // a rest, and 2 m
    EXPECT_NEAR(rider.Actors()[0]->Position().x, before + 2, 0.1f);
    EXPECT_TRUE(reaches(5, 1));
    EXPECT_FALSE(reaches(-5, 5));

    Pass(1.1f);  // it goes back; a push that began before holds him where he was
    IActor& pushed = *rider.Actors()[0];
    const Vec3 place = pushed.Position();
    // Each round puts him back and then runs one step, so the platform has the last word. He is
    // held near 0.8 while the ferry's edge moves back to about 0.3, so he must be brought along to
    // that edge.
    for (float held = 0; held < 1.5f; held += StepLength) {
        pushed.SetPosition(place);
        Pass(StepLength);
    }
    EXPECT_LE(pushed.Position().x, At<MovingPlatform>("Ferry").Object().Position().x + 1) << "nobody stands on water";
}

}  // namespace
}  // namespace game
