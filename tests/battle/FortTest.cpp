/*
 * Checks forts from both sides: the layout, where each room takes a limited number of a kind, and
 * the attack, which goes from room to room. Fort makes the record of the defenders, and Attack
 * turns it into a running battle with a company in the session from which heroes can be exchanged.
 * An attack repeats one cycle: PrepareBattle, StartBattle, then steps until the mode reaches its
 * next intermission or the battle has a result. The tests step the battle themselves wherever they
 * have to change something at a certain moment of that cycle.
 */
#include <gtest/gtest.h>

#include <optional>

#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/fort/GameMode_GuildWarOffense.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "data/GuildWarRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "tests/battle/BattleRunner.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

/// Heroes at those places, all of a company.
Ptr<GuildWarFortressSchema> Fort(std::initializer_list<Vec2> places, int32_t level = 1) {
    const auto fort = std::make_shared<GuildWarFortressSchema>();
    fort->season = 1;
    fort->team = std::make_shared<TeamSchema>();
    for (const Vec2 place : places) {
        constexpr int32_t Races[] = {1, 2, 3};
        // The number of locations is read before this hero is added, so the races go 1, 2, 3 and
        // the fourth hero is of race 1 again.
        const Ptr<ActorSchema> hero = GameCharacterMaker::MakeStranger(Races[fort->heroLocations.size() % std::size(Races)], level);
        fort->team->actors.push_back(hero);
        // A hero is found by his id, which is why he has to be in the team as well as among the
        // locations.
        const auto location = std::make_shared<GuildWarFortressHeroLocationSchema>();
        *location = {hero->_id, place.x, place.y};
        fort->heroLocations.push_back(location);
    }
    return fort;
}

TEST_F(GameFixture, ARoomOfAFortHoldsSoManyOfAKind) {
    const BattleContent content;
    BattleContent::AddGround(app.GetWorld(), "House_Fort");
    Stage::Instance()->Init(GameModeType::GuildFortressLayout, 0, nullptr);
    const Ptr<GuildWarFortressSchema> fort = Fort({{-4, -3}, {0, -3}, {4, -3}, {0, -23}});
    const auto own = std::make_shared<GuildWarFortressUnitSchema>();
    *own = {"tower", 106};  // three squares wide
    fort->units.push_back(own);
    const auto place = std::make_shared<GuildWarFortressUnitLocationSchema>();
    *place = {"tower", 0.5f, -7.5f, 90};
    fort->unitLocations.push_back(place);
    GuildFortress& fortress = GuildFortress::Instance();
    fortress.Load(*fort);

    using enum GuildFortressUnitCategoryType;
    // Any point of a room stands for the whole room: no unit is centred on either of these, yet
    // three heroes count for the first and one for the second.
    const Vec3 first{0, 0, -6}, second{0, 0, -26};
    EXPECT_EQ(fortress.GetPopulation(Hero, first), 3);
    EXPECT_EQ(fortress.GetPopulation(Hero, second), 1);
    EXPECT_EQ(fortress.GetPopulation(Tower, first), 1);
    // Full means that as many are there as may be. The three heroes make the room full, and still
    // none of them is in the wrong place below; the fourth is.
    EXPECT_TRUE(fortress.IsMaxPupulation(Hero, first));
    EXPECT_FALSE(fortress.IsMaxPupulation(Hero, second));
    for (const auto& actor : ActorManager::Instance().Actors())
        EXPECT_FALSE(static_cast<GuildFortressUnit&>(*actor).IsInWrongPlace()) << actor->Position().x << ", " << actor->Position().z;

    // A unit is created even where it may not stay, and IsInWrongPlace tells so afterwards. A
    // point that belongs to no room gives null instead.
    const auto put = [](Vec3 at) {
        return GuildFortress::CreateUnit(GuildFortressUnitContext::Create(GameCharacterMaker::MakeStranger(1, 1)), at, 0, false);
    };
    EXPECT_TRUE(put({-4, 0, -9})->IsInWrongPlace()) << "one too many in the first room";
    EXPECT_FALSE(put({4, 0, -23})->IsInWrongPlace());
    EXPECT_TRUE(put({0, 0, -23})->IsInWrongPlace()) << "somebody stands there";
    EXPECT_EQ(put({0, 0, -16}), nullptr) << "between two rooms";
}

// ---- the attack ----

