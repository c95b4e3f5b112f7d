/*
 * Tests the manor defence from its geometry up to whole battles. The first tests check which cells
 * a footprint covers, how it turns, and how a tower's angles behave around 180 degrees. The others
 * start a battle with HoldManor on a named ground, step it with BattleRunner and look at the
 * result, the heroes' targets, the statistics or the ways of the minions. The battle content is
 * created before the runner in each of them, so it is destroyed after it.
 */
#include <gtest/gtest.h>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/manor/Facing.h"
#include "battle/rules/manor/GameMode_ManorDefense.h"
#include "battle/rules/manor/StageGrid.h"
#include "battle/rules/manor/Tower.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "battle/rules/stage/MinionSpawnPoint.h"
#include "data/BalanceManager.h"
#include "data/BattleStatRecords.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/ManorBattles.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class GridTest : public GameFixture {
protected:
    // Runs as the initializer of the member below, when the base fixture and its application
    // already exist. The scene has to be added before the template is instantiated, and the grid
    // is then found through its static instance.
    StageGrid& Make() {
        World& world = app.GetWorld();
        world.AddScene("Field");
        Template::Read(Json::Parse(R"({"name":"Grid","components":[{"type":"StageGrid","gridWidth":12,"gridHeight":12}]})"), "Field")
            ->Instantiate(world);
        return *StageGrid::Instance();
    }
    StageGrid& grid = Make();
};

TEST_F(GridTest, ARowAheadIsCoveredFromTheMiddleOn) {
    StageGrid::Cells cells;
    // A footprint is a place, an angle, a width and a height. At -90 degrees the three cells run
    // toward lower x from the one under the point: 5, 4, 3. Their order is checked too.
    grid.CollectCell({{5.5f, 0, 5.5f}, -90, 1, 3}, cells);
    ASSERT_EQ(cells.size(), 3u);
    for (int32_t i = 0; i < 3; ++i) {
        EXPECT_EQ(cells[size_t(i)]->x, 5 - i);
        EXPECT_EQ(cells[size_t(i)]->y, 5);
    }
}

TEST_F(GridTest, FourTurnsLeadBack) {
    // An even side is centred on a cell edge and an odd one in the middle of a cell. A quarter
    // turn of 2 x 3 swaps the sides, so the centre has to shift by half a cell, and those shifts
    // must cancel out after four turns.
    for (const auto& [at, width, height] : {std::tuple{Vec3{9, 0, 9.5f}, 2, 3}, {Vec3{4, 0, 4}, 2, 2}, {Vec3{5, 0, 3.5f}, 2, 1}}) {
        const Footprint first = grid.Snapped({at, 0, width, height});
        Footprint print = first;
        for (const float angle : {90.0f, 180.0f, 270.0f, 0.0f}) print = grid.Turned(print, angle);
        EXPECT_NEAR(print.at.x, first.at.x, 0.001f) << width << " x " << height;
        EXPECT_NEAR(print.at.z, first.at.z, 0.001f) << width << " x " << height;
    }
}

TEST(Tower, SeesAndTurnsAcrossTheSeamOfAngles) {
    Facing facing;
    facing.SetBase(180);
    // The range is split evenly around the base of 180, so the tower can turn from 135 through 180
    // to -135. An angle of 120 is stopped at 135.
    facing.range = 90;
    EXPECT_FLOAT_EQ(std::abs(facing.Turned(170)), 170);
    EXPECT_FLOAT_EQ(facing.Turned(-170), -170);
    EXPECT_FLOAT_EQ(facing.Turned(120), 135);
    EXPECT_FLOAT_EQ(facing.Turned(-120), -135);
    const Sight sight{.type = TowerSensorType::Sector, .angle = 90, .radius = 5};
    const auto sees = [&](float bearing) {
        // Places the target 3 away, well within the radius of 5, so the angle alone decides.
        // Bearings of 170 and -170 are both 10 degrees off the front, though plain subtraction
        // gives 350 for the second. 120 is 60 off and lies outside the half angle of 45.
        const Vec3 there = MathHelper::RotateVector({0, 0, 3}, bearing);
        return sight.Sees({}, facing, MathHelper::RotateVector({0, 0, 1}, 180), there, 0);
    };
    EXPECT_TRUE(sees(170));
    EXPECT_TRUE(sees(-170));
    EXPECT_FALSE(sees(120));
    EXPECT_FALSE(sees(-120));
}

// ---- the door ----

constexpr const char* Grounds[] = {"Manor_Yard", "Manor_Wood", "Manor_Mill"};

