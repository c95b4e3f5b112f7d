#include <gtest/gtest.h>

#include "battle/rules/manor/Facing.h"
#include "battle/rules/manor/StageGrid.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

class GridTest : public GameFixture {
protected:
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
    grid.CollectCell({{5.5f, 0, 5.5f}, -90, 1, 3}, cells);
    ASSERT_EQ(cells.size(), 3u);
    for (int32_t i = 0; i < 3; ++i) {
        EXPECT_EQ(cells[size_t(i)]->x, 5 - i);
        EXPECT_EQ(cells[size_t(i)]->y, 5);
    }
}

TEST_F(GridTest, FourTurnsLeadBack) {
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
    facing.range = 90;
    EXPECT_FLOAT_EQ(std::abs(facing.Turned(170)), 170);
    EXPECT_FLOAT_EQ(facing.Turned(-170), -170);
    EXPECT_FLOAT_EQ(facing.Turned(120), 135);
    EXPECT_FLOAT_EQ(facing.Turned(-120), -135);
    const Sight sight{.type = TowerSensorType::Sector, .angle = 90, .radius = 5};
    const auto sees = [&](float bearing) {
        const Vec3 there = MathHelper::RotateVector({0, 0, 3}, bearing);
        return sight.Sees({}, facing, MathHelper::RotateVector({0, 0, 1}, 180), there, 0);
    };
    EXPECT_TRUE(sees(170));
    EXPECT_TRUE(sees(-170));
    EXPECT_FALSE(sees(120));
    EXPECT_FALSE(sees(-120));
}

}  // namespace
}  // namespace game