/// Heroes of a new company go through a fort with its second room empty. Others of theirs come in for those who are spent.
struct Attack {
    // Both heroes and defenders are levels, not numbers of people: 60 against 10 is an easy
    // attack, 1 against 60 a hopeless one.
    Attack(int32_t seed, int32_t heroes, int32_t defenders) {
        const auto attack = std::make_shared<GuildWarBattle>();
        attack->units.push_back(std::make_shared<GuildWarFortressUnitSchema>());
        *attack->units[0] = {"hand", 210};  // a hired creature, as strong as there are
        // Three defenders each stand around z = -3, -43 and -63. The second room, around z = -23,
        // gets nobody.
        attack->fortress = Fort({{-3, -3}, {3, -3}, {0, -6}, {-3, -43}, {3, -43}, {0, -46}, {-3, -63}, {3, -63}, {0, -66}}, defenders);
        const Ptr<BattleViewParam> param = GuildWarBattle::ParamOf(attack);
        param->battleSeed = seed;
        battle.emplace(param, "House_Fort", heroes);
        mode = Stage::CurrentMode().As<GameMode_GuildWarOffense>();
        const auto team = std::make_shared<TeamSchema>();
        // Eight heroes of races 4 to 11, as strong as those who fight. The tests take their
        // replacements from here.
        for (int32_t race = 4; race < 12; ++race) team->actors.push_back(GameCharacterMaker::MakeStranger(race, heroes));
        Session::Instance().Init(team);
    }
    /// Until it is over, as somebody would who never waits.
    void Play() {
        constexpr float Patience = 600;
        // The limit ends a battle that nobody wins. Its result is then still None, and the
        // expectation of the test fails instead of the loop running on.
        while (battle->Result() == BattleResult::None && battle->Seconds() < Patience) {
            // PrepareBattle may refuse. The battle then goes on by a step and is asked again.
            if (mode->IsInIntermission() && mode->PrepareBattle()) mode->StartBattle();
            battle->Step();
        }
    }
    std::optional<BattleRunner> battle;
    // Belongs to the stage and not to this struct, so it may be used no longer than the battle
    // lives.
    GameMode_GuildWarOffense* mode;
};

TEST(Fort, IsTakenRoomByRoom) {
    const BattleContent content;
    for (const int32_t seed : {1, 7, 50}) {
        Attack attack(seed, 60, 10);
        attack.Play();
        ASSERT_EQ(attack.battle->Result(), BattleResult::GameClear) << seed;
        const List<float>& times = attack.mode->AreaClearTimes();
        ASSERT_EQ(times.size(), 4u);
        // The second room is entry 1. With nobody to fight there it takes no time, but it has its
        // entry, so four times are expected and three of them are above zero.
        for (size_t i = 0; i < times.size(); ++i) EXPECT_EQ(times[i] > 0, i != 1) << "room " << i + 1 << " in " << times[i] << " s";
    }
}

TEST(Fort, ThrowsTheWeakOut) {
    const BattleContent content;
    Attack attack(1, 1, 60);
    attack.Play();
    EXPECT_EQ(attack.battle->Result(), BattleResult::GameOver);
    EXPECT_TRUE(attack.mode->AreaClearTimes().empty());
    // No room has fallen, so the counts are still those of the first one, with its three
    // defenders.
    EXPECT_EQ(attack.mode->EnemyNumInCurArea(), 3);
    EXPECT_LT(attack.mode->KillNumInCurArea(), 3);
}

/// A tenth of what one can have stays behind with each room; nobody dies of it.
TEST(Fort, TheWayToTheNextRoomCostsHealth) {
    const BattleContent content;
    Attack attack(1, 60, 10);
    const float step = BattleManualUpdator::DefaultUpdateInterval;
    ASSERT_TRUE(attack.mode->PrepareBattle());
    attack.mode->StartBattle();
    // Stops when at most one step is left before the warp, so that hardly anything else can change
    // the health set below before the way takes its share.
    while (attack.battle->Result() == BattleResult::None &&
           (attack.mode->CurState() != GameMode_GuildWarOffense::State::PostBattle || attack.mode->TimeToWarp() > step))
        attack.battle->Step();
    const auto heroes = Stage::PlayerGroup()->Actors();
    heroes[0]->SetCurHp(heroes[0]->MaxHp());
    // A tenth of the maximum is more than these 0.06, so he has to be kept just above zero. A
    // tenth of his current health would leave 0.054 and miss the bound of 0.01 below.
    heroes[1]->SetCurHp(heroes[1]->MaxHp() * 0.06f);
    while (attack.mode->CurState() == GameMode_GuildWarOffense::State::PostBattle) attack.battle->Step();
    EXPECT_NEAR(heroes[0]->CurHpRatio(), 0.9f, 0.01f);
    EXPECT_LT(heroes[1]->CurHpRatio(), 0.01f);
    EXPECT_FALSE(heroes[1]->IsDead());
}