TEST(Manor, IsHeldByTheStrongAndTakenPieceByPieceFromTheWeak) {
    const BattleContent content;
    for (int32_t type = 1; type <= 3; ++type)
        for (const bool isStrong : {false, true}) {
            BattleRunner battle(HoldManor(type, isStrong ? 0 : 2, {{1, -2.5f, -1.5f, 270}}), Grounds[type - 1], isStrong ? 30 : 1);
            constexpr int32_t Strong = 30000;
            if (isStrong) battle.Equip(Strong);
            // Ends a battle that comes to no result. The strong then fail the test, while for the
            // weak it is enough to have lost some life by that time.
            constexpr float Patience = 600;
            while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) battle.Step();
            const GameMode& mode = Stage::Instance()->Mode();
            if (isStrong) EXPECT_EQ(battle.Result(), BattleResult::GameClear) << Grounds[type - 1] << " after " << battle.Seconds() << " s";
            else EXPECT_TRUE(battle.Result() == BattleResult::GameOver || mode.Life() < mode.MaxLife()) << Grounds[type - 1];
        }
}

TEST(Manor, HeroesLeftToThemselvesGoForWhoeverHasGotPastThem) {
    const BattleContent content;
    for (int32_t type = 1; type <= 3; ++type) {
        BattleRunner battle(HoldManor(type, 0, {}), Grounds[type - 1], 30);
        const auto foes = [] {
            std::vector<IActor*> found;
            for (const auto& actor : ActorManager::Instance().Actors())
                if (actor->TeamFlag == TeamFlagType::Blue) found.push_back(actor.Get());
            return found;
        };
        while (foes().size() < 2 && battle.Seconds() < 10) battle.Step();
        // The wait above gives up after 10 s. Without two foes the target would have no rival and
        // the test would prove nothing.
        ASSERT_GE(foes().size(), 2u);
        IActor* past = foes().front();
        // One foe is set down at x = 9 and the heroes at x = -7, so he is far away while the rest
        // stay where they were.
        past->SetPosition({9, 0, -1});
        for (const auto& hero : Stage::PlayerGroup()->Actors()) hero->SetPosition({-7, 0, 0});  // the others are just ahead
        constexpr float SoonSeen = 0.5f;
        // The end is computed once, when the loop starts, and so lies half a second after the
        // move.
        for (const float until = battle.Seconds() + SoonSeen; battle.Seconds() < until;) battle.Step();
        for (const auto& hero : Stage::PlayerGroup()->Actors()) EXPECT_EQ(hero->AISystem().GetTarget(true), past) << Grounds[type - 1];
    }
}

TEST(Manor, HalfByThemselvesTheyWaitBesideWhoIsLed) {
    const BattleContent content;
    BattleRunner battle(HoldManor(1, 0, {}), Grounds[0], 30);
    Stage::CurrentMode().SetAutoBattleMode(AutoBattleModeType::SemiAuto);
    ActorGroup& heroes = *Stage::PlayerGroup();
    heroes.ChangeControlActor(heroes.Actors().front().Get());
    // The last hero has to be another than the first, who is led.
    IActor& friendOfHis = *heroes.Actors().back();
    friendOfHis.SetPosition({2, 0, -1});  // where he has just felled somebody
    constexpr float BeforeAnybodyComes = 5, Beside = 4.5f;
    while (battle.Seconds() < BeforeAnybodyComes) battle.Step();
    EXPECT_LT(MathHelper::Distance2D(friendOfHis.Position(), heroes.ControlActor()->Position()), Beside);
}

TEST(Manor, EachTowerIsToldOfBesideTheHeroes) {
    const BattleContent content;
    BattleRunner battle(HoldManor(1, 0, {{1, -2.5f, -1.5f, 270}, {2, 2.5f, -1.5f, 270}}), Grounds[0], 30);
    battle.Step();
    List<Ptr<BattleStat>> told = BattleStatUtil::GetTold(GameModeType::ManorDefense);
    // Heroes are in the same list with a tower type of 0, so what is left are the towers.
    std::erase_if(told, [](const auto& stat) { return stat->towerType == 0; });
    ASSERT_EQ(told.size(), 2u);
    EXPECT_NE(told[0]->towerType, told[1]->towerType);
    EXPECT_NE(told[0]->cellX, told[1]->cellX);
}

TEST(Manor, NobodyCanShutTheWaysWithTowers) {
    const BattleContent content;
    for (int32_t type = 1; type <= 3; ++type) {
        BattleRunner battle(HoldManor(type, 0, {}), Grounds[type - 1], 1);
        StageGrid& grid = *StageGrid::Instance();
        // Blocks each placeable cell at once, the worst that towers could do to the ways. The
        // obstacles must be in place before the paths are asked for.
        for (StageGridCell& cell : grid.AllCells())
            if (cell.placeable) Ground::Mesh()->AddObstacle({grid.GetPivot({&cell}, {}), {0.5f, 2, 0.5f}, 0});
        for (const auto& point : Stage::Instance()->Layout()->All<MinionSpawnPoint>()) {
            // Each leg starts where the one before ended, the first at the spawn point itself.
            Vec3 at = point->Object().Position();
            for (const Vec3 next : point->WayPoints()) {
                EXPECT_TRUE(PathFinder::CanMove(at, next)) << Grounds[type - 1] << " at " << at.x << ", " << at.z;
                at = next;
            }
        }
    }
}

}  // namespace
}  // namespace game
