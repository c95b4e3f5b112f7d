/*
 * Plays whole survival runs on automatic control and checks what is reported, who stands in the
 * ring, which hazards strike and which gifts are won. Begin() fills a KeptRun, opens a door and
 * builds the BattleRunner from both, so a changed tag, bonus or seed has to be set before that
 * call. The tests then step the battle until a condition holds and read the outcome from the run
 * or the mode's context. The last two tests check gold shares and the dealing of squads without a
 * battle.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/rules/stage/StageObject.h"
#include "battle/rules/survival/GameMode_SurvivalPvp.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "engine/object/Template.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/KeptRun.h"

namespace game {
namespace {

class ShutDoorsTest : public testing::Test {
protected:
    BattleContent content;
    std::shared_ptr<KeptRun> run = std::make_shared<KeptRun>();
    std::unique_ptr<BattleRunner> battle;
    int32_t seed = 5;

    static constexpr size_t Nobody = 99;
    // The first inRing heroes are sent in with full life, except hero 1, who starts at half, and
    // the one named by fallen, who starts at 0. The other owned heroes wait outside. Begin(60, 6,
    // 5, 1, 3) gives lives of 1, 0.5, 1, 0 and 1 and leaves hero 5 waiting.
    void Begin(int32_t level, size_t owned, size_t inRing, int32_t cycle = 1, size_t fallen = Nobody) {
        run->team = KeptRun::Company(level, owned);
        for (size_t i = 0; i < inRing; ++i) run->SendIn(i, i == fallen ? 0 : i == 1 ? 0.5f : 1);
        run->standing.door = run->Open(cycle);
        const Ptr<BattleViewParam> param = SurvivalPvpBattle::ParamOf(run);
        param->battleSeed = seed;
        battle = std::make_unique<BattleRunner>(param, "Kelmar_Stronghold");
        Stage::CurrentMode().SetAutoBattleMode(AutoBattleModeType::FullAuto);
        Stage::PlayerGroup()->ChangeControlActor(nullptr);
    }
    // The limit is compared with the battle's whole Seconds(), not with the time since this call,
    // and a decided result ends the loop too. The condition is asked once more at the end, so it
    // must bear being evaluated twice without a step between.
    template <class Until>
    bool StepUntil(Until until, float seconds = 400) {
        while (!until() && battle->Seconds() < seconds && battle->Result() == BattleResult::None) battle->Step();
        return until();
    }
    SurvivalPvpContext& Context() { return Stage::CurrentMode().As<GameMode_SurvivalPvp>()->Context(); }
    void SetUp() override {
        // The hook is static and outlives a test, so each test sets it and TearDown() takes it
        // back. A file that yields no Json gives null.
        AssetLoader<const Template>::load = [](const String& path) -> Ptr<const Template> {
            const Ptr<const Json> own = Json::Load("content/template/" + std::string(path.View()) + ".json", nullptr);
            return own ? Template::Read(own, path) : nullptr;
        };
    }
    void TearDown() override {
        // The battle goes before the hook, so that the loader is there for as long as a battle
        // exists.
        battle.reset();
        AssetLoader<const Template>::load = nullptr;
    }
};

TEST_F(ShutDoorsTest, DoorAfterDoorIsShutAndWhatWasDoneThereIsTold) {
    Begin(60, 5, 5);
    EXPECT_NEAR(Stage::PlayerGroup()->Actors()[1]->CurHpRatio(), 0.5f, 0.01f);
    // Starting at door 1, two reports mean that the third door is current. A timeScore covers one
    // door, so both are added up below, while score is a running total and only the last one has
    // to match.
    ASSERT_TRUE(StepUntil([&] { return run->told.size() == 2; }));
    EXPECT_GT(run->told[0].score, run->told[0].timeScore);
    EXPECT_EQ(run->told[0].changedActorStates.size(), 5u);
    EXPECT_EQ(Context().CurCycle(), 3);
    EXPECT_EQ(Context().TimeScore(), run->told[0].timeScore + run->told[1].timeScore);
    EXPECT_EQ(Context().Score(), run->told[1].score);  // nothing is credited twice
}

TEST_F(ShutDoorsTest, WhoFallsStaysOutUntilNobodyIsLeft) {
    // Heroes of level 5 are meant to lose at door 9. Seven are owned and five begin, so exactly
    // two can still come in before nobody is left.
    Begin(5, 7, 5, 9);
    const auto rows = [] {
        std::vector<String> ids;
        for (const auto& hero : Stage::PlayerGroup()->Actors()) ids.push_back(hero->Parameter().ActorId());
        return ids;
    };
    int cameIn = 0;
    Context().Changed.Add([&, before = rows()](IActor&) mutable {
        ++cameIn;
        const auto now = rows(), last = std::exchange(before, now);
        // Adds 1 for each place whose id differs from the line-up before: a b c d e turning into a
        // f c d e gives 1, while a newcomer who shifted the others would give more.
        EXPECT_EQ(std::inner_product(now.begin(), now.end(), last.begin(), 0, std::plus(), std::not_equal_to()), 1)
            << "the others keep their places";
    });
    ASSERT_TRUE(StepUntil([&] { return battle->Result() != BattleResult::None; }));
    // A run that ends with the whole team dead still counts as GameClear.
    EXPECT_EQ(battle->Result(), BattleResult::GameClear);
    EXPECT_EQ(cameIn, 2);
    for (const auto& hero : Team().actors) EXPECT_EQ(Context().GetActorStateType(hero->_id), SurvivalPvpActorStateType::Dead);
}

TEST_F(ShutDoorsTest, WhoHadFallenBeforeABreakMakesRoomForAnother) {
    // Hero 3 enters with no life, so he is queued for replacement before the first step and hero 5
    // takes a place. He did not die in this battle, which is why Fell must stay silent.
    Begin(60, 6, 5, 1, 3);
    int fell = 0;
    String cameIn = Empty;
    Context().Fell.Add([&](IActor&, IActor*, int32_t) { ++fell; });
    Context().Changed.Add([&](IActor& actor) { cameIn = actor.Parameter().ActorId(); });
    EXPECT_TRUE(Stage::PlayerGroup()->Actors()[3]->IsDead());
    EXPECT_EQ(Stage::PlayerGroup()->Actors()[3]->CurHpRatio(), 0) << "his bar looks full";
    EXPECT_EQ(Context().DeadActorsToChange.size(), 1u);
    ASSERT_TRUE(StepUntil([&] { return !cameIn.empty(); }, 10));
    EXPECT_EQ(cameIn, KeptRun::IdOf(5));
    EXPECT_TRUE(Context().DeadActorsToChange.empty());
    EXPECT_EQ(fell, 0);
}

TEST_F(ShutDoorsTest, WhoeverIsStrongAgainstTheDaysElementStrikesHarder) {
    // Taken from the race of the company's first hero, because the damage of the hero in the first
    // place is measured below.
    run->attrTag = RaceData::GetStrongTag(RowOf::Race(KeptRun::Company(60, 1)->actors[0]->race)->tag);
    Begin(60, 5, 5);
    const IActor* opponent = nullptr;
    ASSERT_TRUE(StepUntil([&] {
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && actor->TeamFlag == TeamFlagType::Blue) opponent = actor.Get();
        return opponent != nullptr;
    }));
    const ActorParameterBase& hero = Stage::PlayerGroup()->Actors()[0]->Parameter();
    EXPECT_GT(BattleRows().CalcStrongWeakTagDamage(hero, opponent->Parameter(), 100), 100);
}

/// Whoever falls between the question and its answer is told of with the next door.
TEST_F(ShutDoorsTest, ADeathDuringAQuestionIsNotForgotten) {
    Begin(60, 5, 5);
    run->answersLate = true;
    ASSERT_TRUE(StepUntil([&] { return bool(run->late); }));
    const Ref<IActor> fallen = Stage::PlayerGroup()->Actors()[2];
    fallen->Dead(nullptr);
    // The callback is taken out of late before it runs, so a new question asked while it is
    // running is not wiped out afterwards.
    std::exchange(run->late, nullptr)(run->Open(2));
    const auto states = Context().BuildChangedActorStates();
    EXPECT_TRUE(std::ranges::any_of(states, [](const auto& state) { return state->actorId == KeptRun::IdOf(2) && state->hpRate == 0; }));
}

// ---- what comes up beside them ----

int CountOf(int32_t race) {
    return int(std::ranges::count_if(ActorManager::Instance().Actors(), [race](const auto& actor) {
        return actor && !actor->IsDead() && actor->Parameter().RaceType() == race;
    }));
}
/// Nobody strikes, nobody falls, and the door stays open.
void LayDownArms() {
    // Only heroes are touched, so hazards go on acting. The callers repeat this before each step,
    // which also covers a hero who has joined since.
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Hero) {
            actor->IsImmortal = true;
            actor->AISystem().SetEnabled(false);
        }
}

TEST_F(ShutDoorsTest, EachHazardComesInItsTimeAndHurts) {
    // The first hit by the given race must fall between from and until, in seconds of battle time.
    // Roots and brambles share a race, so only the door tells them apart.
    struct {
        int32_t cycle, race;
        float from, until;
    } cases[] = {{3, SurvivalPvpConsts::RaceTypeForCannon, 15, 40},
                 {4, SurvivalPvpConsts::RaceTypeForDamageAreaActor, 12, 45},  // roots
                 {5, SurvivalPvpConsts::RaceTypeForDamageAreaActor, 30, 45},  // brambles
                 {1, SurvivalPvpConsts::RaceTypeForWorldboss, 80, 110}};
    for (const auto& c : cases) {
        // Assigning a new runner would build it before the old one is destroyed. The reset keeps
        // two battles from existing at once on the shared Stage.
        battle.reset();
        run = std::make_shared<KeptRun>();
        Begin(60, 5, 5, c.cycle);
        ASSERT_TRUE(StepUntil([&] { return Context().BattleTime() > 0; }));
        float first = 0;
        struct Listener : Living {
        } listener;
        for (const auto& hero : Stage::PlayerGroup()->Actors())
            hero->Events().Damaged.Add(&listener, [&](IActor&, const DamageInfo& blow) {
                // Zero means not hit yet. If no blow lands before until, first stays 0 and fails
                // the comparison with from, so a hazard that never comes is caught as well.
                if (first == 0 && blow.attacker && blow.attacker->Parameter().RaceType() == c.race) first = Context().BattleTime();
            });
        while (Context().BattleTime() < c.until) {
            LayDownArms();
            battle->Step();
        }
        EXPECT_GE(first, c.from) << "door " << c.cycle;
    }
}

/// The last one comes for the slow and goes again. Later it ends the run.
TEST_F(ShutDoorsTest, TheLastCurtainGoesAgainAndComesBackForEverybody) {
    Begin(60, 5, 5);
    ASSERT_TRUE(StepUntil([&] { return Context().BattleTime() > 0; }));
    const auto isThere = [] { return CountOf(SurvivalPvpConsts::RaceTypeForWorldboss) > 0; };
    // Unlike StepUntil(), this limit is battle time, and the heroes are disarmed before each step.
    // The calls below follow one another in the same battle, so each goes on where the last one
    // stopped.
    const auto wait = [&](auto until, float latest) {
        while (!until() && Context().BattleTime() < latest && battle->Result() == BattleResult::None) {
            LayDownArms();
            battle->Step();
        }
        return until();
    };
    EXPECT_TRUE(wait(isThere, 91));
    EXPECT_TRUE(wait([&] { return !isThere(); }, 130));
    EXPECT_TRUE(wait(isThere, 181));
    EXPECT_TRUE(wait([&] { return battle->Result() == BattleResult::GameClear; }, 200));
    // LayDownArms() has made the heroes immortal, yet the last return must still leave nobody
    // alive.
    EXPECT_EQ(Stage::PlayerGroup()->LiveActorCount(), 0);
}

TEST_F(ShutDoorsTest, GiftsAreWonByThoseWhoFight) {
    enum { Gold, Chests, Buffs, Draughts };
    seed = 6;  // chests get away now and then
    struct {
        int32_t idx, cycle, won;
    } cases[] = {{0, 2, Gold}, {1, 3, Chests}, {2, 7, Buffs}, {3, 2, Draughts}};
    for (const auto& c : cases) {
        battle.reset();
        run = std::make_shared<KeptRun>();
        // The gift has to be in the standing before Begin() builds the battle from it. The won
        // column picks the counter that must rise; the others may move freely.
        run->standing.bonusStates.push_back(std::make_shared<SurvivalPvpBonusStateSchema>());
        *run->standing.bonusStates.back() = {.cycle = c.cycle, .idx = c.idx, .seed = 7};
        Begin(60, 5, 5, c.cycle);
        int won[4] = {};
        struct Listener : Living {
        } listener;
        for (const auto& hero : Stage::PlayerGroup()->Actors()) {
            hero->IsImmortal = true;  // however hard the door is
            hero->Events().Healed.Add(&listener, [&](IActor&, const HealInfo& heal) { won[Draughts] += heal.isPotion; });
        }
        // This condition also acts: before each step it puts the first hero on a draught that lies
        // there, so that he picks it up. The three counters are assigned, not added to, so the
        // extra evaluation at the end does no harm.
        const bool isWon = StepUntil([&] {
            const StageObject* draught = Stage::Instance()->Object().Get<StageDropManager>()->FirstPotion();
            if (draught && Stage::PlayerGroup()->Actors()[0]) Stage::PlayerGroup()->Actors()[0]->SetPosition(draught->Object().Position());
            won[Gold] = Context().BonusGold;
            won[Chests] = Context().BonusChestCount();
            won[Buffs] = int(Context().BuffValList().size());
            return won[c.won] > 0;
        });
        EXPECT_TRUE(isWon) << "gift " << c.idx;
    }
}

TEST(GoldDistributorTest, TheLastBlowTakesWhatIsLeft) {
    GoldDistributor wall(1, 1000, 100);
    std::vector<int32_t> shares;
    for (int i = 0; i < 100; ++i) shares.push_back(wall.Distribute());
    // 1000 over 100 blows is 10 on average, with shares varying around it. The sum must still be
    // exact, and a blow after the hundredth gets 0.
    EXPECT_EQ(std::vector<int32_t>(shares.begin(), shares.begin() + 6), (std::vector<int32_t>{10, 11, 10, 11, 9, 9}));
    EXPECT_EQ(std::accumulate(shares.begin(), shares.end(), 0), 1000);
    EXPECT_EQ(wall.Distribute(), 0);
}

Ptr<ActorSchema> Somebody(const char* id, int32_t race) {
    const auto actor = std::make_shared<ActorSchema>();
    actor->_id = id;
    actor->race = race;
    return actor;
}
TEST(SurvivalPvpWavesTest, RacesAreSpreadAndNeighboursDiffer) {
    const List<Ptr<ActorSchema>> pool{Somebody("a", 7), Somebody("b", 7), Somebody("c", 7),
                                      Somebody("d", 3), Somebody("e", 3), Somebody("f", 5)};
    // The generator comes by value, so each call starts from its own seed. The draws have a fixed
    // order, the unused choice, the number of squads, the squads and then the boss's time, and the
    // expected values hold only for that order.
    const auto deal = [&pool](MersenneTwister random, int32_t from, int32_t to, float boss) {
        random.Next(0, 0);  // which monsters: there is one kind of choice
        std::string waves;
        for (const auto& squad :
             SurvivalPvpWaves::GetOrderedSquads(pool, SurvivalPvpWaves::SetOpponentSquads(random.Next(from, to), pool, random))) {
            for (const auto& slot : squad->slots) waves += slot->actorId.View();
            waves += ' ';
        }
        if (boss > 0) EXPECT_NEAR(SurvivalPvpGimmickManager::GetWorldBossSpawnTime({60, 80}, random), boss, 0.01f);
        return waves;
    };
    // Each squad ends in a space. Six monsters in four squads make 2, 2, 1 and 1, and a, b and c,
    // all of race 7, stand in different squads. A boss time of 0 skips that check.
    EXPECT_EQ(deal(MersenneTwister(12345), 2, 4, 63.68f), "ae fd b c ");
    EXPECT_EQ(deal(MersenneTwister(1), 3, 3, 0), "da fc eb ");
}

}  // namespace
}  // namespace game