/// Somebody who has fought comes back as hurt as he went, until the next room begins without him.
TEST(Fort, WhoeverStaysOutsideStaysOutside) {
    const BattleContent content;
    Attack attack(1, 60, 10);
    GameMode_GuildWarOffense& mode = *attack.mode;
    // Fights for one room: it returns in the intermission before the next, or when the battle has
    // a result.
    const auto fight = [&] {
        ASSERT_TRUE(mode.PrepareBattle());
        mode.StartBattle();
        while (attack.battle->Result() == BattleResult::None && !mode.IsInIntermission()) attack.battle->Step();
    };
    fight();
    // The record and the health are kept here because the actor himself is exchanged. The tests
    // below fetch whoever is at index 1 anew after each change.
    const Ptr<ActorSchema> veteran = Stage::PlayerGroup()->Actors()[1]->Parameter().Schema(), fresh = Team().actors.front();
    const float health = Stage::PlayerGroup()->Actors()[1]->CurHp();
    ASSERT_TRUE(mode.ChangeHero(veteran->_id, fresh));
    // He returns to the same place in the group, with exactly the health he left with rather than
    // a full one.
    ASSERT_TRUE(mode.ChangeHero(fresh->_id, veteran));
    EXPECT_EQ(Stage::PlayerGroup()->Actors()[1]->Parameter().ActorId(), veteran->_id);
    EXPECT_EQ(Stage::PlayerGroup()->Actors()[1]->CurHp(), health);
    ASSERT_TRUE(mode.ChangeHero(veteran->_id, fresh));
    // While the intermission lasts he may still be called back. The next fight, begun without him,
    // ends that.
    EXPECT_TRUE(mode.IsUsableHero(veteran->_id));
    fight();
    EXPECT_FALSE(mode.IsUsableHero(veteran->_id));
}

/// What he did in the rooms before is still told in the end.
TEST(Fort, WhoeverBleedsToDeathAfterTheFightStaysOut) {
    const BattleContent content;
    Attack attack(1, 60, 10);
    GameMode_GuildWarOffense& mode = *attack.mode;
    const auto wait = [&](GameMode_GuildWarOffense::State state) {
        while (attack.battle->Result() == BattleResult::None && mode.CurState() != state) attack.battle->Step();
    };
    ASSERT_TRUE(mode.PrepareBattle());
    mode.StartBattle();
    wait(GameMode_GuildWarOffense::State::PostBattle);
    // The id is kept because it is all that is needed of him once he is dead and replaced.
    const String fallen = Stage::PlayerGroup()->Actors()[1]->Parameter().ActorId();
    // Dies without a killer after the room is won but before the next intermission, a moment at
    // which no fight is going on.
    Stage::PlayerGroup()->Actors()[1]->Dead(nullptr);
    wait(GameMode_GuildWarOffense::State::PreBattle);
    EXPECT_FALSE(mode.IsUsableHero(fallen));
    // A fallen hero can be exchanged although he can no longer be used. His statistics are found
    // by his id, so they must outlast his place in the group.
    ASSERT_TRUE(mode.ChangeHero(fallen, Team().actors.front()));
    EXPECT_TRUE(BattleStatManager::Instance().GetBattleStat(fallen));
}

/// The points of entry are the heroes': he comes along beside the first who can stand, and nobody else has to stand in him.
TEST(Fort, AHiredCreatureGoesOnBesideTheHeroes) {
    const BattleContent content;
    for (const size_t heroes : {4, 1}) {
        SCOPED_TRACE(heroes);
        Attack attack(1, 60, 10);
        GameMode_GuildWarOffense& mode = *attack.mode;
        // Asks for the group anew each time, since it changes during the test. The loop below
        // takes heroes out from the back, with null for the one who would replace them.
        const auto group = [] { return Stage::PlayerGroup()->Actors(); };
        while (group().size() > heroes) ASSERT_TRUE(mode.ChangeHero(group().back()->Parameter().ActorId(), nullptr));
        ASSERT_TRUE(mode.PrepareBattle());
        mode.StartBattle();
        ASSERT_TRUE(mode.SummonMercenary("hand"));
        // The creature just summoned is the last in the list. The reference is tested with the
        // state below, because the distances mean nothing if he is gone.
        const Ref<IActor> hand = ActorManager::Instance().Actors().back();
        for (int32_t room = 2; room <= 3; ++room) {
            SCOPED_TRACE(room);
            // With several heroes the first one dies before the third room, so the creature has to
            // find his place beside the next who stands.
            if (room == 3 && heroes > 1) group().front()->Dead(nullptr);
            while (attack.battle->Result() == BattleResult::None && !mode.IsInIntermission()) attack.battle->Step();
            // In the intermission the current area is already the room to come, so after the first
            // fight its id is 2.
            ASSERT_TRUE(mode.IsInIntermission() && mode.CurArea()->Id() == room && hand);
            // The lone hero gets a companion when the creature has already arrived, so the
            // newcomer must not be put on top of him.
            if (heroes == 1 && room == 2) ASSERT_TRUE(mode.ChangeHero(Empty, Team().actors.front()));
            auto standing = group();
            // The dead stay in the group, so they are taken out of this copy before the first is
            // looked at.
            std::erase_if(standing, [](const auto& hero) { return hero->IsDead(); });
            EXPECT_LT(Length(standing[0]->Position() - hand->Position()), 2);
            for (const auto& hero : standing)
                EXPECT_GT(Length(hero->Position() - hand->Position()), hero->Radius() + hand->Radius()) << hero->Position().x;
            mode.StartBattle();
        }
    }
}

}  // namespace
}  // namespace game
